#include "modules/modulelib/controller.h"

#include "engine/game/session.h"
#include "engine/html/binding_watch.h"
#include "engine/html/html_loader.h"
#include "engine/toolkit/layout_loader.h"

namespace qn {

Class& Controller::type() {
  static Class c = Class::of<Controller>("Controller", Module::type())
                       .property("ui", &Controller::ui)
                       .operation("findWidget", &Controller::findWidget)
                       .operation("findWidgets", &Controller::findWidgets)
                       .operation("unloadHtml", &Controller::unloadHtml);
  return c;
}

void Controller::init() {
  onInit();
  connect(this, session().gameStarted, [this] { startGame(); });
  connect(this, session().gameEnded, [this] { endGame(); });
  if (session().isOnline()) startGame();
}

void Controller::terminate() {
  if (session().isOnline()) endGame();
  onTerminate();
  destroyWindows(false);
  if (game_) game_->destroy();
  for (const auto& [name, event] : named_) event->cancel();
}

void Controller::startGame() {
  if (!game_) game_ = make<Object>();
  addEvent(game_.get(), [this] { session().catchUp([this] { onGameStart(); }); });
}

void Controller::endGame() {
  if (!game_) return;
  onGameEnd();
  destroyWindows(true);
  game_->destroy();
  game_ = make<Object>();
}

void Controller::destroyWindows(bool ofGameOnly) {
  for (std::size_t i = windows_.size(); i-- > 0;) {
    if (ofGameOnly && !windows_[i].ofGame) continue;
    if (Widget* widget = windows_[i].widget.get()) widget->destroy();
    windows_.erase(windows_.begin() + static_cast<std::ptrdiff_t>(i));
  }
  if (ui_ && ui_->isDestroyed()) ui_ = nullptr;
}

Widget& Controller::loadUi(std::string_view layout, Widget* parent) {
  if (!ui_) {
    ui_ = loadLayout(layout, parent);
    keep(ui_.get());
  }
  return *ui_;
}

void Controller::destroyUi() {
  if (ui_) ui_->destroy();
  ui_ = nullptr;
  page_ = {};
}

// HTML templates

Widget& Controller::loadHtml(std::string_view path, Widget* parent) {
  destroyUi();
  const Ref<HtmlPage> page = HtmlLoader::the().load(path, this, parent);
  if (!page) throw std::runtime_error(Widget::failure());
  page_ = Weak<HtmlPage>(page);
  ui_ = page->root();
  keep(ui_.get());
  page->start();
  return *ui_;
}

void Controller::unloadHtml() {
  if (!page_) throw std::runtime_error("HTML unload operation failed: no HTML was previously loaded.");
  destroyUi();
  BindingWatch::the().update();
}

Ref<Widget> Controller::openHtmlModal(std::string_view path, Widget* parent) {
  const Ref<HtmlPage> page = HtmlLoader::the().load(path, this, parent);
  if (!page) {
    error("openModal: failed to load HTML \"{}\" in {}", path, name());
    return nullptr;
  }
  const Ref<Widget> window = page->root();
  keep(window.get());
  page->start();
  return window;
}

Ref<Widget> Controller::createWidgetFromHtml(const std::string& markup, Widget& parent) {
  HtmlPage* page = HtmlPage::of(parent);
  return page ? page->append(markup, parent) : nullptr;
}

void Controller::showForeignHtml(const std::string& markup, Widget& in) {
  if (HtmlPage* page = HtmlPage::of(in)) page->show(markup, in);
}

Widget* Controller::findWidget(std::string_view selector) const {
  return ui_ && !ui_->isDestroyed() ? findFirst(*ui_, selector) : nullptr;
}

std::vector<Widget*> Controller::findWidgets(std::string_view selector) const {
  return ui_ && !ui_->isDestroyed() ? findAll(*ui_, selector) : std::vector<Widget*>();
}

Ref<Event> Controller::scheduleNamed(const std::string& name, std::function<void()> callback, std::int64_t ms) {
  Ref<Event>& event = named_[name];
  if (event) event->cancel();
  return event = scheduleEvent(phase(), std::move(callback), ms);
}

}  // namespace qn
