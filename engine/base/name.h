#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <string_view>

namespace qn {

/// An interned string for the name of a field, an operation, a signal or a style, so that comparing two costs nothing.
/// Names come from code, layouts and scripts, never from a server.
class Name {
 public:
  Name() : text_(&empty()) {}
  Name(std::string_view text);
  Name(const char* text) : Name(std::string_view(text)) {}
  Name(const std::string& text) : Name(std::string_view(text)) {}

  /// The name with this text when some code has used it before; else an empty one, without keeping the text.
  static Name existing(std::string_view text);

  const std::string& text() const { return *text_; }
  bool isEmpty() const { return text_->empty(); }
  friend bool operator==(Name a, Name b) { return a.text_ == b.text_; }

 private:
  friend struct std::hash<Name>;
  static const std::string& empty();
  const std::string* text_;
};

}  // namespace qn

template <>
struct std::hash<qn::Name> {
  std::size_t operator()(qn::Name name) const { return std::hash<const void*>()(name.text_); }
};
