#include "engine/system/json_file.h"

#include <set>

#include "engine/base/log.h"
#include "engine/system/data.h"
#include "engine/system/files.h"

namespace qn {

namespace {
constexpr std::int64_t kSaveAfterMs = 3000;
constexpr std::size_t kLargestFile = 100 << 20;

std::set<JsonFileBase*>& livingFiles() {
  static auto* files = new std::set<JsonFileBase*>;
  return *files;
}
}  // namespace

JsonFileBase::JsonFileBase(std::string path) : path_(std::move(path)), owner_(make<Object>()) {
  livingFiles().insert(this);
}

JsonFileBase::~JsonFileBase() {
  livingFiles().erase(this);
  owner_->destroy();
}

void JsonFileBase::open(std::string path) {
  save();
  path_ = std::move(path);
  isRead_ = false;
}

std::optional<Value> JsonFileBase::readStored() const {
  Files& files = Files::the();
  seen_ = files.modificationTime(path_);
  if (!files.exists(path_)) return Value();
  std::string reason = "it cannot be opened";
  if (const auto text = files.read(path_)) try {
      Value stored = jsonDecode(*text);
      if (fits(stored)) return stored;
      reason = fmt::format("it holds {}", stored.kindName());
    } catch (const std::exception& failure) {
      reason = failure.what();
    }
  seen_ = 0;
  if (files.written().setAside(path_, reason) || !files.written().exists(path_)) return Value();
  return std::nullopt;
}

void JsonFileBase::readOnce() const {
  if (std::exchange(isRead_, true)) return;
  // A reloaded module must see the pending writes of its previous instance, which is not freed yet.
  for (JsonFileBase* other : livingFiles())
    if (other != this && other->saving_ && other->path_ == path_) other->save();
  take(path_.empty() ? Value() : readStored().value_or(Value()));
  saved_ = content();
}

bool JsonFileBase::isOutdated() const { return isRead_ && seen_ != Files::the().modificationTime(path_); }

void JsonFileBase::saveSoon() {
  if (saving_) return;
  // The module whose code made the change may be gone by then.
  CodeOwnerScope nobody(nullptr);
  saving_ = scheduleEvent(
      owner(), [this] { save(); }, kSaveAfterMs);
}

bool JsonFileBase::save() {
  if (saving_) std::exchange(saving_, nullptr)->cancel();
  if (!isRead_ || path_.empty()) return true;
  Value now = content();
  if (now == saved_) return true;

  std::string text;
  try {
    text = jsonEncode(now, indent_);
  } catch (const std::exception& failure) {
    error("{} cannot be saved: {}", path_, failure.what());
    return false;
  }
  if (text.size() > kLargestFile) {
    error("Something went wrong, file is above 100MB, won't be saved");
    return false;
  }
  Files& files = Files::the();
  // It may have been damaged since it was read.
  if ((seen_ == 0 || seen_ != files.modificationTime(path_)) && !readStored()) return false;
  if (!files.write(path_, text)) return false;
  seen_ = files.modificationTime(path_);
  saved_ = std::move(now);
  return true;
}

}  // namespace qn
