/*
 * Keeps a small file for each set that is being started, with the process id and the time in
 * seconds. The constructor writes it and the destructor removes it; isLeftBy() judges one that is
 * still there by whether its writer lives and how long ago it began.
 */
#include "mods/game_bot/start_mark.h"

#include <signal.h>
#include <unistd.h>

#include "engine/base/clock.h"
#include "engine/base/convert.h"
#include "engine/system/files.h"
#include "mods/game_bot/set_folder.h"

namespace qn::game_bot {

namespace {

const std::string kFolder = "/bot.starting";  // beside the sets, where it is not offered as one
constexpr std::int64_t kLongestStart = 60;    // seconds; who has started for longer hangs

std::string pathOf(const std::string& setName) { return kFolder + "/" + setName; }

}  // namespace

StartMark::StartMark(std::string setName) : setName_(std::move(setName)) {
  const DiskFolder& disk = Files::the().written();
  disk.makeFolder(kFolder);
  disk.write(pathOf(setName_), fmt::format("{} {}", ::getpid(), unixTime()), Durability::Unsynced);
}

bool StartMark::isLeftBy(const std::string& setName) {
  const auto text = isSetName(setName) ? Files::the().written().read(pathOf(setName)) : std::nullopt;
  if (!text) return false;
  const std::vector<std::string_view> parts = split(*text, ' ');
  const auto process = toNumber(parts.front()), since = toNumber(parts.back());
  // A mark that cannot be understood counts as left behind.
  if (!process || !since) return true;
  const auto id = static_cast<pid_t>(*process);
  // Signal 0 sends nothing and just tests whether the process exists. Zero and negative ids would
  // address groups of processes. The own id means that an earlier process had the same number, or
  // that this client left the mark itself.
  const bool isOthers = id > 0 && id != ::getpid() && ::kill(id, 0) == 0;
  return !isOthers || static_cast<double>(unixTime()) - *since > kLongestStart;
}

void StartMark::forget(const std::string& setName) {
  if (isSetName(setName)) Files::the().written().removeFile(pathOf(setName));
}

}  // namespace qn::game_bot
