#pragma once

#include "engine/protocol/messages/outfits.h"
#include "modules/modulelib/controller.h"

namespace qn {

namespace game_outfit {
class OutfitEditor;
}

/// The window in which the player dresses the character. It opens when the server answers a request::RequestOutfit.
class OutfitWindow : public Controller {
  OBJECT(OutfitWindow)
 public:
  OutfitWindow();
  ~OutfitWindow() override;

  /// In place of one that is open, whose look it keeps.
  void create(const event::OutfitWindow& offer);
  /// Asks the server for the look, and closes.
  void accept();
  void close();

  /// By the clock. For a second from then on no window opens: a script that asks for the outfits itself sets it.
  std::int64_t ignoreNextOutfitWindow = 0;

 protected:
  void onInit() override;
  void onGameEnd() override { close(); }
  void onTerminate() override { close(); }

 private:
  /// Nothing happens while the window is closed.
  void edit(const std::function<void(game_outfit::OutfitEditor&)>& deed);
  void selectRow(std::string_view id);

  Ref<game_outfit::OutfitEditor> editor_;
};

}  // namespace qn
