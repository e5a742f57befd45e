/*
 * Lets the player's choice win over reports that contradict it for five seconds.
 */
#include "modules/modulelib/tracking_choices.h"

#include "engine/base/clock.h"

namespace qn {
namespace {

constexpr int kChoiceLastsMs = 5000;

}  // namespace

void TrackingChoices::choose(std::uint16_t id, bool isTracked) {
  choices_[id] = {isTracked, clockMillis() + kChoiceLastsMs};
}

bool TrackingChoices::settle(std::uint16_t id, bool isReported) {
  const auto found = choices_.find(id);
  if (found == choices_.end()) return isReported;
  // Chosen on at 1000, a report of off at 3000 still gives on; at 6000 it gives off and the choice
  // is dropped.
  if (found->second.expiresAt > clockMillis() && found->second.isTracked != isReported) return found->second.isTracked;
  choices_.erase(found);
  return isReported;
}

std::map<std::uint16_t, bool> TrackingChoices::live() const {
  std::map<std::uint16_t, bool> live;
  for (const auto& [id, choice] : choices_)
    if (choice.expiresAt > clockMillis()) live[id] = choice.isTracked;
  return live;
}

}  // namespace qn
