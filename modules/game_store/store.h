#pragma once

#include <string>

#include "modules/modulelib/controller.h"

namespace qn {

/// The store, in which coins buy the server's offers.
class Store : public Controller {
  OBJECT(Store)
 public:
  virtual void show() = 0;
  virtual void hide() = 0;
  virtual void toggle() = 0;
  /// Shows it, and opens a category and then one inside it as soon as the server has named them. It goes only as far
  /// as the names exist.
  virtual void showCategory(const std::string& category, const std::string& subCategory) = 0;
};

}  // namespace qn
