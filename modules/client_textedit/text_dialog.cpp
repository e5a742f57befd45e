/*
 * Opens windows in which a text is edited, and hands the accepted text to a callback or back to a
 * widget. Scripts come in through showForScript(), which sorts out their loose arguments, and C++
 * callers through show(), which builds the window and wires its handlers. The handlers share the
 * field, the options and a draft key. That key is empty for a single line, so only texts of
 * several lines are kept as drafts and asked about on closing.
 */
#include "modules/client_textedit/text_dialog.h"

#include "engine/game/session.h"
#include "engine/system/data.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/secret_text.h"
#include "engine/toolkit/text_edit.h"

namespace qn {

namespace {

bool isValid(const std::string& text, const TextDialog::Options& options) {
  if (options.range) {
    // With a range of 1 to 100, " 50 " passes because it is trimmed first, while "101" and "abc"
    // fail.
    const auto number = toNumber(trim(text));
    return number && *number >= (*options.range)[0] && *number <= (*options.range)[1];
  }
  return options.validation.empty() || regexSearch(text, options.validation).size() == 1;
}

/// As Lua names it.
const char* typeOf(const Value& value) {
  return value.isFlag() ? "boolean" : value.isCallable() ? "function" : value.isObject() ? "userdata" : "table";
}

}  // namespace

Class& TextDialog::type() {
  static Class c =
      Class::of<TextDialog>("TextDialog", Module::type())
          .operation("show", &TextDialog::showForScript)
          .operation("edit", &TextDialog::showForScript)
          .operation("hide", &TextDialog::hide)
          .operation("singlelineEditor",
                     [](TextDialog& dialog, const Value& text, const Value& callback) {
                       return &dialog.showForScript(text, {}, callback);
                     })
          .operation("multilineEditor", [](TextDialog& dialog, const Value& description, const Value& text,
                                           const Value& callback) {
            return &dialog.showForScript(text, Record{{"description", description}, {"multiline", true}}, callback);
          });
  return c;
}

MODULE(client_textedit, TextDialog, 150)

void TextDialog::init() {
  if (!LayoutLoader::the().importStyle("textedit")) throw std::runtime_error(Widget::failure());
}

void TextDialog::hide() {
  // The list is emptied before the first window goes, so nothing that runs during the destruction
  // can change the list being walked.
  for (const Open& each : std::exchange(open_, {}))
    if (each.window) each.window->destroy();
}

// Keeps the windows whose draft differs from the original text. A single line has an empty key,
// under which no draft is ever stored, so it is closed here. Entries whose window is already gone
// fall out of the list.
void TextDialog::closeUntouched() {
  for (const Open& each : std::exchange(open_, {})) {
    if (drafts_.has(each.draft) && each.window)
      open_.push_back(each);
    else if (each.window)
      each.window->destroy();
  }
}

Widget& TextDialog::showForScript(const Value& text, const Value& options, const Value& callback) {
  const auto given = options.isNone() || options.isCallable() ? Options() : fromValue<Options>(options);
  // For a widget, its text is edited and the result written back to it; the callback is not used.
  // The reference is weak because the widget may go while the dialog is open.
  if (auto* widget = dynamic_cast<Widget*>(text.object()))
    return show(publicText(*widget), given, [target = Weak<Widget>(widget)](const std::string& accepted) {
      if (target) target->setText(accepted);
    });
  if (!text.isNone() && !text.isText() && !text.isNumber())
    throw std::runtime_error(std::string("Invalid text type for client_textedit: ") + typeOf(text));
  // A function in the place of the options is taken as the callback, so a script can pass just a
  // text and a function.
  return show(text.isNone() ? "" : text.asText(), given,
              fromValue<Accepted>(options.isCallable() ? options : callback));
}

Widget& TextDialog::show(const std::string& text, const Options& options, Accepted accepted) {
  closeUntouched();
  const auto window = fromValue<Ref<WindowWidget>>(
      Widget::createNeeded(options.multiline ? "MultilineTextEditWindow" : "SinglelineTextEditWindow", &root()).get());
  const Ref<TextEdit> edit = &window->find<TextEdit>("text");
  const Ref<Widget> ok = &window->find("ok");
  window->setField("text", edit.get());
  if (options.title) window->setText(*options.title);
  if (options.width.isNumber()) window->setWidth(fromValue<int>(options.width));
  window->find("description").setText(options.description.value_or(""));
  window->find("description").setVisible(options.description.has_value());

  // The handlers below hold the field weakly. Some of them are stored in the field's own signal,
  // where a strong reference would keep it alive.
  const Weak<TextEdit> field = edit;
  const auto write = [field](const std::string& text) {
    field->setText(text);
    field->moveCursorToEnd();
  };
  auto& examples = window->find<ComboBox>("examples");
  examples.addOption(tr("Examples"), text);  // what is current already cannot be chosen
  for (const auto& [name, example] : options.examples) examples.addOption(name, example);
  examples.setVisible(!options.examples.empty());
  // An example comes below what the player has written, and makes room for the next one.
  const auto own = std::make_shared<std::string>(text), shown = std::make_shared<std::string>(text);
  connect(this, examples.optionChanged, [=, &examples](const std::string&, const Value& example) {
    // A field that differs from what was last put there has been edited, so its text becomes the
    // player's own. After "Hi" and example A the field holds "Hi\nA"; choosing B finds it
    // unedited, keeps "Hi" and gives "Hi\nB". The first entry brings back "Hi" alone.
    if (field->text() != *shown) *own = field->text();
    // The text that the dialog opened with does not count as the player's, so an example replaces
    // it.
    const bool isBelow = options.multiline && !own->empty() && *own != text;
    *shown = examples.currentIndex() == 0 ? *own : isBelow ? *own + '\n' + example.text() : example.text();
    write(*shown);
  });
  write(text);

  const auto check = [field, options, ok = Weak<Widget>(ok)] { ok->setEnabled(isValid(field->text(), options)); };
  // The title and the text make the key, so the same text opened again finds its draft. A second
  // window with the same text gets a longer key.
  const std::string draft =
      options.multiline ? drafts_.unusedKey(options.title.value_or("") + '\n' + text) : std::string();
  open_.push_back({window.get(), draft});
  const auto close = [window = Weak<Widget>(window.get())] {
    if (window) window->destroy();
  };
  const auto accept = [this, field, options, accepted, draft, close] {
    const std::string text = field->text();
    // Checked again, because the Enter key and the "Yes" of the question get here without the
    // button. An invalid text leaves the window open.
    if (!isValid(text, options)) return;
    // Dropped on acceptance, or the same text opened later would come up with this draft.
    drafts_.drop(draft);
    const Accepted tell = accepted;  // this handler ends with the window
    close();
    // Told last, when the window and the draft are gone, so the callback may open another dialog.
    if (tell) tell(text);
  };
  const auto cancel = [this, draft, accept, close, &window = *window] { drafts_.settle(window, draft, accept, close); };
  // Must follow write(), since keep() takes the field's present text as the original, and precede
  // check(), since it may put a draft there that has to be judged.
  if (options.multiline) drafts_.keep(*edit, draft);
  check();
  connect(this, edit->textChanged, check);
  connect(this, ok->clicked, accept);
  if (!options.multiline) connect(this, window->enterPressed, accept);
  connect(this, window->find("cancel").clicked, cancel);
  connect(this, window->escapePressed, cancel);
  if (!options.multiline) edit->selectAll();  // to be replaced by what he types
  showOnTop(*window, edit.get());
  return *window;
}

}  // namespace qn
