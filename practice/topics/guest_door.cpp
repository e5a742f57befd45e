// The door of one house lets through its owner and those on his list.

#include "engine/protocol/messages/dialogs.h"
#include "practice/topic.h"
#include "practice/topics/houses.h"

namespace qn::practice {
namespace {

// Stops players at the border of one house unless they own it or are on a list of names that is
// edited in a window. The owner opens the window with a word spoken inside, and the edited text
// comes back to onList, which takes it only if its id fits the window last opened for that player.
// The list is state of the game, not of a player.
constexpr const char *kHouse = "Rose House", *kWord = "guests";
constexpr std::uint32_t kKeeper = 1001;  // who has the key until somebody rents the house; Rowan at first
constexpr std::uint32_t kDoor = 1;
constexpr std::size_t kLongestList = 8192;

struct Guests {
  static constexpr const char* kKeptAs = "guests";
  std::string list;  // a name on each line
};
DESCRIBE(Guests, list)

struct OpenList {
  std::uint32_t id = 0;  // of the window; 0: none is open
};

class GuestDoor : public Topic {
  void start() override {
    const auto& places = game().land().town().places;
    const auto house = std::ranges::find(places, kHouse, &MapPlace::name);
    // Without the house nothing is registered, so house_ is set wherever a callback uses it.
    if (house == places.end()) return;
    house_ = &*house;
    hear(&GuestDoor::onList);
    game().stepping.add([this](Player& player, const Position& to) {
      // Only the step from outside in is tested; whoever is inside may move about and leave.
      if (!isInside(to) || isInside(player.position()) || mayPass(player)) return false;
      player.tell(
          MessageMode::Failure,
          fmt::format("Only {} and his guests may enter. He names them by saying \"{}\" inside.", ownersName(), kWord));
      return true;
    });
    game().saying.add([this](Player& player, const Words& words) {
      if (words.mode != MessageMode::Say || words.text != kWord || !isInside(player.position())) return false;
      if (player.id() != owner()) throw Refusal("This is not your house.");
      // A new id for each window makes answers to earlier ones void.
      player.send(event::GameEditList{player.state<OpenList>().id = ++lastId_, kDoor, game().state<Guests>().list});
      return true;
    });
  }

  bool isInside(const Position& at) const { return house_->holds(at); }

  std::uint32_t owner() const {
    const std::uint32_t tenant = tenantOf(game(), kHouse);
    return tenant ? tenant : kKeeper;
  }

  std::string ownersName() const {
    const Character* character = game().characters().withId(owner());
    return character ? character->name : "its owner";
  }

  bool mayPass(const Player& player) const {
    return player.id() == owner() ||
           std::ranges::any_of(split(game().state<Guests>().list, '\n'),
                               [&](std::string_view name) { return equalsIgnoringCase(trim(name), player.name()); });
  }

  void onList(Player& player, const request::SendEditedList& edited) {
    // Closes the window whatever the answer is, so each id is good for one answer. Text that does
    // not fit the window or is too long is dropped without a word.
    const std::uint32_t open = std::exchange(player.state<OpenList>().id, 0);
    if (open && edited.id == open && edited.doorId == kDoor && edited.text.size() <= kLongestList)
      game().state<Guests>().list = edited.text;
  }

  const MapPlace* house_ = nullptr;
  std::uint32_t lastId_ = 0;
};

}  // namespace

TOPIC(guest_door, GuestDoor)

}  // namespace qn::practice
