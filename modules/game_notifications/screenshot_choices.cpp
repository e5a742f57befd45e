/*
 * Holds the list of events that can trigger a screenshot and ties each to a setting, a script name
 * and a row on the options page. The settings are the only state: boxes write to them when they
 * change, and wantedEvent reads them afresh for each event. Every key is derived from the event's
 * label, which links the setting, the row's id and the file name.
 */
#include "modules/game_notifications/screenshot_choices.h"

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/system/settings.h"
#include "engine/toolkit/layout_loader.h"

namespace qn::game_notifications {
namespace {

constexpr const char *kEnabled = "enableScreenshots", *kOnlyMap = "onlyCaptureGameWindow";

// The order is that of the rows on the page. Changing a label also changes its setting's key and
// its name in scripts, so ticks saved under the old key no longer count.
constexpr ScreenshotEvent kEvents[] = {
    {7, N_("Level Up"), true},
    {12, N_("Skill Up"), true},
    {1, N_("Achievement"), true},
    {3, N_("Bestiary Entry Unlocked")},
    {2, N_("Bestiary Entry Completed")},
    {11, N_("Treasure Found")},
    {17, N_("Valuable Loot")},
    {4, N_("Boss Defeated")},
    {5, N_("Death PvE"), true},
    {6, N_("Death PvP")},
    {9, N_("Player Kill")},
    {8, N_("Player Kill Assist")},
    {10, N_("Player Attacking")},
    {13, N_("Highest Damage Dealt")},
    {14, N_("Highest Healing Done")},
    {15, N_("Low Health")},
    {16, N_("Gift of Life Triggered"), true},
};

bool isTicked(const std::string& key, bool atFirst = false) { return settings().read<bool>(key).value_or(atFirst); }

void bindBox(Widget& box, const std::string& key, bool atFirst = false) {
  // Set before connecting, so showing the current value does not itself write a setting.
  box.setChecked(isTicked(key, atFirst));
  connect(&box, box.checkChanged, [key](Widget&, bool on) { settings().set(key, on); });
}

}  // namespace

// "Level Up" becomes "LevelUp".
std::string ScreenshotEvent::key() const { return replaceAll(label, " ", ""); }

Record screenshotTypes() {
  Record types{{"NONE", 0}};
  for (const ScreenshotEvent& event : kEvents) types.set(toUpper(replaceAll(event.label, " ", "_")), event.type);
  return types;
}

const ScreenshotEvent* wantedEvent(int type) {
  const auto* event = std::ranges::find(kEvents, type, &ScreenshotEvent::type);
  // Three conditions: the number is known, screenshots are enabled at all, and this event is
  // ticked. The general switch is off until the player sets it, so defaults alone give no
  // pictures.
  return event != std::end(kEvents) && isTicked(kEnabled) && isTicked(event->key(), event->isOnAtFirst) ? event
                                                                                                        : nullptr;
}

bool capturesOnlyMap() { return isTicked(kOnlyMap); }

// Leaves the general switch and the choice of map or window as they are.
void resetEvents(Widget* page) {
  for (const ScreenshotEvent& event : kEvents) {
    settings().set(event.key(), event.isOnAtFirst);
    if (page) page->find(event.key()).find("enabled").setChecked(event.isOnAtFirst);
  }
}

Ref<Widget> makeScreenshotPage(Widget& parent) {
  const Ref<Widget> page = loadLayout("/game_notifications/templates/screenshot", &parent);
  for (const char* key : {kEnabled, kOnlyMap}) bindBox(page->find(key), key);
  for (const ScreenshotEvent& event : kEvents) {
    const Ref<Widget> row = Widget::createNeeded("ScreenshotType", &page->find("allCheckBox"));
    // resetEvents finds the row again by this id.
    row->setId(event.key());
    Widget& box = row->find("enabled");
    box.setText(tr(event.label));
    bindBox(box, event.key(), event.isOnAtFirst);
  }
  return page;
}

}  // namespace qn::game_notifications
