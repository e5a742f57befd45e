/*
 * Keeps one item with an optional count of its own and paints it with a number in the corner. The
 * setters that alter an item build a new one from a copy of its data, and all of them hand over to
 * hold, which stores, repaints and tells of a change only when id, sub-type, tier or count differ.
 * Painting schedules the next repaint by itself while the picture is animated.
 */
#include "engine/view/item_view.h"

#include "engine/base/clock.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/shaders.h"
#include "engine/view/figure_cache.h"
#include "engine/view/map_squares.h"
#include "engine/view/outlined_text.h"
#include "engine/view/phases.h"
#include "engine/view/scaled_picture.h"

namespace qn {
namespace {

/// Shortens a number to fit the slot, replacing three digits at a time by "k".
TextLayout fitted(std::string number, const Ref<Font>& font, int room) {
  TextLayout text(number, font);
  // Digits are cut off, not rounded: "1234567" becomes "1234k", then "1kk". With three digits or
  // fewer left it stops, even if the text is still too wide.
  for (std::string thousands = "k"; text.size().width > room && number.size() > 3; thousands += 'k') {
    number.resize(number.size() - 3);
    text = TextLayout(number + thousands, font);
  }
  return text;
}

bool isUnknown(const Item& item) { return item.thingType().category() == ThingCategory::Invalid; }

/// "2h", "35m", "20s": the larger unit, as there is no room for more.
std::string shortDuration(std::int64_t seconds) {
  // Whole units only, rounded down: 7199 seconds give "1h", 119 give "1m".
  if (seconds >= 3600) return std::to_string(seconds / 3600) + "h";
  if (seconds >= 60) return std::to_string(seconds / 60) + "m";
  return std::to_string(seconds) + "s";
}

}  // namespace

Class& ItemView::type() {
  static Class c =
      Class::of<ItemView>("UIItem", Widget::type())
          .property("item", &ItemView::item, &ItemView::setItem)
          .operation("clearItem", &ItemView::clearItem)
          .property("itemId", &ItemView::itemId, &ItemView::setItemId)
          .property("itemCount", &ItemView::itemCount, &ItemView::setItemCount)
          .property("itemSubType", &ItemView::itemSubType, &ItemView::setItemSubType)
          .property("itemTier", &ItemView::itemTier, &ItemView::setItemTier)
          .property("virtual", &ItemView::isVirtual, &ItemView::setVirtual)
          .property("slotPosition", &ItemView::slotPosition, &ItemView::setSlotPosition)
          .property("selectable", &ItemView::isSelectable, &ItemView::setSelectable)
          .property("editable", &ItemView::isEditable, &ItemView::setEditable)
          .property("countShown", &ItemView::isCountShown, &ItemView::setCountShown)
          .property("durationShown", &ItemView::isDurationShown, &ItemView::setDurationShown)
          .property("chargesShown", &ItemView::areChargesShown, &ItemView::setChargesShown)
          .property("mirrored", &ItemView::isMirrored, &ItemView::setMirrored)
          .property("itemSmooth", &ItemView::isItemSmooth, &ItemView::setItemSmooth)
          .property("itemShader", &ItemView::itemShader,
                    [](ItemView& view, std::optional<std::string> name) { view.setItemShader(name.value_or("")); })
          .signal(&ItemView::itemChanged);
  return c;
}

void ItemView::hold(Ref<Item> item, std::optional<std::int64_t> count) {
  ItemData data = item ? item->data() : ItemData();
  // The data are compared as well as the item, since the same item may have changed in place since
  // it was last set.
  const bool isSame = item_ == item && count_ == count && data_ == data;
  item_ = std::move(item);
  count_ = count;
  data_ = std::move(data);
  if (!isSame) repaint();
  const Shown now = shown();
  // The new state is stored before anyone hears of it, so a handler that sets the view again is
  // compared with what it shows now. Nothing follows the signal, as a handler may end the view.
  if (std::exchange(shown_, now) == now) return;
  CallStack stack;
  if (!itemChanged.isReplaced()) onItemChange();
  itemChanged(*this);
}

void ItemView::setItem(Item* item) {
  // Emptying the view this way also resets the count for the next id to 1; emptying it with
  // setItemId does not.
  keptCount_ = item ? item->count() : 1;
  hold(item && item->id() > 0 ? item : nullptr);
}

void ItemView::setItemId(int id) {
  if (id == itemId()) return;
  const bool exists = id > 0 && id <= 0xFFFF;
  // For an id out of range the cast wraps, but these data are then not used and the view is
  // emptied. A kept count of 70000 puts 65535 into the item, while count_ holds all of it.
  const ItemData data{static_cast<std::uint16_t>(id),
                      static_cast<std::uint16_t>(std::min<std::int64_t>(keptCount_, 0xFFFF))};
  hold(exists ? make<Item>(data) : nullptr, keptCount_ > 1 ? std::optional(keptCount_) : std::nullopt);
}

// An empty view counts 0, even while keptCount_ waits with more.
std::int64_t ItemView::itemCount() const { return item_ ? count_.value_or(item_->count()) : 0; }

void ItemView::setItemCount(std::int64_t count) {
  // Kept before the early return, so that an empty view remembers it too. It is at least 1, though
  // an item on show may be set to 0.
  keptCount_ = std::max<std::int64_t>(count, 1);
  if (!item_ || count == itemCount()) return;
  // The item may be one of the game, which is not changed by what a view says.
  const auto own = static_cast<std::uint16_t>(std::clamp<std::int64_t>(count, 0, 0xFFFF));
  ItemData data = item_->data();
  data.count = own;
  Ref<Item> counted = make<Item>(data);
  hold(std::move(counted), std::max<std::int64_t>(count, 0));
}

void ItemView::setItemSubType(int subType) {
  if (!item_ || subType == itemSubType()) return;
  ItemData data = item_->data();
  // The sub-type is stored in the item's count field. No separate count is passed on, so a larger
  // one held in count_ is dropped here, unlike in setItemTier.
  data.count = static_cast<std::uint16_t>(std::clamp(subType, 0, 0xFFFF));
  hold(make<Item>(data));
}

void ItemView::setItemTier(int tier) {
  if (!item_ || tier == itemTier()) return;
  ItemData data = item_->data();
  data.tier = static_cast<std::uint8_t>(std::clamp(tier, 0, 0xFF));
  hold(make<Item>(data), count_);
}

void ItemView::showItem(int id, std::int64_t count, int tier) {
  count = std::max<std::int64_t>(count, 0);
  // Made only for its default data and to learn whether it stacks; the item that is held is built
  // from the altered data.
  const Ref<Item> plain = id > 0 && id <= 0xFFFF ? Item::create(static_cast<std::uint16_t>(id)) : nullptr;
  if (!plain) return clearItem();
  ItemData data = plain->data();
  // For items that do not stack, the count would be read as a kind of liquid.
  if (plain->has(ThingAttribute::Stackable))
    data.count = static_cast<std::uint16_t>(std::clamp<std::int64_t>(count, 1, 0xFFFF));
  data.tier = static_cast<std::uint8_t>(std::clamp(tier, 0, 0xFF));
  keptCount_ = std::max<std::int64_t>(count, 1);
  // The count is passed even when the item cannot carry it. With 0, a stackable item has 1 in its
  // data, yet itemCount gives 0 and no number is drawn.
  hold(make<Item>(data), count);
}

// Needs an item, which paintContent makes sure of. The first that applies wins: the id of an
// unknown item, duration, charges, count. With durations shown, 90 seconds left on a stack of 5
// read "1m".
std::string ItemView::numberText() const {
  const ItemData& data = item_->data();
  if (isUnknown(*item_)) return isSelectable_ ? std::to_string(data.id) : "";
  if (isDurationShown_ && *data.duration > 0) return shortDuration(*data.duration);
  if (areChargesShown_ && *data.charges > 0) return std::to_string(*data.charges);
  return isCountShown_ && itemCount() > 1 ? std::to_string(itemCount()) : "";
}

void ItemView::paintContent(Painter& painter) {
  if (!item_) return;
  // The time until the picture next changes; it stays at kForever for a still one.
  std::int64_t left = CurrentPhase::kForever;
  FigureCache& figures = FigureCache::ofInterface();
  figures.refresh();
  FigureLook look = lookOf(*item_, Position(), clockMillis(), left);
  const ThingFrames& frames = item_->thingType().frames();
  Quads picture;
  addFigure(picture, figures.of(look), 0, 0);
  const Rect room = paddingRect();
  // A square of the longer side keeps the proportions. It ends one sprite size right of and below
  // 0, 0 and reaches left and up from there, as far as a larger figure needs.
  const int across = std::max(frames.width, frames.height) * kSpriteSize;
  ScaledPicture scaled{picture, {kSpriteSize - across, kSpriteSize - across, across, across}};
  scaled.isMirrored = isMirrored_;
  scaled.isSmooth = isSmooth_;
  scaled.paint(painter, room, shader_);

  if (const std::string number = numberText(); !number.empty()) {
    // An unknown item's number is its id, which would mean nothing if shortened.
    const TextLayout text =
        isUnknown(*item_) ? TextLayout(number, looks().font) : fitted(number, looks().font, room.width);
    const Point at{room.right() - text.size().width - 1, room.bottom() - text.size().height};
    // An outline alone does not set it off from coins or arrows.
    painter.fill({at.x - 1, at.y + 2, text.size().width + 2, text.size().height - 3}, Color{0, 0, 0, 150});
    outlinedText(painter, text, at, looks().color);
  }
  if (Shaders::the().isMoving(shader_)) left = std::min<std::int64_t>(left, Shaders::kPeriod);
  // At most one repaint is pending. Without this check, every paint in between would schedule
  // another one.
  if (left < CurrentPhase::kForever && (!nextPhase_ || nextPhase_->isExecuted()))
    nextPhase_ = scheduleEvent(
        this, [this] { repaint(); }, left);
}

}  // namespace qn
