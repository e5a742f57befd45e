// Looks for what a server could say that breaks the client's idea of the world. New inputs are made of random messages
// of the catalog.

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/protocol/message_samples.h"
#include "engine/things/definitions.h"

using namespace qn;

namespace {

// Limits only what the mutator below appends.
constexpr std::size_t kMostBytes = 64 * 1024;

void useThings() {
  using enum ThingAttribute;
  Definitions definitions;
  definitions.things[0] = {{.id = 1, .attributes = {Ground}},
                           {.id = 2, .attributes = {Stackable, Pickupable}},
                           {.id = 3, .attributes = {OnTop, NotWalkable}},
                           {.id = 4, .attributes = {Container, Elevation, FloorChange}}};
  ThingTypes::the().setDefinitions(std::move(definitions));
  session().setClientVersion(1525);  // which knows every message
}

// Writes the event and reads it back in the same dialect, so it takes the path of a real message.
template <class Event>
void say(const Event& event) {
  OutputMessage out(session().dialect());
  writeMessage(out, event);
  InputMessage in(out.bytes(), session().dialect());
  session().receive(in);
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  // The comma makes the first call run useThings(), and no later one does.
  static const bool once [[maybe_unused]] = (useThings(), true);
  Log::the().setMinimumLevel(LogLevel::Fatal);
  // What the client sends is dropped. Opening, login and start come first, so that the input meets
  // a running game.
  session().open([](const OutputMessage&) {});
  say(event::LoginSuccess{1, {}});
  say(event::GameStart());
  InputMessage message({reinterpret_cast<const char*>(data), size}, session().dialect());
  session().receive(message);

  // Whatever was said, everybody can be asked.
  const Position middle{100, 100, 7};
  // Aborting makes the fuzzer keep the input. A creature of the world must stand on a tile and be
  // found in its stack.
  for (Creature* creature : world().creatures())
    if (!creature->tile() || creature->stackPosition() < 0) std::abort();
  // Floor numbers grow downwards. Each thing must point back to the tile that lists it.
  for (int z = kHighestFloor; z <= kLowestFloor; ++z)
    for (Tile* tile : world().tilesOfFloor(z))
      for (const Ref<Thing>& thing : tile->things())
        if (thing->tile() != tile) std::abort();
  world().findPath(middle, {110, 103, 7}, 20);
  for (Container* container : session().containers()) container->item(0);
  // Session, world and loop outlive this call, so the game ends here before the next input.
  session().forceLogout();
  EventLoop::the().turn();
  return 0;
}

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t maxSize);
// About one call in three appends a message; the others use the fuzzer's own changes.
extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t maxSize,
                                               unsigned seed) {
  std::mt19937 random(seed);
  if (random() % 3 > 0) return LLVMFuzzerMutate(data, size, maxSize);
  const auto kinds = eventKinds();
  const std::string more = randomMessage(kinds[random() % kinds.size()], session().dialect(), random);
  // With 65000 bytes, 600 more would pass 65536, so the input is changed in place instead.
  if (size + more.size() > std::min(maxSize, kMostBytes)) return LLVMFuzzerMutate(data, size, maxSize);
  std::copy(more.begin(), more.end(), data + size);
  return size + more.size();
}
