#include "engine/toolkit/published.h"

#include "engine/script/script_host.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/interface.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/library/effects.h"
#include "engine/toolkit/library/input_box.h"
#include "engine/toolkit/library/message_box.h"
#include "engine/toolkit/library/tooltips.h"

namespace qn {

/// A button as scripts write it: {text = "Yes", callback = function(button) ... end}
struct ScriptButton {
  std::string text;
  Ref<Callable> callback;
};
DESCRIBE(ScriptButton, text, callback)

namespace {

template <FixedText N, class... A>
void hear(Signal<N, A...>& signal, const Ref<Callable>& handler) {
  if (handler) signal.add(Signal<N, A...>::slotFor(handler), false);
}

std::vector<BoxButton> textsOf(const std::vector<ScriptButton>& buttons) {
  std::vector<BoxButton> texts;
  for (const ScriptButton& button : buttons) texts.push_back({button.text, {}});
  return texts;
}

Ref<MessageBox> answeredBy(const Ref<MessageBox>& box, const std::vector<ScriptButton>& buttons,
                           const Ref<Callable>& enter, const Ref<Callable>& escape) {
  const auto& made = box->find("holder").children();
  for (std::size_t i = 0; i < buttons.size(); ++i) hear(made[i]->clicked, buttons[i].callback);
  hear(box->enterPressed, enter);
  hear(box->escapePressed, escape);
  return box;
}

using Text = const std::string&;
using Buttons = const std::vector<ScriptButton>&;
using Handler = Ref<Callable>;

void publishBoxes(ScriptHost& host) {
  host.publish("displayInfoBox", displayInfoBox);
  host.publish("displayErrorBox", displayErrorBox);
  host.publish("displayCancelBox", displayCancelBox);
  host.publish("alert", alert);
  host.publish("displayGeneralBox", [](Text title, Text message, Buttons buttons, Handler enter, Handler escape) {
    return answeredBy(displayGeneralBox(title, message, textsOf(buttons)), buttons, enter, escape);
  });
  host.publish("displayGeneralSHOPBox", [](Text title, Text message, Text description, Buttons buttons, Handler enter,
                                           Handler escape) {
    return answeredBy(displayGeneralSHOPBox(title, message, description, textsOf(buttons)), buttons, enter, escape);
  });

  using Write = std::function<void(std::string)>;
  using Cancel = std::function<void()>;
  host.publish("displayTextInputBox", displayTextInputBox);
  host.publish("displayNumberInputBox", [](Text title, Text label, std::function<void(int)> accept, Cancel cancel,
                                           int minimum, int maximum, std::optional<int> value,
                                           std::optional<int> step) {
    displayNumberInputBox(title, label, accept, cancel, minimum, maximum, value.value_or(minimum), step.value_or(1));
  });
  host.publish("displayInputBox", [](Text title, std::optional<std::string> message, Write accept, Cancel cancel,
                                     std::optional<std::string> text, std::optional<int> maximumLength) {
    return displayInputBox(title, message.value_or(""), accept, cancel, text.value_or(""), maximumLength.value_or(0));
  });
}

Value tooltips() {
  return Record{
      {"display", toCallable([](Value text) { Tooltips::the().display(text); })},
      {"parseColoreDisplay", toCallable([](Text markup) { Tooltips::the().displayColored(markup); })},
      {"displaySpecial",
       toCallable([](const std::vector<TooltipEntry>& entries) { Tooltips::the().displaySpecial(entries); })},
      {"hide", toCallable([] { Tooltips::the().hide(); })},
      {"hideSpecial", toCallable([] { Tooltips::the().hideSpecial(); })},
  };
}

Value effects() {
  using Time = std::optional<int>;
  return Record{
      {"fadeIn", toCallable([](Widget& widget, Time time) { fadeIn(widget, time.value_or(300)); })},
      {"fadeOut", toCallable([](Widget& widget, Time time) { fadeOut(widget, time.value_or(300)); })},
      {"cancelFade", toCallable(cancelFade)},
      {"startBlink", toCallable([](Widget& widget, Time time, Time interval) {
         startBlink(widget, time.value_or(0), interval.value_or(500));
       })},
      {"stopBlink", toCallable(stopBlink)},
  };
}

}  // namespace

void publishWidgets(ScriptHost& host) {
  host.setGlobal("rootWidget", Value(&root()));
  host.setGlobal("g_widgets", Value(&Interface::the()));
  host.setGlobal("g_keyboard", Value(&keyboard()));
  host.setGlobal("g_tooltip", tooltips());
  host.setGlobal("g_effects", effects());
  publishBoxes(host);
  publishWidgetClasses();
}

}  // namespace qn
