#pragma once

#include <string>
#include <vector>

namespace qn::game_compendium {

/// Untrusted HTML without scripts, bindings and local pictures, with bullets before the items of its lists. It takes
/// linear time for any input.
///
/// The addresses of its web links are added to `links`, and each link calls openContentLink with its place there,
/// from 1. Without a list no link leads anywhere.
std::string sanitizeHtml(std::string_view html, std::vector<std::string>* links);

}  // namespace qn::game_compendium
