#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/toolkit/library/mini_window.h"

namespace qn {

class MessageBox;

/// What a button or a key of a message box does. It may leave out the box.
class BoxAction {
 public:
  BoxAction() = default;
  template <class F>
  requires(!std::is_same_v<std::remove_cvref_t<F>, BoxAction>) BoxAction(F action) {
    if constexpr (std::is_invocable_v<F&, MessageBox&>)
      action_ = std::move(action);
    else
      action_ = [action = std::move(action)](MessageBox&) mutable { action(); };
  }
  explicit operator bool() const { return bool(action_); }
  void operator()(MessageBox& box) const {
    if (action_) action_(box);
  }

 private:
  std::function<void(MessageBox&)> action_;
};

struct BoxButton {
  std::string text;
  BoxAction action;
};

/// Tells the player something, or asks for a choice: a title, a text and a row of buttons, as large as the text needs.
/// Titles, texts and buttons come translated.
///
///     displayGeneralBox(tr("Delete"), tr("Really?"), {{tr("No"), [](MessageBox& box) { box.cancel(); }},
///                                                     {tr("Yes"), [](MessageBox& box) { remove(); box.ok(); }}});
class MessageBox : public MiniWindow {
  OBJECT(MessageBox)
 public:
  // Each tells its signal and closes the box. Whoever destroys the box itself hears neither.
  void ok();
  void cancel();
  Signal<"onOk", MessageBox&> confirmed;
  Signal<"onCancel", MessageBox&> cancelled;

  /// From right to left.
  Widget& addButton(const BoxButton& button);

  void compose(const std::string& title, const std::string& message, const std::vector<BoxButton>& buttons);
  /// Of the shop: always of one height, with a second text below the first.
  void composeShop(const std::string& title, const std::string& message, const std::string& description,
                   const std::vector<BoxButton>& buttons);
  void answerKeys(const BoxAction& enter, const BoxAction& escape);

  bool standsInColumns() const override { return false; }

 private:
  /// Gives the width of the row.
  int addButtons(const std::vector<BoxButton>& buttons);
};

/// The first button is the rightmost one. Buttons and keys close the box only when their actions do.
Ref<MessageBox> displayGeneralBox(const std::string& title, const std::string& message,
                                  const std::vector<BoxButton>& buttons, const BoxAction& enter = {},
                                  const BoxAction& escape = {});
Ref<MessageBox> displayGeneralSHOPBox(const std::string& title, const std::string& message,
                                      const std::string& description, const std::vector<BoxButton>& buttons,
                                      const BoxAction& enter = {}, const BoxAction& escape = {});

// With one button, which Enter and Escape press too.

Ref<MessageBox> displayInfoBox(const std::string& title, const std::string& message);
Ref<MessageBox> displayErrorBox(const std::string& title, const std::string& message);
Ref<MessageBox> displayCancelBox(const std::string& title, const std::string& message);
void alert(const std::string& message);

}  // namespace qn
