/*
 * Holds conversations as lists of lines and tells their views what has changed. A line points
 * weakly to its list, so a script that alters the line's text or colour reaches the views through
 * the list's signals. withKeywords prepares the text of a line, with its coloured runs and
 * clickable ranges.
 */
#include "modules/gamelib/chat_lines.h"

#include <algorithm>

#include "engine/base/text.h"

namespace qn {

ColoredText withKeywords(std::string_view text, bool underlined) {
  ColoredText marked;
  while (true) {
    // Without an opening brace, open is npos and so is close, which ends the loop; a brace that is
    // never closed stays in the text.
    const std::size_t open = text.find('{'), close = text.find('}', open);
    if (close == text.npos) break;
    std::string_view inside = text.substr(open + 1, close - open - 1);
    inside.remove_prefix(std::min(inside.find_first_not_of(','), inside.size()));
    const std::string_view word = trim(inside.substr(0, inside.find(',')));
    marked.text += text.substr(0, open);
    if (!word.empty()) {
      // Positions count in the text without braces: "My {job}." becomes "My job." with a run at 3
      // of length 3. Of "{job,x}" only "job" is shown.
      marked.runs.push_back({marked.text.size(), word.size(), kKeywordColor, {}, false, underlined});
      marked.events.emplace_back(marked.text.size(), word.size());
      marked.text += word;
    }
    text.remove_prefix(close + 1);
  }
  marked.text += text;
  return marked;
}

Class& ChatLine::type() {
  static Class c =
      Class::of<ChatLine>("ConsoleLine", Object::type())
          .property(
              "text", [](ChatLine& line) { return line.shown.text; },
              [](ChatLine& line, const std::string& text) {
                line.rewrite({text, {}, {}});
              })
          .operation("setColoredText", [](ChatLine& line, const Value& text) { line.rewrite(coloredText(text)); })
          .property(
              "color", [](ChatLine& line) { return line.color; },
              [](ChatLine& line, Color color) {
                line.color = color;
                if (line.list_) line.list_->recolored();
              })
          .property("name", [](ChatLine& line) { return line.speaker.empty() ? Value() : Value(line.speaker); });
  return c;
}

void ChatLine::rewrite(ColoredText text) {
  shown = std::move(text);
  // New text has no clickable words, and textAsAdded must not return the old one.
  shown.events.clear();
  added.clear();
  if (!list_) return;
  const auto& all = list_->all();
  const auto place = std::ranges::find(all, this, &Ref<ChatLine>::get);
  // A line that was trimmed away still points to its list but is not found there, so nothing is
  // signalled.
  if (place != all.end()) list_->rewritten(static_cast<std::size_t>(place - all.begin()));
}

void ChatLines::add(Ref<ChatLine> line, std::size_t limit) {
  line->list_ = this;
  lines_.push_back(std::move(line));
  // Trims even below the limit, because its shifted signal, perhaps with 0, also announces the new
  // line.
  trimTo(limit);
}

void ChatLines::trimTo(std::size_t limit) {
  const std::size_t gone = size() - std::min(size(), limit);
  lines_.erase(lines_.begin(), lines_.begin() + static_cast<std::ptrdiff_t>(gone));
  shifted(gone);
}

void ChatLines::removeSaidBy(std::string_view speaker) {
  // Lines without a speaker have an empty name too and would all go.
  if (speaker.empty()) return;
  if (std::erase_if(lines_, [&](const Ref<ChatLine>& line) { return line->speaker == speaker; })) thinned();
}

}  // namespace qn
