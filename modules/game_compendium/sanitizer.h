#pragma once

#include <string>
#include <vector>

namespace qn::game_compendium {

/// A stranger's HTML without scripts, bindings and local pictures, with marks before the items of its lists. It takes
/// time in proportion to the text, however that is made.
///
/// The addresses of its web links are added to `links`, and each link calls openContentLink with its place there,
/// from 1. Without a list no link leads anywhere.
std::string sanitizeHtml(std::string_view html, std::vector<std::string>* links);

}  // namespace qn::game_compendium
