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
  for (MessageMode mode : styledModes()) registerMessageMode(this, mode, std::bind_front(&TextMessages::display, this));
  connect(this, screen->textsCleared, [this] { clear(); });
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

void TextMessages::showOverMap(const MessageStyle& style, const std::string& text) {
  if (!style.label) return;
  keepCharacterFree();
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

void TextMessages::keepCharacterFree() {
  constexpr int kPlate = 30;  // name and bars above him
  const LocalPlayer* player = session().localPlayer();
  auto* screen = loaded<GameInterface>();
  const auto square = player && screen ? screen->mapPanel().tileRect(player->drawnPosition()) : std::nullopt;
  if (!square) return;
  ui().find("centerTextMessagePanel").setMargin(&Borders::bottom, square->height / 2 + kPlate);
}

void TextMessages::clear() {
  for (const char* id : {"privateLabel", "highCenterLabel", "middleCenterLabel", "lowCenterLabel", "statusLabel"})
    ui().find(id).hide();
}

}  // namespace qn
