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

namespace {
constexpr const char* kLabels[] = {"privateLabel", "highCenterLabel", "middleCenterLabel", "lowCenterLabel",
                                   "statusLabel"};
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
  auto* screen = loaded<GameInterface>();
  if (!screen) throw std::runtime_error("there is no game screen to write on");
  loadUi("textmessage", &screen->rootPanel());
  for (MessageMode mode : styledModes()) registerMessageMode(this, mode, std::bind_front(&TextMessages::display, this));
  connect(this, screen->textsCleared, [this] { clear(); });
  // Scripts write on the labels too.
  for (const char* id : kLabels) {
    connect(this, ui().find(id).textChanged, [this] { placeLabels(); });
    connect(this, ui().find(id).visibilityChanged, [this] { placeLabels(); });
  }
  const auto placeSoon = [this] {
    scheduleNamed(
        "place", [this] { placeLabels(); }, 0);
  };
  connect(this, ui().geometryChanged, placeSoon);
  connect(this, screen->mapPanel().coversChanged, placeSoon);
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
  constexpr int kFromSides = 60, kWideEnough = 400, kRoomBelow = 6, kAboveCharacter = 4;
  auto* screen = loaded<GameInterface>();
  if (!screen) return;
  MapView& map = screen->mapPanel();
  std::vector<Rect> taken;
  const auto place = [&](Widget& box, std::initializer_list<const char*> labels, int bottom) {
    box.setWidth(std::max(ui().width() - 2 * kFromSides, std::min(ui().width(), kWideEnough)));
    int width = 0;
    for (const char* id : labels)
      if (const Widget& label = ui().find(id); label.isShown()) width = std::max(width, label.textSize().width);
    if (width == 0) return;
    const int height = box.height() + kRoomBelow;
    const Rect wanted{map.rect().center().x - width / 2, bottom - height, width, height};
    taken.push_back(map.freePlace(wanted, taken).value_or(wanted));
    box.setPosition({taken.back().center().x - box.width() / 2, taken.back().y});
  };
  place(ui().find("statusLabel"), {"statusLabel"}, map.rect().bottom());
  place(ui().find("centerTextMessagePanel"), {"privateLabel", "highCenterLabel", "middleCenterLabel", "lowCenterLabel"},
        map.characterRect().y - kAboveCharacter);
  map.setMessages(taken);
}

void TextMessages::clear() {
  for (const char* id : kLabels) ui().find(id).hide();
}

}  // namespace qn
