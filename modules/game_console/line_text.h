#pragma once

#include <string>

#include "modules/game_console/speak_styles.h"

// What a line means, when the player has typed it and when it is shown.
namespace qn::game_console {

/// A line without the commands at its beginning.
struct TypedLine {
  std::string text;
  const SpeakStyle* command = nullptr;  // "#y ", "#w ", "#s ", "#c ", "#b "
  bool leavesChannel = false;           // it is said aloud, in whichever tab it was typed
  std::string receiver;                 // "*Mira* " or "@Mira@ "
  bool keepsReceiver = false;           // the next line goes to him too
};
TypedLine readTypedLine(std::string_view line);

/// "Mira [20]: Hello", as the options ask for it.
std::string withSpeaker(std::string_view name, int level, std::string_view text);
/// What was said in a line, without time and speaker; empty when it has no such part.
std::string statementOf(std::string_view line);

/// The same as withKeywords, as markup for a label.
std::string keywordMarkup(std::string_view text, bool underlined, std::string_view baseColor,
                          std::string_view linkColor);

}  // namespace qn::game_console
