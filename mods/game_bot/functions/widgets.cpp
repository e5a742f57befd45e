// Tabs, layouts from texts, and single widgets with an id.

#include "engine/graphics/window.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/layout_loader.h"
#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/scheduler.h"

namespace qn::game_bot {

namespace {

using Text = std::optional<std::string>;

constexpr std::size_t kLongestPlainTab = 7;  // characters; a longer name gets the small font

// Only makes the tab. Whether the bar is switched on and the host hears of it is left to the
// caller.
Widget& newTab(TabBar& tabs, const std::string& name) {
  const CodeOwnerScope nobody(nullptr);  // the tabs of a set that has failed can still be looked through
  Widget& tab = tabs.addTab(name, Widget::createNeeded("BotPanel"));
  // The size counts bytes, so a letter that takes two in UTF-8 counts twice. Seven still get the
  // usual font, eight the small one.
  if (name.size() > kLongestPlainTab) tab.set("font", "small-9px");
  return tab;
}

// Widgets of scripts go into the child "content" of a tab's panel, not into the panel itself.
Widget& contentOf(TabBar& tabs, const Widget& tab) { return needed(tabs.tabPanel(&tab)).find("content"); }

// A name stands for one tab: asked for again, it gives the content of the tab that is there, and
// neither the bar nor the host is touched.
Widget& addTab(ScriptSet& set, const std::string& name) {
  TabBar& tabs = set.tabs();
  if (const Widget* known = tabs.tab(name)) return contentOf(tabs, *known);
  Widget& content = contentOf(tabs, newTab(tabs, name));
  tabs.setOn(true);
  set.host().tabsChanged();
  return content;
}

bool importStyle(ScriptSet& set, const Value& given) {
  if (!given.isText()) throw std::runtime_error("Invalid parameter for importStyle, should be string");
  const std::string& text = given.text();
  // One line that has "qnui" anywhere behind its first character is taken for a file name, such as
  // "/skin.qnui". With a line break in it, it is the style itself, whatever else it says.
  const bool isFile = text.find('\n') == text.npos && text.find("qnui", 1) != text.npos;
  // The added line break makes sure that the last line of a style given as text is ended.
  return LayoutLoader::the().importStyle(isFile ? set.pathOf(text) : text + "\n");
}

Widget* addClickable(ScriptSet& set, const char* style, const Text& id, const Text& text, const Value& onClick,
                     Widget* parent) {
  Widget& widget = set.addWidget(style, id.value_or(""), text.value_or(""), parent);
  // Without a handler, a click warns the player instead of doing nothing.
  widget.set("onClick", onClick.isNone() ? set.function([&set] { set.warn(kNoCallback); }) : onClick);
  return &widget;
}

/// The handler hears the first text too: scripts keep their default that way, and may read it in the next line. One
/// that asks for what is made after the field hears it once the script has gone on.
Widget* addTextEdit(ScriptSet& set, const Text& id, const Text& text, const Value& onTextChange, Widget* parent) {
  Widget& edit = set.addWidget("BotTextEdit", id.value_or(""), text.value_or(""), parent);
  // Connected before the first call below, so the field is already listening if that call fails.
  set.call("UI.onWritten", &edit, onTextChange);
  const Ref<Callable> handler = onTextChange.callable();
  if (!handler) return &edit;
  // A copy, since the handler may write into the field. The later try compares with it.
  const std::string first = edit.text();
  try {
    handler->call(List{&edit, first});
  } catch (const std::exception&) {
    // The delay of 0 puts the second try behind the running script. The handler is skipped if the
    // field has been destroyed by then or holds another text. An error in this second try is not
    // caught here.
    set.schedule(0, [edit = Ref(&edit), handler, first] {
      if (!edit->isDestroyed() && edit->text() == first) handler->call(List{edit.get(), first});
    });
  }
  return &edit;
}

/// It shows and changes what is stored, and knows no macro.
Widget* addMacroSwitch(ScriptSet& set, const std::string& name, const Text& keys, Widget* parent) {
  // The count of macros makes the id: with three of them it is "macro_3". Two switches made at the
  // same count would share it.
  const std::string id = fmt::format("macro_{}", set.scheduler().macroCount());
  Widget& toggle = set.addWidget("BotSwitch", id, switchText(name, keys.value_or("")), parent);
  // A macro whose state was not stored yet starts switched off.
  toggle.setOn(set.storage().child("_macros").get(name).isTrue());
  connect(&set, toggle.clicked, [&set, &toggle, name] {
    // The table is the one that Macro::setOn writes. A click turns round what is stored there and
    // not what the switch shows, so the two agree again after it even if they had drifted apart.
    const LiveTable states = set.storage().child("_macros");
    toggle.setOn(!states.get(name).isTrue());
    states.set(name, toggle.isOn());
  });
  return &toggle;
}

}  // namespace

void addWidgetFunctions(ScriptSet& set) {
  // Made by newTab and not by addTab, so the main tab alone does not switch the tab bar on.
  Widget* mainTab = &contentOf(set.tabs(), newTab(set.tabs(), "Main"));
  set.names().set("tabs", &set.tabs());
  set.names().set("mainTab", mainTab);

  // Ahead of what he presses: that goes by what he has written.
  connect(
      &set, Window::the().mousePressed, [&set](Point at, MouseButton) { set.call("UI._notePress", at); }, Order::First);

  set.define("addTab", [&set](const std::string& name) { return &addTab(set, name); });
  // Makes the tab if there is none of this name, as addTab does.
  set.define("setDefaultTab", [&set](const std::string& name) { set.setPanel(&addTab(set, name)); });
  set.define("importStyle", [&set](const Value& text) { return importStyle(set, text); });
  set.define("setupUI", [&set](const std::string& layout, Widget* parent) { return &set.setupUi(layout, parent); });
  set.define("_isPlayerActing", [] { return InputRouter::the().isInputHeard(); });
  set.define("createWidget", [&set](const std::string& style, Widget* parent) {
    ScriptSet::mark(*Widget::createNeeded(style, &set.panel(parent)));
  });

  // Differs from addButton in nothing but the style; both go through addClickable.
  set.define("addSwitch", [&set](const Text& id, const Text& text, const Value& onClick, Widget* parent) {
    return addClickable(set, "BotSwitch", id, text, onClick, parent);
  });
  set.define("addButton", [&set](const Text& id, const Text& text, const Value& onClick, Widget* parent) {
    return addClickable(set, "BotButton", id, text, onClick, parent);
  });
  set.define("addTextEdit", [&set](const Text& id, const Text& text, const Value& onTextChange, Widget* parent) {
    return addTextEdit(set, id, text, onTextChange, parent);
  });
  set.define("addLabel", [&set](const Text& id, const Text& text, Widget* parent) {
    return &set.addWidget("BotLabel", id.value_or(""), text.value_or(""), parent);
  });
  set.define("addSeparator", [&set](const Text& id, Widget* parent) {
    return &set.addWidget("BotSeparator", id.value_or(""), "", parent);
  });
  set.define("_addPanel",
             [&set](const std::string& style, Widget* parent) { return &set.addWidget(style, "", "", parent); });
  set.define("_addMacroSwitch", [&set](const std::string& name, const Text& keys, Widget* parent) {
    return addMacroSwitch(set, name, keys, parent);
  });
  // The id comes from the keys, as in "hotkey_F1", or is a bare "hotkey_" without them. Unlike a
  // macro's switch, this one gets no stored state and no click handler here.
  set.define("_addHotkeySwitch", [&set](const std::string& name, const Text& keys, Widget* parent) {
    return &set.addWidget("BotSwitch", "hotkey_" + keys.value_or(""), switchText(name, keys.value_or("")), parent);
  });
}

}  // namespace qn::game_bot
