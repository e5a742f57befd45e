/*
 * Turns a place into text and back; missing or unreadable parts read as 0.
 */
#include "engine/protocol/records.h"

#include <fmt/format.h>

namespace qn {

std::string Position::text() const { return fmt::format("{},{},{}", x, y, z); }

Position Position::parse(std::string_view text) {
  const auto parts = split(text, ',');
  // Clamped before the casts, because converting a double beyond an integer's range is undefined.
  const auto part = [&](std::size_t i, double highest) {
    return i < parts.size() ? std::clamp(toNumber(parts[i]).value_or(0), 0.0, highest) : 0;
  };
  return {static_cast<std::uint16_t>(part(0, 0xFFFF)), static_cast<std::uint16_t>(part(1, 0xFFFF)),
          static_cast<std::uint8_t>(part(2, 0xFF))};
}

}  // namespace qn
