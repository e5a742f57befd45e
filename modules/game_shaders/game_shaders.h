#pragma once

#include "modules/game_shaders/shader_catalog.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// Keeps the client's shaders, and a small window in which the player tries them: on the screen, the map, and his own
/// figure, mount and name. What he chose stays when the window closes.
class GameShaders : public Controller {
  OBJECT(GameShaders)
 public:
  void open();

 protected:
  void onInit() override;
  void onGameStart() override;
  void onTerminate() override;

 private:
  void addShader(const game_shaders::CatalogShader& shader);
  void toggle();
  void choose(game_shaders::ShaderUse use, const game_shaders::CatalogShader& shader);
};

}  // namespace qn
