/*
 * Installs the client's languages from scripts, picks the one in use and changes it at the wish of
 * the player or the game server. init() runs the locale files, which call back into
 * installLocale(); a translation file they name waits in unread_ until its language is needed.
 * Each switch to a language goes through change(). The player's choice is written to the settings
 * by setLocale(), while the server's is held in a static member alone. A reload passes through
 * terminate() and init() again, so what must survive it has to be in the settings or in the
 * statics.
 */
#include "modules/client_locales/locales.h"

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/base/placeholders.h"
#include "engine/game/session.h"
#include "engine/modules/module_loader.h"
#include "engine/script/script_host.h"
#include "engine/system/files.h"
#include "engine/system/settings.h"
#include "modules/client_locales/language_chooser.h"
#include "modules/client_locales/needed_translations.h"

namespace qn {

using namespace client_locales;

MODULE(client_locales, Locales, 100)

namespace {

constexpr const char* kDefault = "en";
constexpr const char* kNotChosen = "false";
/// False from the first start, which sets the default language, until the player chooses one.
constexpr const char* kHasChosen = "locale-chosen";

/// A text as it stands in a locale file.
std::string inQuotes(std::string_view text) {
  return '"' + replaceAll(replaceAll(replaceAll(text, "\"", "\\\""), "\n", "\\n"), "\t", "\\t") + '"';
}

/// Whether the start-up or user script names this locale, or names none at all.
bool isAllowed(const std::string& name) {
  const Value allowed = ScriptHost::the().global("allowedLocales").plain();
  return allowed.isNone() || allowed.record().get(name).isTrue();
}

/// A translation that cannot take the same values as the English text would show them wrong, so it is left out.
void addRows(Locale& locale, const Record& rows) {
  for (const auto& [english, translated] : rows) {
    if (!translated.isText()) {
      locale.translation[english] = std::nullopt;
    } else if (placeholdersOf(english) == placeholdersOf(translated.text())) {
      locale.translation[english] = translated.text();
    } else {
      warning("Locale '{}': the placeholders of {} differ from the English text's.", locale.name, inQuotes(english));
      // A rejected row is entered empty only where none stands yet, so an earlier translation
      // stays: '%d und %s' for "%s and %d" changes nothing if that row was there.
      locale.translation.try_emplace(english);
    }
  }
}

void reportMissing(const Locale& locale) {
  if (locale.name == kDefault) return;
  std::vector<std::string_view> missing;
  // A row without a translation counts as present here, so a locale file can keep a text out of
  // this report by giving it false.
  for (std::string_view text : neededTranslations())
    if (!locale.translation.contains(text)) missing.push_back(text);
  if (missing.empty()) return;
  debug("Locale '{}' is missing {} translations.", locale.name, missing.size());
  for (std::string_view text : missing) debug("[{}] = \"\",", inQuotes(text));
}

Value currentForScripts(Locales&) { return currentLocale() ? toValue(*currentLocale()) : Value(); }

Record installedForScripts(Locales& locales) {
  Record installed;
  for (const auto& locale : locales.getInstalledLocales()) installed.append(locale->name, toValue(*locale));
  return installed;
}

/// False when there is no connection to a game.
bool tellServer(const std::string& name) {
  session().send(request::SendExtendedOpcode{static_cast<std::uint8_t>(ExtendedId::Locale), name});
  return session().connection() != nullptr;
}

}  // namespace

Class& Locales::type() {
  static Class c = Class::of<Locales>("Locales", Module::type())
                       .operation("installLocale", &Locales::installLocale)
                       .operation("installLocales", &Locales::installLocales)
                       .operation("sendLocale", [](Locales&, const std::string& name) { return tellServer(name); })
                       .operation("createWindow", &Locales::openChooser)
                       .operation("getInstalledLocales", installedForScripts)
                       .operation("getCurrentLocale", currentForScripts)
                       .operation("setLocale", &Locales::setLocale)
                       .operation("selectFirstLocale", &Locales::selectFirstLocale)
                       .operation("generateNewTranslationTable", &Locales::generateNewTranslationTable);
  return c;
}

void Locales::init() {
  connect(this, session().gameStarted, [this] { onGameStart(); });
  connect(this, Session::heard<event::ExtendedOpcode>(), [this](const event::ExtendedOpcode& message) {
    if (message.extendedOpcode == static_cast<int>(ExtendedId::Locale)) onServerLocale(message.text);
  });
  installLocales("/locales");
  const std::string kept = settings().get<std::string>("locale", kNotChosen);
  if (kept != kNotChosen && change(serversChoice_.empty() ? kept : serversChoice_)) {
    debug("Using configured locale: {}", currentLocale()->name);
  } else {
    setLocale(kDefault);
    // setLocale() has just marked English as the player's choice; unmarking it lets the chooser
    // open, at this start and later ones, until there is a real answer.
    settings().set(kHasChosen, false);
  }
  if (settings().get(kHasChosen, true) || !serversChoice_.empty()) return;
  addEvent(this, [this] { openChooser(); });  // when all modules are loaded
}

void Locales::terminate() {
  if (chooser_) chooser_->destroy();
  // change() refuses the language already in use, so if it stayed set, init() would take the kept
  // one for unusable after a reload and fall back to English.
  useLocale(nullptr);
}

void Locales::openChooser() {
  if (chooser()) return;
  const CodeOwnerScope own(this);                      // whoever asks for it
  std::vector<std::shared_ptr<const Locale>> locales;  // it needs none of their rows
  for (const auto& [name, locale] : installed_) locales.push_back(locale);
  // Escape answers with the present name, which selectFirstLocale() then keeps as the player's
  // choice without a reload.
  chooser_ = openLanguageChooser(locales, currentLocale() ? currentLocale()->name : kDefault,
                                 [this](const std::string& name) { selectFirstLocale(name); });
  chooser_->focus();
}

void Locales::installLocales(const std::string& folder) {
  for (const std::string& path : Files::the().listFiles(folder)) {
    // The search starts behind "/locales/", at 9: a path such as "/locales/de/rows.lua" has
    // another slash at 11 and is passed over.
    if (path.find('/', folder.size() + 1) != std::string::npos) continue;  // in a folder further down
    try {
      ScriptHost::the().runFile(path);
    } catch (const std::exception& failure) {
      error("{}", failure.what());
    }
  }
}

void Locales::installLocale(const Value& given) {
  const Value content = given.plain();
  const Record& record = content.record();
  const std::string name = record.get("name").text();
  if (name.empty()) throw std::runtime_error("Unable to install locale.");
  if (!isAllowed(name)) return;

  std::shared_ptr<Locale>& locale = installed_[name];
  const bool isNew = !locale;
  // Only the first record of a name sets the language's own name and number format; a later one
  // just adds rows.
  if (isNew) {
    locale = std::make_shared<Locale>();
    locale->name = name;
    locale->languageName = record.get("languageName").text();
    locale->formatNumbers = record.get("formatNumbers").isTrue();
    locale->decimalSeperator = record.get("decimalSeperator").text();
    locale->thousandsSeperator = record.get("thousandsSeperator").text();
  }
  readTranslation(name);  // later rows hold over earlier ones
  addRows(*locale, record.get("translation").record());
  if (const Value& file = record.get("translationFile"); file.isText()) {
    unread_[name] = file.text();
    // change() has read this language already and will not come back for the file, so it is read
    // now. For any other language the reading waits, and the report of missing texts with it.
    if (locale == currentLocale()) readTranslation(name);
  } else if (isNew) {
    reportMissing(*locale);
  }
}

void Locales::readTranslation(const std::string& name) {
  // The entry is taken out before the script runs, so it is run at most once, even when it fails
  // or installs more rows for the same locale. installLocale() fills installed_ before unread_, so
  // at() finds the name.
  const auto file = unread_.extract(name);
  if (!file) return;
  Locale& locale = *installed_.at(name);
  try {
    addRows(locale, ScriptHost::the().runFile(file.mapped()).plain().record());
  } catch (const std::exception& failure) {
    error("{}", failure.what());
  }
  reportMissing(locale);
}

std::vector<std::shared_ptr<const Locale>> Locales::getInstalledLocales() {
  std::vector<std::shared_ptr<const Locale>> locales;
  for (const auto& [name, locale] : installed_) {
    readTranslation(name);
    locales.push_back(locale);
  }
  return locales;
}

bool Locales::setLocale(const std::string& name) {
  // An unknown name leaves the settings as they were, and change() then warns. The language
  // already in use is still written down as chosen, though the result is false.
  if (installed_.contains(name)) {
    settings().set("locale", name);
    settings().set(kHasChosen, true);
    serversChoice_.clear();
  }
  return change(name);
}

bool Locales::change(const std::string& name) {
  const std::shared_ptr<const Locale> before = currentLocale();
  if (before && before->name == name) return false;
  auto found = installed_.find(name);
  if (found == installed_.end()) {
    warning("Locale {} does not exist.", name);
    return false;
  }
  // After a start or a reload there is no language before, so nothing is sent: a reload in
  // mid-game does not tell the server a second time, and onGameStart() tells it on entering.
  if (before) tellServer(name);
  readTranslation(name);
  useLocale(found->second);
  if (auto changed = ScriptHost::the().global("onLocaleChanged"); changed.isCallable()) {
    try {
      const Value argument = name;
      changed.callable()->call({&argument, 1});
    } catch (const std::exception& failure) {
      error("onLocaleChanged: {}", failure.what());
    }
  }
  return true;
}

void Locales::selectFirstLocale(const std::string& name) {
  CallStack stack;  // the reload ends this very module
  if (chooser_) chooser_->destroy();
  if (setLocale(name)) ModuleLoader::the().reloadAll();
}

void Locales::onGameStart() {
  serverHasChosen_ = false;
  if (currentLocale()) tellServer(currentLocale()->name);
}

void Locales::onServerLocale(const std::string& name) {
  const bool isNew = installed_.contains(name) && (!currentLocale() || currentLocale()->name != name);
  // The exchange stands last, so a name that is unknown or already in use does not spend the
  // server's one change for this game.
  if (!isNew || settings().get(kHasChosen, true) || std::exchange(serverHasChosen_, true)) return;
  CallStack stack;  // the reload ends this very module
  // After the reload init() takes this in place of the kept setting, which stays as it is.
  serversChoice_ = name;
  if (change(name)) ModuleLoader::the().reloadAll();
}

void Locales::generateNewTranslationTable(const std::string& name) {
  auto found = installed_.find(name);
  if (found == installed_.end()) throw std::runtime_error("Locale " + name + " does not exist.");
  readTranslation(name);
  const auto& translation = found->second->translation;
  for (std::string_view text : neededTranslations()) {
    auto row = translation.find(text);
    // A row held without a translation is printed as false, like one that is not there; addRows()
    // reads that false back as no translation.
    const bool isThere = row != translation.end() && row->second;
    info("    [{}] = {},", inQuotes(text), isThere ? inQuotes(*row->second) : "false");
  }
}

}  // namespace qn
