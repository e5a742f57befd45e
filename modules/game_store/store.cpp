/*
 * Runs the store window during a game: it asks the server for pages and draws the answers. A
 * request goes out through openPage, which remembers it so that refreshPage can repeat it, and the
 * onParse handlers later fill the page and bring it to the front. Everything that belongs to one
 * game lives in PerGameState, made in onGameStart and dropped in onGameEnd. The window is loaded
 * on first use by window(), and parts() goes through it, so a handler that must not load the
 * window has to ask hasUi() first.
 */
#include "modules/game_store/store.h"

#include "engine/base/log.h"
#include "engine/modules/application.h"
#include "engine/script/script_host.h"
#include "engine/system/data.h"
#include "engine/system/system.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/game_shop/shop.h"
#include "modules/game_store/category_list.h"
#include "modules/game_store/product_view.h"
#include "modules/game_store/store_dialogs.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/payments.h"

namespace qn {

using namespace game_store;

namespace {

constexpr int kFirstWithHome = 1310;      // also the first that numbers its reasons
// How long bringUp waits for the categories before it asks for the home page instead.
constexpr int kCategoriesAwaited = 1000;  // ms
constexpr const char* kPracticeCoinsAddress = "http://127.0.0.1:7172/coins";

// Decides whether a "Home" category is added and whether a disabled offer carries its reason as
// text or as a number.
bool isOldProtocol() { return session().clientVersion() < kFirstWithHome; }

// Looked up anew each time, because scripts can change or replace the table. Code that writes to
// it checks isTable() first.
Value website() { return ScriptHost::the().field(ScriptHost::the().global("GameStore"), "website"); }

}  // namespace

/// The window's parts.
struct Store::Parts {
  // Looks up the widgets once, by id, so these ids must exist in the layout. The pages must stand
  // in the order of the Page values, since showPage and isOnPage use those as indexes.
  explicit Parts(const Widget& window)
      : pages{&window.find("HomePanel"), &window.find("panelItem"), &window.find("transferHistory")},
        categories(window.find("listCategory")),
        search(window.find("SearchEdit")),
        coins(window.find("lblQuendCoins")),
        transferableCoins(window.find("lblQuendTransfer")),
        banner(window.find("HomeImagen")),
        homeProducts(window.find<ListView>("HomeProductos")),
        products(window.find<ListView>("listProduct")),
        noProducts(window.find("noProducts")),
        purchases(window.find<ListView>("historyPanel")),
        pageNumber(window.find("lblPage")),
        previousPage(window.find("btnPrevPage")),
        nextPage(window.find("btnNextPage")) {}

  Widget* pages[3];  // by Page
  Widget &categories, &search, &coins, &transferableCoins;
  // The home page
  Widget& banner;
  ListView& homeProducts;
  // The products
  ListView& products;
  Widget& noProducts;
  // The history
  ListView& purchases;
  Widget &pageNumber, &previousPage, &nextPage;
};

// The rows of the product list hold a reference to this state too, and read the coins from it
// whenever they are drawn.
struct Store::PerGameState : RefCounted {
  Ref<ImageSource> images = make<ImageSource>();
  Ref<StoreDialogs> dialogs;
  std::optional<Parts> parts;  // while the window is there
  Coins coins;
  bool hasHeardOfCoins = false;

  Weak<Widget> openedCategory;
  std::vector<std::string> wantedCategory;  // and its sub-category, until the server has named them
  std::string wantedProduct;                // until the next products come
  bool isPageAskedFor = false;              // so that the first category does not open over it
  std::function<void()> askForPage;         // the one that was opened last
  bool isRefreshing = false;                // it was asked for again: what the player selects meanwhile stays selected

  // By offer id. Emptied whenever a category is opened.
  std::map<std::uint32_t, std::string> offerDescriptions;
  // The texts that an offer's reasonIdDisable points into; replaced with each list of products.
  std::vector<std::string> reasonCategory;
  std::vector<event::Banner> bannersHome;
  std::size_t banner = 0;
  // Pages count from 0 here, and from 1 on screen.
  int historyPage = 0, historyPages = 0;
};

MODULE(game_store, Store, 1290)

Store::Store() = default;
Store::~Store() = default;

// Built once, on the first call. The names on the left are what scripts use and need not match the
// methods: "chooseOffert" runs showChosen. "getUI" gives nothing outside a game, and within one it
// loads the window if need be.
Class& Store::type() {
  static Class c =
      Class::of<Store>("Store", Controller::type())
          .operation("show", &Store::show)
          .operation("hide", &Store::hide)
          .operation("toggle", &Store::toggle)
          .operation("getUI", [](Store& self) { return self.game_ ? &self.window() : nullptr; })
          .operation("search", &Store::search)
          .operation("changeImagenHome", &Store::changeImagenHome)
          .operation("chooseHome", &Store::chooseHome)
          .operation("setImagenHttp",
                     [](Store& self, const Ref<Widget>& element, const std::string& path, bool isIcon) {
                       self.game().images->setImagenHttp(needed(element.get()), path, isIcon);
                     })
          .operation("formatNumberWithCommas", [](Store&, std::int64_t value) { return withCommas(value); })
          .operation("chooseOffert", &Store::showChosen)
          .operation("getCoinsWebsite", &Store::getCoinsWebsite)
          .operation("toggleTransferHistory", &Store::toggleTransferHistory)
          .operation("requestTransactionHistory", &Store::requestTransactionHistory)
          .operation("transferPoints", [](Store& self) { self.dialogs().transferPoints(); })
          .operation("displayChangeName", [](Store& self, const Offer& offer, const Product& product) {
            self.dialogs().displayChangeName(offer, product);
          });
  return c;
}

void Store::onInit() {
  LayoutLoader::the().importStyle("style/ui");
  const std::string address = Application::the().service("getCoinsUrl");
  // The global is set before any game starts, so scripts can read the constants from then on.
  // IMAGES_URL is added later, when the server has named its address.
  ScriptHost::the().setGlobal("GameStore", constantsForScripts(address.empty() ? kPracticeCoinsAddress : address));
}

void Store::onGameStart() {
  game_ = make<PerGameState>();
  game_->dialogs = make<StoreDialogs>(*this, game_->images);
  if (auto* toolbar = loaded<Toolbar>()) connect(phase(), toolbar->storeToggled, [this] { toggle(); });

  follow<event::StoreInit>([this](const event::StoreInit& init) {
    game().images->setBaseAddress(init.imageBaseAddress);
    if (website().isTable()) ScriptHost::the().setField(website(), "IMAGES_URL", game().images->baseAddress());
  });
  follow<event::ParseStoreGetCoin>([this](const event::ParseStoreGetCoin& coins) { onParseStoreGetCoin(coins); });
  // Connects a handler to its message; the message type is deduced from the handler's parameter.
  const auto hear = [this]<class Message>(void (Store::*handler)(const Message&)) {
    connect(phase(), Session::heard<Message>(), [this, handler](const Message& message) { (this->*handler)(message); });
  };
  hear(&Store::onParseStoreGetCategories);
  hear(&Store::onParseStoreCreateHome);
  hear(&Store::onParseStoreCreateProducts);
  hear(&Store::onParseStoreOfferDescriptions);
  hear(&Store::onParseStoreGetHistory);
  // The buy buttons are disabled while a payment is open, so the details are drawn again when that
  // changes. Without a window there is nothing to redraw.
  connect(phase(), payments().changed, [this] {
    if (hasUi()) showChosen();
  });
  connect(phase(), Session::heard<event::ParseStoreGetPurchaseStatus>(),
          [this](const event::ParseStoreGetPurchaseStatus& status) { dialogs().showStatus(status.text); });
  connect(phase(), Session::heard<event::ParseStoreError>(), [this](const event::ParseStoreError& failure) {
    // openCategory disabled the buttons until an answer comes. A failed request brings no page
    // that would enable them again, so it is done here.
    setCategoriesEnabled(true);
    dialogs().showError(failure.text);
  });
}

void Store::onGameEnd() {
  // The member is emptied before anything is destroyed, so code that runs meanwhile finds no game,
  // while the local reference keeps the state alive until the end. It is null when no game had
  // started.
  const Ref<PerGameState> ended = std::exchange(game_, nullptr);
  if (!ended) return;
  ended->dialogs->destroy();
  ended->images->destroy();
  if (website().isTable()) ScriptHost::the().setField(website(), "IMAGES_URL", {});
}

StoreDialogs& Store::dialogs() const { return *game().dialogs; }

// The window

Widget& Store::window() {
  if (hasUi()) return ui();
  game();
  Widget& window = loadUi("/game_store/game_store");
  // The parts must be in place before showCoins below, which reaches them through parts() and so
  // comes back into window().
  const Parts& made = game().parts.emplace(window);
  connect(&window, made.products.selectionChanged, [this] { showChosen(); });
  connect(&window, made.homeProducts.selectionChanged, [this] { chooseHome(); });
  showCoins();
  return window;
}

const Store::Parts& Store::parts() {
  window();
  return *game().parts;
}

bool Store::isOnPage(Page page) { return parts().pages[page]->isShown(); }

void Store::toggle() { isOpen() ? hide() : show(); }

void Store::show() {
  if (!game_) return;
  // Read before bringUp, which shows the window. Only a window that was closed has its last page
  // asked for again.
  const bool wasOpen = isOpen();
  bringUp();
  if (!wasOpen) refreshPage();
}

void Store::bringUp() {
  showOnTop(window());
  session().send(request::RequestStore());
  // If the categories are still missing when the time is up, the home page is requested without
  // them. onParseStoreGetCategories cancels this check.
  const auto check = [this] {
    if (!parts().categories.children().empty()) return;
    session().send(request::RequestStoreHome());
    warning("[game_store] The server has not sent the store's categories.");
  };
  if (parts().categories.children().empty()) scheduleNamed("openCheck", check, kCategoriesAwaited);
}

void Store::hide() {
  if (hasUi()) ui().hide();
}

/// Older versions have it in place of the store.
void Store::showShop() {
  if (auto* shop = loaded<Shop>()) shop->show();
}

void Store::showCategory(const std::string& category, const std::string& subCategory, const std::string& product) {
  if (!game_) return;
  if (!session().hasFeature(Feature::GameIngameStore)) return showShop();
  // The wishes are stored before the request, since the categories may not be there yet. If they
  // are, openWantedCategory acts at once; otherwise it acts when they arrive. bringUp is used
  // rather than show, which would also ask for the previous page.
  game().wantedProduct = product;
  game().wantedCategory = {category, subCategory};
  bringUp();
  openWantedCategory();
}

void Store::showPremiumBoost() {
  if (!game_) return;
  if (!session().hasFeature(Feature::GameIngameStore)) return showShop();
  // Set before the categories can arrive, so that the first one does not open over this page. The
  // page belongs to no category, so none stays marked.
  game().isPageAskedFor = true;
  bringUp();
  leaveCategories();
  openPage(request::RequestStorePremiumBoost());
}

void Store::showUsefulThings(UsefulOffer offer) {
  if (!game_) return;
  if (!session().hasFeature(Feature::GameIngameStore)) return showShop();
  game().isPageAskedFor = true;
  bringUp();
  leaveCategories();
  openPage(request::RequestStoreUsefulThings{offer});
}

void Store::showPage(Page page) {
  // Exactly one page is visible at a time.
  for (Widget* each : parts().pages) each->setVisible(each == parts().pages[page]);
}

template <class Request>
void Store::openPage(Request page) {
  // A newly opened page starts without a selection; refreshPage sets this flag so that the
  // selection survives.
  game().isRefreshing = false;
  // The request is kept by value, so it can be sent again at any later time.
  game().askForPage = [page] { session().send(page); };
  game().askForPage();
}

void Store::refreshPage() {
  // The history is not opened through openPage, so askForPage still holds the page before it and
  // the history has to be asked for separately.
  if (isOnPage(kHistoryPage)) {
    session().send(request::RequestStoreHistory());
    return;
  }
  // Nothing to repeat until a first page has been opened.
  if (!game().askForPage) return;
  game().isRefreshing = true;
  game().askForPage();
}

// Coins

void Store::onParseStoreGetCoin(const event::ParseStoreGetCoin& balance) {
  game().hasHeardOfCoins = true;
  game().coins = {balance.coins, balance.transferableCoins};
  // The balance is stored in any case, but coins alone must not load the window.
  if (!hasUi()) return;
  showCoins();
  // The rows mark prices that are too high, and the card enables its buy buttons, by the balance,
  // so both are drawn again.
  parts().products.refresh();
  showChosen();
}

Coins Store::getCoinsBalance() {
  const LocalPlayer* player = session().localPlayer();
  // Once the server has sent the store's coins, they count. Until then the player's own resources
  // stand in for them, and a resource that is not known counts as 0.
  if (game().hasHeardOfCoins || !player) return game().coins;
  const Coins resources{player->resourceBalance(ResourceType::Coins).value_or(0),
                        player->resourceBalance(ResourceType::TransferableCoins).value_or(0)};
  // Warns and redraws only when the amounts differ from those last stored, so repeated calls stay
  // quiet.
  if (std::exchange(game().coins, resources) != resources) {
    warning("[game_store] The server has not sent the store's coins.");
    showCoins();
  }
  return resources;
}

void Store::showCoins() {
  // The two kinds are kept apart, so the total is their sum: 100 ordinary and 50 transferable
  // coins show as 150.
  parts().coins.setText(groupThousands(game().coins.ordinary + game().coins.transferable));
  parts().transferableCoins.setText(tr("(Including: %s", groupThousands(game().coins.transferable)));
}

void Store::getCoinsWebsite() {
  // Read from the script table rather than from the service, so an address set by a script is the
  // one that opens.
  const std::string address = website().plain().record().get("WEBSITE_GETCOINS").text();
  if (address.empty())
    tell(tr("Error"), tr("No data for store URL."));
  else
    SystemServices::the().openWebAddress(address);
}

// Categories

void Store::onParseStoreGetCategories(const event::ParseStoreGetCategories& message) {
  Widget& list = parts().categories;
  // Only the first list is used. A later one is ignored, which keeps the elements and the opened
  // category as they are.
  if (!list.children().empty()) return;
  cancelNamed("openCheck");
  for (const Category& category : categoryTree(message.categories, !isOldProtocol())) {
    Widget& element = addCategoryElement(list, category, *game().images);
    std::vector<Ref<Widget>> elements = subElementsOf(element);
    // The main element joins its sub-elements, so one loop connects all their buttons.
    elements.emplace_back(&element);
    for (const Ref<Widget>& each : elements)
      connect(each.get(), buttonOf(*each).clicked, [this, &each = *each] { openCategory(each); });
  }
  const bool isLedElsewhere = game().isPageAskedFor;
  openWantedCategory();
  // Falls back to the first category when no wish was stored or the wanted one does not exist.
  // From the first version with a home page on, "Home" is sorted to the front, so the store starts
  // there.
  if (!isLedElsewhere && !game().openedCategory && !list.children().empty()) openCategory(*list.children().front());
}

void Store::openWantedCategory() {
  const Widget& list = parts().categories;
  // While the list is empty the wish is kept for onParseStoreGetCategories to try again.
  if (list.children().empty() || game().wantedCategory.empty()) return;
  // Taken out before it is used, so a wish is tried once, even if no such category exists. Both
  // entries are there because showCategory always stores two.
  const std::vector<std::string> wanted = std::exchange(game().wantedCategory, {});
  Ref<Widget> element = list.childById(wanted[0]);
  if (!element) return;
  // An empty or unknown sub-category leaves the main category as the one to open.
  for (const Ref<Widget>& sub : subElementsOf(*element))
    if (nameOf(*sub) == wanted[1]) element = sub;
  openCategory(*element);
}

void Store::openCategory(Widget& element) {
  Widget& list = parts().categories;
  // An element directly in the list is a main category; for a sub-category, the parent counts as
  // the opened one.
  const Ref<Widget> category = element.parent() == &list ? &element : element.parent();
  // Blocks further clicks until the answer comes. The home page, a product list or an error
  // enables the buttons again.
  setCategoriesEnabled(false);
  parts().products.select({});  // or new coins would bring its buy buttons back
  clearDetails(window());
  game().offerDescriptions.clear();
  markOpened(list, &element);
  game().openedCategory = category;
  window().setField("openedCategory", category.get());
  if (category.get() != &element) window().setField("openedSubCategory", &element);
  if (nameOf(element) == kHome)
    openPage(request::RequestStoreHome());
  else
    openPage(request::RequestStoreOffers{nameOf(element)});
}

// For pages that belong to no category: a search, a single offer, or one of the special pages.
void Store::leaveCategories() {
  markOpened(parts().categories, nullptr);
  game().openedCategory = {};
}

void Store::setCategoriesEnabled(bool on) {
  for (Widget* button : parts().categories.descendantsById("Button")) button->setEnabled(on);
}

void Store::search() {
  leaveCategories();
  openPage(request::SearchStoreOffers{std::string(trim(parts().search.text()))});
}

// The home page

void Store::onParseStoreCreateHome(const event::ParseStoreCreateHome& home) {
  ListView& list = parts().homeProducts;
  list.select({});
  // The rows capture the images alone, as no balance is used on the home page.
  list.setItems(home.offers, &Product::id, [images = game().images](Widget& row, const Product& product) {
    fillProductRow(row, product, std::nullopt, *images);
  });
  game().bannersHome = home.banners;
  // Picks a random banner to start with; with four banners, one from 0 to 3.
  game().banner = home.banners.empty() ? 0 : randomNumber(0, static_cast<int>(home.banners.size()) - 1);
  // An empty direction moves nowhere and just shows the banner chosen above.
  changeImagenHome("");
  setCategoriesEnabled(true);
  showPage(kHomePage);
  // Called for its effect: until the server has sent the coins, it brings the shown balance up to
  // date.
  getCoinsBalance();
}

void Store::chooseHome() {
  const Product* product = parts().homeProducts.selected<Product>();
  // An emptied selection has no product and so sends no request.
  if (!product) return;
  leaveCategories();
  openPage(request::RequestStoreOffer{product->id});
}

void Store::changeImagenHome(const std::string& direction) {
  const std::vector<event::Banner>& banners = game().bannersHome;
  std::size_t& index = game().banner;
  if (!banners.empty() && direction == "nextImagen") index = (index + 1) % banners.size();
  // The size is added before 1 is taken away, because the index is unsigned. From 0 with three
  // banners: (0 + 3 - 1) % 3 = 2, the last one. Without banners the remainder would divide by
  // zero, hence the test.
  if (!banners.empty() && direction == "prevImagen") index = (index + banners.size() - 1) % banners.size();
  game().images->setImagenHttp(parts().banner, banners.empty() ? "" : banners[index].image);
}

// Products

void Store::onParseStoreCreateProducts(const event::ParseStoreCreateProducts& products) {
  // Stored before anything is selected below, since showChosen looks up the reasons here.
  game().reasonCategory = products.disableReasons;
  setCategoriesEnabled(true);
  showPage(kProductPage);
  // Must come before the rows are filled, as they read the balance from the shared state.
  getCoinsBalance();

  ListView& list = parts().products;
  if (!game().isRefreshing) list.select({});
  // Noted before the items are replaced. It can be true only for a refresh, because otherwise the
  // selection was just cleared.
  const bool isChosen = list.selectedIndex().has_value();
  list.setItems(products.offers, &Product::id, [state = game_](Widget& row, const Product& product) {
    fillProductRow(row, product, state->coins, *state->images);
  });
  parts().noProducts.setVisible(products.offers.empty());
  if (isChosen) return showChosen();  // also when it has gone: no other takes its place under his hand
  // Used up by this list, whether or not the product is in it. The name comes first, then the
  // server's redirectId.
  const std::string name = std::exchange(game().wantedProduct, {});
  auto wanted = std::ranges::find(products.offers, name, &Product::name);
  if (wanted == products.offers.end())
    wanted = std::ranges::find_if(products.offers, [&](const Product& product) {
      // An id of 0 accepts the first product. With 7, the product that has offer 7 among its
      // offers is taken; if there is none, nothing is selected.
      return products.redirectId == 0 || std::ranges::count(offersOf(product), products.redirectId, &Offer::id) > 0;
    });
  if (wanted != products.offers.end()) list.select(wanted - products.offers.begin());
}

void Store::onParseStoreOfferDescriptions(const event::ParseStoreOfferDescriptions& description) {
  game().offerDescriptions[description.offerId] = description.text;
  const Product* shown = hasUi() ? parts().products.selected<Product>() : nullptr;
  // showChosen looks up a description by the first sub-offer's id, so only a text for that offer
  // can change the card.
  if (shown && !shown->subOffers.empty() && shown->subOffers.front().id == description.offerId) showChosen();
}

void Store::showChosen() {
  const Product* selected = parts().products.selected<Product>();
  if (!selected) return clearDetails(window());
  // A copy, because the buy callback below goes on using it after the list may have been filled
  // with other products.
  const Product product = *selected;
  const auto reasonOf = [reasons = game().reasonCategory](const Offer& offer) {
    if (isOldProtocol()) return *offer.reason;
    // A number beyond the list gives an empty reason instead of reading past its end.
    return *offer.reasonIdDisable < reasons.size() ? reasons[*offer.reasonIdDisable] : "";
  };
  const std::string description =
      product.subOffers.empty() ? product.description : game().offerDescriptions[product.subOffers.front().id];
  // Until the text has arrived the lookup gives an empty one; onParseStoreOfferDescriptions then
  // draws the card again.
  const auto buy = [this, product](const Offer& offer) { dialogs().buy(offer, product); };
  showDetails(window(), {product, description, getCoinsBalance(), reasonOf, buy}, *game().images);
}

// History

void Store::toggleTransferHistory() {
  if (!isOnPage(kHistoryPage)) {
    session().send(request::RequestStoreHistory());
    return;
  }
  // The page has to change before refreshPage, which would otherwise find the history still
  // showing and ask for that again. Without an opened category, as after a search, the product
  // page returns.
  showPage(game().openedCategory && game().openedCategory->id() == kHome ? kHomePage : kProductPage);
  refreshPage();
}

void Store::onParseStoreGetHistory(const event::ParseStoreGetHistory& history) {
  game().historyPage = history.page;
  game().historyPages = history.pageCount;
  parts().pageNumber.setText(tr("Page %d/%d", history.page + 1, history.pageCount));
  parts().previousPage.setEnabled(history.page > 0);
  // The page counts from 0, so the third of three is page 2, and 2 + 1 < 3 disables the button.
  parts().nextPage.setEnabled(history.page + 1 < history.pageCount);
  ListView& list = parts().purchases;
  list.select({});
  list.setItems(history.entries, &event::StorePurchase::time, fillHistoryRow);
  if (list.count() > 0) list.scrollTo(0);
  list.find("empty").setVisible(list.count() == 0);
  showPage(kHistoryPage);
}

void Store::requestTransactionHistory(const Ref<Widget>& button) {
  // Any button other than "btnNextPage" goes one page back.
  const int wanted = game().historyPage + (button->id() == "btnNextPage" ? 1 : -1);
  // Checked while the number is still signed: -1 would turn into 65535 in the request's 16 bits.
  if (wanted >= 0 && wanted < game().historyPages)
    session().send(request::RequestStoreHistoryPage{static_cast<std::uint16_t>(wanted)});
}

}  // namespace qn
