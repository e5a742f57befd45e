#pragma once

#include <string>

namespace qn::client_background {

/// Which program this is, in four lines: name and version, revision, day, and what built it.
std::string versionText(const std::string& name);

}  // namespace qn::client_background
