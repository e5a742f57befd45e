/*
 * Shows running cooldowns of spells and spell groups as icons under a moving veil. Server messages
 * put a start and a duration into spells_ or groups_ and call updateCooldowns, which draws
 * everything, drops what is over and calls itself again after 100 ms as long as something runs.
 * Whether the strip is seen at all is settled apart from that, by the player's option and the
 * features of the game.
 */
#include "modules/game_cooldown/cooldown_strip.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/protocol/messages/combat.h"
#include "engine/toolkit/classes.h"
#include "modules/client_options/options.h"
#include "modules/game_cooldown/progress_rect.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

using game_cooldown::ProgressRect;

namespace {

constexpr int kStepMs = 100;
constexpr int kShownHeight = 30, kHiddenHeight = 10, kGroupWidth = 22;
constexpr SpellGroup kLastClassicGroup = SpellGroup::Special;

bool hasTierUpgradeFeature() {
  return session().isOnline() &&
         (session().hasFeature(Feature::GameForgeSkillStats) || session().hasFeature(Feature::GameCharacterSkillStats));
}

bool isInThisGame(SpellGroup group) {
  // Virtue is asked for first, so the version never decides about it. Later groups than the
  // classic ones need a version above 1100; 1100 itself is not enough.
  if (group == SpellGroup::Virtue) return session().hasFeature(Feature::GameVocationMonk);
  return group <= kLastClassicGroup || session().clientVersion() > 1100;
}

/// A cooldown shorter than one step is not shown; it only ends the previous one.
std::int64_t noticeable(std::uint32_t ms) { return ms > kStepMs ? ms : 0; }

}  // namespace

MODULE(game_cooldown, CooldownStrip, 1040)

Class& CooldownStrip::type() {
  // Built once, at the first call. A missing id or group gives false. Note that "refresh" forgets
  // all cooldowns and does not merely redraw them.
  static Class c =
      Class::of<CooldownStrip>("CooldownStrip", Controller::type())
          .operation("isCooldownIconActive",
                     [](CooldownStrip& strip, std::optional<int> id) { return id && strip.isCooldownIconActive(*id); })
          .operation("isGroupCooldownIconActive",
                     [](CooldownStrip& strip, std::optional<SpellGroup> group) {
                       return group && strip.isGroupCooldownIconActive(*group);
                     })
          .operation("setSpellGroupCooldownsVisible", &CooldownStrip::setSpellGroupCooldownsVisible)
          .operation("hasTierUpgradeFeature", [](CooldownStrip&) { return hasTierUpgradeFeature(); })
          .operation("onSpellCooldown", &CooldownStrip::onSpellCooldown)
          .operation("onSpellGroupCooldown", &CooldownStrip::onSpellGroupCooldown)
          .operation("refresh", &CooldownStrip::forgetCooldowns);
  return c;
}

void CooldownStrip::onInit() {
  auto* screen = loaded<GameInterface>();
  if (!screen) throw std::runtime_error("there is no game screen to stand in");
  // Has to be known before the layout is loaded, so that widgets of this class can be made from
  // it.
  addWidgetClass(ProgressRect::type());
  setField("cooldownWindow", &loadUi("cooldown", &screen->rootPanel().find("gameBottomCooldownPanel")));
  for (const SpellProfile& profile : spellProfiles()) iconSheets_.push_back(Image::load(profile.iconsForGameCooldown));
  // The callback leads to showStrip, which needs the strip and its parent, so this follows loadUi.
  followOption(this, &Options::showSpellGroupCooldowns, [this](bool on) { setSpellGroupCooldownsVisible(on); });
}

void CooldownStrip::onTerminate() {
  // The panel belongs to the game screen and stays when the strip goes, so the room is given back
  // here.
  if (hasUi() && ui().parent()) needed(ui().parent()).setHeight(0);
}

void CooldownStrip::onGameStart() {
  // exchange returns the former name, while lastPlayer_ already holds the new one. Cooldowns thus
  // outlast a new login of the same character and are dropped for another.
  if (std::exchange(lastPlayer_, session().characterName()) != lastPlayer_) forgetCooldowns();
  showGroupsOfThisGame();
  showStrip();
  connect(phase(), Session::heard<event::SpellCooldown>(),
          [this](const event::SpellCooldown& told) { onSpellCooldown(told.spellId, told.delay); });
  connect(phase(), Session::heard<event::SpellGroupCooldown>(), [this](const event::SpellGroupCooldown& told) {
    onSpellGroupCooldown(static_cast<SpellGroup>(told.groupId), told.delay);
  });
}

// Records

double CooldownStrip::Cooldown::percent() const {
  // With a start at 1000 and a duration of 2000, the time 1500 gives 25. It is not capped, so it
  // passes 100 after the end. A duration of 0 counts as complete and is never divided by.
  return duration > 0 ? 100.0 * static_cast<double>(clockMillis() - start) / static_cast<double>(duration) : 100;
}

bool CooldownStrip::isCooldownIconActive(int spellId) const {
  return spells_.contains(spellId) && spells_.at(spellId).isRunning();
}

bool CooldownStrip::isGroupCooldownIconActive(SpellGroup group) const {
  return groups_.contains(group) && groups_.at(group).isRunning();
}

// A known spell gets an icon. A rune without a spell entry is recorded without one, which
// updateCooldowns puts up with. Any other id is logged and ignored.
void CooldownStrip::onSpellCooldown(int spellId, std::uint32_t ms) {
  if (const Spell* spell = spellById(spellId)) {
    loadIcon(*spell);
  } else if (!isRuneSpell(spellId)) {
    info("[WARNING] loadIcon: empty spellName for server spell id: {}", spellId);
    return info("[WARNING] Can not load cooldown icon on spell with id: {}", spellId);
  }
  // Overwrites a cooldown that still runs. If 50 ms follow on 2000, the stored duration is 0, and
  // the update below removes the icon at once.
  spells_[spellId] = {clockMillis(), noticeable(ms)};
  updateCooldowns();
}

void CooldownStrip::onSpellGroupCooldown(SpellGroup group, std::uint32_t ms) {
  // The group is cast from the server's number unchecked, so a number without a name has to stop
  // here.
  if (spellGroupName(group).empty()) return;
  groups_[group] = {clockMillis(), noticeable(ms)};
  updateCooldowns();
}

void CooldownStrip::forgetCooldowns() {
  // The entries are emptied, not erased: updateCooldowns must still find them to remove their
  // icons and turn the groups off, and erases them afterwards.
  for (auto& [id, cooldown] : spells_) cooldown = {};
  for (auto& [group, cooldown] : groups_) cooldown = {};
  updateCooldowns();
}

// The strip

void CooldownStrip::loadIcon(const Spell& spell) {
  const std::string id = std::to_string(spell.id);
  // A repeated cooldown keeps the icon it has, so there is one for each spell id.
  if (spellRow().childById(id)) return;
  const Ref<Widget> icon = Widget::createNeeded("SpellIcon", &spellRow());
  const SpellProfile& profile = profileOf(spell);
  icon->setId(id);
  icon->change(&ComputedStyle::image, Image::load(profile.iconsForGameCooldown));
  icon->change(&ComputedStyle::imageClip, profile.imageClipCooldown(spell.clientId));

  const Ref<Widget> veil = Widget::createNeeded("SpellProgressRect", icon.get());
  // The same id as the icon's, since updateCooldowns finds the veil by it.
  veil->setId(id);
  veil->fill();
  // The exhaustion is in milliseconds: 1500 is shown as 1.5.
  veil->setTooltip(tr("%s (%s sec. cooldown)", spell.name, spell.exhaustion / 1000.0));
}

// Joins the kind and the group's name into a widget id. The result may be null, which callers have
// to check.
Widget* CooldownStrip::groupPart(std::string_view kind, SpellGroup group) const {
  return ui().find("contentsPanel2").childById(fmt::format("{}{}", kind, spellGroupName(group)));
}

void CooldownStrip::updateCooldowns() {
  const auto moveVeil = [](Widget* widget, const Cooldown& cooldown) {
    // The cast gives null for a missing widget as well as for one of another class, so both are
    // passed over.
    if (auto* veil = dynamic_cast<ProgressRect*>(widget)) veil->setPercent(cooldown.percent());
  };
  for (const auto& [id, cooldown] : spells_) {
    Widget* icon = spellRow().childById(std::to_string(id));
    // Spell icons exist only while their cooldown runs; those of the groups below stay and are
    // just turned off.
    if (icon) cooldown.isRunning() ? moveVeil(icon->childById(icon->id()), cooldown) : icon->destroy();
  }
  for (const auto& [group, cooldown] : groups_) {
    if (Widget* icon = groupPart("groupIcon", group)) icon->setOn(cooldown.isRunning());
    moveVeil(groupPart("progressRect", group), cooldown);
  }

  const auto isOver = [](const auto& entry) { return !entry.second.isRunning(); };
  // Only after both loops, which need the finished entries once more to clear their widgets.
  std::erase_if(spells_, isOver);
  std::erase_if(groups_, isOver);
  // New cooldowns call this between two steps. Without cancelling, each would start another chain
  // of steps beside the first. When both maps are empty none is scheduled, and the strip rests
  // until the next message.
  if (nextStep_) nextStep_->cancel();
  if (!spells_.empty() || !groups_.empty())
    nextStep_ = scheduleEvent(
        this, [this] { updateCooldowns(); }, kStepMs);
}

void CooldownStrip::showGroupsOfThisGame() {
  // Group numbers start at 1, so the last one equals the count of names.
  for (std::size_t number = 1; number <= spellGroupNames().size(); ++number) {
    const auto group = static_cast<SpellGroup>(number);
    for (Widget* part : {groupPart("groupIcon", group), groupPart("progressRect", group)}) {
      if (!part) continue;
      part->setVisible(isInThisGame(group));
      // A width of 0 closes the gap that a hidden group would leave in the row.
      part->setWidth(part->isShown() ? kGroupWidth : 0);
    }
  }
}

void CooldownStrip::setSpellGroupCooldownsVisible(bool on) {
  // The wish is kept because the other condition, the spell list feature, can differ from game to
  // game; onGameStart then calls showStrip again.
  isWanted_ = on;
  showStrip();
}

void CooldownStrip::showStrip() {
  const bool isShown = isWanted_ && session().hasFeature(Feature::GameSpellList);
  ui().setVisible(isShown);
  ui().setHeight(isShown ? kShownHeight : kHiddenHeight);
  // The panel around the strip drops to 0 even though the hidden strip keeps a height of 10, so no
  // empty band is left on the screen.
  needed(ui().parent()).setHeight(isShown ? kShownHeight : 0);
}

}  // namespace qn
