#pragma once

#include <map>
#include <span>
#include <vector>

#include "engine/graphics/image.h"

namespace qn {

/// Pictures of the land from above, by floors 0 to 7, as a client version's data may bring them:
/// "satellite-7-32000-31744-4.png" begins at x 32000, y 31744 and has 4 pixels for each square.
class SatelliteStore {
 public:
  static SatelliteStore& the();

  struct Sheet {
    std::string path;
    int x, y;    // its north-western square
    int detail;  // pixels each square
    Ref<Image> image = {};
    std::optional<Size> pixels = {};

    /// In pixels, without unpacking the picture; 0 for one that cannot be read.
    Size size();
  };

  void clear() { floors_.clear(); }
  /// Learns which pictures the folder has for these floors; a floor that is there already is left alone. They are read
  /// when they are first seen.
  void loadFloors(const std::string& folder, int lowest, int highest);
  /// Whether something is to be seen from this floor: on itself or on a lower one of the surface.
  bool hasView(int floor) const;
  std::span<Sheet> sheets(int floor);

 private:
  std::map<int, std::vector<Sheet>> floors_;
};

}  // namespace qn
