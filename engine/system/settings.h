#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/system/shared_file.h"

namespace qn {

/// A file of settings: keys with values, nested nodes and lists, any text as key and as value. What was stored comes
/// back with its kind: false is not the text "false". Typed getters given a default store it when the key is missing.
///
/// Set only what the player has just changed. A default or an old value that is set beside it counts as a choice too,
/// and undoes what he has chosen in another client meanwhile.
///
/// Scripts call the same with the rules of settings_script.cpp: they write points, sizes, rectangles and colours as
/// texts, and read texts.
class Config : public Object, public SharedFile {
  OBJECT(Config)
 public:
  /// What can be read of a damaged file stays.
  explicit Config(std::string path = {});
  ~Config() override { save(); }

  bool has(std::string_view key) const { return tree().has(key); }
  /// The stored value, none when missing.
  const Value& value(std::string_view key) const { return tree().get(key); }
  /// None is stored as the empty text.
  void set(std::string_view key, Value value);
  /// False, and nothing changed, when the key is there. What another client has chosen holds against a default.
  bool setDefault(std::string_view key, Value value);
  void remove(std::string_view key);
  void clear();
  std::vector<std::string> keys() const;

  /// The stored value as T, or the default, which is stored when the key is missing.
  template <class T>
  T get(std::string_view key, T otherwise) {
    setDefault(key, stored(otherwise));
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
  template <class T>
  static Value stored(const T& value) {
    if constexpr (!std::is_same_v<T, Value> && requires { value.text(); })
      return value.text();  // points, sizes, rectangles and colours are kept as texts
    else
      return toValue(value);
  }
  const Record& tree() const { return readOnce(), tree_; }
  Record& changeTree() { return readOnce(), saveSoon(), tree_; }
  void take(const Value& value) const override { tree_ = value.record(); }
  Value content() const override { return tree_; }
  const Record& defaults() const override { return defaults_; }

  mutable Record tree_;
  Record defaults_;
};

/// The client-wide settings, kept in "/config.qnml"; scripts know them as g_settings. They are read when first asked
/// for after the write folder is set; what is set before is not kept.
Config& settings();

}  // namespace qn
