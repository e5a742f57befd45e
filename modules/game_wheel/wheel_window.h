#pragma once

#include "modules/game_wheel/gem_atelier.h"
#include "modules/game_wheel/planner.h"
#include "modules/game_wheel/preset_page.h"
#include "modules/game_wheel/presets.h"
#include "modules/game_wheel/workshop.h"
#include "modules/modulelib/server_requests.h"

namespace qn::game_wheel {

/// The wheel's state and the window around its three menus. The widgets are made when they are first needed in a game,
/// and end with it.
class WheelWindow : public Object {
 public:
  explicit WheelWindow(Object& module) : module_(&module) {}

  WheelState state;
  Presets presets;
  Planner planner{*this};
  PresetPage presetPage{*this};
  GemAtelier atelier{*this};
  Workshop workshop{*this};
  /// Lit while the window is open or asked for.
  Weak<Widget> toolbarButton;

  bool isBuilt() const { return bool(ui_); }
  /// Throws when it is not built.
  Widget& ui() const { return needed(ui_.get()); }
  bool isOpen() const { return ui_ && ui_->isShown(); }

  /// Asks the server for a player's wheel, which will show on the planner with nothing selected.
  void open(std::uint32_t playerId);
  /// The same without touching the window. False when nothing could be sent.
  bool requestWheel(std::uint32_t playerId);
  void onDestinyWheel(const event::DestinyWheel& message);
  /// Plans on this wheel, as if the server had reported it; neither the window nor the presets change.
  void create(const event::DestinyWheel& wheel);
  /// Asks first about a plan that the server does not have.
  void close();
  /// Answers that are still pending will not show the window again.
  void hide();
  void endGame();
  /// "wheelMenu", "gemMenu" or "fragmentMenu"; any other hides all three.
  void loadMenu(std::string_view menuId);
  /// With all that is offered for them.
  void showBalances();

  // For the menus

  /// The buttons that depend on whether the plan is that of the current preset, and in force.
  void checkApplyButton();
  bool mayApply() const;
  bool differsFromPreset() const;
  /// Whether the server has this plan, or will have it once it has answered.
  bool isInForce() const;
  void allowManaging(bool on);
  void sendPlan();
  /// Nothing is sent for another player's wheel.
  void sendGemAction(GemAction action, int param, int pos = 0);
  /// Loads a layout as this module's code, whoever calls it.
  Ref<Widget> loadPart(std::string_view layout, Widget& parent) const;

  /// Hides the window for a dialog, and shows it again.
  void stepAside();
  void comeBack();
  /// The box for which the window has stepped aside comes to the front. False when there is none.
  bool bringUpBox();
  struct Choice {
    std::string text;
    std::function<void()> action = {};
    bool closes = true;
  };
  /// One question at a time, for which the window steps aside. With keys, Enter gives the first answer and Escape the
  /// last.
  void ask(const std::string& title, const std::string& text, const std::vector<Choice>& choices, bool withKeys);

 private:
  void build();
  void redraw();
  bool isStillPlanned(const WheelState& told) const;
  void tellUnusable();
  Widget* box() const;

  Weak<Object> module_;
  Weak<Widget> ui_, question_, notice_;
  ServerRequests requests_;  // each is answered with a whole wheel
  /// What the server will have once it has answered; none before a wheel that was asked for anew.
  std::optional<std::pair<Plan, Vessels>> sent_;
  std::map<std::string, WheelState> begun_;  // by character: plans that the end of a game has interrupted
};

}  // namespace qn::game_wheel
