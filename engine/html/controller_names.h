#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/base/object.h"

namespace qn {

/// Checks the names behind "self" in a template's code. A misspelt one would only read as nil, or fail at some later
/// click.
class ControllerNames {
 public:
  void noteIn(std::string_view code, const std::string& source);
  /// Warns of each that the controller does not have and the template does not assign, once.
  void check(const Object* controller);

 private:
  std::map<std::string, std::string> read_;  // each with the place of its first use
  std::set<std::string> settled_;
};

}  // namespace qn
