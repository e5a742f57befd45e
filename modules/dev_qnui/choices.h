#pragma once

#include "modules/dev_qnui/picker.h"
#include "modules/dev_qnui/qnml.h"

// What the editor offers and suggests.
namespace qn::dev_qnui {

/// Every way to anchor a node, each as the line "anchors.top: prev.bottom". The main widget has no parent.
std::vector<PickerEntry> anchorEntries(const MarkupNode& node, const MarkupNode* parent);
/// The toolkit's classes, the styles of "/styles", and those of the open file when there is one.
std::vector<PickerEntry> collectStyles(const std::string& openPath, const Qnml* open);
/// "button2" for a UIButton in a file that has a "button1".
std::string suggestId(const Qnml& document, std::string_view styleName);
/// Where a new last child stands; nothing when its parent has a layout.
Properties defaultPlace(const MarkupNode& parent);

}  // namespace qn::dev_qnui
