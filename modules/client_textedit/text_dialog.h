#pragma once

#include <array>
#include <optional>

#include "engine/modules/module.h"
#include "engine/toolkit/widget.h"
#include "modules/client_textedit/drafts.h"

namespace qn {

/// The dialog in which any module or script lets the player edit a text. It outlives the game.
class TextDialog : public Module {
  OBJECT(TextDialog)
 public:
  /// Texts are shown as they are.
  struct Options {
    std::optional<std::string> title, description;
    bool multiline = false;
    Value width;                                 // counts when it is a number
    std::string validation;                      // a regular expression that must match exactly once
    std::optional<std::array<double, 2>> range;  // the text must be a number within it; then that is the only check
    std::vector<std::array<std::string, 2>> examples;  // name and text
  };
  using Accepted = std::function<void(const std::string&)>;

  void init() override;
  void terminate() override { hide(); }

  /// In place of one that is open; one in which the player has written stays open below. The handler gets a valid text,
  /// after the window has closed.
  Widget& show(const std::string& text, const Options& options, Accepted accepted);
  /// All of them, without an answer.
  void hide();

 private:
  /// The text may be a widget, and the options may be left out.
  Widget& showForScript(const Value& text, const Value& options, const Value& callback);

  struct Open {
    Weak<Widget> window;
    std::string draft;  // its key; empty for a single line
  };
  void closeUntouched();

  std::vector<Open> open_;
  Drafts drafts_{this};  // of several lines; a single one is soon written again
};

DESCRIBE(TextDialog::Options, title, description, multiline, width, validation, range, examples)

}  // namespace qn
