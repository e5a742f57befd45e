/*
 * Turns the creatures of a server message into candidates, either from names and outfits or from
 * race ids that are looked up.
 */
#include "modules/game_prey/prey_slot.h"

#include "engine/base/translate.h"
#include "engine/things/thing_types.h"
#include "modules/gamelib/capitals.h"

namespace qn::game_prey {

std::vector<Candidate> offeredCandidates(const std::vector<std::string>& names, const std::vector<Outfit>& outfits) {
  std::vector<Candidate> candidates;
  // The names decide the count: with three names and two outfits, the third candidate gets a
  // default outfit.
  for (std::size_t i = 0; i < names.size(); ++i)
    candidates.push_back(
        {static_cast<std::uint16_t>(i), capitalizeWords(names[i]), i < outfits.size() ? outfits[i] : Outfit()});
  return candidates;
}

std::vector<Candidate> raceCandidates(const std::vector<std::uint16_t>& raceIds) {
  std::vector<Candidate> candidates;
  for (const std::uint16_t id : raceIds) {
    // An unknown race still becomes a candidate, named by its id.
    const Race race = ThingTypes::the().race(id).value_or(Race());
    candidates.push_back({id, race.name.empty() ? tr("Unknown Creature (%d)", id) : capitalizeWords(race.name),
                          race.outfit.value_or(Outfit())});
  }
  // Stable, so races of equal name keep the order of their ids in the message.
  std::ranges::stable_sort(candidates, {}, &Candidate::name);
  return candidates;
}

}  // namespace qn::game_prey
