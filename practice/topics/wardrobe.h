#pragma once

#include "engine/protocol/messages/outfits.h"
#include "practice/topic.h"

namespace qn::practice {

/// The outfits and mounts that a character owns, which of them he wears, and whether he rides.
class Wardrobe : public Topic {
 public:
  /// With their states: what he does not own is for sale in the store. The shop's many are listed once he owns them.
  std::vector<event::OutfitChoice> outfitsOf(Player& player) const;
  std::vector<event::MountChoice> mountsOf(Player& player) const;
  /// All that his client can show.
  event::OutfitWindow offerFor(Player& player) const;
  /// The addons are added to those that he has.
  void giveOutfit(Player& player, std::uint16_t lookType, std::uint8_t addons);
  /// False for a look that is no mount.
  bool giveMount(Player& player, std::uint16_t lookType);
  /// With at least these addons.
  bool ownsOutfit(Player& player, std::uint16_t lookType, std::uint8_t addons) const;
  bool ownsMount(Player& player, std::uint16_t lookType) const;

 private:
  void start() override;
  /// None for a look that the game data lack.
  std::optional<std::string> nameOf(std::uint16_t lookType) const;
  void onRequest(Player& player, const request::RequestOutfit&);
  void onChange(Player& player, const request::ChangeOutfit& change);
  void onMount(Player& player, const request::SetMounted& mounted);
};

}  // namespace qn::practice
