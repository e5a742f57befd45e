#include "modules/game_console/console.h"

#include "modules/client_options/options.h"
#include "modules/game_textmessage/text_messages.h"
#include "modules/gamelib/item_worth.h"

namespace qn {

Class& Console::type() {
  static Class c = Class::of<Console>("Console", Controller::type());
  return c;
}

void Console::onInit() {
  connectEvery(this, &TextMessages::displayed,
               [this](MessageMode mode, const std::string& text) { copyMessage(mode, text); });
}

void Console::copyMessage(MessageMode mode, const std::string& text) {
  const auto& style = *game_textmessage::messageStyle(mode, session().clientVersion());
  if (!style.tab || (style.option && !(options().*style.option))) return;
  std::string tab = tr(style.tab);
  if (style.isLoot && !hasTab(tab)) tab = tr("Server Log");
  addText(style.isLoot ? Value(lootText(text)) : Value(text), style, tab);
}

}  // namespace qn
