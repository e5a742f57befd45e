#include "engine/graphics/font.h"
#include "engine/graphics/window.h"
#include "engine/html/html_loader.h"
#include "engine/modules/module.h"
#include "engine/system/files.h"
#include "engine/system/system.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/view/particles.h"

namespace qn::client_styles {

/// Reads, once and before any window is built, what all layouts use: variables, styles, fonts, particles and cursors.
class ClientStyles : public Module {
  OBJECT(ClientStyles)
 public:
  void init() override {
    if (!LayoutLoader::the().importStyle(kVariables))
      throw std::runtime_error("Failed to import global QNUI variables");
    importAll("/styles", "qnui", [](const std::string& path) { LayoutLoader::the().importStyle(path); });
    HtmlLoader::the().addGlobalStyleSheet("/styles/html.css");
    HtmlLoader::the().addGlobalStyleSheet("/styles/custom.css");
    importAll("/fonts/qnfont", "qnfont", Font::import);
    importAll("/fonts/ttf", "ttf", Font::import);
    importAll("/fonts/ttf", "otf", Font::import);
    reloadParticles();
    Window::the().loadCursors("/cursors/cursors");
  }

  void reloadParticles() {
    ParticleEffects::the().drop();
    importAll("/particles", "qnps", [](const std::string& path) { ParticleEffects::the().import(path); });
  }

 private:
  static constexpr const char* kVariables = "/styles/0-vars.qnui";

  /// A folder's files with all below it, then what stands apart for phones, which is read last and wins.
  template <class Import>
  static void importAll(const std::string& folder, const std::string& extension, Import import) {
    const std::string forPhones = folder + "/mobile/";
    std::vector<std::string> last;
    for (const std::string& path : Files::the().listFiles(folder)) {
      if (!path.ends_with("." + extension) || path == kVariables) continue;
      if (path.starts_with(forPhones))
        last.push_back(path);
      else
        import(path);
    }
    if (SystemServices::the().isPhone())
      for (const std::string& path : last) import(path);
  }
};

Class& ClientStyles::type() {
  static Class c = Class::of<ClientStyles>("ClientStyles", Module::type())
                       .operation("reloadParticles", &ClientStyles::reloadParticles);
  return c;
}

MODULE(client_styles, ClientStyles, 10)

}  // namespace qn::client_styles
