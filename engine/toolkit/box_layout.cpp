#include "engine/toolkit/box_layout.h"

#include "engine/toolkit/arranger.h"

namespace qn {

namespace {

/// Children one after the other, along y or along x.
Size stack(const BoxLayout& layout, Widget& widget, bool down) {
  const Rect inside = Arranger::inside(widget);
  Size room;
  int& length = down ? room.height : room.width;
  int& breadth = down ? room.width : room.height;
  bool isFirst = true;
  for (const Ref<Widget>& child : widget.children()) {
    if (!child->isShown()) continue;
    const Borders& margin = child->margin();
    const int across = down ? inside.width - margin.left - margin.right : inside.height - margin.top - margin.bottom;
    const Size wish = Arranger::ownSize(*child);
    const Size size = down ? Arranger::sizeOf(*child, wish.width < 0 ? std::max(across, 0) : -1, -1)
                           : Arranger::sizeOf(*child, -1, wish.height < 0 ? std::max(across, 0) : -1);
    if (!std::exchange(isFirst, false)) length += layout.spacing;
    const Point at = down ? Point{inside.x + margin.left, inside.y + length + margin.top}
                          : Point{inside.x + length + margin.left, inside.y + margin.top};
    Arranger::put(*child, {at.x, at.y, size.width, size.height});
    length += down ? margin.top + size.height + margin.bottom : margin.left + size.width + margin.right;
    breadth =
        std::max(breadth, down ? margin.left + size.width + margin.right : margin.top + size.height + margin.bottom);
  }
  const int rest = (down ? inside.height : inside.width) - length;
  if (layout.alignEnd && !layout.fitChildren && rest != 0)
    for (const Ref<Widget>& child : widget.children())
      if (child->isShown()) Arranger::shift(*child, down ? Point{0, rest} : Point{rest, 0});
  return room;
}

Size grid(const BoxLayout& layout, Widget& widget) {
  const Rect inside = Arranger::inside(widget);
  const int columns = layout.columnsIn(inside.width);
  const int stepX = layout.cellSize.width + layout.spacing, stepY = layout.cellSize.height + layout.spacing;
  int cell = 0;
  for (const Ref<Widget>& child : widget.children()) {
    if (!child->isShown()) continue;
    const Borders& margin = child->margin();
    const Size size = Arranger::sizeOf(*child, std::max(layout.cellSize.width - margin.left - margin.right, 0),
                                       std::max(layout.cellSize.height - margin.top - margin.bottom, 0));
    Arranger::put(*child, {inside.x + cell % columns * stepX + margin.left,
                           inside.y + cell / columns * stepY + margin.top, size.width, size.height});
    ++cell;
  }
  if (cell == 0) return {};
  const int rows = (cell + columns - 1) / columns;
  return {std::min(cell, columns) * stepX - layout.spacing, rows * stepY - layout.spacing};
}

}  // namespace

int BoxLayout::columnsIn(int width) const {
  if (columns > 0) return columns;
  return std::max((width + spacing) / std::max(cellSize.width + spacing, 1), 1);
}

Size BoxLayout::apply(Widget& widget) const {
  return kind == Kind::Grid ? grid(*this, widget) : stack(*this, widget, kind == Kind::Vertical);
}

}  // namespace qn
