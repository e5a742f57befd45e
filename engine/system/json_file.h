#pragma once

#include <optional>
#include <string>

#include "engine/base/convert.h"
#include "engine/system/shared_file.h"

namespace qn {

struct JsonForm {
  int indent = 2;  // without an indentation, a large file has a third of the size
  Durability keep = Durability::Synced;
  bool isPart = false;  // see SharedFile::Format
};

/// What every JsonFile does, whatever it holds.
class JsonFileBase : public SharedFile {
 protected:
  /// `fits` is false for a value that is of another kind as a whole; it may also throw the reason.
  JsonFileBase(std::string path, bool (*fits)(const Value& stored), JsonForm form = {});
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
/// What it lacks keeps T's defaults, and so do fields of a wrong kind; such entries of lists and maps are skipped.
template <class T>
class JsonFile : public JsonFileBase {
 public:
  explicit JsonFile(std::string path = {}, JsonForm form = {}) : JsonFileBase(std::move(path), &fits, form) {}
  ~JsonFile() { save(); }

  const T& operator*() const { return readOnce(), content_; }
  const T* operator->() const { return &**this; }
  /// For changes made at once: ask again for later ones.
  T& change() { return readOnce(), saveSoon(), content_; }

 private:
  static bool fits(const Value& stored) {
    T trial{};
    return detail::readLeniently(stored, trial);
  }
  void take(const Value& stored) const override { detail::readLeniently(stored, content_ = T{}); }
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
