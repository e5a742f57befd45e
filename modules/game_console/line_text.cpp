/*
 * Translates between raw chat lines and their meaning. Typed input is cut into style command,
 * receiver and text, which the sender then acts on. For display, a speaker is put before a text,
 * and the statement can be recovered from such a line by the separator that was written there.
 * Keywords become coloured label markup.
 */
#include "modules/game_console/line_text.h"

#include "engine/base/log.h"
#include "modules/client_options/options.h"
#include "modules/gamelib/chat_lines.h"

namespace qn::game_console {

namespace {

constexpr std::string_view kBlanks = " \t\r\n\f\v";

/// Each is tried once, in this order, on what the others have left.
constexpr std::pair<std::string_view, const SpeakStyle*> kCommands[] = {{"#y ", &speak::kYell},
                                                                        {"#w ", &speak::kWhisper},
                                                                        {"#s ", &speak::kSay},
                                                                        {"#c ", &speak::kChannelRed},
                                                                        {"#b ", &speak::kBroadcast}};

// Text made up of these characters alone gives an empty view, as the position is held to the size;
// substr would throw beyond it.
std::string_view withoutLeading(std::string_view characters, std::string_view text) {
  return text.substr(std::min(text.find_first_not_of(characters), text.size()));
}

}  // namespace

TypedLine readTypedLine(std::string_view line) {
  TypedLine typed;
  // "#y #s hi" loses both commands, and the later one, say, wins. "#s #y hi" loses only "#s ",
  // because yell was tried before it, so "#y hi" is the text.
  for (const auto& [command, style] : kCommands) {
    if (!equalsIgnoringCase(line.substr(0, command.size()), command)) continue;
    line.remove_prefix(command.size());
    typed.command = style;
    if (style != &speak::kChannelRed) typed.leavesChannel = true;
  }
  if (line.starts_with('*') || line.starts_with('@')) {
    // In "*Mira* Hello" the second star is at 5, so the receiver is the 4 characters from 1. "**
    // Hello" names nobody and "*Mira@ Hello" closes with the other sign; both stay plain text.
    const std::size_t end = line.find_first_of("*@", 1);
    if (end != line.npos && end > 1 && line[end] == line[0]) {
      typed.receiver = line.substr(1, end - 1);
      typed.keepsReceiver = line[0] == '*';
      line = trim(line.substr(end + 1));
    }
  }
  typed.text = withoutLeading(kBlanks, line);
  return typed;
}

std::string withSpeaker(std::string_view name, int level, std::string_view text) {
  if (name.empty()) return std::string(text);
  if (options().showLevelsInConsole && level > 0) return fmt::format("{} [{}]: {}", name, level, text);
  return fmt::format("{}: {}", name, text);
}

// Cuts at the first separator, so "12:30 Mira [20]: Note: sell" gives "Note: sell".
std::string statementOf(std::string_view line) {
  constexpr std::string_view kBehindSpeaker = ": ";  // as withSpeaker writes it; the time has no blank behind its colon
  const std::size_t end = line.find(kBehindSpeaker);
  return end == line.npos ? "" : std::string(line.substr(end + kBehindSpeaker.size()));
}

std::string keywordMarkup(std::string_view text, bool underlined, std::string_view baseColor,
                          std::string_view linkColor) {
  // Events must come in text order without overlap, since done only marks the end of the last
  // piece written. For "buy rope now" with an event at 4 of length 4, the pieces are "buy ",
  // "rope" and " now"; empty plain pieces are left out.
  const ColoredText marked = withKeywords(text, underlined);
  const std::string_view shown = marked.text;
  std::string markup;
  std::size_t done = 0;
  const auto addPlain = [&](std::size_t end) {
    if (end > done) markup += fmt::format("{{{}, {}}}", shown.substr(done, end - done), baseColor);
  };
  for (const auto& [first, length] : marked.events) {
    addPlain(first);
    markup += fmt::format("{{[text-event]{}{}[/text-event], {}}}", underlined ? "" : "\1", shown.substr(first, length),
                          linkColor);
    done = first + length;
  }
  addPlain(shown.size());
  return markup;
}

}  // namespace qn::game_console
