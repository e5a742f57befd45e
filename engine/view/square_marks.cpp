/*
 * Attaches texts, countdowns and colours to tiles and items as hidden fields, so that they go when
 * their object goes. Two lists of weak references remember what was marked, so clear() need not
 * search the map. Texts and countdowns are set by way of change(), which makes the marks when they
 * are first needed, and colours by markItem().
 */
#include "engine/view/square_marks.h"

#include "engine/base/clock.h"
#include "engine/game/world.h"
#include "engine/view/map_effects.h"

namespace qn {
namespace {

Name marksField() {
  static const Name name(" mapMarks");  // begins with a blank: no script can set it
  return name;
}
Name colorField() {
  static const Name name(" mapColor");  // begins with a blank: no script can set it
  return name;
}

// Never freed, so it can still be used while other statics are destroyed at exit.
std::vector<Weak<Tile>>& all() {
  static auto* all = new std::vector<Weak<Tile>>;
  return *all;
}

std::vector<Weak<Item>>& coloredItems() {
  static auto* items = new std::vector<Weak<Item>>;
  return *items;
}

// A tile enters the list only when its marks are made, so it is listed once however often they
// change.
SquareMarks& change(Tile& tile) {
  if (!SquareMarks::find(tile)) {
    tile.setField(marksField(), Value(Ref<Object>(make<SquareMarks>())));
    all().emplace_back(&tile);
  }
  MapEffects::the().shown();
  return const_cast<SquareMarks&>(*SquareMarks::find(tile));
}

}  // namespace

const SquareMarks* SquareMarks::find(const Tile& tile) {
  // The cast is unchecked: change() alone fills this field, always with SquareMarks.
  return static_cast<const SquareMarks*>(tile.field(marksField()).object());
}

void SquareMarks::setText(Tile& tile, std::string text) { change(tile).text = std::move(text); }
// Stores the moment of the end, so nothing has to count down: 5000 set at clock 100000 gives
// 105000, and at 102000 countdown() returns 3000.
void SquareMarks::setCountdown(Tile& tile, int ms) { change(tile).end = ms > 0 ? clockMillis() + ms : 0; }

int SquareMarks::countdown(const Tile& tile) {
  const SquareMarks* marks = find(tile);
  return marks ? static_cast<int>(std::max<std::int64_t>(marks->end - clockMillis(), 0)) : 0;
}

// A tile counts only while the world has this very object at its position; one that was replaced
// there is dropped.
std::vector<Tile*> SquareMarks::marked() {
  // Drop the squares that are no longer part of the map.
  std::erase_if(all(), [](const Weak<Tile>& tile) { return !tile || world().tile(tile->position()) != tile.get(); });
  std::vector<Tile*> marked;
  for (const Weak<Tile>& tile : all()) marked.push_back(tile.get());
  return marked;
}

void SquareMarks::markItem(Item& item, std::optional<Color> color) {
  item.setField(colorField(), color ? toValue(*color) : Value());
  // Removes dead entries and this item itself, so that it is never listed twice.
  std::erase_if(coloredItems(), [&](const Weak<Item>& known) { return !known || known.get() == &item; });
  if (color) coloredItems().emplace_back(&item);
  if (Tile* tile = item.tile()) world().tileChanged(*tile);
}

std::optional<Color> SquareMarks::markOf(const Item& item) {
  return fromValue<std::optional<Color>>(item.field(colorField()));
}

void SquareMarks::clear() {
  for (Tile* square : marked()) {
    setText(*square, {});
    setCountdown(*square, 0);
  }
  // Loops over a copy, since markItem() takes entries out of the list.
  for (const Weak<Item>& item : std::vector(coloredItems()))
    if (item) markItem(*item.get(), std::nullopt);
}

void SquareMarks::publish() {
  Class& tile = Tile::type();
  tile.setField("setText", toCallable([](Tile& tile, std::string text) { setText(tile, std::move(text)); }));
  tile.setField("getText", toCallable([](Tile& tile) { return find(tile) ? find(tile)->text : std::string(); }));
  tile.setField("setCountdown", toCallable([](Tile& tile, int ms) { setCountdown(tile, ms); }));
  tile.setField("getCountdown", toCallable([](Tile& tile) { return countdown(tile); }));
  Item::type().setField("mark", toCallable([](Item& item, std::optional<Color> color) { markItem(item, color); }));
}

}  // namespace qn
