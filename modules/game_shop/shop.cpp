/*
 * Runs the shop over JSON messages on one extended opcode. The start of a game sends a fetch;
 * onMessage hands replies to handlers that store them in game_ and redraw only if the window
 * exists, so data may arrive before the window is first built. Choosing a category fills the offer
 * list, and a change of selection there fills the details and requests the description. Purchases
 * and gifts go out from dialogs, and the server's answer is shown once those are closed. The end
 * of the game resets game_ as a whole.
 */
#include "modules/game_shop/shop.h"

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/system/data.h"
#include "engine/system/system.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/scroll_area.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/game_shop/category_tree.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/once_closed.h"

namespace qn {

using namespace game_shop;

namespace {

// Both are compared with texts from the server. Offers of the first category open the shop's first
// row when nothing is selected yet; an offer with the second name asks for a new name before it is
// bought.
constexpr const char *kFirstCategory = "Premium Time", *kNameChange = "Name Change";
constexpr int kSearchIcon = 7;
// Compared with the size of the string, so it counts bytes and not letters.
constexpr std::size_t kShortestSearch = 3;
constexpr int entriesPerPage = 25;

// The envelope for outgoing messages, the same shape that onMessage expects from the server.
request::SendExtendedOpcode messageFor(const char* action, Record data) {
  return {GAME_SHOP_CODE, jsonEncode(Record{{"action", action}, {"data", std::move(data)}})};
}

void bringToFront(Widget& window) { showOnTop(window); }

}  // namespace

MODULE(game_shop, Shop, 1300)

Class& Shop::type() {
  // Operations are called by these names, as the benchmark does with "select", so a name must
  // change together with its callers.
  static Class c =
      Class::of<Shop>("Shop", Controller::type())
          .operation("toggle", &Shop::toggle)
          .operation("show", &Shop::show)
          .operation("hide", &Shop::hide)
          .operation("select", &Shop::select)
          .operation("selectOffer", &Shop::selectOffer)
          .operation("onOfferBuy", &Shop::onOfferBuy)
          .operation("showHistory", &Shop::showHistory)
          .operation("hideHistory", &Shop::hideHistory)
          .operation("prevPage", [](Shop& shop) { shop.turnHistory(-1); })
          .operation("nextPage", [](Shop& shop) { shop.turnHistory(1); })
          .operation("buyPoints", &Shop::buyPoints)
          .operation("toggleGiftCoins", &Shop::toggleGiftCoins)
          .operation("changeCoinsAmount", [](Shop& shop, std::int64_t n) { shop.showGiftAmount("coinsAmount", n); })
          .operation("changeTaskPointsAmount",
                     [](Shop& shop, std::int64_t n) { shop.showGiftAmount("taskPointsAmount", n); })
          .operation("confirmGiftCoins", &Shop::confirmGiftCoins)
          .operation("cancelGiftCoins", &Shop::cancelGiftCoins)
          .operation("confirmChangeName", &Shop::confirmChangeName)
          .operation("cancelChangeName", &Shop::cancelChangeName)
          .operation("onTypeSearch", &Shop::onTypeSearch)
          .operation("onSearch", &Shop::onSearch);
  return c;
}

void Shop::onInit() {
  // Registered once for the life of the module, not per game; onMessage therefore checks itself
  // whether a game is running.
  registerExtendedOpcode(GAME_SHOP_CODE, [this](const std::string& text) { onMessage(text); });
}

void Shop::onGameStart() {
  // Set before the fetch, since onMessage drops what arrives while it is false.
  game_.isRunning = true;
  if (auto* toolbar = loaded<Toolbar>()) connect(phase(), toolbar->shopToggled, [this] { toggle(); });
  send("fetch", {});
}

// Messages

void Shop::send(const char* action, Record data) { session().send(messageFor(action, std::move(data))); }

void Shop::pay(Record purchase) { session().send(messageFor("purchase", std::move(purchase))); }

void Shop::onMessage(const std::string& text) {
  // An action that is not in this table is ignored without a word. A new message needs only a
  // handler and an entry here.
  static constexpr std::pair<std::string_view, void (Shop::*)(const Value&)> kHandlers[] = {
      {"fetchBase", &Shop::onGameShopFetchBase},
      {"fetchOffers", &Shop::onGameShopFetchOffers},
      {"fetchDescription", &Shop::onGameShopFetchDescription},
      {"points", &Shop::onGameShopUpdatePoints},
      {"history", &Shop::onGameShopUpdateHistory},
      {"msg", &Shop::onGameShopMsg},
  };
  Value message;
  try {
    message = jsonDecode(text);
  } catch (const std::exception& failure) {
    // A text that is no JSON is logged and dropped, and what the shop already knows stays.
    return error("SHOP json error: {}", failure.what());
  }
  const Value& data = message.record().get("data");
  // Both kinds must pass: "history" sends its data as a list, the other handlers read a record.
  if (!game_.isRunning || !(data.isRecord() || data.isList())) return;
  for (const auto& [action, handler] : kHandlers)
    if (action == message.record().get("action").text()) (this->*handler)(data);
}

void Shop::onGameShopFetchBase(const Value& data) {
  // Without a list of categories the old catalogue stays untouched.
  if (!data.record().get("categories").isList()) return;
  game_.catalogue.setCategories(readCategories(data.record().get("categories")));
  game_.donationLink = data.record().get("url").text();
  // The rows are built anew and none of them is marked, so the old selection must go too. With
  // nothing selected, the arrival of the first category's offers can select a row again.
  game_.category.reset();
  if (hasUi()) showCategories();
}

void Shop::onGameShopFetchOffers(const Value& data) {
  const Value& title = data.record().get("category");
  if (!title.isText()) return;
  game_.catalogue.setOffers(title.text(), readOffers(data.record().get("offers")));
  if (!hasUi()) return;
  const auto& rows = ui().find("categoriesList").children();
  // Offers arrive one category at a time. Those of the selected category are shown at once; others
  // wait in the catalogue. If nothing is selected, "Premium Time" triggers the selection of the
  // top row, whatever that row's title is.
  if (game_.category == title.text())
    showOffers();
  else if (!game_.category && title.text() == kFirstCategory && !rows.empty())
    select(Ref<Widget>(rows.front()));
}

void Shop::onGameShopFetchDescription(const Value& data) {
  const OfferRow* offer = selectedOffer();
  const Value &category = data.record().get("category"), &description = data.record().get("description");
  // The answer may come after the player has moved on to another offer, so its name must still
  // match the selected one.
  if (!offer || data.record().get("name") != Value(offer->name()) || !description.isText()) return;
  // Search results can hold offers of the same name from different categories, so for them the
  // category is compared as well, if the server sent one.
  if (offer->first.originalCategory && category.isText() && category.text() != offer->first.originalCategory) return;
  ui().find("offerDescription").setText(description.text());
  ui().find<ScrollArea>("descriptionScrollArea").scrollToTop();
}

void Shop::onGameShopUpdatePoints(const Value& data) {
  const auto points = readAmount(data.record().get("points")), second = readAmount(data.record().get("secondPoints"));
  // Both numbers must be there. A server without a second currency sends -1 for it, not nothing.
  if (!points || !second) return;
  game_.balances = {*points, *second};
  showBalances();
}

void Shop::onGameShopUpdateHistory(const Value& data) {
  game_.history = readHistory(data);
  // New history starts on its first page; the call with 0 pages only redraws.
  game_.page = 1;
  if (hasUi()) turnHistory(0);
}

void Shop::onGameShopMsg(const Value& data) {
  const Record& message = data.record();
  if (!message.get("msg").isText()) return;
  game_.gifts.answered();
  const bool isInfo = message.get("type").text() == "info", isError = message.get("type").text() == "error";
  // Takes the waiting window out of game_, so that a later answer cannot act on it again. An
  // "info" accepts it; after another type the window goes along to showMessage, which can bring it
  // back.
  SentWindow sent = std::exchange(game_.sent, {});
  if (isInfo) sent.accepted();
  const std::string title = isInfo ? tr("Store Information") : isError ? tr("Store Error") : "";
  // An error closes the shop in any case, an info only if the server asks for it, and a message of
  // another type never does. The last kind has an empty title.
  showMessage(title, message.get("msg").text(), isError || (isInfo && message.get("close").isTrue()), sent);
}

void Shop::showMessage(const std::string& title, const std::string& text, bool isClosing, const SentWindow& refused) {
  // Waits for the first of these that is shown, then starts over and looks at all four again. Two
  // answers in a row are thus read one after the other. The lambda copies the texts, because the
  // references would be dead by then.
  for (Widget* open : {game_.question.get(), game_.nameWindow.get(), game_.giftWindow.get(), game_.message.get()})
    if (open && open->isShown())
      return onceClosed(this, *open, [=, this] { showMessage(title, text, isClosing, refused); });
  if (isClosing) hide();
  // Closing the box leads back to where the player was: to the refused window, or else to the
  // shop. The weak reference is taken now, so that a box outliving its phase does not open the
  // shop in a later game.
  const BoxAction goOn = [this, game = Weak<Object>(phase()), refused](MessageBox& box) {
    box.destroy();
    if (refused)
      refused.bringBack();
    else if (game)
      show();
  };
  // What he has paid for he shall read, also when the game ends meanwhile.
  game_.message = displayGeneralBox(title, text, {{tr("Ok"), goOn}}, goOn, goOn).get();
}

// The window

void Shop::toggle() { hasUi() && ui().isShown() ? hide() : show(); }

void Shop::show() {
  if (!game_.isRunning) return;
  if (!hasUi()) buildWindow();
  // Hidden and not destroyed, so what was entered there is still in place when the dialog is
  // opened again.
  if (game_.giftWindow) game_.giftWindow->hide();
  // Also selects the top category if none is selected, which is how a newly built window gets its
  // first offers.
  hideHistory();
  bringToFront(ui());
  // The shop has just been raised, so an answer that is still open must be raised above it again.
  if (game_.message) bringToFront(needed(game_.message.get()));
}

void Shop::hide() {
  if (game_.giftWindow) game_.giftWindow->hide();
  if (hasUi()) ui().hide();
}

void Shop::buildWindow() {
  Widget& window = loadUi("game_shop");
  // Connected before anything is filled in, so that the very first selection already updates the
  // details.
  connect(&window, window.find<ListView>("offersList").selectionChanged, [this] { updateDescription(); });
  // The marks on the rows belonged to a window that is gone. Resetting lets hideHistory, which
  // show calls next, select a row in the new one.
  game_.category.reset();
  showCategories();
  showBalances();
  // Shows the history that may have arrived before the window was there.
  turnHistory(0);
}

void Shop::showBalances() {
  const Balances& balances = game_.balances;
  if (hasUi()) {
    ui().find("balance").setText(groupThousands(balances.points));
    ui().find("secondBalance").setText(groupThousands(balances.secondPoints));
    ui().find("secondBalance").setVisible(balances.hasSecondCurrency());
    // The buy buttons depend on the balance, so the details of the selected offer are filled
    // again.
    if (const OfferRow* offer = selectedOffer()) fillDetails(ui().find("offerDetails"), *offer, balances);
  }
  // Outside the condition above, because the gift dialog can be open without the shop window
  // having been built.
  Widget* gift = game_.giftWindow.get();
  if (!gift) return;
  gift->setOn(balances.hasSecondCurrency());
  gift->find("taskPoints").setVisible(balances.hasSecondCurrency());
  gift->find("coinsBalance").setText(tr("Transferable Quend Coins: ") + groupThousands(balances.points));
  gift->find("taskPointsBalance").setText(tr("Transferable Task points: ") + groupThousands(balances.secondPoints));
  // The second balance is -1 without a second currency; the lower limit of 0 keeps such a number
  // from becoming the end of a slider.
  gift->find<ScrollBar>("coinsSlider").setMaximum(std::max<double>(balances.points, 0));
  gift->find<ScrollBar>("taskPointsSlider").setMaximum(std::max<double>(balances.secondPoints, 0));
}

void Shop::openDialog(Weak<Widget>& dialog, std::string_view layout) {
  // A dialog still waiting for its answer is replaced. Destroying it empties the weak reference,
  // and the next line then opens a new one; a dialog that is not waiting is kept with its entries.
  if (dialog && dialog.get() == game_.sent.get()) dialog->destroy();
  if (!dialog) dialog = openLayoutModal(layout);
}

// Categories and offers

void Shop::showCategories() {
  Widget& list = ui().find("categoriesList");
  list.destroyChildren();
  for (const Category& category : game_.catalogue.categories()) addCategoryRow(list, category);
  // No category is selected at this point, so no offers may remain from an earlier one.
  ui().find<ListView>("offersList").clear();
}

void Shop::select(const Ref<Widget>& row) {
  // The click can come from the button inside a row; its parent is then the row that carries the
  // title.
  selectCategory(titleSelectedBy(row->styleName() == "ShopCategoryButton" ? needed(row->parent()) : *row));
  hideHistory();
}

void Shop::selectCategory(const std::optional<std::string>& title) {
  Widget& list = ui().find("categoriesList");
  // The row of search results exists only while it is selected. Going to another category, or to
  // none, removes it.
  if (Widget* results = list.childById(kSearchResults); results && title != kSearchResults) results->destroy();
  game_.category = title;
  markCategory(list, title);
  // Without a title the offer list keeps its rows; showHistory hides them instead.
  if (title) showOffers();
}

void Shop::showOffers() {
  auto& list = ui().find<ListView>("offersList");
  // The old selection is dropped before the items change, so that it does not carry over to the
  // new list.
  list.select({});
  list.setItems(game_.catalogue.rowsOf(game_.category.value_or("")), &OfferRow::key, fillOfferRow);
  if (list.count() > 0) list.select(0);
  ui().find("noOffers").setVisible(list.count() == 0);
}

void Shop::selectOffer(const Ref<Widget>& row) {
  auto& list = ui().find<ListView>("offersList");
  if (const OfferRow* offer = list.itemOf<OfferRow>(needed(row.get()))) list.selectKey(offer->key());
}

// Null without a window or without a selection, so message handlers may call it at any time.
const OfferRow* Shop::selectedOffer() const {
  return hasUi() ? ui().find<ListView>("offersList").selected<OfferRow>() : nullptr;
}

void Shop::updateDescription() {
  const OfferRow* offer = selectedOffer();
  Widget& details = ui().find("offerDetails");
  details.setVisible(offer != nullptr);
  if (!offer) return;
  // For a search result the selected category is only the results row, so the server is asked
  // about the category where the offer was found. The text arrives later in
  // onGameShopFetchDescription.
  send("getDescription",
       {{"category", offer->first.originalCategory.value_or(game_.category.value_or(""))}, {"name", offer->name()}});
  fillDetails(details, OfferRow(*offer), game_.balances);
}

void Shop::onTypeSearch() {
  ui().find("searchButton").setEnabled(ui().find("searchText").text().size() >= kShortestSearch);
}

void Shop::onSearch() {
  Widget &field = ui().find("searchText"), &list = ui().find("categoriesList");
  // The same limit that onTypeSearch puts on the button, since this operation can also be called
  // without it.
  if (field.text().size() < kShortestSearch) return;
  // The search must come first, because selectCategory at once shows the rows found. The results
  // row must exist by then too, or it could not be marked; a second search in a row reuses it.
  game_.catalogue.search(field.text());
  if (!list.childById(kSearchResults)) addCategoryRow(list, {kSearchResults, {}, kSearchIcon});
  selectCategory(kSearchResults);
  hideHistory();
  field.setText("");
}

// Purchases

void Shop::onOfferBuy(const Ref<Widget>& button) {
  const OfferRow* row = selectedOffer();
  if (!row) {
    tell(tr("Error"), tr("Something went wrong, make sure to select category and offer."));
    return;
  }
  // The second pack needs both its button and its presence; in any other case the first pack is
  // bought. The offer is copied, as the list may change while the question is open.
  const Offer offer = row->second && button && button->id() == "secondBuyButton" ? *row->second : row->first;
  // The count is named only where two packs compete, as in "5x Rune"; a single pack goes by its
  // name.
  const std::string what = row->second && offer.count > 1 ? fmt::format("{}x {}", offer.count, offer.name) : offer.name;
  const auto buy = [this, offer] { offer.name == kNameChange ? changeName(offer) : pay(purchaseOf(offer)); };
  // The shop makes room for the question. Declining shows it again; after a purchase it returns
  // when the server's message is closed.
  hide();
  game_.question =
      &confirm(tr("Purchase Confirmation"),
               tr("Do you want to buy %s for %s points?", what, groupThousands(offer.price)), buy, [this] { show(); });
}

void Shop::changeName(const Offer& offer) {
  // Kept until confirmChangeName, since the dialog itself knows only the new name.
  game_.nameChange = offer;
  openDialog(game_.nameWindow, "changename");
  bringToFront(needed(game_.nameWindow.get()));
}

void Shop::confirmChangeName() {
  if (!game_.nameWindow || !game_.nameChange) return;
  Record purchase = purchaseOf(*game_.nameChange);
  // This purchase goes out with the new name as "nick" and without the category a search may have
  // added.
  purchase.remove("originalCategory");
  purchase.set("nick", game_.nameWindow->find("newName").text());
  game_.sent.awaitAnswer(needed(game_.nameWindow.get()));
  pay(std::move(purchase));
}

void Shop::cancelChangeName() {
  if (game_.nameWindow) game_.nameWindow->destroy();
}

void Shop::buyPoints() const {
  if (!game_.donationLink.empty()) SystemServices::the().openWebAddress(game_.donationLink);
}

// Gifts

void Shop::toggleGiftCoins() {
  if (!game_.isRunning) return;
  // The order matters: the dialog must exist before showBalances can set its sliders, and hide()
  // hides it along with the shop, so it is raised last.
  openDialog(game_.giftWindow, "giftcoins");
  hide();
  showBalances();
  bringToFront(needed(game_.giftWindow.get()));
}

void Shop::showGiftAmount(const char* label, std::int64_t amount) {
  // The label is the id of a widget in the dialog; the two slider operations differ only in that.
  if (game_.giftWindow) game_.giftWindow->find(label).setText(tr("Amount to gift: %s", groupThousands(amount)));
}

void Shop::confirmGiftCoins() {
  const Ref<Widget> window = game_.giftWindow.get();
  if (!window) return;
  const std::int64_t coins = roundToWhole(window->find<ScrollBar>("coinsSlider").value());
  const std::int64_t taskPoints = roundToWhole(window->find<ScrollBar>("taskPointsSlider").value());
  const std::string recipient = window->find("recipient").text();
  // The values were read before the question, so moving a slider afterwards does not change what
  // the player agreed to.
  const auto ask = [this, coins, taskPoints, recipient] {
    const Record gift{{"amount", coins}, {"amountSecond", taskPoints}, {"target", recipient}};
    // The dialog waits for an answer only if sendInTurn returns true, and it may have been closed
    // while the question was open.
    if (game_.gifts.sendInTurn(messageFor("transfer", gift)) && game_.giftWindow)
      game_.sent.awaitAnswer(needed(game_.giftWindow.get()));
  };
  if (recipient.empty() || (coins == 0 && taskPoints == 0)) return ask();  // the server says what is missing
  std::string question = tr("Do you really want to give this to %s?", recipient);
  // An amount of 0 is not mentioned. At least one line follows, because two zeros have left above.
  if (coins > 0) question += "\n" + tr("Transferable Quend Coins: ") + groupThousands(coins);
  if (taskPoints > 0) question += "\n" + tr("Transferable Task points: ") + groupThousands(taskPoints);
  game_.question = &confirm(window->text(), question, ask);
}

void Shop::cancelGiftCoins() {
  if (game_.giftWindow) game_.giftWindow->destroy();
  show();
}

// History

void Shop::showHistory() {
  // Having no selected category is also the sign by which hideHistory knows that it must select
  // one on the way back.
  selectCategory({});
  ui().find("offers").hide();
  ui().find("history").show();
}

void Shop::hideHistory() {
  ui().find("history").hide();
  ui().find("offers").show();
  const auto& rows = ui().find("categoriesList").children();
  // A category chosen in the meantime is kept; only without one does the top row step in.
  if (!game_.category && !rows.empty()) selectCategory(titleSelectedBy(*rows.front()));
}

void Shop::turnHistory(int pages) {
  const int entries = static_cast<int>(game_.history.size());
  // Rounds up: 51 entries give (51 + 24) / 25 = 3 pages. An empty history still counts as one
  // page, so that the clamp below has a valid range.
  const int last = std::max((entries + entriesPerPage - 1) / entriesPerPage, 1);
  // Turning past either end stays on the last valid page, and 0 just redraws the current one.
  const int page = game_.page = std::clamp(game_.page + pages, 1, last);
  // Page 3 of 51 entries takes those from 50 up to 51, a single one; the minimum keeps the end
  // inside the history.
  std::vector<HistoryEntry> shown(game_.history.begin() + (page - 1) * entriesPerPage,
                                  game_.history.begin() + std::min(page * entriesPerPage, entries));
  auto& list = ui().find<ListView>("historyList");
  list.select({});
  list.setItems(std::move(shown), &HistoryEntry::date, fillHistoryRow);
  if (list.count() > 0) list.scrollTo(0);
  list.find("empty").setVisible(list.count() == 0);
  ui().find("pageLabel").setText(tr("Page %d/%d", page, last));
  ui().find("prevPageButton").setVisible(page > 1);
  ui().find("nextPageButton").setVisible(page < last);
}

}  // namespace qn
