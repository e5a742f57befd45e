/*
 * Shows the compendium: news entries by category in a tree, the content of the chosen entry, and a
 * help page fetched from a service. show draws what is stored locally and then asks for newer
 * news; takeNews keeps a newer reply and rebuilds the window, or leaves that to the next show
 * through needsRebuild_. A rebuild makes the category buttons and selects the first,
 * selectCategory fills the tree, and setContent draws later as an event, where the newest call
 * wins by contentToken_.
 */
#include "modules/game_compendium/compendium.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/modules/application.h"
#include "engine/system/http.h"
#include "engine/system/system.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/scroll_area.h"
#include "engine/toolkit/library/tree_view.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_compendium/sanitizer.h"
#include "modules/game_mainpanel/toolbar.h"

namespace qn {

using namespace game_compendium;

namespace {

constexpr int kFirstVersion = 1100;
// Added to the length of a category's text for its share of the row: 4 letters get 12 and 12
// letters get 20, so short texts are not squeezed in full proportion.
constexpr std::size_t kIconInLetters = 8;
constexpr const char* kImages = "/game_compendium/images/";
constexpr const char* kHelpTitle = "QNC Solvance";

}  // namespace

MODULE(game_compendium, Compendium, 1370)

Class& Compendium::type() {
  static Class c =
      Class::of<Compendium>("Compendium", Controller::type())
          .property("compendiumController", [](Compendium& self) { return &self; })
          .operation("show", &Compendium::show)
          .operation("hide", &Compendium::hide)
          .operation("toggle", &Compendium::toggle)
          .operation("openContentLink", &Compendium::openContentLink)
          .operation("sanitizeHtml", [](Compendium&, const Value& text) { return sanitizeHtml(text.text(), nullptr); });
  return c;
}

void Compendium::onInit() { LayoutLoader::the().importStyle("style"); }

void Compendium::onGameStart() {
  if (session().clientVersion() < kFirstVersion) return;
  if (auto* toolbar = loaded<Toolbar>())
    button_ = &toolbar->addToggleButton(
        phase(),
        {"compendiumButton", tr("Compendium"), std::string(kImages) + "button_compendium", [this] { toggle(); }, 22});
}

void Compendium::cancelHelpRequest() {
  if (helpRequest_) Http::the().cancel(*std::exchange(helpRequest_, {}));
}

// The window

TreeView& Compendium::tree() const { return ui().find<TreeView>("compendiumTreeView"); }

void Compendium::show() {
  // The version is checked here too, because scripts can call show without the toolbar button.
  if (!session().isOnline() || session().clientVersion() < kFirstVersion) return;
  const CodeOwnerScope code(this);  // its requests must not end with a script that has opened it
  if (!hasUi()) {
    loadHtml("game_compendium.html");
    tree().setAutoSelectFirstSubCategory(true);
    tree().setEntryMargin(0);
    needsRebuild_ = true;
  }
  showOnTop(ui());
  if (button_) button_->setOn(true);
  if (!news_) news_ = localNews();
  if (needsRebuild_) rebuild();
  requestNews();
}

void Compendium::hide() {
  if (hasUi()) ui().hide();
  if (button_) button_->setOn(false);
}

void Compendium::rebuild() {
  needsRebuild_ = false;
  const std::int64_t timestamp = news_ ? news_->timestamp : 0;
  Widget& label = ui().find("lastUpdateLabel");
  label.setText(timestamp > 0 ? tr("Last update: %s", formatLocalTime(timestamp, "%Y-%m-%d %H:%M").value_or("")) : "");
  label.setVisible(timestamp > 0);
  buildCategoryButtons();
}

void Compendium::buildCategoryButtons() {
  std::vector<Category> categories = news_ ? categoriesOf(*news_) : std::vector<Category>();
  // The help category is added even without news, so there is always a first category to select at
  // the end.
  categories.push_back({kHelpCategory, kHelpCategory, "qncicon"});
  Widget& panel = ui().find("categoryPanel");
  panel.destroyChildren();
  for (const Category& category : categories) {
    // The longer its text, the greater its share of the row.
    const std::string markup =
        fmt::format("<ButtonQuend14 style='flex: {} 1 0'></ButtonQuend14>", category.text.size() + kIconInLetters);
    Widget& button = needed(createWidgetFromHtml(markup, panel).get());
    button.setId(replaceAll(category.id, " ", "_"));
    button.setField("category", category.id);
    button.setText(category.text);
    button.find("icon").change(&ComputedStyle::icon, Image::load(kImages + category.icon));
    connect(&button, button.clicked, [this, id = category.id] { selectCategory(id); });
  }
  selectCategory(categories.front().id);
}

void Compendium::selectCategory(const std::string& id) {
  for (const Ref<Widget>& button : std::vector(ui().find("categoryPanel").children()))
    button->setChecked(button->field("category") == Value(id));

  // The callback holds copies of the headline and message, because takeNews can replace news_
  // while the tree still shows the old entries.
  const auto itemOf = [this](const Entry& entry) {
    return TreeItem{.text = entry.headline,
                    .callback = [this, title = entry.headline, message = entry.message] { setContent(title, message); },
                    .flags = {{"category", entry.category}, {"type", entry.type}, {"id", entry.id}}};
  };
  std::vector<TreeItem> items;
  for (const Entry& entry : news_ ? std::span(news_->entries) : std::span<Entry>()) {
    TreeItem item = itemOf(entry);
    for (const Entry& inside : entry.entries)
      if (inside.category == id) item.subCategories.push_back(itemOf(inside));
    // An entry from another category still appears as the parent of those inside it that match:
    // one in A that holds one in B is listed under B with that one.
    if (entry.category == id || !item.subCategories.empty()) items.push_back(std::move(item));
  }
  if (id == kHelpCategory)
    items.push_back({.text = kHelpTitle,
                     .icon = "/images/icons/icon_controls",
                     .callback = [this] { showHelpPage(); },
                     .flags = {{"category", kHelpCategory}, {"type", "REGULAR"}, {"id", "qnc-solvance"}}});
  // Blanks the content for a category without entries. If selecting the first item below sets a
  // content, that call has the newer token and this one draws nothing.
  setContent("", "");
  tree().createFromArray(items);
  if (!tree().categories().empty()) tree().selectCategory(tree().categories().front());
  ui().find<ScrollArea>("entryList").scrollToTop();
}

// News

void Compendium::requestNews() {
  const std::string address = Application::the().service("status");
  if (newsRequest_ || address.empty()) return;
  const auto answer = [this](const std::string& reply, const HttpError& failure) {
    newsRequest_.reset();
    failure ? warning("[Compendium] News request failed: {}", *failure) : takeNews(reply);
  };
  newsRequest_ = Http::the().post(address, R"({"type":"news"})", answer, false);
}

void Compendium::takeNews(const std::string& reply) {
  const Value document = documentIn(reply);
  std::optional<News> news = News::of(document);
  // A reply must be strictly newer: with 1000 stored, another 1000 is dropped. Without news the
  // bound is 0.
  if (!news || news->timestamp <= (news_ ? news_->timestamp : 0)) return;
  saveCache(document);
  news_ = std::move(news);
  needsRebuild_ = true;
  if (hasUi() && ui().isShown()) rebuild();
}

// The content

int Compendium::setContent(const std::string& title, const std::string& message) {
  // Two calls before the events run may take tokens 5 and 6; the draw with 5 then sees 6 and
  // leaves. links_ is refilled along with the content, so the link numbers belong to the page on
  // show.
  const auto draw = [this, title, message, token = ++contentToken_] {
    if (token != contentToken_ || !hasUi()) return;
    ui().find("contentTitle").setText(title);
    links_.clear();
    const std::string html = sanitizeHtml(message, &links_);
    auto& area = ui().find<ScrollArea>("contentArea");
    area.destroyChildren();
    if (!trim(html).empty()) showForeignHtml(html, area);
    area.scrollToTop();
  };
  addEvent(phase(), draw);
  return contentToken_;
}

void Compendium::showHelpPage() {
  if (!helpPage_.empty()) {
    setContent(kHelpTitle, helpPage_);
    return;
  }
  const std::string address = Application::the().service("helpPage");
  if (address.empty()) {
    setContent(kHelpTitle, "<p>" + tr("No address is set for the %s page.", kHelpTitle) + "</p>");
    return;
  }
  // The loading text is set while the lambda is made, and its token is kept. If other content has
  // been chosen by the time of the reply, the tokens differ: the page is stored in helpPage_ but
  // not drawn.
  const auto answer = [this, token = setContent(kHelpTitle, "<p>" + tr("Loading...") + "</p>")](
                          const std::string& page, const HttpError& failure) {
    helpRequest_.reset();
    // A failure leaves helpPage_ empty, so the next visit tries again; a page once loaded is not
    // requested again.
    if (!failure) helpPage_ = page;
    if (helpPage_.empty())
      warning("[Compendium] Unable to load the QNC Solvance page: {}", failure.value_or("empty response"));
    if (token != contentToken_) return;
    setContent(
        kHelpTitle,
        helpPage_.empty()
            ? "<p>" + tr("Unable to load the %s page. Please check your connection and try again.", kHelpTitle) + "</p>"
            : helpPage_);
  };
  cancelHelpRequest();
  const CodeOwnerScope code(this);
  helpRequest_ = Http::the().get(address, answer);
}

void Compendium::openContentLink(const Value& index) const {
  // Links are numbered from 1, given as a number or as text: "2" opens links_[1]. Text that is no
  // number becomes 0 and opens nothing. The range is checked before the cast, as converting a
  // double that size_t cannot hold is undefined.
  const double place = index.isNumber() ? index.number() : toNumber(index.text()).value_or(0);
  if (place >= 1 && place <= static_cast<double>(links_.size()))
    SystemServices::the().openWebAddress(links_[static_cast<std::size_t>(place) - 1]);
}

}  // namespace qn
