/*
 * Translates between the numbers and enums that the action bars work with and the texts for them
 * in the store, the options and the tooltips. Constant tables indexed by Side or UseType hold the
 * words, so a new enumerator needs its row at the same position. Functions that take a bar's
 * number check it first, then find its side and the side's row. The last part shortens key
 * combinations for display.
 */
#include "modules/game_actionbar/vocabulary.h"

#include <charconv>

#include "engine/base/translation_marker.h"
#include "modules/client_options/options.h"

namespace qn::game_actionbar {
namespace {

using Option = bool ActionBarOptions::*;

/// By Side.
constexpr struct {
  const char* name;
  // Pointers to members, so one row serves both to read the current options and to change a copy
  // handed in. A bar shows when its own option and the side's are both on.
  Option shown, locked, bars[kBarsOfSide];
} kSides[] = {
    {"Bottom",
     &Options::allActionBar13,
     &Options::actionBarBottomLocked,
     {&Options::actionBarShowBottom1, &Options::actionBarShowBottom2, &Options::actionBarShowBottom3}},
    {"Left",
     &Options::allActionBar46,
     &Options::actionBarLeftLocked,
     {&Options::actionBarShowLeft1, &Options::actionBarShowLeft2, &Options::actionBarShowLeft3}},
    {"Right",
     &Options::allActionBar79,
     &Options::actionBarRightLocked,
     {&Options::actionBarShowRight1, &Options::actionBarShowRight2, &Options::actionBarShowRight3}},
};

// The check has to come before sideOf(), which answers Bottom for numbers outside 4 to 9. Bar 0
// would also give ownOption() the index (0 - 1) % 3 = -1, outside the table.
bool isBar(int bar) { return bar >= 1 && bar <= kBars; }
const auto& optionsOf(Side side) { return kSides[static_cast<int>(side)]; }
// Bar 5 is on the left, and (5 - 1) % 3 = 1 picks the second of its three options. The bar must be
// 1 to 9.
Option ownOption(int bar) { return optionsOf(sideOf(bar)).bars[(bar - 1) % kBarsOfSide]; }

/// By UseType.
constexpr std::string_view kUseTypes[] = {
    "",    "UseOnYourself", "UseOnTarget",    "SelectUseTarget", "Equip",
    "Use", "chatText",      "passiveAbility", "specialAction",   "UseAtCursorPosition"};

constexpr PassiveAbility kPassives[] = {{1, "Gift of Life", "/images/game/spells/passiveability-icons-32x32"}};

constexpr std::string_view kBlockedKeys[] = {"Up",    "Left",   "Right", "Down", "NEnd",  "NDown", "NPgDown",
                                             "NLeft", "NRight", "NHome", "NUp",  "NPgUp", "Alt+F4"};

/// By UseType.
constexpr const char* kUseTypesTip[] = {nullptr,
                                        N_("Use %s on Yourself"),
                                        N_("Use %s on Attack Target"),
                                        N_("Use %s with Crosshair"),
                                        "%s %s",
                                        N_("Use %s"),
                                        nullptr,
                                        nullptr,
                                        nullptr,
                                        N_("Use %s at Cursor Position")};

constexpr std::pair<const char*, const char*> kShortKeys[] = {
    {"Escape", "Esc"},    {"Insert", "Ins"},        {"Delete", "Del"},         {"PageUp", "PgUp"},
    {"PageDown", "PgDn"}, {"Ctrl+PageUp", "CPgUp"}, {"Shift+PageUp", "SPgUp"}, {"Alt+PageUp", "APgUp"},
    {"Num+Plus", "N+"},   {"Num+Enter", "NEnter"},  {"HalfQuote", "'"},        {"Num+/", "N/"},
    {"Num+*", "N*"},      {"Num+-", "N-"},          {"Num+,", "N,"},           {"Mouse4", "MB4"},
    {"Mouse5", "MB5"},    {"MouseUp", "MUp"},       {"MouseDown", "MDown"},
};

// The whole text has to be one number that fits an int: "17" gives 17, while "", "17x" and an
// overflow give none. A minus sign is accepted.
std::optional<int> digitsOf(std::string_view text) {
  int number = 0;
  const auto [end, failure] = std::from_chars(text.data(), text.data() + text.size(), number);
  return failure == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}  // namespace

// Splits at the first point, so "3.1.7" fails because "1.7" is no whole number. The range is not
// checked: "12.99" gives a SlotId, and exists() tells that there is no such slot.
std::optional<SlotId> SlotId::ofText(std::string_view text) {
  const std::size_t point = text.find('.');
  if (point == text.npos) return {};
  const auto bar = digitsOf(text.substr(0, point)), slot = digitsOf(text.substr(point + 1));
  return bar && slot ? std::optional(SlotId{*bar, *slot}) : std::nullopt;
}

const char* sideName(Side side) { return optionsOf(side).name; }
std::string visibilityOption(int bar) { return isBar(bar) ? optionName(ownOption(bar)) : ""; }
bool isBarShown(int bar) { return isBar(bar) && options().*optionsOf(sideOf(bar)).shown && options().*ownOption(bar); }
// The lock belongs to the side, so its three bars are locked together.
bool isBarLocked(int bar) { return isBar(bar) && options().*optionsOf(sideOf(bar)).locked; }
void setSideLocked(Side side, bool locked) { setOption(optionsOf(side).locked, locked); }

void setBarShown(int bar, bool shown) {
  if (!isBar(bar)) return;
  // Hiding a bar leaves the side's option alone, since the other two bars depend on it too.
  changeOptions([=](Options& options) {
    options.*ownOption(bar) = shown;
    if (shown) options.*optionsOf(sideOf(bar)).shown = true;
  });
}

std::string_view useTypeName(UseType type) {
  const auto index = static_cast<std::size_t>(type);
  return index < std::size(kUseTypes) ? kUseTypes[index] : "";
}

UseType itemUseOf(const Value& stored) {
  using enum UseType;
  // A number may be stored as text: "2" becomes 2 and so UseOnTarget. Other text becomes 0, which
  // matches none of the uses below, so "Juggle" ends up as Use.
  const double number = stored.isText() ? toNumber(stored.text()).value_or(0) : stored.number();
  // Just the uses of an item are compared. "chatText" or 6 names another kind of action and falls
  // through to Use.
  for (const UseType use : {UseOnYourself, UseOnTarget, SelectUseTarget, Equip, UseAtCursorPosition})
    if (stored.text() == useTypeName(use) || number == static_cast<int>(use)) return use;
  return Use;
}

// The caller fills in the placeholders: one %s, or two for Equip. Null also comes back for a
// number outside the table.
const char* useTypeTip(UseType type) {
  const auto index = static_cast<std::size_t>(type);
  return index < std::size(kUseTypesTip) ? kUseTypesTip[index] : nullptr;
}

std::span<const PassiveAbility> passiveAbilities() { return kPassives; }

// The pointer leads into the constant table, so it stays valid and must not be freed. An unknown
// id gives null.
const PassiveAbility* passiveAbility(int id) {
  const auto* found = std::ranges::find(kPassives, id, &PassiveAbility::id);
  return found == std::end(kPassives) ? nullptr : found;
}

std::span<const std::string_view> blockedKeys() { return kBlockedKeys; }

const std::map<std::string, std::string>& hotkeyShortcuts() {
  // Built at the first call and not deleted, so the returned reference stays valid until the
  // program ends.
  static const auto* all = [] {
    auto* shortcuts = new std::map<std::string, std::string>(std::begin(kShortKeys), std::end(kShortKeys));
    for (int number = 1; number <= 12; ++number) {
      const std::string key = "F" + std::to_string(number);
      shortcuts->emplace("Ctrl+" + key, "C" + key);
      shortcuts->emplace("Shift+" + key, "S" + key);
    }
    return shortcuts;
  }();
  return *all;
}

std::string translateDisplayHotkey(const std::string& combo) {
  constexpr std::size_t kMost = 5;
  const auto shortOf = [](const std::string& key) {
    const auto found = hotkeyShortcuts().find(key);
    return found == hotkeyShortcuts().end() ? key : found->second;
  };
  // A listed short form is taken even if it is longer than kMost, as "NEnter" for "Num+Enter".
  // Combinations of up to five characters, such as "Alt+F", stay whole.
  if (std::string whole = shortOf(combo); whole != combo || combo.size() <= kMost) return whole;
  // Of a modifier and of the number pad, the first letter tells enough.
  std::string key = combo, letters;
  // Each part is tried once and in this order: "Ctrl+Shift+A" becomes "CSA", and "Numpad7" becomes
  // "N7".
  for (const std::string part : {"Ctrl+", "Alt+", "Shift+", "Numpad"}) {
    if (!key.starts_with(part)) continue;
    letters += part[0];
    key.erase(0, part.size());
  }
  const std::string label = letters + shortOf(key);
  // "Ctrl+Shift+PageDown" gives "CSPgDn", which is one too long, and so shows as "...own". The
  // combination has more than five characters here, so its last three exist.
  return label.size() > kMost ? "..." + combo.substr(combo.size() - 3) : label;
}

}  // namespace qn::game_actionbar
