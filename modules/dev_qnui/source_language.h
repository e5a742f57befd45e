#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qn::dev_qnui {

using Words = std::vector<std::string_view>;

/// The words by which the reference finder knows what a line of one language does. It reads text and parses nothing.
struct SourceLanguage {
  std::string_view comment;
  std::string_view joiner;  // after a quoted id: the text is only a part of another
  char call;                // between an object and its operation
  Words lookups, aliasLookups, creations;
  std::string_view keyOpening, keyClosing;  // around a quoted id that begins a line of a table
  std::string_view fieldSetter;             // empty: fields are assigned
  /// The name of the function around each line, empty outside of all. The lines have no comments.
  std::vector<std::string> (*functionNames)(const Words& lines);

  /// A line as the rules read it: in C++ "->" is "." and "find<Label>(" is "find(".
  std::string plain(std::string_view line) const;
  /// "lookup", "text" and so on, and whether such a line is worth listing.
  struct Kind {
    std::string_view name;
    bool isRelevant;
  };
  Kind kindOf(std::string_view plainLine) const;
};

/// By the file's ending; the code of a template is Lua. None for a file that is no source.
const SourceLanguage* languageOf(std::string_view path);

/// Where the name stands as a whole, from a position on; npos when it does not.
std::size_t findWholeName(std::string_view line, std::string_view name, std::size_t from = 0);

/// A call of one of some operations in a line.
struct Call {
  std::string_view before, arguments;  // the line up to its name, and from its first argument on
  /// Without a "#"; empty when the first argument is not in quotes.
  std::string_view quotedArgument() const;
  /// The name to which the line assigns before it; empty when there is none.
  std::string_view assignedName() const;
};
std::vector<Call> callsOf(std::string_view line, const Words& operations);

}  // namespace qn::dev_qnui
