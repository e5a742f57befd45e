/*
 * Builds a form window out of styled child widgets and hands the values of its fields to a
 * callback as one list. Each field is recorded in inputs_ together with the property that holds
 * its value, while plain labels are not, so they take no place in the list. display() comes after
 * the fields: it adds the buttons, puts the box into the root and shows it. Buttons and keys lead
 * to accept() or cancel(), which destroy the box before they call the handler. The free functions
 * at the end build boxes with a single field.
 */
#include "engine/toolkit/library/input_box.h"

#include "engine/base/translate.h"

namespace qn {

// Scripts may leave out texts, counts and numbers, so the lambdas take optionals and fill in the
// defaults.
Class& InputBox::type() {
  using Text = const std::optional<std::string>&;
  using Count = std::optional<int>;
  using Number = std::optional<SpinBox::Number>;
  static Class c =
      Class::of<InputBox>("UIInputBox", WindowWidget::type())
          .operation("addLabel", [](InputBox& box, Text text) { return &box.addLabel(text.value_or("")); })
          .operation("addLineEdit",
                     [](InputBox& box, Text label, Text text, Count length) {
                       return &box.addLineEdit(label.value_or(""), text.value_or(""), length.value_or(0));
                     })
          .operation("addTextEdit",
                     [](InputBox& box, Text label, Text text, Count length, Count lines) {
                       return &box.addTextEdit(label.value_or(""), text.value_or(""), length.value_or(0),
                                               lines.value_or(1));
                     })
          .operation("addCheckBox", [](InputBox& box, Text text,
                                       bool checked) { return &box.addCheckBox(text.value_or(""), checked); })
          .operation("addComboBox",
                     [](InputBox& box, Arguments given) {
                       std::vector<std::string> options;
                       // The first argument is the label, so the options start at 1: three
                       // arguments make a label and two options.
                       for (std::size_t i = 1; i < given.size(); ++i)
                         options.push_back(fromValue<std::string>(given[i]));
                       return &box.addComboBox(given.empty() ? "" : given[0].text(), options);
                     })
          .operation("addSpinBox",
                     [](InputBox& box, Text label, Number minimum, Number maximum, Number value, Number step) {
                       return &box.addSpinBox(label.value_or(""), minimum.value_or(SpinBox::kLeast),
                                              maximum.value_or(SpinBox::kMost), value.value_or(0), step.value_or(1));
                     })
          .operation("display",
                     [](InputBox& box, Text ok, Text cancel) { box.display(ok.value_or(""), cancel.value_or("")); })
          .operation("accept", &InputBox::accept)
          .operation("cancel", &InputBox::cancel);
  return c;
}

InputBox::InputBox(std::string title, Accept accept, std::function<void()> cancel)
    : accept_(std::move(accept)), cancel_(std::move(cancel)) {
  setText(std::move(title));
  connect(this, enterPressed, [this] { this->accept(); });
  connect(this, escapePressed, [this] { this->cancel(); });
}

// The values are read while the fields still belong to a living box, then the box is destroyed,
// then the handler runs. Once destroyed, a second accept() or a later cancel() does nothing, so at
// most one handler is called.
void InputBox::accept() {
  if (isDestroyed()) return;
  List values;
  for (const Input& input : inputs_) values.push_back(input.field->get(input.value));
  // destroy() may drop the last other reference, and accept_ is a member that is still needed
  // after it.
  const Ref<InputBox> kept(this);
  destroy();  // first: the handler may fail
  if (accept_) accept_(values);
}

// Follows the same order as accept(), but leaves the fields unread.
void InputBox::cancel() {
  if (isDestroyed()) return;
  const Ref<InputBox> kept(this);
  destroy();
  if (cancel_) cancel_();
}

Widget& InputBox::addLabel(const std::string& text) {
  Widget& label = *Widget::createNeeded("InputBoxLabel", this);
  label.setText(text);
  return label;
}

// Creates the label first, so that it precedes its field among the children. The order of these
// calls is the order of the values that accept() hands over.
Widget& InputBox::addField(const std::string& label, const char* style, const char* value) {
  if (!label.empty()) addLabel(label);
  Widget& field = *Widget::createNeeded(style, this);
  inputs_.push_back({&field, value});
  return field;
}

Widget& InputBox::addLineEdit(const std::string& label, const std::string& text, int maximumLength) {
  Widget& edit = addField(label, "InputBoxLineEdit", "text");
  edit.set("selectOnFocus", true);
  edit.setText(text);
  // A length of 0 or less leaves the style's own limit in place.
  if (maximumLength > 0) edit.set("maxLength", maximumLength);
  return edit;
}

Widget& InputBox::addTextEdit(const std::string& label, const std::string& text, int maximumLength, int visibleLines) {
  Widget& edit = addField(label, "InputBoxTextEdit", "text");
  edit.setText(text);
  if (maximumLength > 0) edit.set("maxLength", maximumLength);
  // The height from the style counts as one line: 20 pixels and 3 lines give 60. Numbers below 1
  // count as 1.
  edit.setHeight(edit.height() * std::clamp(visibleLines, 1, 1000));
  return edit;
}

Widget& InputBox::addCheckBox(const std::string& text, bool checked) {
  // No label is made, since the check box carries its text itself.
  Widget& box = addField({}, "InputBoxCheckBox", "checked");
  box.setText(text);
  box.setChecked(checked);
  return box;
}

Widget& InputBox::addComboBox(const std::string& label, const std::vector<std::string>& options) {
  Widget& box = addField(label, "InputBoxComboBox", "currentOption");
  // The box is known only as a Widget here, so options go in by the name of the operation.
  for (const std::string& option : options) box.call("addOption", List{option});
  return box;
}

Widget& InputBox::addSpinBox(const std::string& label, SpinBox::Number minimum, SpinBox::Number maximum,
                             SpinBox::Number value, SpinBox::Number step) {
  // The number is set as "value" below but read back as "writtenValue", which is none when the
  // field holds no number.
  Widget& box = addField(label, "InputBoxSpinBox", "writtenValue");
  // The limits go in before the value, so that the value meets the range meant for it.
  for (auto [name, number] : {std::pair("minimum", minimum), {"maximum", maximum}, {"value", value}, {"step", step}})
    box.set(name, number);
  return box;
}

// Call it once, after the last field: the panel becomes a child behind whatever was added so far,
// and each call would add another one.
void InputBox::display(std::string okText, std::string cancelText) {
  Widget& panel = *Widget::createNeeded("InputBoxButtonsPanel", this);
  auto addButton = [&](const std::string& text, void (InputBox::*action)()) {
    const Ref<Widget> button = Widget::createNeeded("InputBoxButton", &panel);
    button->setText(text);
    connect(this, button->clicked, [this, action] { (this->*action)(); });
    // Both buttons have the same style, so the panel simply takes the height of the latest one.
    panel.setHeight(button->height());
  };
  addButton(okText.empty() ? tr("Ok") : okText, &InputBox::accept);
  addButton(cancelText.empty() ? tr("Cancel") : cancelText, &InputBox::cancel);
  // The box joins the root only now, when its content is complete.
  root().addChild(this);
  applyStyle("InputBoxWindow");
  showOnTop(*this);
}

void displayTextInputBox(const std::string& title, const std::string& label, std::function<void(std::string)> accept,
                         std::function<void()> cancel) {
  displayInputBox(title, label, std::move(accept), std::move(cancel));
}

void displayNumberInputBox(const std::string& title, const std::string& label,
                           std::function<void(std::optional<SpinBox::Number>)> accept, std::function<void()> cancel,
                           SpinBox::Number minimum, SpinBox::Number maximum, SpinBox::Number value,
                           SpinBox::Number step) {
  // The spin box is the only field, so its value is values[0] even when there is a label.
  const auto box = make<InputBox>(
      title,
      [accept](const List& values) {
        // The box always gets this lambda as its handler, so an empty accept has to be caught
        // here.
        if (accept) accept(fromValue<std::optional<SpinBox::Number>>(values[0]));
      },
      std::move(cancel));
  box->addSpinBox(label, minimum, maximum, value, step);
  box->display();
}

Ref<InputBox> displayInputBox(const std::string& title, const std::string& message,
                              std::function<void(std::string)> accept, std::function<void()> cancel,
                              const std::string& text, int maximumLength) {
  const auto box = make<InputBox>(
      title,
      [accept](const List& values) {
        if (accept) accept(values[0].text());
      },
      std::move(cancel));
  // The message serves as the label of the line, and addField() leaves it out when it is empty.
  box->addLineEdit(message, text, maximumLength);
  box->display();
  return box;
}

}  // namespace qn
