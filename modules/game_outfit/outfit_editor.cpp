/*
 * Edits a look in the outfit window. The rows decide which list is shown; choices, colours, addons
 * and presets change look_, and update() carries it to the preview, texts, boxes and button. The
 * mount box tells apart riding a mount and merely having one chosen. accept() sends the look, and
 * destroy() saves the settings, after taking back preset changes if nothing was accepted.
 */
#include "modules/game_outfit/outfit_editor.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/view/outfit_colors.h"
#include "modules/gamelib/players.h"

namespace qn::game_outfit {
namespace {

constexpr std::pair<const char*, std::uint8_t Outfit::*> kColorModes[] = {
    {"head", &Outfit::head}, {"primary", &Outfit::body}, {"secondary", &Outfit::legs}, {"detail", &Outfit::feet}};
constexpr std::pair<const char*, std::uint8_t> kAddons[] = {{"addon1", 1}, {"addon2", 2}};
constexpr std::pair<Aspect, const char*> kShowOptions[] = {
    {Aspect::Mount, "showMount"}, {Aspect::Familiar, "showFamiliar"}, {Aspect::Wings, "showWings"},
    {Aspect::Aura, "showAura"},   {Aspect::Effects, "showEffects"},   {Aspect::Shader, "showShader"}};

bool hasMounts() { return session().hasFeature(Feature::GamePlayerMounts); }
bool isRiding() { return session().localPlayer() && isMounted(needed(session().localPlayer())); }

}  // namespace

OutfitEditor::OutfitEditor(Widget& window, const Creature& player, const event::OutfitWindow& offer)
    : window_(window),
      list_(window.find<ListView>("selectionList")),
      character_(player.name()),
      settings_(loadSettings(character_)),
      currentMount_(offer.currentMount),
      look_(player.outfit()) {
  // The shader list has no entry with an empty name, so worn() would find none.
  if (look_.shader->empty()) look_.shader.value = kPlainShader;
  // The lists must be filled before nameMount(), which looks up the mount in them.
  for (const Aspect aspect : kAspects) choices_[static_cast<std::size_t>(aspect)] = choicesOf(aspect, offer);
  nameMount();
  preview_ = make<Preview>(window.find("preview"), look_, settings_);
  const Preset* last = settings_.preset(settings_.currentPreset);
  // The remembered preset counts as current only if the player still wears it. This is checked
  // before anything is edited.
  if (last && !isWorn(*last)) settings_.currentPreset = 0;
  presets_ = make<PresetsPane>(window, settings_);
  connect(this, presets_->chosen, [this](const Preset& preset) { applyPreset(preset); });
  connect(this, presets_->changed, [this] { updateAppearanceTexts(); });

  // Needs the preview, whose options it shows or hides, and it already opens the first pane.
  setUpRows();
  setUpColors();
  setUpAddons();
  setUpList();
  configureMount(isRiding());
  update();
}

bool OutfitEditor::isWorn(const Preset& preset) const {
  Outfit stored = wearable(lookOf(preset)), worn = look_;
  // A mount counts only while it is ridden. Both sides drop it otherwise, so a preset on foot
  // still matches a look for which nameMount() has filled one in.
  if (!preset.mounted) stored.mount.value = 0;
  if (!isRiding()) worn.mount.value = 0;
  return stored == worn;
}

void OutfitEditor::nameMount() {
  if (*look_.mount != 0) return;
  // The offered mount is tried first, because worn() reads it from look_. It goes back to 0 unless
  // it is listed and owned.
  look_.mount.value = currentMount_;
  if (!worn(Aspect::Mount) || !worn(Aspect::Mount)->isOwned()) look_.mount.value = 0;
}

void OutfitEditor::destroy() {
  if (isDestroyed()) return;
  // Must precede saving, or the discarded preset changes would be stored.
  if (!isAccepted_) presets_->bringBack();
  saveSettings(character_, settings_);
  preview_->destroy();
  presets_->destroy();
  Object::destroy();
}

void OutfitEditor::accept() {
  isAccepted_ = true;
  presets_->finishRenaming();
  // The server is told about riding only when the box differs from the present state.
  if (hasMounts() && rides() != isRiding()) setMounted(rides());
  // A copy, so that look_ keeps its mount. On foot with current mount 5, a look with 5 is sent
  // with 0, but a newly chosen 7 is sent as 7.
  Outfit wish = look_;
  // On foot a look names no mount, unless he has chosen another one.
  if (!rides() && *wish.mount == currentMount_) wish.mount.value = 0;
  session().send(request::ChangeOutfit{wish});
}

// Setting up

void OutfitEditor::setUpRows() {
  appearanceGroup_->addWidget(row("preset").find("check"));
  for (const Aspect aspect : kAspects) appearanceGroup_->addWidget(row(rowOf(aspect)).find("check"));
  connect(this, appearanceGroup_->selectionChanged, [this](RadioGroup&, Widget* check, Widget*) {
    // The check's parent is the row, whose id names the aspect. The preset row matches none, and
    // so opens the presets.
    const auto found = std::ranges::find(kAspects, check ? needed(check->parent()).id() : "", rowOf);
    showPane(found == kAspects.end() ? std::nullopt : std::optional(*found));
  });
  // Selected only after connecting, so that the handler shows the first pane.
  appearanceGroup_->selectWidget(appearanceGroup_->firstWidget());

  for (const auto& [aspect, option] : kShowOptions) {
    // The first entry stands for none, so a list of one offers nothing to choose.
    const bool isOffered = aspect == Aspect::Mount ? hasMounts() : choices(aspect).size() > 1;
    row(rowOf(aspect)).setVisible(isOffered);
    preview_->option(option).setVisible(isOffered);
  }
  needed(mountBox().parent()).setVisible(hasMounts());
}

void OutfitEditor::setUpColors() {
  Widget& panel = window_.find("colorBoxPanel");
  for (int color = 0; color < kOutfitColors; ++color) {
    const Ref<Widget> box = Widget::createNeeded("ColorBox", &panel);
    box->setId(fmt::format("colorBox{}", color));
    box->change(&ComputedStyle::background, outfitColor(color));
    colorBoxGroup_->addWidget(*box);
  }
  for (const auto& [id, part] : kColorModes) colorModeGroup_->addWidget(window_.find("colorMode").find(id));
  colorModeGroup_->selectWidget(colorModeGroup_->firstWidget());

  connect(this, colorModeGroup_->selectionChanged, [this] { update(); });
  connect(this, colorBoxGroup_->selectionChanged, [this, &panel](RadioGroup&, Widget* box, Widget*) {
    if (!box) return;
    // A box's position in the panel is its colour, so no other child may stand before the boxes.
    colorAtHand() = static_cast<std::uint8_t>(panel.childPosition(box));
    update();
  });
}

void OutfitEditor::setUpAddons() {
  connect(this, mountBox().checkChanged, [this] { updatePreview(); });
  for (const auto& [id, bit] : kAddons)
    connect(this, configureBox(id).checkChanged, [this, addon = bit](Widget&, bool checked) {
      // update() sets these boxes too. A box that already agrees with the look must not flip the
      // bit back.
      if (checked == ((look_.addons & addon) != 0)) return;
      // With both addons on, switching off the first gives 3 ^ 1 = 2.
      look_.addons ^= addon;
      settings_.currentPreset = 0;
      update();
    });
}

void OutfitEditor::setUpList() {
  connect(this, list_.selectionChanged, [this] {
    if (const Choice* choice = list_.selected<Choice>(); choice && !isFilling_) choose(*choice);
  });
  connect(this, window_.find("search").textChanged, [this] { fillList(); });
  connect(this, window_.find("onlyMine").checkChanged, [this] { fillList(); });
}

// Showing the look

const Choice* OutfitEditor::worn(Aspect aspect) const {
  const auto found = std::ranges::find(choices(aspect), chosenIn(look_, aspect), &Choice::id);
  return found == choices(aspect).end() ? nullptr : &*found;
}

void OutfitEditor::update() {
  updatePreview();
  updateAppearanceTexts();
  const Choice* outfit = worn(Aspect::Outfit);
  for (const auto& [id, bit] : kAddons) {
    // For an outfit that is not listed, the addons already worn are the only ones known to be
    // available.
    configureBox(id).setEnabled((outfit ? outfit->addons : look_.addons) & bit);
    configureBox(id).setChecked(look_.addons & bit);
  }
  colorBoxGroup_->selectWidget(window_.find("colorBoxPanel").childById(fmt::format("colorBox{}", colorAtHand())), true);
  // The entries are dressed like the look, so they change along with it.
  if (listed_) list_.refresh();
  // A piece that is not listed does not block the button; only one listed as not owned does.
  const auto isOwned = [this](Aspect aspect) { return !worn(aspect) || worn(aspect)->isOwned(); };
  window_.find("okButton").setEnabled(isOwned(Aspect::Outfit) && isOwned(Aspect::Mount));
}

void OutfitEditor::updateAppearanceTexts() {
  const Preset* current = settings_.preset(settings_.currentPreset);
  row("preset").find("name").setText(current ? current->title : tr("None (look)"));
  for (const Aspect aspect : kAspects) {
    const Choice* choice = worn(aspect);
    row(rowOf(aspect)).find("name").setText(choice ? choice->name : tr("None (look)"));
  }
}

// Returns a reference into look_, so that assigning to it recolours the chosen part; without a
// mode, that is the head.
std::uint8_t& OutfitEditor::colorAtHand() {
  const Widget* mode = colorModeGroup_->selectedWidget();
  for (const auto& [id, part] : kColorModes)
    if (mode && mode->id() == id) return look_.*part;
  return look_.head;
}

void OutfitEditor::configureMount(bool isChecked) {
  mountBox().setEnabled(*look_.mount != 0);
  mountBox().setChecked(isChecked && *look_.mount != 0);
}

void OutfitEditor::wear(const Outfit& look, bool isMounted) {
  look_ = look;
  // Comes before configureMount(), which lets the box be ticked only if the look names a mount.
  nameMount();
  configureMount(isMounted);
  update();
}

// The lists

void OutfitEditor::showPane(std::optional<Aspect> aspect) {
  listed_ = aspect;
  updatePreview();
  for (const char* id : {"presetsList", "presetsScroll", "presetButtons"}) window_.find(id).setVisible(!aspect);
  for (const char* id : {"selectionList", "listSearch"}) window_.find(id).setVisible(aspect.has_value());
  if (!aspect) return;
  window_.find("search").setText({}, true);
  fillList();
  list_.focus();
}

void OutfitEditor::fillList() {
  if (!listed_) return;
  const Aspect aspect = *listed_;
  std::vector<Choice> shown = choices(aspect);
  const std::string& search = window_.find("search").text();
  const bool isOnlyMine = window_.find("onlyMine").isChecked();
  std::erase_if(shown, [&](const Choice& choice) {
    return (isOnlyMine && !choice.isOwned()) || !matchesSearch(choice.name, search);
  });
  // Selecting the worn entry would otherwise count as a choice and drop the current preset.
  isFilling_ = true;
  list_.select({});
  list_.setItems(std::move(shown), &Choice::id,
                 [this, aspect](Widget& entry, const Choice& choice) { showChoice(entry, aspect, choice, look_); });
  list_.selectKey(chosenIn(look_, aspect));
  // If the search hides the worn entry, nothing is selected and the list starts at the top.
  list_.scrollTo(list_.selectedIndex().value_or(0));
  isFilling_ = false;
}

void OutfitEditor::choose(const Choice& choice) {
  const Aspect aspect = *listed_;
  // Read before putOn() changes the mount. Without a mount the box is disabled and unticked, so it
  // says nothing, and the player's actual state counts instead.
  const bool isMounted = *look_.mount != 0 ? rides() : isRiding();
  putOn(look_, aspect, choice);
  const bool isEffect = aspect == Aspect::Wings || aspect == Aspect::Aura || aspect == Aspect::Effects;
  // The look no longer matches the preset, except that taking off wings, aura or effects keeps it
  // current.
  if (!isEffect || choice.id != Value(0)) settings_.currentPreset = 0;
  if (aspect == Aspect::Mount) configureMount(isMounted);
  // Ticks the preview's option, so that a shader just chosen is not left switched off there.
  if (aspect == Aspect::Shader && choice.id != Value(kNone))
    preview_->option("showShader").find("check").setChecked(true);
  update();
}

}  // namespace qn::game_outfit
