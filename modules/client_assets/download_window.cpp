/*
 * Shows progress in a message box, in one of two modes that share render(). A known percentage
 * fills the bar; otherwise two repeating timers add dots to the text and turn an hourglass.
 * dotting_ doubles as the flag of the second mode, and both timers are started and stopped
 * together.
 */
#include "modules/client_assets/download_window.h"

#include "engine/base/translate.h"
#include "engine/toolkit/layout_loader.h"

namespace qn::client_assets {

namespace {

// In a root 300 wide, 300 - 40 = 260 is raised to 280 for the first drawing but stands in later
// ones. From a root of 400 on, the box stays at 360.
constexpr int kWidest = 360, kNarrowestAtFirst = 280, kNarrowest = 260, kHeight = 140;
constexpr int kBesideWindow = 40, kBesideText = 34, kBesideFill = 32;  // both sides together
constexpr int kBetweenDots = 350, kBetweenTurns = 650;                 // ms

}  // namespace

DownloadWindow::DownloadWindow(std::function<void()> cancelled) {
  LayoutLoader::the().importStyle("/modules/client_assets/download_window.qnui");
  box_ = Widget::create<MessageBox>("AssetDownloadWindow", &root());
  if (!box_) throw std::runtime_error(Widget::failure());
  const BoxAction cancel = [](MessageBox& box) { box.cancel(); };
  box_->compose(tr("Downloading Assets"), "", {{tr("Cancel"), cancel}});
  box_->answerKeys(cancel, cancel);
  // The button and the keys only cancel the box; its signal is what reaches the caller, so both
  // take one path.
  connect(this, box_->cancelled, [cancelled] { cancelled(); });

  content_ = &box_->find("content");
  fill_ = &box_->find("assetDownloadProgressFill");
  hourglass_ = &box_->find("assetDownloadBusyIndicator");
  box_->find("messageBoxSeparator").hide();
  Widget& buttons = box_->find("holder");
  buttons.anchor(AnchorEdge::Top, "assetDownloadProgressBar", AnchorEdge::Bottom);
  buttons.setMargin({.top = 14, .right = 15, .left = 15});
  render(tr("Preparing download...") + "\n0%", 0, kNarrowestAtFirst);
  box_->focus();
}

void DownloadWindow::destroy() {
  box_->destroy();
  Object::destroy();
}

void DownloadWindow::setDownloadProgress(const std::string& status, int percent) {
  // Comes before the drawing, or the next dot would replace this text and empty the bar.
  stopBusy();
  percent = std::clamp(percent, 0, 100);
  render(fmt::format("{}\n{}%", status, percent), percent, kNarrowest);
}

void DownloadWindow::setDownloadBusy(std::string status, std::string detail) {
  const bool isNew = !dotting_ || status != busyStatus_ || detail != busyDetail_;
  busyStatus_ = std::move(status);
  busyDetail_ = std::move(detail);
  if (isNew) showDots();  // at once: the work that it announces may hold up the next dot
  if (dotting_) return;
  hourglass_->show();
  turnHourglass();
  dotting_ = cycleEvent(
      this, [this] { showDots(); }, kBetweenDots);
  turning_ = cycleEvent(
      this, [this] { turnHourglass(); }, kBetweenTurns);
}

void DownloadWindow::render(const std::string& text, int percent, int narrowest) {
  // Cancelling closes the box on its own, so an update may find it gone.
  if (box_->isDestroyed()) return;
  const int width = std::clamp(root().width() - kBesideWindow, narrowest, kWidest);
  box_->setWidth(width);
  box_->WindowWidget::setHeight(kHeight);
  content_->setWidth(width - kBesideText);
  content_->setText(text);
  content_->fitHeightToText();
  // Multiplies before it divides, as integers drop the fraction: 328 * 50 / 100 is 164, while 50 /
  // 100 alone would be 0.
  fill_->setWidth((width - kBesideFill) * percent / 100);
  fill_->setVisible(percent > 0);
}

void DownloadWindow::showDots() {
  render(busyStatus_ + std::string(dots_, '.') + (busyDetail_.empty() ? "" : "\n" + busyDetail_), 0, kNarrowest);
  dots_ = (dots_ + 1) % 4;
}

void DownloadWindow::turnHourglass() {
  // Flips between 0 and 180 degrees, starting from the 0 that stopBusy() restores.
  hourglass_->change(&ComputedStyle::imageRotation, 180 - hourglass_->looks().imageRotation);
}

void DownloadWindow::stopBusy() {
  if (!dotting_) return;
  for (Ref<Event>* timer : {&dotting_, &turning_}) std::exchange(*timer, nullptr)->cancel();
  hourglass_->change(&ComputedStyle::imageRotation, 0.0);
  hourglass_->hide();
}

}  // namespace qn::client_assets
