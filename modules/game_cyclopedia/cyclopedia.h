#pragma once

#include <string>

#include "modules/modulelib/controller.h"

namespace qn {

/// The encyclopaedia of the game.
class Cyclopedia : public Controller {
  OBJECT(Cyclopedia)
 public:
  /// Opens its window on a tab, such as "map", or closes it.
  virtual void toggle(const std::string& tab) = 0;
  /// Opens its window on a tab, or turns to that tab.
  virtual void show(const std::string& tab) = 0;
};

}  // namespace qn
