#pragma once

#include <span>
#include <string>

namespace qn {

/// The client versions whose servers one can log in to, from the oldest to the newest: 860 stands for 8.60.
std::span<const int> supportedClientVersions();

/// The program's name as players read it, with the version that they play.
std::string programName(int version);
/// Gives the window the program's name as its title again.
void resetWindowTitle();

}  // namespace qn
