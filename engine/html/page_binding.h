#pragma once

#include "engine/html/binding_watch.h"
#include "engine/html/html_page.h"

namespace qn {

/// Keeps one value of a widget as its expression says.
class Binding : public Watched {
 public:
  Binding(Widget& widget, const PagePart& part, const BoundValue& value, HtmlPage& page, Ref<RowValues> row);
  void look() override;
  void onInput(Name property, const Value& value) override {
    if (property != name_) return;
    shown_ = value;
    memory_ = {};
  }
  /// Whether the widget's value can be updated later. One that it only stores as a field is set once.
  bool isLasting() const { return isLasting_; }

 private:
  Value evaluate(const ExpressionScope& scope);

  Ref<const PagePart> part_;
  const BoundValue& value_;
  const Expression* only_;  // the value is that of one expression
  Weak<HtmlPage> page_;
  Ref<RowValues> row_;
  Name name_;
  Value shown_;
  std::vector<Value> read_;  // of a text with several values
  Expression::Memory memory_;
  bool isLasting_, hasFailed_ = false;
};

/// True for "visible" and for conditions: these are polled for hidden widgets too.
bool decidesVisibility(const BoundValue& value);

/// What a text with values in it says now. A failure is reported, and leaves it empty.
std::string textNow(const BoundValue& text, const ExpressionScope& scope, const TemplatePlace& place);

/// Sets an element's value by its name in the template: sizes may be percentages, and a colour is inherited.
void setElementValue(Widget& widget, Name name, const Value& value);
/// Passes its colour down to the descendants that do not set their own.
void propagateColor(const Widget& from);
/// Shows a picture of the web once it is here.
void showWebPicture(Widget& widget, const std::string& address);

/// Keeps a row for each item of a list, as the children of a widget.
class Repeat : public Watched {
 public:
  /// Its rows follow this many other children, and the rows of the repeat before it, if there is one.
  Repeat(Widget& container, const PagePart& part, HtmlPage& page, Ref<Repeat> before, std::size_t between);
  void look() override;

 private:
  struct Item {
    Value item, key;
    std::size_t position = 0, count = 0;  // in the list, and how long that is
    int twin = 0;                         // its index among items with the same key
  };
  struct Row {
    Weak<Widget> widget;
    Ref<RowValues> values;
  };
  std::size_t firstPosition() const;
  std::vector<Item> items(const List& list, const ExpressionScope& scope) const;
  void fill(RowValues& row, const Item& item) const;
  bool sameKeys(const std::vector<Item>& items) const;
  void step(HtmlPage& page, const ExpressionScope& scope);

  Ref<const PagePart> part_;
  const RepeatRule& rule_;
  Weak<HtmlPage> page_;
  Ref<Repeat> before_;
  std::size_t between_;
  List list_;  // as it was last seen
  std::vector<Item> shown_;
  std::vector<Row> rows_;
  std::vector<Value> outer_;  // the values around it that the rows have
  bool isBuilt_ = false, hasFailed_ = false;
};

}  // namespace qn
