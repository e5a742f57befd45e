// Looks for what a server could say that breaks the client's idea of the world, or any of its modules. New inputs are
// made of random messages of the catalog. Start it in the program's folder, with -print_funcs=0: naming thousands of
// functions takes minutes.

#include "engine/base/log.h"
#include "engine/protocol/message_mutator.h"
#include "engine/system/web_outage.h"
#include "modules/testing.h"

using namespace qn;

namespace {

constexpr std::size_t kMostBytes = 64 * 1024;
constexpr int kVersion = 1525;  // which knows every message
// A game's start takes as long as a hundred inputs. A finding may therefore need the inputs before it.
constexpr int kInputsPerGame = 200;

ModuleGame& game() {
  static ModuleGame* const game = [] {
    Log::the().setMinimumLevel(LogLevel::Fatal);
    WebOutage::isOn = true;
    auto* made = new ModuleGame;
    made->loadAll();
    return made;
  }();
  return *game;
}

/// One that knows the ids and places of the game.
MessageMutator& mutator() {
  static MessageMutator mutator = [] {
    MessageMutator taught(0);
    const auto teach = [&]<class Event>(const Event& event) { taught.learn(kindOf<Event>(), toValue(event)); };
    for (std::uint16_t id = ModuleGame::kGrass; id <= ModuleGame::kBag; ++id) {
      teach(event::AddThing{ModuleGame::at(id, 101), 255, ModuleGame::item(id)});
      teach(event::UpdateInventoryItems{{{id, 0, 1}}});
    }
    for (const std::uint32_t id : {ModuleGame::kPlayer, ModuleGame::kPlayer + 1}) {
      teach(event::AddThing{ModuleGame::at(101, 100), 255, ModuleGame::creature(id)});
      teach(event::CreatureMove{id, ModuleGame::at(100, 101)});
    }
    return taught;
  }();
  return mutator;
}

/// All that a server says, but for what ends the game.
const std::vector<const MessageKind*>& kinds() {
  static const std::vector<const MessageKind*> kinds = [] {
    const MessageKind* ending[] = {&kindOf<event::GameSessionEnd>(), &kindOf<event::GameLoginError>(),
                                   &kindOf<event::GameUpdateNeeded>(), &kindOf<event::LoginWait>()};
    std::vector<const MessageKind*> kinds;
    for (const MessageKind& kind : eventKinds())
      if (!std::ranges::count(ending, kind.name, &MessageKind::name)) kinds.push_back(&kind);
    return kinds;
  }();
  return kinds;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  static int inputs = 0;
  if (inputs++ % kInputsPerGame == 0 || !session().isOnline()) game().play(kVersion);
  InputMessage message({reinterpret_cast<const char*>(data), size}, session().dialect());
  session().receive(message);
  game().pass(20);
  root().updateLayout();
  game().sent();

  // Whatever was said, everybody can be asked.
  const Position middle{100, 100, 7};
  for (Creature* creature : world().creatures())
    if (!creature->tile() || creature->stackPosition() < 0) std::abort();
  for (int z = kHighestFloor; z <= kLowestFloor; ++z)
    for (Tile* tile : world().tilesOfFloor(z))
      for (const Ref<Thing>& thing : tile->things())
        if (thing->tile() != tile) std::abort();
  world().findPath(middle, {110, 103, 7}, 20);
  for (Container* container : session().containers()) container->item(0);
  return session().isOnline() ? 0 : -1;  // or every input that grows from it would need a new game too
}

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t maxSize);
extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t maxSize,
                                               unsigned seed) {
  std::mt19937 random(seed);
  if (random() % 2 == 0) return LLVMFuzzerMutate(data, size, maxSize);
  mutator().seed(seed);
  const std::string more = mutator().make(*kinds()[random() % kinds().size()], Dialect::of(kVersion));
  if (size + more.size() > std::min(maxSize, kMostBytes)) return LLVMFuzzerMutate(data, size, maxSize);
  std::copy(more.begin(), more.end(), data + size);
  return size + more.size();
}
