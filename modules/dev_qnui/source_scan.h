#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qn::dev_qnui {

/// The rule that found a line, the most telling first.
// clang-format off
enum class Area {
  Contextual, DirectId, Creation, ChildLookup, DynamicChild, Attribute, Metadata, StyleReuse, Mutation, Token, Unresolved
};
// clang-format on

/// A line of code that may create or change a widget.
struct Reference {
  std::string file;
  int line = 0;
  std::string functionName, kind, confidence, area, context, shortContext, reason, scope;
  Area order{};
};
DESCRIBE(Reference, file, line, functionName, kind, confidence, area, context, shortContext, reason, scope)

struct FileScan {
  std::vector<Reference> references;
  bool dynamicPossible = false;  // it looks children up by ids that cannot be read from the text
};
DESCRIBE(FileScan, references, dynamicPossible)

/// Too common to identify a widget by itself.
bool isGenericStyle(std::string_view styleName);

/// The lines of one source that concern the widget of this id and style. Who knows already that dynamic references are
/// possible saves the search for them.
FileScan scanSource(const std::string& file, std::string_view text, const std::string& id, const std::string& styleName,
                    bool isKnownDynamic = false);

}  // namespace qn::dev_qnui
