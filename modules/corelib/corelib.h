#pragma once

#include "engine/modules/module.h"

namespace qn::corelib {

/// What scripts stand on: the engine's services under their names, and the library for scripts, whose Lua files lie
/// beside this one, one for each family of functions. Loaded before every other module.
///
/// C++ code has its own counterparts: connect, scheduleEvent, tr, and what engine/base offers.
class Corelib : public Module {
  OBJECT(Corelib)
 public:
  void init() override;
};

}  // namespace qn::corelib
