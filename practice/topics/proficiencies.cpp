// Kills teach the weapon in the left hand. Each level that it reaches lets the player choose a perk, which does
// nothing.

#include "engine/protocol/messages/hunting.h"
#include "engine/protocol/messages/proficiency.h"
#include "engine/system/data.h"
#include "practice/made_files.h"
#include "practice/topics/workshop.h"
#include "rules/proficiency_data.h"
#include "rules/proficiency_levels.h"

namespace qn::practice {
namespace {

constexpr std::uint32_t kOfEachKill = 200;  // beside the monster's own experience
constexpr std::uint8_t kBanner = 10, kAllWeapons = 1;

/// A mastered dagger, a fire blade of level 3, a crossbow and a sword.
constexpr std::pair<std::uint16_t, std::uint32_t> kOfThePatron[] = {
    {3266, 2'000'000}, {3276, 130'000}, {3349, 9000}, {3264, 1500}};

struct WeaponProgress {
  std::uint16_t itemId = 0;
  std::uint32_t experience = 0;
  std::vector<event::Perk> perks;
};
DESCRIBE(WeaponProgress, itemId, experience, perks)

struct Lessons {
  static constexpr const char* kKeptAs = "proficiencies";
  std::vector<WeaponProgress> weapons;

  // A weapon not seen before gets an entry without experience, so there is one entry for an item
  // id. The reference points into the vector: a later call for a new id may move the entries and
  // leave it dangling.
  WeaponProgress& of(std::uint16_t itemId) {
    const auto found = std::ranges::find(weapons, itemId, &WeaponProgress::itemId);
    return found != weapons.end() ? *found : weapons.emplace_back(WeaponProgress{itemId});
  }
};
DESCRIBE(Lessons, weapons)

class Proficiencies : public Topic {
  void start() override {
    hear(&Proficiencies::onAsk);
    hear(&Proficiencies::onApply);
    game().killed.add([this](Creature& dead, Creature* by) {
      Player* player = by ? by->player() : nullptr;
      const Item* weapon = player ? player->worn[static_cast<std::size_t>(InventorySlot::Left)].get() : nullptr;
      // The entryOf check keeps `of` below from making an entry for an item that is no weapon.
      if (!weapon || !dead.monster || dead.monster->experience == 0 || !entryOf(weapon->id())) return;
      const std::uint32_t before = player->state<Lessons>().of(weapon->id()).experience;
      // The sum is unsigned and can wrap near the top, and then the old value is kept. With
      // 4'294'967'200 and a monster worth 100 it wraps to 204, and max picks the former.
      setExperience(*player, weapon->id(), std::max(before, before + kOfEachKill + dead.monster->experience));
    });
    offer("setProficiency", [this](const std::string& name, std::uint16_t itemId, std::uint32_t experience) {
      setExperience(game().player(name), itemId, experience);
    });
  }

  void login(Player& player) override {
    Lessons& lessons = player.state<Lessons>();
    // The list must be empty, so that what he has learnt since is not reset at his next login.
    if (player.name() != Workshop::kPatron || !lessons.weapons.empty()) return;
    for (const auto& [itemId, experience] : kOfThePatron) lessons.of(itemId).experience = experience;
  }

  const ProficiencyData& data() {
    if (!data_)
      data_.emplace().read(jsonDecode(game().state<MadeFiles>().folder.read("proficiencies.json").value_or("[]")));
    return *data_;
  }

  /// None for what is no weapon.
  const ProficiencyEntry* entryOf(std::uint16_t itemId) {
    const ThingType* type = game().land().types().thingType(itemId);
    return type ? data().getContentById(type->equipment().proficiencyId) : nullptr;
  }

  /// How many levels offer him a perk.
  std::size_t levelOf(const WeaponProgress& learnt) {
    const ProficiencyEntry* entry = entryOf(learnt.itemId);
    if (!entry) return 0;
    const int lanes = static_cast<int>(entry->Levels.size());
    // The cap by `lanes` lets onApply index Levels with a number below this result.
    return std::min(ProficiencyLadder(entry->Category.value_or("regular"), lanes).levelAt(learnt.experience), lanes);
  }

  void setExperience(Player& player, std::uint16_t itemId, std::uint32_t experience) {
    WeaponProgress& learnt = player.state<Lessons>().of(itemId);
    const std::size_t before = levelOf(learnt);
    learnt.experience = experience;
    // The flag says that a reached level still has no perk: true at level 3 with two perks chosen,
    // false with three.
    player.send(event::WeaponProficiencyExperience{itemId, experience, levelOf(learnt) > learnt.perks.size()});
    if (levelOf(learnt) > before && player.dialect().has(Feature::GameProficiency))
      player.send(
          event::ClientEvent{.category = kBanner, .itemId = itemId, .message = game().newItem(itemId)->type().name()});
  }

  void onAsk(Player& player, const request::SendWeaponProficiencyAction& ask) {
    std::vector<WeaponProgress> asked = player.state<Lessons>().weapons;
    // The lookup runs on a temporary copy. A weapon that he has not used is thus answered with no
    // experience, and no entry for it gets into his own list.
    if (ask.action != kAllWeapons) asked = {Lessons{asked}.of(ask.itemId.value_or(0))};
    for (const WeaponProgress& learnt : asked)
      player.send(event::WeaponProficiencyInfo{learnt.itemId, learnt.experience, learnt.perks});
  }

  void onApply(Player& player, const request::ApplyWeaponProficiency& apply) {
    const ProficiencyEntry* entry = entryOf(apply.itemId);
    // Levels and positions are pairs by index, so a shorter list of positions would be read past
    // its end.
    if (!entry || apply.levels.size() != apply.positions.size()) throw Refusal("Sorry, not possible.");
    WeaponProgress& learnt = player.state<Lessons>().of(apply.itemId);
    std::vector<event::Perk> perks;
    for (std::size_t i = 0; i < apply.levels.size(); ++i) {
      const event::Perk perk{apply.levels[i], apply.positions[i]};
      // Levels count from 0 here: at level 3 he may name 0, 1 and 2. They must rise strictly,
      // which allows one perk for a level, so 0 and 2 pass while 2 and 0, or 1 twice, are refused.
      // The level is tested first because it then indexes Levels.
      if (perk.level >= levelOf(learnt) || perk.position >= entry->Levels[perk.level].Perks.size() ||
          (i > 0 && perk.level <= perks.back().level))
        throw Refusal("You have not earned this perk.");
      perks.push_back(perk);
    }
    // The new choice replaces the old one whole, and not before each perk has passed; an empty
    // request clears it.
    learnt.perks = std::move(perks);
  }

  std::optional<ProficiencyData> data_;
};

}  // namespace

TOPIC(proficiencies, Proficiencies)

}  // namespace qn::practice
