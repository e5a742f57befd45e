/*
 * Keeps one text field in step with the unfinished line of the current tab, and switches between
 * writing and walking. Each edit is stored in the tab that tab_ names, and a change of tab loads
 * the other line into the field. The player's choice is kept in the settings; an input that Enter
 * opens against that choice is open only for now. Lines sent go into a saved history, through
 * which recall() steps.
 */
#include "modules/game_console/chat_input.h"

#include "engine/base/translate.h"
#include "engine/system/settings.h"
#include "modules/client_options/options.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_walk/key_walking.h"

namespace qn::game_console {

namespace {

constexpr std::size_t kMostRemembered = 500;

bool isSwitchBlocked() {
  const auto* screen = loaded<GameInterface>();
  return screen && screen->isFocusHeld();
}
bool mayKeysSwitch() { return session().isOnline() && !hotkeyBlocks().areHotkeysDisabled() && !isSwitchBlocked(); }

}  // namespace

ChatInput::ChatInput(Object* owner, Widget& panel, ChatTabs& tabs)
    : edit_(panel.find<TextEdit>("consoleTextEdit")),
      toggle_(panel.find("toggleChat")),
      sayModeButton_(panel.find("sayModeButton")) {
  connect(owner, edit_.textChanged, [this](const std::string& text, const std::string&) {
    if (!tab_) return;
    tab_->line.text = text;
    // An edit ends the recalling. showLineOf() and recall() set the text themselves, so they put
    // the position back afterwards.
    tab_->line.recalled = 0;
  });
  connect(owner, tabs.bar().tabChanged, [this](Widget& chosen) { showLineOf(dynamic_cast<ChatTab&>(chosen)); });
  connect(owner, toggle_.clicked, [this] { toggle(); });
  connect(owner, sayModeButton_.clicked, [this] { setSayMode({}); });
  setSayMode(kUsualSayMode);
}

void ChatInput::setText(const std::string& text) {
  edit_.setText(text);
  edit_.moveCursorToEnd();
}

void ChatInput::insertText(const std::string& text) {
  takeKeys();
  // Only what stands right before the cursor counts: with "hi " there and "hi " given, nothing is
  // typed.
  if (!edit_.text().substr(0, edit_.cursorPosition()).ends_with(text)) edit_.type(text);
}

void ChatInput::showLineOf(ChatTab& tab) {
  const ChatTab::Line line = tab.line;
  // Must come before setText(): the handler of textChanged writes into tab_, and would overwrite
  // the line of the tab being left.
  tab_ = &tab;
  setText(line.text);
  tab.line = line;  // it may be a recalled one
}

// Typing or walking

void ChatInput::toggle() {
  if (isSwitchBlocked()) return;
  // Read before the switch, so an open input turns into the choice to walk. One that is open only
  // for now leaves the choice at walking and just closes.
  prefersWalking_ = isOpen();
  settings().merge(kSettingsNode, {{"wasdMode", prefersWalking_}});
  applyChoice();
}

void ChatInput::setOpen(bool on) {
  edit_.setVisible(on);
  needed(edit_.parent()).focusChild(on ? &edit_ : nullptr, FocusReason::Active);
  if (auto* walking = loaded<KeyWalking>()) walking->setLettersWalk(!on);
  keybind().setChatMode(on ? ChatMode::On : ChatMode::Off);
  // Last, as the label depends on isOpen(), which follows the visibility set above.
  showChoice();
}

void ChatInput::showChoice() {
  toggle_.setText(isOpen() ? tr("Chat On") + (isForNow() ? "*" : "") : tr("Chat Off"));
  toggle_.setTooltip(isForNow() ? tr("The chat is on for now: Escape or the next login ends it")
                     : isOpen() ? tr("Disable chat mode, allow to walk using WASD")
                                : tr("Enable chat mode"));
}

bool ChatInput::pressEnter() {
  if (!mayKeysSwitch()) return false;
  if (isOpen()) {
    if (options().returnDisablesChat && edit_.text().empty()) toggle();
    // After toggle() the input is closed, so this gives false. Without that option, Enter on an
    // empty line in an input open for now gives true and the input stays open.
    return isForNow() && edit_.text().empty();
  }
  setOpen(true);
  return true;
}

bool ChatInput::pressEscape() {
  if (!mayKeysSwitch() || !isForNow()) return false;
  setText({});
  setOpen(false);
  return true;
}

void ChatInput::lineSent() {
  if (options().returnDisablesChat) endForNow();
}

void ChatInput::endForNow() {
  if (isForNow()) setOpen(false);
}

// What was sent

void ChatInput::remember(const std::string& line) {
  // Before the returns below, so that recalling starts from the newest line again even when
  // nothing is stored.
  tab().line.recalled = 0;
  if (session().characterName() == kAccountManager) return;
  loadHistory();  // other clients add to it
  // Only a direct repetition is left out: a, b, a stays three entries.
  if (!history_.empty() && history_.back() == line) return;
  history_.push_back(line);
  if (history_.size() > kMostRemembered) history_.erase(history_.begin());
  settings().merge(kSettingsNode, {{"messageHistory", toValue(history_)}});
}

void ChatInput::recall(int step) {
  if (!isOpen()) return;
  if (!history_.empty()) {
    ChatTab::Line& line = tab().line;
    if (line.recalled == 0) line.before = line.text;
    // Signed, because a step of -1 from 0 would wrap around otherwise. With three lines and
    // recalled at 1, a step of 1 gives 2 and shows history_[1]; a step of -1 gives 0 and brings
    // back what was being written.
    const auto wanted = static_cast<std::ptrdiff_t>(line.recalled) + step;
    const auto recalled = static_cast<std::size_t>(std::clamp<std::ptrdiff_t>(wanted, 0, std::ssize(history_)));
    setText(recalled > 0 ? history_[history_.size() - recalled] : line.before);
    line.recalled = recalled;
  }
  if (LocalPlayer* player = session().localPlayer()) player->lockWalk();  // the arrow would walk too
}

void ChatInput::setSayMode(std::optional<int> mode) {
  sayMode_ = mode.value_or(sayMode_ + 1);
  // A number out of range leads to the first mode, which also closes the circle: with three modes,
  // the next after 3 would be 4 and becomes 1.
  if (sayMode_ < 1 || sayMode_ > std::ssize(sayModes())) sayMode_ = 1;
  sayModeButton_.set("iconSource", sayModes()[static_cast<std::size_t>(sayMode_ - 1)].icon);
  sayModeButton_.setField("sayMode", sayMode_);
}

// Settings

void ChatInput::load() {
  prefersWalking_ = Config::asFlag(settings().node(kSettingsNode).get("wasdMode"));
  loadHistory();
  // Offline only the button is brought up to date; the start of a game applies the choice.
  session().isOnline() ? applyChoice() : showChoice();
}

void ChatInput::loadHistory() {
  history_.clear();
  const List& lines = settings().node(kSettingsNode).get("messageHistory").list();
  // Takes the last entries only: of 520 it starts at 20. The minimum keeps the unsigned difference
  // from wrapping when there are fewer.
  for (std::size_t i = lines.size() - std::min(lines.size(), kMostRemembered); i < lines.size(); ++i)
    history_.push_back(lines[i].asText());
}

}  // namespace qn::game_console
