#pragma once

#include "engine/base/log.h"

namespace qn {

/// Hears every warning and error, whoever has the log's hook: for the check of tests (test_log.h).
inline void (*logWatcher)(const Log::Line&) = nullptr;

/// Asked about every line before it is written; false leaves it out. For who runs the code of others and shows its
/// errors.
inline std::function<bool(const Log::Line&)> logGate;

}  // namespace qn
