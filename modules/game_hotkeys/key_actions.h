#pragma once

#include <span>
#include <string>
#include <string_view>

// What a hotkey or a slot of the action bars does besides using items.

namespace qn {

struct SpecialAction {
  int number;        // as the hotkeys store it
  const char* id;    // as the action bars store it
  const char* text;  // English
  void (*run)();
};

std::span<const SpecialAction> specialActions();
/// None for what the table lacks.
const SpecialAction* specialActionNumbered(int number);
const SpecialAction* specialActionNamed(std::string_view id);

void toggleChaseMode();

// What keys say. The line that the player is writing stays.

/// A spell is cast, whatever tab is in front; another text goes into the current one.
void sayByKey(const std::string& text);
/// Adds a text to the chat's input, which opens for it. That happens a moment later, so that the key which asked for it
/// is not typed behind the text.
void offerInChat(const std::string& text);

}  // namespace qn
