// The pages that the options window brings along, and what on them depends on other things than their own options.

#include "engine/base/ownership.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/system/sound.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/scroll_area.h"
#include "modules/client_options/option_rules.h"
#include "modules/client_options_window/control_buttons_page.h"
#include "modules/client_options_window/key_editor.h"
#include "modules/client_options_window/options_window.h"

namespace qn {

using namespace client_options_window;

namespace {

/// Now, and whenever an option has changed or a game has begun.
void keepUp(Widget& page, const std::function<void()>& update) {
  connect(&page, optionChanged(), update);
  connect(&page, session().gameStarted, update);
  update();
}

/// Children of a disabled widget take no input, but would still look enabled.
void enableBranch(Widget& widget, bool on) {
  widget.setEnabled(on);
  for (const Ref<Widget>& child : widget.children()) enableBranch(*child, on);
}

void enableWith(Widget& page, const char* id, bool Options::*option) {
  keepUp(page, [&part = page.find(id), option] {
    enableBranch(part, needed(part.parent()).isEnabled() && options().*option);
  });
}

void setUpGeneral(Widget& page) {
  page.find("rightJoystick").setVisible(isOnPhone());
  keepUp(page, [&loot = page.find("lootControlMode")] { loot.setVisible(options().mouseControlMode == 1); });
}

void setUpEffects(Widget& page) {
  enableWith(page, "ambientLight", &Options::enableLights);
  keepUp(page, [&page] {
    enableBranch(page.find("floorFading"), options().floorViewMode == 1);
    const bool hasSources = session().hasFeature(Feature::GameEffectSource);
    page.find("GameEffectSource").setVisible(hasSources);
    page.find("clientEffectOpacity").setVisible(!hasSources);
    page.find("clientMissileOpacity").setVisible(!hasSources);
  });
}

void setUpHud(Widget& page) {
  // Another module fills the list; without it there is nothing to arrange.
  const auto update = [&page] { page.find("conditions").setVisible(!page.find("conditionsList").children().empty()); };
  connect(&page, page.visibilityChanged, [&page, update] { addEvent(&page, update); });
}

void setUpActionBars(Widget& page) {
  enableWith(page, "bottomBars", &Options::allActionBar13);
  enableWith(page, "leftBars", &Options::allActionBar46);
  enableWith(page, "rightBars", &Options::allActionBar79);
}

constexpr const char* kAutoSelect = "(auto-select)";

std::string deviceTitle(std::string_view name) {
  constexpr std::string_view kDriver = "OpenAL Soft on ";
  return std::string(name.starts_with(kDriver) ? trim(name.substr(kDriver.size())) : name);
}

void setUpSound(Widget& page) {
  ComboBox& box = page.find<ComboBox>("soundDevice");
  box.addOption(tr("(auto-select)"), kAutoSelect);
  const auto offer = [&box](const std::string& name) {
    if (std::ranges::find(box.options(), Value(name), &ComboBox::Option::data) == box.options().end())
      box.addOption(deviceTitle(name), name);
  };
  const auto update = [&box, offer] {
    const std::vector<std::string>& devices = Sound::the().devices();
    std::ranges::for_each(devices, offer);
    const std::string chosen = options().soundDevice.empty() ? kAutoSelect : options().soundDevice;
    offer(chosen);
    box.setCurrentOptionByData(chosen, true);
    if (chosen == kAutoSelect || devices.empty()) return;  // without any, they may not be known yet
    const bool isThere = std::ranges::find(devices, chosen) != devices.end();
    box.updateCurrentOption(isThere ? deviceTitle(chosen) : tr("%s (missing)", deviceTitle(chosen)));
  };
  connect(&page, Sound::the().devicesFound, update);
  followOption(&page, &Options::soundDevice, [update](const std::string&) { update(); });
}

void restWhileMuted(Widget& page) {
  keepUp(page, [&page] {
    const bool isMuted = client_options::isSilent(options().soundMaster);
    for (const Ref<Widget>& part : page.children())
      part->id() == "info" ? part->setVisible(isMuted) : enableBranch(*part, !isMuted);
  });
}

void setUpBattleSounds(Widget& page) {
  restWhileMuted(page);
  enableWith(page, "panelOwnBattleSubChannels", &Options::battleSoundOwnBattlesubChannelsSpells);
  enableWith(page, "panelOtherPlayersSubChannels", &Options::battleSoundOtherPlayersSubChannelsSpells);
}

void setUpUiSounds(Widget& page) {
  restWhileMuted(page);
  enableWith(page, "soundNotification", &Options::soundNotificationConsoleMessages);
}

/// It shows only in a window that is too low for the page.
void addScrollBar(ScrollArea& page) {
  const Ref<ScrollBar> bar = Widget::create<ScrollBar>("OptionsScrollBar", page.parent());
  endWith(&page, *bar);
  page.setVerticalScrollBar(bar.get());
  const auto update = [&page, &bar = *bar] { bar.setVisible(page.isShown() && bar.maximum() > 0); };
  connect(bar.get(), page.layoutUpdated, update);
  connect(bar.get(), page.visibilityChanged, update);
}

struct OwnPage {
  const char *category, *title, *panel, *layout;
  void (*setUp)(Widget& page) = nullptr;
};
constexpr const char* kKeysPanel = "keybindsPanel";
constexpr OwnPage kOwnPages[] = {
    {N_("Controls"), "", "generalPanel", "controls/general", setUpGeneral},
    {N_("Controls"), N_("General Hotkeys"), kKeysPanel, "controls/keybinds"},
    {N_("Interface"), "", "interface", "interface/interface"},
    {N_("Interface"), N_("HUD"), "interfaceHUD", "interface/HUD", setUpHud},
    {N_("Interface"), N_("Console"), "interfaceConsole", "interface/console"},
    {N_("Interface"), N_("Action Bars"), "actionbars", "interface/actionbars", setUpActionBars},
    {N_("Interface"), N_("Control Buttons"), "controlButtons", "interface/option_control_buttons", setUpControlButtons},
    {N_("Graphics"), "", "graphicsPanel", "graphics/graphics"},
    {N_("Graphics"), N_("Effects"), "graphicsEffectsPanel", "graphics/effects", setUpEffects},
    {N_("Sound"), "", "soundPanel", "sound/sound", setUpSound},
    {N_("Sound"), N_("Battle Sounds"), "battleSoundsPanel", "sound/battleSounds", setUpBattleSounds},
    {N_("Sound"), N_("UI Sounds"), "iuSoundPanel", "sound/uiSounds", setUpUiSounds},
    {N_("Misc."), "", "misc", "misc/misc"},
    {N_("Misc."), N_("Help"), "miscHelp", "misc/help"},
};

}  // namespace

void OptionsWindow::addOwnPages() {
  for (const OwnPage& own : kOwnPages) {
    const std::string_view layout = own.layout;
    const auto build = [this, &own](Widget& parent) {
      const Ref<Widget> page = loadLayout(std::string("styles/") + own.layout, &parent);
      if (page->classOf().isA(ScrollArea::type())) addScrollBar(static_cast<ScrollArea&>(*page));
      if (own.setUp) own.setUp(*page);
      if (own.panel == kKeysPanel) keyEditor_ = make<KeyEditor>(*page, window());
      return page;
    };
    // A category's icon is named like the folder of its layouts.
    const std::string icon = fmt::format("/images/icons/icon_{}", layout.substr(0, layout.find('/')));
    addPage(this, {.category = own.category, .title = own.title, .panel = own.panel, .make = build, .icon = icon});
  }
  connect(this, pageOpened, [this](const std::string& name, Widget&) {
    if (name == kKeysPanel) keyEditor().updateKeybinds();
    if (name == "controlButtons") refreshControlButtons(*panel(name));
  });
}

KeyEditor& OptionsWindow::keyEditor() {
  if (!panel(kKeysPanel)) throw std::runtime_error("the page of the keys was removed");
  return *keyEditor_;
}

}  // namespace qn
