#pragma once

#include <future>
#include <optional>
#include <string>

#include "engine/base/event_loop.h"
#include "engine/system/disk_folder.h"

namespace qn {

/// A file of the player's that holds one value. He may have several clients open, and they write the same files: so
/// each save merges what was changed here with what others have changed since (see merge.h).
///
/// It is read when first asked. Changes are written in the background within seconds, and when the program ends;
/// nothing is written that has not changed. A damaged file is set aside, never overwritten.
class SharedFile {
 public:
  SharedFile(const SharedFile&) = delete;
  SharedFile& operator=(const SharedFile&) = delete;

  const std::string& path() const { return path_; }
  /// Saves, and stands for another file from now on. While that does not exist, it begins with what the older one
  /// holds. With an empty path it holds the defaults and saves nothing.
  void open(std::string path, std::string older = {});
  /// Saves, and reads it anew when next asked.
  void reload() { open(path_, older_); }
  /// Whether there was no file to read.
  bool isNew() const { return readOnce(), isNew_; }
  /// Takes in what others have written since it was read or saved, beside the changes made here. False when that was
  /// nothing.
  bool mergeFromDisk();
  /// It has taken in something: whoever has made something of the value does so again.
  Signal<"onOthersChange"> othersChanged;
  /// Now, which waits for the disk. False, and a line in the log, when the changes are not there; the old file is then
  /// as it was.
  bool save();
  /// What was changed within the last seconds, for the end of the program.
  static void saveAll();

 protected:
  struct Content {
    Value value;         // of a damaged text: what could be read of it
    std::string damage;  // why it is no whole one; empty for a good one
  };
  /// How the value stands in the file. Other threads use it.
  struct Format {
    std::function<std::string(const Value&)> write;
    std::function<Content(const std::string&)> read;
    Durability keep = Durability::Synced;
    /// It is not written without the folder above its own: the player has deleted the whole.
    bool isPart = false;
  };

  SharedFile(std::string path, Format format);
  /// Who derives from it saves in his own destructor, since this one knows the value no more.
  ~SharedFile();

  void readOnce() const {
    if (!isRead_) read();
  }
  void saveSoon() const;
  /// For handlers and timers that end with this.
  Object* owner() const { return owner_.get(); }

 private:
  /// Another value in place of the present one; none for the defaults.
  virtual void take(const Value& value) const = 0;
  virtual Value content() const = 0;
  /// Entries that each client has while nobody has chosen others: they are no changes.
  virtual const Record& defaults() const;

  /// The file as this client last read or wrote it.
  struct Known {
    std::optional<std::string> text;  // none when it may hold more than the value
    Value value;
  };
  struct Result {
    std::string damage;   // of the file that is there, which was left as it is
    std::string problem;  // why the value cannot be written
    std::error_code failure;
    std::optional<std::string> text;  // as in Known
  };
  struct Job;
  static Result write(const Job& job);

  void read() const;
  void tryAgainLater();
  bool setAside(const std::string& path, const std::string& damage) const;
  void saveInBackground();
  void finishWriting();
  bool note(Result result, Value written);

  std::string path_, older_;
  Format format_;
  Ref<Object> owner_;
  mutable Ref<Event> saving_;
  Ref<Event> nextTry_;  // after a failure
  mutable bool isRead_ = false, isNew_ = true;
  mutable Known known_;
  std::future<Result> writing_;
  Value written_;  // what is being written
};

}  // namespace qn
