/*
 * Draws houses into widgets: showHouseRow fills one row of the list, showHouseDetail the detail
 * pane, and both use showIcons. What appears follows from the fixed facts of a house and from its
 * latest entry, `now`. Nothing is remembered between calls, so the caller has to draw again when
 * the data or the clock has moved on. The pane serves one house after another, so parts that do
 * not apply are hidden rather than left as they were.
 */
#include "modules/game_cyclopedia/tab/house/house_views.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/system/files.h"
#include "modules/game_cyclopedia/races.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_cyclopedia {
namespace {

constexpr const char *kCaption = "#909090", *kPlain = "#ece4d6", *kAuctioned = "#00F000";

void showIcons(Widget& icons, const HouseRow* house) {
  icons.setVisible(house);
  if (!house) return;
  icons.find("description").setVisible(!house->facts.description.empty());
  icons.find("description").setTooltip(house->facts.description);
  icons.find("owner").setVisible(house->isYourOwner);
  icons.find("offered").setVisible(house->isOfferedToYou());
  icons.find("transfer").setVisible(house->isYourOwner && house->isInTransfer());
  icons.find("shop").setVisible(house->facts.isShop);
}

// Texts, each followed by its colour. Tenancy goes before the auction state, and a house that is
// neither rented, in transfer nor auctioned gets an empty list. The time left is counted from the
// clock at the moment of drawing, so it goes stale until the row is drawn again.
List statusOf(const HouseRow& house) {
  const event::HouseEntry& now = house.now;
  if (house.isRented() || house.isInTransfer())
    return {tr("Status:  "), kCaption, tr("rented by %s", now.owner), kPlain};
  if (now.state != event::HouseEntry::kAuctioned) return {};
  const std::string bid = house.hasBid() ? tr(" (Bid: %s Ends in: %s)", groupThousands(now.hightestBid),
                                              timeLeftText(now.bidEnd - unixTime()))
                                         : tr(" (no bid yet)");
  return {tr("Status:  "), kCaption, tr("auctioned"), kAuctioned, bid, kPlain};
}

/// Lines of a caption and a value, on a "HouseLines".
void showLines(Widget& lines, const std::string& captions, const std::string& values) {
  lines.setText(values);
  lines.find("captions").setText(captions);
}

// Without a value the parent of the amount is hidden, so what surrounds the number disappears with
// it; that parent must exist. The 0 written in that case is not seen.
void showAmount(Widget& pane, const char* id, std::optional<std::uint64_t> gold) {
  Widget& amount = pane.find(id);
  needed(amount.parent()).setVisible(gold.has_value());
  amount.setText(groupThousands(gold.value_or(0)));
}

void showPicture(Widget& box, const HouseRow* house) {
  const std::string name = house ? fmt::format("houses/{}.png", house->facts.id) : "";
  // The check needs the path with kImages in front, while showImage gets the name without it, such
  // as "houses/12.png" for house 12.
  const bool hasPicture = house && Files::the().exists(kImages + name);
  box.find("noHouse").setVisible(!house);
  box.find("reload").setVisible(house && !hasPicture);
  box.find("houseImage").setVisible(hasPicture);
  if (hasPicture) showImage(box.find("houseImage"), name);
}

}  // namespace

void showHouseRow(Widget& row, const HouseRow& house) {
  row.setId(std::to_string(house.facts.id));
  row.setText(house.facts.name);
  row.find("size").setColoredText(List{tr("Size:     "), kCaption, tr("%s sqm", house.facts.sqm), kPlain});
  row.find("beds").setColoredText(List{tr("Max. Beds: "), kCaption, fmt::format(" {}", house.facts.beds), kPlain});
  row.find("rent").setText(groupThousands(house.facts.rent));
  row.find("status").setColoredText(statusOf(house));
  showIcons(row.find("icons"), &house);
}

void showHouseDetail(Widget& pane, const HouseRow* house) {
  showPicture(pane.find("MapViewbase"), house);
  showIcons(pane.find("icons"), house);
  pane.find("facts").setVisible(house);
  if (!house) return;

  const event::HouseEntry& now = house->now;
  // A bid goes before a tenant, so at most one of the two is true; with neither, the pane invites
  // a first bid. A transfer counts only with a tenant, so a bid hides the transfer part too.
  const bool hasBid = house->hasBid(), hasTenant = !hasBid && (house->isRented() || house->isInTransfer());
  const bool isInTransfer = hasTenant && house->isInTransfer();
  pane.find("AuctionLabel").setText(hasTenant ? tr("Rental Details") : tr("Auction"));
  Widget& text = pane.find("AuctionText");
  text.setOn(!hasBid && !hasTenant);
  if (hasBid)
    showLines(text, tr("Hightest Bidder:\nEnd Time:"), now.bidName + '\n' + houseTime(now.bidEnd));
  else if (hasTenant)
    showLines(text, tr("Tenant:\nPaid Until:"), now.owner + '\n' + houseTime(now.paidUntil));
  else
    showLines(text, "", tr("There is no bid so far.\nBe the first to bid on this house."));
  showAmount(pane, "highestBid", hasBid ? std::optional(now.hightestBid) : std::nullopt);
  // The limit is shown only to the player whose own bid is the highest.
  showAmount(pane, "yourLimitBid", hasBid && house->isYourBid() ? std::optional(now.bidHolderLimit) : std::nullopt);

  for (const char* id : {"subAuctionLabel", "subAuctionText"}) pane.find(id).setVisible(isInTransfer);
  showLines(pane.find("subAuctionText"), tr("New Owner:\nDate:"), now.transferPlayer + '\n' + houseTime(now.time));
  showAmount(pane, "transferValue", isInTransfer ? std::optional(now.transferValue) : std::nullopt);
}

}  // namespace qn::game_cyclopedia
