#pragma once

#include <deque>

#include "engine/base/class.h"
#include "engine/toolkit/colored_text.h"

namespace qn::game_console {

class ChatLines;

/// One line of a tab. It is no widget, but scripts read and colour it as they would a label.
class ChatLine : public Object {
  OBJECT(ChatLine)
 public:
  ColoredText shown;
  std::string added;  // with the braces of its keywords; empty where that is what is shown
  std::string speaker;
  std::optional<Color> color;
  /// When it was sent, for a line that is shown before the server has answered (see Session::hasAnswered).
  std::optional<std::int64_t> sentAt;

  const std::string& textAsAdded() const { return added.empty() ? shown.text : added; }

 private:
  friend class ChatLines;
  void rewrite(ColoredText text);

  Weak<ChatLines> list_;
};

/// What a tab has received, oldest first. Any number of LineViews may show it.
class ChatLines : public Object {
 public:
  std::size_t size() const { return lines_.size(); }
  ChatLine& operator[](std::size_t index) const { return *lines_[index]; }
  const std::deque<Ref<ChatLine>>& all() const { return lines_; }

  /// The oldest go where there would be more than the limit.
  void add(Ref<ChatLine> line, std::size_t limit);
  void trimTo(std::size_t limit);
  void removeSaidBy(std::string_view speaker);
  void clear() { trimTo(0); }

  /// So many have gone from the beginning, and perhaps one has come to the end.
  Signal<"onShift", std::size_t> shifted;
  /// One has another text, or only another colour.
  Signal<"onRewrite", std::size_t> rewritten;
  Signal<"onRecolor"> recolored;
  /// Some have gone from between the others.
  Signal<"onThin"> thinned;

 private:
  std::deque<Ref<ChatLine>> lines_;
};

}  // namespace qn::game_console
