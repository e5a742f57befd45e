/*
 * Draws the sounds near the character on a square grid with the character in its centre. update()
 * needs a character on the map and a stage with a size; it stores the listener's position and the
 * tile size first, because the marker methods compute from both. Only sounds on the listener's
 * floor are drawn, and those beyond the grid are held at its edge. Items and bursts fill fixed
 * pools, while the theme and the summary also count those that found no marker. clear() returns
 * the field to its idle look.
 */
#include "modules/game_soundDebug/spatial_field.h"

#include <cmath>

#include "engine/game/world.h"
#include "engine/view/item_view.h"

namespace qn::game_soundDebug {

namespace {

// Five tiles to each side plus the middle one make 11, an odd number, so the listener has a tile
// of its own.
constexpr int kRadius = 5, kGridSize = 2 * kRadius + 1;
constexpr std::size_t kMaxItemMarkers = 8, kMaxEventBursts = 12;

struct Theme {
  const char *border, *stage, *pulse, *core, *coreBorder;
};
constexpr Theme kEventsTheme{"#67dfff", "#0b1a25", "#67dfff18", "#effcff", "#9be9ff"},
    kItemsTheme{"#f3d67c", "#17140c", "#f3d67c18", "#fff1c4", "#ffe6a5"},
    kIdleTheme{"#2b4052", "#09131d", "#f3d67c12", "#f8e6a2", "#fff6d8"};

void paint(Widget& widget, const char* background, const char* border, double opacity) {
  setBackground(widget, Color::parse(background));
  setBorder(widget, Color::parse(border));
  setOpacity(widget, opacity);
}

Size square(int side) { return {side, side}; }
// Rounds down below zero as well, where a plain cast would round up: -0.5 becomes -1.
int floorOf(double number) { return static_cast<int>(std::floor(number)); }
std::string placeText(const Position& place) { return fmt::format("({}, {}, {})", place.x, place.y, place.z); }

// Works on its own copy and keeps the order, so the pools show the earliest entries of the list.
template <class T>
std::vector<T> onFloor(std::vector<T> all, int z) {
  std::erase_if(all, [&](const T& entry) { return !entry.position.isOnMap() || entry.position.z != z; });
  return all;
}

// Takes the tile's top use thing unless it is a creature or the ground, then the last listed item
// that is not the ground. Ruling out creatures is what permits the cast to Item. A tile with only
// ground gives null.
const Item* previewItemOf(const Tile& tile) {
  if (const Thing* used = tile.topUseThing(); used && !used->isCreature() && used != tile.ground())
    return static_cast<const Item*>(used);
  const auto items = tile.items();
  const auto top = std::find_if(items.rbegin(), items.rend(), [&](const Item* item) { return item != tile.ground(); });
  return top == items.rend() ? nullptr : *top;
}

}  // namespace

SpatialField::SpatialField(Widget& window)
    : stage_(&window.find("soundFieldStage")),
      grid_(&window.find("soundFieldGrid")),
      pulse_(&window.find("listenerPulse")),
      core_(&window.find("listenerCore")),
      summary_(&window.find("spatialSummaryLabel")),
      player_(&window.find<CreatureView>("fieldPlayer")) {
  tiles_.fill("SoundDebugFieldTile", window.find("soundFieldFloorLayer"), kGridSize * kGridSize);
  items_.fill("SoundDebugFieldItemMarker", window.find("soundFieldMarkerLayer"), kMaxItemMarkers);
  bursts_.fill("SoundDebugFieldEventBurst", window.find("soundFieldMarkerLayer"), kMaxEventBursts);  // over the items
}

void SpatialField::clear(const char* summary) {
  for (const Pool* pool : {&tiles_, &items_, &bursts_}) pool->showFirst(0);
  // The floor was just hidden. A size of 0 matches no real tile, so the next update() that draws
  // lays and shows it again.
  tile_ = 0;
  paint(*stage_, kIdleTheme.stage, kIdleTheme.border, 1);
  paint(*pulse_, "#f3d67c14", "#f3d67c", 0.35);
  pulse_->setSize(square(18));
  paint(*core_, kIdleTheme.core, kIdleTheme.coreBorder, 1);
  player_->hide();
  summary_->setText(summary);
}

void SpatialField::update(const SoundSnapshot& snapshot, bool isOverlayShown) {
  const LocalPlayer* character = session().isOnline() ? world().character() : nullptr;
  if (!character || !character->position().isOnMap()) return clear("Preview is waiting for a tracked listener.");
  const Size room = stage_->size();
  if (room.isEmpty()) return;
  listener_ = character->position();
  // A stage of 300 by 260 gives (260 - 24) / 11 = 21. The bounds keep tiles from 18 to 32, also in
  // a very small or large stage.
  const int tile = std::clamp((std::min(room.width, room.height) - 24) / kGridSize, 18, 32);
  // exchange() stores the new size and returns the old one, so the 121 tiles are only laid anew
  // when it changes.
  if (std::exchange(tile_, tile) != tile) layFloor();

  player_->setOutfit(character->outfit());
  player_->setDirection(character->direction());
  player_->setCreatureSize(std::clamp(2 * tile_, 40, 72));
  player_->setTooltip("local player\n" + placeText(listener_));
  player_->show();

  const auto items = onFloor(snapshot.items, listener_.z);
  const auto events = onFloor(snapshot.events, listener_.z);
  items_.show(items, [this](Widget& card, const SoundSnapshot::Anchor& item) { showItem(card, item); });
  bursts_.show(events, [this](Widget& burst, const SoundSnapshot::Burst& event) { showEvent(burst, event); });
  applyTheme(snapshot.masterActivity, events.size(), items.size());
  summary_->setText(fmt::format("preview +/- {} sqm | z:{} | floor items {}/{} | opcode bursts {}/{} | overlay {}",
                                kRadius, listener_.z, items.size(), snapshot.items.size(), events.size(),
                                snapshot.events.size(), isOverlayShown ? "online" : "hidden"));
}

/// A checkerboard, crossed by the character's row and column.
void SpatialField::layFloor() {
  grid_->setSize(square(kGridSize * tile_));
  for (int row = 0; row < kGridSize; ++row) {
    for (int column = 0; column < kGridSize; ++column) {
      Widget& tile = tiles_[row * kGridSize + column];
      tile.setSize(square(tile_));
      tile.setMargin({.top = row * tile_, .left = column * tile_});
      setOpacity(tile, row == kRadius || column == kRadius ? 1 : (row + column) % 2 == 0 ? 0.88 : 0.76);
      tile.show();
    }
  }
}

// Centres the widget on the tile of the place, relative to the listener, and returns a tooltip
// ending if the place had to be pulled to the edge. With a tile of 20, an offset of 9 is held at
// 5, so a widget 16 wide starts at (5 + 5) * 20 + 2 = 202. The bias moves it down, or up when
// negative.
const char* SpatialField::centerOn(Widget& widget, Size size, const Position& place, int bias) const {
  const int dx = place.x - listener_.x, dy = place.y - listener_.y;
  const auto start = [&](int offset, int length) {
    return floorOf((kRadius + std::clamp(offset, -kRadius, kRadius)) * tile_ + (tile_ - length) / 2.0);
  };
  widget.setSize(size);
  widget.setMargin({.top = start(dy, size.height) + bias, .left = start(dx, size.width)});
  return std::max(std::abs(dx), std::abs(dy)) > kRadius ? "\npreview clamped to edge" : "";
}

void SpatialField::showItem(Widget& card, const SoundSnapshot::Anchor& item) const {
  const int size = std::max(tile_ + 6, 28);
  const std::string_view clamped = centerOn(card, {size + 8, size + 18}, item.position, -tile_ / 5);
  card.setTooltip(fmt::format("{}\nitem {} | x{} | d{:.1f} | {}{}", soundLabel(item.fileName, item.effectId),
                              item.itemId, item.itemCount, item.distance, placeText(item.position), clamped));
  paint(card, clamped.empty() ? "#111821ee" : "#171108ee", clamped.empty() ? "#d4ba6c" : "#f5d992", 0.96);
  auto& view = card.find<ItemView>("item");
  view.setSize(square(size));
  view.showItem(item.itemId, item.itemCount);
  view.setVisible(item.itemId > 0);
  card.find("count").setText(item.itemCount > 0 ? fmt::format("x{}", item.itemCount)
                                                : fmt::format("fx {}", item.effectId));
  card.find("meta").setText(fmt::format("d{:.1f}", item.distance));
}

void SpatialField::showEvent(Widget& burst, const SoundSnapshot::Burst& event) const {
  const EventSkin& skin = skinOf(event);
  const double fade = fadeOf(event);
  // Louder and older bursts are larger: a tile of 20 with gain 1 at half fade gives 18 + 13 = 31.
  // Gain 1 at the end of the fade just meets the cap of tile_ + 14, so it only cuts gains above 1.
  const int size = std::max(16, std::min(tile_ + 14, tile_ - 2 + floorOf(event.gain * 10 + (1 - fade) * 6)));
  const Tile* tile = world().tile(event.position);
  // The tile may be absent from the world; the burst then counts as empty. A creature takes
  // precedence over an item on the same tile.
  const Creature* creature = tile ? tile->topCreature() : nullptr;
  const Item* item = tile && !creature ? previewItemOf(*tile) : nullptr;
  const std::string thing = creature ? creature->name() : item ? fmt::format("item {}", item->id()) : "empty";
  const char* clamped = centerOn(burst, square(size), event.position);
  burst.setTooltip(fmt::format("{}\nfx {} | d{:.1f} | g:{}% | {}\n{}{}",
                               soundLabel(event.fileName, event.soundEffectId), event.soundEffectId, event.distance,
                               roundPercent(event.gain), placeText(event.position), thing, clamped));
  setBorder(burst, skin.border);
  setBackground(burst, skin.fill);
  setOpacity(burst, 0.28 + 0.72 * fade);
  Widget &tag = burst.find("tag"), &core = burst.find("core");
  tag.setText(skin.tag);
  tag.change(&ComputedStyle::color, skin.text);
  setBackground(tag, skin.border);

  auto& creatureView = burst.find<CreatureView>("creature");
  creatureView.setVisible(creature);
  if (creature) creatureView.setOutfit(creature->outfit());
  creatureView.setCreatureSize(std::max(tile_ + 4, 28));
  auto& itemView = burst.find<ItemView>("item");
  itemView.setVisible(item);
  itemView.showItem(item ? item->id() : 0, item ? item->count() : 0);
  itemView.setSize(square(std::max(tile_ - 4, 18)));
  core.setVisible(!creature && !item);
  setBackground(core, skin.core);
}

void SpatialField::applyTheme(double masterActivity, std::size_t events, std::size_t items) {
  const Theme& theme = events > 0 ? kEventsTheme : items > 0 ? kItemsTheme : kIdleTheme;
  // Activity 0.5 with two bursts and one item gives 0.275 + 0.22 + 0.08 = 0.575. With a tile of 20
  // the pulse is then 28 + 8 = 36 wide.
  const double intensity = std::clamp(
      masterActivity * 0.55 + static_cast<double>(events) * 0.11 + static_cast<double>(items) * 0.08, 0.0, 1.0);
  paint(*stage_, theme.stage, theme.border, 1);
  paint(*pulse_, theme.pulse, theme.border, 0.22 + 0.48 * intensity);
  pulse_->setSize(square(std::max(20, tile_ + 8) + floorOf(intensity * std::max(8.0, tile_ * 0.7) + 0.5)));
  paint(*core_, theme.core, theme.coreBorder, 0.75 + 0.25 * intensity);
  core_->setSize(square(std::max(8, floorOf(tile_ * 0.45))));
}

}  // namespace qn::game_soundDebug
