/*
 * Encodes control and special characters as "%" and two hex digits. Only a leading dot is encoded:
 * ".." becomes "%2E.", which leads to no parent folder.
 */
#include "engine/system/file_name.h"

#include <fmt/format.h>

namespace qn {

std::string fileNameOf(std::string_view text) {
  constexpr std::string_view kSpecial = "/\\:*?\"<>|%";
  std::string name;
  for (char c : text) {
    const bool isPlain = static_cast<unsigned char>(c) >= ' ' && kSpecial.find(c) == kSpecial.npos;
    if (isPlain && (c != '.' || !name.empty()))
      name += c;
    else
      name += fmt::format("%{:02X}", static_cast<unsigned char>(c));
  }
  return name;
}

}  // namespace qn
