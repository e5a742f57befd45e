/*
 * Searches the usual font folders and their subfolders for the file whose name stands earliest in
 * a list, or else for some other font.
 */
#include "engine/graphics/system_font.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <iterator>
#include <vector>

namespace qn {

namespace fs = std::filesystem;

std::string systemFont() {
  std::vector<fs::path> folders = {"/usr/share/fonts", "/usr/local/share/fonts", "/Library/Fonts", "C:/Windows/Fonts"};
  if (const char* home = std::getenv("HOME")) folders.push_back(fs::path(home) / ".local/share/fonts");
  // The better the name stands here, the better it reads.
  static constexpr std::string_view liked[] = {
      "DejaVuSans.ttf", "NotoSans-Regular.ttf", "LiberationSans-Regular.ttf", "Arial.ttf", "arial.ttf", "FreeSans.ttf"};
  std::string best;
  // One more than the six liked names: an unlisted font ranks 6 and is taken once, then only a
  // liked one replaces it.
  std::size_t rank = std::size(liked) + 1;
  for (const fs::path& folder : folders) {
    // A folder that is missing or fails sets this instead of throwing, and the search goes on with
    // the next.
    std::error_code failed;
    for (fs::recursive_directory_iterator file(folder, fs::directory_options::skip_permission_denied, failed), end;
         !failed && file != end; file.increment(failed)) {
      const std::string name = file->path().filename().string();
      if (!name.ends_with(".ttf") && !name.ends_with(".otf")) continue;
      const auto found = static_cast<std::size_t>(std::ranges::find(liked, name) - std::begin(liked));
      if (found >= rank) continue;
      rank = found;
      best = file->path().string();
      if (rank == 0) return best;
    }
  }
  return best;
}

}  // namespace qn
