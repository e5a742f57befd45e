#pragma once

#include "engine/protocol/messages/player.h"
#include "engine/protocol/messages/rewards.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The dialog with the character's blessings, what a death would cost him, and their history. It also keeps the
/// inventory's blessings button, which opens it, up to date.
class BlessingController : public Controller {
  OBJECT(BlessingController)
 public:
  void toggle() { hasUi() && ui().isShown() ? hide() : show(); }
  /// Each time it asks the server anew.
  void show();
  void hide();

 protected:
  ServedGames servedGames() const override { return {.minVersion = 1000}; }
  void onInit() override;
  void onGameStart() override;

 private:
  void showBlessings(const event::BlessingsChange& change);
  void onUpdate(const event::BlessingsDialog& dialog);
  void showView(bool isHistory);

  bool isHistoryShown_ = false;
  std::uint16_t blessings_ = 0;  // the last that the server has told of
};

}  // namespace qn
