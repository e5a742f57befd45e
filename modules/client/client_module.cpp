#include "engine/base/event_loop.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/system/settings.h"
#include "engine/system/sound.h"
#include "engine/system/write_failure.h"
#include "engine/toolkit/library/message_box.h"
#include "modules/client_entergame/enter_game.h"
#include "modules/client_locales/locales.h"
#include "modules/client_options/options.h"

namespace qn::client {

/// What the player meets first: the anthem, the choice of a language, perhaps a warning, and the login window. The
/// anthem also plays between two games.
class Client : public Module {
  OBJECT(Client)
 public:
  void init() override {
    connect(this, Application::the().ran, [this] {
      playAnthem();
      greetAfterLanguage();
    });
    connect(this, session().gameStarted, [] { music().stop(kFade); });
    connect(this, session().gameEnded, [] {
      Sound::the().stopAll();
      playAnthem();
    });
    connect(this, diskRefused(), [this](const std::string& reason) { tellOfDisk(reason); });
    if (options().soundAnthem) Sound::the().loadAhead(kAnthem);
    followOption(this, &Options::soundAnthem, [](bool) {
      if (session().isOnline() || !Application::the().hasStarted()) return;
      music().stop();
      playAnthem();
    });
    if (Application::the().hasStarted() && !isGreeted_) addEvent(this, [this] { greet(); });
  }
  void terminate() override {
    if (warning_) warning_->destroy();
  }

 private:
  static constexpr const char* kAnthem = "/sounds/startup";
  static constexpr double kFade = 3;  // seconds

  static SoundChannel& music() { return *Sound::the().channel(SoundKind::Music); }
  static void playAnthem() {
    if (options().soundAnthem) music().queue(kAnthem, kFade);
  }

  void greetAfterLanguage() {
    auto* locales = loaded<Locales>();
    Widget* chooser = locales ? locales->chooser() : nullptr;
    if (!chooser) return greet();
    // Another language than the present one loads all modules anew, and the new one of this greets.
    connect(this, chooser->destroyed, [this] { addEvent(this, [this] { greet(); }); });
  }

  void greet() {
    constexpr const char* kWarnedOf = "warned-of-renderer";
    const std::string renderer = Window::the().rendererName();
    const bool isProcessor = toLower(renderer).find("gdi generic") != std::string::npos;
    if (!isProcessor || settings().get(kWarnedOf, "") == renderer) return login();

    if (auto* window = loaded<EnterGame>()) window->hide();
    warning_ = displayErrorBox(tr("Graphics card driver not detected"),
                               tr("No graphics card detected, everything will be drawn using the CPU,\n"
                                  "thus the performance will be really bad.\n"
                                  "Please update your graphics driver to have a better performance."));
    connect(this, warning_->confirmed, [renderer] {
      settings().set(kWarnedOf, renderer);  // who has read it need not read it at every start
      login();
    });
  }
  void tellOfDisk(const std::string& reason) {
    if (std::exchange(isToldOfDisk_, true)) return;
    addEvent(this, [reason] {
      displayErrorBox(
          tr("Error"),
          tr("Your settings and files cannot be saved: %s.\nWhat was saved before is still there.", reason));
    });
  }
  static void login() {
    isGreeted_ = true;
    if (auto* window = loaded<EnterGame>()) window->firstShow();
  }

  Ref<MessageBox> warning_;
  static inline bool isGreeted_ = false, isToldOfDisk_ = false;  // they outlive a change of language
};

Class& Client::type() {
  static Class c = Class::of<Client>("Client", Module::type());
  return c;
}

MODULE(client, Client)

}  // namespace qn::client
