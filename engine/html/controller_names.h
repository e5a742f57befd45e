#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/base/object.h"

namespace qn {

/// The names behind "self" in a template's code. A misspelt one would only read as nothing, or fail at some later
/// click.
class ControllerNames {
 public:
  void noteIn(std::string_view code, const std::string& source);
  /// Warns of each that the controller does not have and the template does not assign, once.
  void check(const Object* controller);

 private:
  std::map<std::string, std::string> read_;  // and where at first
  std::set<std::string> settled_;
};

}  // namespace qn
