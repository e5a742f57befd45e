#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/toolkit/library/spin_box.h"
#include "engine/toolkit/library/window_widget.h"

namespace qn {

/// A small form: fields below each other, and the buttons Ok and Cancel, which Enter and Escape press too. Ok hands
/// over the fields' values in the order in which they were added; both close the box.
///
///     auto box = make<InputBox>(tr("New list"), [](const List& values) { add(values[0].text(), values[1].flag()); });
///     box->addLineEdit(tr("Name"));
///     box->addCheckBox(tr("For all characters"));
///     box->display();
class InputBox : public WindowWidget {
  OBJECT(InputBox)
 public:
  using Accept = std::function<void(const List& values)>;

  InputBox() = default;
  InputBox(std::string title, Accept accept, std::function<void()> cancel = {});

  // Without a label text, the field has none. Lengths count characters; 0: any.

  Widget& addLabel(const std::string& text);
  Widget& addLineEdit(const std::string& label, const std::string& text = {}, int maximumLength = 0);
  Widget& addTextEdit(const std::string& label, const std::string& text = {}, int maximumLength = 0,
                      int visibleLines = 1);
  Widget& addCheckBox(const std::string& text, bool checked = false);
  /// Its value is the chosen option, a record with "text".
  Widget& addComboBox(const std::string& label, const std::vector<std::string>& options);
  /// Its value is none where the player has left no number.
  Widget& addSpinBox(const std::string& label, SpinBox::Number minimum, SpinBox::Number maximum, SpinBox::Number value,
                     SpinBox::Number step = 1);

  /// Shows it. Without texts, the buttons are "Ok" and "Cancel" in the player's language.
  void display(std::string okText = {}, std::string cancelText = {});

  void accept();
  void cancel();

 private:
  Widget& addField(const std::string& label, const char* style, const char* value);

  struct Input {
    Ref<Widget> field;
    Name value;  // the property that it is read by
  };
  std::vector<Input> inputs_;
  Accept accept_;
  std::function<void()> cancel_;
};

void displayTextInputBox(const std::string& title, const std::string& label, std::function<void(std::string)> accept,
                         std::function<void()> cancel = {});
/// Nothing is handed over when the player has emptied the field.
void displayNumberInputBox(const std::string& title, const std::string& label,
                           std::function<void(std::optional<SpinBox::Number>)> accept, std::function<void()> cancel,
                           SpinBox::Number minimum, SpinBox::Number maximum, SpinBox::Number value,
                           SpinBox::Number step = 1);
/// A message, unless it is empty, and one line to write in, which has the focus.
Ref<InputBox> displayInputBox(const std::string& title, const std::string& message,
                              std::function<void(std::string)> accept = {}, std::function<void()> cancel = {},
                              const std::string& text = {}, int maximumLength = 0);

}  // namespace qn
