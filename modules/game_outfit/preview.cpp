/*
 * Draws the look on a tiled floor, with the familiar beside the character. The checkboxes write
 * their settings and then call update, which derives the whole picture from the look, the settings
 * and whether the character rides; ride ends there too. While both the floor and movement are on,
 * a repeating event calls scrollFloor, which slides the floor under figures that walk in place.
 * That scrolling follows the creature's direction, which rotate changes for both figures.
 */
#include "modules/game_outfit/preview.h"

#include "engine/game/session.h"
#include "engine/protocol/messages/outfits.h"
#include "engine/view/paperdoll.h"

namespace qn::game_outfit {
namespace {

constexpr std::size_t kFloorTiles = 7;  // each way
// At 8 a tick, a tile of 64 goes by in 8 ticks.
constexpr int kTile = 64, kFloorStep = 8, kFloorTick = 50;
constexpr int kStepTime = 1000;
constexpr int kRoomForFamiliar = 50;

// Ties a checkbox to its setting. A box that needs the outfit is disabled while the outfit is
// hidden; showOutfit itself must not be one, or it could not be ticked again.
struct ShowOption {
  const char* id;
  bool OutfitSettings::*setting;
  bool needsOutfit;
};
constexpr ShowOption kOptions[] = {
    {"showFloor", &OutfitSettings::showFloor, false},    {"showOutfit", &OutfitSettings::showOutfit, false},
    {"showMount", &OutfitSettings::showMount, true},     {"showFamiliar", &OutfitSettings::showFamiliar, true},
    {"showWings", &OutfitSettings::showWings, true},     {"showAura", &OutfitSettings::showAura, true},
    {"showEffects", &OutfitSettings::showEffects, true}, {"showShader", &OutfitSettings::showShader, true},
    {"showBars", &OutfitSettings::showBars, true},       {"showTitle", &OutfitSettings::showTitle, true},
};

}  // namespace

Preview::Preview(Widget& area, const Outfit& look, OutfitSettings& settings)
    : area_(area),
      floor_(area.find("floor")),
      creature_(area.find<CreatureView>("creature")),
      familiar_(area.find<CreatureView>("UIfamiliar")),
      look_(look),
      settings_(settings) {
  for (std::size_t i = 0; i < kFloorTiles * kFloorTiles; ++i) Widget::createNeeded("FloorTile", &floor_);
  if (const LocalPlayer* player = session().localPlayer()) area.find("bars").find("name").setText(player->name());
  wire(area.find("movement"), &OutfitSettings::movement);
  for (const ShowOption& shown : kOptions) wire(option(shown.id).find("check"), shown.setting);
  connect(this, Session::heard<event::CreaturePaperdolls>(), [this] { dress(); });
}

// The box gets its stored value before the handler is connected, so setting it up does not run
// update.
void Preview::wire(Widget& box, bool OutfitSettings::*setting) {
  box.setChecked(settings_.*setting);
  connect(this, box.checkChanged, [this, setting](Widget&, bool checked) {
    settings_.*setting = checked;
    update();
  });
}

void Preview::update() {
  for (const ShowOption& shown : kOptions)
    if (shown.needsOutfit) option(shown.id).find("check").setEnabled(settings_.showOutfit);

  // Hidden parts are blanked in a copy. The look keeps them, so they return when their box is
  // ticked again.
  Outfit drawn = look_;
  // A mount needs both its box and a call of ride with true.
  if (!settings_.showMount || !isRiding_) drawn.mount.value = 0;
  if (!settings_.showWings) drawn.wings.value = 0;
  if (!settings_.showAura) drawn.auras.value = 0;
  if (!settings_.showEffects) drawn.effects.value = 0;
  if (!settings_.showShader) drawn.shader.value = kPlainShader;
  creature_.setOutfit(drawn);
  creature_.setVisible(settings_.showOutfit);
  dress();

  // A familiar of 0 means there is none, so the character then stays in the middle.
  const bool hasFamiliar = settings_.showFamiliar && *look_.familiar != 0;
  familiar_.setOutfit({.type = *look_.familiar});
  familiar_.setVisible(hasFamiliar);
  creature_.setMargin(&Borders::left, hasFamiliar ? -kRoomForFamiliar : 0);
  area_.find("bars").setVisible(settings_.showBars);
  // Read after the creature's margin is set, so the bars shift by the same 50 to the left.
  area_.find("bars").setMargin(&Borders::left, creature_.margin().left);
  for (CreatureView* view : {&creature_, &familiar_}) view->walkInPlace(settings_.movement ? kStepTime : 0);

  floor_.setVisible(settings_.showFloor);
  // A floor that stops goes back to its starting place instead of resting partway through a tile.
  if (!settings_.movement) floor_.setMargin({});
  if (settings_.showFloor && settings_.movement) {
    // Update runs often, so a running timer is kept; a second one would double the speed.
    if (!floorTimer_)
      floorTimer_ = cycleEvent(
          this, [this] { scrollFloor(); }, kFloorTick);
  } else if (floorTimer_) {
    std::exchange(floorTimer_, nullptr)->cancel();
  }
}

void Preview::ride(bool on) {
  isRiding_ = on;
  update();
}

/// In the gear that the character wears.
void Preview::dress() {
  const LocalPlayer* player = session().localPlayer();
  // Without a player there is no gear to copy, and without a creature in the view nothing to put
  // it on.
  if (!player || !creature_.creature()) return;
  std::vector<std::uint16_t> ids;
  for (const Ref<Paperdoll>& doll : Paperdolls::of(*player))
    if (doll->canDrawOnUi()) ids.push_back(static_cast<std::uint16_t>(doll->id()));
  Paperdolls::dress(*creature_.creature(), ids);
}

void Preview::rotate(int step) {
  // Turning wraps around: 3 plus 1 gives North, and 0 minus 1 gives West.
  const int turned = static_cast<int>(creature_.direction()) + step;
  const Direction direction = turned > 3   ? Direction::North
                              : turned < 0 ? Direction::West
                                           : static_cast<Direction>(turned);
  creature_.setDirection(direction);
  familiar_.setDirection(direction);
  // Scrolling may now run along the other axis, where an offset left over from the old direction
  // would never be undone.
  floor_.setMargin({});
}

void Preview::scrollFloor() {
  // Whether a whole tile has gone by, and the floor has jumped back by one.
  const auto advance = [this](int Borders::*side, int sign, int end = kTile) {
    // The distance gone in the walking direction, whatever the sign of the margin. Going south,
    // the top margin runs from 0 to -56; the next step makes 64, so it returns to 0 and reports a
    // whole tile.
    const int way = sign * floor_.margin().*side + kFloorStep;
    floor_.setMargin(side, sign * (way >= end ? end - kTile : way));
    return way >= end;
  };
  switch (creature_.direction()) {
    case Direction::North:
      // Here the jump comes at 96 and goes back to 32, so after the first pass the margin runs
      // from 32 to 88. Sending 42 of the 49 tiles to the end brings the last seven to the front.
      if (advance(&Borders::top, 1, kTile * 3 / 2)) moveTiles(floor_.children().size() - kFloorTiles);
      break;
    case Direction::South:
      // The first seven tiles go to the end, the reverse of walking north.
      if (advance(&Borders::top, -1)) moveTiles(kFloorTiles);
      break;
    case Direction::East:
      // Sideways the jump back by one tile is enough, and the tiles keep their order.
      advance(&Borders::left, -1);
      break;
    case Direction::West:
      advance(&Borders::left, 1);
      break;
    default:
      break;
  }
}

/// So many tiles go from the front to the end, in their order.
void Preview::moveTiles(std::size_t fromFront) {
  std::vector<Widget*> order;
  for (const Ref<Widget>& tile : floor_.children()) order.push_back(tile.get());
  // Rotating needs a point within the list, so a count that reaches its end or goes past it
  // changes nothing.
  if (fromFront >= order.size()) return;
  std::ranges::rotate(order, order.begin() + static_cast<std::ptrdiff_t>(fromFront));
  floor_.reorderChildren(order);
}

}  // namespace qn::game_outfit
