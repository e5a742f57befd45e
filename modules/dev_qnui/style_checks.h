#pragma once

#include <map>

#include "engine/toolkit/widget.h"
#include "modules/dev_qnui/qnml.h"

// What keeps a style from being shown by itself.
namespace qn::dev_qnui {

/// By name. Of several definitions the last one counts.
using StyleIndex = std::map<std::string, const MarkupNode*>;

/// Only a path from the root can be missing.
bool textureMissing(const std::string& path);
/// Those of its states and children too.
std::vector<std::string> imageSources(const MarkupNode& node);
/// Of the style itself, or of its base when it names no picture.
std::optional<std::string> missingTexture(const StyleIndex& index, const std::string& name);
const MarkupNode* nestedStyleDef(const MarkupNode& node);
Refusal classProblem(const StyleIndex& index, const std::string& name);
/// All of these; the first finding counts.
Refusal styleProblem(const StyleIndex& index, const std::string& name);

/// A widget of the style for looking at, with the given size where it has none of its own. None when it cannot stand
/// alone.
Widget* makeSample(const std::string& styleName, Widget& parent, Size fallback);
/// Moving or closing a side window that is only shown here must not change where the player has the real one.
void keepFromSaving(Widget& shown);

}  // namespace qn::dev_qnui
