#pragma once

#include <string>
#include <system_error>
#include <vector>

#include "engine/base/signal.h"

namespace qn {

/// A file could not be written for a reason that only the player can remove, such as a full disk. Gives the folder and
/// that reason.
Signal<"onDiskRefused", const std::string&>& diskRefused();
/// What it gave last, for those who come later than the start; empty when nothing was refused.
const std::string& lastDiskRefusal();

/// A damaged file was set aside, and what it kept begins anew.
Signal<"onFileSetAside">& fileSetAside();
/// The new places of those that nobody has taken yet.
std::vector<std::string> takeFilesSetAside();
/// Only on the event loop's thread.
void reportSetAside(const std::string& place);

/// Logs it, and raises diskRefused where that applies. Only on the event loop's thread.
void reportWriteFailure(const std::string& place, std::error_code failure);

/// From any thread: writes a file whole, and has the event loop report a failure.
bool writeInBackground(const std::string& place, std::string_view content);

}  // namespace qn
