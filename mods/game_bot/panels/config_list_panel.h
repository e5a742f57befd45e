#pragma once

#include "engine/toolkit/library/combo_box.h"
#include "mods/game_bot/panels/panel_parts.h"
#include "modules/modulelib/boxes.h"

namespace qn::game_bot {

/// A panel with named texts, of which one is active: a chooser, an On/Off button, and Add, Edit and Remove. They are
/// stored as {configs, activeConfig, enabled}. Its macro keeps it alive.
class ConfigListPanel : public Object {
 public:
  struct Kind {
    const char *style, *storageKey;
    const char *editorTitle, *newConfig;
    std::string removeQuestion;
  };
  ConfigListPanel(ScriptSet& set, Widget& parent, Kind kind);

  bool isEnabled() const { return record_.isEnabled(); }
  void setEnabled(bool on) { record_.set("enabled", on); }
  /// Shows what is stored, and saves the storage.
  void refresh();

 protected:
  /// Part of every refresh; the text is empty when no config is active.
  virtual void show(const std::string& config, bool isActive) = 0;
  /// The player has clicked the On/Off button.
  virtual void onSwitched() { refresh(); }

  std::optional<std::string> activeConfig() const;
  /// Nothing without an active config. It refreshes.
  void setActiveConfig(const std::string& text);
  void showSwitch();
  bool isRefreshing() const { return isRefreshing_; }

  /// The button does nothing without an active config.
  void onClick(std::string_view id, std::function<void()> action);
  /// A description makes it one of several lines. The answer comes only while the panel is there.
  void editText(const std::string& text, const std::string& description,
                std::function<void(const std::string&)> edited);

  ScriptSet& set_;
  const Ref<Widget> ui_;

 private:
  LiveTable configs() const { return record_.list("configs"); }
  /// Positions count from 1, as they are stored.
  int active() const { return record_.whole("activeConfig"); }
  void setConfig(int position, const std::string& text);
  void add(const std::string& text);
  void removeActive();

  const Kind kind_;
  const Stored record_;
  const Ref<ComboBox> chooser_;
  const Ref<Widget> switch_;
  Boxes boxes_;
  bool isRefreshing_ = false;
};

}  // namespace qn::game_bot
