/*
 * Gives scripts the toolkit's boxes, search, tooltips and effects as globals, and some of them
 * also as fields of the box classes. Most entries are thin wrappers that take optional arguments,
 * put defaults in place of missing ones and call the C++ function. Message boxes take a longer
 * way: the script's table is read into buttons, the box is displayed with their texts alone, and
 * the callbacks are connected to it afterwards. Scripts pass arguments by position, so the order
 * of parameters in these wrappers is part of what they rely on.
 */
#include "engine/toolkit/library/published.h"

#include "engine/script/script_host.h"
#include "engine/toolkit/library/effects.h"
#include "engine/toolkit/library/input_box.h"
#include "engine/toolkit/library/message_box.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/toolkit/library/table.h"
#include "engine/toolkit/library/tooltips.h"

namespace qn {

namespace {

using Text = std::optional<std::string>;
using Number = std::optional<SpinBox::Number>;

// One entry of a script's button table; the description below names the fields that are read from
// it.
struct ScriptButton {
  std::string text;
  Ref<Callable> callback;
};
DESCRIBE(ScriptButton, text, callback)

/// From right to left. Scripts put other things into the same table.
std::vector<ScriptButton> buttonsIn(const Value& table) {
  // Keys are compared as text, which would put "10" before "2" in the map's own order.
  const auto entries = fromValue<std::map<std::string, Value>>(table);
  std::vector<ScriptButton> buttons;
  // Looking up 1, 2, 3 and so on keeps the script's order and passes over its other entries. It
  // ends at the first gap: of 1, 2 and 4 only two buttons are read.
  for (auto next = entries.find("1"); next != entries.end(); next = entries.find(std::to_string(buttons.size() + 1)))
    buttons.push_back(fromValue<ScriptButton>(next->second));
  return buttons;
}

std::vector<BoxButton> textsOf(const std::vector<ScriptButton>& buttons) {
  std::vector<BoxButton> texts;
  // The action stays empty because answer connects the script's callback to the button itself,
  // which lets the callback hear which one was clicked.
  for (const ScriptButton& button : buttons) texts.push_back({button.text, {}});
  return texts;
}

/// What a script connects hears the button that was clicked, and the box whose key was pressed.
Ref<MessageBox> answer(Ref<MessageBox> box, const std::vector<ScriptButton>& buttons, const Ref<Callable>& enter,
                       const Ref<Callable>& escape) {
  const auto hear = [](auto& signal, const Ref<Callable>& callback) {
    // A button or key without a callback is left as the box made it.
    if (callback) signal.add(signal.slotFor(callback), false);
  };
  // Child i of the holder is taken for button i. The box must therefore make its buttons in the
  // order of the texts it was given, with nothing before them.
  for (std::size_t i = 0; i < buttons.size(); ++i)
    hear(box->find("holder").children()[i]->clicked, buttons[i].callback);
  hear(box->enterPressed, enter);
  hear(box->escapePressed, escape);
  return box;
}

Ref<MessageBox> generalBox(const Text& title, const Text& message, const Value& table, const Ref<Callable>& enter,
                           const Ref<Callable>& escape) {
  // Read once and used twice, so that the texts and the callbacks have the same order and number.
  const auto buttons = buttonsIn(table);
  return answer(displayGeneralBox(title.value_or(""), message.value_or(""), textsOf(buttons)), buttons, enter, escape);
}

Ref<MessageBox> shopBox(const Text& title, const Text& message, const Text& description, const Value& table,
                        const Ref<Callable>& enter, const Ref<Callable>& escape) {
  const auto buttons = buttonsIn(table);
  return answer(
      displayGeneralSHOPBox(title.value_or(""), message.value_or(""), description.value_or(""), textsOf(buttons)),
      buttons, enter, escape);
}

/// A box with a title and a message, which may be numbers too.
Value simpleBox(Ref<MessageBox> (*display)(const std::string&, const std::string&)) {
  // The function pointer is captured by value, so one wrapper serves several boxes. A missing
  // title or message becomes an empty text.
  return toCallable(
      [display](const Text& title, const Text& message) { return display(title.value_or(""), message.value_or("")); });
}

void textInputBox(const std::string& title, const Text& label, std::function<void(std::string)> accept,
                  std::function<void()> cancel) {
  displayTextInputBox(title, label.value_or(""), std::move(accept), std::move(cancel));
}

void numberInputBox(const std::string& title, const Text& label, std::function<void(Number)> accept,
                    std::function<void()> cancel, Number minimum, Number maximum, Number value, Number step) {
  // Without limits from the script the whole range of the spin box is open; the value then starts
  // at 0 and moves in steps of 1.
  displayNumberInputBox(title, label.value_or(""), std::move(accept), std::move(cancel),
                        minimum.value_or(SpinBox::kLeast), maximum.value_or(SpinBox::kMost), value.value_or(0),
                        step.value_or(1));
}

Ref<InputBox> inputBox(const std::string& title, const Text& message, std::function<void(std::string)> accept,
                       std::function<void()> cancel, const Text& text, std::optional<int> maximumLength) {
  return displayInputBox(title, message.value_or(""), std::move(accept), std::move(cancel), text.value_or(""),
                         maximumLength.value_or(0));
}

/// The callback gets the fields' values as its arguments.
Ref<InputBox> emptyInputBox(const Text& title, const Ref<Callable>& accept, std::function<void()> cancel) {
  // The script may leave out the callback, so the handler checks for it when the values arrive.
  const auto handOver = [accept](const List& values) {
    if (accept) accept->call(values);
  };
  return make<InputBox>(title.value_or(""), handOver, std::move(cancel));
}

Value tooltips() {
  // Each function asks for the tooltips when it is called, not when this record is built. Scripts
  // look the functions up by these exact keys, unusual spelling included.
  return Record{{"display", toCallable([](const Value& text) { Tooltips::the().display(text); })},
                {"parseColoreDisplay",
                 toCallable([](const Text& markup) { Tooltips::the().displayColored(markup.value_or("")); })},
                {"displaySpecial",
                 toCallable([](const std::vector<TooltipEntry>& entries) { Tooltips::the().displaySpecial(entries); })},
                {"hide", toCallable([] { Tooltips::the().hide(); })},
                {"hideSpecial", toCallable([] { Tooltips::the().hideSpecial(); })}};
}

Value effects() {
  using Ms = std::optional<int>;
  // A fade takes 300 when the script names no time. The functions that cancel or stop something
  // have no defaults to fill in and are handed over directly.
  return Record{{"fadeIn", toCallable([](Widget& widget, Ms time) { fadeIn(widget, time.value_or(300)); })},
                {"fadeOut", toCallable([](Widget& widget, Ms time) { fadeOut(widget, time.value_or(300)); })},
                {"cancelFade", toCallable(cancelFade)},
                {"startBlink", toCallable([](Widget& widget, Ms time, Ms interval) {
                   // Without arguments the blinking gets a time of 0 and an interval of 500.
                   startBlink(widget, time.value_or(0), interval.value_or(500));
                 })},
                {"stopBlink", toCallable(stopBlink)}};
}

}  // namespace

void publishLibrary(ScriptHost& host) {
  // The values are built here and set in one loop below, so a new global needs just one more line
  // in this list.
  const std::pair<const char*, Value> all[] = {
      {"displayInfoBox", simpleBox(displayInfoBox)},
      {"displayErrorBox", simpleBox(displayErrorBox)},
      {"displayCancelBox", simpleBox(displayCancelBox)},
      {"displayGeneralBox", toCallable(generalBox)},
      {"displayGeneralSHOPBox", toCallable(shopBox)},
      {"alert", toCallable([](const Value& message) { alert(message.asText()); })},
      {"displayTextInputBox", toCallable(textInputBox)},
      {"displayNumberInputBox", toCallable(numberInputBox)},
      {"displayInputBox", toCallable(inputBox)},
      {"matchesSearch", toCallable([](const Text& text, const Text& search) {
         return matchesSearch(text.value_or(""), search.value_or(""));
       })},
      {"g_tooltip", tooltips()},
      {"g_effects", effects()},
      {"TABLE_SORTING_ASC", int{Table::Ascending}},
      {"TABLE_SORTING_DESC", int{Table::Descending}},
  };
  for (const auto& [name, value] : all) host.setGlobal(name, value);
  // The same function as the global displayGeneralBox, reached through the class; the shop box
  // below is doubled in the same way.
  MessageBox::type().setField("display", toCallable(generalBox));
  MessageBox::type().setField("displaySHOP", toCallable(shopBox));
  // Unlike the global displayInputBox, this makes a box with a title and callbacks but passes it
  // no message or text.
  InputBox::type().setField("create", toCallable(emptyInputBox));
}

}  // namespace qn
