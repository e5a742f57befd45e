#pragma once

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/system/test_loop.h"
#include "engine/things/definitions.h"

namespace qn {

/// A game without a network, for tests and benchmarks: they say what the server says, and see what the client sends.
class OfflineGame {
 public:
  // The items of a small world, and who plays in it.
  enum : std::uint16_t { kGrass = 100, kMud, kWall, kField, kStairs, kArch, kSword, kCoin, kBag };
  static constexpr std::uint32_t kPlayer = 1000;

  static void defineThings() {
    using enum ThingAttribute;
    Definitions definitions;
    const auto add = [&](std::uint16_t id, const char* name, std::vector<ThingAttribute> attributes, int speed = 0) {
      definitions.things[0].push_back({.id = id, .name = name, .attributes = std::move(attributes)});
      definitions.things[0].back().groundSpeed = static_cast<std::uint16_t>(speed);
    };
    add(kGrass, "grass", {Ground, FullGround, NotMoveable}, 100);
    add(kMud, "mud", {Ground, NotMoveable}, 400);
    add(kWall, "wall", {OnBottom, NotWalkable, NotMoveable, BlockProjectile});
    add(kField, "fire field", {OnBottom, NotPathable, NotMoveable});
    add(kStairs, "stairs", {OnBottom, FloorChange, NotMoveable});
    add(kArch, "arch", {OnTop, NotMoveable, IgnoreLook});
    add(kSword, "sword", {Pickupable});
    add(kCoin, "gold coin", {Pickupable, Stackable});
    add(kBag, "bag", {Pickupable, Container});
    ThingTypes::the().setDefinitions(std::move(definitions));
  }

  void openSession(int version = 860) {
    session().setClientVersion(version);
    session().open([this](const OutputMessage& message) {
      InputMessage in(message.bytes(), session().dialect());
      const MessageKind* kind = findKind(requestKinds(), in.get<std::uint8_t>(), session().dialect());
      if (kind->name != std::string("ping")) sent_ += logLine(*kind, readValue(*kind, in)) + "\n";
    });
  }
  void closeSession() {
    owner->destroy();  // its handlers write to objects that are gone by now
    session().forceLogout();
  }

  template <class Event>
  static void server(const Event& event) {
    OutputMessage out(session().dialect());
    if (!writeMessage(out, event)) throw std::runtime_error("this version has no such message");
    InputMessage in(out.bytes(), session().dialect());
    session().receive(in);
  }
  /// What the client has sent since the last call, one request a line.
  std::string sent() { return std::exchange(sent_, {}); }

  /// Starts the game on a field of grass around this place.
  static void enter(const Position& place = {100, 100, 7}, int radius = 9) {
    server(event::LoginSuccess{kPlayer, {}});
    event::MapTiles map;
    for (int y = place.y - radius; y <= place.y + radius; ++y)
      for (int x = place.x - radius; x <= place.x + radius; ++x)
        map.tiles.push_back({at(x, y, place.z), {item(kGrass)}});
    server(map);
    server(event::AddThing{place, 255, creature(kPlayer, "Ann", 200)});
    server(event::GameStart());
  }
  static void lay(const Position& position, std::uint16_t id) { server(event::AddThing{position, 255, item(id)}); }

  static Position at(int x, int y, int z = 7) {
    return {static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), static_cast<std::uint8_t>(z)};
  }
  static ThingData item(std::uint16_t id, std::uint16_t count = 1) {
    ThingData thing;
    thing.item = ItemData{id, count};
    return thing;
  }
  static ThingData creature(std::uint32_t id, const std::string& name = "Rat", std::uint16_t speed = 200) {
    ThingData thing{.category = 1};
    thing.creature = CreatureData{.id = id, .name = name, .type = CreatureType::Monster, .healthPercent = 100};
    thing.creature->outfit.type = 1;
    thing.creature->speed = speed;
    return thing;
  }

  /// Of the test's handlers.
  const Ref<Object> owner = make<Object>();

  static LocalPlayer& player() { return *session().localPlayer(); }
  static void pass(std::int64_t ms) { passTime(ms); }

 private:
  std::string sent_;
};

}  // namespace qn
