/*
 * Keeps one table, indexed by key number, with each key's constant for scripts and name for
 * people, and turns combinations into text and back. A typed text is split, its pieces are looked
 * up and gathered into a KeyPress, and comboText writes that in one order and spelling; a key
 * event goes to comboText directly. nameKeysFor changes the shared table and commandPrimary, so a
 * text made before that call can differ from one made after it.
 */
#include "engine/graphics/keys.h"

#include <array>

#include "engine/base/text.h"

namespace qn {

namespace {

struct Names {
  std::string constant, name;
};
using Table = std::array<Names, LastKey + 1>;

// Entries that nothing fills keep empty texts. Entry 0 is one of them, and the lookups below use
// it for numbers out of range.
Table makeTable() {
  Table table;
  const auto both = [&](int key, std::string name) { table[static_cast<std::size_t>(key)] = {name, name}; };
  for (char c = '0'; c <= '9'; ++c) both(c, {c});
  for (char c = 'A'; c <= 'Z'; ++c) both(c, {c});
  // On the keys of other countries
  for (int c = 0xA1; c <= 0xFF; ++c) {
    // Where toUpper changes a character, its name lands on the capital's entry. The index goes
    // through unsigned char because char may be signed, and a negative value would become a huge
    // index.
    const std::string name = toUpper(std::string(1, static_cast<char>(c)));
    both(static_cast<unsigned char>(name[0]), name);
  }
  for (int i = 0; i < 12; ++i) both(KeyF1 + i, "F" + std::to_string(i + 1));
  for (int i = 0; i < 10; ++i) both(KeyNumpad0 + i, "Numpad" + std::to_string(i));

  struct Row {
    int key;
    const char *constant, *name;
  };
  // The name of '+' is spelled out because a bare plus sign separates the pieces of a combination.
  // Names with "Num+" hold that sign all the same, and keyPressOf joins them again.
  static constexpr Row rows[] = {
      {KeySpace, "Space", "Space"},
      {KeyQuote, "Quote", "HalfQuote"},
      {KeyComma, "Comma", ","},
      {KeyMinus, "Minus", "-"},
      {KeyPeriod, "Period", "."},
      {KeySlash, "Slash", "/"},
      {KeySemicolon, "Semicolon", ";"},
      {KeyEqual, "Equal", "="},
      {KeyLeftBracket, "LeftBracket", "["},
      {KeyBackslash, "Backslash", "\\"},
      {KeyRightBracket, "RightBracket", "]"},
      {KeyGrave, "Grave", "`"},
      {'+', "Plus", "Plus"},
      {'<', "Less", "<"},
      {'#', "Hash", "#"},
      {'*', "Star", "*"},
      {'$', "Dollar", "$"},
      {'!', "Exclamation", "!"},
      {':', "Colon", ":"},
      {')', "RightParenthesis", ")"},
      {'@', "At", "@"},
      {'^', "Caret", "^"},
      {'~', "Tilde", "~"},
      {KeyEscape, "Escape", "Escape"},
      {KeyTab, "Tab", "Tab"},
      {KeyBackspace, "Backspace", "Backspace"},
      {KeyEnter, "Enter", "Enter"},
      {KeyReturn, "Return", "Return"},
      {KeyInsert, "Insert", "Insert"},
      {KeyDelete, "Delete", "Delete"},
      {KeyPause, "Pause", "Pause"},
      {KeyPrintScreen, "PrintScreen", "PrintScreen"},
      {KeyHome, "Home", "Home"},
      {KeyEnd, "End", "End"},
      {KeyPageUp, "PageUp", "PageUp"},
      {KeyPageDown, "PageDown", "PageDown"},
      {KeyUp, "Up", "Up"},
      {KeyDown, "Down", "Down"},
      {KeyLeft, "Left", "Left"},
      {KeyRight, "Right", "Right"},
      {KeyCapsLock, "CapsLock", "CapsLock"},
      {KeyNumLock, "NumLock", "NumLock"},
      {KeyScrollLock, "ScrollLock", "ScrollLock"},
      {KeyMenu, "Menu", "Menu"},
      {KeyCtrlCmd, "CtrlCmd", "Ctrl"},
      {KeyControl, "Control", "Ctrl"},
      {KeyAltOpt, "AltOpt", "Alt"},
      {KeyMeta, "Meta", "Meta"},
      {KeyShift, "Shift", "Shift"},
      {KeyNumpadInsert, "NumpadInsert", "NInsert"},
      {KeyNumpadEnd, "NumpadEnd", "NEnd"},
      {KeyNumpadDown, "NumpadDown", "NDown"},
      {KeyNumpadPageDown, "NumpadPageDown", "NPgDown"},
      {KeyNumpadLeft, "NumpadLeft", "NLeft"},
      {KeyNumpadCenter, "NumpadCenter", "NCenter"},
      {KeyNumpadRight, "NumpadRight", "NRight"},
      {KeyNumpadHome, "NumpadHome", "NHome"},
      {KeyNumpadUp, "NumpadUp", "NUp"},
      {KeyNumpadPageUp, "NumpadPageUp", "NPgUp"},
      {KeyNumpadDelete, "NumpadDelete", "NDelete"},
      {KeyNumpadPlus, "NumpadPlus", "Num+Plus"},
      {KeyNumpadEnter, "NumpadEnter", "Num+Enter"},
      {KeyNumpadSlash, "NumpadSlash", "Num+/"},
      {KeyNumpadStar, "NumpadStar", "Num+*"},
      {KeyNumpadMinus, "NumpadMinus", "Num+-"},
      {KeyNumpadComma, "NumpadComma", "Num+,"},
      {KeyMouse4, "Mouse4", "Mouse4"},
      {KeyMouse5, "Mouse5", "Mouse5"},
      {KeyMouseUp, "MouseUp", "MouseUp"},
      {KeyMouseDown, "MouseDown", "MouseDown"},
  };
  for (const Row& row : rows) table[static_cast<std::size_t>(row.key)] = {row.constant, row.name};
  return table;
}

Table& table() {
  static Table table = makeTable();
  return table;
}

bool commandPrimary = false;

// Expects lower case. KeyUnknown is 0, so the result works as a condition. "ctrl" means the key
// for shortcuts, KeyMeta on macOS, while "control" is KeyCtrlCmd everywhere.
int aliasOf(std::string_view lower) {
  if (lower == "cmd" || lower == "command" || lower == "meta" || lower == "win" || lower == "super") return KeyMeta;
  if (lower == "primary" || lower == "ctrl") return commandPrimary ? KeyMeta : KeyCtrlCmd;
  if (lower == "control") return KeyCtrlCmd;
  if (lower == "alt" || lower == "option") return KeyAltOpt;
  return KeyUnknown;
}

/// Modifiers first and in their order, then one key.
std::string comboText(int modifiers, int key) {
  // The primary bit is folded into Ctrl or Meta, so off macOS the modifiers 1, 16 and 17 all write
  // "Ctrl" once.
  const bool primary = modifiers & PrimaryModifier;
  std::string text;
  for (const auto& [on, code] : {std::pair{(modifiers & CtrlModifier) || (primary && !commandPrimary), int{KeyCtrlCmd}},
                                 {(modifiers & MetaModifier) || (primary && commandPrimary), int{KeyMeta}},
                                 {(modifiers & AltModifier) != 0, int{KeyAltOpt}},
                                 {(modifiers & ShiftModifier) != 0, int{KeyShift}},
                                 {key != KeyUnknown, key}})
    if (on) text += (text.empty() ? "" : "+") + keyName(code);
  return text;
}

}  // namespace

const std::string& keyName(int key) {
  return table()[key >= 0 && key <= LastKey ? static_cast<std::size_t>(key) : 0].name;
}

const std::string& keyConstant(int key) {
  return table()[key >= 0 && key <= LastKey ? static_cast<std::size_t>(key) : 0].constant;
}

bool isCommandPrimary() { return commandPrimary; }

// Searches within the type, so "WIN32-GL" counts as Windows. KeyControl is not renamed here;
// keyComboOf writes it with KeyCtrlCmd's name instead.
void nameKeysFor(std::string_view platformType) {
  commandPrimary = platformType.find("MACOS") != std::string_view::npos;
  const bool windows = platformType.find("WIN32") != std::string_view::npos;
  const bool x11 = platformType.find("X11") != std::string_view::npos;
  table()[KeyCtrlCmd].name = commandPrimary ? "Cmd" : "Ctrl";
  table()[KeyAltOpt].name = commandPrimary ? "Option" : "Alt";
  table()[KeyMeta].name = commandPrimary ? "Cmd" : windows ? "Win" : x11 ? "Super" : "Meta";
}

// A modifier pressed alone is just its name: KeyShift with modifiers 7 gives "Shift". A key
// without a name gives an empty text even when modifiers are held.
std::string keyComboOf(int key, int modifiers) {
  if (key == KeyControl || key == KeyCtrlCmd) return keyName(KeyCtrlCmd);
  if (key == KeyShift || key == KeyAltOpt || key == KeyMeta || keyName(key).empty()) return keyName(key);
  return comboText(modifiers, key);
}

int keyNamed(std::string_view name) {
  const std::string wanted = toLower(trim(name));
  // An empty name would otherwise match the first key in the loop that has no name.
  if (wanted.empty()) return KeyUnknown;
  // Aliases go first: on macOS KeyCtrlCmd and KeyMeta are both named "Cmd", and the alias settles
  // on KeyMeta.
  if (const int alias = aliasOf(wanted)) return alias;
  for (int key = FirstKey; key <= LastKey; ++key)
    if (equalsIgnoringCase(keyName(key), wanted)) return key;
  return KeyUnknown;
}

// The primary bit goes with the key for shortcuts: off macOS KeyCtrlCmd gives 1 + 16 = 17. A
// result of 0 tells keyPressOf that the key is no modifier.
int modifierOf(int key) {
  switch (key) {
    case KeyControl:
    case KeyCtrlCmd:
      return CtrlModifier | (isCommandPrimary() ? 0 : PrimaryModifier);
    case KeyAltOpt:
      return AltModifier;
    case KeyShift:
      return ShiftModifier;
    case KeyMeta:
      return MetaModifier | (isCommandPrimary() ? PrimaryModifier : 0);
    default:
      return NoModifier;
  }
}

// Modifiers add up and may repeat; of several other keys the last one stays, so "A+B" gives B.
KeyPress keyPressOf(std::string_view combo) {
  KeyPress press;
  const auto pieces = split(combo, '+');
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    int key = keyNamed(pieces[i]);
    // The number pad's keys have the separator in their names.
    if (equalsIgnoringCase(trim(pieces[i]), "num") && i + 1 < pieces.size())
      if (const int padKey = keyNamed("Num+" + std::string(trim(pieces[i + 1])))) {
        key = padKey;
        // "ctrl+num+/" arrives as "ctrl", "num" and "/"; the last two became "Num+/", so the piece
        // already used is skipped.
        ++i;
      }
    // One unknown piece drops what was gathered before it, too.
    if (key == KeyUnknown) return {};
    if (const int modifier = modifierOf(key))
      press.modifiers |= modifier;
    else
      press.key = key;
  }
  return press;
}

std::string canonicalKeyCombo(std::string_view text) {
  const KeyPress press = keyPressOf(text);
  return comboText(press.modifiers, press.key);
}

}  // namespace qn
