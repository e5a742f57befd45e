// The map between the columns, or below everything else.

#include <ranges>

#include "engine/toolkit/library/floating_place.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/library/resize_border.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/game_map.h"
#include "modules/game_interface/side_columns.h"

namespace qn {

using namespace game_interface;

namespace {

constexpr Color kSeeThrough{255, 255, 255, 0x88}, kUnseen{0, 0, 0, 0};
/// What stands between map, chat and columns.
constexpr const char* kBetween[] = {"leftIncreaseSidePanels", "leftDecreaseSidePanels", "rightIncreaseSidePanels",
                                    "rightDecreaseSidePanels", "bottomSplitter"};

/// In the place of the anchors that it had.
void tie(Widget& widget, std::initializer_list<std::tuple<AnchorEdge, const char*, AnchorEdge>> edges) {
  widget.removeAnchors();
  for (const auto& [edge, target, targetEdge] : edges) widget.anchor(edge, target, targetEdge);
}

/// Over the map the action bars at its sides have no ground of their own.
void setSideBarsFramed(Widget& screen, bool on) {
  const std::pair<const char*, int Borders::*> bars[] = {{"gameLeftActionPanel", &Borders::right},
                                                         {"gameRightActionPanel", &Borders::left}};
  for (const auto& [id, innerEdge] : bars) {
    Borders frame{};
    frame.*innerEdge = on ? 1 : 0;
    screen.find(id).change(&ComputedStyle::borderWidth, frame);
    screen.find(id).change(&ComputedStyle::imageColor, on ? Color() : kUnseen);
  }
}

/// Between the columns, and below or above the character, who stands in the middle of eleven rows: neither the chat nor
/// the bars above it cover him or his name.
Rect roomOfChat(Widget& screen, Size size, int width, bool isAboveCharacter) {
  const int rows = size.height * 5 / 11 - (isAboveCharacter ? MapView::plateHeight() : 0),
            top = isAboveCharacter ? 0 : size.height - rows;
  int bars = 0;
  for (const char* id : kBarsAboveChat) bars += screen.find(id).height();
  return {size.width - screen.find("gameRightPanel").width() - width, top + bars, width, rows - bars};
}

}  // namespace

void GameInterface::nextViewMode() { setViewMode(static_cast<ViewMode>((static_cast<unsigned>(viewMode_) + 1) % 3)); }

void GameInterface::setViewMode(ViewMode mode) {
  if (mode == viewMode_) return;
  const bool wasFull = isFullView();
  viewMode_ = mode;

  GameMap& map = mapPanel();
  shapeMap();
  map.setVisibleRangeLimited(mode == ViewMode::Wide || (isFullView() && isZoomLimited()));
  resetZoom();
  if (wasFull == isFullView()) return;
  isFullView() ? layMapFull() : layMapBetweenColumns();
  addEvent(this, [this, isFull = isFullView()] { fullViewChanged(isFull); });
}

/// Filled by its height, a window that is higher than wide would show only the columns next to the character.
void GameInterface::shapeMap() {
  const bool isUpright = rootPanel().height() > rootPanel().width();
  mapPanel().setKeepAspectRatio(viewMode_ == ViewMode::Framed || (isFullView() && isUpright));
}

void GameInterface::resetZoom() {
  mapPanel().setVisibleTiles(15, 11);
  mapPanel().setZoom(11);
}

void GameInterface::layMapFull() {
  using enum AnchorEdge;
  // The chat floats over the map, where the player moves it and changes its size. The bars above it go with it.
  Widget& bottom = bottomPanel();
  placeSplitter();  // a framed map may have left it more room than the player wants
  Rect place = bottom.rect();
  // It takes the room of the extra columns, which do not stand over the map.
  const auto widthOf = [this](const char* column) {
    const Widget& extra = rootPanel().find(column);
    return extra.isShown() ? extra.width() : 0;
  };
  place.x -= widthOf("gameLeftExtraPanel");
  place.width += widthOf("gameLeftExtraPanel") + widthOf("gameRightExtraPanel");
  // The left column always does.
  const Widget& left = rootPanel().find("gameLeftPanel");
  const int before = left.width();
  columns_->layOverMap();
  place.x += left.width() - before;
  place.width -= left.width() - before;
  const int height = std::min(place.height, roomOfChat(rootPanel(), rootPanel().size(), place.width, false).height);
  bottom.removeAnchors();
  bottom.setRect({place.x, place.bottom() - height, place.width, height});
  bottom.keepInsideParent();
  const char* below = "gameBottomPanel";
  for (const char* id : kBarsAboveChat | std::views::reverse)
    tie(rootPanel().find(id),
        {{Bottom, std::exchange(below, id), Top}, {Left, "gameBottomPanel", Left}, {Right, "gameBottomPanel", Right}});
  bottom.setDraggable(!isOnPhone());
  clearPhoneControls();
  bottom.change(&ComputedStyle::imageColor, kSeeThrough);
  bottom.find<ResizeBorder>("rightResizeBorder").setMaximum(bottom.width());
  for (const char* id : {"rightResizeBorder", "bottomResizeBorder"}) bottom.find(id).setEnabled(true);

  mapPanel().fill();
  mapPanel().setOn(true);
  Widget& free = rootPanel().find("roomOfTexts");
  free.setMargin(&Borders::left, rootPanel().find("gameLeftActionPanel").width());
  free.anchor(Left, "gameLeftPanel", Right);
  mainRightPanel().change(&ComputedStyle::imageColor, kUnseen);
  setSideBarsFramed(rootPanel(), false);
  for (const char* id : kBetween) rootPanel().find(id).hide();

  // The main column shrinks to nothing. Its windows stay in sight, now as the first of the right column.
  Widget& right = rootPanel().find("gameRightPanel");
  for (const Ref<Widget>& window : std::vector(mainRightPanel().children())) {
    right.insertChild(mainWindows_.size(), window);
    if (auto* panel = dynamic_cast<MiniWindow*>(window.get())) panel->setEssential(true);
    mainWindows_.emplace_back(window);
  }
}

void GameInterface::moveChatWithWindow(const Rect& now, const Rect& before) {
  if (!isFullView() || isOnPhone()) return;
  Widget& chat = bottomPanel();
  auto& border = chat.find<ResizeBorder>("rightResizeBorder");
  const Rect own = rectWithin(rootPanel(), chat);
  if (own != chat_.moved) chat_ = {.left = own, .screen = before, .widest = border.maximum()};
  const auto& [left, screen, moved, widestThen] = chat_;
  const int widest = std::max(widestThen + now.width - screen.width, border.minimum());
  border.setMaximum(widest);

  const bool isAbove = left.center().y < screen.height / 2;
  const Rect room = roomOfChat(rootPanel(), now.size(), widest, isAbove),
             roomThen = roomOfChat(rootPanel(), screen.size(), widestThen, isAbove);
  Size size = left.size();
  if (room != roomThen)
    size = {left.width >= widestThen ? widest : std::min(left.width, widest), std::min(left.height, room.height)};
  Point at = floatingPlace(left, roomThen, room, size);
  // One that fills its room has no free way to share: it keeps its distance from the lower edge.
  if (!isAbove && left.height >= roomThen.height) at.y = room.bottom() - size.height + left.bottom() - screen.height;
  const Rect place{at.x, at.y, size.width, size.height};
  chat.setRect((room == roomThen ? place : movedInto(room, place)).moved(rootPanel().position()));
  chat.keepInsideParent();
  chat_.moved = rectWithin(rootPanel(), chat);
}

void GameInterface::layMapBetweenColumns() {
  using enum AnchorEdge;
  tie(mapPanel(), {{Top, "gameTopPanel", Bottom},
                   {Bottom, "bottomSplitter", Top},
                   {Left, "gameLeftActionPanel", Right},
                   {Right, "gameRightActionPanel", Left}});
  mapPanel().setOn(false);
  columns_->standBesideMap();
  Widget& free = rootPanel().find("roomOfTexts");
  free.setMargin(&Borders::left, 0);
  free.anchor(Left, "gameLeftActionPanel", Right);
  mainRightPanel().change(&ComputedStyle::imageColor, Color());
  setSideBarsFramed(rootPanel(), true);
  for (const char* id : kBetween) rootPanel().find(id).show();

  const char* above = "bottomSplitter";
  for (const char* id : kBarsAboveChat)
    tie(rootPanel().find(id), {{Top, std::exchange(above, id), Bottom},
                               {Left, "gameLeftExtraPanel", Right},
                               {Right, "gameRightExtraPanel", Left}});
  Widget& bottom = bottomPanel();
  tie(bottom, {{Top, above, Bottom},
               {Bottom, "parent", Bottom},
               {Left, "gameLeftExtraPanel", Right},
               {Right, "gameRightExtraPanel", Left}});
  bottom.setDraggable(false);
  bottom.change(&ComputedStyle::imageColor, Color());
  for (const char* id : {"rightResizeBorder", "bottomResizeBorder"}) bottom.find(id).setEnabled(false);
  placeSplitter();

  std::size_t position = 0;
  for (const Weak<Widget>& window : std::exchange(mainWindows_, {}))
    if (window) mainRightPanel().insertChild(position++, window.get());
  // What the player has moved into the right column meanwhile, though it belongs above it.
  MiniWindowContainer& right = rootPanel().find<MiniWindowContainer>("gameRightPanel");
  for (const Ref<Widget>& child : std::vector(right.children()))
    if (auto* window = dynamic_cast<MiniWindow*>(child.get()); window && window->movesOnlyToMain())
      mainRightPanel().addChild(child);
}

}  // namespace qn
