/*
 * Gives a widget's shown children their sizes and positions and returns the length they take up.
 * BoxLayout::apply picks the way: a custom function if one is set, else the grid or a stack along
 * one axis. Sizes and boxes are read and written through LayoutPass. A stack can go on from a
 * later child, while a grid lays out every shown child again.
 */
#include "engine/toolkit/box_layout.h"

#include "engine/toolkit/layout_pass.h"

namespace qn {

namespace {

/// Children one after the other, along y or along x.
int stack(const BoxLayout& layout, Widget& widget, std::size_t first, bool down) {
  const Rect inside = LayoutPass::inside(widget);
  const auto& children = widget.children();
  int length = 0;
  bool isFirst = true;
  // Walks back to the nearest shown child before the first one and goes on from its far edge and
  // margin, so earlier children must already have their boxes.
  for (std::size_t i = first; i-- > 0;) {
    if (!children[i]->isShown()) continue;
    const Rect last = LayoutPass::box(*children[i]);
    const Borders& margin = children[i]->margin();
    length = down ? last.bottom() + margin.bottom - inside.y : last.right() + margin.right - inside.x;
    isFirst = false;
    break;
  }
  for (std::size_t i = first; i < children.size(); ++i) {
    Widget& child = *children[i];
    if (!child.isShown()) continue;
    const Borders& margin = child.margin();
    const Size wish = LayoutPass::ownSize(child);
    // A child with no size of its own across the stack gets the inner room less its margins, never
    // below 0; -1 stands for no size given.
    const int width = down && wish.width < 0 ? std::max(inside.width - margin.left - margin.right, 0) : -1;
    const int height = !down && wish.height < 0 ? std::max(inside.height - margin.top - margin.bottom, 0) : -1;
    const Size size = LayoutPass::sizeOf(child, width, height);
    if (!std::exchange(isFirst, false)) length += layout.spacing;
    LayoutPass::put(child, {inside.x + margin.left + (down ? 0 : length), inside.y + margin.top + (down ? length : 0),
                            size.width, size.height});
    length += down ? margin.top + size.height + margin.bottom : margin.left + size.width + margin.right;
  }
  const int rest = (down ? inside.height : inside.width) - length;
  // Two children of 10 with a spacing of 2 make 22, so in a room of 100 both move by 78.
  if (layout.alignEnd && !layout.fitChildren && rest != 0)
    for (const Ref<Widget>& child : children)
      if (child->isShown())
        LayoutPass::put(*child, LayoutPass::box(*child).moved(down ? Point{0, rest} : Point{rest, 0}));
  return length;
}

int grid(const BoxLayout& layout, Widget& widget) {
  const Rect inside = LayoutPass::inside(widget);
  const int columns = layout.columnsIn(inside.width);
  const int stepX = layout.cellSize.width + layout.spacing, stepY = layout.cellSize.height + layout.spacing;
  int cell = 0;
  for (const Ref<Widget>& child : widget.children()) {
    if (!child->isShown()) continue;
    const Borders& margin = child->margin();
    const Size size = LayoutPass::sizeOf(*child, std::max(layout.cellSize.width - margin.left - margin.right, 0),
                                         std::max(layout.cellSize.height - margin.top - margin.bottom, 0));
    LayoutPass::put(*child, {inside.x + cell % columns * stepX + margin.left,
                             inside.y + cell / columns * stepY + margin.top, size.width, size.height});
    ++cell;
  }
  // Rounds up: 7 cells in 3 columns make (7 + 2) / 3 = 3 rows. The last row has no spacing after
  // it, hence the subtraction below.
  const int rows = (cell + columns - 1) / columns;
  return rows ? rows * stepY - layout.spacing : 0;
}

}  // namespace

int BoxLayout::columnsIn(int width) const {
  if (columns > 0) return columns;
  // The last column needs no spacing after it, so one is added to the width: 100 with cells of 16
  // and a spacing of 2 gives 102 / 18 = 5. At least 1 comes out, since grid() divides by it.
  return std::max((width + spacing) / std::max(cellSize.width + spacing, 1), 1);
}

int BoxLayout::apply(Widget& widget, std::size_t first) const {
  if (place) return place(widget);
  return kind == Kind::Grid ? grid(*this, widget) : stack(*this, widget, first, kind == Kind::Vertical);
}

}  // namespace qn
