/*
 * Shows the lines of a second tab in the right half of the chat panel. A tab gets there by being
 * dropped on the button or through show(). The half remembers only the tab's name and shares its
 * lines, so they outlive the tab, and a tab opened later under that name is picked up again.
 */
#include "modules/game_console/read_only_half.h"

#include <algorithm>

#include "engine/base/translate.h"

namespace qn::game_console {

namespace {

// As for the tabs themselves.
constexpr std::size_t kShortName = 13;
constexpr int kRoomBesideName = 10;
constexpr int kPartOfRow = 4;  // which the button may take

}  // namespace

ReadOnlyHalf::ReadOnlyHalf(Object* owner, Widget& panel, ChatTabs& tabs)
    : tabs_(tabs),
      content_(panel.find("consoleContentPanel")),
      half_(panel.find("readOnlyPanel")),
      button_(panel.find("readOnlyButton")),
      view_(half_.find<LineView>("panel")) {
  view_.setScrollBar(half_.find<ScrollBar>("readOnlyScrollBar"));
  // With a panel 800 wide the button may grow to 200. It is also called once by hand, as the
  // signal tells only of later changes.
  const auto leaveRoomForTabs = [this, &panel] {
    button_.setMaximumSize({panel.width() / kPartOfRow, button_.maximumSize().height});
  };
  connect(owner, panel.geometryChanged, leaveRoomForTabs);
  leaveRoomForTabs();
  setOpen(false);
  tabs.bar().setDropTarget(&button_, [this](Widget& dropped) { show(dynamic_cast<ChatTab&>(dropped)); });
  connect(owner, tabs.opened, [this](ChatTab& opened) {
    if (&opened == tab()) showLines(&opened.lines());
  });
}

void ReadOnlyHalf::show(ChatTab& tab) {
  // The name must be set before setOpen, which writes it on the button.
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
  // The tabs are told which lines are in sight here, together with each change of the view.
  tabs_.readBeside = lines;
  view_.setLines(std::move(lines));
}

void ReadOnlyHalf::setOpen(bool on) {
  content_.anchor(AnchorEdge::Right, "parent", on ? AnchorEdge::HorizontalCenter : AnchorEdge::Right);
  half_.setVisible(on);
  button_.setOn(on);
  button_.setText(name_);
  // A name that is cut tells itself.
  button_.setTooltip(on ? Value() : Value(tr("Drop a tab here to read it beside the current one")));
  // Names of up to 13 characters get the width from the style. A longer one gets its text width
  // plus 10, if that is more.
  const int width = fromValue<int>(button_.field(on ? "tabWidth" : "closedWidth"));
  button_.setWidth(name_.size() > kShortName ? std::max(width, button_.textSize().width + kRoomBesideName) : width);
}

}  // namespace qn::game_console
