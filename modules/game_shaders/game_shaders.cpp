/*
 * Registers the catalogue's shaders by name at the start and puts a chosen one on the screen, the
 * map or the player's own figure, mount or name. After addShader has read the files, only names
 * are passed on. The window has one box for each use, whose choices go to choose; the start of a
 * game goes there too, with the plain entries.
 */
#include "modules/game_shaders/game_shaders.h"

#include "engine/base/log.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/graphics/shaders.h"
#include "engine/graphics/window.h"
#include "engine/system/files.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/view/creature_marks.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

using namespace game_shaders;

MODULE(game_shaders, GameShaders)

Class& GameShaders::type() {
  static Class c = Class::of<GameShaders>("GameShaders", Controller::type())
                       .property("ShaderController", [](GameShaders& self) { return &self; })
                       .operation("open", &GameShaders::open);
  return c;
}

void GameShaders::onInit() {
  for (ShaderUse use : kShaderUses)
    for (const CatalogShader& shader : catalogShaders(use)) addShader(shader);
  addShader({"image_black_white", "grayscale"});  // for pictures in windows, of what cannot be had
  keybind().add(this, {N_("Windows"), N_("show/hide Shader Windows"), "Ctrl+Y"}, [this] { toggle(); });
}

void GameShaders::addShader(const CatalogShader& shader) {
  // A plain entry has no code to register; choose passes an empty name for it.
  if (!shader.fragment) return;
  const std::string file = folder() + "/shaders/fragment/" + shader.fragment + ".frag";
  const auto code = Files::the().read(file);
  // A file that cannot be read is reported and skipped, and the others still load.
  if (!code) return error("There is no shader {}.", file);
  Shaders::the().add(shader.name, *code);
  // The colours and the texture are set by the shader's name, so they follow its registration.
  if (!shader.drawsColors) Shaders::the().leaveOutOutfitColors(shader.name);
  if (shader.texture) Shaders::the().addTexture(shader.name, folder() + "/images/" + shader.texture);
}

void GameShaders::onTerminate() { Shaders::the().clear(); }

void GameShaders::onGameStart() {
  // The first entry is the plain one, so this takes off earlier choices. Those for the screen and
  // for texts are not touched.
  for (ShaderUse use : {ShaderUse::Map, ShaderUse::Outfit, ShaderUse::Mount}) choose(use, catalogShaders(use)[0]);
}

void GameShaders::toggle() {
  if (hasUi())
    unloadHtml();
  else
    open();
}

void GameShaders::open() {
  auto* screen = loaded<GameInterface>();
  if (!screen) return;
  Widget& window = loadHtml("shaders", &screen->mapPanel());
  // It lies on the map, which leaves the keys to the game.
  keyboard().bindEscape(
      &window, [this] { destroyUi(); }, screen->rootPanel());
  // Indexed by ShaderUse, so the order must be that of the enum.
  static constexpr const char* kBoxes[] = {"clientComboBox", "mapComboBox", "outfitComboBox", "mountComboBox",
                                           "textComboBox"};
  for (ShaderUse use : kShaderUses) {
    auto& box = window.find<ComboBox>(kBoxes[static_cast<int>(use)]);
    // The box's index is used as the catalogue's, so the options have to stay in the order in
    // which they are added below.
    connect(this, box.optionChanged, [this, use, &box] { choose(use, catalogShaders(use)[box.currentIndex()]); });
    for (const CatalogShader& shader : catalogShaders(use)) box.addOption(shader.name);
  }
}

void GameShaders::choose(ShaderUse use, const CatalogShader& shader) {
  const std::string name = shader.fragment ? shader.name : "";
  if (use == ShaderUse::Screen) return Window::the().setScreenShader(name);
  if (use == ShaderUse::Map) {
    if (auto* screen = loaded<GameInterface>()) {
      screen->mapPanel().setShader(name);
      // Set with each choice, so a shader that does not need the edge also turns it off again.
      screen->mapPanel().setViewportEdgeDrawn(shader.showsEdge);
    }
    return;
  }
  // The remaining uses mark the player's own creature; without one the choice has no effect.
  LocalPlayer* player = session().localPlayer();
  if (!player) return;
  CreatureMarks& marks = CreatureMarks::change(*player);
  if (use == ShaderUse::Mount) {
    marks.mountShader = name;
  } else if (use == ShaderUse::Text) {
    marks.nameShader = name;
  } else {
    marks.outfitShader = name;
  }
}

}  // namespace qn
