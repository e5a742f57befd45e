/*
 * Carries a purchase from its question through the request to the server's outcome, and a gift of
 * coins along a similar way. buy() picks the dialog, accept() or the name dialog's Ok button sends
 * the request, and showStatus() or showError() closes the processing box and settles what was
 * sent. Each kind of dialog has one weak pointer, and replace() closes the old dialog before the
 * pointer takes a new one. sent_ remembers the name or gift window that awaits an answer, so that
 * an error can bring it back.
 */
#include "modules/game_store/store_dialogs.h"

#include "engine/toolkit/library/scroll_bar.h"
#include "modules/game_store/store.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/once_closed.h"
#include "modules/modulelib/payments.h"

namespace qn::game_store {
namespace {

constexpr std::size_t kShortestRecipient = 2;

// The status box's strip of frames
constexpr int kFrameSize = 108, kFrames = 12;
constexpr int kFrameMilliseconds = 120, kStatusMilliseconds = 2000;

/// Escape and the close button end it; Enter and the Ok button run the action.
void bindButtons(Widget& dialog, const std::function<void()>& ok) {
  const auto cancel = [&dialog] { dialog.destroy(); };
  connect(&dialog, dialog.find("closeButton").clicked, cancel);
  connect(&dialog, dialog.find("buttonOk").clicked, ok);
  // The cast throws std::bad_cast for any other widget, so the root of a dialog passed here must
  // be a WindowWidget.
  auto& window = dynamic_cast<WindowWidget&>(dialog);
  connect(&dialog, window.escapePressed, cancel);
  connect(&dialog, window.enterPressed, ok);
  dialog.focus();
}

}  // namespace

void StoreDialogs::destroy() {
  for (auto* dialog : {&acceptWindow_, &processingWindow_, &messageBox_, &changeNameWindow_, &transferPointsWindow_})
    close(*dialog);
  Object::destroy();
}

void StoreDialogs::close(Weak<Widget>& dialog) {
  // The pointer is emptied before the widget is destroyed, so code that runs during destroy()
  // already finds no dialog here, and a second close does nothing.
  if (const Weak<Widget> open = std::exchange(dialog, {})) open->destroy();
}

Widget& StoreDialogs::replace(Weak<Widget>& dialog, const Ref<Widget>& next) {
  close(dialog);
  dialog = next;
  return needed(dialog.get());
}

// Purchases

void StoreDialogs::buy(const Offer& offer, const Product& product) {
  close(acceptWindow_);
  // These products need a text from the player, so they skip the plain question and go to the
  // dialog with a text field.
  if (product.configurable || product.name == "Character Name Change") return displayChangeName(offer, product);
  if (product.name == "Hireling Apprentice") return showError("not yet, UI missing");

  const std::string coins = tr(offer.coinType == Transferable ? "transferable coins" : "regular coins");
  // The offer is captured by value, because the reference parameter may be gone by the time the
  // player presses the button.
  const auto yes = [self = Weak<StoreDialogs>(this), offer] { self->accept(offer); };
  const auto no = [](MessageBox& box) { box.cancel(); };
  // An offer with a count of 0 is shown as one piece: std::max<int>(0, 1) gives "1x".
  const Ref<MessageBox> box = displayGeneralSHOPBox(
      tr("Confirmation of Purchase"),
      tr("Do you want to buy the product \"%s\" for %s %s?", product.name, groupThousands(offer.price), coins),
      tr("%sx %s\nPrice: %s %s", std::max<int>(offer.count, 1), product.name, groupThousands(offer.price), coins),
      {{tr("Buy"), yes}, {tr("Cancel"), no}}, yes, no);
  images_->createProductImage(replace(acceptWindow_, box).find("Box"), product.picture);
}

void StoreDialogs::accept(const Offer& offer) {
  close(acceptWindow_);
  // The balance is read when the player agrees, not when the question opens, so coins gained or
  // spent in between count.
  if (!store_.getCoinsBalance().cover(offer)) return showError(tr("You don't have enough coins"));
  // If send() refuses, the store is not hidden and no processing box appears that would wait for
  // an answer.
  if (!payments().send(request::BuyStoreOffer{offer.id, CLIENT_STORE_OFFER_OTHER})) return;
  store_.hide();
  const auto done = [](MessageBox& box) { box.ok(); };
  replace(processingWindow_, displayGeneralBox(tr("Processing purchase."), tr("Your purchase is being processed"),
                                               {{tr("ok"), done}}, done, done));
}

void StoreDialogs::displayChangeName(const Offer& offer, const Product& product) {
  store_.hide();
  Widget& dialog = replace(changeNameWindow_, store_.openLayoutModal("/game_store/style/changename"));
  Widget& price = dialog.find("lblPrice");
  price.setText(groupThousands(offer.price));
  price.setChecked(offer.coinType == Transferable);
  // The name decides the type, whatever its case: a configurable "Hireling Helper" is sent as
  // CLIENT_STORE_OFFER_HIRELING, and a product without that word as a name change.
  const ClientOfferType type =
      containsIgnoringCase(product.name, "hireling") ? CLIENT_STORE_OFFER_HIRELING : CLIENT_STORE_OFFER_NAMECHANGE;
  bindButtons(dialog, [this, &dialog, id = offer.id, type] {
    const std::string name = dialog.find("transferPointsText").text();
    if (payments().send(request::BuyStoreOffer{id, type, name})) sent_.awaitAnswer(dialog);
  });
}

void StoreDialogs::showError(const std::string& text) {
  close(processingWindow_);
  // sent_ is emptied here and its content handed to the message's callback, so the window that
  // asked comes back through the callback and the next request starts with nothing pending.
  store_.tell(store_.window().text(), text, [refused = std::exchange(sent_, {})] { refused.bringBack(); });
}

void StoreDialogs::showStatus(const std::string& text) {
  // The title is taken from the waiting window, so it must be read before accepted() ends the
  // wait. When no window waits, it is empty and the result box keeps its own title.
  const std::string title = sent_ ? sent_.get()->text() : "";
  close(processingWindow_);
  sent_.accepted();
  showResult(title, text);
}

void StoreDialogs::showResult(const std::string& title, const std::string& text) {
  // While one of these is shown, the call puts itself off until that dialog closes and then starts
  // over. It checks all three again, so the result appears only when none of them is left.
  for (Widget* open : {acceptWindow_.get(), changeNameWindow_.get(), transferPointsWindow_.get()})
    if (open && open->isShown()) return onceClosed(this, *open, [this, title, text] { showResult(title, text); });
  auto& box = dynamic_cast<WindowWidget&>(replace(messageBox_, Widget::createNeeded("confirmarSHOP", &root())));
  box.stayOverOpener();
  if (!title.empty()) box.setText(title);
  box.find("Box").setText(text);
  box.setQuestion(true);
  showOnTop(box);
  connect(this, box.find("buttonAnimation").clicked, [this, &box] { acknowledgeStatus(box); });
  connect(this, box.enterPressed, [this, &box] { acknowledgeStatus(box); });
  // Escape closes the box at once, without the animation and without bringing the store back.
  connect(this, box.escapePressed, [this] { close(messageBox_); });
}

void StoreDialogs::acknowledgeStatus(Widget& box) {
  Widget& button = box.find("buttonAnimation");
  // The disabled button also marks that the animation is running. Enter leads here too, and a
  // second press must not start the timers again.
  if (!button.isEnabled()) return;
  button.setEnabled(false);
  Widget& animation = box.find("animation");
  // The counter is shared, so copies of the callback go on from the same frame. The clip moves
  // through 0, 108, 216 and so on to 1188, then stays on the last frame. Twelve frames of 120 ms
  // take 1440 ms, which fits into the 2000 ms before the box closes.
  const auto nextFrame = [&animation, frame = std::make_shared<int>(0)] {
    animation.change(&ComputedStyle::imageClip,
                     Rect{kFrameSize * std::min((*frame)++, kFrames - 1), 0, kFrameSize, kFrameSize});
  };
  cycleEvent(&animation, nextFrame, kFrameMilliseconds);
  const auto goOn = [this] {
    close(messageBox_);
    // accept() and the name dialog hid the store; it returns unless the player has already opened
    // it again.
    if (!store_.isOpen()) store_.show();
  };
  scheduleEvent(&box, goOn, kStatusMilliseconds);
}

// Gifts

std::int64_t StoreDialogs::giftableCoins() const {
  // A resource balance of 0 or none falls back to the store's own balance. The cap keeps the
  // amount within the 32 bits to which transferPoints() casts it.
  const std::uint64_t resource =
      needed(session().localPlayer()).resourceBalance(ResourceType::TransferableCoins).value_or(0);
  return static_cast<std::int64_t>(
      std::min<std::uint64_t>(resource ? resource : store_.getCoinsBalance().transferable, UINT32_MAX));
}

void StoreDialogs::transferPoints() {
  Widget& dialog = replace(transferPointsWindow_, store_.openLayoutModal("/game_store/style/transferpoints"));
  Widget& recipientField = dialog.find("transferPointsText");
  auto& bar = dialog.find<ScrollBar>("amountBar");
  // This decides whether the button is enabled and is asked again when the action runs, because
  // Enter reaches the action without passing through the button.
  const auto isReady = [this, &recipientField, &bar] {
    const std::int64_t amount = nearestLot(bar.value());
    return trim(recipientField.text()).size() >= kShortestRecipient && amount >= 1 && amount <= giftableCoins() &&
           !payments().isOpen();
  };
  const auto refresh = [this, &dialog, &bar, isReady] {
    const std::int64_t balance = giftableCoins();
    // Integer division rounds down to whole steps: if the step were 25, a balance of 60 would give
    // 50. A balance below one step makes the range 0 to 0.
    const auto most = static_cast<double>(balance / kTransferStep * kTransferStep);
    bar.setRange(std::min<double>(kTransferStep, most), most);
    dialog.find("giftable").setText(groupThousands(balance));
    dialog.find("amount").setText(groupThousands(nearestLot(bar.value())));
    dialog.find("buttonOk").setEnabled(isReady());
  };
  refresh();
  // The bar can go to its minimum only now, after refresh() has set the range.
  bar.setValue(bar.minimum());
  connect(&dialog, bar.valueChanged, refresh);
  connect(&dialog, recipientField.textChanged, refresh);
  // The account's other characters spend them too.
  connect(&dialog, Session::heard<event::ResourcesBalanceChange>(), refresh);
  connect(&dialog, Session::heard<event::ParseStoreGetCoin>(), refresh);
  connect(&dialog, payments().changed, refresh);

  bindButtons(dialog, [this, &dialog, &recipientField, &bar, isReady] {
    if (!isReady()) return;
    const std::string recipient(trim(recipientField.text()));
    const std::int64_t amount = nearestLot(bar.value());
    // The gift is fixed before the question is asked, so moving the bar meanwhile does not alter
    // what is sent.
    const request::TransferCoins gift{recipient, static_cast<std::uint32_t>(amount)};
    store_.confirm(dialog.text(),
                   tr("Do you really want to give this to %s?", recipient) + "\n" + tr("Transferable Quend Coins: ") +
                       groupThousands(amount),
                   [this, gift] {
                     if (payments().send(gift) && transferPointsWindow_)
                       sent_.awaitAnswer(needed(transferPointsWindow_.get()));
                   });
  });
}

}  // namespace qn::game_store
