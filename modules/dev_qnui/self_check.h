#pragma once

#include <string>
#include <vector>

namespace qn::dev_qnui {

class StatusLine;

/// Runs the tools' rules against known answers, on objects of its own, and gives what failed. Its last check leaves
/// the failure to read a file on the status line.
std::vector<std::string> runSelfCheck(StatusLine& status);

}  // namespace qn::dev_qnui
