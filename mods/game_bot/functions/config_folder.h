#pragma once

#include <string>
#include <vector>

#include "engine/base/value.h"

namespace qn::game_bot {

class ScriptSet;

/// A folder of a set with named configs, each a ".json" file or a ".cfg" file of string pairs. What fails throws, with
/// the text for the player.
class ConfigFolder {
 public:
  ConfigFolder(ScriptSet& set, std::string dir) : set_(set), dir_(std::move(dir)) {}

  const std::string& dir() const { return dir_; }
  bool exists() const;
  /// Whether it exists afterwards.
  bool create() const;
  std::vector<std::string> list() const;

  bool has(const std::string& name, const std::string& extension) const;
  std::string loadRaw(const std::string& name) const;
  /// One that does not decode is reported and reads as empty.
  Value load(const std::string& name) const;
  /// Without an extension, the value's form decides. What another client has changed since this one last read or saved
  /// the config is kept.
  void save(const std::string& name, const Value& value, const std::string& extension) const;
  /// The next save only has the changes from this text on.
  void setOwnText(const std::string& name, const std::string& extension, const std::string& text) const;
  bool remove(const std::string& name) const;

 private:
  std::string pathOf(const std::string& name, const std::string& extension) const;
  void require() const;

  ScriptSet& set_;
  std::string dir_;
};

/// The table of a text that is JSON, else its string pairs.
Value parseConfig(const std::string& text);
/// The same, but none unless it is what the files of this extension hold.
Value parseConfigAs(const std::string& text, const std::string& extension);

}  // namespace qn::game_bot
