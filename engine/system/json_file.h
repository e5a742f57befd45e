#pragma once

#include <optional>
#include <string>

#include "engine/base/convert.h"
#include "engine/base/event_loop.h"

namespace qn {

/// What every JsonFile does, whatever it holds.
class JsonFileBase {
 public:
  JsonFileBase(const JsonFileBase&) = delete;
  JsonFileBase& operator=(const JsonFileBase&) = delete;

  const std::string& path() const { return path_; }
  /// Saves, and stands for another file from now on. With an empty path it holds the defaults and saves nothing.
  void open(std::string path);
  /// Now, instead of within seconds. False, and a line in the log, when the changes are not on the disk; the old file
  /// is then as it was.
  bool save();
  /// Whether somebody else has written it since it was read or saved here. `open(path())` then reads it anew.
  bool isOutdated() const;
  /// For a file that may grow large: on one line it has a third of the size.
  void writeCompactly() { indent_ = 0; }

 protected:
  explicit JsonFileBase(std::string path);
  ~JsonFileBase();

  void readOnce() const;
  void saveSoon();
  /// For handlers and timers that end with this.
  Object* owner() const { return owner_.get(); }

 private:
  /// Applies the stored value over the defaults.
  virtual void take(const Value& stored) const = 0;
  /// False when the value as a whole is of another kind.
  virtual bool fits(const Value& stored) const = 0;
  virtual Value content() const = 0;

  /// What the file holds; an empty value when it is missing or was set aside. None for a damaged one that is still
  /// there.
  std::optional<Value> readStored() const;

  std::string path_;
  Ref<Object> owner_;
  Ref<Event> saving_;
  int indent_ = 2;
  mutable bool isRead_ = false;
  mutable Value saved_;            // the content when it was last read or written
  mutable std::int64_t seen_ = 0;  // when the file was last changed, as of then; 0: it is to be looked at
};

namespace detail {
template <class T>
bool readLeniently(const Value& stored, T& into);
}

/// A JSON file of the player's that holds one T: a described struct, a vector or map of such, or any Value.
///
///     JsonFile<Notes> notes_{"/settings/notes.json"};
///     show(notes_->entries);
///     notes_.change().entries.push_back(entry);
///
/// It is read when first asked. What it lacks keeps T's defaults, and so do fields of a wrong kind; such entries of
/// lists and maps are skipped. A damaged file is set aside, never overwritten. Changes are written within seconds, and
/// when this ends; nothing is written that has not changed, since another client may use the same folder.
template <class T>
class JsonFile : public JsonFileBase {
 public:
  explicit JsonFile(std::string path = {}) : JsonFileBase(std::move(path)) {}
  ~JsonFile() { save(); }

  const T& operator*() const { return readOnce(), content_; }
  const T* operator->() const { return &**this; }
  /// For changes made at once: ask again for later ones.
  T& change() { return readOnce(), saveSoon(), content_; }

 private:
  void take(const Value& stored) const override { detail::readLeniently(stored, content_ = T{}); }
  bool fits(const Value& stored) const override {
    T trial{};
    return detail::readLeniently(stored, trial);
  }
  Value content() const override { return toValue(content_); }

  mutable T content_{};
};

namespace detail {

/// Lua writes an empty record as an empty list, and the other way round.
inline bool isEmptyTable(const Value& value) {
  return (value.isList() || value.isRecord()) && value.list().empty() && value.record().isEmpty();
}

/// False, and nothing changed, for a value of another kind.
template <class T>
bool readLeniently(const Value& stored, T& into) {
  if constexpr (std::is_same_v<T, Value>) {
    into = stored;
  } else if constexpr (std::is_same_v<T, bool>) {
    if (!stored.isFlag()) return false;
    into = stored.flag();
  } else if constexpr (IsA<T, std::optional>::value) {
    typename T::value_type value{};
    if (!readLeniently(stored, value)) return false;
    into = std::move(value);
  } else if constexpr (IsA<T, std::vector>::value) {
    if (!stored.isList() && !isEmptyTable(stored)) return false;
    into.clear();
    for (const Value& entry : stored.list())
      if (typename T::value_type value{}; readLeniently(entry, value)) into.push_back(std::move(value));
  } else if constexpr (IsA<T, std::map>::value) {
    if (!stored.isRecord() && !isEmptyTable(stored)) return false;
    into.clear();
    for (const auto& [name, entry] : stored.record()) {
      typename T::key_type key{};
      typename T::mapped_type value{};
      if (readLeniently(Value(name), key) && readLeniently(entry, value)) into.emplace(key, std::move(value));
    }
  } else if constexpr (isDescribed<T> && !ReadsFromText<T> && !MakesItsValue<T>) {
    if (!stored.isRecord() && !isEmptyTable(stored)) return false;
    boost::mp11::mp_for_each<DescribedFields<T>>([&](auto field) {
      if (const Value& given = stored.record().get(field.name); !given.isNone())
        readLeniently(given, into.*field.pointer);
    });
  } else {
    try {
      into = fromValue<T>(stored);
    } catch (const WrongKind&) {
      return false;
    }
  }
  return true;
}

}  // namespace detail

}  // namespace qn
