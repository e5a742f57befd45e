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

namespace qn {

using namespace game_store;

namespace {

constexpr int kFirstWithHome = 1310;      // also the first that numbers its reasons
constexpr int kCategoriesAwaited = 1000;  // ms
constexpr const char* kPracticeCoinsAddress = "http://127.0.0.1:7172/coins";
constexpr const char* kPages[] = {"HomePanel", "panelItem", "transferHistory"};

bool isOldProtocol() { return session().clientVersion() < kFirstWithHome; }

Value website() { return ScriptHost::the().field(ScriptHost::the().global("GameStore"), "website"); }

}  // namespace

struct Store::PerGameState : RefCounted {
  Ref<ImageSource> images = make<ImageSource>();
  Ref<StoreDialogs> dialogs;
  Coins coins;
  bool hasHeardOfCoins = false;

  Weak<Widget> openedCategory;
  std::vector<std::string> wantedCategory;  // and its sub-category, until the server has named them
  std::string wantedProduct;                // until the next products come
  bool isPageAskedFor = false;              // so that the first category does not open over it
  std::function<void()> askForPage;         // the one that was opened last
  bool isRefreshing = false;                // it was asked for again: what the player selects meanwhile stays selected

  std::map<std::uint32_t, std::string> offerDescriptions;
  std::vector<std::string> reasonCategory;
  std::vector<event::Banner> bannersHome;
  std::size_t banner = 0;
  int historyPage = 0, historyPages = 0;
};

MODULE(game_store, Store, 1290)

Store::Store() = default;
Store::~Store() = default;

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
          .operation("formatNumberWithCommas", [](Store&, std::int64_t value) { return groupThousands(value); })
          .operation("chooseOffert", &Store::chooseOffert)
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
  const auto hear = [this]<class Message>(void (Store::*handler)(const Message&)) {
    connect(phase(), Session::heard<Message>(), [this, handler](const Message& message) { (this->*handler)(message); });
  };
  hear(&Store::onParseStoreGetCategories);
  hear(&Store::onParseStoreCreateHome);
  hear(&Store::onParseStoreCreateProducts);
  hear(&Store::onParseStoreOfferDescriptions);
  hear(&Store::onParseStoreGetHistory);
  connect(phase(), Session::heard<event::ParseStoreGetPurchaseStatus>(),
          [this](const event::ParseStoreGetPurchaseStatus& status) { dialogs().showStatus(status.text); });
  connect(phase(), Session::heard<event::ParseStoreError>(), [this](const event::ParseStoreError& failure) {
    setCategoriesEnabled(true);
    dialogs().showError(failure.text);
  });
}

void Store::onGameEnd() {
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
  connect(&window, window.find<ListView>("listProduct").selectionChanged, [this] { chooseOffert(); });
  connect(&window, window.find<ListView>("HomeProductos").selectionChanged, [this] { chooseHome(); });
  showCoins();
  return window;
}

void Store::toggle() { isOpen() ? hide() : show(); }

void Store::show() {
  if (!game_) return;
  const bool wasOpen = isOpen();
  bringUp();
  if (!wasOpen) refreshPage();
}

void Store::bringUp() {
  showOnTop(window());
  session().send(request::RequestStore());
  const auto check = [this] {
    if (!window().find("listCategory").children().empty()) return;
    session().send(request::RequestStoreHome());
    warning("[game_store BUG] Check 0x{0:X} ({0}) L827", 0xFA);
  };
  if (window().find("listCategory").children().empty()) scheduleNamed("openCheck", check, kCategoriesAwaited);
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
  game().wantedProduct = product;
  game().wantedCategory = {category, subCategory};
  bringUp();
  openWantedCategory();
}

void Store::showPremiumBoost() {
  if (!game_) return;
  if (!session().hasFeature(Feature::GameIngameStore)) return showShop();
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

void Store::showPanel(std::string_view page) {
  for (const char* each : kPages) window().find(each).setVisible(each == page);
}

template <class Request>
void Store::openPage(Request page) {
  game().isRefreshing = false;
  game().askForPage = [page] { session().send(page); };
  game().askForPage();
}

void Store::refreshPage() {
  if (window().find("transferHistory").isShown()) {
    session().send(request::RequestStoreHistory());
    return;
  }
  if (!game().askForPage) return;
  game().isRefreshing = true;
  game().askForPage();
}

// Coins

void Store::onParseStoreGetCoin(const event::ParseStoreGetCoin& balance) {
  game().hasHeardOfCoins = true;
  game().coins = {balance.coins, balance.transferableCoins};
  if (!hasUi()) return;
  showCoins();
  ui().find<ListView>("listProduct").refresh();
  chooseOffert();
}

Coins Store::getCoinsBalance() {
  const LocalPlayer* player = session().localPlayer();
  if (game().hasHeardOfCoins || !player) return game().coins;
  const Coins resources{player->resourceBalance(ResourceType::Coins).value_or(0),
                        player->resourceBalance(ResourceType::TransferableCoins).value_or(0)};
  if (std::exchange(game().coins, resources) != resources) {
    warning("[game_store BUG] Check 0x{0:X} ({0}) on server  onParseStoreGetCoin", 0xF2);
    showCoins();
  }
  return resources;
}

void Store::showCoins() {
  window().find("lblQuendCoins").setText(groupThousands(game().coins.ordinary + game().coins.transferable));
  window().find("lblQuendTransfer").setText(tr("(Including: %s", groupThousands(game().coins.transferable)));
}

void Store::getCoinsWebsite() {
  const std::string address = website().plain().record().get("WEBSITE_GETCOINS").text();
  if (address.empty())
    tell(tr("Error"), tr("No data for store URL."));
  else
    SystemServices::the().openWebAddress(address);
}

// Categories

void Store::onParseStoreGetCategories(const event::ParseStoreGetCategories& message) {
  Widget& list = window().find("listCategory");
  if (!list.children().empty()) return;
  cancelNamed("openCheck");
  for (const Category& category : categoryTree(message.categories, !isOldProtocol())) {
    Widget& element = addCategoryElement(list, category, *game().images);
    std::vector<Ref<Widget>> elements = subElementsOf(element);
    elements.emplace_back(&element);
    for (const Ref<Widget>& each : elements)
      connect(each.get(), buttonOf(*each).clicked, [this, &each = *each] { openCategory(each); });
  }
  const bool isLedElsewhere = game().isPageAskedFor;
  openWantedCategory();
  if (!isLedElsewhere && !game().openedCategory && !list.children().empty()) openCategory(*list.children().front());
}

void Store::openWantedCategory() {
  const Widget& list = window().find("listCategory");
  if (list.children().empty() || game().wantedCategory.empty()) return;
  const std::vector<std::string> wanted = std::exchange(game().wantedCategory, {});
  Ref<Widget> element = list.childById(wanted[0]);
  if (!element) return;
  for (const Ref<Widget>& sub : subElementsOf(*element))
    if (nameOf(*sub) == wanted[1]) element = sub;
  openCategory(*element);
}

void Store::openCategory(Widget& element) {
  Widget& list = window().find("listCategory");
  const Ref<Widget> category = element.parent() == &list ? &element : element.parent();
  setCategoriesEnabled(false);
  window().find<ListView>("listProduct").select({});  // or new coins would bring its buy buttons back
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

void Store::leaveCategories() {
  markOpened(window().find("listCategory"), nullptr);
  game().openedCategory = {};
}

void Store::setCategoriesEnabled(bool on) {
  for (Widget* button : window().find("listCategory").descendantsById("Button")) button->setEnabled(on);
}

void Store::search() {
  leaveCategories();
  openPage(request::SearchStoreOffers{std::string(trim(window().find("SearchEdit").text()))});
}

// The home page

void Store::onParseStoreCreateHome(const event::ParseStoreCreateHome& home) {
  auto& list = window().find<ListView>("HomeProductos");
  list.select({});
  list.setItems(home.offers, &Product::id, [images = game().images](Widget& row, const Product& product) {
    fillProductRow(row, product, std::nullopt, *images);
  });
  game().bannersHome = home.banners;
  game().banner = home.banners.empty() ? 0 : randomNumber(0, static_cast<int>(home.banners.size()) - 1);
  changeImagenHome("");
  setCategoriesEnabled(true);
  showPanel("HomePanel");
  getCoinsBalance();
}

void Store::chooseHome() {
  const Product* product = window().find<ListView>("HomeProductos").selected<Product>();
  if (!product) return;
  leaveCategories();
  openPage(request::RequestStoreOffer{product->id});
}

void Store::changeImagenHome(const std::string& direction) {
  const std::vector<event::Banner>& banners = game().bannersHome;
  std::size_t& index = game().banner;
  if (!banners.empty() && direction == "nextImagen") index = (index + 1) % banners.size();
  if (!banners.empty() && direction == "prevImagen") index = (index + banners.size() - 1) % banners.size();
  game().images->setImagenHttp(window().find("HomeImagen"), banners.empty() ? "" : banners[index].image);
}

// Products

void Store::onParseStoreCreateProducts(const event::ParseStoreCreateProducts& products) {
  game().reasonCategory = products.disableReasons;
  setCategoriesEnabled(true);
  showPanel("panelItem");
  getCoinsBalance();

  auto& list = window().find<ListView>("listProduct");
  if (!game().isRefreshing) list.select({});
  const bool isChosen = list.selectedIndex().has_value();
  list.setItems(products.offers, &Product::id, [state = game_](Widget& row, const Product& product) {
    fillProductRow(row, product, state->coins, *state->images);
  });
  window().find("noProducts").setVisible(products.offers.empty());
  if (isChosen) return chooseOffert();  // also when it has gone: no other takes its place under his hand
  const std::string name = std::exchange(game().wantedProduct, {});
  auto wanted = std::ranges::find(products.offers, name, &Product::name);
  if (wanted == products.offers.end())
    wanted = std::ranges::find_if(products.offers, [&](const Product& product) {
      return products.redirectId == 0 || std::ranges::count(offersOf(product), products.redirectId, &Offer::id) > 0;
    });
  if (wanted != products.offers.end()) list.select(wanted - products.offers.begin());
}

void Store::onParseStoreOfferDescriptions(const event::ParseStoreOfferDescriptions& description) {
  game().offerDescriptions[description.offerId] = description.text;
  const Product* shown = hasUi() ? ui().find<ListView>("listProduct").selected<Product>() : nullptr;
  if (shown && !shown->subOffers.empty() && shown->subOffers.front().id == description.offerId) chooseOffert();
}

void Store::chooseOffert() {
  const Product* selected = window().find<ListView>("listProduct").selected<Product>();
  if (!selected) return clearDetails(window());
  const Product product = *selected;
  const auto reasonOf = [reasons = game().reasonCategory](const Offer& offer) {
    if (isOldProtocol()) return *offer.reason;
    return *offer.reasonIdDisable < reasons.size() ? reasons[*offer.reasonIdDisable] : "";
  };
  const std::string description =
      product.subOffers.empty() ? product.description : game().offerDescriptions[product.subOffers.front().id];
  const auto buy = [this, product](const Offer& offer) { dialogs().buy(offer, product); };
  showDetails(window(), {product, description, getCoinsBalance(), reasonOf, buy}, *game().images);
}

// History

void Store::toggleTransferHistory() {
  if (!window().find("transferHistory").isShown()) {
    session().send(request::RequestStoreHistory());
    return;
  }
  showPanel(game().openedCategory && game().openedCategory->id() == kHome ? "HomePanel" : "panelItem");
  refreshPage();
}

void Store::onParseStoreGetHistory(const event::ParseStoreGetHistory& history) {
  game().historyPage = history.page;
  game().historyPages = history.pageCount;
  window().find("lblPage").setText(tr("Page %d/%d", history.page + 1, history.pageCount));
  window().find("btnPrevPage").setEnabled(history.page > 0);
  window().find("btnNextPage").setEnabled(history.page + 1 < history.pageCount);
  auto& list = window().find<ListView>("historyPanel");
  list.select({});
  list.setItems(history.entries, &event::StorePurchase::time, fillHistoryRow);
  if (list.count() > 0) list.scrollTo(0);
  list.find("empty").setVisible(list.count() == 0);
  showPanel("transferHistory");
}

void Store::requestTransactionHistory(const Ref<Widget>& button) {
  const int wanted = game().historyPage + (button->id() == "btnNextPage" ? 1 : -1);
  if (wanted >= 0 && wanted < game().historyPages)
    session().send(request::RequestStoreHistoryPage{static_cast<std::uint16_t>(wanted)});
}

}  // namespace qn
