#pragma once

#include <string>
#include <string_view>

#include "engine/toolkit/widget.h"

namespace qn {

/// Reads styles and layouts, the ".qnui" files. Names without a leading "/" are looked up beside the module whose code
/// runs, then from the root. A fault gives a log line with file and line, and leaves the rest working.
class LayoutLoader : public Object {
  OBJECT(LayoutLoader)
 public:
  static LayoutLoader& the();

  /// Registers a file's styles, or those of a text, for later creations; a later definition of a name replaces the
  /// earlier one for widgets made from then on. A module first gets the style that it imported itself.
  bool importStyle(std::string_view pathOrText);
  /// The file's main widget as a child of the parent; none, with the reason in Widget::failure(), when it fails.
  Ref<Widget> load(std::string_view path, Widget* parent);
  Ref<Widget> display(std::string_view path) { return load(path, &root()); }
  Ref<Widget> loadText(std::string_view text, Widget* parent, const std::string& source = "text");

  /// The class that widgets of this style have; empty when there is no such style.
  std::string styleClass(std::string_view styleName) const;
};

/// The layout of the module whose code runs, as a widget of type T: `ui_ = loadLayout<MiniWindow>("battle", nullptr)`.
/// A layout that cannot be loaded is a fault of the program: it throws.
template <class T = Widget>
Ref<T> loadLayout(std::string_view path, Widget* parent = &root()) {
  Ref<Widget> widget = LayoutLoader::the().load(path, parent);
  if (!widget) throw std::runtime_error(Widget::failure());
  return fromValue<Ref<T>>(Value(Ref<Object>(widget.get())));
}

}  // namespace qn
