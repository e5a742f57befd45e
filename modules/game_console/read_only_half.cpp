#include "modules/game_console/read_only_half.h"

#include <algorithm>

namespace qn::game_console {

namespace {

// As for the tabs themselves.
constexpr std::size_t kShortName = 13;
constexpr int kRoomBesideName = 10;

}  // namespace

ReadOnlyHalf::ReadOnlyHalf(Object* owner, Widget& panel, ChatTabs& tabs)
    : tabs_(tabs),
      content_(panel.find("consoleContentPanel")),
      half_(panel.find("readOnlyPanel")),
      button_(panel.find("readOnlyButton")),
      view_(half_.find<LineView>("panel")) {
  view_.setScrollBar(half_.find<ScrollBar>("readOnlyScrollBar"));
  tabs.bar().setDropTarget(&button_, [this](Widget& dropped) { show(dynamic_cast<ChatTab&>(dropped)); });
  connect(owner, tabs.opened, [this](ChatTab& opened) {
    if (&opened == tab()) showLines(&opened.lines());
  });
}

void ReadOnlyHalf::show(ChatTab& tab) {
  name_ = tab.text();
  setOpen(true);
  showLines(&tab.lines());
  tab.markRead();
}

void ReadOnlyHalf::clear() {
  name_.clear();
  showLines(make<ChatLines>());
}

void ReadOnlyHalf::close() {
  clear();
  setOpen(false);
}

void ReadOnlyHalf::showLines(Ref<ChatLines> lines) {
  tabs_.readBeside = lines;
  view_.setLines(std::move(lines));
}

void ReadOnlyHalf::setOpen(bool on) {
  content_.anchor(AnchorEdge::Right, "parent", on ? AnchorEdge::HorizontalCenter : AnchorEdge::Right);
  half_.setVisible(on);
  button_.setOn(on);
  button_.setText(name_);
  const int width = fromValue<int>(button_.field(on ? "tabWidth" : "closedWidth"));
  button_.setWidth(name_.size() > kShortName ? std::max(width, button_.textSize().width + kRoomBesideName) : width);
}

}  // namespace qn::game_console
