#pragma once

#include "engine/toolkit/text_edit.h"

namespace qn {

/// Whether it is a password field. No script gets such a text: not by asking, not by a signal, not by making a plain
/// field of it.
inline bool hasSecretText(const Widget& widget) {
  const auto* edit = dynamic_cast<const TextEdit*>(&widget);
  return edit && edit->isPassword();
}

/// What scripts may know of a widget's text.
inline std::string publicText(const Widget& widget) { return hasSecretText(widget) ? std::string() : widget.text(); }

}  // namespace qn
