#pragma once

#include "engine/toolkit/library/combo_box.h"
#include "mods/game_bot/hunt.h"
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
    std::optional<Hunt::Role> role;
  };
  ConfigListPanel(ScriptSet& set, Widget& parent, Kind kind);

  bool isEnabled() const { return record_.isEnabled(); }
  void setEnabled(bool on);
  /// Shows what is stored, and saves the storage.
  void refresh();

 protected:
  /// Part of every refresh; the text is empty when no config is active.
  virtual void show(const std::string& config, bool isActive) = 0;
  /// The player is about to change the active config's text.
  virtual void beforeEditing() {}
  /// The player has clicked the On/Off button.
  virtual void onSwitched() { refresh(); }

  /// Positions count from 1, as they are stored. At 0 none is chosen, and at -1 it has been removed.
  int active() const { return record_.whole("activeConfig"); }
  std::optional<std::string> config(int position) const;
  std::optional<std::string> activeConfig() const { return config(active()); }
  /// Nothing without such a config. It refreshes.
  void setConfig(int position, const std::string& text);
  void setActiveConfig(const std::string& text) { setConfig(active(), text); }
  /// For dialogs: where the active config stands from now on, also after others were removed; 0 once it is itself.
  std::shared_ptr<const int> followActive();
  void showSwitch();
  bool isRefreshing() const { return isRefreshing_; }

  /// The button does nothing without an active config.
  void onClick(std::string_view id, std::function<void()> action);
  /// A description makes it one of several lines. The answer comes only while the panel is there, with the position of
  /// the config that was active when it was asked for.
  void editText(const std::string& text, const std::string& description,
                std::function<void(int config, const std::string&)> edited);

  ScriptSet& set_;
  const Ref<Widget> ui_;

 private:
  LiveTable configs() const { return record_.list("configs"); }
  List placeOfActive() const { return {"storage", kind_.storageKey, "activeConfig"}; }
  void add(const std::string& text);
  void removeActive();

  const Kind kind_;
  const Stored record_;
  const Ref<ComboBox> chooser_;
  const Ref<Widget> switch_;
  Boxes boxes_;
  std::vector<std::weak_ptr<int>> followed_;
  bool isRefreshing_ = false;
};

}  // namespace qn::game_bot
