/*
 * Turns an average price into a rarity and shows it, as a frame on an item's slot or as a colour
 * in a loot message. Prices go through one table by rarityOf; priceFrame then picks the picture
 * and clip for the player's chosen manner, and showFrame puts them on the widget. Loot text is cut
 * into pieces that carry a rarity or a colour of their own, which lootText flattens for a widget.
 * Frames and tier badges are each shown only if the session has their feature.
 */
#include "modules/gamelib/item_worth.h"

#include <algorithm>

#include "engine/game/session.h"
#include "engine/graphics/image.h"
#include "engine/things/thing_types.h"
#include "modules/client_options/options.h"
#include "modules/gamelib/text_colors.h"

namespace qn {
namespace {

struct Worth {
  std::uint32_t least;
  Rarity rarity;
  Color color;
};
using namespace text_colors;
// Has to run from the dearest down and end at 0: rarityOf takes the first row that the price
// reaches and uses it unchecked. 999 misses 1'000 and stops at 50, so it is Grey.
constexpr Worth kWorths[] = {
    {1'000'000, Rarity::Yellow, kYellow}, {100'000, Rarity::Purple, kPurple}, {10'000, Rarity::Blue, kBlue},
    {1'000, Rarity::Green, kGreen},       {50, Rarity::Grey, kGrey},          {0, Rarity::White, kWhite}};

constexpr const char *kSlot = "/images/ui/item", *kFrames = "/images/ui/rarity_frames",
                     *kCorners = "/images/ui/containerslot-coloredges";
constexpr int kFrame = 32;  // the side of one in its strip

/// The item of a group "{id|name}", given without its braces; none for a group that names no item.
std::optional<LootPiece> lootItem(std::string_view group) {
  constexpr std::string_view kDigits = "0123456789";
  // The first bar with digits right before it counts: in "a|12|sword" the first is passed over,
  // and the second gives id 12 and the name "sword".
  for (std::size_t bar = group.find('|'); bar != group.npos; bar = group.find('|', bar + 1)) {
    const std::string_view before = group.substr(0, bar), digits = before.substr(before.find_last_not_of(kDigits) + 1);
    if (digits.empty()) continue;
    // Kept as a double until it is known to fit, since a long row of digits would overflow an int.
    // Too large an id leaves the name without a rarity.
    const double id = toNumber(digits).value_or(0);
    const ThingType* type = id <= UINT16_MAX ? ThingTypes::the().thingType(static_cast<int>(id)) : nullptr;
    return LootPiece{group.substr(bar + 1), type ? std::optional(rarityOf(type->record().meanPrice)) : std::nullopt};
  }
  return {};
}

/// The same for a group "{words, #rrggbb}".
std::optional<LootPiece> coloredWords(std::string_view group) {
  // The last comma is taken, so the words may contain commas themselves.
  const std::size_t comma = group.rfind(", #");
  if (comma == group.npos) return {};
  const std::string_view color = group.substr(comma + 2);
  if (color.size() != 7 || color.find_first_not_of("0123456789abcdefABCDEF", 1) != color.npos) return {};
  return LootPiece{group.substr(0, comma), {}, color};
}

// White uses the plain slot, so the strips begin with Grey: Green, number 2, starts at (2 - 1) *
// 32 = 32.
std::optional<RarityFrame> priceFrame(std::uint32_t gold) {
  const std::string& manner = options().framesRarity;
  if (manner == "none") return {};
  const Rarity rarity = rarityOf(gold);
  if (rarity == Rarity::White) return RarityFrame{kSlot, {}};
  return RarityFrame{manner == "corners" ? kCorners : kFrames,
                     {(static_cast<int>(rarity) - 1) * kFrame, 0, kFrame, kFrame}};
}

void showFrame(Widget& slot, const std::optional<RarityFrame>& frame) {
  if (!session().hasFeature(Feature::GameColorizedLootValue)) return;
  if (!frame) {
    // Clears only what a frame has put there; another picture is the slot's own and stays.
    const Ref<Image> shown = slot.looks().image;
    if (!shown || (shown != Image::load(kFrames) && shown != Image::load(kCorners))) return;
  }
  slot.change(&ComputedStyle::imageClip, frame ? frame->clip : Rect());
  slot.change(&ComputedStyle::image, Image::load(frame ? frame->picture : kSlot));
}

}  // namespace

Rarity rarityOf(std::uint32_t gold) {
  return std::ranges::find_if(kWorths, [&](const Worth& worth) { return gold >= worth.least; })->rarity;
}

// Each rarity needs its row in the table, as the result of the search is not checked.
Color rarityColor(Rarity rarity) { return std::ranges::find(kWorths, rarity, &Worth::rarity)->color; }

std::optional<RarityFrame> rarityFrame(const ThingType* item) {
  return item ? priceFrame(item->record().meanPrice) : std::nullopt;
}

void showRarity(Widget& slot, const ThingType* item) { showFrame(slot, rarityFrame(item)); }

void showPriceFrame(Widget& slot, std::uint32_t gold) { showFrame(slot, priceFrame(gold)); }

const ThingType* itemTypeOf(const Value& item) {
  if (item.isNumber()) return ThingTypes::the().thingType(fromValue<int>(item));
  if (const auto* thing = dynamic_cast<const Item*>(item.object())) return &thing->thingType();
  return dynamic_cast<const ThingType*>(item.object());
}

Rect tierClip(int tier, bool isSmall) {
  // One small badge is a pixel wider than the step to the next.
  if (isSmall) return {(std::clamp(tier, 1, 10) - 1) * 9, 0, 10, 9};
  return {(std::clamp(tier, 1, 18) - 1) * 18 + 1, 0, 18, 16};
}

void showTier(Widget& slot, int tier, bool isSmall) {
  if (!session().hasFeature(Feature::GameThingUpgradeClassification)) return;
  Widget* badge = slot.childById("tier");
  if (!badge) return;
  // Comes before the early return, so that tier 0 hides a badge left from an earlier item.
  badge->setVisible(tier > 0);
  if (tier <= 0) return;
  const Rect clip = tierClip(tier, isSmall);
  badge->change(&ComputedStyle::image,
                Image::load(isSmall ? "/images/inventory/tiers-strip" : "/images/inventory/tiers-strip-big"));
  badge->change(&ComputedStyle::imageClip, clip);
  // The strips have badges of different sizes, 10 by 9 and 18 by 16, so the widget is resized
  // along with the clip.
  badge->change(&ComputedStyle::imageSize, clip.size());
  badge->setSize(clip.size());
}

std::vector<LootPiece> lootPieces(std::string_view text) {
  // The pieces are views into the given text, which has to outlive them.
  std::vector<LootPiece> pieces;
  const auto add = [&](const LootPiece& piece) {
    if (!piece.text.empty()) pieces.push_back(piece);
  };
  for (;;) {
    // Without an opening brace the second search starts at npos and finds nothing, which ends the
    // loop too.
    const std::size_t open = text.find('{'), close = text.find('}', open);
    if (close == text.npos) break;
    add({text.substr(0, open), {}});
    const std::string_view group = text.substr(open + 1, close - open - 1);
    // An item is tried first, then coloured words; any other group stays as it was written, braces
    // included.
    add(lootItem(group).value_or(coloredWords(group).value_or(LootPiece{text.substr(open, close - open + 1), {}})));
    text.remove_prefix(close + 1);
  }
  add({text, {}});
  return pieces;
}

List lootText(std::string_view text) {
  List colored;
  for (const LootPiece& piece : lootPieces(text)) {
    const std::string color = piece.colorText();
    colored.emplace_back(piece.text);
    colored.emplace_back(color.empty() ? rarityColor(Rarity::White).text() : color);
  }
  return colored;
}

}  // namespace qn
