#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qn {

enum Modifier {
  NoModifier = 0,
  CtrlModifier = 1,
  AltModifier = 2,
  ShiftModifier = 4,
  MetaModifier = 8,
  PrimaryModifier = 16,
};

/// The keys of the window's events: letters and digits as their own characters, the others from 256 on. Scripts see
/// each as "Key" + name.
enum Key : int {
  KeyUnknown = 0,
  KeySpace = ' ', KeyQuote = '\'', KeyComma = ',', KeyMinus = '-', KeyPeriod = '.', KeySlash = '/',
  Key0 = '0', Key9 = '9', KeySemicolon = ';', KeyEqual = '=', KeyA = 'A', KeyC = 'C', KeyZ = 'Z',
  KeyLeftBracket = '[', KeyBackslash = '\\', KeyRightBracket = ']', KeyGrave = '`',
  KeyEscape = 256, KeyTab, KeyBackspace, KeyEnter, KeyReturn, KeyInsert, KeyDelete, KeyPause, KeyPrintScreen,
  KeyHome, KeyEnd, KeyPageUp, KeyPageDown, KeyUp, KeyDown, KeyLeft, KeyRight, KeyCapsLock, KeyNumLock, KeyScrollLock,
  KeyMenu, KeyCtrlCmd, KeyControl, KeyAltOpt, KeyMeta, KeyShift,
  KeyF1, KeyF12 = KeyF1 + 11,
  KeyNumpad0, KeyNumpad9 = KeyNumpad0 + 9,  // with number lock
  KeyNumpadInsert, KeyNumpadEnd, KeyNumpadDown, KeyNumpadPageDown, KeyNumpadLeft, KeyNumpadCenter, KeyNumpadRight,
  KeyNumpadHome, KeyNumpadUp, KeyNumpadPageUp, KeyNumpadDelete,  // the same keys without it
  KeyNumpadPlus, KeyNumpadEnter, KeyNumpadSlash, KeyNumpadStar, KeyNumpadMinus, KeyNumpadComma,
  KeyMouse4, KeyMouse5, KeyMouseUp, KeyMouseDown,
  FirstKey = KeySpace, LastKey = KeyMouseDown,
};

/// "Ctrl", "F1", "Num+/"; empty for a key without a name. The modifiers are named as on this platform.
const std::string& keyName(int key);
/// What scripts write behind "Key": "F1", "NumpadSlash"; empty for a number that is no key.
const std::string& keyConstant(int key);
/// The window's platform type decides what the modifiers are called, and which is the one for shortcuts.
void nameKeysFor(std::string_view platformType);
bool isCommandPrimary();

// A key combination is a text wherever one is kept or compared: "Ctrl+Shift+F", "Alt+L", "Escape".

/// The combination of a key event; empty when the key has no name.
std::string keyComboOf(int key, int modifiers);
/// The mouse wheel is two keys, too.
inline bool isWheel(int key) { return key == KeyMouseUp || key == KeyMouseDown; }
inline bool isEnter(int key) { return key == KeyEnter || key == KeyNumpadEnter || key == KeyReturn; }
/// What this key adds to the modifiers of others while it is held, if it is one of those.
int modifierOf(int key);
struct KeyPress {
  int key = KeyUnknown, modifiers = NoModifier;
};
/// What the combination's key event holds; no key when it names none.
KeyPress keyPressOf(std::string_view combo);
/// A text as people write it ("shift+ctrl+a") in the one form that is compared; empty when it names no key.
std::string canonicalKeyCombo(std::string_view text);
/// By name or alias, ignoring case; KeyUnknown when there is none.
int keyNamed(std::string_view name);

}  // namespace qn
