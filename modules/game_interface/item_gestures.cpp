/*
 * Connects one set of handlers for all item views to the signals of the mouse and turns them into
 * drags, drops, clicks and tooltips. A press notes the view and its item in a shared PressedItem,
 * which the drag and release handlers read later, so they act on what lay there then and not on
 * what lies there now. Drops go through canAcceptDrop and takeDrop, which other code can call as
 * well. Two fields on the view itself carry state between events: one swallows a release, the
 * other marks a tooltip that came from an item.
 */
#include "modules/game_interface/item_gestures.h"

#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_drag.h"
#include "modules/game_interface/thing_requests.h"

namespace qn::game_interface {
namespace {

constexpr std::size_t kTooltipWidth = 80;
const Name kCancelsRelease("cancelNextRelease"), kShowsItemTooltip("showsItemTooltip"), kSlotPosition("slotPosition");

template <class F, FixedText N, class... A>
void hearViews(Object* owner, Signal<N, Widget&, A...> Widget::*signal, F handler, Order order = Order::Last) {
  // The signals belong to Widget, so the cast holds only because the connection is bound to the
  // type ItemView below.
  const auto forView = [handler](Widget& widget, A... rest) {
    return handler(static_cast<ItemView&>(widget), rest...);
  };
  connectEvery(owner, signal, forView, order)->belongTo(owner, &ItemView::type());
}

bool holdsItems(const ItemView& view) { return !view.isVirtual() && view.isDraggable(); }

std::optional<Position> placeOf(const ItemView& view) {
  // The view's own position goes first, then the field of its parent; without either there is no
  // place and a drop is refused.
  if (view.slotPosition() || !view.parent()) return view.slotPosition();
  return fromValue<std::optional<Position>>(view.parent()->field(kSlotPosition));
}

/// A tooltip that the view's owner has given it stays, unless the item brings one.
void showTooltip(ItemView& view, bool wrapped) {
  const std::string text = view.item() ? *view.item()->data().tooltip : "";
  if (text.empty() && view.field(kShowsItemTooltip).isNone()) return;
  // The mark tells an item's tooltip from the owner's. Without it, an item that brings no text
  // would wipe out what the owner had set.
  view.setField(kShowsItemTooltip, text.empty() ? Value() : Value(true));
  view.setTooltip(text.empty() ? Value() : Value(wrapped ? wrapWords(text, kTooltipWidth) : text));
}

/// What lay in a slot when a button went down there. It is meant even if another has taken its place since.
struct PressedItem {
  // Weak, so that a view destroyed after the press no longer matches any slot.
  Weak<ItemView> view;
  Ref<Item> item;
  Ref<Item> in(const ItemView& slot) const { return view.get() == &slot ? item : nullptr; }
};

void hover(ThingDrag& drag, ItemView& view, bool isHovered) {
  if (!holdsItems(view)) return;
  Widget* source = drag.source();
  // Lights up a target only for a drag from another game slot or from the map; the source itself
  // is left alone.
  if (source && source != &view && (isSlotOfGame(*source) || dynamic_cast<GameMap*>(source)))
    drag.highlight(isHovered ? &view : nullptr);
  if (isHovered && session().hasFeature(Feature::GameItemTooltipV8)) showTooltip(view, true);
}

bool release(GameInterface& screen, ItemView& view, const Ref<Item>& item, Point point, MouseButton button) {
  // The click was already answered when the first of two buttons came up, so this second release
  // counts as handled and clears the mark.
  if (view.field(kCancelsRelease).isTrue()) {
    view.setField(kCancelsRelease, {});
    return true;
  }
  // An item that was dragged back to its place is not used.
  if (view.isVirtual() || !item || !view.containsPoint(point) || draggedThing(view)) return false;
  const bool isAnswered = screen.processMouseAction({.point = point, .button = button, .look = item, .use = item});
  if (isAnswered && areBothButtonsDown(button)) view.setField(kCancelsRelease, true);
  return isAnswered;
}

}  // namespace

void followItemGestures(GameInterface& screen) {
  ThingDrag& drag = screen.thingDrag();
  // Shared by the press, drag and release handlers, which keep it alive between them.
  const auto pressed = std::make_shared<PressedItem>();
  hearViews(&screen, &Widget::dragEntered, [&drag, pressed](ItemView& view, Point) {
    const Ref<Item> item = pressed->in(view);
    // The item may have been moved since the press; then no drag begins.
    if (view.isVirtual() || !item || !session().isInPlace(*item)) return false;
    drag.begin(view, *item);
    return true;
  });
  hearViews(&screen, &Widget::dragLeft, [&drag](ItemView& view, Widget*, Point) {
    // Another view's drag must not be ended from here.
    if (drag.source() == &view) drag.end();
  });
  hearViews(&screen, &Widget::dropped, [](ItemView& view, Widget& dragged, Point point) {
    return canAcceptDrop(view, dragged, point) && takeDrop(view, dragged);
  });
  // Before the tooltip shows.
  hearViews(
      &screen, &Widget::hoverChanged, [&drag](ItemView& view, bool on) { hover(drag, view, on); }, Order::First);
  hearViews(&screen, &Widget::mousePressed, [pressed](ItemView& view, Point, MouseButton) {
    *pressed = {Weak<ItemView>(&view), view.item()};
    // The other button of the last click may have been released elsewhere.
    if (view.field(kCancelsRelease).isTrue()) view.setField(kCancelsRelease, {});
  });
  hearViews(&screen, &Widget::mouseReleased, [&screen, pressed](ItemView& view, Point point, MouseButton button) {
    return release(screen, view, pressed->in(view), point, button);
  });
  hearViews(&screen, &Widget::clicked, [&screen](ItemView& view, Point) {
    // Only a view that is both selectable and editable asks for its item to be edited.
    if (view.isSelectable() && view.isEditable()) screen.itemEditAsked(view);
  });
  connectEvery(&screen, &ItemView::itemChanged, [](ItemView& view) { showTooltip(view, false); });
}

bool canAcceptDrop(const ItemView& view, const Widget& dragged, Point point) {
  return (view.isSelectable() || holdsItems(view)) && isDropOn(view, dragged, point);
}

bool takeDrop(ItemView& view, Widget& dragged) {
  const Ref<Item> item = dynamic_cast<Item*>(draggedThing(dragged));
  if (!item) return false;
  if (view.isSelectable()) {
    if (!item->has(ThingAttribute::Pickupable)) return false;
    // A selectable view gets a new item of the same kind and nothing is moved in the game; other
    // views ask for the real item to be moved to their place.
    view.setItem(Item::create(item->id(), item->subType()).get());
    return true;
  }
  const std::optional<Position> to = placeOf(view);
  return to && moveDropped(*item, *to);
}

bool isSlotOfGame(const Widget& widget) {
  // The class must match exactly: a class derived from ItemView, such as an action slot, is no
  // slot of the game.
  return &widget.classOf() == &ItemView::type() && !static_cast<const ItemView&>(widget).isVirtual();
}

std::string wrapWords(std::string_view text, std::size_t width) {
  std::string wrapped;
  std::size_t line = 0;  // its length so far
  for (std::size_t at = 0; (at = text.find_first_not_of(' ', at)) != text.npos;) {
    // At the last word find gives npos, and the length that results reaches at least to the end,
    // where substr stops.
    const std::string_view word = text.substr(at, text.find(' ', at) - at);
    if (line > 0) {
      // With a width of 80, a line of 50 takes a word of 29, as 50 + 1 + 29 is 80; a further word
      // of 1 would need 82 and starts a new line. Runs of spaces shrink to one separator.
      const bool fits = line + 1 + word.size() <= width;
      wrapped += fits ? ' ' : '\n';
      line = fits ? line + 1 : 0;
    }
    wrapped += word;
    line += word.size();
    at += word.size();
  }
  return wrapped;
}

}  // namespace qn::game_interface
