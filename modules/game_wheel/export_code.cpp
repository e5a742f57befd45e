/*
 * Packs a wheel plan into a short shareable text and reads it back. Writing and reading both walk
 * kExportOrder, which is what keeps each slice's points at the same byte on both ways. readCodeFor
 * checks the vocation prefix before it hands the rest to readCode, and faultOfCode runs that same
 * reading to choose a message, so the two cannot disagree on what is valid.
 */
#include "modules/game_wheel/export_code.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/system/data.h"
#include "modules/gamelib/players.h"

namespace qn::game_wheel {

namespace {

// The place in this list is the byte's place and the value is the slice id: 17 stands at index 10,
// so its points are byte 12, after the two of the total. A changed order would make codes already
// shared or saved read as other plans.
constexpr int kExportOrder[kSlices] = {15, 14, 9,  13, 8,  3,  7,  2,  1,   //
                                       16, 17, 10, 18, 11, 4,  12, 5,  6,   //
                                       22, 23, 28, 24, 29, 34, 30, 35, 36,  //
                                       21, 20, 27, 19, 26, 33, 32, 25, 31};
// Marks an empty vessel, which leaves 0 to 254 for gem ids.
constexpr int kNoGemByte = 255;

}  // namespace

std::string exportCode(Vocation vocation, int total, const Plan& plan, const Vessels& gems) {
  // Two bytes hold no more than 65535. A total of 0x1234 is written as 0x34, then 0x12.
  total = std::clamp(total, 0, 0xFFFF);
  std::string bytes{static_cast<char>(total & 0xFF), static_cast<char>(total >> 8)};
  for (int id : kExportOrder) bytes += static_cast<char>(plan[id]);
  for (int id : gems) bytes += static_cast<char>(id >= 0 && id < kNoGemByte ? id : kNoGemByte);
  return vocationCode(vocation) + base64Encode(bytes);
}

std::optional<SharedPlan> readCode(std::string_view base64, std::optional<int> cap) {
  // Codes in the URL-safe alphabet are accepted too.
  std::string standard = replaceAll(replaceAll(base64, "-", "+"), "_", "/");
  // Puts back dropped padding: 6 characters get two signs, and 8 get none thanks to the outer
  // remainder.
  standard.append((4 - standard.size() % 4) % 4, '=');
  const auto decoded = base64Decode(standard);
  if (!decoded) debug("[WheelOfDestiny.onImportConfig]: Invalid base64 string: {}", standard);
  if (!decoded || decoded->size() < 2) return {};

  // Unsigned bytes are needed because char may be signed, and 0xFF would then read as -1 and not
  // match kNoGemByte.
  const std::vector<std::uint8_t> bytes(decoded->begin(), decoded->end());
  SharedPlan shared;
  shared.maxPoints = bytes[0] | bytes[1] << 8;
  auto next = bytes.begin() + 2;
  for (int id : kExportOrder) {
    // A code may end early; the slices it does not reach get no points.
    const int points = next == bytes.end() ? 0 : *next++;
    // Slices are served in export order until the cap is used up: with a cap of 51 and 50 points
    // spent, a slice of 2 gets 1.
    shared.plan.set(id, cap ? std::min(points, std::max(*cap - shared.plan.used(), 0)) : points);
  }
  for (; next != bytes.end(); ++next) shared.equipedGems.push_back(*next == kNoGemByte ? kNoGem : *next);
  if (shared.equipedGems.size() < kDomains) shared.equipedGems.resize(kDomains, kNoGem);
  // Compares the points left after the cut, not those written in the code.
  if (shared.plan.used() > shared.maxPoints) return {};
  return shared;
}

std::optional<SharedPlan> readCodeFor(Vocation vocation, std::string_view code, std::optional<int> cap) {
  if (code.substr(0, kPrefixLength) != vocationCode(vocation) || code.size() <= kPrefixLength) return {};
  return readCode(code.substr(kPrefixLength), cap);
}

std::string faultOfCode(Vocation vocation, std::string_view code, std::optional<int> cap) {
  if (readCodeFor(vocation, code, cap)) return {};
  // The vocation is blamed only when something follows the prefix; a bare foreign prefix gets the
  // general message.
  return code.size() > kPrefixLength && code.substr(0, kPrefixLength) != vocationCode(vocation)
             ? N_("Export code does not match the character's vocation.")
             : N_("Export code does not match a valid Wheel of Destiny.");
}

}  // namespace qn::game_wheel
