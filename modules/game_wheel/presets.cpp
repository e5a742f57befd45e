/*
 * Keeps a character's named plans in memory and in his file, where an entry is an export code and
 * a name. load() turns codes into presets, while save() and saveSoon() turn presets back into
 * entries that writeWaiting() puts into the file. The current preset and the one in force are
 * shared pointers beside the list, and the current one may stand outside it until keepCurrent()
 * adds it.
 */
#include "modules/game_wheel/presets.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/system/files.h"
#include "modules/game_wheel/export_code.h"
#include "modules/gamelib/players.h"

namespace qn::game_wheel {

namespace {

constexpr const char* kDefaultName = "Default-Preset";
constexpr std::size_t kShortestName = 2;
constexpr int kRestMs = 1000;

std::vector<int> gemListOf(const WheelState& state) {
  const Vessels vessels = state.vessels();
  return {vessels.begin(), vessels.end()};
}

}  // namespace

Value Preset::asValue() const {
  return Record{{"presetName", toValue(presetName)},
                {"availablePoints", availablePoints},
                {"usedPoints", plan.used()},
                {"pointInvested", toValue(plan.points)},
                {"equipedGems", toValue(equipedGems)}};
}

// Fields that the record lacks keep their defaults. "usedPoints" is not read, since it follows
// from the points placed.
Preset Preset::ofValue(const Value& value) {
  const Record record = fromValue<Record>(value);
  const auto read = [&]<class T>(const char* name, T& into) {
    if (!record.get(name).isNone()) into = fromValue<T>(record.get(name));
  };
  Preset preset;
  read("presetName", preset.presetName);
  read("availablePoints", preset.availablePoints);
  read("pointInvested", preset.plan.points);
  read("equipedGems", preset.equipedGems);
  return preset;
}

// The list

bool Presets::isValidName(const std::string& name) const {
  // The comparison is exact, so names that differ in case are different, though sortByName()
  // ignores case.
  return name.size() >= kShortestName &&
         std::ranges::none_of(list_, [&](const auto& preset) { return preset->presetName == name; });
}

void Presets::add(Preset preset) { current_ = list_.emplace_back(std::make_shared<Preset>(std::move(preset))); }

void Presets::removeCurrent() {
  if (!current_) return;
  std::erase(list_, current_);
  current_ = list_.empty() ? nullptr : list_.front();
}

void Presets::renameCurrent(const std::string& name) {
  if (!current_) return;
  current_->presetName = name;
  keepCurrent();
}

void Presets::sortByName() {
  // False sorts before true, so presets without a name come last. Equal keys keep their order.
  std::ranges::stable_sort(list_, {},
                           [](const auto& preset) { return std::pair(!preset->presetName, toLower(preset->name())); });
}

// The character's own wheel

void Presets::chooseFor(const WheelState& state) {
  if (list_.empty()) return;
  const std::function<bool(const std::shared_ptr<Preset>&)> kRules[] = {
      [&](const auto& preset) { return preset == current_ && preset->equals(state); },
      [&](const auto& preset) { return preset->equals(state); },
      [&](const auto& preset) { return preset == inForce_; },
      [&](const auto& preset) { return preset->plan == state.plan; },
      [&](const auto& preset) { return preset->availablePoints == 0; },  // the default, which has met no wheel yet
  };
  current_ = nullptr;
  for (const auto& fits : kRules)
    if (const auto found = std::ranges::find_if(list_, fits); !current_ && found != list_.end()) current_ = *found;
  // The number starts at 2: "Default-Preset", then "Default-Preset 2", then 3. The preset is not
  // listed until putInForce() or renameCurrent() does so.
  if (!current_) {
    std::string name = kDefaultName;
    for (int number = 2; !isValidName(name); ++number) name = fmt::format("{} {}", kDefaultName, number);
    current_ = std::make_shared<Preset>(Preset{.presetName = name});
  }
  inForce_ = current_;
}

void Presets::putInForce() {
  keepCurrent();
  inForce_ = current_;
}

void Presets::keepCurrent() {
  // Adds it once; a listed preset stays where it is.
  if (current_ && std::ranges::count(list_, current_) == 0) list_.push_back(current_);
}

void Presets::takeOver(const WheelState& state) {
  if (!current_) return;
  *current_ = {current_->presetName.value_or(kDefaultName), state.totalPoints(), state.plan, gemListOf(state)};
}

void Presets::endGame() {
  // Saved before the list is cleared. The entries need the local player, so he must still be
  // there.
  save();
  list_.clear();
  current_ = inForce_ = nullptr;
  ownGems_.reset();
}

// The file

std::string Presets::codeOf(const Preset& preset) const {
  const LocalPlayer* player = session().localPlayer();
  if (!player) return {};
  // Once the character's gems are known, vesselsOf() matches the ids with them. Until then the ids
  // are taken by position, surplus ones are dropped and missing ones stay empty.
  Vessels gems = kEmptyVessels;
  if (ownGems_)
    gems = vesselsOf(preset.equipedGems, *ownGems_);
  else
    std::copy_n(preset.equipedGems.begin(), std::min(preset.equipedGems.size(), gems.size()), gems.begin());
  // A total below the plan's sum would make a code that cannot be read again.
  const int total = std::max(preset.availablePoints, preset.plan.used());
  // With 0 available and 30 placed the code gets a total of 30.
  return exportCode(wheelVocation(player->vocation()), total, preset.plan, gems);
}

bool Presets::load() {
  // The presets are made anew below, so the current one is found again by its name.
  const std::shared_ptr<Preset> before = std::exchange(current_, nullptr);
  list_.clear();
  const LocalPlayer* player = session().localPlayer();
  if (!player) return false;
  const Vocation vocation = wheelVocation(player->vocation());

  // A save that still waits has to reach the file first, or the reload would bring back older
  // presets.
  writeWaiting();
  file_.reload();
  const bool wasThere = Files::the().exists(file_.path());
  std::vector<StoredPreset> entries = file_->presets;
  if (entries.empty()) entries = {{exportCode(vocation, 0, {}, {}), kDefaultName}};
  for (const auto& [code, name] : entries) {
    const auto shared = readCodeFor(vocation, code.value_or(""));
    // An entry that cannot be read for this vocation is left out.
    if (!shared) continue;
    debug("[WheelPresets] Adding preset '{}' with {} points", name.value_or(""), shared->maxPoints);
    list_.push_back(std::make_shared<Preset>(Preset{name, shared->maxPoints, shared->plan, shared->equipedGems}));
    if (before && !current_ && before->presetName == name) current_ = list_.back();
  }
  return wasThere == Files::the().exists(file_.path());
}

std::vector<StoredPreset> Presets::stored() const {
  std::vector<StoredPreset> entries;
  if (session().localPlayer())
    for (const auto& preset : list_) entries.push_back({codeOf(*preset), preset->presetName});
  return entries;
}

bool Presets::writeWaiting() {
  // Whatever waits is written now, so the timer has nothing left to do.
  if (writing_) std::exchange(writing_, nullptr)->cancel();
  // An empty list is not written either: save() returns false and the file stays as it is.
  if (waiting_.empty()) return false;
  file_.change().presets = std::exchange(waiting_, {});
  return file_.save();
}

bool Presets::save() {
  waiting_ = stored();
  return writeWaiting();
}

void Presets::saveSoon() {
  // The entries are made now and the timer just writes them, so the list may change or be cleared
  // meanwhile. Calls at 0, 300 and 600 ms give one write at about 1600 ms.
  waiting_ = stored();
  if (writing_) writing_->cancel();
  const CodeOwnerScope nobody(nullptr);  // a script that has asked for it may be gone by then
  writing_ = scheduleEvent(
      nullptr, [this] { writeWaiting(); }, kRestMs);
}

}  // namespace qn::game_wheel
