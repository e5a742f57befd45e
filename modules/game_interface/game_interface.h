#pragma once

#include "engine/game/thing.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The game screen: the map with the columns of windows around it.
class GameInterface : public Controller {
  OBJECT(GameInterface)
 public:
  /// Every widget of the game lives in it. It is hidden while no game runs, and its top is the parent's or the top
  /// bar's.
  virtual Widget& rootPanel() = 0;
  virtual Widget& mapPanel() = 0;
  /// The map fills the whole window; the top bar stays above it.
  virtual bool isFullView() const = 0;
  /// The next click on a tile, an item or a creature uses the item with it.
  virtual void startUseWith(Item& item) = 0;
  /// The chat's input is shown and takes what is typed.
  virtual bool isChatVisible() const = 0;
};

}  // namespace qn
