#pragma once

#include <bitset>

#include "engine/protocol/features.h"

namespace qn {

/// The version and features that decide which messages and fields exist between one client and its server.
struct Dialect {
  int version = 860;
  std::bitset<256> features;

  bool has(Feature feature) const { return features.test(static_cast<std::size_t>(feature)); }
  void set(Feature feature, bool on = true) { features.set(static_cast<std::size_t>(feature), on); }

  /// What a client of this version speaks; nothing stays from the version before.
  static Dialect of(int clientVersion);
  /// Version 860 without any feature.
  static const Dialect& plain();
};

}  // namespace qn
