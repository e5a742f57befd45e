// Further scripts from files and from the web, the bot's sound, and small tools.

#include "engine/base/translate.h"
#include "engine/graphics/window.h"
#include "engine/modules/build_info.h"
#include "engine/script/script_host.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/system/http.h"
#include "engine/system/sound.h"
#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/own_values.h"

namespace qn::game_bot {

namespace {

/// Reports the error and returns false when it fails.
bool runScript(ScriptSet& set, const std::string& text, const std::string& origin) {
  // Compiling and running share one try block, so a text that does not compile and one that throws
  // while it runs end in the same report, which names the origin.
  try {
    set.compile(text, origin)->call({});
    return true;
  } catch (const std::exception& failure) {
    set.error("Error while loading script from: " + origin + ":\n" + scriptMessage(failure));
    return false;
  }
}

/// What the player has typed into a set's own editor. It must not lock him out of that editor.
void runTypedScript(ScriptSet& set, const Value& text) {
  constexpr std::size_t kShortest = 4;
  // Anything but a text, and a text of fewer than four characters, is passed over without a word:
  // "a=1" is left out, "a=12" is run.
  if (!text.isText() || text.text().size() < kShortest) return;
  if (set.host().hasFailed)
    return set.warn(
        tr("The last start failed, so the scripts that you typed in the game were left out. Correct them in their "
           "editor, or switch the bot off and on to run them."));
  try {
    set.compile(text.text(), "load")->call({});
  } catch (const std::exception& failure) {
    set.host().handlerFailed("Ingame edior error:\n" + scriptMessage(failure));  // stays: none of them runs now
  }
}

// Takes the answer to a request of loadRemoteScript. When the request failed or brought nothing,
// the text that was stored for this address stands in for it.
void takeRemoteScript(ScriptSet& set, const std::string& url, std::string text, const HttpError& failure,
                      const Ref<Callable>& onLoad) {
  if (failure || text.empty()) {
    // The cache may not be there yet, so it is looked at as a table only once it is known to be
    // one. No entry ends like an empty one, in the error below.
    const Value cache = set.storage().get("scriptsCache");
    text = cache.isTable() ? LiveTable(cache).get(url).text() : "";
    if (text.empty()) return set.error("Can't load script from: " + url + ", error: " + failure.value_or(""));
  }
  // A text that fails is not stored, so the cache keeps the last one that ran. The cached text is
  // not tried in its place, either.
  if (!runScript(set, text, url)) return;
  set.storage().child("scriptsCache").set(url, text);
  try {
    // This runs from the answer to a request, when the script that asked has long gone on and
    // cannot catch anything. What the handler throws is therefore reported here.
    if (onLoad) onLoad->call({});
  } catch (const std::exception& thrown) {
    set.host().handlerFailed(scriptMessage(thrown));
  }
}

void loadRemoteScript(ScriptSet& set, const Value& url, const Ref<Callable>& onLoad) {
  if (!toLower(url.text()).starts_with("https://"))
    return set.misuse("Invalid url for loadRemoteScript: " + scriptText(url));
  const CodeOwnerScope code(&set);  // no answer comes after its end
  // The answer holds the set by reference alone, so it depends on the owner scope above. The
  // address and the handler are captured as copies, since the caller's are gone by then.
  set.call("HTTP.get", url, Http::TextAnswer([&set, url, onLoad](const std::string& text, const HttpError& failure) {
             takeRemoteScript(set, url.text(), text, failure, onLoad);
           }));
}

void loadScript(ScriptSet& set, const Value& path, const Ref<Callable>& onLoad) {
  if (!path.isText()) return set.misuse("Invalid path for loadScript: " + scriptText(path));
  if (toLower(path.text()).starts_with("http")) return loadRemoteScript(set, path, onLoad);
  // An empty place means that the file was not found, and reading is not tried then. A file that
  // cannot be read ends in the same message.
  const std::string file = Files::the().resolve(path.text());
  const auto text = file.empty() ? std::nullopt : Files::the().read(file);
  if (!text) return set.misuse("File " + path.text() + " doesn't exist");
  // Unlike after a remote script, what `onLoad` throws here goes on to the caller, who is still
  // waiting.
  if (runScript(set, *text, path.text()) && onLoad) onLoad->call({});
}

SoundChannel* soundChannel() { return Sound::the().channel(SoundKind::Bot); }

// Plays one sound at a time for all scripts, as they share one channel. Gives that channel to the
// script, or null when there is none.
SoundChannel* playSound(const std::string& file) {
  SoundChannel* channel = soundChannel();
  if (!channel) return nullptr;
  channel->setEnabled(true);
  // Ends what the channel is still playing, so that a new sound takes its place.
  channel->stop();
  // The client's own sounds are made in another format than the one that scripts name.
  const bool isMissing = file.ends_with(".ogg") && Files::the().resolve(file).empty();
  // When "sounds/alarm.ogg" is not found, "sounds/alarm" is played. A name with another ending
  // goes on as it is.
  channel->play(isMissing ? file.substr(0, file.rfind('.')) : file);
  return channel;
}

// An unreadable text gives an empty list and no error, so a script cannot tell it from a text that
// holds an empty list.
Value decode(const Value& text) {
  try {
    return jsonDecode(text.asText());
  } catch (const std::exception&) {
    return List();
  }
}

Value displayBox(Arguments arguments) {
  const Value box = needed(ScriptHost::the().global("displayGeneralBox").callable()).call(arguments);
  return &ScriptSet::mark(needed(fromValue<Widget*>(box)));
}

void takeScreenshot(ScriptSet& set, const std::optional<std::string>& name) {
  const auto clean = cleanPath(name.value_or("screenshot"));
  if (!clean || *clean == "/") return set.misuse("Invalid file name for doScreenshot: " + *name);
  // "shots/Cave" becomes "shots/Cave.png", while "Cave.PNG" stays as it is, since the ending is
  // compared in small letters.
  const std::string path = toLower(*clean).ends_with(".png") ? *clean : *clean + ".png";
  const DiskFolder& disk = Files::the().written();
  // The folder has to be there before the picture is saved. "shots/cave.png" gives "shots/";
  // without a slash, rfind gives npos, which plus one is 0, and the folder is the empty text.
  disk.makeFolder(path.substr(0, path.rfind('/') + 1));
  if (!Window::the().capture(disk.placeOf(path))) set.error("Can't save screenshot " + path);
}

}  // namespace

// The functions hold the set by reference, so they must not be called once it is gone.
void addToolFunctions(ScriptSet& set) {
  set.define("loadScript", [&set](const Value& path, Ref<Callable> onLoad) { loadScript(set, path, onLoad); });
  set.define("loadRemoteScript",
             [&set](const Value& url, Ref<Callable> onLoad) { loadRemoteScript(set, url, onLoad); });

  set.define("runTypedScript", [&set](const Value& text) { runTypedScript(set, text); });

  set.define("getSoundChannel", soundChannel);
  set.define("playSound", playSound);
  // The hunt calls this one by its name when it begins to lead a character back, so the name has
  // to stay.
  set.define("playAlarm", [] { return playSound("sounds/alarm.ogg"); });
  set.define("stopSound", [] {
    if (SoundChannel* channel = soundChannel()) channel->stop();
  });

  set.define("encode",
             [](const Value& data, std::optional<int> indent) { return jsonEncode(data, indent.value_or(2)); });
  set.define("decode", decode);
  // Clamped before the cast, as a negative count would turn into a huge size: -5 gives no bytes,
  // 10000 gives 4096.
  set.define("randomBytes",
             [](int count) { return randomBytes(static_cast<std::size_t>(std::clamp(count, 0, 4096))); });
  set.define("displayGeneralBox", displayBox);
  set.define("doScreenshot", [&set](const std::optional<std::string>& name) { takeScreenshot(set, name); });
  set.define("getVersion", [] { return std::string(buildInfo().version); });
  set.define("test", [&set] { set.info("test"); });
}

}  // namespace qn::game_bot
