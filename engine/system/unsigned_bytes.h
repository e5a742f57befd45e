#pragma once

#include <string>
#include <string_view>

namespace qn {

// A text's bytes in the type that OpenSSL takes.

inline const unsigned char* bytesOf(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}
inline unsigned char* bytesOf(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

}  // namespace qn
