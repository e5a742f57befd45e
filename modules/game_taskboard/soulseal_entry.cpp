#include "modules/game_taskboard/soulseal_entry.h"

#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/things/thing_types.h"
#include "modules/game_taskboard/helpers.h"
#include "modules/gamelib/capitals.h"

namespace qn::game_taskboard {
namespace {

constexpr const char* kCategoryLabels[] = {N_("Harmless"), N_("Trivial"), N_("Easy"),
                                           N_("Medium"),   N_("Hard"),    N_("Challenging")};
constexpr int kCategories = std::size(kCategoryLabels);

}  // namespace

SoulsealEntry::SoulsealEntry(const event::Soulseal& told, int listIndex)
    : listIndex(listIndex), raceId(told.raceId), price(told.soulsealPoints), done(told.done) {
  const std::optional<Race> race = raceId > 0 ? ThingTypes::the().race(raceId) : std::nullopt;
  name = capitalizeWords(told.name ? *told.name : race ? race->name : raceId > 0 ? std::to_string(raceId) : "");
  if (name.empty()) name = tr("Unknown");
  sortName = toLower(name);
  if (const auto look = told.outfit || !race ? told.outfit : race->outfit) outfit = toValue(*look);
  // A race's category is mostly the name of a class, such as "mammal", which tells no difficulty.
  category = told.category ? *told.category : race ? static_cast<int>(wholeOf(race->category).value_or(0)) : 0;
}

bool SoulsealEntry::standsBefore(const SoulsealEntry& other) const {
  return std::tie(done, sortName, raceId, listIndex) <
         std::tie(other.done, other.sortName, other.raceId, other.listIndex);
}

Record SoulsealEntry::row(std::uint64_t balance) const {
  return {{"listIndex", listIndex},
          {"raceId", raceId},
          {"name", name},
          {"outfit", outfit},
          {"categoryLabel", soulsealCategoryLabel(category)},
          {"soulsealPoints", std::to_string(price)},
          {"soulsealPointsValue", price},
          {"done", done},
          {"canFight", canFight(balance)}};
}

const char* soulsealCategoryLabel(int category) {
  return category >= 1 && category <= kCategories ? kCategoryLabels[category - 1] : N_("Unknown");
}

int soulsealFilterNamed(std::string_view text) {
  for (int category = 1; category <= kCategories; ++category)
    if (equalsIgnoringCase(text, soulsealCategoryLabel(category))) return category + 1;
  return 1;
}

}  // namespace qn::game_taskboard
