#pragma once

#include <string>

#include "modules/modulelib/controller.h"

namespace qn {

/// The chat.
class Console : public Controller {
  OBJECT(Console)
 public:
  /// Puts a text into the input, with the cursor at its end.
  virtual void setTextEditText(const std::string& text) = 0;
  /// Sends a line as if the player had written it into the current tab.
  virtual void sendMessage(const std::string& text) = 0;
};

}  // namespace qn
