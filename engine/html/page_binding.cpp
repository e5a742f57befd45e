/*
 * Carries the values of template expressions into widgets. A Binding is polled through look(),
 * which evaluates the expression or the pieces of a text, compares the result with the value last
 * shown, and hands a changed one to setElementValue(). That function chooses a path by the
 * property's name: visibility combines two switches, sizes and places may change the element's box
 * rules and ask for a new layout, colour and font are also passed down the tree, and what is left
 * goes straight to the widget.
 */
#include "engine/html/page_binding.h"

#include "engine/html/element_style.h"
#include "engine/html/page_layout.h"
#include "engine/html/style_values.h"
#include "engine/system/http.h"
#include "engine/toolkit/library/combo_box.h"

namespace qn {

namespace {

const Name kText("text"), kTooltip("tooltip"), kVisible("visible"), kCondition("conditionIf"), kValue("value"),
    kColor("color"), kFont("font"), kImageSource("imageSource");
// The first two must stay width and height, because setPlace() tells them apart by index.
const Name kPlaces[] = {"width", "height", "top", "right", "bottom", "left"};

/// For these properties nil counts as false: "*if='task.isNew'".
const Name kFlags[] = {"visible", "conditionIf", "enabled", "disabled", "checked", "on"};

bool isFlag(Name name) { return std::ranges::find(kFlags, name) != std::end(kFlags); }
bool isPlace(Name name) { return std::ranges::find(kPlaces, name) != std::end(kPlaces); }

/// A number is pixels.
void setPlace(Widget& widget, PageElement& element, Name name, const Value& value) {
  const std::string text = value.asText();
  // A width or height in pixels can be a property of the widget. A share such as "50%", and the
  // four distances, have to go through the box rules below.
  if (const auto length = lengthOf(text); length && length->share == 0 && (name == kPlaces[0] || name == kPlaces[1]))
    return widget.set(name, length->pixels);
  // Starts from a copy of the element's present rules, so that the one declaration changes and the
  // others stay.
  ElementStyle style{InheritedStyle()};
  style.rules = *element.rules;
  style.apply({name.text(), text});
  element.setRules(style.rules);
  // PageLayout::givenWidth() prefers a wish of zero or more to the rules, so an older wish has to
  // go before the new rule can count.
  if (name == kPlaces[0]) widget.set("wishedWidth", -1);
  if (name == kPlaces[1]) widget.set("wishedHeight", -1);
  PageLayout::forget(widget);
}

/// Passes an inherited property down to the descendants that do not set it themselves.
void propagateInherited(const Widget& from, Name name, const Value& value) {
  for (const Ref<Widget>& child : from.children()) {
    const PageElement* element = PageElement::of(*child);
    // A child that is skipped ends the walk on its branch: what lies below it takes the value from
    // that child.
    if (!element || (name == kColor ? element->rules->ownsColor : element->rules->ownsFont) ||
        !isPlainElement(child->classOf()))
      continue;
    child->set(name, value);
    propagateInherited(*child, name, value);
  }
}

/// The pieces of a text, with what was read for those that are code.
std::string joined(const std::vector<BoundValue::Piece>& pieces, const std::vector<Value>& read) {
  std::string text;
  for (std::size_t i = 0; i < read.size(); ++i) {
    if (!pieces[i].code)
      text += pieces[i].text;
    else if (!read[i].isNone() && !read[i].isNull())
      text += read[i].asText();
  }
  return text;
}

// Compares as texts, so that the number 3 finds an option whose data is "3", and then selects by
// the option's own data. Without a match the choice stays as it is.
void setChoice(Widget& widget, const Value& value) {
  auto& box = static_cast<ComboBox&>(widget);
  // Options that a template declares have texts.
  for (const ComboBox::Option& option : box.options())
    if (option.data.asText() == value.asText()) return box.setCurrentOptionByData(Value(option.data));
}

}  // namespace

// A hidden widget whose condition was no longer read could not come back by itself.
bool decidesVisibility(const BoundValue& value) { return value.name == "visible" || value.name == "conditionIf"; }

std::string textNow(const BoundValue& text, const ExpressionScope& scope, const TemplatePlace& place) {
  std::vector<Value> read;
  try {
    // Fixed pieces get an empty value, which keeps the indexes of "read" and the pieces equal for
    // joined().
    for (const BoundValue::Piece& piece : text.pieces)
      read.push_back(piece.code ? piece.code->evaluate(scope) : Value());
  } catch (const std::exception& failure) {
    reportRuntimeFault(failure, text.context, place);
    return {};
  }
  return joined(text.pieces, read);
}

void propagateColor(const Widget& from) { propagateInherited(from, kColor, from.get(kColor)); }

void showWebPicture(Widget& widget, const std::string& address) {
  // The widget may be gone when the answer comes, hence the weak reference. After a failure it
  // keeps the picture it had.
  Http::the().downloadImage(
      address, [target = Weak<Widget>(&widget), address](const std::string& path, const HttpError& failure) {
        if (failure) return warning("HTTP error: {} - {}", *failure, address);
        if (target) setElementValue(*target.get(), kImageSource, path);
      });
}

void setElementValue(Widget& widget, Name name, const Value& value) {
  PageElement* element = PageElement::of(widget);
  // The two switches are stored apart, and the widget shows when both are true. While the
  // condition hides it, its real state says nothing about "visible", so that is read back just
  // while the condition holds.
  if (element && (name == kVisible || name == kCondition)) {
    // Code may have shown or hidden it since.
    if (element->isWanted) element->isShown = widget.isShown();
    (name == kVisible ? element->isShown : element->isWanted) = value.isTrue();
    return widget.setVisible(element->isShown && element->isWanted);
  }
  if (name == kText) return widget.set(name, value.isNone() || value.isNull() ? std::string() : value.asText());
  if (name == kTooltip) return widget.setTooltip(value.isNone() ? Value() : Value(value.asText()));
  if (element && isPlace(name)) return setPlace(widget, *element, name, value);
  if (name == kColor || name == kFont) {
    widget.set(name, value);
    return propagateInherited(widget, name, value);
  }
  if (name == kImageSource) {
    widget.set(name, value);
    // The size of a picture follows from its image, so the layout made with the old one is out of
    // date.
    if (PageLayout::isPicture(widget)) PageLayout::forget(widget);
    return;
  }
  if (name == kValue) {
    if (widget.classOf().isA(ComboBox::type())) return setChoice(widget, value);
    // A widget without such a property shows the value as its text, and nil becomes an empty text
    // there.
    if (!widget.classOf().find(kValue)) return setElementValue(widget, kText, value);
  }
  widget.set(name, value);
}

// The value is kept by reference and must outlive the binding. One that belongs to the part does,
// since part_ holds that part.
Binding::Binding(Widget& widget, const PagePart& part, const BoundValue& value, HtmlPage& page, Ref<RowValues> row)
    : Watched(widget, decidesVisibility(value)),
      part_(&part),
      value_(value),
      only_(value.pieces.size() == 1 ? value.pieces[0].code.get() : nullptr),
      page_(&page),
      row_(std::move(row)),
      name_(value.name) {
  const Member* member = widget.classOf().find(name_);
  // Names that setElementValue() treats itself need no writable member of the widget.
  isLasting_ = (member && member->canWrite()) || decidesVisibility(value) || name_ == kTooltip || name_ == kValue ||
               isPlace(name_);
}

Value Binding::evaluate(const ExpressionScope& scope) {
  if (only_) return only_->evaluate(scope);
  // If no piece has changed, the shown value is returned and the text is not joined again. On the
  // first call nothing is shown yet, so it is joined in any case.
  bool isSame = !shown_.isNone();
  read_.resize(value_.pieces.size());
  for (std::size_t i = 0; i < read_.size(); ++i) {
    if (!value_.pieces[i].code) continue;
    Value now = value_.pieces[i].code->evaluate(scope);
    if (now == read_[i]) continue;
    read_[i] = std::move(now);
    isSame = false;
  }
  return isSame ? shown_ : Value(joined(value_.pieces, read_));
}

void Binding::look() {
  // Strong references for the whole call, since the code that runs may let go of the page or the
  // widget.
  const Ref<HtmlPage> page = page_.get();
  const Ref<Widget> widget(this->widget());
  if (!widget || !page || !page->controller()) return;
  const ExpressionScope scope{page->controller(), widget.get(), row_.get()};
  try {
    // After a failure the expression is evaluated again even if what it read is unchanged.
    if (only_ && !hasFailed_ && !memory_.mayDiffer(*only_, scope)) return;
    Value now = evaluate(scope);
    // Done before the comparison, so that a change between two values that both count as true sets
    // nothing.
    if (isFlag(name_)) now = now.isTrue();
    hasFailed_ = false;
    if (now == shown_) return;
    const CodeOwnerScope code(scope.self);  // relative names are those of the module
    shown_ = now;
    setElementValue(*widget, name_, now);
  } catch (const std::exception& failure) {
    // Once, and not twenty times a second.
    if (!std::exchange(hasFailed_, true)) reportRuntimeFault(failure, value_.context, part_->place);
  }
}

}  // namespace qn
