/*
 * Asks the update service what has changed, fetches those files one after another, puts them in
 * place and then lets the other modules load. check() sends the request and starts tick(), which
 * waits for the reply; apply() reads it, download() goes from entry to entry, and install() ends
 * in a restart, a reload or abort(). abort() is also the ordinary way out: it closes the window
 * and runs loadModules_, which is emptied on use, so the modules are loaded once. Delayed steps
 * are scheduled under one name, so one at most is pending.
 */
#include "modules/updater/updater.h"

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/graphics/image.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/modules/build_info.h"
#include "engine/modules/module_loader.h"
#include "engine/script/script_host.h"
#include "engine/system/http.h"
#include "engine/system/system.h"
#include "engine/system/web_address.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/progress_bar.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"

namespace qn {

MODULE(updater, Updater, 20)

namespace {

constexpr int kTick = 100, kBeforeRetry = 250, kBeforeInstall = 100, kBeforeEnd = 20;  // ms
// At 100 ms a tick this is a timeout after about 10 seconds; a reply that tick() holds back on
// phones is taken up at the 61st tick, after about 6.
constexpr int kMostTicks = 100, kTicksOnPhones = 60;

}  // namespace

Class& Updater::type() {
  static Class c = Class::of<Updater>("Updater", Controller::type())
                       .nameSpace()
                       .operation("init", &Updater::start)
                       .operation("terminate",
                                  [](Updater& updater) {
                                    // abort() runs loadModules_ if there is one, even when
                                    // terminating, so it is emptied first.
                                    updater.loadModules_ = {};
                                    updater.abort(true);
                                  })
                       .operation("check", &Updater::check)
                       .operation("abort", [](Updater& updater,
                                              const Value& isTerminating) { updater.abort(isTerminating.isTrue()); })
                       .operation("error", &Updater::error)
                       .operation("changeUrl", &Updater::changeUrl)
                       .property(
                           "maxRetries", [](Updater& updater) { return updater.maxRetries; },
                           [](Updater& updater, int count) { updater.maxRetries = count; })
                       .property(
                           "enableChangeUrl", [](Updater& updater) { return updater.enableChangeUrl; },
                           [](Updater& updater, bool on) { updater.enableChangeUrl = on; });
  return c;
}

void Updater::onInit() {
  enableChangeUrl = !SystemServices::the().isPhone();
  ScriptHost::the().setGlobal("Updater", this);
}

void Updater::onTerminate() {
  loadModules_ = {};
  abort(true);
  ScriptHost::the().setGlobal("Updater", {});
}

void Updater::start(std::function<void()> loadModules) {
  loadModules_ = std::move(loadModules);
  hearsLog_ = true;
  Log::the().setHook([this](const Log::Line& line) {
    // Not in the middle of whatever has logged it.
    if (line.level != LogLevel::Error) return;
    addEvent(this, [this, text = line.text] {
      if (!dialog_) error(text);
    });
  });
  check();
}

void Updater::check(const Value& arguments) {
  // A check under way goes on; checkAgain() therefore drops the window before it calls this.
  if (window_) return;
  const CodeOwnerScope code(this);
  // Cleared before tick() runs below, or the reply or failure of an earlier check would be taken
  // for the new one.
  waited_ = 0;
  isWaiting_ = true;
  reply_.reset();
  failure_.reset();
  window_ = loadLayout("updater");
  showOnTop(*window_);
  window_->find("changeUrlButton").setVisible(enableChangeUrl);
  connect(this, window_->find("changeUrlButton").clicked, [this] { changeUrl(); });
  tick();

  const Value given = arguments.plain();
  const Record request{{"version", buildInfo().revision},
                       {"build", buildInfo().version},
                       {"os", SystemServices::the().name()},
                       {"platform", Window::the().platformType()},
                       {"args", given.isNone() ? Value(Record()) : given}};
  // Fetched as text, since the signature covers its exact bytes.
  request_ = Http::the().post(
      Application::the().service("updater"), request,
      [this](const std::string& reply, const HttpError& failure) { failure ? failure_ = failure : reply_ = reply; });
}

void Updater::tick() {
  setPercent("mainProgress", waited_);
  if (failure_) return error(*failure_);
  if (waited_ >= kMostTicks) return error(tr("Timeout"));
  const bool mayGetAnotherAddress =
      SystemServices::the().isPhone() && loadModules_ && ScriptHost::the().global("ALLOW_CUSTOM_SERVERS").isTrue();
  if (reply_ && (!mayGetAnotherAddress || waited_ > kTicksOnPhones)) return apply();
  after(kTick, [this] {
    ++waited_;
    tick();
  });
}

void Updater::apply() {
  isWaiting_ = false;
  window_->find("changeUrlButton").hide();
  try {
    update_ = updater::readUpdate(*reply_, Application::the().setting("keys", "updater"), Application::the().program());
  } catch (const std::exception& refusal) {
    return error(refusal.what());
  }
  if (update_.entries.empty()) {
    setPercent("mainProgress", 100);
    return after(kBeforeEnd, [this] { abort(); });
  }
  window_->find("status").setText(tr("Updating %i files", update_.entries.size()));
  showDownload(true);
  download(0, 0);
}

// Fetches one entry and, from its callback, the next with the retries back at 0. Past the last
// entry it hands over to install(), so nothing is put in place until all have arrived with the
// right checksum.
void Updater::download(std::size_t index, int retries) {
  if (index == update_.entries.size()) {
    window_->find("status").setText(tr("Updating client (may take few seconds)"));
    setPercent("mainProgress", 100);
    showDownload(false);
    return after(kBeforeInstall, [this] { install(); });
  }
  const updater::Update::Entry& entry = update_.entries[index];
  window_->find("downloadStatus")
      .setText(retries > 0 ? tr("Downloading (%i retry):\n%s", retries, entry.path)
                           : tr("Downloading:\n%s", entry.path));
  setPercent("downloadProgress", 0);
  // Counts the entry being fetched as done: of three, the bar shows 33, 66 and 100.
  setPercent("mainProgress", static_cast<int>(100 * (index + 1) / update_.entries.size()));

  // Takes a copy of the entry, since the callback runs after this function has returned. A wrong
  // checksum is treated like a failed download. With maxRetries at 5 a file is tried six times,
  // retries 0 to 5, before the update is given up.
  const auto arrived = [this, entry, index, retries](const std::string& path, const std::string& checksum,
                                                     HttpError failure) {
    if (!failure && checksum != entry.checksum)
      failure = fmt::format("Invalid checksum of: {}.\nShould be {}, is: {}", path, entry.checksum, checksum);
    if (!failure) return download(index + 1, 0);
    if (retries >= maxRetries) return error(tr("Can't download file: %s.\nError: %s", entry.path, *failure));
    after(kBeforeRetry, [this, index, retries] { download(index, retries + 1); });
  };
  request_ = Http::the().download(update_.addressOf(entry), entry.path, arrived, [this](int percent, int speed) {
    setPercent("downloadProgress", percent);
    window_->find("downloadProgress").setText(fmt::format("{} kbps", speed));
  });
}

void Updater::install() {
  try {
    updater::installUpdate(update_, Application::the().program());
  } catch (const std::exception& failure) {
    return error(failure.what());
  }
  // loadModules_ is empty once the modules have been loaded, as in a check that a script asks for
  // later. There is then nothing to load them again with, so a restart takes the place of the
  // reload.
  if (update_.needsRestart || (update_.needsReload && !loadModules_)) {
    info("The client restarts after its update.");
    return Application::the().restart();
  }
  if (!update_.needsReload) return abort();

  // This module is unloaded with the others, so the rest runs without an owner.
  close();
  const CodeOwnerScope nobody(nullptr);
  // Holds the function itself and not this, because reloadAll() takes the Updater down too. The
  // other modules are loaded only when reloadAll() is through.
  addEvent(nullptr, [loadModules = std::exchange(loadModules_, {})] {
    Image::reloadAll();
    ModuleLoader::the().reloadAll();
    loadModules();
    Application::the().updateFinished();
  });
}

void Updater::abort(bool isTerminating) {
  close();
  const CodeOwnerScope nobody(nullptr);
  // Emptied before the call, so that a second abort(), even from inside it, does not load them
  // twice.
  if (loadModules_) std::exchange(loadModules_, {})();
  if (!isTerminating) Application::the().updateFinished();
}

void Updater::error(const std::string& message) {
  stop();
  // The window stays hidden but present until the player closes the message, so further errors
  // only stop things and are not told.
  if (!window_ || !window_->isVisible()) return;
  const CodeOwnerScope code(this);
  closeDialog();
  window_->hide();
  tell(tr("Updater Error"), message, [this] { abort(); });
}

void Updater::changeUrl() {
  if (!window_ || dialog_ || !isWaiting_) return;
  if (!enableChangeUrl) return warning("Updater.changeUrl is disabled. Set Updater.enableChangeUrl = true to enable.");
  if (SystemServices::the().isPhone()) return warning("The updater's address cannot be changed on a phone.");

  const CodeOwnerScope code(this);
  // Stops the ticks while the player types, but not the request. Escape calls tick() again with
  // waited_ as it was, and a reply that came meanwhile is then acted on.
  cancelNamed("next");
  const auto dialog = Widget::create<WindowWidget>("ChangeUrlDialog", &root());
  dialog_ = dialog;
  auto& input = dialog->find<TextEdit>("urlInput");
  input.setText(Application::the().service("updater"));
  input.moveCursorToEnd();
  dialog->focus();
  input.focus();

  const auto take = [this, &input] {
    const std::string address(trim(input.text()));
    if (!isWebAddress(address) || address.find(' ') != address.npos) return;
    Application::the().services().set("updater", address);
    checkAgain();
  };
  connect(this, dialog->find("okButton").clicked, take);
  connect(this, dialog->enterPressed, take);
  connect(this, dialog->find("restartButton").clicked, [this] { checkAgain(); });
  connect(this, dialog->escapePressed, [this] {
    closeDialog();
    tick();
  });
}

// Not close(), which would also take away the log hook that start() set. window_ must be empty
// again or check() returns at once.
void Updater::checkAgain() {
  stop();
  closeDialog();
  std::exchange(window_, nullptr)->destroy();
  check();
}

void Updater::closeDialog() {
  if (dialog_) std::exchange(dialog_, nullptr)->destroy();
}

void Updater::after(int ms, std::function<void()> work) { scheduleNamed("next", std::move(work), ms); }

void Updater::stop() {
  isWaiting_ = false;
  if (request_) Http::the().cancel(std::exchange(request_, 0));
  cancelNamed("next");
}

void Updater::close() {
  stop();
  closeDialog();
  if (window_) std::exchange(window_, nullptr)->destroy();
  if (std::exchange(hearsLog_, false)) Log::the().setHook({});
}

// Needs window_, so the steps that call this have to be cancelled before the window goes; stop()
// does that for the scheduled one and for the request.
void Updater::setPercent(const char* bar, int percent) const { window_->find<ProgressBar>(bar).setPercent(percent); }

void Updater::showDownload(bool on) const {
  for (const char* id : {"downloadProgress", "downloadStatus"}) window_->find(id).setVisible(on);
}

}  // namespace qn
