/*
 * Keeps one window, built on first use, in step with its message boxes, so that a box stands in
 * place of the window and show() brings the window back. Messages that arrive while one is being
 * read wait in a queue; the Ok button calls show(), which opens the next of them before it lets
 * the window return. The functions at the end are shared by both designs.
 */
#include "modules/game_imbuing/design.h"

#include "engine/base/translate.h"
#include "engine/things/thing_types.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"

namespace qn::game_imbuing {

void Design::destroy() {
  Object::destroy();
  boxes_.closeAll();
  if (window_) window_->destroy();
}

Widget& Design::window() {
  if (window_) return *window_.get();
  if (isDestroyed()) throw std::runtime_error("The imbuing window has been closed.");
  const Ref<Widget> built = LayoutLoader::the().display(layout_);
  if (!built) throw std::runtime_error(Widget::failure());
  // Set before setUp(), which reaches window() again through the panels; otherwise that call would
  // build another window, and so on without end.
  window_ = built.get();
  built->hide();
  setUp(*built);
  showGold();
  return *built;
}

void Design::show() {
  isWaiting_ = false;
  boxes_.closeAll();
  if (!waitingMessages_.empty()) {
    // Taken out before pop_front() destroys the string at the front.
    const std::string next = std::move(waitingMessages_.front());
    waitingMessages_.pop_front();
    return showMessage(next);
  }
  showOnTop(window());
}

void Design::hideWindow() {
  if (window_) window_->hide();
}

void Design::close() {
  session().send(request::CloseImbuingWindow{});
  hideWindow();
}

void Design::confirm(const std::string& title, const std::string& text, std::function<void()> yes) {
  boxes_.closeAll();
  hideWindow();
  question_ = &boxes_.ask(title, text, {{tr("Yes"), std::move(yes)}, {tr("No"), [this] { show(); }}});
}

void Design::onMessageDialog(const event::MessageDialog& message) {
  // Kinds above 3, such as ClearingCharmSuccess with 10, are dropped. So is a message that finds
  // the window hidden with no answer awaited, unless another message is up, behind which it
  // queues.
  if (message.type > static_cast<int>(MessageDialog::ImbuingStationNotFound) || !window_) return;
  if (message_)
    waitingMessages_.push_back(message.text);
  else if (window_->isShown() || isWaiting_)
    showMessage(message.text);
}

void Design::showMessage(const std::string& text) {
  hideWindow();
  message_ = &boxes_.ask(tr("Message Dialog"), text, {{tr("Ok"), [this] { show(); }}});
}

void Design::onBalanceChange() {
  if (window_) showGold();
}

std::uint64_t getPlayerBalance() {
  const LocalPlayer* player = session().localPlayer();
  return player ? player->totalMoney() : 0;
}

std::string getItemNameById(int id) {
  const ThingType* type = ThingTypes::the().thingType(id);
  return type && !type->name().empty() ? type->name() : "Unknown Item";
}

Ref<Image> imbuementIcon(std::uint32_t number) {
  return Image::load("/images/game/imbuing/icons/" + std::to_string(number));
}

void offerButton(Widget& button, bool isOffered, std::string_view picture) {
  button.setEnabled(isOffered);
  button.change(&ComputedStyle::image, Image::load(isOffered ? picture : "/game_imbuing/images/imbue_empty"));
}

}  // namespace qn::game_imbuing
