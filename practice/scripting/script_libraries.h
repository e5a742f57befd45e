#pragma once

#include "practice/game.h"

namespace qn::practice {

/// A new table of global names: Lua's own libraries, `json`, `RawMessage` and the constants.
Value standardGlobals();
/// `db`. A statement that fails is logged and gives nil.
Record databaseLibrary(Database& database);
/// The part of `Game` that only answers questions.
Record gameDataLibrary(Game& game, const DiskFolder& dataFolder);

}  // namespace qn::practice
