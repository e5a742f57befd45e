// Pictures of the town as players see it, by day and night, to look at after a change: `town-pictures FOLDER`.

#include <fmt/format.h>

#include <filesystem>

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/system/files.h"
#include "engine/toolkit/interface.h"
#include "engine/view/map_view.h"
#include "world/map_file.h"

using namespace qn;

namespace {

struct Shot {
  const char* name;
  Size window;
  int x, y, z;  // of the town
  int hour, minute;
  int crowd = 0;
  double scale = 1;
};

constexpr Shot kShots[] = {
    {"day", {1280, 720}, 100, 88, 7, 12, 0},
    {"dusk", {1280, 720}, 100, 88, 7, 19, 10},
    {"night", {1280, 720}, 100, 88, 7, 23, 0},
    {"inn", {1280, 720}, 119, 110, 7, 21, 0},
    {"crowd", {1600, 900}, 100, 92, 7, 10, 0, 60},
    {"small", {640, 360}, 100, 92, 7, 12, 0, 6},
    {"large", {2560, 1440}, 108, 100, 7, 22, 0, 10, 2},
    {"upstairs", {1280, 720}, 119, 110, 6, 13, 0},
};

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

void enter(std::uint32_t id, const std::string& name, CreatureType type, const Outfit& outfit, const Position& at,
           int health = 100) {
  ThingData thing{.category = 1};
  thing.creature = CreatureData{.id = id, .name = name, .type = type, .healthPercent = std::uint8_t(health)};
  thing.creature->outfit = outfit;
  thing.creature->direction = Direction(id % 4);
  thing.creature->speed = 200;
  world().on(event::AddThing{at, 255, thing});
}

Outfit outfitOf(int number) {
  Outfit outfit;
  outfit.type = std::uint16_t(128 + number % 21);
  outfit.head = number * 37 % 133, outfit.body = number * 53 % 133, outfit.legs = number * 71 % 133,
  outfit.feet = number * 29 % 133;
  outfit.addons = number % 4;
  return outfit;
}

void take(const TownMap& town, const Shot& shot, const std::string& folder) {
  const Position at{std::uint16_t(town.x + shot.x), std::uint16_t(town.y + shot.y), std::uint8_t(shot.z)};
  auto player = make<LocalPlayer>(1u);
  player->setName("Annika");
  player->setHealthPercent(87);
  world().begin(player);
  show(town, at);
  enter(1, "Annika", CreatureType::Player, outfitOf(3), at, 87);
  std::uint32_t id = 100;
  for (const MapCitizen& citizen : town.citizens)
    if (world().tile(citizen.at)) enter(id++, citizen.name, CreatureType::Npc, citizen.outfit, citizen.at);
  for (int i = 0; i < shot.crowd; ++i) {
    const Position stands{std::uint16_t(at.x + i * 7 % 15 - 7), std::uint16_t(at.y + i * 5 % 11 - 5), at.z};
    const Tile* tile = world().tile(stands);
    if (!tile || !tile->isWalkable()) continue;
    enter(id++, fmt::format("Player {}", i), CreatureType::Player, outfitOf(i), stands, 5 + i * 13 % 96);
    if (Creature* creature = world().creature(id - 1))
      creature->setSkull(Skull(i % 7)), creature->setShield(Shield(i % 12));
  }
  world().on(event::ChangeWorldTime{std::uint8_t(shot.hour), std::uint8_t(shot.minute)});

  Window& window = Window::the();
  window.resize(shot.window);
  window.processPendingEvents();
  window.setScale(shot.scale);
  Ref<MapView> view = make<MapView>();
  root().addChild(view);
  view->fill();
  view->setKeepAspectRatio(false);
  view->setVisibleRangeLimited(true);
  view->follow(player.get());
  if (shot.crowd == 6) Passing::the().showSpeech("Annika", MessageMode::Say, "Good morning, everybody!", at);
  const std::int64_t start = freshMillis();
  while (freshMillis() < start + 60) EventLoop::the().turn(5);
  window.capture(folder + "/" + shot.name + ".png");
  view->destroy();
}

}  // namespace

int main(int count, char** arguments) {
  const std::string folder = count > 1 ? arguments[1] : "town-pictures";
  std::filesystem::create_directories(folder);
  Files::the().setWorkFolder(SOURCE_FOLDER);
  for (const std::string& name : Files::the().list("/data/fonts/qnfont").value_or(std::vector<std::string>()))
    Font::import("/data/fonts/qnfont/" + name);
  session().setClientVersion(1525);
  if (!ThingTypes::the().loadAppearances("/data/things/1525", session().dialect())) return 1;
  const auto town = Files::the().read("/world/town.map");
  if (!town || !Window::the().open({1280, 720}, true)) return 1;
  Interface::the().showIn(Window::the());
  const TownMap map = readTown(*town);
  for (const Shot& shot : kShots)
    if (count < 3 || shot.name == std::string(arguments[2])) take(map, shot, folder);
  root().destroyChildren();
  Window::the().close();
}
