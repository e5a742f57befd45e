#include "modules/gamelib/item_worth.h"

#include <algorithm>

#include "engine/game/session.h"
#include "engine/graphics/image.h"
#include "modules/client_options/options.h"

namespace qn {
namespace {

struct Worth {
  std::uint32_t least;
  Rarity rarity;
  Color color;
};
constexpr Worth kWorths[] = {{1'000'000, Rarity::Yellow, {242, 224, 100}}, {100'000, Rarity::Purple, {200, 140, 255}},
                             {10'000, Rarity::Blue, {159, 180, 255}},      {1'000, Rarity::Green, {116, 230, 128}},
                             {50, Rarity::Grey, {170, 170, 170}},          {0, Rarity::White, {255, 255, 255}}};

constexpr const char *kSlot = "/images/ui/item", *kFrames = "/images/ui/rarity_frames",
                     *kCorners = "/images/ui/containerslot-coloredges";
constexpr int kFrame = 32;  // the side of one in its strip

}  // namespace

Rarity rarityOf(std::uint32_t gold) {
  return std::ranges::find_if(kWorths, [&](const Worth& worth) { return gold >= worth.least; })->rarity;
}

Color rarityColor(Rarity rarity) { return std::ranges::find(kWorths, rarity, &Worth::rarity)->color; }

void showRarity(Widget& slot, const ThingType* item) {
  if (!session().hasFeature(Feature::GameColorizedLootValue)) return;
  const std::string& manner = options().framesRarity;
  const Ref<Image> plain = Image::load(kSlot);
  if (!item || manner == "none") {
    const Ref<Image> shown = slot.looks().image;
    if (!shown || (shown != Image::load(kFrames) && shown != Image::load(kCorners))) return;
    item = nullptr;
  }
  const Rarity rarity = item ? rarityOf(item->record().meanPrice) : Rarity::White;
  const bool isFramed = rarity != Rarity::White;
  slot.change(&Looks::imageClip, isFramed ? Rect{(static_cast<int>(rarity) - 1) * kFrame, 0, kFrame, kFrame} : Rect());
  slot.change(&Looks::image, isFramed ? Image::load(manner == "corners" ? kCorners : kFrames) : plain);
}

void showTier(Widget& slot, int tier, bool isSmall) {
  if (!session().hasFeature(Feature::GameThingUpgradeClassification)) return;
  Widget* badge = slot.childById("tier");
  if (!badge) return;
  badge->setVisible(tier > 0);
  if (tier <= 0) return;
  // One small badge is a pixel wider than the step to the next.
  const Rect clip =
      isSmall ? Rect{(std::min(tier, 10) - 1) * 9, 0, 10, 9} : Rect{(std::min(tier, 18) - 1) * 18 + 1, 0, 18, 16};
  badge->change(&Looks::image,
                Image::load(isSmall ? "/images/inventory/tiers-strip" : "/images/inventory/tiers-strip-big"));
  badge->change(&Looks::imageClip, clip);
  badge->change(&Looks::imageSize, clip.size());
  badge->setSize(clip.size());
}

}  // namespace qn
