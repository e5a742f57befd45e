#pragma once

#include <future>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/class.h"

namespace qn {

/// A file of settings: keys with values, nested nodes and lists, any text as key and as value. What was stored comes
/// back with its kind: false is not the text "false". Typed getters given a default store it when the key is missing.
///
/// Scripts call the same with the rules of settings_script.cpp: they write points, sizes, rectangles and colours as
/// texts, and read texts.
class Config : public Object {
  OBJECT(Config)
 public:
  explicit Config(std::string path = {});

  /// Reads the file; a missing one gives an empty tree. One that cannot be read as a whole is kept aside under
  /// another name and reported; what could be read of it stays.
  void load();
  /// Writes the whole file now.
  bool save();
  /// Merges in what another client has written meanwhile, except for the keys that were changed here; saving does so
  /// too. A file that was damaged meanwhile is set aside: false when it could not be.
  bool mergeFromDisk();
  const std::string& path() const { return path_; }

  bool has(std::string_view key) const { return tree_.has(key); }
  /// The stored value, none when missing.
  const Value& value(std::string_view key) const { return tree_.get(key); }
  /// None is stored as the empty text.
  void set(std::string_view key, Value value);
  /// False, and nothing changed, when the key is there.
  bool setDefault(std::string_view key, Value value);
  void remove(std::string_view key);
  void clear();
  std::vector<std::string> keys() const;

  /// The stored value as T, or the default, which is stored when the key is missing.
  template <class T>
  T get(std::string_view key, T otherwise) {
    if (!has(key)) set(key, stored(otherwise));
    return read<T>(key).value_or(otherwise);
  }
  std::string get(std::string_view key, const char* otherwise) { return get<std::string>(key, otherwise); }
  template <class T>
  std::optional<T> read(std::string_view key) const {
    const Value& value = this->value(key);
    if (value.isNone()) return std::nullopt;
    try {
      if constexpr (std::is_same_v<T, bool>)
        return asFlag(value);
      else
        return fromValue<T>(value);
    } catch (const WrongKind&) {
      return std::nullopt;
    }
  }

  /// A node as a record; empty when missing.
  const Record& node(std::string_view key) const { return value(key).record(); }
  /// Writes these entries into the node and keeps its others.
  void merge(std::string_view key, const Record& entries);

  /// What a flag reads as: true for true, 1, and the texts "1" and "true" in any case.
  static bool asFlag(const Value& value);

 private:
  friend Config& settings();

  template <class T>
  static Value stored(const T& value) {
    if constexpr (!std::is_same_v<T, Value> && requires { value.text(); })
      return value.text();  // points, sizes, rectangles and colours are kept as texts
    else
      return toValue(value);
  }
  void changed();
  /// Saves in the background, without blocking the game.
  void saveInBackground();
  void finishSaving();

  struct State {
    std::string text;
    Record tree;
  };

  std::string path_;
  Record tree_;
  bool savesItself_ = false;  // within seconds of a change, and when the program ends
  bool isWaiting_ = false;    // for that moment
  bool isChanged_ = false;    // since it was read or written
  State kept_;                // as this client last read or wrote the file
  State written_;             // what it is writing
  std::future<bool> writing_;
};

/// The client-wide settings, kept in "/config.qnml"; scripts know them as g_settings. They are read when first asked
/// for after the write folder is set; what is set before is not kept.
Config& settings();

}  // namespace qn
