#include "engine/system/settings.h"

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/system/files.h"
#include "engine/system/stored_values.h"
#include "engine/system/write_failure.h"

namespace qn {

namespace {

constexpr std::int64_t kSaveAfterMs = 3000;
constexpr const char* kBadLine = "a line makes no sense";

/// Three-way merge of two clients' changes; ours win in a conflict. None stands for a missing key.
Value merged(const Value& before, const Value& ours, const Value& theirs) {
  if (ours == before) return theirs;
  if (theirs == before || !ours.isRecord() || !theirs.isRecord()) return ours;
  Record both = ours.record();
  for (const Record* side : {&ours.record(), &theirs.record()})
    for (const auto& [key, value] : *side) {
      Value entry = merged(before.record().get(key), ours.record().get(key), theirs.record().get(key));
      entry.isNone() ? void(both.remove(key)) : both.set(key, std::move(entry));
    }
  return both;
}

}  // namespace

Config::Config(std::string path) : path_(std::move(path)) {}

void Config::load() {
  tree_ = Record();
  kept_ = {};
  isChanged_ = false;
  Files& files = Files::the();
  if (!files.exists(path_)) return;
  const auto text = files.read(path_);
  ReadSettings read = readSettings(text.value_or(""));
  tree_ = std::move(read.settings);
  kept_ = {text.value_or(""), tree_};
  if (text && read.isWhole) return;

  kept_ = {};
  if (files.written().setAside(path_, kBadLine) && !tree_.isEmpty()) save();
}

bool Config::save() {
  finishSaving();  // else the older text could come last
  if (savesItself_ && !mergeFromDisk()) return false;
  std::string text = writeSettings(tree_);
  if (path_.empty() || !Files::the().write(path_, text)) return false;
  kept_ = {std::move(text), tree_};
  isChanged_ = false;
  return true;
}

void Config::changed() {
  isChanged_ = true;
  if (!savesItself_ || isWaiting_) return;
  isWaiting_ = true;
  // The module whose code made the change may be gone by then.
  CodeOwnerScope nobody(nullptr);
  scheduleEvent(
      this,
      [this] {
        isWaiting_ = false;
        if (isChanged_) saveInBackground();
      },
      kSaveAfterMs);
}

void Config::saveInBackground() {
  if (!mergeFromDisk()) return;
  isChanged_ = false;
  written_ = {writeSettings(tree_), tree_};
  writing_ = std::async(std::launch::async, writeInBackground, Files::the().written().placeOf(path_), written_.text);
}

void Config::finishSaving() {
  if (!writing_.valid()) return;
  if (writing_.get())
    kept_ = std::move(written_);
  else
    isChanged_ = true;  // the next change, or the end of the program, tries again
}

bool Config::mergeFromDisk() {
  finishSaving();
  const DiskFolder& folder = Files::the().written();
  if (!folder.exists(path_)) return true;
  auto text = folder.read(path_);
  if (text == kept_.text) return true;
  ReadSettings others = readSettings(text.value_or(""));
  if (!text || !others.isWhole) return folder.setAside(path_, kBadLine);
  tree_ = merged(kept_.tree, tree_, others.settings).record();
  kept_ = {std::move(*text), std::move(others.settings)};
  return true;
}

void Config::set(std::string_view key, Value value) {
  value = storable(value);
  if (value.isNone()) value = "";
  if (has(key) && this->value(key) == value) return;
  tree_.set(key, std::move(value));
  changed();
}

bool Config::setDefault(std::string_view key, Value value) {
  if (has(key)) return false;
  set(key, std::move(value));
  return true;
}

void Config::remove(std::string_view key) {
  if (tree_.remove(key)) changed();
}

void Config::clear() {
  tree_ = Record();
  changed();
}

std::vector<std::string> Config::keys() const {
  std::vector<std::string> keys;
  for (const auto& [key, value] : tree_) keys.push_back(key);
  return keys;
}

void Config::merge(std::string_view key, const Record& entries) {
  Record merged = node(key);
  for (const auto& [name, value] : entries) merged.set(name, value);
  set(key, std::move(merged));
}

bool Config::asFlag(const Value& value) {
  if (value.isNumber()) return value.number() == 1;
  if (!value.isText()) return value.flag();
  const std::string_view text = trim(value.text());
  return text == "1" || equalsIgnoringCase(text, "true");
}

Config& settings() {
  static struct Kept {
    Ref<Config> config = make<Config>("/config.qnml");
    ~Kept() {
      config->finishSaving();
      if (config->savesItself_ && config->isChanged_) config->save();
    }
  } kept;
  Config& config = *kept.config;
  // A caller during early start-up must not overwrite the player's file with defaults.
  if (!config.savesItself_ && !Files::the().writeFolder().empty()) {
    config.load();
    config.savesItself_ = true;
  }
  return config;
}

}  // namespace qn
