#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/system/json_file.h"
#include "engine/toolkit/text_edit.h"
#include "modules/modulelib/boxes.h"

namespace qn {

/// What the player is writing in a module's windows. It is there again when its window went without his doing, as with
/// the connection, and the same text is opened once more.
class Drafts {
 public:
  /// With a file, drafts also outlast the client.
  explicit Drafts(Object* owner, std::string file = {}) : owner_(owner), typed_(std::move(file)) {}

  /// The key tells texts apart, also in later games.
  void keep(TextEdit& field, const std::string& key);
  /// For one more window with this text: a key under which a draft waits, except `sent`, or else a new one.
  std::string unusedKey(std::string key, const std::string& sent = {}) const;
  void drop(const std::string& key);
  /// Whether the text was changed.
  bool has(const std::string& key) const { return typed_->contains(key); }
  /// For a window that he wants to close: asks first whether a changed text is to be saved.
  void settle(Widget& window, const std::string& key, std::function<void()> save, std::function<void()> close);

 private:
  Object* owner_;
  JsonFile<std::map<std::string, std::string>> typed_;
  std::map<std::string, Weak<TextEdit>> fields_;
  Boxes boxes_;
};

}  // namespace qn
