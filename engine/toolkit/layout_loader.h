#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/system/markup.h"
#include "engine/toolkit/style.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// Reads styles and layouts, the ".qnui" files. Names without a leading "/" are looked up beside the module whose code
/// runs, then from the root. A fault gives a log line with file and line, and leaves the rest working.
///
///     panel-color: #231f1a          a variable, in a style file: for this one and all later ones
///     Card < UIWidget               a style: its base is another style or a class
///       background-color: var(panel-color)
///       $hover !disabled:           how it looks in some states
///         opacity: 1
///     Card                          the main widget of a layout, with its attributes (see Attribute)
///       Label                       and its children
class LayoutLoader : public Object {
  OBJECT(LayoutLoader)
 public:
  static LayoutLoader& the();

  /// Registers a file's styles, or those of a text, for later creations; a later definition of a name replaces the
  /// earlier one for widgets made from then on. A module first gets the style that it imported itself.
  bool importStyle(std::string_view pathOrText);
  /// A variable of the style files, or none.
  std::optional<std::string> variable(const std::string& name) const;
  /// Grows whenever styles are imported: what was made of them before is out of date.
  unsigned generation() const { return generation_; }
  /// The file's main widget as a child of the parent; none, with the reason in Widget::failure(), when it fails.
  Ref<Widget> load(std::string_view path, Widget* parent);
  Ref<Widget> display(std::string_view path) { return load(path, &root()); }
  Ref<Widget> loadText(std::string_view text, Widget* parent, const std::string& source = "text");

  /// What became of a layout that is being written. A file of styles alone has neither widget nor failure.
  struct Preview {
    Ref<Widget> widget;
    std::string failure;
    std::vector<std::string> skipped;  // why some lines were left out, each with its place
  };
  /// As loadText, but reads it anew and tells its faults to the caller, not to the log.
  Preview preview(std::string text, Widget& parent, const std::string& source);
  /// The text with the variables' values in the place of "var(name)". Unknown ones are named in the list.
  std::string filledIn(std::string text, std::vector<std::string>& unknown) const;

  /// The class that widgets of this style have; empty when there is no such style.
  std::string styleClass(std::string_view styleName);
  /// The style that the code that runs now means by a name; throws when there is none.
  Ref<const Style> style(std::string_view name);

 private:
  struct Definition {
    std::string name, base;
    MarkupNode node;
    StyleOrigin origin;
    Ref<const Style> made;
    unsigned madeIn = 0;  // see generation_
    bool isBeingMade = false;
  };
  /// A layout's main widget, kept ready for the next time.
  struct Layout {
    std::string text;
    StyleOrigin origin;
    Ref<const Style> made;
    unsigned madeIn = 0;
  };

  void define(const MarkupNode& file, const StyleOrigin& origin);
  Definition* find(std::string_view name, const Object* code, const Definition* before = nullptr);
  Ref<const Style> make(Definition& definition);
  Ref<const Style> make(const MarkupNode& node, const Style& base, Class& type, std::string name,
                        const StyleOrigin& origin);
  Ref<const Style> styleFor(std::string_view name, const Object* code, const Definition* before = nullptr);
  void fillIn(MarkupNode& node, const std::string& source) const;
  void skip(std::string why) const;
  MarkupNode parse(std::string_view text, const std::string& source) const;
  Ref<const Style> layoutOf(std::string text, const std::string& source);

  std::unordered_map<std::string, std::vector<std::unique_ptr<Definition>>> definitions_;  // in the order of import
  std::unordered_map<std::string, std::string> variables_;
  std::unordered_map<std::string, Layout> layouts_;
  std::vector<std::string>* skipped_ = nullptr;  // of the preview that is being made
  unsigned generation_ = 1;  // grows when an import may change what was made; that is then made anew on its next use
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
