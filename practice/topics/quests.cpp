// Quests: missions that talk, kills and places advance, and the tracker that follows them. A citizen gives his quest to
// whoever asks him for a "quest".

#include "engine/protocol/messages/quests.h"

#include "practice/topics/citizens.h"

namespace qn::practice {
namespace {

// Keeps each player's progress through a fixed table of quests and tells his client of it.
// Greetings, kills and steps all end in advance, which counts towards the present mission of the
// quests he has and opens the next one when it is full. Asking a giver for a quest adds an entry
// to Taken, whose keys are quest ids. The log, the quest line and the tracker are views of that
// state, and describe makes the texts for the latter two.
enum class Goal { Talk, Kill, Visit };

struct Mission {
  const char* name;
  Goal goal;
  const char* target;  // a citizen, a race or a place
  int count = 1;
};
struct Quest {
  const char *name, *giver;  // without a giver, everybody has it from the start
  const char* request;
  std::vector<Mission> missions;
};
// A quest's id is its place, from 1, and a mission's a hundred times that plus its own place.
const Quest kQuests[] = {
    {"Arrival in Alderbrook", nullptr, "", {{"Wake in the temple", Goal::Visit, "Temple of Alderbrook"}}},
    {"Getting Around",
     nullptr,
     "",
     {{"A place for your things", Goal::Visit, "Depot and Post"}, {"A place for your gold", Goal::Talk, "Gerold"}}},
    {"Old Bones",
     nullptr,
     "",
     {{"Find the crypt", Goal::Visit, "Crypt"}, {"Lay them to rest", Goal::Kill, "Skeleton", 4}}},
    {"Stowaways",
     "Captain Brand",
     "Rats have eaten through my stores. Kill three, and come back.",
     {{"Thin out the rats", Goal::Kill, "Rat", 3}, {"Tell the captain", Goal::Talk, "Captain Brand"}}},
    {"The Shepherd's Fear",
     "Farmer Ulf",
     "Wolves come for my sheep. Five fewer would let me sleep.",
     {{"Hunt the pack", Goal::Kill, "Wolf", 5}, {"Back to the farm", Goal::Talk, "Farmer Ulf"}}},
    {"Bread for the Guard",
     "Marga",
     "Tell Sergeant Holt that his loaves are ready.",
     {{"Carry the word", Goal::Talk, "Sergeant Holt"}, {"Back to the bakery", Goal::Talk, "Marga"}}},
    {"Venom and Vials",
     "Sela",
     "I need venom. Snakes first, then scorpions.",
     {{"Snakes", Goal::Kill, "Snake", 3},
      {"Scorpions", Goal::Kill, "Scorpion", 2},
      {"Bring it to Sela", Goal::Talk, "Sela"}}},
    {"A Late Book",
     "Wendel",
     "Somebody left a book of mine in the library. Have a look, will you?",
     {{"Search the shelves", Goal::Visit, "Library"}, {"Return it", Goal::Talk, "Wendel"}}},
    {"Goblin Trouble",
     "Sergeant Holt",
     "Goblins have dug in at the old mine. Clear them out.",
     {{"The diggers", Goal::Kill, "Goblin", 6}, {"Report", Goal::Talk, "Sergeant Holt"}}},
};
constexpr std::uint16_t kIdsOfQuest = 100;

struct QuestProgress {
  std::uint16_t mission = 0, count = 0;  // the present one; beyond the last when the quest is done
};
DESCRIBE(QuestProgress, mission, count)

struct Taken {
  // Progress is found again by quest id, which is a place in kQuests, so inserting or reordering
  // quests there would give a player's progress to another quest.
  static constexpr const char* kKeptAs = "quests";
  std::map<std::uint16_t, QuestProgress> byQuest;
};
DESCRIBE(Taken, byQuest)

struct Tracking {
  // Emptied at login and replaced whole by what the client sends; begin and advance also change
  // its list of ids.
  request::SendQuestTracker wishes;
};

const Quest* questWith(std::uint16_t id) { return id >= 1 && id <= std::size(kQuests) ? &kQuests[id - 1] : nullptr; }

/// None for one that he has not reached.
std::optional<event::TrackedMission> describe(Player& player, std::uint16_t missionId) {
  // Mission 401 is place 1 of quest 4, "Tell the captain", as places count from 0.
  const auto questId = static_cast<std::uint16_t>(missionId / kIdsOfQuest),
             place = static_cast<std::uint16_t>(missionId % kIdsOfQuest);
  const auto& taken = player.state<Taken>().byQuest;
  const Quest* quest = questWith(questId);
  // With Stowaways at mission 1, 400 and 401 pass and 402 does not. The size check matters for a
  // finished quest, whose progress stands one beyond the last mission.
  if (!quest || !taken.contains(questId) || place > taken.at(questId).mission || place >= quest->missions.size())
    return {};
  const Mission& mission = quest->missions[place];
  // Progress holds just the present mission's count, so a finished mission shows its full number
  // instead.
  const bool isDone = place < taken.at(questId).mission;
  const std::string task = mission.goal == Goal::Talk ? fmt::format("Greet {}.", mission.target)
                           : mission.goal == Goal::Visit
                               ? fmt::format("Go to the {}.", mission.target)
                               : fmt::format("{}: {} of {} killed.", mission.target,
                                             isDone ? mission.count : taken.at(questId).count, mission.count);
  return event::TrackedMission{questId, missionId, quest->name,
                               mission.name + std::string(isDone ? " (completed)" : ""), task};
}

class Quests : public Topic {
  void start() override {
    hear(&Quests::onLog);
    hear(&Quests::onLine);
    hear(&Quests::onTracker);
    topic<Citizens>().greeted.add(
        [](Creature& citizen, Player& player) { advance(player, Goal::Talk, citizen.name()); });
    game().killed.add([](Creature& dead, Creature* by) {
      if (dead.monster && by && by->player()) advance(*by->player(), Goal::Kill, dead.monster->race);
    });
    game().moved.add([this](Creature& creature, const Position&) {
      if (Player* player = creature.player()) visit(*player);
    });
    game().sayingToCitizen.add([this](Player& player, Creature& citizen, const std::string& text) {
      return hasWord(text, "quest") && giveQuest(player, citizen);
    });
  }

  void login(Player& player) override {
    player.state<Tracking>() = {};
    // The id grows for quests with a giver too, to stay in step with the table. Progress that he
    // has already is left alone by try_emplace.
    for (std::uint16_t id = 1; const Quest& quest : kQuests)
      if (const std::uint16_t own = id++; !quest.giver) player.state<Taken>().byQuest.try_emplace(own);
    // The place where he logs in counts as visited, without a step.
    visit(player);
  }

  // True when the citizen is a giver, even if he has nothing new to offer. For others it returns
  // false and says nothing.
  bool giveQuest(Player& player, Creature& citizen) {
    // The giver is tested for null first, since comparing a null pointer with a string is
    // undefined.
    const auto quest =
        std::ranges::find_if(kQuests, [&](const Quest& each) { return each.giver && each.giver == citizen.name(); });
    if (quest == std::end(kQuests)) return false;
    const auto id = static_cast<std::uint16_t>(quest - kQuests + 1);
    // False for a quest taken before, be it running or done, so a quest is given once.
    const bool isNew = player.state<Taken>().byQuest.try_emplace(id).second;
    topic<Citizens>().answer(citizen, player, isNew ? quest->request : "I have nothing more for you.");
    if (isNew) begin(player, id * kIdsOfQuest);
    return true;
  }

  // Both corners belong to a place, and a place on another floor does not count.
  void visit(Player& player) const {
    const Position& at = player.position();
    for (const MapPlace& place : game().land().town().places)
      if (at.z == place.from.z && at.x >= place.from.x && at.x <= place.to.x && at.y >= place.from.y &&
          at.y <= place.to.y)
        advance(player, Goal::Visit, place.name);
  }

  // Adds one to the present mission of each quest that waits for this target, and finishes at most
  // one mission per quest and call. The third rat for Stowaways takes progress from {0, 2} to {1,
  // 0}.
  static void advance(Player& player, Goal goal, std::string_view target) {
    for (auto& [id, progress] : player.state<Taken>().byQuest) {
      const Quest* quest = questWith(id);
      if (!quest || progress.mission >= quest->missions.size()) continue;
      const Mission& mission = quest->missions[progress.mission];
      if (mission.goal != goal || target != mission.target) continue;
      // Computed before progress moves on, so that it still names the mission just counted.
      const auto missionId = static_cast<std::uint16_t>(id * kIdsOfQuest + progress.mission);
      const bool isDone = ++progress.count >= mission.count;
      if (isDone) progress = {static_cast<std::uint16_t>(progress.mission + 1)};
      auto& [tracked, tracksNew, untracksDone, unused] = player.state<Tracking>().wishes;
      if (isDone && untracksDone && std::erase(tracked, missionId) > 0) sendTracked(player);
      // There is a value here, because the mission is the present one or was completed just now.
      if (std::ranges::count(tracked, missionId) > 0) player.send(describe(player, missionId).value());
      // After the last mission this id describes nothing, as 402 for Stowaways, and begin returns
      // at once.
      if (isDone) begin(player, missionId + 1);
    }
  }

  static void begin(Player& player, std::uint16_t missionId) {
    request::SendQuestTracker& wishes = player.state<Tracking>().wishes;
    const auto mission = describe(player, missionId);
    if (!mission || !wishes.autoTrackNewQuests) return;
    wishes.missionIds.push_back(missionId);
    player.send(*mission);
  }

  // The ids can come from the client, so those he has not reached are left out.
  static void sendTracked(Player& player) {
    std::vector<event::TrackedMission> missions;
    for (const std::uint16_t id : player.state<Tracking>().wishes.missionIds)
      if (const auto mission = describe(player, id)) missions.push_back(*mission);
    player.send(event::QuestTracker{0, missions});
  }

  void onLog(Player& player, const request::RequestQuestLog&) {
    event::QuestLog log;
    for (const auto& [id, progress] : player.state<Taken>().byQuest)
      if (const Quest* quest = questWith(id))
        log.quests.push_back({id, quest->name, progress.mission >= quest->missions.size()});
    player.send(log);
  }

  void onLine(Player& player, const request::RequestQuestLine& request) {
    event::QuestLine line{request.questId};
    // An unknown id gets an empty line. The check comes before the product, which is then at most
    // 900 and fits 16 bits. The loop ends at the first mission that he has not reached.
    if (questWith(request.questId))
      for (std::uint16_t id = request.questId * kIdsOfQuest; const auto mission = describe(player, id); ++id)
        line.missions.push_back({mission->missionName, mission->description, id});
    player.send(line);
  }

  void onTracker(Player& player, const request::SendQuestTracker& wishes) {
    player.state<Tracking>().wishes = wishes;
    if (!wishes.missionIds.empty()) sendTracked(player);
  }
};

}  // namespace

TOPIC(quests, Quests)

}  // namespace qn::practice
