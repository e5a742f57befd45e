/*
 * Turns amounts, times, offer states and vocations into the texts of the market. The functions
 * keep no state and rest on constant tables, which are read by position or searched for the first
 * entry that fits. State texts come out translated; detail and vocation names stay English for the
 * caller to translate.
 */
#include "modules/game_market/wording.h"

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/market_terms.h"

namespace qn::game_market {
namespace {

// The position counts: detail 1 is Armor at index 0, detail 15 is Weight at index 14. A name put
// in between would shift those after it. N_ only marks a text for translation.
constexpr const char* kDetailNames[] = {N_("Armor: "),
                                        N_("Attack: "),
                                        N_("Container: "),
                                        N_("Defense: "),
                                        N_("Description: "),
                                        N_("Use Time: "),
                                        N_("Combat: "),
                                        N_("Min Level: "),
                                        N_("Min Magic Level: "),
                                        N_("Vocation: "),
                                        N_("Rune: "),
                                        N_("Ability: "),
                                        N_("Charges: "),
                                        N_("Weapon Type: "),
                                        N_("Weight: "),
                                        N_("Augment: "),
                                        N_("Imbuing Slots: "),
                                        N_("Magic Shield: "),
                                        N_("Cleave: "),
                                        N_("Reflection: "),
                                        N_("Perfect Show: "),
                                        N_("Upgrade Classification: "),
                                        N_("Tier: "),
                                        N_("Elemental Bond: "),
                                        N_("Mantra: "),
                                        N_("Imbuement Effect: ")};

// The ids leave a gap from 6 to 10, so they are searched and not used as an index.
constexpr std::pair<int, const char*> kVocations[] = {
    {0, "None"},         {1, "Knight"},        {2, "Paladin"},        {3, "Sorcerer"},         {4, "Druid"},
    {5, "Monk"},         {11, "Elite Knight"}, {12, "Royal Paladin"}, {13, "Master Sorcerer"}, {14, "Elder Druid"},
    {15, "Exalted Monk"}};

// Largest first, as convertLongGold takes the first that fits: with K in front, 2,000,000 would
// become 2000.0K.
constexpr std::pair<double, char> kMagnitudes[] = {{1e9, 'B'}, {1e6, 'M'}, {1e3, 'K'}};

}  // namespace

std::string convertGold(std::int64_t amount, bool showSign) {
  return (showSign && amount > 0 ? "+" : "") + groupThousands(amount);
}

std::string convertLongGold(double amount) {
  for (const auto& [least, suffix] : kMagnitudes)
    if (amount >= least) return fmt::format("{:.1f}{}", amount / least, suffix);
  // Below 1000, which includes negative amounts, there is no suffix.
  return numberText(amount);
}

std::string offerTime(std::uint32_t timestamp) { return formatLocalTime(timestamp, "%Y-%m-%d, %H:%M:%S").value_or(""); }

std::string countedName(std::int64_t count, std::string_view name) {
  return fmt::format("{}x{} {}", groupThousands(count), count > 65'000 ? "+" : "", name);
}

std::string stateText(std::uint8_t state) {
  // It shares its text with the table's last entry. Other numbers are an index: 2 gives Expired,
  // and one past the end gives an empty text.
  if (MarketOfferState{state} == MarketOfferState::AcceptedEx) return tr("Accepted");
  return state < std::size(kOfferStates) ? tr(kOfferStates[state]) : "";
}

std::span<const char* const> detailNames() { return kDetailNames; }

std::string translateWheelVocation(std::optional<int> vocationId) {
  // No id counts as 0 and gives None; 7 lies in the gap and gives Unknown.
  for (const auto& [id, name] : kVocations)
    if (id == vocationId.value_or(0)) return name;
  return "Unknown";
}

std::string withColoredPart(const std::string& whole, const std::string& text, const std::string& color) {
  // Compared in lower case but cut from the original, so its capitals stay: "sword" in "Fire
  // Sword" with red gives "Fire {red,Sword}". The offset fits both only while toLower keeps the
  // length.
  const std::size_t at = toLower(whole).find(toLower(text));
  if (at == whole.npos) return whole;
  return fmt::format("{}{{{},{}}}{}", whole.substr(0, at), color, whole.substr(at, text.size()),
                     whole.substr(at + text.size()));
}

}  // namespace qn::game_market
