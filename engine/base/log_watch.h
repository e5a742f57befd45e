#pragma once

#include "engine/base/log.h"

namespace qn {

/// Hears every warning and error, whoever has the log's hook: for the check of tests (test_log.h).
inline void (*logWatcher)(const Log::Line&) = nullptr;

}  // namespace qn
