#include "modules/game_interface/item_gestures.h"

#include "engine/game/slot_requests.h"
#include "engine/toolkit/input_router.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_drag.h"
#include "modules/game_interface/thing_requests.h"

namespace qn::game_interface {
namespace {

constexpr std::size_t kTooltipWidth = 80;
const Name kCancelsRelease("cancelNextRelease"), kShowsItemTooltip("showsItemTooltip"), kSlotPosition("slotPosition");

template <class F, FixedText N, class... A>
void hearViews(Object* owner, Signal<N, Widget&, A...> Widget::*signal, F handler, Order order = Order::Last) {
  const auto forView = [handler](Widget& widget, A... rest) {
    return handler(static_cast<ItemView&>(widget), rest...);
  };
  connectEvery(owner, signal, forView, order)->belongTo(owner, &ItemView::type());
}

bool holdsItems(const ItemView& view) { return !view.isVirtual() && view.isDraggable(); }

std::optional<Position> placeOf(const ItemView& view) {
  if (view.slotPosition() || !view.parent()) return view.slotPosition();
  return fromValue<std::optional<Position>>(view.parent()->field(kSlotPosition));
}

/// A tooltip that the view's owner has given it stays, unless the item brings one.
void showTooltip(ItemView& view, bool wrapped) {
  const std::string text = view.item() ? *view.item()->data().tooltip : "";
  if (text.empty() && view.field(kShowsItemTooltip).isNone()) return;
  view.setField(kShowsItemTooltip, text.empty() ? Value() : Value(true));
  view.setTooltip(text.empty() ? Value() : Value(wrapped ? wrapWords(text, kTooltipWidth) : text));
}

/// What the player takes hold of. In a container, what he saw there may have moved on just before his hand arrived.
/// When it has gone, only more of its kind can take its place, such as the next stack of potions.
Item* aimedItem(const ItemView& view) {
  Item *seen = view.itemAimedAt(), *now = view.item();
  if (!seen || seen == now || !(now ? now : seen)->position().isInContainer()) return now;
  if (session().isInPlace(*seen)) return seen;
  return now && now->id() == seen->id() ? now : nullptr;
}

/// The item that lay in a slot when a button went down there. It is meant even if another has taken its place since.
struct PressedItem {
  Weak<ItemView> view;
  Ref<Item> item;
  std::int64_t at = 0;  // by the clock
  bool isClick = true;  // else only a drag means it
  Ref<Item> in(ItemView& slot) const { return view.get() == &slot ? item : Ref<Item>(slot.item()); }
};

/// What lay in a slot when the player set out for it. It is meant by a drop even if the slot shows another thing by
/// now.
struct AimedSlot {
  Weak<ItemView> view;
  std::optional<MeantPlace> place;

  void aimAt(ItemView& slot, std::int64_t pressedAt) {
    const Item* seen = slot.itemAt(pressedAt);
    std::optional<Position> meant = placeOf(slot);
    const Container* container = meant && meant->isInContainer() ? session().container(meant->container()) : nullptr;
    if (container && seen != slot.item()) {
      if (!seen)
        meant = container->looseSlot();  // it was free
      else if (seen->position().isInContainer() && session().isInPlace(*seen))
        meant = seen->position();
    }
    *this = {&slot, meant ? std::optional<MeantPlace>(*meant) : std::nullopt};
  }
  std::optional<Position> in(const ItemView& slot) const {
    return view.get() == &slot && place ? place->now() : placeOf(slot);
  }
};

void hover(ThingDrag& drag, AimedSlot& aimed, ItemView& view, bool isHovered) {
  if (!holdsItems(view)) return;
  if (isHovered) aimed.aimAt(view, drag.pressedAt());
  Widget* source = drag.source();
  if (source && source != &view && (isSlotOfGame(*source) || dynamic_cast<GameMap*>(source)))
    drag.highlight(isHovered ? &view : nullptr);
  if (isHovered && session().hasFeature(Feature::GameItemTooltipV8)) showTooltip(view, true);
}

Ref<Container> containerShownIn(const ItemView& view) {
  const Item* item = view.item();
  return item && item->position().isInContainer() ? session().container(item->position().container()) : nullptr;
}

bool drop(ItemView& view, Widget& dragged, const std::optional<Position>& to) {
  const Ref<Item> item = dynamic_cast<Item*>(draggedThing(dragged));
  if (!item) return false;
  if (view.isSelectable()) {
    if (!item->has(ThingAttribute::Pickupable)) return false;
    view.setItem(Item::create(item->id(), item->subType()).get());
    return true;
  }
  return to && moveDropped(*item, *to);
}

bool release(GameInterface& screen, ItemView& view, const Ref<Item>& item, Point point, MouseButton button) {
  if (view.field(kCancelsRelease).isTrue()) {
    view.setField(kCancelsRelease, {});
    return true;
  }
  // An item that was dragged back to its place is not used.
  if (view.isVirtual() || !item || !view.containsPoint(point) || draggedThing(view)) return false;
  if (!session().isInPlace(*item)) return true;
  if (options().classicControl && !isOnPhone() && areBothButtonsDown(button)) {
    lookAt(*item);
    view.setField(kCancelsRelease, true);
    return true;
  }
  return screen.processMouseAction({.point = point, .button = button, .look = item.get(), .use = item.get()});
}

}  // namespace

void followItemGestures(GameInterface& screen) {
  ThingDrag& drag = screen.thingDrag();
  const auto pressed = std::make_shared<PressedItem>();
  const auto aimed = std::make_shared<AimedSlot>();
  hearViews(&screen, &Widget::dragEntered, [&drag, pressed, aimed](ItemView& view, Point) {
    Ref<Item> item = pressed->in(view);
    // He may be emptying the bag from one slot: then he means the next thing, as on a pile.
    if (!item || !session().isInPlace(*item)) item = view.item();
    if (view.isVirtual() || !item) return false;
    drag.begin(view, *item, pressed->at);
    if (aimed->view.get() == &view) *aimed = {};
    return true;
  });
  hearViews(&screen, &Widget::dragLeft, [&drag](ItemView& view, Widget*, Point) {
    if (drag.source() == &view) drag.end();
  });
  hearViews(&screen, &Widget::dropped, [aimed](ItemView& view, Widget& dragged, Point point) {
    return canAcceptDrop(view, dragged, point) && drop(view, dragged, aimed->in(view));
  });
  // Before the tooltip shows.
  hearViews(
      &screen, &Widget::hoverChanged, [&drag, aimed](ItemView& view, bool on) { hover(drag, *aimed, view, on); },
      Order::First);
  const auto shownBefore = std::make_shared<Ref<Container>>();
  hearViews(&screen, &Widget::mousePressed, [pressed, shownBefore](ItemView& view, Point, MouseButton button) {
    // The first press of a double click may have opened a bag in this window.
    const Ref<Container> before = std::exchange(*shownBefore, containerShownIn(view));
    const bool isDouble =
        InputRouter::the().isSecondPress() && button == MouseButton::Left && !keyboard().isCtrlPressed();
    const bool isClick = !isDouble || !before || before == *shownBefore;
    *pressed = {Weak<ItemView>(&view), aimedItem(view), clockMillis(), isClick};
    // The other button of the last look may have been released elsewhere.
    if (view.field(kCancelsRelease).isTrue()) view.setField(kCancelsRelease, {});
  });
  hearViews(&screen, &Widget::mouseReleased, [&screen, pressed](ItemView& view, Point point, MouseButton button) {
    const Ref<Item> item = pressed->isClick ? pressed->in(view) : nullptr;
    *pressed = {};
    return release(screen, view, item, point, button);
  });
  hearViews(&screen, &Widget::clicked, [&screen](ItemView& view, Point) {
    if (view.isSelectable() && view.isEditable()) screen.itemEditAsked(view);
  });
  connectEvery(&screen, &ItemView::itemChanged, [](ItemView& view) { showTooltip(view, false); });
}

bool canAcceptDrop(const ItemView& view, const Widget& dragged, Point point) {
  return (view.isSelectable() || holdsItems(view)) && isDropOn(view, dragged, point);
}

bool takeDrop(ItemView& view, Widget& dragged) { return drop(view, dragged, placeOf(view)); }

bool isSlotOfGame(const Widget& widget) {
  return &widget.classOf() == &ItemView::type() && !static_cast<const ItemView&>(widget).isVirtual();
}

std::string wrapWords(std::string_view text, std::size_t width) {
  std::string wrapped;
  std::size_t line = 0;  // its length so far
  for (std::size_t at = 0; (at = text.find_first_not_of(' ', at)) != text.npos;) {
    const std::string_view word = text.substr(at, text.find(' ', at) - at);
    if (line > 0) {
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
