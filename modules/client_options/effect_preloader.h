#pragma once

#include "engine/base/object.h"

namespace qn::client_options {

/// Makes the pictures of the game's effects between frames, one effect at a time, so that the first great spell of a
/// fight finds them ready. It stops when it is through, or destroyed.
class EffectPreloader : public Object {
 public:
  EffectPreloader();

 private:
  /// The first effect from this id on.
  void prepareSoon(int id);
};

}  // namespace qn::client_options
