#pragma once

#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

namespace qn {

struct EnumName {
  std::string_view name;
  std::int64_t value;
};

namespace detail {

std::vector<EnumName> parseEnumNames(std::string_view listing, bool flags);

// The compiler writes the members' names into the function's name.
template <class E, E... Values>
const char* enumListing() {
  return __PRETTY_FUNCTION__;
}

}  // namespace detail

/// The members of an enum with the names that the code gives them: scripts see the same ones. An enum of one byte is
/// looked through from 0 to 255, a larger one for single bits.
template <class E>
const std::vector<EnumName>& enumNames() {
  static constexpr bool flags = sizeof(E) > 1;
  static const std::vector<EnumName> names = []<std::size_t... I>(std::index_sequence<I...>) {
    return detail::parseEnumNames(
        detail::enumListing<E, static_cast<E>(flags ? std::uint64_t{1} << I : std::uint64_t{I})...>(), flags);
  }
  (std::make_index_sequence < flags ? sizeof(E) * 8 : 256 > ());
  return names;
}

/// The member's name, or an empty text.
template <class E>
std::string_view enumName(E value) {
  for (const EnumName& member : enumNames<E>())
    if (member.value == static_cast<std::int64_t>(value)) return member.name;
  return {};
}

}  // namespace qn
