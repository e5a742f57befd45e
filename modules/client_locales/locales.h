#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/translate.h"
#include "engine/modules/module.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// The languages of the client: installs what data/locales holds, keeps the player's choice in the setting "locale",
/// and tells it to the game server. A change reloads all modules, so that every window has the new texts.
class Locales : public Module {
  OBJECT(Locales)
 public:
  void init() override;
  void terminate() override;

  /// From a locale file: `modules.client_locales.installLocale(locale)`. The rows of a second one of the same name are
  /// added to the first. In place of its `translation` it may name a `translationFile`, a script that gives the rows
  /// and is run when they are first needed.
  void installLocale(const Value& record);
  /// By name.
  std::vector<std::shared_ptr<const Locale>> getInstalledLocales();

  /// Keeps this language as the player's choice. Whether it changed; texts made from now on are in it.
  bool setLocale(const std::string& name);
  /// The player's choice in the chooser: reloads all modules when the language changed.
  void selectFirstLocale(const std::string& name);
  /// Logs a translation table to fill in, for those who write one.
  void generateNewTranslationTable(const std::string& name);

  /// The window in which the player chooses a language; it opens by itself when none was chosen yet.
  void openChooser();
  /// That window while it is open, else none.
  Widget* chooser() const { return chooser_ && !chooser_->isDestroyed() ? chooser_.get() : nullptr; }

  /// As long as the player has not chosen, the server may change the language once a game: each change reloads all
  /// modules. It is kept until the program ends.
  void onServerLocale(const std::string& name);

 private:
  void installLocales(const std::string& folder);
  void readTranslation(const std::string& name);
  void onGameStart();
  bool change(const std::string& name);

  std::map<std::string, std::shared_ptr<Locale>> installed_;
  std::map<std::string, std::string> unread_;  // translation files, by locale
  Ref<Widget> chooser_;
  // These outlive the reload.
  static inline bool serverHasChosen_ = false;  // in this game
  static inline std::string serversChoice_;
};

}  // namespace qn
