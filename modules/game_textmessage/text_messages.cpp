#include "modules/game_textmessage/text_messages.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/game_map.h"
#include "modules/gamelib/item_worth.h"
#include "modules/gamelib/message_modes.h"

namespace qn {

using namespace game_textmessage;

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
  auto* screen = loaded<GameInterface>();
  if (!screen) throw std::runtime_error("there is no game screen to write on");
  loadUi("textmessage", &screen->rootPanel());
  screen->mapPanel().setMessages(ui().find("centerTextMessagePanel"));
  for (MessageMode mode : styledModes()) registerMessageMode(this, mode, std::bind_front(&TextMessages::display, this));
  connect(this, screen->textsCleared, [this] { clear(); });
  connect(this, screen->rootPanel().find("gameBottomActionPanel").geometryChanged, [this] { placeLabels(); });
  connectEvery(this, &LocalPlayer::autoWalkFailed, [this] { displayFailure(tr("There is no way.")); });
}

void TextMessages::display(MessageMode mode, const std::string& text) {
  if (!session().isOnline()) return;
  const MessageStyle* style = messageStyle(mode, session().clientVersion());
  if (!style) return;
  displayed(mode, text);
  if (mode != MessageMode::Loot || !style->isLoot || options().showLootMessagesOnScreen) showOverMap(*style, text);
}

void TextMessages::displayPrivate(const std::string& text) {
  if (session().isOnline()) showOverMap(*messageStyle(MessageMode::PrivateText, 0), text);
}

void TextMessages::showOverMap(const MessageStyle& style, const std::string& whole) {
  if (!style.label) return;
  const std::string text = shortened(whole);
  placeLabels();
  Widget& label = ui().find(style.label);
  if (style.isLoot) {
    label.setColoredText(lootText(text));
  } else {
    label.setText(text);
    label.change(&ComputedStyle::color, style.color);
  }
  label.show();
  scheduleNamed(
      style.label, [&label] { label.hide(); }, visibleTime(text));
}

void TextMessages::placeLabels() {
  constexpr int kPlate = 30;  // name and bars above him
  constexpr int kBelowStatus = 6;
  auto* screen = loaded<GameInterface>();
  if (!screen) return;
  const LocalPlayer* player = session().localPlayer();
  if (const auto square = player ? screen->mapPanel().tileRect(player->drawnPosition()) : std::nullopt)
    ui().find("centerTextMessagePanel").setMargin(&Borders::bottom, square->height / 2 + kPlate);

  const Rect map = screen->mapPanel().rect(), bars = screen->rootPanel().find("gameBottomActionPanel").rect();
  const bool areBarsBelow = screen->isFullView() && bars.y > map.y + map.height / 2;
  const int covered = areBarsBelow ? map.y + map.height - bars.y : 0;
  ui().find("statusLabel").setMargin(&Borders::bottom, covered + kBelowStatus);
}

void TextMessages::clear() {
  for (const char* id : {"privateLabel", "highCenterLabel", "middleCenterLabel", "lowCenterLabel", "statusLabel"})
    ui().find(id).hide();
}

}  // namespace qn
