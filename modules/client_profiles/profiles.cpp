/*
 * Picks which of the ten settings folders is in force and keeps that choice by character name.
 * When a game starts, the command line's number wins over the stored one, and profile 1 stands in
 * when there is neither. The choice is made by setting the option "profile"; the handler connected
 * in init answers every change of it during a game by recording the number and scheduling the
 * reload signal. The same recording runs once more at the game's end, without a signal.
 */
#include "modules/client_profiles/profiles.h"

#include "engine/game/session.h"
#include "engine/modules/application.h"
#include "engine/script/script_host.h"
#include "engine/system/files.h"
#include "modules/client_options/options.h"

namespace qn {

namespace {

constexpr int kProfiles = 10, kReloadAfterMs = 100;

std::string folderOf(int profile) { return fmt::format("/settings/profile_{}", profile); }

// Only whole numbers from 1 to 10 pass: "5" gives 5, while "2.5", "11" and text that is no number,
// which counts as 0, give a warning and nothing. The range is tested before the cast, so the cast
// meets no number that an int cannot hold.
std::optional<int> profileIn(const Value& given) {
  const double number = toNumber(given.asText()).value_or(0);
  if (number >= 1 && number <= kProfiles && number == static_cast<int>(number)) return static_cast<int>(number);
  warning("There is no profile {}.", given.asText());
  return std::nullopt;
}

}  // namespace

Class& Profiles::type() {
  static Class c = Class::of<Profiles>("Profiles", Module::type())
                       .property("ChangedProfile", &Profiles::hasChangedAtStart)
                       .operation("getSettingsFilePath", &Profiles::getSettingsFilePath)
                       .operation("setProfileOption",
                                  [](Profiles& profiles, const Value& given) {
                                    if (const auto profile = profileIn(given)) profiles.setProfileOption(*profile);
                                  })
                       .operation("getProfileFromSettings", &Profiles::getProfileFromSettings)
                       .operation("getProfileFromStartupArgument", &Profiles::getProfileFromStartupArgument)
                       .operation("onProfileChange", &Profiles::onProfileChange)
                       .operation("collectiveReload", [](Profiles& profiles) { profiles.reloadRequested(); })
                       .operation("load", [](Profiles& profiles) { profiles.file_.mergeFromDisk(); })
                       .operation("save", [](Profiles& profiles) { profiles.file_.save(); })
                       .signal(&Profiles::reloadRequested);
  return c;
}

MODULE(client_profiles, Profiles, 115)

void Profiles::init() {
  setChangedAtStart(false);
  connect(this, session().gameStarted, [this] { online(); });
  connect(this, session().gameEnded, [this] { onProfileChange(true); });
  connect(this, optionChanged(), [this](const std::string& name) {
    if (name == "profile") onProfileChange(false);
  });
}

void Profiles::terminate() { ScriptHost::the().setGlobal("ChangedProfile", {}); }

std::string Profiles::getSettingsFilePath(const std::string& fileName) const {
  return folderOf(options().profile) + "/" + fileName;
}

void Profiles::online() {
  setChangedAtStart(false);
  file_.mergeFromDisk();
  // This must be set before the option changes, because onProfileChange compares the two. With
  // "--profile 5" both are 5 there, and the character's own stored choice is not overwritten.
  forced_ = getProfileFromStartupArgument();
  setProfileOption(forced_ ? *forced_ : getProfileFromSettings().value_or(1));
  for (int profile = 1; profile <= kProfiles; ++profile) Files::the().makeFolder(folderOf(profile));
}

void Profiles::setProfileOption(int profile) {
  if (profile == options().profile) return;
  // Raised before the option is set, so that whoever reacts to the option already sees the flag.
  setChangedAtStart(true);
  setOption(&Options::profile, profile);
}

void Profiles::setChangedAtStart(bool on) {
  hasChangedAtStart_ = on;
  ScriptHost::the().setGlobal("ChangedProfile", on);
}

std::optional<int> Profiles::getProfileFromSettings() {
  if (!session().isOnline()) return std::nullopt;
  const auto found = file_->find(session().characterName());
  return found == file_->end() ? std::nullopt : profileIn(found->second);
}

std::optional<int> Profiles::getProfileFromStartupArgument() const {
  const Application& application = Application::the();
  const auto forced = application.argumentAfter("--profile");
  if (!forced) {
    if (std::ranges::count(application.arguments(), "--profile"))
      info("Startup arguments incomplete: missing profile index.");
    return std::nullopt;
  }
  info("Startup options: Forced profile: {}", *forced);
  return profileIn(*forced);
}

void Profiles::onProfileChange(bool isGameEnd) {
  if (!isGameEnd && !session().isOnline()) return;
  // A further change starts the 100 ms again, so several in quick succession give one signal. At
  // the game's end the waiting one is dropped.
  if (reload_) reload_->cancel();
  if (!isGameEnd)
    reload_ = scheduleEvent(
        this, [this] { reloadRequested(); }, kReloadAfterMs);
  if (options().profile != forced_) forced_.reset();  // he has chosen himself, and may choose the forced one, too
  if (session().characterName().empty() || forced_) return;
  file_.change()[session().characterName()] = options().profile;
}

}  // namespace qn
