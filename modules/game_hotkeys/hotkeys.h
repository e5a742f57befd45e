#pragma once

#include "modules/modulelib/controller.h"

namespace qn {

/// The hotkeys as scripts know them: they take blocks and ask the key filter here. Modules ask hotkeyBlocks().
class Hotkeys : public Controller {
  OBJECT(Hotkeys)
 protected:
  void onInit() override;
  void onTerminate() override;
};

}  // namespace qn
