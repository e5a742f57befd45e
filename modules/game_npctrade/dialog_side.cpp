/*
 * Fills and wires the talk in the NPC window: its lines, portrait, input and keyword buttons.
 * connectWindow() is for a freshly loaded window, begin() for a new talk in it. What the player
 * types goes through say() to the console module and is not added here; a line appears when
 * onNpcTalk() is told of it. Without a loaded console, sending does nothing.
 */
#include "modules/game_npctrade/dialog_side.h"

#include "engine/system/settings.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/text_edit.h"
#include "engine/view/creature_view.h"
#include "modules/game_console/console.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/passed_keys.h"
#include "modules/game_npctrade/window_keys.h"
#include "rules/keyword_icons.h"

namespace qn::game_npctrade {
namespace {

constexpr const char* kPlace = "npc-window-pos";
constexpr Color kOwnColor{0x9f, 0x9d, 0xfd}, kNpcColor{0x5f, 0xf7, 0xf7}, kHeaderColor{255, 255, 255};
constexpr std::size_t kKeptLines = 1000;

event::NpcButton button(KeywordIcon icon, const char* word) { return {static_cast<std::uint8_t>(icon), word}; }

}  // namespace

DialogSide::DialogSide(Controller& module)
    : module_(module),
      buttons_{button(KeywordIcon::Yes, "yes"), button(KeywordIcon::No, "no"), button(KeywordIcon::Bye, "bye"),
               button(KeywordIcon::GeneralTrade, "trade")} {}

TextEdit& DialogSide::input() const { return dynamic_cast<TextEdit&>(needed(module_.findWidget(".inputConsole"))); }

void DialogSide::begin(Creature* npc, const std::vector<event::NpcButton>& buttons) {
  // A null or nameless creature still gets a talk, under the name Unknown; for null, a stock
  // picture replaces the outfit.
  creatureName_ = npc && !npc->name().empty() ? npc->name() : tr("Unknown");
  if (!buttons.empty()) buttons_ = buttons;

  auto& portrait = module_.ui().find<CreatureView>("creatureOutfit");
  npc ? portrait.setOutfit(npc->outfit()) : portrait.clearOutfit();
  portrait.change(&ComputedStyle::icon,
                  npc ? nullptr : Image::load("/game_npctrade/assets/images/icon-npcdialog-multiplenpcs"));

  // A new list drops the lines of the last talk, so the header below comes first.
  conversation().setLines(make<ChatLines>());
  addLine(formatLocalTime(unixTime(), "%H:%M ").value_or("") + tr("talking to %s", creatureName_), kHeaderColor);
}

void DialogSide::connectWindow() {
  Widget& window = module_.ui();
  conversation().setScrollBar(window.find<ScrollBar>("consoleScrollBar"));
  connect(&module_, conversation().keywordClicked, &DialogSide::say);
  if (auto* console = loaded<Console>()) {
    console->shareSelection(conversation());
    console->setUpLine(input());
  }
  for (const char* enter : {"Enter", "Shift+Enter"})  // Shift may still be down from a "!"
    keyboard().bindKeyDown(
        &module_, enter, [this] { sayInput(); }, input());
  if (auto* screen = loaded<GameInterface>()) game_interface::passKeysOn(needed(input().parent()), screen->rootPanel());
  leaveKeysToGame(window, &input());
  // Anchors would go on placing the window, so they are removed before the saved position is set.
  // That position may lie outside the parent as it is now, hence the last step.
  if (const auto place = settings().read<Point>(kPlace)) {
    window.removeAnchors();
    window.setPosition(*place);
    window.keepInsideParent();
  }
  connect(&window, window.dragLeft, [&window] { settings().set(kPlace, window.position().text()); });
  // A trade widens it, perhaps at the edge of the screen.
  connect(&window, window.geometryChanged, [&window](const Rect& now, const Rect& before) {
    // Restored at a saved place, the window has no anchors and is pushed back in when it grows,
    // say from 300 to 500 wide. One anchored at its centre is left to its anchor.
    if (now.width > before.width && !window.hasAnchor(AnchorEdge::HorizontalCenter)) window.keepInsideParent();
  });
}

void DialogSide::onNpcTalk(const std::string& name, MessageMode mode, const std::string& text) {
  // Citizens hear what he says aloud, too.
  const bool isOwn = mode == MessageMode::NpcTo || (mode == MessageMode::Say && name == session().characterName());
  // Other modes are dropped, as is a Say by someone else, and nothing is added while there is no
  // window to hold it.
  if (!module_.hasUi() || !(isOwn || mode == MessageMode::NpcFrom || mode == MessageMode::NpcFromStartBlock)) return;
  addLine(isOwn ? name + ": " + text : tr("%s says: %s", name, text), isOwn ? kOwnColor : kNpcColor,
          isOwn ? session().characterName() : name);
  if (isOwn) conversation().showEnd();  // he has read back, and answers
}

void DialogSide::addLine(const std::string& text, Color color, const std::string& speaker) {
  const Ref<ChatLine> line = make<ChatLine>();
  line->shown = withKeywords(text, false);
  line->added = text;
  line->color = color;
  line->speaker = speaker;
  conversation().lines().add(line, kKeptLines);
}

void DialogSide::say(const std::string& text) {
  if (auto* console = loaded<Console>()) console->sayToNpcs(text);
}

void DialogSide::sayInput() {
  // Copied before the field is emptied, or say() would get an empty text.
  const std::string text = input().text();
  input().setText({});
  say(text);
}

// Has to run while the window still exists, since it reads the input. An input that is empty or
// does not have the keys leaves the chat as it is.
void DialogSide::moveLineToChat() {
  auto* console = loaded<Console>();
  if (console && module_.hasUi() && input().hasKeys() && !input().text().empty()) console->writeToNpcs(input().text());
}

bool DialogSide::isChatOn() {
  const auto* console = loaded<Console>();
  return console && console->isChatEnabled();
}

void DialogSide::toggleChatMode() {
  if (auto* console = loaded<Console>()) console->toggleChat();
}

}  // namespace qn::game_npctrade
