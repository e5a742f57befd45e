#pragma once

#include "engine/modules/module.h"

namespace qn::corelib {

/// The scripts' standard library: the engine's services under their names, and the Lua files beside this one, one for
/// each family of functions. Loaded before every other module.
///
/// C++ code has its own counterparts: connect, scheduleEvent, tr, and what engine/base offers.
class Corelib : public Module {
  OBJECT(Corelib)
 public:
  void init() override;
};

}  // namespace qn::corelib
