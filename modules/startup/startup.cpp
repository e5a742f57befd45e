#include "engine/base/log.h"
#include "engine/game/session.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/modules/module.h"
#include "engine/system/settings.h"
#include "engine/system/system.h"
#include "modules/gamelib/client_versions.h"
#include "modules/startup/placement.h"

namespace qn::startup {

/// Gives the window its place, title and icon, and keeps what the program knows at its end.
class Startup : public Module {
  OBJECT(Startup)
 public:
  void init() override {
    if (!Application::the().hasStarted()) placeWindow();  // a change of language leaves it where it is
    auto& window = Window::the();
    resetWindowTitle();
    connect(this, session().clientVersionChanged, resetWindowTitle);
    window.setIcon("/images/clienticon");
    window.processPendingEvents();
    rememberMachine();
    connect(this, Application::the().exited, [] { info("Exiting application.."); });
  }

  void terminate() override {
    auto& window = Window::the();
    const Size size = window.unmaximizedSize();
    settings().set("window-size", size.text());
    // Maximised or in full screen it may have come to another monitor.
    settings().set("window-pos", openedPosition(display(), size, window.unmaximizedPosition()).text());
    if (onX11())
      settings().set("window-metrics-space", "physical-v1");  // its sizes are in physical pixels
    else
      settings().remove("window-metrics-space");
    settings().set("window-maximized", window.isMaximized());
    settings().save();
  }

 private:
  static bool onX11() { return Window::the().platformType().starts_with("X11"); }

  /// The monitor that the window is on.
  static Display display() {
    auto& window = Window::the();
    return {window.displayArea(), onX11() ? window.displayDensity() : 1, onX11(), SystemServices::the().isPhone()};
  }

  static void placeWindow() {
    auto& window = Window::the();
    auto& kept = settings();
    if (const auto left = kept.read<Point>("window-pos")) window.move(*left);
    const Display display = Startup::display();
    const bool isOld = display.isX11 && kept.get("window-metrics-space", "") != "physical-v1";
    std::optional<Size> size = kept.read<Size>("window-size");
    if (size && isOld) size = scaled(*size, display.density);
    window.setMinimumSize(minimumSize(display));
    const Size opened = openedSize(display, size.value_or(defaultSize(display)));
    window.resize(opened);
    window.move(openedPosition(display, opened, kept.get("window-pos", centered(display, opened))));
    if (kept.get("window-maximized", !hasRoom(display))) window.maximize();
  }

  /// Stored passwords can be read on this machine alone.
  static void rememberMachine() {
    auto& system = SystemServices::the();
    if (system.setMachineId(settings().read<std::string>("uuid").value_or(""))) return;
    settings().set("uuid", system.machineId());
    settings().save();
  }
};

Class& Startup::type() {
  static Class c = Class::of<Startup>("Startup", Module::type());
  return c;
}

MODULE(startup, Startup)

}  // namespace qn::startup
