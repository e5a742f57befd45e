/*
 * Turns the server's sound effects into playback and keeps looping sounds in step with the
 * sounding items near the character. A server effect passes through playbackOf to the mixer, and
 * one that has a place is also remembered in latest_. Changes of the map or of the position go
 * through listenSoon, which gathers them into one delayed listenToItems; that rebuilds items_ and
 * replaces the item loops. debugSnapshot joins the mixer's state with both memories and looks the
 * file names up only then.
 */
#include "modules/game_sounds/game_sounds.h"

#include "engine/base/clock.h"
#include "engine/game/world.h"
#include "modules/client_options/options.h"
#include "modules/game_sounds/sound_rules.h"

namespace qn {

using namespace game_sounds;

namespace {

constexpr std::size_t kMostLatest = 32;
constexpr int kListeningDelay = 100;  // ms: a step changes many squares at once

// Scans a square of 15 by 15 but keeps what is nearer than 7 in a straight line: an item 4 and 5
// squares off (6.4) is kept, one 5 and 5 off (7.07) is not.
std::vector<SoundSnapshot::Anchor> soundingItemsAround(const Position& listener) {
  std::vector<SoundSnapshot::Anchor> items;
  for (int y = listener.y - kItemEarshot; y <= listener.y + kItemEarshot; ++y) {
    for (int x = listener.x - kItemEarshot; x <= listener.x + kItemEarshot; ++x) {
      // Near the map's edge a coordinate below 0 wraps to a huge one, which the distance test then
      // rejects.
      const Position place{static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), listener.z};
      const Tile* tile = world().tile(place);
      if (!tile) continue;
      for (const Ref<Thing>& thing : tile->things()) {
        const int sound = thing->isCreature() ? 0 : thing->thingType().record().ambientSound;
        // Creatures and silent things get the limit itself as distance and so fail the strict
        // comparison. The cast to Item below relies on creatures being out by then.
        if (const double distance = sound ? distanceOf(place, listener) : kItemEarshot; distance < kItemEarshot)
          items.push_back({{}, sound, thing->id(), static_cast<const Item&>(*thing).count(), distance, place});
      }
    }
  }
  std::ranges::stable_sort(items, {}, &SoundSnapshot::Anchor::distance);
  return items;
}

}  // namespace

MODULE(game_sounds, GameSounds, 1015)

Class& GameSounds::type() {
  static Class c =
      Class::of<GameSounds>("GameSounds", Controller::type()).operation("debugSnapshot", &GameSounds::debugSnapshot);
  return c;
}

void GameSounds::onInit() {
  connect(this, Session::heard<event::SoundEffect>(), [this](const event::SoundEffect& effect) { play(effect); });
}

void GameSounds::onGameStart() {
  if (!session().hasFeature(Feature::GameAnthem)) return;
  connect(phase(), world().tileChanged, [this] { listenSoon(); });
  connect(phase(), session().localPlayer()->positionChanged, [this] { listenSoon(); });
  listenSoon();
}

// The flag must fall too: left true with no event pending, it would keep listenSoon from ever
// scheduling again.
void GameSounds::onGameEnd() {
  Sound::the().setLoops(SoundKind::Item, {});
  latest_.clear();
  items_.clear();
  files_.clear();
  isListeningDue_ = false;
}

void GameSounds::play(const event::SoundEffect& effect) {
  if (!session().isOnline()) return;
  // A sound without a place counts as being at the listener: full nearness, no pan.
  const Position listener = session().localPlayer()->position(), from = effect.pos.value_or(listener);
  const int number = static_cast<int>(effect.sound);
  const auto playback = playbackOf(effect, listener, options());
  if (playback)
    Sound::the().playNumbered(
        number, playback->channel,
        {playback->gain, panOf(from, listener), effect.secondary ? SoundRole::ServerSecondary : SoundRole::Server});
  if (!effect.pos) return;
  // A silenced sound is remembered as well, with gain 0.
  latest_.push_front(
      {{{}, number, distanceOf(from, listener), playback ? playback->gain : 0, 0, effect.secondary, from},
       clockMillis()});
  if (latest_.size() > kMostLatest) latest_.pop_back();
}

// The delay runs from the first change, so steady walking cannot put the listening off.
void GameSounds::listenSoon() {
  if (!std::exchange(isListeningDue_, true))
    scheduleEvent(
        phase(), [this] { listenToItems(); }, kListeningDelay);
}

/// Of several items with one sound, the nearest is heard.
void GameSounds::listenToItems() {
  isListeningDue_ = false;
  const Position listener = needed(session().localPlayer()).position();
  items_ = soundingItemsAround(listener);
  std::map<int, SoundCue> loops;
  // emplace keeps the entry that is already there, so this depends on items_ being sorted nearest
  // first. The gain falls evenly with distance: 5 squares off leaves 1 - 5/7, about 0.29.
  for (const SoundSnapshot::Anchor& item : items_)
    loops.emplace(item.effectId,
                  SoundCue{1 - item.distance / kItemEarshot, panOf(item.position, listener), SoundRole::Item});
  Sound::the().setLoops(SoundKind::Item, loops);
}

// The reference stays good while other numbers are added, since map nodes do not move, but not
// beyond onGameEnd.
const std::string& GameSounds::fileOf(int number) const {
  const auto [known, isNew] = files_.try_emplace(number);
  if (isNew) known->second = Sound::the().numberedFile(number);
  return known->second;
}

SoundSnapshot GameSounds::debugSnapshot() const {
  SoundSnapshot snapshot = snapshotOf(Sound::the());
  snapshot.items = items_;
  for (SoundSnapshot::Anchor& item : snapshot.items) item.fileName = fileOf(item.effectId);
  for (auto [burst, at] : latest_) {
    burst.ageMs = clockMillis() - at;
    // Newest first, so all that follow are too old as well.
    if (burst.ageMs > SoundSnapshot::kBurstMillis) break;
    burst.fileName = fileOf(burst.soundEffectId);
    snapshot.events.push_back(std::move(burst));
  }
  return snapshot;
}

}  // namespace qn
