#pragma once

#include <optional>
#include <string>

#include "engine/protocol/messages/hunting.h"

namespace qn::game_notifications {

/// What a banner shows beside its texts: the first of these that is given.
struct BannerExtra {
  std::optional<int> itemId, raceId, lookType, skinType;
  bool operator==(const BannerExtra&) const = default;
};
DESCRIBE(BannerExtra, itemId, raceId, lookType, skinType)

struct BannerContents {
  static constexpr int kUsualHold = 3000;  // milliseconds

  std::string title, description, image;
  BannerExtra extra = {};
  int hold = kUsualHold;
  bool operator==(const BannerContents&) const = default;
};

/// The numbers of categories and of simple events, by their names in scripts: CLIENT_EVENT_TYPE_LEVEL is 4.
Record clientEventNumbers();
/// As scripts name it: a category, then what that has to tell.
event::ClientEvent clientEventOf(int category, const List& details);
/// None for an event that has no banner.
std::optional<BannerContents> bannerOf(const event::ClientEvent& event);

}  // namespace qn::game_notifications
