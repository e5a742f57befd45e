#include "modules/game_textmessage/text_messages.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/view/free_place.h"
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
  loadUi("textmessage");
  for (MessageMode mode : styledModes()) registerMessageMode(this, mode, std::bind_front(&TextMessages::display, this));
  connect(this, screen->textsCleared, [this] { clear(); });
  // Scripts write on the labels too.
  for (const char* id : kLabels) {
    Widget& label = ui().find(id);
    connect(this, label.textChanged, [this, &label] { placeLabels(&label); });
    connect(this, label.visibilityChanged, [this, &label] { placeLabels(&label); });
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
  if (mode != MessageMode::Loot || options().showLootMessagesOnScreen) showOverMap(*style, text);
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

void TextMessages::placeLabels(const Widget* changed) {
  constexpr int kFromSides = 60, kWideEnough = 400, kPadding = 8, kRoomBelow = 4;
  auto* screen = loaded<GameInterface>();
  if (!screen) return;
  MapView& map = screen->mapPanel();
  const int free = screen->rootPanel().find("gameRightActionPanel").rect().x -
                   screen->rootPanel().find("gameLeftActionPanel").rect().right();
  const int widest = std::max(free - 2 * kFromSides, std::min(free, kWideEnough));
  std::vector<Rect> taken;
  const auto stays = [&](const Widget& label) {
    return changed && changed != &label && label.isShown() && !label.isOn();
  };
  for (const char* id : kLabels)
    if (const Widget& label = ui().find(id); stays(label)) taken.push_back(label.rect());
  bool isOverWindow = false;
  const auto place = [&](const char* id, int bottom) {
    Widget& label = ui().find(id);
    if (!label.isShown() || stays(label)) return;
    const auto centered = [&](int width) {
      label.setWidth(width - 2 * kPadding);
      label.setWidth(label.textSize().width + 2 * kPadding);
      return Rect{map.rect().center().x - label.width() / 2, map.rect().y, label.width(), label.height()};
    };
    std::optional<Rect> place;
    for (const int width : {widest, std::min(widest, kWideEnough)}) {
      if (place) break;
      Rect wanted = centered(width);
      wanted.y = bottom - kRoomBelow - wanted.height;
      place = map.freePlace(wanted, taken);
    }
    label.setOn(!place);
    if (!place) {
      isOverWindow = true;
      const Rect top = centered(widest);
      place = freePlace(top, taken, map.rect()).value_or(top);
    }
    label.setPosition({place->x, place->y});
    taken.push_back(*place);
  };
  place("statusLabel", map.rect().bottom());
  for (const char* id : {"lowCenterLabel", "middleCenterLabel", "highCenterLabel", "privateLabel"})
    place(id, map.characterRect().y);
  if (isOverWindow && changed) return placeLabels();  // the others make room
  if (isOverWindow) {
    ui().raise();
  } else {
    ui().lower();
    screen->rootPanel().lower();
  }
  map.setMessages(taken);
}

void TextMessages::clear() {
  for (const char* id : kLabels) ui().find(id).hide();
}

}  // namespace qn
