/*
 * Keeps the twenty latest requests, so that answer can mark and return the newest open one of a
 * kind.
 */
#include "modules/game_interface/container_requests.h"

#include <algorithm>

#include "engine/toolkit/input_router.h"

namespace qn::game_interface {

void ContainerRequests::add(const ThingRef& item) {
  constexpr std::size_t kRemembered = 20;  // some are never answered
  latest_.insert(latest_.begin(), {item.itemId, item.pos, InputRouter::the().isInputHeard()});
  if (latest_.size() > kRemembered) latest_.pop_back();
}

const ContainerRequest* ContainerRequests::answer(std::uint16_t itemId) {
  const auto found = std::ranges::find_if(
      latest_, [=](const ContainerRequest& request) { return request.itemId == itemId && !request.isAnswered; });
  if (found == latest_.end()) return nullptr;
  found->isAnswered = true;
  // Points into latest_, so it must not be kept beyond the next add.
  return &*found;
}

}  // namespace qn::game_interface
