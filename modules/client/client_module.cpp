#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/system/settings.h"
#include "engine/system/sound.h"
#include "engine/system/write_failure.h"
#include "modules/client_entergame/enter_game.h"
#include "modules/client_locales/locales.h"
#include "modules/client_options/options.h"
#include "modules/modulelib/controller.h"

namespace qn::client {

/// What the player meets first: the anthem, the choice of a language, perhaps a warning, and the login window. The
/// anthem also plays between two games.
class Client : public Controller {
  OBJECT(Client)
 public:
  void onInit() override {
    connect(this, Application::the().ran, [this] {
      playAnthem();
      greetAfterLanguage();
      if (!lastDiskRefusal().empty()) tellOfDisk(lastDiskRefusal());
    });
    connect(this, session().gameStarted, [this] {
      music().stop(kFade);
      isToldOfDamage_ = false;  // his character's files are read now
    });
    connect(this, session().gameEnded, [this] {
      Sound::the().stopAll();
      playAnthem();
    });
    connect(this, diskRefused(), [this](const std::string& reason) { tellOfDisk(reason); });
    connect(this, fileSetAside(), [this] { tellOfDamage(); });
    if (options().soundAnthem) Sound::the().loadAhead(anthem_);
    followOption(this, &Options::soundAnthem, [this](bool) {
      if (Application::the().hasStarted()) reloadMusic();
    });
    if (Application::the().hasStarted() && !isGreeted_) addEvent(this, [this] { greet(); });
  }

  /// Outside a game, the anthem begins anew.
  void reloadMusic() {
    if (session().isOnline()) return;
    music().stop();
    playAnthem();
  }
  void setMusic(const std::string& file) {
    anthem_ = file.starts_with('/') ? file : "/" + file;
    reloadMusic();
  }

 private:
  static constexpr double kFade = 3;  // seconds

  static SoundChannel& music() { return *Sound::the().channel(SoundKind::Music); }
  void playAnthem() const {
    if (options().soundAnthem) music().queue(anthem_, kFade);
  }

  void greetAfterLanguage() {
    auto* locales = loaded<Locales>();
    Widget* chooser = locales ? locales->chooser() : nullptr;
    if (!chooser) return greet();
    // Choosing another language reloads all modules, and then the new instance of this one shows the greeting.
    connect(this, chooser->destroyed, [this] { addEvent(this, [this] { greet(); }); });
  }

  void greet() {
    constexpr const char* kWarnedOf = "warned-of-renderer";
    const std::string renderer = Window::the().rendererName();
    const bool isProcessor = toLower(renderer).find("gdi generic") != std::string::npos;
    if (!isProcessor || settings().get(kWarnedOf, "") == renderer) return login();

    if (auto* window = loaded<EnterGame>()) window->hide();
    tell(tr("Graphics card driver not detected"),
         tr("No graphics card detected, everything will be drawn using the CPU,\n"
            "thus the performance will be really bad.\n"
            "Please update your graphics driver to have a better performance."),
         [this, renderer] {
           settings().set(kWarnedOf, renderer);  // warn only once for each renderer
           login();
         });
  }
  /// Files that cannot be written are tried again every minute. So a refusal after a longer while is another one.
  void tellOfDisk(const std::string& reason) {
    constexpr int kStaysKnownMs = 5 * 60'000;
    const std::int64_t now = clockMillis();
    if (std::exchange(diskKnownUntil_, now + kStaysKnownMs) > now) return;
    addEvent(this, [this, reason] {
      tell(tr("Error"),
           tr("Your settings and files cannot be saved: %s.\nWhat was saved before is still there.", reason));
    });
  }
  /// Once at the start, and once in each game. Where one file is damaged, others are found soon.
  void tellOfDamage() {
    constexpr int kGatheringMs = 1000;
    constexpr std::size_t kMostNamed = 8;
    const auto tellOfAll = [this] {
      std::vector<std::string> places = takeFilesSetAside();
      if (places.empty()) return;
      isToldOfDamage_ = true;
      if (places.size() > kMostNamed) {
        places.resize(kMostNamed);
        places.emplace_back("...");
      }
      tell(tr("Error"),
           tr("Damaged files were set aside, and some of what they kept is lost.\nThey are still there:\n%s",
              join(places, "\n")));
    };
    if (isGreeted_ && !isToldOfDamage_) scheduleNamed("damage", tellOfAll, kGatheringMs);
  }
  void login() {
    isGreeted_ = true;
    if (auto* window = loaded<EnterGame>()) window->firstShow();
    tellOfDamage();
  }

  std::string anthem_ = "/sounds/startup";
  // They outlive a change of language.
  static inline bool isGreeted_ = false, isToldOfDamage_ = false;
  static inline std::int64_t diskKnownUntil_ = 0;
};

Class& Client::type() {
  static Class c = Class::of<Client>("Client", Controller::type())
                       .operation("reloadMusic", &Client::reloadMusic)
                       .operation("setMusic", &Client::setMusic);
  return c;
}

MODULE(client, Client)

}  // namespace qn::client
