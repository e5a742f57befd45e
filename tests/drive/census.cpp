/*
 * Sorts the objects that Census still knows as living into kinds and counts them by a telling
 * name. The dynamic type decides the kind, and objects of no listed kind are passed over. Two
 * counts taken at different times can be compared to see what stayed behind.
 */
#include "tests/drive/census.h"

#include <boost/core/demangle.hpp>

#include "engine/base/census.h"
#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/graphics/image.h"
#include "engine/toolkit/widget.h"

namespace qn {

namespace {

constexpr int kLargestKept = 256 * 256;  // pixels: a picture with more must not outlast its use

// A destroyed widget that is still listed gets its own name, so it is counted apart from those in
// use.
std::string nameOf(const Widget& widget) {
  const std::string style(widget.styleName().empty() ? widget.classOf().name().text() : widget.styleName());
  return widget.isDestroyed() ? style + " (destroyed)" : style;
}

std::string nameOf(std::source_location place) {
  const std::string_view file = place.file_name();
  const std::size_t folder = file.rfind('/', file.rfind('/') - 1);
  return fmt::format("{}:{}", file.substr(folder + 1), place.line());
}

}  // namespace

std::map<std::string, std::map<std::string, int>> takeCensus() {
  // Every kind is entered beforehand, so one without objects is present and empty.
  std::map<std::string, std::map<std::string, int>> counts{
      {"widgets", {}}, {"handlers", {}}, {"timers", {}}, {"pictures", {}}, {"largePictures", {}}};
  for (const auto& [counted, place] : Census::living()) {
    if (const auto* widget = dynamic_cast<const Widget*>(counted)) {
      ++counts["widgets"][nameOf(*widget)];
    } else if (const auto* slot = dynamic_cast<const Slot*>(counted); slot && slot->isConnected()) {
      // The type of a handler names the function in which it was written.
      const std::string type = boost::core::demangle(typeid(*slot).name());
      if (type.find("practice::") == std::string::npos) ++counts["handlers"][type];
    } else if (dynamic_cast<const Event*>(counted)) {
      const std::string_view file = place.file_name();
      if (file.find("practice/") == file.npos && file.find("tests/drive/") == file.npos)
        ++counts["timers"][nameOf(place)];
    } else if (const auto* image = dynamic_cast<const Image*>(counted)) {
      // A picture of exactly 256 by 256 still counts as small.
      const bool isLarge = image->size().width * image->size().height > kLargestKept;
      ++counts[isLarge ? "largePictures" : "pictures"][image->path()];
    }
  }
  return counts;
}

}  // namespace qn
