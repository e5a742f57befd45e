/*
 * Shows messages on five labels over the map and places them clear of windows. Text comes in
 * through display, called for the server's styled modes, by scripts and by other modules; it looks
 * up the style, emits displayed and hands over to showOverMap, which shortens the text, fills the
 * label and sets a timer to hide it. Placing is a separate path: changes to the labels, the map or
 * what covers it lead to placeLabels, which lays out all shown labels in one pass.
 */
#include "modules/game_textmessage/text_messages.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/view/text_places.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/game_map.h"
#include "modules/gamelib/item_worth.h"
#include "modules/gamelib/message_modes.h"

namespace qn {

using namespace game_textmessage;

namespace {
/// From the lowest up.
constexpr const char* kLabels[] = {"statusLabel", "lowCenterLabel", "middleCenterLabel", "highCenterLabel",
                                   "privateLabel"};
}  // namespace

Class& TextMessages::type() {
  static Class c =
      Class::of<TextMessages>("TextMessages", Controller::type())
          .property("messagesPanel", [](TextMessages& messages) { return &messages.ui(); })
          .property("MessageSettings", [](TextMessages&) { return Value(messageStylesByName()); })
          .property("MessageTypes", [](TextMessages&) { return Value(messageStylesByMode(session().clientVersion())); })
          .operation("displayMessage", &TextMessages::display)
          .operation("displayStatusMessage", &TextMessages::displayStatus)
          .operation("displayFailureMessage", &TextMessages::displayFailure)
          .operation("displayGameMessage", &TextMessages::displayGame)
          .operation("displayBroadcastMessage", &TextMessages::displayBroadcast)
          .operation("displayPrivateMessage", &TextMessages::displayPrivate)
          .operation("calculateVisibleTime", [](TextMessages&, const std::string& text) { return visibleTime(text); })
          .operation("clearMessages", &TextMessages::clear);
  return c;
}

MODULE(game_textmessage, TextMessages, 1010)

void TextMessages::onInit() {
  // The labels keep to this screen's map and covers, so it has to be loaded before this module.
  auto* screen = loaded<GameInterface>();
  if (!screen) throw std::runtime_error("there is no game screen to write on");
  loadUi("textmessage");
  for (MessageMode mode : styledModes()) registerMessageMode(this, mode, std::bind_front(&TextMessages::display, this));
  connect(this, screen->textsCleared, [this] { clear(); });
  // Scripts write on the labels too.
  for (const char* id : kLabels) {
    // Here is where a new message gets its place: showOverMap only sets the text and shows the
    // label. The placing changes width, state and position but neither text nor visibility, so it
    // does not set itself off through these two signals.
    connect(this, ui().find(id).textChanged, [this] { placeLabels(); });
    connect(this, ui().find(id).visibilityChanged, [this] { placeLabels(); });
  }
  const auto placeSoon = [this] {
    scheduleNamed(
        "place", [this] { placeLabels(); }, 0);
  };
  connect(this, screen->mapPanel().geometryChanged, placeSoon);
  connect(this, screen->mapPanel().coversChanged, placeSoon);
  connectEvery(this, &LocalPlayer::autoWalkFailed, [this] { displayFailure(tr("There is no way.")); });
}

void TextMessages::display(MessageMode mode, const std::string& text) {
  if (!session().isOnline()) return;
  const MessageStyle* style = messageStyle(mode, session().clientVersion());
  if (!style) return;
  displayed(mode, text);
  // The loot option governs the label alone, since displayed has gone out by now.
  if (mode != MessageMode::Loot || options().showLootMessagesOnScreen) showOverMap(*style, text);
}

void TextMessages::displayPrivate(const std::string& text) {
  // Passes by displayed, so no copy goes out. The style is used unchecked: PrivateText must have
  // one for version 0.
  if (session().isOnline()) showOverMap(*messageStyle(MessageMode::PrivateText, 0), text);
}

void TextMessages::showOverMap(const MessageStyle& style, const std::string& whole) {
  if (!style.label) return;
  const std::string text = shortened(whole);
  Widget& label = ui().find(style.label);
  // Loot brings its own colours, so the style's colour is left out. The marks are still in the
  // text when it is shortened.
  if (style.isLoot) {
    label.setColoredText(lootText(text));
  } else {
    label.setText(text);
    label.change(&ComputedStyle::color, style.color);
  }
  label.show();
  // The time is that of the shortened text, which is all there is to read.
  scheduleNamed(
      style.label, [&label] { label.hide(); }, visibleTime(text));
}

void TextMessages::placeLabels() {
  constexpr int kWidest = 400, kPadding = 8, kRoomBelow = 4;
  auto* screen = loaded<GameInterface>();
  if (!screen) return;
  MapView& map = screen->mapPanel();
  // The character and one width on each side: a rectangle of 32 by 32 at 100, 100 gives 96 by 96
  // at 68, 68.
  const Rect area = map.rect(), he = map.characterRect(),
             around{he.x - he.width, he.y - he.width, 3 * he.width, he.height + 2 * he.width};
  // Windows, surroundings and labels already placed go into taken; messages has the labels alone,
  // for when windows leave no room.
  std::vector<Rect> taken = map.covers(), messages;
  taken.push_back(around);
  bool isOverWindow = false;
  for (const char* id : kLabels) {
    Widget& label = ui().find(id);
    if (!label.isShown()) continue;
    // The text is measured at the greatest width, then the label shrinks to it: a text 120 wide
    // gives 136.
    label.setWidth(std::min(kWidest, area.width));
    label.setWidth(label.textSize().width + 2 * kPadding);
    const int bottom = std::string_view(id) == "statusLabel" ? area.bottom() : around.y;
    Rect place{area.center().x - label.width() / 2, bottom - kRoomBelow - label.height(), label.width(),
               label.height()};
    auto free = freePlaceAbove(place, taken, area);
    if (!free) free = freePlaceBelow(place, taken, area);
    label.setOn(!free);
    isOverWindow |= !free;
    // Counts only if nothing is free: the label then starts at the map's top and avoids just the
    // other messages.
    place.y = area.y;
    place = free ? *free : freePlaceBelow(place, messages, area).value_or(place);
    label.setPosition({place.x, place.y});
    taken.push_back(place);
    messages.push_back(place);
  }
  if (isOverWindow) {
    ui().raise();
  } else {
    ui().lower();
    // Has to follow the lowering of the labels, so that the game screen ends up beneath them.
    screen->rootPanel().lower();
  }
  map.setMessages(std::move(messages));
}

void TextMessages::clear() {
  for (const char* id : kLabels) ui().find(id).hide();
}

}  // namespace qn
