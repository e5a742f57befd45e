/*
 * Puts offers, balances and history entries into widgets that the caller has made: texts,
 * pictures, and what is visible or enabled. Nothing is remembered between calls, so a changed
 * offer or balance shows only after another call. Offer rows and the details pane share the
 * helpers for picture and price, and in both the presence of a second pack decides whether the
 * second set of widgets is seen.
 */
#include "modules/game_shop/offer_view.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/system/files.h"
#include "engine/view/creature_view.h"
#include "engine/view/item_view.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/payments.h"

namespace qn::game_shop {
namespace {

/// The server's name can only select one of the module's pictures, never a file elsewhere.
Ref<Image> pictureNamed(const std::string& name) {
  // A dot counts only at the start: "../x" and ".x" are refused, while "a.b" passes.
  if (name.empty() || name.find_first_of("/\\:") != name.npos || name.starts_with('.')) return nullptr;
  const std::string path = "/game_shop/images/" + name;
  // The check needs the extension, but Image::load gets the path without it.
  return Files::the().exists(path + ".png") ? Image::load(path) : nullptr;
}

// A mount gets the bare look type. For an outfit the player's own colours are added, so that he
// sees it as he would wear it; without a local player it stays bare too.
Outfit outfitOf(const Offer& offer, std::uint16_t lookType) {
  const LocalPlayer* player = session().localPlayer();
  if (offer.categoryId == CATEGORY_MOUNT || !player) return {.type = lookType};
  const Outfit& worn = player->outfit();
  // An outfit's count is no quantity here. Its two lowest bits are the addons: 3 gives both, 4
  // gives none.
  return {.type = lookType,
          .head = worn.head,
          .body = worn.body,
          .legs = worn.legs,
          .feet = worn.feet,
          .addons = static_cast<std::uint8_t>(offer.count & 3)};
}

void showPicture(Widget& frame, const Offer& offer) {
  // The id is narrowed to 16 bits in the next line. Without this limit 65537 would turn into 1 and
  // show a wrong thing.
  const bool isNumbered = offer.id.whole() > 0 && offer.id.whole() <= 0xFFFF;
  const auto number = static_cast<std::uint16_t>(offer.id.whole());
  const bool isItem = isNumbered && (offer.categoryId == CATEGORY_ITEM || offer.categoryId == CATEGORY_EXTRAS);
  const bool isLook = isNumbered && (offer.categoryId == CATEGORY_OUTFIT || offer.categoryId == CATEGORY_MOUNT);
  // The three views share one frame, and each is set on every call, with an empty value where it
  // does not apply. Otherwise the picture of the offer shown before could stay behind the new one.
  frame.find("image").change(&ComputedStyle::image, pictureNamed(offer.id.text()));
  frame.find<ItemView>("item").setItemId(isItem ? number : 0);
  frame.find<CreatureView>("creature").setOutfit(isLook ? outfitOf(offer, number) : Outfit());
}

/// The label's checked state selects the icon of the second currency.
void showPrice(Widget& label, const Offer& offer) {
  label.setText(groupThousands(offer.price));
  label.setChecked(offer.isSecondPrice);
}

std::string countText(const Offer& offer) { return fmt::format("{}x", offer.count); }

}  // namespace

void fillOfferRow(Widget& row, const OfferRow& offer) {
  const auto& [first, second] = offer;
  row.setId(first.name);
  row.find("name").setText(first.name);
  showPicture(row.find("picture"), first);
  showPrice(row.find("price"), first);
  row.find("count").setText(countText(first));
  // With two packs the counts tell them apart. A single pack shows its count only for an item with
  // a numeric id; for an outfit the number would be the addon bits.
  row.find("count").setVisible(second || (first.id.isWhole() && first.categoryId == CATEGORY_ITEM));
  row.find("secondPrice").setVisible(second.has_value());
  row.find("secondCount").setVisible(second.has_value());
  // The second widgets are hidden by now, so their old texts do no harm.
  if (!second) return;
  showPrice(row.find("secondPrice"), *second);
  row.find("secondCount").setText(countText(*second));
}

void fillDetails(Widget& details, const OfferRow& offer, const Balances& balances) {
  const auto& [first, second] = offer;
  // Used for both packs. With two of them the button carries the count, such as "Buy 5" beside
  // "Buy 20"; a single one just says "Buy".
  const auto showPack = [&](const char* button, const char* price, const Offer& pack) {
    details.find(button).setText(second ? tr("Buy %s", pack.count) : tr("Buy"));
    // An open payment blocks the button but leaves the price as it is, which depends on the
    // balance alone.
    details.find(button).setEnabled(balances.cover(pack) && !payments().isOpen());
    showPrice(details.find(price), pack);
    details.find(price).setEnabled(balances.cover(pack));
  };
  details.find("name").setText(first.name);
  showPicture(details.find("picture"), first);
  showPack("buyButton", "price", first);
  details.find("secondBuyButton").setVisible(second.has_value());
  details.find("secondPrice").setVisible(second.has_value());
  if (second) showPack("secondBuyButton", "secondPrice", *second);
}

void fillHistoryRow(Widget& row, const HistoryEntry& entry) {
  row.find("date").setText(entry.date);
  Widget& price = row.find("price");
  // Only an amount above zero gets a plus sign and the "on" state; zero has neither.
  price.setText((entry.price > 0 ? "+" : "") + groupThousands(entry.price));
  price.setOn(entry.price > 0);
  price.setChecked(entry.isSecondPrice);
  row.find("description").setText(entry.name);
}

}  // namespace qn::game_shop
