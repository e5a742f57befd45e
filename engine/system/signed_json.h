#pragma once

#include <string>
#include <string_view>

namespace qn {

// A JSON object that proves who wrote it. Its first member is "signature": Ed25519, in Base64, over the object's very
// bytes without that member. A secret is 32 random bytes; a public key is written in Base64.

std::string publicKeyOf(std::string_view secret);
/// The object must have a member.
std::string signJson(std::string_view object, std::string_view secret);
/// False too for a key that is empty or none at all.
bool isJsonSignedBy(std::string_view text, std::string_view publicKey);

}  // namespace qn
