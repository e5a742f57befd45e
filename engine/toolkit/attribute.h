#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/system/markup.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// The owner of a style's expressions and event handlers, and their place in the file.
struct StyleOrigin {
  Weak<Object> code;  // a module or a script set
  std::string file;
};

/// "text-align" is the property textAlign.
std::string memberName(std::string_view name);

/// One line of a style or layout, made ready to be set on any number of widgets:
///
///     size: 90 22                 a property that the class describes ("text-align" is its textAlign)
///     anchors.top: parent.top     a tie to another widget; "fill" and "centerIn" name only the widget
///     layout:                     how the children are placed: its own lines are the members of BoxLayout
///     !text: tr('Ok')             an expression, evaluated when it is set
///     @onClick: close()           code for an event, with self, value, second and third
///     minimized-height: 22        anything else becomes a free field, here minimizedHeight: a flag, a number, a [list]
///                                 or a text
class Attribute {
 public:
  /// Throws when the line makes no sense for widgets of this class.
  Attribute(const MarkupNode& line, const Class& type, const StyleOrigin& origin);
  /// As code gives it.
  Attribute(const std::string& name, const Value& value, const Class& type);

  /// Throws when the value does not fit.
  void set(Widget& widget) const;

  const std::string& name() const { return name_; }
  const Value& value() const { return value_; }
  /// The described property that it sets; empty for others.
  Name property() const { return kind_ == Kind::Property ? field_ : Name(); }
  /// A name that nobody describes and that looks like a misspelt one: "there is no heigth; height is meant?". Else empty.
  const std::string& doubt() const { return doubt_; }
  /// It only sets what every widget has, so a new widget can copy it from the style's prototype.
  bool isShared() const { return isShared_; }

  /// "true" as a flag, "12" as a number, "[1, 2]" as a list; anything else is a text.
  static Value typed(std::string_view text);

 private:
  enum class Kind { Property, Field, Anchor, Fill, CenterIn, Layout, Expression };

  void find(const Class& type);
  void readAnchor();
  void readLayout(const Record& entries);
  void write(Widget& widget, const Value& value) const;

  Kind kind_ = Kind::Field;
  bool isShared_ = false;
  std::string name_, doubt_;
  Name field_;
  Value value_;
  const Member* member_ = nullptr;
  AnchorEdge edge_{}, targetEdge_{};
  std::shared_ptr<const BoxLayout> layout_;
  Ref<Callable> code_;
};

}  // namespace qn
