#pragma once

#include <deque>

#include "engine/base/class.h"
#include "engine/toolkit/colored_text.h"

namespace qn {

class ChatLines;

constexpr Color kKeywordColor{0x1f, 0x9f, 0xfe};
/// What an NPC says: the words in braces become words to click on. Nothing else in the text is markup.
ColoredText withKeywords(std::string_view text, bool underlined);

/// One line of a conversation. It is no widget, but scripts read and colour it as they would a label.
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

/// A conversation, oldest line first: a tab of the chat, or what is said in a window. Any number of LineViews may show
/// it.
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

}  // namespace qn
