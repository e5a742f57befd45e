/*
 * Asks the map's figure cache for all phases of one effect per timed event, then schedules the
 * next event from the following id, until the ids are through.
 */
#include "modules/client_options/effect_preloader.h"

#include "engine/base/event_loop.h"
#include "engine/view/figure_cache.h"

namespace qn::client_options {

namespace {

constexpr int kPauseMs = 10;
constexpr int kHighestId = 1000;

}  // namespace

EffectPreloader::EffectPreloader() { prepareSoon(1); }

void EffectPreloader::prepareSoon(int from) {
  const auto prepare = [this, from] {
    for (int id = from; id <= kHighestId; ++id) {
      const ThingType* type = ThingTypes::the().thingType(id, ThingCategory::Effect);
      // Ids without an effect cost no pause: the loop goes on to the next that exists.
      if (!type) continue;
      FigureCache::ofMap().refresh();
      FigureLook look{.id = static_cast<std::uint16_t>(id), .category = ThingCategory::Effect};
      for (int phase = 0; phase < type->frames().phases; ++phase) {
        look.phase = static_cast<std::uint8_t>(phase);
        FigureCache::ofMap().of(look);
      }
      // Past kHighestId the loop ends without this call, and so does the chain.
      return prepareSoon(id + 1);
    }
  };
  scheduleEvent(this, prepare, kPauseMs);
}

}  // namespace qn::client_options
