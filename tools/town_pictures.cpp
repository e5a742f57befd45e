// Pictures of the town as players see it, by day and night, and of all things and creatures, to look at after a change:
// `town-pictures FOLDER [NAME]`.

#include <fmt/format.h>

#include <filesystem>

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/graphics/window.h"
#include "engine/system/files.h"
#include "engine/toolkit/interface.h"
#include "engine/view/countdown.h"
#include "engine/view/creature_view.h"
#include "engine/view/item_view.h"
#include "engine/view/line_graph.h"
#include "engine/view/map_view.h"
#include "engine/view/minimap_view.h"
#include "engine/view/particle_view.h"
#include "practice/map_file.h"

using namespace qn;

namespace {

// One picture to take. The name serves as the file's name and as the argument that picks it; x and
// y count from the town's corner, to which take() adds town.x and town.y, while z is the world's
// floor as it stands.
struct Shot {
  const char* name;
  Size window;
  int x, y, z;  // of the town
  int hour, minute;
  int crowd = 0;
  double scale = 1;
};

// The numbers after the window are x, y, z, hour and minute, then the crowd and the scale where
// they differ from 0 and 1: "large" has 10 players at scale 2.
constexpr Shot kShots[] = {
    {"day", {1280, 720}, 100, 88, 7, 12, 0},
    {"dusk", {1280, 720}, 100, 88, 7, 19, 10},
    {"night", {1280, 720}, 100, 88, 7, 23, 0},
    {"inn", {1280, 720}, 119, 110, 7, 21, 0},
    {"crowd", {1600, 900}, 100, 92, 7, 10, 0, 60},
    {"small", {640, 360}, 100, 92, 7, 12, 0, 6},
    {"large", {2560, 1440}, 108, 100, 7, 22, 0, 10, 2},
    {"upstairs", {1280, 720}, 119, 110, 6, 13, 0},
    {"cave", {1280, 720}, 34, 41, 8, 12, 0},
    {"cellar", {1280, 720}, 104, 112, 8, 12, 0},
    {"lake", {1920, 1080}, 92, 150, 7, 18, 30},
};

// Fills the client's world by the same kind of event as map data from a server: 61 by 49 squares
// around the place on each of 16 floors. Squares without a stack are left out, so world().tile()
// can later tell where somebody may be put.
void show(const TownMap& town, const Position& around) {
  event::MapTiles tiles;
  for (int z = 0; z <= 15; ++z)
    for (int y = around.y - 24; y <= around.y + 24; ++y)
      for (int x = around.x - 30; x <= around.x + 30; ++x) {
        const Position at{std::uint16_t(x), std::uint16_t(y), std::uint8_t(z)};
        const MapStack* stack = town.stackAt(at);
        if (!stack) continue;
        event::TileContent square{at};
        for (const MapItem& item : *stack) {
          ThingData thing;
          thing.item = ItemData{item.id, item.count};
          square.things.push_back(thing);
        }
        tiles.tiles.push_back(std::move(square));
      }
  world().on(tiles);
}

// Puts a creature into the world by an event. The callers test the square for a tile first, except
// for the player, who stands in the middle of what show() has just sent. The id also picks the
// direction: 101 gives 1.
void enter(std::uint32_t id, const std::string& name, CreatureType type, const Outfit& outfit, const Position& at,
           int health = 100) {
  ThingData thing{.category = 1};
  thing.creature = CreatureData{.id = id, .name = name, .type = type, .healthPercent = std::uint8_t(health)};
  thing.creature->outfit = outfit;
  thing.creature->direction = Direction(id % 4);
  thing.creature->speed = 200;
  world().on(event::AddThing{at, 255, thing});
}

// The same number gives the same look each time, so pictures can be compared between runs. Types
// run from 128 to 148; number 3 gives type 131, head 111, body 26, legs 80, feet 87 and addons 3.
// Numbers must not be negative, or the remainders would be too.
Outfit outfitOf(int number) {
  Outfit outfit;
  outfit.type = std::uint16_t(128 + number % 21);
  outfit.head = number * 37 % 133, outfit.body = number * 53 % 133, outfit.legs = number * 71 % 133,
  outfit.feet = number * 29 % 133;
  outfit.addons = number % 4;
  return outfit;
}

/// Writes the window to a file, once all that it shows has been drawn.
void capture(const std::string& file) {
  // The loop has to turn for these 60 milliseconds, as a plain sleep would let no events or
  // drawing happen before the capture.
  const std::int64_t start = freshMillis();
  while (freshMillis() < start + 60) EventLoop::the().turn(5);
  Window::the().capture(file);
}

// Takes one picture from a world of its own. The order counts: the world begins, then come its
// squares, then the creatures that need them, and at last a newly opened window with a view that
// follows the player.
void take(const TownMap& town, const Shot& shot, const std::string& folder) {
  const Position at{std::uint16_t(town.x + shot.x), std::uint16_t(town.y + shot.y), std::uint8_t(shot.z)};
  // Has the id 1, which enter() uses again below with the same name and health, so that both are
  // one creature.
  auto player = make<LocalPlayer>(1u);
  player->setName("Annika");
  player->setHealthPercent(87);
  world().begin(player);
  show(town, at);
  enter(1, "Annika", CreatureType::Player, outfitOf(3), at, 87);
  // Counts on from 100, well away from the player's id.
  std::uint32_t id = 100;
  for (const MapCitizen& citizen : town.citizens)
    if (world().tile(citizen.at)) enter(id++, citizen.name, CreatureType::Npc, citizen.outfit, citizen.at);
  for (const MapSpawn& spawn : town.spawns)
    for (int i = 0; i < spawn.count; ++i) {
      // Spreads a spawn's creatures by a fixed rule instead of chance: x goes from -2 to 2 and y
      // from -1 to 2 around the middle. The first stands at -1,-1, the second at 1,0, and the
      // places repeat after 20.
      const Position stands{std::uint16_t(spawn.at.x + (i * 7 + 1) % 5 - 2), std::uint16_t(spawn.at.y + i * 5 % 4 - 1),
                            spawn.at.z};
      // The comparison below keeps just the race with exactly this name, whatever else the search
      // returns.
      for (const Race& race : ThingTypes::the().racesByName(spawn.race))
        if (race.name == spawn.race && world().tile(stands))
          enter(id++, race.name, CreatureType::Monster, *race.outfit, stands);
    }
  for (int i = 0; i < shot.crowd; ++i) {
    // Covers 15 by 11 squares around the player, from -7,-5 on. No place comes twice within the
    // first 165, so a crowd of 60 does not pile up.
    const Position stands{std::uint16_t(at.x + i * 7 % 15 - 7), std::uint16_t(at.y + i * 5 % 11 - 5), at.z};
    const Tile* tile = world().tile(stands);
    // Blocked squares are passed over without a substitute, so fewer may stand there than the
    // crowd says.
    if (!tile || !tile->isWalkable()) continue;
    // Health goes from 5 to 100, to show the bars at different lengths.
    enter(id++, fmt::format("Player {}", i), CreatureType::Player, outfitOf(i), stands, 5 + i * 13 % 96);
    // The id was counted on in the call above, so the newcomer has the one before.
    if (Creature* creature = world().creature(id - 1))
      creature->setSkull(Skull(i % 7)), creature->setShield(Shield(i % 12));
  }
  world().on(event::ChangeWorldTime{std::uint8_t(shot.hour), std::uint8_t(shot.minute)});

  // Off screen a window keeps the size with which it was opened.
  Window& window = Window::the();
  window.close();
  window.open(shot.window, true);
  window.setScale(shot.scale);
  root().setSize(window.size());
  Ref<MapView> view = make<MapView>();
  root().addChild(view);
  view->fill();
  view->setKeepAspectRatio(false);
  view->setVisibleRangeLimited(true);
  view->follow(player.get());
  // The name is a bare pointer, so it is compared as a string_view, by its letters and not by its
  // address.
  if (shot.name == std::string_view("small"))
    MapEffects::the().showSpeech("Annika", MessageMode::Say, "Good morning, everybody!", at);
  capture(folder + "/" + shot.name + ".png");
  // The next picture puts its own view under the same root, where this one would otherwise remain.
  view->destroy();
}

/// Every item, then every creature.
void takeThings(const std::string& folder) {
  // Room for 1026 cells in a window of 1900 by 1350; cells beyond that would lie below its edge.
  constexpr int kColumns = 38, kRows = 27, kCell = 50;
  Window::the().close();
  Window::the().open({kColumns * kCell, kRows * kCell}, true);
  Ref<Widget> panel = make<Widget>();
  root().addChild(panel);
  panel->setRect({0, 0, kColumns * kCell, kRows * kCell});
  panel->change(&ComputedStyle::background, Color{84, 104, 70});
  int count = 0;
  // Lays views out in rows and returns each with its own type, so that the caller can go on with
  // setItemId() or setOutfit(). The 41st has count 40, which is column 2 of row 1, at 101,51.
  const auto add = [&](auto view) {
    panel->addChild(view);
    view->setRect({count % kColumns * kCell + 1, count / kColumns * kCell + 1, kCell - 2, kCell - 2});
    ++count;
    return view;
  };
  for (int id = 0; id < 65536; ++id)
    if (ThingTypes::the().thingType(id)) add(make<ItemView>())->setItemId(id);
  for (int id = 0; id < 65536; ++id) {
    if (!ThingTypes::the().thingType(id, ThingCategory::Creature)) continue;
    Outfit outfit = outfitOf(id);
    // Keeps the colours made from the id but shows this very creature, not one of the 21 types
    // that outfitOf() picks.
    outfit.type = std::uint16_t(id);
    add(make<CreatureView>())->setOutfit(outfit);
  }
  capture(folder + "/things.png");
  panel->destroy();
}

/// The small views, side by side.
void takeWidgets(const TownMap& town, const std::string& folder) {
  MinimapStore::explored();
  world().begin(nullptr);
  // Two strips that overlap: x from 40 to 100 and from 80 to 140 of the town, so the maps below
  // have a wider piece to show.
  for (int x : {70, 110}) show(town, {std::uint16_t(town.x + x), std::uint16_t(town.y + 92), 7});
  Window::the().close();
  Window::the().open({640, 480}, true);
  Ref<Widget> panel = make<Widget>();
  root().addChild(panel);
  panel->setRect({0, 0, 640, 480});
  panel->change(&ComputedStyle::background, Color{45, 40, 34});
  const auto add = [&](auto widget, const Rect& place) {
    panel->addChild(widget);
    widget->setRect(place);
    widget->change(&ComputedStyle::background, Color{24, 21, 18});
    return widget;
  };
  const int items[] = {2400, 2407, 3031, 3276, 3277, 3310, 2921, 2465, 2368, 2450};
  // One column for each of the ten items: small with a count, large under an overlay, then an
  // outfit and a monster inside a ring. The loop's end must match the length of the list.
  for (int i = 0; i < 10; ++i) {
    auto item = add(make<ItemView>(), {10 + i * 38, 10, 34, 34});
    item->setItemId(items[i]);
    item->setItemCount(i * 37);
    auto large = add(make<ItemView>(), {10 + i * 62, 50, 56, 56});
    large->setItemId(items[i]);
    auto creature = add(make<CreatureView>(), {10 + i * 62, 112, 56, 56});
    creature->setOutfit(outfitOf(i));
    creature->setDirection(Direction(i % 4));
    creature->walkInPlace(i % 2 * 1000);
    Outfit monster;
    monster.type = std::uint16_t(20 + i * 3);
    auto small = add(make<CreatureView>(), {10 + i * 62, 174, 56, 56});
    small->setCreatureSize(48);
    small->setOutfit(monster);
    // Laid over the item as its child, with the same rect; the percentages go from 0 to 99 in
    // steps of 11.
    auto over = make<ProgressOverlay>();
    large->addChild(over);
    over->setRect(large->rect());
    over->setPercent(i * 11);
    auto ring = make<ProgressRing>();
    small->addChild(ring);
    ring->setRect(small->rect());
    ring->change(&ComputedStyle::background, Color{220, 180, 90});
    ring->setPercent(i * 11);
  }
  for (int i = 0; i < 3; ++i) {
    auto map = add(make<MinimapView>(), {10 + i * 130, 240, 120, 120});
    map->setCameraPosition({town.x + 100.0, town.y + 92.0, 7});
    map->setZoom(i);
  }
  auto graph = add(make<LineGraph>(), {400, 240, 230, 120});
  graph->setTitle("Damage");
  for (Color color : {Color{220, 80, 60}, Color{90, 160, 220}}) {
    const int line = graph->addLine();
    graph->setLineColor(line, color);
    // A jagged part from 0 to 89 on a wave that depends on the line's number: number 0 has no
    // wave, number 1 swings by 300 around 400.
    for (int i = 0; i < 300; ++i) graph->addValue(line, 400 * line + 300 * std::sin(i / 17.0 * line) + i * 37 % 90);
  }
  ParticleEffects::the().import("/particles/background.qnps");
  auto particles = add(make<ParticleView>(), {10, 370, 620, 100});
  particles->setEffect("background-effect");
  // Has to be planned before run(), which returns only when the loop is stopped. The 2.5 seconds
  // give the particles time to spread, for which the short wait in capture() would not do.
  scheduleEvent(
      nullptr, [] { EventLoop::the().stop(); }, 2500);
  EventLoop::the().run();
  Window::the().capture(folder + "/widgets.png");
  panel->destroy();
}

}  // namespace

// Loads what the game needs in order and then takes the pictures. Without appearances, town or
// window it ends with 1; with a name as second argument it takes only that shot and leaves out
// widgets and things.
int main(int count, char** arguments) {
  const std::string folder = count > 1 ? arguments[1] : "town-pictures";
  std::filesystem::create_directories(folder);
  Files::the().setWorkFolder(SOURCE_FOLDER);
  // A folder that cannot be listed counts as empty, and the program goes on.
  for (const std::string& name : Files::the().list("/data/fonts/qnfont").value_or(std::vector<std::string>()))
    Font::import("/data/fonts/qnfont/" + name);
  session().setClientVersion(1525);
  if (!ThingTypes::the().loadAppearances("/data/things/1525", session().dialect())) return 1;
  ThingTypes::the().loadStaticData("/data/things/1525", session().dialect());
  const auto town = Files::the().read("/practice/town.map");
  // The interface needs a window to show in; each picture later closes it and opens it again at
  // its own size.
  if (!town || !Window::the().open({1280, 720}, true)) return 1;
  Interface::the().showIn(Window::the());
  const TownMap map = readTown(*town);
  for (const Shot& shot : kShots)
    if (count < 3 || shot.name == std::string(arguments[2])) take(map, shot, folder);
  if (count < 3) takeWidgets(map, folder), takeThings(folder);
  // The widgets go before the window in which they are shown.
  root().destroyChildren();
  Window::the().close();
}
