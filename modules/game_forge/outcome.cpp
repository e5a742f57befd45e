/*
 * Turns a forge result into what its view shows and moves it forward. of() prepares the items, the
 * bonus and the first arrows; each step() then changes the arrows, until the last one reveals
 * success or failure.
 */
#include "modules/game_forge/outcome.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "modules/game_forge/advice.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_forge {
namespace {

// Compared with the plain number in the result, so the order fixes their values from 0 to 4.
enum Bonus { kNoBonus, kDustKept, kCoresKept, kGoldKept, kItemKept };
constexpr int kDust = 37160, kExaltedCore = 37110, kGoldCoin = 3031;

/// Which arrows are filled: at rest, and then at each step.
constexpr std::string_view kArrows[] = {"-#-", "#--", "##-", "###", "-##", "--#", "---"};
// Seven patterns make this 6, with index 0 as the state at rest.
constexpr int kLastStep = std::size(kArrows) - 1;

std::string titleOf(const Attempt& attempt) {
  if (attempt.isTransfer) return attempt.isConvergence ? tr("Convergence Transfer Result") : tr("Transfer Result");
  return attempt.isConvergence ? tr("Convergence Fusion Result") : tr("Fusion Result");
}

}  // namespace

std::vector<Arrow> Outcome::arrowsAt(int step) {
  std::vector<Arrow> arrows;
  // The step is used as an index, so it has to lie within 0 to 6. Step 2, "##-", gives two filled
  // arrows and a plain one.
  for (char each : kArrows[step]) arrows.emplace_back().arrow = each == '#' ? kFilledRightArrow : kRightArrow;
  return arrows;
}

Outcome Outcome::of(const event::ForgeResult& result, const std::optional<Attempt>& attempt) {
  // Designated initializers have to keep the order in which the struct declares its members.
  Outcome outcome{.leftItemId = result.leftItemId,
                  .leftTier = result.leftTier,
                  .rightItemId = result.rightItemId,
                  .rightTier = result.rightTier,
                  .leftClip = badgeOf(result.leftTier),
                  .rightClip = badgeOf(result.rightTier),
                  .leftShader = "Outfit - ForgeDonor",
                  .rightShader = "Outfit - cyclopedia-black",
                  .success = result.success,
                  .title = attempt ? std::optional(titleOf(*attempt)) : std::nullopt,
                  .bonus = result.bonus,
                  .coreCount = result.coreCount,
                  .bonusLabel = "-",
                  .buttonLabel = result.bonus != kNoBonus ? N_("Next") : N_("Close"),
                  .arrows = arrowsAt(1),
                  .eventCount = 1,
                  .isOfFusion = attempt && !attempt->isTransfer};
  // Without an attempt the dust and gold spent are unknown, but the text for a kept item needs
  // only the result.
  if (attempt || result.bonus == kItemKept) outcome.describeBonus(attempt.value_or(Attempt()));
  return outcome;
}

void Outcome::describeBonus(const Attempt& attempt) {
  if (bonus == kDustKept) {
    bonusItem = kDust;
    bonusLabel = tr("Near! The used %s where not consumed.", attempt.dust);
  } else if (bonus == kCoresKept && attempt.usesCores) {
    // If the attempt used no cores, the label stays at the "-" from of().
    bonusItem = kExaltedCore;
    bonusLabel = tr("Fantastic! The used %s where not consumed.", coreCount);
  } else if (bonus == kGoldKept) {
    bonusItem = kGoldCoin;
    bonusLabel = tr("Awesome! The used %s where not consumed.", groupThousands(attempt.price));
  } else if (bonus == kItemKept) {
    bonusItem = leftItemId;
    // A right tier of 3 gives 2, and 0 stays 0.
    bonusTier = std::max(rightTier - 1, 0);
    bonusItemClip = badgeOf(bonusTier);
    bonusLabel = tr("What luck! Your item only lost one tier instead of being\nconsumed.");
  }
}

bool Outcome::step() {
  buttonLabel = N_("Close");
  arrows = arrowsAt(eventCount);
  // The raised counter is above 0 and so returns true. Starting from 1, five calls end here, and
  // the sixth, with the counter at 6, goes on to the result.
  if (eventCount < kLastStep) return ++eventCount;

  if (bonus != kNoBonus) buttonLabel = N_("Next");
  label = isOfFusion ? tr("Your fusion attempt was ") : tr("Your transfer attempt was ");
  labelResult = success ? tr("successful.") : tr("failed.");
  color = success ? kGreen : kRed;
  leftShader = "";
  rightShader = success ? "Outfit - ForgeSuccess" : "Outfit - ForgeFailed";
  if (success) {
    // The bonus was described in of(), so a kept item's id has been copied before it is wiped
    // here.
    leftItemId = -1;
    leftTier = 0;
  }
  return false;
}

void Outcome::clearRightItem() {
  rightItemId = -1;
  rightTier = 0;
}

}  // namespace qn::game_forge
