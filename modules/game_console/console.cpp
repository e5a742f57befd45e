/*
 * Ties the parts of the chat to the game screen: it builds them, connects mouse, keys and options,
 * and passes on what other modules ask for. onInit() makes the chat with its two fixed tabs, and
 * onGameStart() fills in what an earlier chat or game has left. onGameEnd() hands the state over
 * and then empties the tabs for the next game. onTerminate() hands it over, too, and gives the
 * keys back. The order within these methods matters, as later steps use the tabs and connections
 * that earlier ones have made.
 */
#include "modules/game_console/console.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/graphics/window.h"
#include "engine/system/settings.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/popup_menu.h"
#include "modules/client_options/options.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_console/chat_handover.h"
#include "modules/game_console/key_focus.h"
#include "modules/game_console/menus.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_menu.h"
#include "modules/game_walk/key_walking.h"

namespace qn {

using namespace game_console;

namespace {

constexpr int kBetweenLooksMs = 100;  // whether the mouse button is still held
// Client versions, both included: from 820 to 861 there are the NPC tab and the reports together.
constexpr int kFirstWithNpcTab = 820, kLastWithReports = 861;
constexpr const char* kReadBeside = "readOnlyTab";

/// The typing indicator is only sent in tabs whose text nearby players will see.
void showTyping(const Chat& chat) {
  const ChatTab& tab = chat.input.tab();
  if (LocalPlayer* player = session().localPlayer())
    player->setTyping(tab.isFixed() && chat.input.isOpen() && !tab.line.text.empty());
}

/// A world that offers the options tells them at login.
bool worldOffersLocating() { return session().offersLocateOptions() && session().latest<event::LocateOptions>(); }

}  // namespace

MODULE(game_console, Console, 1025)

Console::Console() = default;
Console::~Console() = default;

void Console::onInit() {
  auto* screen = loaded<GameInterface>();
  if (!screen) throw std::runtime_error("there is no game screen for the chat to stand on");
  // Before loadUi(), so that the class is known by the time the interface is built.
  addWidgetClass(ChatTab::type());
  chat_ = std::make_unique<Chat>(this, loadUi("console", &screen->bottomPanel()));
  connect(this, chat_->sending.saidToNpcs, [this](const std::string& text) { saidToNpcs(text); });
  connectMouse(*screen);
  bindKeys(screen->rootPanel());
  keepKeysInChat(this, *screen, chat_->input.edit());
  supplyThingMenu(screen->thingMenu());
  // Only now, after connectMouse(): its listener on the opening of tabs is what connects the lines
  // of these two to the mouse.
  chat_->tabs.openFixed();

  // The indicator depends on the text, on whether the input is open and on the tab, so a change of
  // any of the three works it out anew.
  const auto typing = [&chat = *chat_] { showTyping(chat); };
  connect(this, chat_->input.edit().textChanged, typing);
  connect(this, chat_->input.edit().visibilityChanged, typing);
  connect(this, chat_->tabs.bar().tabChanged, typing);
  connect(this, screen->fullViewChanged, [this](bool on) { chat_->floating.setFullView(on); });
  chat_->floating.setFullView(screen->isFullView());
  followOption(this, &Options::consoleMaxLines, [this](int) { limitLines(); });
  followOption(this, &Options::showHighlightedUnderline, [this](bool on) { chat_->tabs.underlinesKeywords = on; });
  connect(this, settings().othersChanged, [this] { chat_->filter.load(); });
  // Last, because it looks for the tab to read beside by its title, and finds only tabs that are
  // open.
  load();
}

// Trimming drops lines for good, so this waits while a mouse button is held and looks again every
// 100 ms. It then takes the option as it stands at that moment, not the value that set it off.
void Console::limitLines() {
  // The slider passes over small numbers while it is dragged.
  if (Window::the().isAnyButtonPressed())
    scheduleEvent(
        this, [this] { limitLines(); }, kBetweenLooksMs);
  else
    chat_->tabs.setMaxLines(options().consoleMaxLines);
}

void Console::onTerminate() {
  PopupMenu::closeGameMenu();
  chat_->filterWindow.close();
  chat_->channels.closeWindows();
  chat_->reports.closeWindow();
  // What follows reads the widgets, so without them nothing is handed over or saved.
  if (!hasUi()) return;
  handOverChat(*chat_);  // the login's lines, when the game has not come as far as onGameEnd
  save();
  chat_->floating.setFullView(false);
  // The walking keys and the key mode belong to other modules and would outlast the console:
  // letters would go on walking with no chat left to switch them back.
  if (auto* walking = loaded<KeyWalking>()) walking->setLettersWalk(false);
  keybind().setChatMode(ChatMode::On);
}

void Console::load() {
  chat().input.load();
  chat().filter.load();
  // When onInit() calls this, just the fixed tabs are open, so only one of those can be found.
  // Another tab that was read beside comes back through takeOverChat().
  if (ChatTab* read = chat().tabs.named(settings().node(kSettingsNode).get(kReadBeside).text()))
    chat().readOnly.show(*read);
}

void Console::save() {
  const ChatTab* read = chat_->readOnly.tab();
  // An empty title is written when no tab is read beside, so that the former one does not come
  // back.
  settings().merge(kSettingsNode, {{"showHighlightedUnderline", chat_->tabs.underlinesKeywords},
                                   {kReadBeside, read ? read->text() : ""}});
}

// Mouse and keys

void Console::connectMouse(GameInterface& screen) {
  Chat& chat = *chat_;
  // Used at once for the view that is read beside, and for the view of each tab as it opens.
  const auto connectLines = [this, &chat, &screen](LineView& view) {
    connect(this, view.keywordClicked, [&chat](const std::string& keyword) { chat.sending.sayKeyword(keyword); });
    connect(this, view.clicked, [&screen] { screen.focusRefused(); });
    shareSelection(view);
  };
  connectLines(chat.readOnly.view());
  connect(this, chat.tabs.opened, [this, &chat, connectLines](ChatTab& tab) {
    connectLines(tab.view());
    // Tied to the tab and not to the console, because the function holds a reference to the tab
    // and must not outlive it.
    connect(&tab, tab.view().menuRequested, [this, &chat, &tab](ChatLine* line, Point at) {
      showLineMenu(chat, tab, line, at, speakerActions.entries());
    });
  });
  connect(this, chat.tabs.menuRequested, [&chat](ChatTab& tab, Point at) { showTabMenu(chat, tab, at); });
  connect(this, chat.input.edit().mousePressed, [&screen] { screen.focusRefused(); });

  Widget& readOnly = chat.readOnly.button();
  connect(this, readOnly.clicked, [&chat](Point at) { showReadOnlyMenu(chat, at); });
  connect(this, readOnly.mousePressed, [&chat](Point at, MouseButton button) {
    if (button == MouseButton::Right) showReadOnlyMenu(chat, at);
    // Only the right button counts as handled here; a left press goes on, so that it can become
    // the click above.
    return button == MouseButton::Right;
  });
  connect(this, ui().find("channelsButton").clicked, [&chat] { chat.channels.askForList(); });
  connect(this, ui().find("ignoreButton").clicked, [&chat] { chat.filterWindow.open(); });
  connect(this, ui().find("exivaOption").clicked, [this] {
    if (worldOffersLocating()) locateClicked();
  });
}

void Console::bindKeys(Widget& screen) {
  Chat& chat = *chat_;
  Widget* panel = &ui();
  setKeyboardAnchor(*panel);
  bindKeyPress(
      "Ctrl+C", [this] { return copySelection(); }, &screen);
  setUpLine(chat.input.edit());
  bindKeyDown(
      "Escape", [&chat] { return chat.input.pressEscape(); }, &chat.input.edit());
  bindKeyPress("Shift+Up", [&chat] { chat.input.recall(1); });
  bindKeyPress("Shift+Down", [&chat] { chat.input.recall(-1); });
  // True ends the key's way here, so the press that opens the chat does not send a line as well.
  bindKeyDown("Enter", [&chat] { return chat.input.pressEnter(); });  // before the line is sent
  // Elsewhere it leads to the chat: while that is hidden, and from a window that does nothing with it.
  const auto isEnterFree = [&chat, &screen] {
    // With the game screen in focus, Enter is free only while the chat is hidden. With a window in
    // focus it is free unless a text field has the keys, which may need Enter itself.
    const Widget* holder = root().focusedChild();
    if (holder == &screen) return chat.floating.isHidden();
    const bool isWriting = dynamic_cast<const TextEdit*>(InputRouter::the().focusedWidget());
    return screen.isVisible() && dynamic_cast<const WindowWidget*>(holder) && !isWriting;
  };
  bindKeyPress(
      "Enter",
      [&chat, isEnterFree](int, int heldMs) {
        // Only the first press counts, not the repeats while the key is held down.
        const bool isHeard = heldMs == 0 && isEnterFree();
        if (isHeard) chat.channels.writeIn(chat.tabs.current());
        return isHeard;
      },
      &root());

  Keybind& keys = keybind();
  // With Ctrl or Alt, hotkeys come before the line's own keys, such as those that copy.
  const auto isWritten = [&chat](const std::string& combo, ChatMode mode) {
    // The mask lets Shift pass: Shift+A is still writing if the field uses it, while Ctrl+C has a
    // modifier left over and stays free for a hotkey.
    const KeyPress press = keyPressOf(combo);
    return mode == ChatMode::On && !(press.modifiers & ~ShiftModifier) &&
           chat.input.edit().uses(press.key, press.modifiers);
  };
  keys.holders.add(this, "writing", 1, {isWritten, tr("While the chat is on, this key only writes."), tr("Chat")});
  connect(this, keys.add(this, {N_("Chat Channel"), N_("Next Channel"), "Tab", "", false, panel})->repeated, [&chat] {
    chat.tabs.bar().selectNextTab();
    return true;
  });
  connect(this, keys.add(this, {N_("Chat Channel"), N_("Previous Channel"), "Shift+Tab", "", false, panel})->repeated,
          [&chat] {
            chat.tabs.bar().selectPrevTab();
            return true;
          });
  keys.add(this, {N_("Chat"), N_("Send current chat line"), {"Enter", ""}, "", false, panel},
           [&chat] { chat.sending.sendInput(); });
  bindKeyDown("Shift+Enter", [&chat] { chat.sending.sendInput(); });  // Shift may still be down from a "!"
  keys.add(this, {N_("Chat Channel"), N_("Open Channel List"), "Ctrl+O", "", false, &screen},
           [&chat] { chat.channels.askForList(); });
  // While the letters walk, E is a step also with Ctrl held for a click.
  keys.add(this, {N_("Chat Channel"), N_("Close Current Channel"), {"Ctrl+E", ""}, "", false, &screen},
           [&chat] { chat.tabs.close(chat.tabs.current()); });
  keys.add(this, {N_("Chat Channel"), N_("Open Help Channel"), "Ctrl+H", "", false, panel},
           [&chat] { chat.channels.joinHelp(); });
}

void Console::setUpLine(TextEdit& line) {
  line.setPassedKeys({"Left", "Right", "Ctrl+Left", "Ctrl+Right", "Numpad1", "Numpad2", "Numpad3", "Numpad4", "Numpad5",
                      "Numpad6", "Numpad7", "Numpad8", "Numpad9", "NHome", "NEnd", "NLeft", "NRight", "Ctrl+A"});
  line.setMaximumLength(255);
  // A selection in the line comes first: the result is then false and the field copies its own.
  // Otherwise the lines selected in a tab are copied.
  bindKeyPress(
      "Ctrl+C", [this, &line] { return !line.hasSelection() && copySelection(); }, &line);
  bindKeyPress(
      "Ctrl+A", [&line] { line.setText({}); }, &line);
}

void Console::writeToNpcs(const std::string& begun) {
  // The tab is chosen first, since insertText() writes into whatever line the input shows by then.
  chat().channels.writeIn(chat().tabs.openNpcs());
  insertText(begun);
}

void Console::supplyThingMenu(ThingMenu& menu) {
  TalkFilter& filter = chat_->filter;
  menu.supply(this, MenuEntry::PrivateChat, {.holds = [this](const MenuThings&) { return hasOwnChannel(); }});
  const auto isIgnored = [&filter](const MenuThings& things) { return filter.ignored.has(things.creature->name()); };
  const auto change = [&filter, isIgnored](const MenuThings& things) {
    // Asks again when the entry is chosen, so it turns round the state of that moment and not the
    // one the menu was opened with.
    isIgnored(things) ? filter.unignore(things.creature->name()) : filter.ignore(things.creature->name());
  };
  menu.supply(this, MenuEntry::Ignore, {.chosen = change, .holds = isIgnored});
}

void Console::shareSelection(LineView& lines) {
  connect(this, lines.mousePressed, [this, &lines] {
    // At most one view keeps a selection, so Ctrl+C has a single source however many tabs there
    // are.
    if (selected_ && selected_.get() != &lines) selected_->clearSelection();
    selected_ = &lines;
  });
}

bool Console::copySelection() {
  // A selection in a tab that is out of sight or gone is not copied. The result is false then,
  // which leaves the key to others.
  const std::string text = selected_ && selected_->isVisible() ? selected_->selectedText() : "";
  if (!text.empty()) Window::the().setClipboardText(text);
  return !text.empty();
}

// A game

void Console::onGameStart() {
  ChatTabs& tabs = chat_->tabs;
  const int version = session().clientVersion();
  if (version >= kFirstWithNpcTab)
    tabs.openNpcs();
  else if (ChatTab* npcs = tabs.ofKind(ChatTab::Kind::Npcs))
    tabs.remove(*npcs);
  tabs.select(tabs.local());
  if (auto* screen = loaded<GameInterface>(); screen && version <= kLastWithReports)
    keybind().add(phase(), {N_("Dialogs"), N_("Open Rule Violation"), "Ctrl+R", "", false, &screen->rootPanel()},
                  [this] { chat_->reports.openWindow(); });
  showLocateButton();
  connect(phase(), Session::heard<event::LocateOptions>(), [this] { showLocateButton(); });
  chat_->input.applyChoice();
  // Needs the tabs opened above. False both when nothing was left and when the connection had
  // held, so the reports and the channels react only to a real loss.
  const bool wasConnectionLost = takeOverChat(*chat_);
  if (wasConnectionLost) chat_->reports.connectionLost();
  chat_->channels.rejoin(phase(), wasConnectionLost);
}

void Console::showLocateButton() {
  Widget& button = ui().find("exivaOption");
  // Three states: unknown to this version, the button is off; known but not offered by the world,
  // it can be pointed at and the tooltip says why; offered, it is lit and a click has an effect.
  const bool isKnown = session().offersLocateOptions(), isOffered = worldOffersLocating();
  button.setEnabled(isKnown);
  button.setOn(isOffered);
  if (!isKnown) return button.removeTooltip();
  button.setTooltip(isOffered ? tr("Select Characters that can Exiva you")
                              : tr("Exiva Options are only available on Optional Pvp game worlds"));
}

void Console::onGameEnd() {
  if (!hasUi()) return;
  Chat& chat = *chat_;
  chat.input.endForNow();
  // Has to come before the loop that empties the tabs. It has copied the list of lines, so clear()
  // does not touch what is handed over.
  handOverChat(chat);
  chat.channels.rememberOpen();
  chat.floating.setHidden(false);
  // Only the fixed tabs are sure to outlast the loop below and the game. The handover has already
  // noted which tab was read, so closing loses nothing there, and save() at the end can write only
  // a fixed title.
  if (const ChatTab* read = chat.readOnly.tab(); !read || !read->isFixed()) chat.readOnly.close();
  // all() gives a list of its own, so tabs may be removed while it is walked through.
  for (ChatTab* tab : chat.tabs.all()) {
    tab->line = {};
    // These stay open between games, so they are emptied where the others are removed. The unread
    // mark does not go with the lines and is taken off separately.
    if (tab->isFixed() || tab->kind == ChatTab::Kind::Npcs) {
      tab->lines().clear();
      tab->markRead();
    } else {
      chat.tabs.remove(*tab);
    }
  }
  chat.input.setSayMode(kUsualSayMode);
  // The loop has emptied the line in the tab only; if the same tab is still in front, the input
  // would go on showing the old text.
  chat.input.showLineOf(chat.tabs.current());
  chat.filterWindow.close();
  chat.channels.closeWindows();
  chat.reports.closeWindow();
  save();
}

// What others ask for

Chat& Console::chat() const {
  ui();  // throws where it has gone
  return *chat_;
}

bool Console::isChatEnabled() const { return chat().input.isOpen(); }
void Console::toggleChat() { chat().input.toggle(); }
// Follows the rules of the Enter key, so nothing happens offline or while hotkeys are disabled.
// The result does not matter here.
void Console::switchChatOnCall() { chat().input.pressEnter(); }
void Console::setTextEditText(const std::string& text) { chat().input.setText(text); }
void Console::insertText(const std::string& text) { chat().input.insertText(text); }
void Console::sendMessage(const std::string& text) { chat().sending.send(text, chat().tabs.current()); }
void Console::sayToNpcs(const std::string& text) { chat().sending.sayKeyword(text); }
bool Console::hasOwnChannel() const { return chat().tabs.ownChannel(); }

void Console::addText(const std::string& text, const std::string& tab, std::optional<Color> color) {
  // A title that no open tab bears drops the text silently, and so does a locked tab.
  if (ChatTab* found = chat().tabs.named(tab)) chat().tabs.addText(*found, text, {color});
}

}  // namespace qn
