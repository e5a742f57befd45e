#include "modules/modulelib/controller.h"

#include "engine/game/session.h"
#include "engine/toolkit/layout_loader.h"

namespace qn {

Class& Controller::type() {
  static Class c = Class::of<Controller>("Controller", Module::type()).property("ui", &Controller::ui);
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
  addEvent(game_.get(), [this] { onGameStart(); });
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
}

Ref<Event> Controller::scheduleNamed(const std::string& name, std::function<void()> callback, std::int64_t ms) {
  Ref<Event>& event = named_[name];
  if (event) event->cancel();
  return event = scheduleEvent(phase(), std::move(callback), ms);
}

}  // namespace qn
