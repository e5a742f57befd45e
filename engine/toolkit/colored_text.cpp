/*
 * Turns texts with colour marks into plain text plus runs and events that point into it by
 * position. coloredText() reads either a list of pieces or a string with groups such as {Hi,
 * #ff0000}, and both ways append through add(). colorMarkup() turns [color=...] tags into a list
 * in the form that coloredText() takes, and cutRuns() shortens runs to match a shortened text.
 */
#include "engine/toolkit/colored_text.h"

namespace qn {

namespace {

/// The longest text that can be a colour, with room for blanks.
constexpr std::size_t kLongestColor = 24;

constexpr std::string_view kEvent = "[text-event]", kEventEnd = "[/text-event]";

// The run is recorded before the text is appended, as its start is the length so far. Text without
// colour, font or underline gets no run; a run without a colour carries a flag saying so.
void add(ColoredText& to, std::string_view text, std::optional<Color> color, Ref<Font> font = {},
         bool isUnderlined = false) {
  if (!text.empty() && (color || font || isUnderlined))
    to.runs.push_back({to.text.size(), text.size(), color.value_or(Color()), std::move(font), !color, isUnderlined});
  to.text += text;
}

/// A piece of one colour in which words may be marked.
void addMarked(ColoredText& to, std::string_view text, Color color) {
  // "See [text-event]elf[/text-event]!" becomes "See elf!" with an event at 4 of length 3. A mark
  // that is never closed stays in the text. A leading \1 is dropped and leaves the word without an
  // underline, though still an event.
  while (true) {
    const std::size_t begin = text.find(kEvent);
    const std::size_t end = begin == text.npos ? begin : text.find(kEventEnd, begin);
    if (end == text.npos) break;
    std::string_view word = text.substr(begin + kEvent.size(), end - begin - kEvent.size());
    const bool isPlain = word.starts_with('\1');
    if (isPlain) word.remove_prefix(1);
    add(to, text.substr(0, begin), color);
    to.events.emplace_back(to.text.size(), word.size());
    add(to, word, color, {}, !isPlain);
    text.remove_prefix(end + kEventEnd.size());
  }
  add(to, text, color);
}

struct End {
  std::size_t comma, brace;
  Color color;
};

/// Every place where a coloured piece could end. Found first, so that a text full of opening braces costs no more.
std::vector<End> endsOf(std::string_view text) {
  std::vector<End> ends;
  for (std::size_t brace = text.find('}'); brace != text.npos; brace = text.find('}', brace + 1)) {
    const std::size_t comma = text.rfind(", ", brace);
    if (comma == text.npos || brace - comma > kLongestColor) continue;
    // The comma and its blank both lie before the brace, so this length can't fall below 0.
    const std::string_view color = text.substr(comma + 2, brace - comma - 2);
    if (Color::isColor(color)) ends.push_back({comma, brace, Color::parse(color)});
  }
  return ends;
}

// "a {Hi, #ff0000} b" gives "a Hi b" with one run at 2 of length 2. A group begins at the first
// opening brace after the last group, so further opening braces inside it are part of its text. An
// end that lies before that brace is passed over and stays plain text.
ColoredText fromGroups(std::string_view text) {
  ColoredText colored;
  std::size_t done = 0;
  for (const End& end : endsOf(text)) {
    const std::size_t open = text.find('{', done);
    if (open == text.npos) break;
    if (open >= end.comma) continue;
    add(colored, text.substr(done, open - done), {});
    addMarked(colored, text.substr(open + 1, end.comma - open - 1), end.color);
    done = end.brace + 1;
  }
  add(colored, text.substr(done), {});
  return colored;
}

ColoredText fromList(const List& list) {
  ColoredText colored;
  // Each round takes a text, then a colour if one is left, then perhaps a font. A record gives its
  // word as the text and makes it an event.
  for (std::size_t i = 0; i < list.size();) {
    const Value piece = list[i++].plain();
    const std::string text = fromValue<std::string>(piece.isRecord() ? piece.record().get("word") : piece);
    if (piece.isRecord()) colored.events.emplace_back(colored.text.size(), text.size());
    std::optional<Color> color;
    if (i < list.size()) color = fromValue<Color>(list[i++]);
    // What follows a colour is the next piece's text when another colour comes after it, else this piece's font.
    Ref<Font> font;
    // In [a, #ff0000, b, #00ff00] b is the next text, as a colour follows it; in [a, #ff0000, b]
    // it is the font of a.
    if (i < list.size() && !(i + 1 < list.size() && Color::isColor(list[i + 1].text())))
      font = Font::named(list[i++].text());
    add(colored, text, color, std::move(font));
  }
  return colored;
}

}  // namespace

ColoredText coloredText(const Value& value) {
  const Value plain = value.plain();
  if (plain.isList()) return fromList(plain.list());
  return fromGroups(plain.isNone() ? std::string() : fromValue<std::string>(plain));
}

/// The colour that a tag's digits name; "fff" is short for "ffffff". With any other number of them, the plain one.
static std::string colorOfTag(std::string_view digits, std::string_view plainColor) {
  std::string color = "#";
  for (const char digit : digits) color.append(digits.size() == 3 ? 2 : 1, digit);
  return Color::isColor(color) ? color : std::string(plainColor);
}

// With "#c0c0c0" as the plain colour, "a [color=#fff]b[/color]" gives "a ", "#c0c0c0", "b",
// "#ffffff". Plain pieces carry a colour too, so that fromList() doesn't take the text after a
// colour for a font.
List colorMarkup(std::string_view text, std::string_view plainColor) {
  constexpr std::string_view opening = "[color=", closing = "[/color]", digits = "0123456789abcdefABCDEF";
  List pieces;
  auto addPiece = [&](std::string_view piece, std::string color) {
    pieces.insert(pieces.end(), {Value(piece), Value(std::move(color))});
  };
  std::size_t done = 0;
  for (std::size_t tag = text.find(opening); tag != text.npos; tag = text.find(opening, tag + 1)) {
    std::size_t color = tag + opening.size();
    if (color < text.size() && text[color] == '#') ++color;
    const std::size_t end = text.find_first_not_of(digits, color);
    // A malformed tag is skipped without moving done, so it stays in the text of a later piece.
    if (end == text.npos || end == color || text[end] != ']') continue;
    const std::size_t close = text.find(closing, end);
    // With no closing tag from here on, no later tag can have one either, and the rest is plain.
    if (close == text.npos) break;
    if (tag > done) addPiece(text.substr(done, tag - done), std::string(plainColor));
    addPiece(text.substr(end + 1, close - end - 1), colorOfTag(text.substr(color, end - color), plainColor));
    done = close + closing.size();
    // The loop searches from tag + 1, which is then exactly the first character after the closing
    // tag.
    tag = done - 1;
  }
  if (done < text.size()) addPiece(text.substr(done), std::string(plainColor));
  return pieces;
}

std::vector<TextLayout::Run> cutRuns(const std::vector<TextLayout::Run>& runs, std::size_t length) {
  std::vector<TextLayout::Run> cut;
  for (TextLayout::Run run : runs) {
    // Stopping here relies on runs in ascending order, as add() makes them. Cut to 7, runs at 0 of
    // length 4 and at 4 of length 6 become lengths 4 and 3.
    if (run.first >= length) break;
    run.length = std::min(run.length, length - run.first);
    cut.push_back(std::move(run));
  }
  return cut;
}

}  // namespace qn
