/*
 * Sends a script set to a sharing service as a zip file and fetches one back by its hash. An
 * upload runs from the chosen entry through saving and packing to a POST, whose reply gives the
 * player a hash to copy. A download leaves a file in "/downloads" and asks for a name; the set is
 * unpacked once that is given. Both end in callbacks that run after the starting method has
 * returned, so these carry copies of the texts and weak references to the waiting boxes. A set
 * that arrives is switched off before the bot is refreshed.
 */
#include "mods/game_bot/set_manager.h"

#include "engine/base/ownership.h"
#include "engine/base/translate.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/system/system.h"
#include "engine/system/web_address.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/window_widget.h"
#include "mods/game_bot/bot.h"
#include "mods/game_bot/choices.h"
#include "mods/game_bot/script_set.h"
#include "mods/game_bot/set_folder.h"
#include "modules/client_textedit/text_dialog.h"

namespace qn::game_bot {

namespace {

// Bytes of the packed zip; an archive of exactly this size still goes through.
constexpr std::size_t kLargestUpload = 1024 * 1024;
constexpr std::size_t kLongestPlainHash = 128;

/// What the player types never shapes a path.
std::string downloadNameOf(const std::string& hash) {
  // The hash itself names the file only if encoding leaves it unchanged and it has no dot:
  // "abc123" becomes "abc123.zip", while "../x" is named by its digest. The dot needs its own
  // test, since encoding a query value may leave it alone.
  const bool isPlain =
      hash.size() <= kLongestPlainHash && encodedQueryValue(hash) == hash && hash.find('.') == hash.npos;
  return (isPlain ? hash : sha256(hash)) + ".zip";
}

/// Extracts the hash from the service's free-form answer; the whole answer when none is recognised.
std::string hashIn(const std::string& message) {
  // At least 16 hex digits in a row are needed, so a number such as "1024" in the answer is passed
  // over. With any other count of matches than one, the whole message is kept for the player to
  // copy from.
  const auto found = regexSearch(message, "[0-9a-fA-F]{16,}");
  return found.size() == 1 ? found.front().front() : message;
}

}  // namespace

// Built once and used again for as long as the widget lives. The reference is weak, so once the
// widget is gone the next call loads a new one. It starts hidden, because others than show() ask
// for it too.
Widget& SetManager::window() {
  if (window_) return *window_.get();
  const CodeOwnerScope code(&bot_);
  const Ref<Widget> made = loadLayout("edit");
  made->hide();
  endWith(&bot_, *made);
  connect(&bot_, made->find("openFolder").clicked, [] { SystemServices::the().openFolder(kSetRoot); });
  window_ = made;
  return *made;
}

// The list is filled anew on each call, so that a set which has just been unpacked appears in it.
void SetManager::show() {
  auto& list = window().find("upload").find<ComboBox>("config");
  list.clearOptions();
  for (const std::string& name : namesIn(kSetRoot)) list.addOption(name);
  Widget& hash = window().find("download").find("config");
  hash.setText("");
  showOnTop(window(), &hash);
}

void SetManager::hide() {
  // Asking window() here would build the window merely to hide it.
  if (window_) window_->hide();
}

// An empty result has already been reported under the given title, so callers just return.
std::string SetManager::serviceAddress(const std::string& title) {
  std::string address = Application::the().service("botConfigs");
  if (address.empty()) bot_.tell(title, tr("Sharing is off: no address of a sharing service is set."));
  return address;
}

// The player may close the box before the reply comes, so callers get a weak reference and test it
// before they destroy the box.
Weak<Widget> SetManager::showWaiting(const std::string& title, const std::string& text) {
  const Ref<MessageBox> box = displayInfoBox(title, text);
  endWith(&bot_, *box);
  return box.get();
}

// Up

std::optional<std::string> SetManager::pack(const std::string& name) {
  bot_.save();  // what was set up since the login
  auto archive = packSet(name);
  if (!archive) bot_.onError("Config " + name + " doesn't exist");
  return archive;
}

void SetManager::upload() {
  const CodeOwnerScope code(&bot_);
  const ComboBox::Option* chosen = window().find("upload").find<ComboBox>("config").currentOption();
  if (!chosen) return;
  // The name is copied out of the option, which belongs to a list that show() empties. The address
  // is asked for before pack(), so that without a service nothing is saved or zipped.
  const std::string name = chosen->text, failed = tr("Config upload failed"), address = serviceAddress(failed);
  if (address.empty()) return;
  const auto archive = pack(name);
  if (!archive) {
    bot_.tell(failed, tr("Config %s is invalid (can't be compressed)", name));
  } else if (archive->size() > kLargestUpload) {
    // Whole KB, rounded down: 1,500,000 bytes are shown as 1464.
    bot_.tell(failed,
              tr("Config %s is too big, maximum size is 1024KB. Now it has %s KB.", name, archive->size() / 1024));
  } else {
    const Weak<Widget> waiting = showWaiting(tr("Uploading config"), tr("Uploading config %s. Please wait.", name));
    // The zip is the body, and the name travels in the address: "my  set" is sent as "my_set".
    Http::the().postJSON(address + "?config=" + encodedQueryValue(withoutWhiteSpace(name)), *archive,
                         [this, name, waiting](const Value& reply, const HttpError& failure) {
                           if (waiting) waiting->destroy();
                           showUploaded(name, reply, failure);
                         });
  }
}

void SetManager::showUploaded(const std::string& name, const Value& reply, const HttpError& failure) {
  const Value &refusal = reply.record().get("error"), &message = reply.record().get("message");
  // Success takes three things: no failure of the request, no true "error" and a true "message". A
  // reply that has both "error" and "message" counts as refused.
  if (!failure && !refusal.isTrue() && message.isTrue()) {
    const std::string text = message.asText();
    bot_.tell(tr("Succesful config upload"), tr("Config %s has been uploaded.", name) + "\n" + text)
        .addButton({tr("Copy"), [hash = hashIn(text)] { Window::the().setClipboardText(hash); }});
    return;
  }
  // The failure of the request comes first, then the service's own error, then a fixed sentence
  // for a reply with neither.
  const std::string reason = failure.value_or(refusal.isTrue() ? refusal.asText() : tr("The service gave no answer."));
  bot_.tell(tr("Config upload failed"), tr("Error while upload config %s:", name) + "\n" + reason);
}

// Down

void SetManager::download() {
  const CodeOwnerScope code(&bot_);
  // Trimmed, since blanks around a pasted hash would otherwise become part of the query.
  const std::string hash(trim(window().find("download").find("config").text())), failed = tr("Config download error");
  if (hash.empty()) {
    bot_.tell(failed, tr("Enter correct config hash"));
    return;
  }
  const std::string address = serviceAddress(failed);
  if (address.empty()) return;
  const Weak<Widget> waiting =
      showWaiting(tr("Downloading config"), tr("Downloading config with hash %s. Please wait.", hash));
  Http::the().download(address + "?hash=" + encodedQueryValue(hash), downloadNameOf(hash),
                       [=, this](const std::string& file, const std::string&, const HttpError& failure) {
                         if (waiting) waiting->destroy();
                         if (failure)
                           bot_.tell(failed, tr("Config with hash %s cannot be downloaded", hash));
                         else
                           askForName(hash, "/downloads/" + file);
                       });
}

void SetManager::askForName(const std::string& hash, const std::string& archive) {
  const std::string description =
      tr("Config with hash %s has been downloaded. Enter name for new config.\n"
         "Warning: if config with same name already exist, it will be overwritten!",
         hash) +
      "\n\n" +
      tr("This is a stranger's program, which can do all that you can do, and could steal your "
         "account. It stays off until you switch it on.");
  // The answer may come long after the download, so the bot is tested before any member is used.
  // When unpack() fails it has told the player why, and neither the bot nor the window is
  // refreshed.
  const auto named = [this, archive, bot = Weak<Bot>(&bot_)](const std::string& name) {
    if (!bot || !unpack(name, archive)) return;
    bot->refresh();
    show();
  };
  window().find("download").find("config").setText("");  // what he types from now on is the name
  needed(loaded<TextDialog>())
      .show("", {.title = tr("Enter name for downloaded config"), .description = description, .width = 500}, named);
}

bool SetManager::unpack(const std::string& name, const std::string& archive) {
  // Compared by folder, so that replacing any other set leaves the running one alone.
  const ScriptSet* running = bot_.runningSet();
  const bool replacesRunning = running && running->folder() == setFolder(name);
  if (replacesRunning) bot_.clear();  // else it would save its own settings into the new folder
  try {
    unpackSet(name, archive);
  } catch (const std::exception& failure) {
    // The set that was cleared above has to be started again here. After a success that is left to
    // the caller, because the new set must be switched off first.
    if (replacesRunning) bot_.refresh();
    bot_.onError(failure.what());
    return false;
  }
  // A set of the same name may have been switched on before. Without this, the caller's refresh
  // could start the new code at once.
  switchOffEverywhere(name);
  setUntried(name, true);
  return true;
}

}  // namespace qn::game_bot
