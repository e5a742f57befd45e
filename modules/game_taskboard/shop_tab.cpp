/*
 * Requests the offers when the tab is selected, turns them into records for the template and sends
 * a purchase once the player agrees. Offers from the server and from scripts both pass through
 * onData and parseOffer, which lets a helper for the type of offer fill in the preview. A new
 * balance only adjusts canAfford in the finished records. The result of a purchase changes no
 * offer; it is shown only if it is a failure.
 */
#include "modules/game_taskboard/shop_tab.h"

#include "engine/protocol/messages/tasks.h"
#include "modules/game_taskboard/constants.h"
#include "modules/game_taskboard/helpers.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/payments.h"

namespace qn::game_taskboard {
namespace {

/// Who sits on a mount that is offered.
constexpr std::pair<const char*, int> kRider[] = {{"lookType", 128}, {"lookHead", 95},  {"lookBody", 114},
                                                  {"lookLegs", 95},  {"lookFeet", 114}, {"lookAddons", 0}};

void addCreature(Record& offer, const Record& told, bool isMount) {
  // For a mount these fields describe the fixed rider, and the told lookType is the mount itself.
  // A told value of 300 leaves lookType at 128 and sets lookMount to 300; for an outfit it would
  // be lookType 300 with lookMount 0.
  for (const auto& [field, ofRider] : kRider) offer.set(field, isMount ? ofRider : wholeIn(told, field));
  const std::int64_t lookType = wholeIn(told, "lookType");
  offer.set(isMount ? "isMount" : "isOutfit", lookType > 0);
  offer.set("isCreaturePreview", lookType > 0);
  if (lookType > 0) {
    offer.set(isMount ? "lookMount" : "lookType", lookType);
    offer.set("previewType", "creature");
    // Built from the offer and not from what was told, so it has to follow the lines that set
    // lookType or lookMount.
    offer.set("previewOutfit", Record{{"type", offer.get("lookType")},
                                      {"head", offer.get("lookHead")},
                                      {"body", offer.get("lookBody")},
                                      {"legs", offer.get("lookLegs")},
                                      {"feet", offer.get("lookFeet")},
                                      {"addons", offer.get("lookAddons")},
                                      {"mount", offer.get("lookMount")}});
    return;
  }
  // The loop has written a 0 for the outfit, which is taken out again. A mount keeps the rider's
  // value, but neither gets a preview.
  if (!isMount) offer.remove("lookType");
  warning("[TaskBoard][Shop] {} without lookType (id={}, title={})", isMount ? "Mount" : "Outfit",
          offer.get("id").asText(), offer.get("title").text());
}

void addItem(Record& offer, const Record& told) {
  const std::int64_t itemId = wholeIn(told, "itemId");
  // A missing id becomes 0, and the offer then has no preview type.
  offer.set("itemId", itemId);
  offer.set("isItem", itemId > 0);
  if (itemId > 0) offer.set("previewType", "item");
}

// Replaces the title, description and price that parseOffer has set from the message. The price
// becomes the cost of the next purchase, so this must run before parseOffer compares it with the
// balance.
void addBonus(Record& offer, const Record& told) {
  for (const char* field : {"maxPurchases", "currentPurchases", "nextCost"}) offer.set(field, wholeIn(told, field));
  offer.set("title", tr(kBonusTitle));
  offer.set("description", tr(kBonusDescription, wholeIn(told, "currentPurchases")));
  offer.set("imageSource", picturePath(kBonusPicture));
  offer.set("price", wholeIn(told, "nextCost"));
  offer.set("isBonus", true);
  offer.set("previewType", "icon");
}

void addExpansion(Record& offer) {
  offer.set("imageSource", picturePath("icon_tasksystem_expansion"));
  offer.set("previewType", "icon");
}

std::string failureText(int code) {
  const std::string texts[] = {tr("Item not found."), tr("Already purchased."), tr("Not enough Hunting Task Points."),
                               tr("You need the base outfit first."), tr("Store inbox error.")};
  // Codes count from 1 and the texts from 0: code 2 gives "Already purchased.", while 0 or 6 gives
  // the general text with its number.
  return code >= 1 && code <= std::ssize(texts) ? texts[code - 1] : tr("Purchase failed (code %d).", code);
}

}  // namespace

void ShopTab::onGameStart() {
  connect(board().phase(), Session::heard<event::ShopData>(),
          [this](const event::ShopData& data) { onData(toValue(data.offers)); });
  connect(board().phase(), Session::heard<event::ShopResult>(),
          [this](const event::ShopResult& result) { onResult(result.code); });
}

void ShopTab::reset() {
  offers_ = List();
  balance_ = 0;
}

void ShopTab::onSelected() { session().send(request::RequestTaskShop{}); }

void ShopTab::onData(const Value& offers) {
  // The new list is completed before it replaces the old one.
  List parsed;
  for (const Record& told : recordsOf(offers)) parsed.push_back(parseOffer(told));
  offers_ = std::move(parsed);
}

Record ShopTab::parseOffer(const Record& told) const {
  const auto type = static_cast<OfferType>(wholeIn(told, "offerType"));
  Record offer{{"id", wholeIn(told, "id")},
               {"title", told.get("title").text()},
               {"description", told.get("description").text()},
               {"price", wholeIn(told, "price")},
               {"offerType", toValue(type)},
               {"bought", wholeIn(told, "bought") == 1},
               {"backdrop", offerBackdrop(type)},
               {"lookMount", 0}};
  if (type == OfferType::Outfit || type == OfferType::Mount) addCreature(offer, told, type == OfferType::Mount);
  if (type == OfferType::Item || type == OfferType::ItemDouble) addItem(offer, told);
  if (type == OfferType::BonusPromotion) addBonus(offer, told);
  if (type == OfferType::WeeklyExpansion) addExpansion(offer);
  // Read back from the offer, since a bonus has put its next cost in place of the told price.
  const std::int64_t price = offer.get("price").whole();
  // A balance_ of 0 may just mean that no change has been reported since the reset, so the
  // player's own balance is asked.
  const auto balance = balance_ > 0 ? balance_ : static_cast<std::int64_t>(balanceOf(ResourceType::TaskHunting));
  offer.set("canAfford", balance >= price);
  offer.set("displayPrice", groupThousands(price));
  return offer;
}

void ShopTab::onBalance(ResourceType kind, std::uint64_t balance) {
  // Changes of other resources do not concern the shop's prices.
  if (kind == ResourceType::TaskHunting) updateBalance(balance);
}

void ShopTab::updateBalance(const Value& balance) {
  // What is no number counts as 0, after which parseOffer asks the player's balance again.
  balance_ = wholeOf(balance).value_or(0);
  for (Value& offer : offers_.changeList()) {
    const bool canAfford = balance_ >= offer.record().get("price").whole();
    // A record is written only when its flag flips. At a price of 500, a drop from 600 to 550
    // leaves it alone, and a drop to 499 sets it to false.
    if (offer.record().get("canAfford").flag() != canAfford) offer.changeRecord().set("canAfford", canAfford);
  }
}

void ShopTab::buy(const Value& offerId) {
  const auto id = wholeOf(offerId);
  for (const Value& each : offers_.list()) {
    const Record& offer = each.record();
    // An id that is no number gives an empty optional, which equals no offer's id. So the question
    // appears only with a real id, and the callback may read it without a check.
    if (offer.get("id").whole() != id) continue;
    // Returning here ends the search, so a second offer with the same id brings no second
    // question. An unknown id ends the loop silently.
    return board().askOne(
        tr("Confirm Purchase"),
        tr("Do you really want to buy '%s' for %s Hunting Task Points?", offer.get("title"), offer.get("displayPrice")),
        [id] { payments().send(request::BuyTaskShopOffer{fromValue<std::uint16_t>(*id)}); });
  }
}

void ShopTab::onResult(int code) {
  // Code 0 is success and needs no message.
  if (code != 0) board().tell(tr("Purchase Failed"), failureText(code));
}

Class& ShopTab::type() {
  using Self = ShopTab;
  // Made once, at the first call. For onShopResult scripts pass a value ahead of the code, which
  // is ignored.
  static Class c = Class::of<Self>("ShopTab", Object::type())
                       .property("shopItems", [](Self& self) { return self.offers_; })
                       .property("shopBalance", [](Self& self) { return self.balance_; })
                       .operation("onShopData", &Self::onData)
                       .operation("onShopResult", [](Self& self, const Value&, int code) { self.onResult(code); })
                       .operation("parseShopItem", &Self::parseOffer)
                       .operation("updateShopBalance", &Self::updateBalance)
                       .operation("buyItem", &Self::buy);
  return c;
}

}  // namespace qn::game_taskboard
