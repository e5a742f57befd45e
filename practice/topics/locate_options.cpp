// Who may locate a character is kept for him, and told at login.

#include "practice/topic.h"

namespace qn::practice {
namespace {

constexpr std::size_t kMostNames = 200;

struct Locating {
  static constexpr const char* kKeptAs = "locating";
  // A player who has sent no options yet starts with allowAll set.
  event::LocateOptions options{.allowAll = true};
};
DESCRIBE(Locating, options)

class LocateOptions : public Topic {
  void start() override { hear(&LocateOptions::onOptions); }
  void login(Player& player) override { player.send(player.state<Locating>().options); }

  void onOptions(Player& player, const request::SendLocateOptions& sent) {
    // The limit holds for each list by itself: 200 characters and 200 guilds pass, 201 of either
    // are refused. The throw comes before the assignment, so a refused request leaves the kept
    // options as they were.
    if (std::max(sent.characterWhiteList.size(), sent.guildWhiteList.size()) > kMostNames)
      throw Refusal("The list is too long.");
    // The values go by position, so their order must match the members of the event; each white
    // list is followed by a member that is left empty.
    player.state<Locating>().options = {sent.allowAll,
                                        sent.allowGuildMember,
                                        sent.allowPartyMember,
                                        sent.allowVipList,
                                        sent.allowCharacterWhiteList,
                                        sent.allowGuildWhiteList,
                                        sent.characterWhiteList,
                                        {},
                                        sent.guildWhiteList,
                                        {}};
  }
};

}  // namespace

TOPIC(locate_options, LocateOptions)

}  // namespace qn::practice
