#pragma once

#include <vector>

#include "engine/protocol/records.h"

namespace qn::game_interface {

/// Somebody has asked to open a container.
struct ContainerRequest {
  std::uint16_t itemId = 0;
  Position place;           // where it lay
  bool isByPlayer = false;  // else the bot or another script has asked
  bool isAnswered = false;
};

/// Who has asked for a container that opens: the server names only its item's kind.
class ContainerRequests {
 public:
  void add(const ThingRef& item);
  /// The one that is answered by a container of this kind, or none. The next one answers another.
  const ContainerRequest* answer(std::uint16_t itemId);

 private:
  std::vector<ContainerRequest> latest_;  // the newest first
};

}  // namespace qn::game_interface
