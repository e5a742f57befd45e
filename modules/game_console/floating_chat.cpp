/*
 * Switches the chat between its frame and a pair of buttons that stand in for it. The check boxes
 * and other code both go through setPinned() and setHidden(), which write the resulting state back
 * to the boxes. The weak pointer bareLines_ doubles as the see-through state: it is on as long as
 * those lines exist.
 */
#include "modules/game_console/floating_chat.h"

#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_console {

namespace {

constexpr int kRoomForResizing = 10;

}  // namespace

FloatingChat::FloatingChat(Object* owner, Widget& panel, ChatTabs& tabs)
    : owner_(owner),
      panel_(panel),
      pin_(panel.find("extendedViewDraggable")),
      hide_(panel.find("extendedViewHide")),
      tabs_(tabs) {
  connect(owner, pin_.checkChanged, [this](bool on) { setPinned(on); });
  connect(owner, hide_.checkChanged, [this](bool on) { setHidden(on); });
  connect(owner, tabs.bar().tabChanged, [this](Widget& tab) {
    if (bareLines_) bareLines_->setLines(&dynamic_cast<ChatTab&>(tab).lines());
  });
}

void FloatingChat::setFullView(bool on) {
  // Set first, since setHidden() and setPinned() read it.
  isFullView_ = on;
  if (!on) setHidden(false);
  panel_.setMargin(&Borders::right, on ? kRoomForResizing : 0);
  panel_.setMargin(&Borders::bottom, on ? kRoomForResizing : 0);
  pin_.setVisible(on);
  hide_.setVisible(on);
  setPinned(true);
}

void FloatingChat::setPinned(bool on) {
  pin_.setChecked(on);
  if (Widget* frame = panel_.parent()) frame->setDraggable(isFullView_ && !on);
}

void FloatingChat::setHidden(bool on) {
  const bool isHidden = on && isFullView_;
  hide_.setChecked(isHidden);
  Widget* frame = panel_.parent();
  // Nothing to do if the frame is already as wanted: shown with isHidden false, or not shown with
  // isHidden true. This also keeps a nested call through checkChanged from creating the buttons
  // twice.
  if (!frame || frame->isShown() != isHidden) return;
  frame->setVisible(!isHidden);
  if (isHidden) return createButtons();
  // Must precede the destruction of the buttons, without which setSeeThrough() returns early and
  // would leave the lines on the map.
  setSeeThrough(false);
  if (buttons_) buttons_->destroy();
  if (frame->isVisible()) frame->focus();
}

void FloatingChat::createButtons() {
  const CodeOwnerScope own(owner_);
  // Above the columns, whose windows would cover the only way back to the chat.
  const Ref<Widget> buttons =
      Widget::createNeeded(isOnPhone() ? "PhoneChatButtons" : "ChatButtons", needed(panel_.parent()).parent());
  buttons_ = buttons;
  connect(owner_, buttons->find("showChatButton").clicked, [this] { setHidden(false); });
  connect(owner_, buttons->find("seeThroughButton").clicked, [this] { setSeeThrough(!bareLines_); });
}

void FloatingChat::setSeeThrough(bool on) {
  auto* screen = loaded<GameInterface>();
  if (!screen || !buttons_ || on == bool(bareLines_)) return;
  buttons_->find("seeThroughButton").setOn(on);
  if (!on) return bareLines_->destroy();
  const Ref<LineView> lines = Widget::create<LineView>("SeeThroughLines", &screen->mapPanel());
  bareLines_ = lines;
  // Puts the lines right on top of the buttons, at the size of the chat: with buttons at y 700 and
  // a chat 200 high, they start at y 500.
  const auto place = [this, &lines = *lines, &buttons = needed(buttons_.get())] {
    const Rect chat = panel_.find("consoleContentPanel").rect();
    lines.setRect({chat.x, buttons.rect().y - chat.height, chat.width, chat.height});
  };
  connect(lines.get(), buttons_->geometryChanged, place);
  connect(lines.get(), panel_.find("consoleContentPanel").geometryChanged, place);
  place();
  // Later changes of the tab arrive through the tabChanged handler of the constructor.
  lines->setLines(&tabs_.current().lines());
  screen->mapPanel().keepTextsOff(*lines);
}

}  // namespace qn::game_console
