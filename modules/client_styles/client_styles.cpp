/*
 * Loads the shared looks in a fixed order when the module starts: the variables, then the other
 * styles, the style sheets for HTML, fonts, particles and cursors. importResources walks a folder
 * and hands each fitting file to import, which picks the loader by the file's extension. Scripts
 * can call importResources and reloadParticles again later.
 */
#include "engine/graphics/font.h"
#include "engine/graphics/window.h"
#include "engine/html/html_loader.h"
#include "engine/html/html_page.h"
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
    // The variables come before the styles that use them. Their failure is the one that stops the
    // start here.
    if (!LayoutLoader::the().importStyle(kVariables))
      throw std::runtime_error("Failed to import global QNUI variables");
    importResources("styles", "qnui");
    HtmlLoader::the().addGlobalStyleSheet("/styles/html.css");
    HtmlLoader::the().addGlobalStyleSheet("/styles/custom.css");
    importResources("fonts/qnfont", "qnfont");
    importResources("fonts/ttf", "ttf");
    importResources("fonts/ttf", "otf");
    reloadParticles();
    Window::the().loadCursors("/cursors/cursors");
  }

  /// A folder's files of this extension with all below it, then what stands apart for phones, which is read last and
  /// wins.
  void importResources(const std::string& name, const std::string& extension) {
    const std::string folder = "/" + name, forPhones = folder + "/mobile/";
    std::vector<std::string> last;
    for (const std::string& path : Files::the().listFiles(folder)) {
      // The dot keeps a name that merely ends in the same letters from matching. The variables are
      // skipped because init has read them already.
      if (!path.ends_with("." + extension) || path == kVariables) continue;
      if (path.starts_with(forPhones))
        last.push_back(path);
      else
        import(path);
    }
    if (SystemServices::the().isPhone())
      for (const std::string& path : last) import(path);
  }

  void reloadParticles() {
    // What was loaded before is dropped, so effects whose files are gone do not linger after a
    // reload.
    ParticleEffects::the().drop();
    importResources("particles", "qnps");
  }

 private:
  static constexpr const char* kVariables = "/styles/0-vars.qnui";

  static void import(const std::string& path) {
    if (path.ends_with(".qnui"))
      LayoutLoader::the().importStyle(path);
    else if (path.ends_with(".qnps"))
      ParticleEffects::the().import(path);
    else
      Font::import(path);
  }
};

Class& ClientStyles::type() {
  static Class c = Class::of<ClientStyles>("ClientStyles", Module::type())
                       .operation("importResources", &ClientStyles::importResources)
                       .operation("reloadParticles", &ClientStyles::reloadParticles);
  return c;
}

MODULE(client_styles, ClientStyles, 10)

}  // namespace qn::client_styles
