/*
 * Runs the language module against the shipped locale files, with settings, keys, scripts and
 * server messages as its input, and looks at the language in use, the kept setting and what is
 * sent to the server. The tests count on a freshly loaded module for which no language was chosen
 * yet: English is in use, and a chooser waits for the next turn of the event loop.
 */
#include "modules/client_locales/locales.h"

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/graphics/keys.h"
#include "engine/system/settings.h"
#include "engine/toolkit/input_router.h"
#include "modules/client_locales/needed_translations.h"
#include "modules/gamelib/amounts.h"
#include "modules/module_test.h"

namespace qn::client_locales {
namespace {

class LocalesTest : public ModuleTest {
 protected:
  LocalesTest() { load({"client_locales"}); }
  // A list left behind would make isAllowed() turn away other languages installed after this test.
  ~LocalesTest() override { runScript("allowedLocales = nil"); }
  /// Not kept: every reload makes a new one.
  static Locales& locales() { return *loaded<Locales>(); }
};

TEST_F(LocalesTest, EveryShippedLanguageIsComplete) {
  ASSERT_EQ(locales().getInstalledLocales().size(), 6u);
  for (const auto& locale : locales().getInstalledLocales()) {
    EXPECT_FALSE(locale->languageName.empty());
    EXPECT_EQ(locale->decimalSeperator.size() + locale->thousandsSeperator.size(), 2u);
    if (locale->name == "en") continue;
    for (std::string_view text : neededTranslations()) {
      auto row = locale->translation.find(text);
      // Stricter than reportMissing(): a row held as false is there but has no translation, and
      // fails here.
      EXPECT_TRUE(row != locale->translation.end() && row->second) << locale->name << ": " << text;
    }
  }
  locales().setLocale("es");
  EXPECT_EQ(currentLocale()->languageName, fromUtf8("Español"));
  EXPECT_EQ(tr("%s has logged in.", "Ann"), "Ann se ha conectado.");
  EXPECT_EQ(runScript("local l = modules.client_locales return l.getInstalledLocales().sv.languageName .. "
                      "l.getCurrentLocale().name"),
            Value("Svenskaes"));
}

TEST_F(LocalesTest, WindowsWriteAmountsAsTheLanguageDoesAndScriptsReadCommas) {
  // An octal escape takes at most three digits, so \240 ends before 234: the text is "-1", the
  // single byte 160, then "234,50 oz".
  const std::pair<const char*, const char*> cases[] = {
      {"en", "-1,234.50 oz"}, {"de", "-1\240234,50 oz"}, {"pl", "-1\240234,50 oz"}, {"pt", "-1.234,50 oz"}};
  for (const auto& [language, text] : cases) {
    locales().setLocale(language);
    EXPECT_EQ(groupThousands("-1234.50 oz"), text);
    // Scripts get commas whatever the language; "1,234.5" and "1,500 kk" are joined here without a
    // space.
    EXPECT_EQ(runScript("return comma_value(1234.5) .. convertLongGold(1500000000)"), Value("1,234.51,500 kk"));
  }
}

TEST_F(LocalesTest, TheFirstStartIsInEnglishAndAsks) {
  auto panel = [] { return root().descendantById("localesPanel"); };
  EXPECT_EQ(settings().get<std::string>("locale", ""), "en");
  // init() only posts the chooser, so it is not there before this turn.
  EventLoop::the().turn();
  ASSERT_TRUE(panel());
  EXPECT_EQ(panel()->children().size(), 6u);

  locales().selectFirstLocale("en");  // nothing changed: no reload
  EXPECT_FALSE(panel());
  locales().openChooser();
  panel()->childById("de")->click();
  EXPECT_FALSE(panel());
  EXPECT_EQ(tr("Cancel"), "Abbrechen");
  EXPECT_EQ(settings().get<std::string>("locale", ""), "de");
  EventLoop::the().turn();
  EXPECT_FALSE(panel());
}

TEST_F(LocalesTest, TheChooserIsAnsweredByKeys) {
  const auto press = [](std::initializer_list<int> keys) {
    for (int key : keys) {
      InputRouter::the().pressKey(key, NoModifier);
      InputRouter::the().repeatKey(key, NoModifier, 0);
      InputRouter::the().releaseKey(key, NoModifier);
    }
  };
  EventLoop::the().turn();
  // The flags stand by name: de, en, es above pl, pt, sv. From en the focus goes to de, stays,
  // goes to pl, stays, then to pt, en and es. If the repeats moved it too, it would end on pt.
  press({KeyLeft, KeyLeft, KeyDown, KeyDown, KeyRight, KeyUp, KeyRight, KeyEnter});  // from English, round the edges
  EXPECT_EQ(currentLocale()->name, "es");
  EXPECT_FALSE(locales().chooser());
  locales().openChooser();
  // Up has nowhere to go from es and Left leads to en, but Escape still answers with es.
  press({KeyUp, KeyLeft, KeyEscape});
  EXPECT_EQ(currentLocale()->name, "es");
  EXPECT_FALSE(locales().chooser());
}

TEST_F(LocalesTest, AnUnknownChoiceFallsBackToEnglish) {
  expectLog("Locale tlh does not exist");
  settings().set("locale", "tlh");
  ModuleLoader::the().reloadAll();
  EXPECT_EQ(currentLocale()->name, "en");
  EXPECT_EQ(settings().get<std::string>("locale", ""), "en");
}

TEST_F(LocalesTest, TheServerChangesTheLanguageOnceAGameUntilThePlayerHasChosen) {
  const auto chooses = [](const char* name) { server(event::ExtendedOpcode{1, name}); };
  const auto told = [](const std::string& name) {
    return "sendExtendedOpcode {extendedOpcode: 1, text: " + name + "}\n";
  };
  enter();
  EXPECT_EQ(sent(), told("en"));
  // Neither an unknown name nor the present one uses up the server's single change, so pt still
  // gets through.
  chooses("xx");
  chooses("en");
  EXPECT_EQ(sent(), "");
  chooses("pt");
  EXPECT_EQ(sent(), told("pt"));
  EXPECT_EQ(currentLocale()->name, "pt");
  chooses("de");
  EXPECT_EQ(currentLocale()->name, "pt");
  session().forceLogout();
  openSession();
  enter();
  chooses("de");
  EXPECT_EQ(currentLocale()->name, "de");
  // The setting still has the English of the first start, as the server's choice is held outside
  // it.
  EXPECT_EQ(settings().get<std::string>("locale", ""), "en");

  locales().selectFirstLocale("sv");
  // A further reload shows that sv comes back from the setting and that the server's de is
  // forgotten.
  ModuleLoader::the().reloadAll();
  EXPECT_EQ(currentLocale()->name, "sv");
  session().forceLogout();
  openSession();
  enter();
  chooses("de");
  EXPECT_EQ(currentLocale()->name, "sv");
}

TEST_F(LocalesTest, ScriptsAddLanguagesAndRows) {
  for (const char* part : {"the placeholders of", "Locale fr does not exist"}) expectLog(part);
  // de is installed already, so 'x' is ignored and just its rows count. fr is not in the list and
  // is dropped without an error, which is why setLocale("fr") fails below.
  runScript(R"(
    modules.client_locales.installLocale {name = 'de', languageName = 'x', translation = {
      ['%s and %d'] = '%d und %s', ['Cancel'] = 'Weg damit', ['Ok'] = false}}
    allowedLocales = {de = true}
    modules.client_locales.installLocale {name = 'fr', translation = {}})");
  EXPECT_THROW(runScript("modules.client_locales.installLocale {}"), std::runtime_error);
  EXPECT_THROW(runScript("modules.client_locales.installLocale()"), std::runtime_error);
  EXPECT_FALSE(locales().setLocale("fr"));
  EXPECT_TRUE(locales().setLocale("de"));
  EXPECT_EQ(currentLocale()->languageName, "Deutsch");
  EXPECT_EQ(tr("Cancel"), "Weg damit");
  EXPECT_EQ(tr("Ok"), "Ok");
  EXPECT_EQ(tr("%s and %d", "one", 2), "one and 2");  // the translation would show the values wrong

  locales().generateNewTranslationTable("de");
  const auto& lines = Log::the().lines();
  EXPECT_TRUE(std::ranges::any_of(lines, [](const auto& line) { return line.text == "    [\"Ok\"] = false,"; }));
  EXPECT_TRUE(
      std::ranges::any_of(lines, [](const auto& line) { return line.text == "    [\"Cancel\"] = \"Weg damit\","; }));
}

}  // namespace
}  // namespace qn::client_locales
