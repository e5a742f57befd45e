/*
 * Keeps one value in step with a file that several clients write. read() fills the value and notes
 * it in known_, the last state shared with the disk; a save writes only when content() differs
 * from it. Both save() and saveInBackground() hand a Job to write(), which merges with what others
 * wrote, and its Result comes back through note(). finishWriting() collects a background write and
 * has to come before a step that relies on known_.
 */
#include "engine/system/shared_file.h"

#include <cstdlib>
#include <filesystem>
#include <set>

#include "engine/base/log.h"
#include "engine/system/background.h"
#include "engine/system/files.h"
#include "engine/system/folder_lock.h"
#include "engine/system/merge.h"
#include "engine/system/write_failure.h"

namespace qn {

namespace {

constexpr int kSaveAfterMs = 3000, kTryAgainAfterMs = 60'000;
constexpr std::size_t kLargestFile = 100 << 20;

std::set<SharedFile*>& livingFiles() {
  // The set is never freed, so files destroyed late in the exit can still take themselves out of
  // it.
  static auto* files = [] {
    std::atexit(SharedFile::saveAll);  // also where the program ends in the middle of something
    return new std::set<SharedFile*>;
  }();
  return *files;
}

/// As merged(), for records in which a missing entry means its default.
Value mergedChoices(Value before, const Value& ours, Value theirs, const Record& defaults) {
  for (Value* value : {&before, &theirs}) {
    // Giving both sides the defaults makes a default stored here equal to the state before, so it
    // is no change. Other kinds of value have no entries to fill.
    if (defaults.isEmpty() || !(value->isRecord() || value->isNone())) continue;
    Record entries = value->record();
    for (const auto& [name, entry] : defaults)
      if (!entries.has(name)) entries.set(name, entry);
    *value = std::move(entries);
  }
  return merged(before, ours, theirs);
}

}  // namespace

// Copies of what write() needs, so that the background thread reads no member while the value goes
// on changing.
struct SharedFile::Job {
  std::string place;
  Format format;
  Known known;
  Value value;
  Record defaults;
};

SharedFile::Result SharedFile::write(const Job& job) {
  const std::filesystem::path folder = std::filesystem::path(job.place).parent_path();
  std::error_code failed;
  if (job.format.isPart && !std::filesystem::exists(folder.parent_path(), failed)) return {};
  std::filesystem::create_directories(folder, failed);
  // Held from the reading to the writing: a save of another client in between would be
  // overwritten.
  const FolderLock lock(folder);

  Value value = job.value;
  const auto present = readWhole(job.place);
  // Not the same as missing, which would let it be overwritten.
  if (!present && std::filesystem::exists(job.place, failed)) return {.damage = "it cannot be opened"};
  try {
    // An unset known text differs from any present one, so the merge then takes place.
    if (present && present != job.known.text) {
      Content others = job.format.read(*present);
      if (!others.damage.empty()) return {.damage = std::move(others.damage)};
      value = mergedChoices(job.known.value, job.value, std::move(others.value), job.defaults);
    }
    std::string text = job.format.write(value);
    if (text.size() > kLargestFile) return {.problem = "Something went wrong, file is above 100MB, won't be saved"};
    if (text != present)
      if (const std::error_code failure = tryWriteWhole(job.place, text, job.format.keep)) return {.failure = failure};
    // After a merge the file may hold more than this client does. Without the text,
    // mergeFromDisk() sees a difference and takes the rest in.
    return {.text = value == job.value ? std::optional(std::move(text)) : std::nullopt};
  } catch (const std::exception& problem) {
    return {.problem = fmt::format("{} cannot be saved: {}", job.place, problem.what())};
  }
}

SharedFile::SharedFile(std::string path, Format format)
    : path_(std::move(path)), format_(std::move(format)), owner_(make<Object>()) {
  livingFiles().insert(this);
}

SharedFile::~SharedFile() {
  livingFiles().erase(this);
  owner_->destroy();
}

const Record& SharedFile::defaults() const {
  static const Record none;
  return none;
}

void SharedFile::saveAll() {
  for (SharedFile* file : std::set(livingFiles())) file->save();
}

void SharedFile::open(std::string path, std::string older) {
  // Comes first, since the pending changes belong to the old path.
  save();
  path_ = std::move(path);
  older_ = std::move(older);
  isRead_ = false;
}

void SharedFile::read() const {
  isRead_ = true;
  known_ = {};
  take({});
  known_.value = content();
  if (path_.empty()) return;
  // A reloaded module must see the pending writes of its previous instance, which is not freed yet.
  for (SharedFile* other : livingFiles())
    if (other != this && other->path_ == path_) other->save();

  const Files& files = Files::the();
  const std::string& source = older_.empty() || files.exists(path_) ? path_ : older_;
  isNew_ = !files.exists(source);
  if (isNew_) return;
  auto text = files.read(source);
  const Content stored = text ? format_.read(*text) : Content{{}, "it cannot be opened"};
  if (!stored.value.isNone()) take(stored.value);
  if (!stored.damage.empty()) {
    isNew_ = stored.value.isNone();
    if (setAside(source, stored.damage) && !isNew_) saveSoon();
    return;
  }
  known_.value = content();
  // The text of the older file says nothing about this path, so it is not remembered.
  if (source == path_) known_.text = std::move(text);
}

bool SharedFile::setAside(const std::string& path, const std::string& damage) const {
  known_.text.reset();
  const DiskFolder& folder = Files::the().written();
  // A file that is gone already counts too: the path is free either way.
  return folder.setAside(path, damage) || !folder.exists(path);
}

bool SharedFile::mergeFromDisk() {
  readOnce();
  if (path_.empty()) return false;
  finishWriting();
  auto text = Files::the().written().read(path_);
  if (!text || text == known_.text) return false;
  const Content stored = format_.read(*text);
  if (!stored.damage.empty()) {
    // With nothing known, the whole value counts as changed and goes into a new file.
    if (setAside(path_, stored.damage)) known_.value = {}, saveSoon();
    return false;
  }
  const Value before = std::exchange(known_.value, {}), ours = content();
  take(stored.value);
  known_ = {std::move(text), content()};
  // Changes not yet saved are laid over what was read; known_ keeps the state of the disk, so they
  // are still due.
  if (ours != before) take(mergedChoices(before, ours, known_.value, defaults()));
  const bool isChanged = content() != ours;
  if (isChanged) othersChanged();
  return isChanged;
}

void SharedFile::saveSoon() const {
  // Later changes join the waiting save: one made 2 seconds after the first is written about 1
  // second later.
  if (saving_) return;
  // The module whose code made the change may be gone by then.
  CodeOwnerScope nobody(nullptr);
  saving_ = scheduleEvent(
      owner(), [self = const_cast<SharedFile*>(this)] { self->saveInBackground(); }, kSaveAfterMs);
}

/// The disk may have room again by then.
void SharedFile::tryAgainLater() {
  if (nextTry_) nextTry_->cancel();
  CodeOwnerScope nobody(nullptr);
  nextTry_ = scheduleEvent(
      owner(), [this] { saveSoon(); }, kTryAgainAfterMs);
}

bool SharedFile::save() {
  if (saving_) std::exchange(saving_, nullptr)->cancel();
  finishWriting();
  const std::string place = Files::the().written().placeOf(path_);
  while (isRead_ && !path_.empty()) {
    Value now = content();
    if (now == known_.value) break;
    if (place.empty()) return false;  // the program has nowhere to write
    Result result = write({place, format_, known_, now, defaults()});
    if (result.damage.empty()) return note(std::move(result), std::move(now));
    if (!setAside(path_, result.damage)) return false;
  }
  return true;
}

void SharedFile::saveInBackground() {
  saving_ = nullptr;
  if (writing_.valid()) return saveSoon();  // the disk is slow
  const std::string place = Files::the().written().placeOf(path_);
  // Kept until the result is in, since the value may change while the old one is being written.
  written_ = content();
  if (written_ == known_.value || path_.empty() || place.empty()) return;
  const auto finish = [this] {
    // The object may be gone by now, so the set is asked before a member is touched. If save() has
    // taken the result already, finishWriting() finds no valid future and returns.
    if (livingFiles().contains(this)) finishWriting();
  };
  writing_ = runInBackground([job = Job{place, format_, known_, written_, defaults()}] { return write(job); }, finish);
}

void SharedFile::finishWriting() {
  if (!writing_.valid()) return;
  Result result = writing_.get();
  if (result.damage.empty())
    note(std::move(result), std::move(written_));
  else if (setAside(path_, result.damage))
    saveSoon();
}

bool SharedFile::note(Result result, Value written) {
  if (!result.problem.empty()) {
    error("{}", result.problem);
    return false;
  }
  if (result.failure) {
    tryAgainLater();
    reportWriteFailure(Files::the().written().placeOf(path_), result.failure);
    return false;
  }
  // Only a success moves known_; after a failure the changes still differ from it and stay due.
  known_ = {std::move(result.text), std::move(written)};
  return true;
}

}  // namespace qn
