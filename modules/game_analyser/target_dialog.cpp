/*
 * Shows a dialog with one number field and hands the number to a callback. Enter and the ok button
 * read the field, call back and then destroy the dialog; escape, cancel and the end of the game
 * destroy it without a call. If the question asks for it, checkNumber corrects the text while one
 * types.
 */
#include "modules/game_analyser/target_dialog.h"

#include "engine/base/ownership.h"
#include "engine/base/text.h"
#include "engine/game/session.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"
#include "modules/game_analyser/figures.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_analyser {

void askForTarget(Object& owner, const TargetQuestion& question, std::function<void(double)> answered) {
  if (Widget* earlier = root().childById("analyserTargetWindow")) earlier->destroy();
  const Ref<WindowWidget> made = loadLayout<WindowWidget>("/game_analyser/styles/target");
  WindowWidget& dialog = *made;
  endWith(&owner, dialog);
  dialog.setText(question.title);
  dialog.find("caption").setText(question.caption);
  dialog.find("text").change(&ComputedStyle::image,
                             Image::load(std::string("/images/game/analyzer/labels/") + question.picture));

  const Ref<TextEdit> field = &dialog.find<TextEdit>("target");
  // Renamed only after the lookup, which goes by the id in the layout.
  field->setId(question.fieldId);
  field->setText(numberText(question.value));
  // Connected after the first text is set, so that the given value is not filtered.
  if (question.isFiltered)
    connect(&dialog, field->textChanged,
            [](Widget& edit, const std::string& text, const std::string&) { checkNumber(edit, text); });

  const auto close = [&dialog] { dialog.destroy(); };
  // Holds the field and a copy of the callback, since it runs after this function has returned.
  const auto accept = [close, field, answered] {
    answered(numberOrZero(withoutThousands(field->text())));
    close();
  };
  connect(&dialog, dialog.enterPressed, accept);
  connect(&dialog, dialog.find("ok").clicked, accept);
  connect(&dialog, dialog.escapePressed, close);
  connect(&dialog, dialog.find("cancel").clicked, close);
  connect(&dialog, session().gameEnded, close);
  field->focus();
}

void checkNumber(Widget& edit, const std::string& text) {
  std::string digits = text;
  std::erase_if(digits, [](char c) { return c == ',' || c == '.' || c == ' '; });
  // A lone "-" may stand, but "-5" becomes "0". That is a single character, so checking it again
  // changes nothing.
  if (text.size() > 1 && toNumber(digits).value_or(-1) < 0) edit.setText("0");
}

}  // namespace qn::game_analyser
