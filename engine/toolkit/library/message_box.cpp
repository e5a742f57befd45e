/*
 * Builds message boxes that size themselves to what they say. A display function makes a styled
 * box, fills it through compose() or composeShop(), connects the keys and shows it last, when its
 * size is settled. Buttons and keys carry BoxActions that are handed the box; the ready-made ones
 * end in ok() or cancel(), which send their signal and then destroy the box. Scripts reach the
 * same calls and signals through type().
 */
#include "engine/toolkit/library/message_box.h"

#include <algorithm>

#include "engine/base/translate.h"

namespace qn {

namespace {

// Counts the whole box, so the text gets at least 246 - 32 = 214.
constexpr int kNarrowest = 246;
constexpr int kAround = 32;       // beside the text, both sides together
constexpr int kTitleHeight = 42;  // with the room around the text
constexpr int kButtonsHeight = 42;
constexpr int kBetweenButtons = 10;

/// The largest box that leaves some of the screen free; the smallest one wins where the screen is tiny.
Size largestBox() {
  // A screen of 800 x 600 gives 760 x 560, and one 200 wide still gives 260. The lower bounds, 260
  // and 120, stay above the 246 and 56 that compose() clamps with; std::clamp needs its low end
  // not above its high end.
  const Size screen = root().size();
  return {std::min(916, std::max(260, screen.width - 40)), std::min(616, std::max(120, screen.height - 40))};
}

// Throws with the toolkit's own message when the style cannot be made, so callers can use the
// result without a check.
Ref<MessageBox> makeBox(const char* style) {
  auto box = Widget::create<MessageBox>(style, &root());
  if (!box) throw std::runtime_error(Widget::failure());
  box->setQuestion(true);
  box->stayOverOpener();
  return box;
}

/// For a text that is higher than its box: the buttons stay in sight.
void makeScrolled(MessageBox& box, Widget& text) {
  // Moves the text out of the box into a panel beside a scroll bar. The bar and its gap make the
  // text narrower, so it may wrap into more lines; its height is therefore measured after the new
  // width is set.
  constexpr int kBesideBar = 8;
  const Ref<Widget> bar = Widget::createNeeded("MessageBoxScrollBar", &box);
  text.setParent(Widget::createNeeded("MessageBoxText", &box).get());
  text.setMargin({});
  text.setWidth(box.width() - kAround - bar->width() - kBesideBar);
  text.setHeight(text.textSize().height);
  box.setField("content", &text);  // scripts take it for a child of the box
}

}  // namespace

Class& MessageBox::type() {
  static Class c = Class::of<MessageBox>("UIMessageBox", MiniWindow::type())
                       .operation("addButton",
                                  [](MessageBox& box, const std::string& text, const Value& callback) {
                                    // The handlers sit on the clicked signal itself, since the
                                    // button gets an empty action, which does nothing when called.
                                    // The box stays open unless a handler closes it.
                                    Widget& button = box.addButton({text, {}});
                                    for (const Ref<Callable>& handler : handlersOf(callback))
                                      button.clicked.add(button.clicked.slotFor(handler), false);
                                    return &button;
                                  })
                       .operation("ok", &MessageBox::ok)
                       .operation("cancel", &MessageBox::cancel)
                       .signal(&MessageBox::confirmed)
                       .signal(&MessageBox::cancelled);
  return c;
}

// Sends the signal before it destroys the box, so that handlers still find its widgets. On a box
// that is already destroyed it does nothing, so a late key or click is not told again.
void MessageBox::ok() {
  if (isDestroyed()) return;
  const CallStack stack;  // a handler may destroy the box
  confirmed(*this);
  confirmed.clear();
  destroy();
}

void MessageBox::cancel() {
  if (isDestroyed()) return;
  const CallStack stack;  // a handler may destroy the box
  cancelled(*this);
  cancelled.clear();
  destroy();
}

Widget& MessageBox::addButton(const BoxButton& button) {
  Widget& holder = find("holder");
  // Read before the new button joins the holder; afterwards the last child would be the new
  // button, and it would be anchored to itself.
  Widget* before = holder.children().empty() ? nullptr : holder.children().back().get();
  const Ref<Widget> made = Widget::createNeeded("QtButton", &holder);
  made->setText(button.text);
  // The width is reckoned from the bytes of the text: "Cancel" gives 10 + 8 * 6 = 58, while "Ok"
  // gives 26 and is raised to 48.
  made->setSize({std::max(48, 10 + 8 * static_cast<int>(button.text.size())), 20});
  made->anchor(AnchorEdge::Top, "parent", AnchorEdge::Top);
  if (before) {
    made->anchor(AnchorEdge::Right, *before, AnchorEdge::Left);
    made->setMargin({.right = kBetweenButtons});
  } else {
    made->anchor(AnchorEdge::Right, "parent", AnchorEdge::Right);
  }
  // The action is copied into the connection, so the caller's list of buttons may go away once the
  // box is built.
  connect(this, made->clicked, [this, action = button.action] { action(*this); });
  return *made;
}

int MessageBox::addButtons(const std::vector<BoxButton>& buttons) {
  for (const BoxButton& button : buttons) addButton(button);
  int width = 0;
  // The gap counts from the second button on: widths of 48 and 58 give 48 + 58 + 10 = 116.
  for (const Ref<Widget>& button : find("holder").children()) width += button->width() + (width ? kBetweenButtons : 0);
  return width;
}

void MessageBox::compose(const std::string& title, const std::string& message, const std::vector<BoxButton>& buttons) {
  const Size largest = largestBox();
  Widget &heading = find("title"), &content = find("content");
  heading.setText(title);
  content.change(&ComputedStyle::textWrap, true);
  // The text is measured at the largest width first, so that it wraps no earlier than it must. The
  // box then shrinks to the width this gives.
  content.setWidth(largest.width - kAround);
  content.setText(message);

  // The title and the buttons have room too.
  const int wanted = std::max({content.textSize().width, heading.textSize().width, addButtons(buttons)});
  // A text 500 wide with a shorter title and row gives a box of 532; one 40 wide gives 72, raised
  // to 246.
  const int width = std::clamp(wanted + kAround, kNarrowest, largest.width);
  setWidth(width);
  content.setWidth(width - kAround);

  const bool hasButtons = !find("holder").children().empty();
  if (Widget* separator = childById("messageBoxSeparator")) separator->setVisible(hasButtons);
  const int around = kTitleHeight + (hasButtons ? kButtonsHeight : 0);
  // Measured after the final width is set, as wrapping decides the height. With buttons, a text
  // 100 high gives 100 + 84 = 184. One 700 high is held at 616 on a large screen, and since 700 is
  // more than the 532 left for it, it is scrolled.
  const int height = std::clamp(content.textSize().height + around, 56, largest.height);
  // Goes past MiniWindow::setHeight(), which would record this as the wanted height and save it.
  WindowWidget::setHeight(height);
  content.setHeight(content.textSize().height);
  if (content.height() > height - around) makeScrolled(*this, content);
}

void MessageBox::composeShop(const std::string& title, const std::string& message, const std::string& description,
                             const std::vector<BoxButton>& buttons) {
  Widget &heading = find("title"), &content = find("content");
  heading.setText(title);
  content.setText(message);
  find("additionalLabel").setText(description);
  // The list is turned round because addButton() works from right to left; the first button of the
  // list ends up leftmost.
  const int row = addButtons({buttons.rbegin(), buttons.rend()});  // they are placed from the right
  if (!buttons.empty()) {
    // The button added last is the first of the list, and it gets the shop's look.
    Widget& main = *find("holder").children().back();
    // The style may bring its own size and margin. The old ones are put back, because the width of
    // the row was already counted with them.
    const Size size = main.size();
    const Borders margin = main.margin();
    main.applyStyle("ShopButton");
    main.setSize(size);
    main.setMargin(margin);
  }
  const int text = content.textSize().width + content.padding().left + content.padding().right;
  setWidth(std::max({text, heading.textSize().width, row, kNarrowest - kAround}) + kAround);
  WindowWidget::setHeight(200);
}

void MessageBox::answerKeys(const BoxAction& enter, const BoxAction& escape) {
  // An empty action connects nothing, so the box leaves that key alone.
  if (enter) connect(this, enterPressed, [this, enter] { enter(*this); });
  if (escape) connect(this, escapePressed, [this, escape] { escape(*this); });
}

Ref<MessageBox> displayGeneralBox(const std::string& title, const std::string& message,
                                  const std::vector<BoxButton>& buttons, const BoxAction& enter,
                                  const BoxAction& escape) {
  auto box = makeBox("MessageBoxWindow");
  box->compose(title, message, buttons);
  box->answerKeys(enter, escape);
  showOnTop(*box);
  return box;
}

Ref<MessageBox> displayGeneralSHOPBox(const std::string& title, const std::string& message,
                                      const std::string& description, const std::vector<BoxButton>& buttons,
                                      const BoxAction& enter, const BoxAction& escape) {
  auto box = makeBox("MessageBoxShopWindow");
  box->composeShop(title, message, description, buttons);
  box->answerKeys(enter, escape);
  showOnTop(*box);
  return box;
}

Ref<MessageBox> displayInfoBox(const std::string& title, const std::string& message) {
  const BoxAction ok = [](MessageBox& box) { box.ok(); };
  return displayGeneralBox(title, message, {{tr("Ok"), ok}}, ok, ok);
}
Ref<MessageBox> displayErrorBox(const std::string& title, const std::string& message) {
  return displayInfoBox(title, message);
}
Ref<MessageBox> displayCancelBox(const std::string& title, const std::string& message) {
  const BoxAction cancel = [](MessageBox& box) { box.cancel(); };
  // Enter is meant for the box before it, such as the news of a lost connection.
  return displayGeneralBox(title, message, {{tr("Cancel"), cancel}}, {}, cancel);
}
void alert(const std::string& message) { displayInfoBox("Alert", message); }

}  // namespace qn
