/*
 * Keeps options that depend on each other in agreement, and turns stored numbers into scales,
 * frame rates and volumes. agree() compares the options before an edit with those after it, so
 * that the side just changed wins, and it alters only the new ones. Of the scale functions,
 * interfaceScale and largestHudScale also ask the window for its size and density; the others work
 * from their arguments alone.
 */
#include "modules/client_options/option_rules.h"

#include <cmath>

#include "engine/graphics/window.h"

namespace qn::client_options {

namespace {

double largestInterfaceScale() {
  const auto& window = Window::the();
  // Without an open window there is no size to measure, so nothing limits the scale.
  if (!window.isOpen()) return std::numeric_limits<double>::max();
  // The size times the present scale is in pixels, so the limit does not depend on the scale
  // already in force.
  const double most = roomyScale(window.size().width * window.scale(), window.size().height * window.scale());
  // Fingers need what the display asks for, whatever leaves the screen.
  return std::max(most, isOnPhone() ? window.displayDensity() : 1);
}

struct SoundGroup {
  bool SoundOptions::*whole;
  std::vector<bool SoundOptions::*> members;
};

// agree() pairs each group with the entry of Options::silenced at the same index, and the flags
// kept there follow the order of the members, so both orders matter. The flags for weapons are in
// no group and stay as they are.
const std::array<SoundGroup, 3>& soundGroups() {
  using S = SoundOptions;
  static const std::array<SoundGroup, 3> groups{{
      {&S::battleSoundOwnBattlesubChannelsSpells,
       {&S::battleSoundOwnBattleSubChannelsAttack, &S::battleSoundOwnBattleSoundSubChannelsHealing,
        &S::battleSoundOwnBattleSoundSubChannelsSupport}},
      {&S::battleSoundOtherPlayersSubChannelsSpells,
       {&S::battleSoundOtherPlayersSubChannelsAttack, &S::battleSoundOtherPlayersSubChannelsHealing,
        &S::battleSoundOtherPlayersSubChannelsSupport}},
      {&S::soundNotificationConsoleMessages,
       {&S::soundNotificationsubChannelsParty, &S::soundNotificationsubChannelsGuild,
        &S::soundNotificationsubChannelsLocalChat, &S::soundNotificationsubChannelsPrivateMessages,
        &S::soundNotificationsubChannelsNPC, &S::soundNotificationsubChannelsGlobal,
        &S::soundNotificationsubChannelsTeamFinder, &S::soundNotificationsubChannelsRaidAnnouncements,
        &S::soundNotificationsubChannelsSystemAnnouncements}},
  }};
  return groups;
}

void agreeOnMouse(const Options& before, Options& after) {
  // With the mode unchanged the flags decide it; otherwise a valid new mode sets both flags.
  if (after.mouseControlMode == before.mouseControlMode) {
    after.mouseControlMode = mouseControlMode(after);
  } else if (after.mouseControlMode >= 0 && after.mouseControlMode <= 2) {
    after.classicControl = after.mouseControlMode == 1;
    after.smartLeftClick = after.mouseControlMode == 2;
  }
}

void agreeOnCursor(const Options& before, Options& after) {
  // With both on, the one that was on before goes off, so the cursor just chosen wins.
  if (!after.nativeCursor || !after.showAnimatedCursor) return;
  (before.nativeCursor ? after.nativeCursor : after.showAnimatedCursor) = false;
}

void agreeOnSounds(const SoundGroup& group, std::vector<bool>& silenced, const Options& before, Options& after) {
  const bool isOn = after.*group.whole;
  // Only a switch of the whole group counts; changing a single member leaves the group alone.
  if (isOn == before.*group.whole) return;
  if (isOn) {
    // A group that was off at the start has all its members, as at first.
    silenced.resize(group.members.size(), true);
    for (std::size_t i = 0; i < silenced.size(); ++i) after.*group.members[i] = silenced[i];
    silenced.clear();
  } else {
    silenced.clear();
    for (bool SoundOptions::*member : group.members) {
      // Kept before it is cleared, so that a member that was already off stays off when the group
      // returns.
      silenced.push_back(after.*member);
      after.*member = false;
    }
  }
}

}  // namespace

// classicControl goes first: with both flags set the mode is 1.
int mouseControlMode(const ControlOptions& options) {
  return options.classicControl ? 1 : options.smartLeftClick ? 2 : 0;
}

void agree(const Options& before, Options& after) {
  agreeOnMouse(before, after);
  agreeOnCursor(before, after);
  for (std::size_t i = 0; i < soundGroups().size(); ++i)
    agreeOnSounds(soundGroups()[i], after.silenced[i], before, after);
}

// A mixed state joins the cycle too: names and health without mana lead to names alone, and the
// next step shows everything.
void stepNamesAndBars(GraphicsOptions& o) {
  const auto showBars = [&](bool on) { o.displayHealth = o.displayMana = o.displayHarmony = on; };
  if (o.displayNames && o.displayHealth && o.displayMana && o.displayHarmony)
    o.displayNames = false;
  else if (o.displayHealth)
    showBars(false);
  else if (!o.displayNames)
    o.displayNames = true;
  else
    showBars(true);
}

int frameRateLimit(const GraphicsOptions& options, bool hasFocus) {
  constexpr int kInBackground = 30;
  const int chosen = frameRateLimit(options.backgroundFrameRate);
  if (hasFocus || !options.optimizeFps) return chosen;
  // 0 means no limit and would win in std::min, hence its own case: 0 and 60 both become 30, while
  // 20 stays.
  return chosen == 0 ? kInBackground : std::min(chosen, kInBackground);
}

double scaleFactor(double option) { return std::max(option / 2 + 0.5, 1.0); }

double roomyScale(double width, double height) {
  constexpr double kWidth = 1020, kHeight = 644, kSteps = 20;  // steps from one whole scale to the next
  // For 1920 by 1061 the height decides: 1061 / 644 * 20 is 32.9, cut to 32 steps, which is 1.6.
  // The small addend keeps a quotient that should be a whole step from falling to the one below.
  return std::floor(std::min(width / kWidth, height / kHeight) * kSteps + 1e-6) / kSteps;
}

double interfaceScale(double option) {
  return std::min(option == 0 ? Window::the().displayDensity() : scaleFactor(option), largestInterfaceScale());
}

// Turns scaleFactor around: a scale of 1.6 needs the option 2.2, which a step of 0.5 rounds up to
// 2.5.
double largestHudScale(double step) { return std::ceil((largestInterfaceScale() * 2 - 1) / step) * step; }

int toggledMaster(int master, int before) {
  constexpr int kMuted = 1, kUsual = 25;
  if (!isSilent(master)) return kMuted;
  // A silent volume from before would leave the sound off, so 25 takes its place.
  return isSilent(before) ? kUsual : before;
}

}  // namespace qn::client_options
