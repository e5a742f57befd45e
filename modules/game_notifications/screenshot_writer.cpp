/*
 * Gives each picture a free name, has it encoded and written on a thread of its own, and reports
 * the outcome from a timer. The threads get a picture and a place and return an error code; the
 * map of futures is left to write() and collect(). The timer runs as long as the map has entries.
 */
#include "modules/game_notifications/screenshot_writer.h"

#include <filesystem>

#include "engine/base/text.h"
#include "engine/system/files.h"

namespace qn::game_notifications {
namespace {

constexpr int kBetweenLooks = 50;  // polling interval, milliseconds

std::error_code encodeAndWrite(Picture picture, const std::string& place) {
  if (place.empty() || picture.rgba.empty()) return std::make_error_code(std::errc::invalid_argument);
  // Every fourth byte, from 3 on, is alpha; at 255 the picture is opaque.
  for (std::size_t alpha = 3; alpha < picture.rgba.size(); alpha += 4) picture.rgba[alpha] = 255;
  const std::string file = writePng(picture);
  if (file.empty()) return std::make_error_code(std::errc::not_enough_memory);
  std::error_code failure;
  std::filesystem::create_directories(std::filesystem::path(place).parent_path(), failure);
  return failure ? failure : tryWriteWhole(place, file);
}

}  // namespace

void ScreenshotWriter::write(Picture picture, std::string path) {
  constexpr std::string_view kEnding = ".png";
  if (!toLower(path).ends_with(kEnding)) path += kEnding;
  const DiskFolder& folder = Files::the().written();
  const std::string stem = path.substr(0, path.size() - kEnding.size());
  // A file still being written may not be on disk yet, so the map is asked too. With shot.png
  // taken, shot_2.png is tried next.
  for (int number = 2; folder.exists(path) || writing_.contains(path); ++number)
    path = stem + "_" + std::to_string(number) + ".png";
  writing_[path] = std::async(std::launch::async, encodeAndWrite, std::move(picture), folder.placeOf(path));
  if (!collecting_)
    collecting_ = cycleEvent(
        this, [this] { collect(); }, kBetweenLooks);
}

void ScreenshotWriter::collect() {
  const auto ready = std::ranges::find_if(writing_, [](const auto& entry) {
    return entry.second.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  });
  if (ready == writing_.end()) return;
  auto done = writing_.extract(ready);
  // With collecting_ null again, the next write() starts a new timer.
  if (writing_.empty()) std::exchange(collecting_, nullptr)->cancel();
  const std::error_code failure = done.mapped().get();
  finished(done.key(), failure ? failure.message() : "");
}

}  // namespace qn::game_notifications
