#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/toolkit/attribute.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// A compiled style, or one compiled widget of a layout, which can be instantiated any number of times.
///
/// Its size, position, appearance and states are worked out once, by applying its lines to a prototype widget. A new
/// widget copies the result; all widgets in the same state share one `ComputedStyle`.
class Style : public RefCounted {
 public:
  /// Some states that a widget is in, and others that it is not in.
  struct Condition {
    std::uint16_t mask = 0, wanted = 0;
    /// "hover !checked". Throws when there is no such state.
    static Condition parse(std::string_view states);
    bool holdsIn(std::uint16_t states) const { return (states & mask) == wanted; }
    /// Whether the other one holds wherever this one does.
    bool implies(const Condition& other) const {
      return (mask & other.mask) == other.mask && (wanted & other.mask) == other.wanted;
    }
    friend bool operator==(const Condition&, const Condition&) = default;
  };

  /// A class as its constructor leaves it.
  static Ref<const Style> ofClass(Class& type);
  /// A class that a script has made and given a global name, as its `create` leaves it; none when there is no such
  /// class.
  static Ref<const Style> ofScriptClass(const std::string& name);
  /// Begins as its base: a style that refines it, or a widget of a layout.
  Style(const Style& base, Class& type, std::string name, std::string source);

  // Lines are added until it is finished. Both throw for one that makes no sense here; the others hold.

  void add(const Attribute& attribute);
  /// What changes in some states.
  void add(const Condition& condition, const Attribute& attribute);
  void addState(std::string_view states, const std::vector<Attribute>& attributes) {
    const Condition condition = Condition::parse(states);
    for (const Attribute& attribute : attributes) add(condition, attribute);
  }
  /// Its widgets tell of a change of these states, also where they look the same.
  void watch(int states) { usedStates_ |= static_cast<std::uint16_t>(states); }
  void addChild(Ref<const Style> child) { children_.push_back(std::move(child)); }
  void finish();
  /// Where a child beyond those of the base is anchored to a sibling that is not there.
  std::vector<std::string> lostAnchors(const Style& base) const;

  const std::string& name() const { return name_; }
  const std::string& source() const { return source_; }
  /// For a class of a script, the one of the engine that it extends.
  Class& type() const { return *type_; }
  const std::string& className() const { return scriptClass_.isEmpty() ? type_->name().text() : scriptClass_.text(); }

  /// A new widget with all that is inside it, as the parent's last child.
  Ref<Widget> make(Widget* parent) const;
  /// Applies the style to an existing widget.
  void dress(Widget& widget) const;
  /// Gives the widget what its present states ask for.
  void refresh(Widget& widget) const;
  /// The widget's states have changed.
  void changeState(Widget& widget, std::uint16_t before) const;
  /// How its widgets look while they are in no state.
  const ComputedStyle& restingLooks() const { return *wornIn(0).looks; }
  /// Whether it gives one of these states a look of its own.
  bool knows(int states) const { return usedStates_ & states; }

 private:
  struct Rule {
    Condition condition;
    std::vector<Attribute> attributes;
  };
  /// A property outside of `ComputedStyle` that depends on states, such as a height.
  struct Exchange {
    std::string name;
    std::vector<std::pair<Condition, Attribute>> forms;  // the later ones first
    std::optional<Attribute> resting;                    // for when none of them holds
    const Attribute* in(std::uint16_t states) const;
  };
  /// The cached result for one combination of states.
  struct ResolvedState {
    std::uint16_t states;
    std::shared_ptr<const ComputedStyle> looks;
    Record attributes;
  };

  explicit Style(Class& type) : type_(&type) {}
  Ref<Widget> makePattern() const;
  Ref<Widget> makeBare() const;
  void copyTo(Widget& widget) const;
  const ResolvedState& wornIn(std::uint16_t states) const;
  std::optional<Attribute> restingOf(const Exchange& exchange) const;
  void setUp(Widget& widget, bool isNew) const;

  Class* type_;
  Name scriptClass_;
  std::string name_, source_, text_, id_;
  Widget::Form form_;
  std::vector<Widget::Anchor> anchors_;
  std::shared_ptr<const BoxLayout> layout_;
  std::shared_ptr<const ComputedStyle> looks_;
  std::vector<Attribute> own_;  // set on each widget anew
  std::vector<Rule> rules_;
  std::vector<Exchange> exchanges_;
  std::uint16_t usedStates_ = 0;
  std::vector<Ref<const Style>> children_;
  Record attributes_;           // as they are written, for classes that read them
  Ref<const Style> looksLike_;  // a base whose looks it shares in every state
  mutable std::vector<std::unique_ptr<ResolvedState>> worn_;
  Ref<Widget> pattern_;  // until it is finished
};

}  // namespace qn
