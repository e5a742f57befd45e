// The ranking of all kept characters, and of sixty made-up ones who fill its pages.

#include "engine/base/clock.h"
#include "engine/protocol/messages/quests.h"
#include "practice/practice_account.h"
#include "practice/topics/progress.h"

namespace qn::practice {
namespace {

// A request with this number gets the ranking of every vocation together.
constexpr std::uint32_t kAllVocations = 0xFFFFFFFF;
constexpr std::uint8_t kOwnPage = 1;

// After the first two, in the order of Skill.
constexpr const char* kCategories[] = {"Experience Points", "Magic Level",    "Fist Fighting",
                                       "Club Fighting",     "Sword Fighting", "Axe Fighting",
                                       "Distance Fighting", "Shielding",      "Fishing"};
// These index kCategories, so both must keep the same order. From FirstSkill on, the category
// minus FirstSkill is the Skill: category 2 is Skill 0.
enum Category { Experience, MagicLevel, FirstSkill };
constexpr const char* kVocations[] = {"None", "Knight", "Paladin", "Sorcerer", "Druid", "Monk"};

// Ten first names and six last names make sixty different pairs, so madeUp takes numbers below 60.
constexpr const char* kFirstNames[] = {"Aldis", "Berit", "Corin", "Dagna", "Elric",
                                       "Fiora", "Garth", "Helka", "Ivor",  "Junia"};
constexpr const char* kLastNames[] = {"Ashdown", "Brookside", "Coldwell", "Deepmoor", "Elmshade", "Fernhill"};

// Everything follows from the number, so the same people return with each request. As 37 and 60
// share no factor, the sixty levels all differ, from 5 to 64. Number 1 is Berit Ashdown with
// vocation 2 and level 42, and has 5 + 42 * 3 / 5 = 30 points in Magic Level.
event::HighscoreEntry madeUp(unsigned number, int category) {
  const auto level = static_cast<std::uint16_t>(5 + number * 37 % 60);
  return {.name = fmt::format("{} {}", kFirstNames[number % 10], kLastNames[number / 10]),
          .vocation = static_cast<std::uint8_t>(1 + number % 7 % 5),
          .level = level,
          .points = category == Experience ? experienceFor(level) + number * 7
                                           : 5 + level * (1 + (number + category) % 4) / 5};
}

class Highscores : public Topic {
  void start() override { hear(&Highscores::onRequest); }

  event::HighscoreEntry entryOf(const Character& kept, int category) const {
    // Whoever plays now is measured by his live state. For the others a Player is built from the
    // kept record, just to run the same calculations on it.
    Creature* playing = game().creature(kept.id);
    const Ref<Player> player = playing ? Ref<Player>(playing->player()) : make<Player>(kept, game().land().types());
    const Progress& progress = topic<Progress>();
    const std::uint64_t points = category == Experience ? progress.experience(*player)
                                 : category == MagicLevel
                                     ? progress.magicLevel(*player)
                                     : progress.skill(*player, static_cast<Skill>(category - FirstSkill));
    return {.name = player->name(),
            .vocation = static_cast<std::uint8_t>(player->vocation()),
            .level = player->level(),
            .points = points};
  }

  std::vector<event::HighscoreEntry> ranking(int category, std::uint32_t vocation) const {
    std::vector<event::HighscoreEntry> entries;
    for (const Character* character : game().characters().all())
      if (!character->isGameMaster) entries.push_back(entryOf(*character, category));
    for (unsigned number = 0; number < 60; ++number) entries.push_back(madeUp(number, category));
    // A promoted vocation's number is ten more.
    std::erase_if(entries,
                  [&](const auto& entry) { return vocation != kAllVocations && entry.vocation % 10u != vocation; });
    // Highest points first. The sort is stable, so among equals the kept characters stay ahead of
    // the made-up ones, who were added later.
    std::ranges::stable_sort(entries, std::greater(), &event::HighscoreEntry::points);
    // Ranks are given after filtering and sorting, so they count within the chosen vocation, from
    // 1 without gaps. Equal points still get different ranks.
    for (std::uint32_t rank = 0; event::HighscoreEntry & entry : entries)
      entry.rank = ++rank, entry.worldName = kWorldName;
    return entries;
  }

  void onRequest(Player& player, const request::RequestHighscore& request) {
    const auto entries = ranking(request.category < std::size(kCategories) ? request.category : 0, request.vocation);
    // The page size comes from the client and is divided by below, so it must not be 0.
    const std::size_t perPage = std::max<std::size_t>(request.entriesPerPage, 1);
    // Rounded up: 63 entries at 20 a page make (63 + 19) / 20 = 4 pages. An empty ranking still
    // has one page, which keeps the range of the clamp valid.
    const std::size_t pages = std::max<std::size_t>((entries.size() + perPage - 1) / perPage, 1);
    std::size_t page = std::clamp<std::size_t>(request.page, 1, pages);
    const auto own = std::ranges::find(entries, player.name(), &event::HighscoreEntry::name);
    // Rank 41 at 20 a page is on page 40 / 20 + 1 = 3. Somebody who is not in this ranking, such
    // as a game master or one of another vocation, gets the page he asked for.
    if (request.type == kOwnPage && own != entries.end()) page = (own->rank - 1) / perPage + 1;

    event::Highscores reply{kWorldName, kWorldName, 1, 1};
    for (std::uint32_t id = 0; const char* name : kVocations) reply.vocations.push_back({id++, name});
    for (std::uint8_t id = 0; const char* name : kCategories) reply.categories.push_back({id++, name});
    reply.page = static_cast<std::uint16_t>(page);
    reply.pageCount = static_cast<std::uint16_t>(pages);
    // The last page may be short, so its end is cut to the number of entries.
    reply.entries.assign(entries.begin() + (page - 1) * perPage,
                         entries.begin() + std::min(page * perPage, entries.size()));
    reply.time = static_cast<std::uint32_t>(unixTime());
    player.send(reply);
  }
};

}  // namespace

TOPIC(highscores, Highscores)

}  // namespace qn::practice
