/*
 * Fills the store's widgets from plain data: product rows, history rows and the card with the
 * chosen product's details. Nothing is remembered here; each call overwrites what the widgets
 * showed and rebuilds the offer panels, so a caller redraws by calling again with current data.
 * What a click on a buy button does comes in through the callbacks of ProductDetails.
 */
#include "modules/game_store/product_view.h"

#include "engine/base/clock.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/scroll_area.h"
#include "modules/game_store/description.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/payments.h"

namespace qn::game_store {
namespace {

// Side of one square icon. The icons lie side by side in one image, so icon 2 is cut out from x =
// 26.
constexpr int kInlineIcon = 13;
constexpr const char* kNotAvailable =
    N_("The product is currently not available for this character. See the buy button tooltip for details.");

/// The label's "checked" state selects the icon of transferable coins; "on" marks a price that the player cannot
/// afford.
void showPrice(Widget& panel, const Offer& offer, bool isAffordable) {
  // All three properties are set on each call, so nothing of an earlier offer is left on the
  // label.
  Widget& label = panel.find("lblPrice");
  label.setText(groupThousands(offer.price));
  label.setChecked(offer.coinType == Transferable);
  label.setOn(!isAffordable);
}

void addDescriptionLine(Widget& container, const DescriptionLine& line, bool isError) {
  Widget& element = *Widget::createNeeded("DescriptionLine", &container);
  Widget &icon = element.find("icon"), &text = element.find("text");
  icon.setVisible(line.icon.has_value());
  // The star has an image of its own; other icons are numbers that select a part of the image the
  // element already has.
  if (line.icon == DescriptionLine::kStar)
    icon.change(&ComputedStyle::image, Image::load("/game_store/images/icon-star-gold"));
  else if (line.icon)
    icon.change(&ComputedStyle::imageClip, Rect{*line.icon * kInlineIcon, 0, kInlineIcon, kInlineIcon});
  text.setChecked(line.icon.has_value());
  text.setOn(isError);
  text.setText(line.text);
}

// The container is emptied first, because the lines are appended. Error lines go in before the
// description, so they stand at the top, where the scroll position is reset to.
void renderDescription(Widget& page, std::string_view text, std::string_view errorText) {
  auto& container = page.find<ScrollArea>("descriptionScrollArea");
  container.destroyChildren();
  container.scrollToTop();
  for (const DescriptionLine& line : descriptionLines(errorText)) addDescriptionLine(container, line, true);
  for (const DescriptionLine& line : descriptionLines(text)) addDescriptionLine(container, line, false);
}

void addOfferPanel(Widget& stack, const Offer& offer, const ProductDetails& details) {
  Widget& panel = *Widget::createNeeded("OfferPanel2", &stack);
  showPrice(panel, offer, details.coins.cover(offer));
  Widget& button = panel.find("btnBuy");
  // "Configurable" wins over the count. With a count of 0 or 1 the button keeps the text from its
  // layout.
  if (details.product.configurable)
    button.setText(tr("Configurable"));
  else if (offer.count > 1)
    button.setText(tr("Buy %dx", offer.count));
  // The open payment is looked at only now, so the card must be drawn again when a payment opens
  // or closes. Store does that on payments().changed.
  button.setEnabled(details.coins.cover(offer) && !offer.disabled && !payments().isOpen());
  // The callback and the offer are copied, since the details passed in may be gone by the time of
  // the click.
  connect(&button, button.clicked, [buy = details.buy, offer] { buy(offer); });
  // The reason is asked for only below this line, so reasonOf is called for disabled offers alone.
  if (!offer.disabled) return;
  button.change(&ComputedStyle::opacity, 0.8);
  // A disabled button shows no tooltip of its own. The list form keeps the server's reason from being read as markup.
  Widget::createNeeded("StoreTooltipOverlay", &panel)
      ->setColoredTooltip(
          List{tr("The product is not available for this character:") + "\n\n- " + details.reasonOf(offer), "#ff7a68"});
}

}  // namespace

void fillProductRow(Widget& row, const Product& product, const std::optional<Coins>& coins, ImageSource& images) {
  row.find("lblName").setText(product.name);
  images.createProductImage(row.find("image"), product.picture);
  Widget& stack = row.find("StackOffers");
  stack.destroyChildren();
  // Without coins a single offer is made up from the product itself. Its count of 0 keeps the
  // amount from being written.
  const std::vector<Offer> offers =
      coins ? offersOf(product) : std::vector{Offer{product.id, product.price, 0, product.coinType}};
  for (const Offer& offer : offers) {
    Widget& panel = *Widget::createNeeded("stackOfferPanel", &stack);
    panel.setId(std::to_string(offer.id));
    panel.setEnabled(!offer.disabled);
    // Without a known balance the price is never marked as too high.
    showPrice(panel, offer, !coins || coins->cover(offer));
    if (offer.count > 0) panel.find("count").setText(fmt::format("{}x", offer.count));
  }
  // One disabled offer is enough to dim the whole row. The full value is written as well, so that
  // a row that is filled again does not stay dim.
  row.change(&ComputedStyle::opacity, std::ranges::any_of(offers, &Offer::disabled) ? 0.5 : 1.0);
}

void fillHistoryRow(Widget& row, const event::StorePurchase& entry) {
  row.find("date").setText(formatLocalTime(entry.time, "%Y-%m-%d, %H:%M:%S").value_or(""));
  Widget& balance = row.find("Balance");
  balance.setText(groupThousands(entry.amount));
  // "on" marks coins that were spent, "checked" the transferable kind, as on the price labels.
  balance.setOn(entry.amount < 0);
  balance.setChecked(entry.coinType == Transferable);
  row.find("Description").setText(entry.description);
}

void showDetails(Widget& page, const ProductDetails& details, ImageSource& images) {
  const std::vector<Offer> offers = offersOf(details.product);
  Widget& card = page.find("productDetails");
  card.find("lblName").setText(details.product.name);
  images.createProductImage(card.find("image"), details.product.picture);
  Widget& stack = card.find("StackOffers");
  stack.destroyChildren();
  for (const Offer& offer : offers) addOfferPanel(stack, offer, details);
  // A single disabled offer brings up the general notice; the reason itself is in the tooltip of
  // that offer's panel.
  renderDescription(card, details.description, std::ranges::any_of(offers, &Offer::disabled) ? tr(kNotAvailable) : "");
}

// Empties the same widgets that showDetails fills, so the two must be kept in step.
void clearDetails(Widget& page) {
  Widget& card = page.find("productDetails");
  card.find("lblName").setText("");
  for (const char* id : {"image", "StackOffers", "descriptionScrollArea"}) card.find(id).destroyChildren();
}

}  // namespace qn::game_store
