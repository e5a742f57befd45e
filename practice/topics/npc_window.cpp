// Clients that have a window for talks with citizens: a greeting opens it, and it closes when the talk has ended.

#include "engine/protocol/messages/trade.h"
#include "practice/topics/citizens.h"
#include "rules/keyword_icons.h"

namespace qn::practice {
namespace {

using enum KeywordIcon;

struct Button {
  std::string_view citizen;
  KeywordIcon icon;
  const char* text;
};
/// Traders who have none here get the plain one for "trade".
constexpr Button kOwnButtons[] = {{"Hild", EquipmentTrade, "trade"},
                                  {"Sela", PotionTrade, "trade"},
                                  {"Gerold", Balance, "balance"},
                                  {"Gerold", DepositAll, "deposit all"},
                                  {"Gerold", Withdraw, "withdraw"}};

// The one talk whose window is open. The citizen is held weakly, so he may vanish meanwhile, and
// tick() then closes the window.
struct Conversation {
  Weak<Creature> citizen;
};

std::vector<event::NpcButton> buttonsOf(const MapCitizen& citizen) {
  std::vector<event::NpcButton> buttons;
  const auto add = [&](KeywordIcon icon, const char* text) { buttons.push_back({std::uint8_t(icon), text}); };
  for (const Button& button : kOwnButtons)
    if (button.citizen == citizen.name) add(button.icon, button.text);
  // Must come before the common answers, which would make the list non-empty. Gerold gets his
  // three bank buttons and no plain trade, then yes, no and bye.
  if (citizen.trades && buttons.empty()) add(GeneralTrade, "trade");
  add(Yes, "yes");
  add(No, "no");
  add(Bye, "bye");
  return buttons;
}

class NpcWindow : public Topic {
  void start() override {
    topic<Citizens>().greeted.add([](Creature& citizen, Player& player) {
      // Other clients never get a conversation set, so tick() sends them no closing either.
      if (!player.dialect().has(Feature::GameNpcWindowRedesign)) return;
      // A greeting to another citizen takes the place of the former talk.
      player.state<Conversation>().citizen = &citizen;
      player.send(event::NpcChatWindow{{citizen.id()}, buttonsOf(*citizen.citizen)});
    });
  }

  // Forgets an earlier talk, whose window this client has not opened.
  void login(Player& player) override { player.state<Conversation>() = {}; }

  void tick() override {
    for (const Ref<Player>& player : game().players()) {
      Weak<Creature>& citizen = player->state<Conversation>().citizen;
      // Nothing was opened, or the talk goes on. A citizen who was set but is gone falls through,
      // like one who has stopped talking.
      if (!citizen.wasSet() || (citizen && Citizens::isTalking(*citizen.get(), *player))) continue;
      // Cleared so that the closing is sent once and not at every tick.
      citizen = {};
      player->send(event::NpcChatWindowClosed{});
    }
  }
};

}  // namespace

TOPIC(npc_window, NpcWindow)

}  // namespace qn::practice
