/*
 * Drives the widgets of the bot's window, which must exist before the constructor looks them up
 * and connects the signals that keep sizes and anchors right. Messages are children of one scroll
 * area, stamped with the time they were added, and old ones go by number or by age. clear()
 * remembers the name of the shown tab, and the next fitTabs() that finds a tab of that name
 * selects it and forgets the name.
 */
#include "mods/game_bot/bot_window.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"

namespace qn::game_bot {

namespace {

constexpr std::size_t kMostMessages = 5;
constexpr std::int64_t kMessageMs = 5000;
constexpr int kTabPadding = 8, kFewestColumns = 3, kFloatingWidth = 190;
const Name kAdded("added");

const char* colorOf(LogLevel level) {
  return level == LogLevel::Error ? "red" : level == LogLevel::Warning ? "yellow" : "white";
}

// Rounds up, for positive numbers: 7 by 3 gives (7 + 2) / 3 = 3.
int dividedUp(int number, int by) { return (number + by - 1) / by; }

}  // namespace

BotWindow::BotWindow(Object* owner, MiniWindow& window)
    : contents_(&window.find("contentsPanel")),
      enableButton_(&window.find("enableButton")),
      status_(&window.find("statusLabel")),
      messages_(&window.find<ScrollArea>("messages")),
      setList_(&window.find<ComboBox>("config")),
      tabs_(&window.find<TabBar>("botTabs")) {
  window.find("miniwindowTitle").setText(tr("Bot"));
  window.find("miniwindowIcon").set("imageSource", "images/title");
  window.find("miniwindowScrollBar").destroy();  // each tab has its own
  window.find("lockButton").setMargin(&Borders::right, 7);
  tabs_->setContentWidget(&window.find("botPanel"));
  // fitTabs() changes the bar's height, so it runs only for a new width and does not set itself
  // off again. The limits follow either change, since the room for messages begins where the bar
  // ends.
  connect(owner, tabs_->geometryChanged, [this](const Rect& now, const Rect& before) {
    if (now.width != before.width) fitTabs();
    limitTexts();
  });
  connect(owner, contents_->geometryChanged, [this] { limitTexts(); });
  const auto fitWidth = [&window] {
    if (!window.column()) window.setWidth(kFloatingWidth);  // a column gives it its own width
  };
  connect(owner, window.geometryChanged, fitWidth);
  connect(owner, window.visibilityChanged, fitWidth);
  connect(owner, window.dragLeft, fitWidth);
  // A hidden line would keep its room.
  connect(owner, status_->visibilityChanged, [this](bool isShown) {
    tabs_->anchor(AnchorEdge::Top, isShown ? *status_ : *enableButton_, AnchorEdge::Bottom);
  });
}

void BotWindow::showEnabled(bool on) {
  enableButton_->setOn(on);
  enableButton_->setText(on ? tr("On") : tr("Off"));
}

void BotWindow::showStatus(const std::string& text, bool isError) {
  status_->setText(text);
  status_->setChecked(isError);
  status_->show();
}

void BotWindow::addMessage(LogLevel level, const std::string& text) {
  // The reference keeps the object, but the widget itself may already have been destroyed.
  if (messages_->isDestroyed()) return;
  // Goes over a copy, because lines are destroyed on the way. A repeated text moves to the end
  // with a fresh time instead of standing there twice.
  for (const Ref<Widget>& line : std::vector(messages_->children()))
    if (line->text() == text) line->destroy();
  const Ref<Widget> line = Widget::createNeeded("BotMessage", messages_.get());
  line->setField(kAdded, clockMillis());
  line->set("color", colorOf(level));
  line->setText(text);
  // One call adds one line, so one removal is enough. The kept line counts among the five but is
  // passed over; of six lines another is always left to drop.
  if (messages_->children().size() > kMostMessages) oldestMessage()->destroy();
  // Of a long one, the beginning.
  if (ScrollBar* bar = messages_->verticalScrollBar()) bar->increment(line->rect().y - messages_->rect().y);
}

Ref<Widget> BotWindow::oldestMessage() const {
  for (const Ref<Widget>& line : messages_->children())
    if (line.get() != keptMessage_.get()) return line;
  return nullptr;
}

void BotWindow::dropOldMessage() {
  // When the oldest is still young enough, so are those after it. A line of exactly 5000 ms stays.
  const Ref<Widget> oldest = oldestMessage();
  if (oldest && clockMillis() - oldest->field(kAdded).whole() > kMessageMs) oldest->destroy();
}

void BotWindow::keepLatestMessage() {
  dropKeptMessage();
  if (!messages_->children().empty()) keptMessage_ = messages_->children().back();
}

void BotWindow::dropKeptMessage() {
  // The pointer is weak: a kept line that a repeated text or clear() has destroyed counts as none
  // here.
  if (keptMessage_) keptMessage_->destroy();
}

/// However much a set has to say, the player can switch it off and reach its tabs.
void BotWindow::limitTexts() {
  const Rect room = contents_->paddingRect();
  const auto limit = [](Widget& widget, int height) {
    widget.setMaximumSize({widget.maximumSize().width, std::max(height, 0)});
  };
  limit(*status_, room.height / 2);
  // In a room 200 high whose tabs end 60 above the bottom, the messages get 60 and not 100. Tabs
  // that reach below the room would give a negative height, which becomes 0.
  limit(*messages_, std::min(room.height / 2, room.bottom() - tabs_->rect().bottom()));
}

void BotWindow::fitTabs() {
  if (Widget* chosen = chosenTab_.empty() ? nullptr : tabs_->tab(chosenTab_)) {
    tabs_->selectTab(chosen);
    chosenTab_.clear();
  }
  const std::vector<Widget*> tabs = tabs_->tabs();
  const BoxLayout* present = tabs_->layout();
  if (!tabs_->isOn() || tabs.empty() || !present || present->kind != BoxLayout::Kind::Grid) return tabs_->setHeight(0);
  const int count = static_cast<int>(tabs.size()), width = std::max(tabs_->width(), 1);
  int widest = 0;
  for (const Widget* tab : tabs) widest = std::max(widest, tab->textSize().width + kTabPadding);
  widest = std::min(widest, width / kFewestColumns);  // a longer name is cut
  // With 4 tabs, a width of 190 and a widest name of 58, three fit side by side, so 2 rows are
  // needed. The columns are then counted from the rows: 2 of 95 each, not three tabs above a
  // single one.
  const int rows = dividedUp(count, std::max(width / std::max(widest, 1), 1));

  const auto grid = std::make_shared<BoxLayout>(*tabs_->layout());
  grid->columns = dividedUp(count, rows);
  grid->cellSize.width = width / grid->columns;
  tabs_->setLayout(grid);
  tabs_->setHeight(rows * grid->cellSize.height);
}

void BotWindow::clear() {
  // The first one may be shown for want of the tab that was chosen before.
  const Widget* shown = tabs_->currentTab();
  if (shown && (chosenTab_.empty() || shown != tabs_->tabs().front())) chosenTab_ = shown->text();
  tabs_->clearTabs();
  tabs_->setOn(false);
  tabs_->setHeight(0);
  messages_->destroyChildren();
}

}  // namespace qn::game_bot
