/*
 * Reads enum member names, and their values by position, out of a function name that the compiler
 * wrote.
 */
#include "engine/protocol/enum_names.h"

namespace qn::detail {

// "... Values = {qn::Skull::None, (qn::Skull)9}]" by one compiler, "... Values = <qn::Skull::None, ...>]" by another.
std::vector<EnumName> parseEnumNames(std::string_view listing, bool flags) {
  std::vector<EnumName> names;
  // Skips " = " and the opening bracket, four characters in all.
  listing.remove_prefix(listing.rfind(" = ") + 4);
  for (std::int64_t i = 0; !listing.empty(); ++i) {
    const std::size_t end = listing.find_first_of(",}>");
    const std::string_view member = listing.substr(0, end);
    // A cast marks a value without a member. It is left out, but i still counts it, so later
    // values stay right.
    if (member.find('(') == member.npos)
      names.push_back({member.substr(member.rfind(':') + 1), flags ? std::int64_t{1} << i : i});
    if (end == listing.npos || listing[end] != ',') break;
    listing.remove_prefix(end + 2);
  }
  return names;
}

}  // namespace qn::detail
