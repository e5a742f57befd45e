/*
 * Holds the missions one character follows and mirrors them into a JSON file that also carries
 * other characters' entries and the two shared switches. The constructor fills missions_ from the
 * character's entry. put() and removeIf() edit missions_ and then call store(), which rewrites
 * that entry as a whole. request() builds the server message from missions_ and the switches, so
 * it reflects edits that are not on disk yet.
 */
#include "modules/game_questlog/tracked_missions.h"

#include "engine/base/log.h"
#include "engine/system/data.h"
#include "modules/gamelib/character_file.h"

namespace qn::game_questlog {
namespace {

constexpr std::size_t kMostSent = 255;

/// A number, or a text that holds one.
std::optional<std::uint16_t> idOf(const Value& value) {
  const auto number = value.isNumber() ? value.number() : toNumber(value.text());
  // The range is checked before the cast, so 70000 gives nothing instead of wrapping to 4464.
  return number && *number >= 0 && *number <= 0xFFFF ? std::optional(static_cast<std::uint16_t>(*number))
                                                     : std::nullopt;
}

}  // namespace

// Completion is read from the texts alone, so a mission counts as completed as soon as put()
// brings a name or description with that mark.
bool TrackedMission::isCompleted() const {
  return containsIgnoringCase(name, "(completed)") || containsIgnoringCase(description, "(completed)");
}

TrackedMissions::TrackedMissions(std::string_view character)
    : file_("/settings/questtracking.json"), key_(toLower(characterKey(character))) {
  auto stored = file_->find(key_);
  // An entry under the bare lower-case name is the fallback. store() writes under key_, so after
  // the first change that entry is found first.
  if (stored == file_->end()) stored = file_->find(toLower(character));
  // An entry needs four fields, a valid id and a text as name, or it is passed over and is gone
  // from the file after the next store(). An empty description becomes the name, and an unreadable
  // quest id becomes 0.
  for (const Value& entry : stored == file_->end() ? List() : stored->second.list())
    if (const List& fields = entry.list(); fields.size() == 4 && idOf(fields[0]) && fields[1].isText())
      missions_.push_back({*idOf(fields[0]), fields[1].text(),
                           fields[2].text().empty() ? fields[1].text() : fields[2].text(),
                           idOf(fields[3]).value_or(0)});
  debug("[QuestTracker] loaded local cache player={} missions={} autoTrack={} autoUntrack={}", key_, missions_.size(),
        isOn(kAutoTrack), isOn(kAutoUntrack));
}

bool TrackedMissions::has(std::uint16_t missionId) const {
  return std::ranges::count(missions_, missionId, &TrackedMission::missionId) > 0;
}

void TrackedMissions::put(TrackedMission mission) {
  if (mission.description.empty()) mission.description = mission.name;
  // A replaced mission keeps its place, which matters because request() takes missions from the
  // front when there are too many.
  const auto found = std::ranges::find(missions_, mission.missionId, &TrackedMission::missionId);
  (found == missions_.end() ? missions_.emplace_back() : *found) = std::move(mission);
  store();
}

bool TrackedMissions::removeIf(const std::function<bool(const TrackedMission&)>& isMeant) {
  // Without a match the file's entry stays untouched.
  if (std::erase_if(missions_, isMeant) == 0) return false;
  store();
  return true;
}

bool TrackedMissions::isOn(const char* name) const {
  // A switch that was not stored yet counts as off.
  const auto found = file_->find(name);
  return found != file_->end() && found->second.flag();
}

void TrackedMissions::save() {
  if (file_.save())
    debug("[QuestTracker] saved local cache player={} missions={} autoTrack={} autoUntrack={}", key_, missions_.size(),
          isOn(kAutoTrack), isOn(kAutoUntrack));
}

void TrackedMissions::store() {
  List entries;
  // The order of the four fields has to match what the constructor reads: id, name, description,
  // quest id.
  for (const TrackedMission& mission : missions_)
    entries.push_back(List{mission.missionId, mission.name, mission.description, mission.questId});
  file_.change()[key_] = std::move(entries);
}

request::SendQuestTracker TrackedMissions::request() const {
  request::SendQuestTracker request{
      {}, isOn(kAutoTrack), isOn(kAutoUntrack), static_cast<std::uint8_t>(randomBytes(1)[0])};
  // The loaded list may repeat an id, so repeats are dropped here. Missions beyond the first 255
  // different ids stay in the list and the file but are not sent.
  for (const TrackedMission& mission : missions_)
    if (request.missionIds.size() < kMostSent && std::ranges::count(request.missionIds, mission.missionId) == 0)
      request.missionIds.push_back(mission.missionId);
  debug("[QuestTracker] sending 0xD0 payload count={} autoTrack={} autoUntrack={} extra=0x{:02X}",
        request.missionIds.size(), request.autoTrackNewQuests, request.autoUntrackCompleted, request.random);
  return request;
}

}  // namespace qn::game_questlog
