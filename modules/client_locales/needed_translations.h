#pragma once

#include <span>
#include <string_view>

namespace qn::client_locales {

/// The English texts that every language should have, in dictionary order. The build gathers them from the
/// sources: see tools/texts.
std::span<const std::string_view> neededTranslations();

}  // namespace qn::client_locales
