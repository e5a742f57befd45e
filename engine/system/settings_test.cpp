/*
 * Checks that settings come back the same after a reload, that defaults are stored but do not
 * count as choices, that scripts get texts, and that damaged files are kept. The fixture's config
 * stands for "/test.qnml", and reloaded() makes a second one for the same path. The last test uses
 * the client-wide settings() instead and plays another client by a forked process or by writing
 * the file directly.
 */
#include "engine/system/settings.h"

#include <sys/wait.h>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/geometry.h"
#include "engine/system/test_folder.h"

namespace qn {
namespace {

class SettingsTest : public WithFiles {
 protected:
  Ref<Config> config = make<Config>("/test.qnml");

  /// As it is after the next start.
  Ref<Config> reloaded() {
    EXPECT_TRUE(config->save());
    Ref<Config> other = make<Config>(config->path());
    return other;
  }
  Value call(const char* operation, List arguments) { return config->call(operation, arguments); }
};

// Texts that look like numbers, flags, lists, comments or separators, bytes that form no whole
// UTF-8 character, and a zero byte in the middle, for which the length has to be given.
TEST_F(SettingsTest, AnyTextComesBackAsItWas) {
  const std::string texts[] = {"",
                               "true",
                               "007",
                               " 5 ",
                               "\"x\"",
                               "[]",
                               "{}",
                               "null",
                               "host:7171/a?b",
                               "a|b",
                               "|",
                               "#x",
                               "//",
                               "-1.5",
                               "\r\n",
                               "a\n b",
                               "Num+/",
                               "category_a.b c",
                               "{\"a\"",
                               "*@:\\n",
                               "\\\"",
                               "\xE9\x80",
                               "1e5",
                               "Shift+F1",
                               "\t",
                               "$hover < UIButton",
                               "nan",
                               std::string("a\0b", 3)};
  List all;
  for (const std::string& text : texts) {
    // The text serves in several roles at once: as a key of the file and of two nested nodes, as a
    // value and as a list entry.
    config->set(text, Record{{text, text}, {"inner", Record{{text, List{text}}}}});
    all.push_back(text);
  }
  config->set("all", all);
  const Ref<Config> read = reloaded();
  EXPECT_EQ(read->keys(), config->keys());
  for (const std::string& key : config->keys()) EXPECT_EQ(read->value(key), config->value(key)) << key;
}

TEST_F(SettingsTest, KindsComeBack) {
  // The large number lies above 2^53 (9007199254740992), beyond which a double cannot hold every
  // whole number.
  const Record node{{"no", false},      {"yes", true},
                    {"whole", 3},       {"large", 12345678901234567},
                    {"part", 0.1},      {"point", toValue(Point{1, 2})},
                    {"none", Record()}, {"list", List{1, false, List(), "1"}}};
  config->set("node", node);
  const Ref<Config> read = reloaded();
  for (const auto& [name, value] : node) EXPECT_EQ(read->node("node").get(name), value) << name;
  EXPECT_TRUE(read->node("node").get("no").isFlag());
  EXPECT_TRUE(read->node("node").get("none").isRecord());
}

TEST_F(SettingsTest, GettersStoreTheirDefault) {
  EXPECT_TRUE(config->get("flag", true));
  EXPECT_EQ(config->get("size", Size{35, 30}), (Size{35, 30}));
  EXPECT_EQ(config->get("name", "x"), "x");
  EXPECT_FALSE(config->read<int>("missing"));
  const Ref<Config> read = reloaded();
  // The default here differs from what was stored, so true can only come from the file.
  EXPECT_TRUE(read->get("flag", false));
  EXPECT_EQ(read->get("size", Size()), (Size{35, 30}));
  EXPECT_EQ(read->get("name", 5), 5);  // no number: the default, and the text stays
  EXPECT_EQ(read->get("name", ""), "x");
  EXPECT_FALSE(read->has("missing"));
}

TEST_F(SettingsTest, ScriptsReadAndWriteTexts) {
  // The surplus r in the rectangle and the point would fit a colour too, which shaped() must not
  // choose.
  const Record rect{{"x", 0}, {"y", 0}, {"width", 64}, {"height", 64}, {"r", 1}}, point{{"x", 5}, {"y", 3}, {"r", 1}},
      size{{"width", 35}, {"height", 35}}, color{{"r", 192}, {"g", 192}, {"b", 192}};
  const std::pair<Value, const char*> stored[] = {
      {rect, "0 0 64 64"}, {point, "5 3"},       {Record{{"x", 5}, {"y", 3}, {"z", 7}}, "5 3 7"},
      {size, "35 35"},     {color, "#c0c0c0ff"}, {Value(), ""},
      {false, "false"},    {25.0, "25"},         {0.35, "0.35"},
      {"a", "a"}};
  for (const auto& [value, text] : stored) {
    call("set", {"k", value});
    EXPECT_EQ(call("get", {"k"}), Value(text));
    // Also after none was set: its empty text counts as present, so 5 is refused.
    EXPECT_EQ(call("setDefault", {"k", 5}), Value(false));
  }
  const std::tuple<const char*, Value, Value> read[] = {{"getBoolean", " TRUE ", true},
                                                        {"getBoolean", "1", true},
                                                        {"getBoolean", "yes", false},
                                                        {"getBoolean", "0", false},
                                                        {"getBoolean", "", false},
                                                        {"getInteger", "2.7", 2.7},
                                                        {"getNumber", "x", 0},
                                                        {"getPoint", "5 3", toValue(Point{5, 3})},
                                                        {"getRect", "1 2 3 4", toValue(Rect{1, 2, 3, 4})},
                                                        {"getColor", "red", toValue(Color{255, 0, 0})}};
  for (const auto& [operation, text, expected] : read) {
    call("setValue", {"k", text});
    EXPECT_EQ(call(operation, {"k"}), expected) << operation << " " << text.asText();
  }
  // Without a default a getter stores nothing, so the key is still missing; with one, getSize
  // below stores it as a text.
  EXPECT_EQ(call("getNumber", {"new"}), Value(0));
  EXPECT_EQ(call("exists", {"new"}), Value(false));
  EXPECT_EQ(call("getSize", {"new", size}), Value(size));
  EXPECT_EQ(call("getValue", {"new"}), Value("35 35"));

  call("setNode", {"n", Record{{"a", false}, {"b", 3}}});
  call("mergeNode", {"n", Record{{"b", "word"}}});
  EXPECT_EQ(call("getNode", {"n"}), Value(Record{{"a", false}, {"b", "word"}}));
  EXPECT_TRUE(call("getNode", {"missing"}).isNone());
  EXPECT_EQ(call("getNode", {}).record().get("n"), call("getNode", {"n"}));
  call("setNode", {"n", List{"a", 2}});
  EXPECT_EQ(call("getNode", {"n"}), Value(List{"a", 2}));
  call("setNode", {"n", List()});
  EXPECT_TRUE(config->value("n").isRecord());
  EXPECT_THROW(call("setNode", {"n", 5}), WrongKind);
  call("setList", {"l", List{"b", "1"}});
  EXPECT_EQ(call("getList", {"l"}), Value(List{"b", "1"}));
  EXPECT_EQ(call("getList", {"missing"}), Value(List()));
}

TEST_F(SettingsTest, AForeignFileIsKeptAside) {
  expectLog("cannot be read");
  const std::string content = "volume: 80\n<html>\n";
  ASSERT_TRUE(files.write("/test.qnml", content));
  // The first access reads the file, which was written after the Config was made. The line that
  // could be read gives 80; the whole is moved aside.
  EXPECT_EQ(config->get("volume", 0), 80);
  const auto names = *files.list("/");
  const auto aside = std::ranges::find_if(names, [](const std::string& name) { return name.ends_with(".broken"); });
  ASSERT_NE(aside, names.end());
  EXPECT_EQ(files.read(*aside), content);
  // What was recovered differs from the empty known value, so it counts as a change and goes into
  // a new file.
  EXPECT_TRUE(config->save());
  EXPECT_EQ(files.read("/test.qnml"), "volume: 80\n");
}

TEST_F(SettingsTest, TheClientsOwnAreSavedByThemselves) {
  expectLog("cannot be read");
  settings().set("a", 1);
  {
    // The module is gone before the save is due; its change must be written with the others.
    Ref<Object> module = make<Object>();
    CodeOwnerScope code(module.get());
    settings().set("b", 2);
    module->destroy();
  }
  settings().set("c", 3);
  EXPECT_FALSE(files.exists("/config.qnml"));
  // The wait has to exceed the delay of 3000 ms before a save.
  const std::int64_t end = freshMillis() + 5000;
  while (!files.exists("/config.qnml") && freshMillis() < end) EventLoop::the().turn(10);
  EXPECT_EQ(files.read("/config.qnml"), "a: 1\nb: 2\nc: 3\n");

  if (const pid_t child = ::fork(); child == 0) {
    settings().set("a", "at the end");
    // exit() runs the atexit handlers, saveAll() among them; _exit() would skip them and the
    // change would be lost.
    std::exit(0);
  } else {
    ::waitpid(child, nullptr, 0);
  }
  EXPECT_EQ(files.read("/config.qnml"), "a: at the end\nb: 2\nc: 3\n");

  // That was another client, and this one goes on.
  settings().set("b", 20);
  settings().remove("c");
  // In memory a is still 1, but that is no change since it was last known, so the other client's
  // text wins, while b and c were changed here.
  EXPECT_TRUE(settings().save());
  EXPECT_EQ(files.read("/config.qnml"), "a: at the end\nb: 20\n");
  // The save merged into the file alone; the value in memory takes a over only now.
  EXPECT_TRUE(settings().mergeFromDisk());
  EXPECT_EQ(settings().get("a", ""), "at the end");

  // Within one node too.
  settings().set("n", Record{{"Ann", 1}, {"Bo", 1}});
  settings().save();
  // The keys a and b are missing here, which counts as removed by the other client, so the save
  // does not bring them back.
  files.write("/config.qnml", "n:\n  Ann: 1\n  Bo: 2\n");
  settings().merge("n", {{"Ann", 3}});
  settings().save();
  EXPECT_EQ(files.read("/config.qnml"), "n:\n  Ann: 3\n  Bo: 2\n");

  // A default that nobody has chosen here is no change against theirs.
  EXPECT_EQ(settings().get("volume", 50), 50);
  EXPECT_EQ(settings().get("zoom", 1), 1);
  settings().set("zoom", 2);
  // Missing defaults count as known before: volume 50 is the same here, so their 80 holds; zoom
  // went from 1 to 2 here, so 2 holds against their 3.
  files.write("/config.qnml", "volume: 80\nzoom: 3\n");
  settings().save();
  EXPECT_EQ(files.read("/config.qnml"), "volume: 80\nzoom: 2\n");
  EXPECT_TRUE(settings().mergeFromDisk());
  EXPECT_EQ(settings().get("volume", 50), 80);

  // The player edits the file meanwhile, and makes a mistake.
  files.write("/config.qnml", "mine: 1\n<html>\n");
  settings().set("d", 4);
  // The first attempt finds the damage and writes nothing; save() sets the file aside and goes
  // round again with the path free.
  EXPECT_TRUE(settings().save());
  const auto paths = files.listFiles("/");
  const auto aside = std::ranges::find_if(paths, [](const std::string& path) { return path.ends_with(".broken"); });
  ASSERT_NE(aside, paths.end());
  EXPECT_EQ(files.read(*aside), "mine: 1\n<html>\n");
}

}  // namespace
}  // namespace qn
