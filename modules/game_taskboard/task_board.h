#pragma once

#include "modules/modulelib/controller.h"

namespace qn::game_taskboard {

class BoardPart;
class BountyTab;
class KillTracker;
class PreferredLists;
class ShopTab;
class SoulsealFights;
class WeeklyTab;

/// The board of hunting tasks: its window, its tabs and the three balances. All else is done by its parts, whose
/// properties and operations templates and scripts find as the board's own.
class TaskBoardController : public Controller {
  OBJECT(TaskBoardController)
 public:
  enum Tab { kBounty = 1, kWeekly, kShop };

  TaskBoardController();
  ~TaskBoardController() override;

  /// Nothing happens outside a game.
  void show();
  void hide();
  void toggle();
  bool isOpen() const { return hasUi() && ui().isShown(); }
  /// Asks the server for what it shows. While the week has no difficulty, only the weekly tab can be had.
  void selectTab(int tab);
  int activeTab() const { return activeTab_; }

  // For the parts

  using Controller::follow;
  using Controller::openHtmlModal;
  using Controller::openModal;
  using Controller::scheduleNamed;

  /// The module's one question, with "Yes" and "Cancel" or another refusal. It takes the place of the one before, and
  /// ends unanswered with the window that it belongs to (none: the board's) and with the game. Texts are translated.
  void askOne(const std::string& title, const std::string& text, std::function<void()> yes, Widget* window = nullptr,
              const std::string& no = tr("Cancel"), const std::string& yesText = tr("Yes"));

  KillTracker& tracker() const { return *tracker_; }

 protected:
  ServedGames servedGames() const override { return {.minVersion = 1512}; }
  void onGameStart() override;
  void onGameEnd() override;
  Value part(Name name) const override;

 private:
  std::vector<BoardPart*> parts() const;
  template <auto kPart>
  static Object& partOf(Object& self) {
    return *(static_cast<TaskBoardController&>(self).*kPart);
  }
  void syncResourceBalances();
  void onResourceBalance(std::uint64_t balance, ResourceType kind);
  void resetSessionState();

  Ref<KillTracker> tracker_;
  Ref<BountyTab> bounty_;
  Ref<WeeklyTab> weekly_;
  Ref<ShopTab> shop_;
  Ref<PreferredLists> preferredLists_;
  Ref<SoulsealFights> soulsealFights_;
  int activeTab_ = kBounty;
  Value bountyPoints_ = 0, taskShopPoints_ = 0, soulpitPoints_ = 0;  // texts, once they are known
  Weak<Widget> button_;
  Weak<MessageBox> question_;
};

}  // namespace qn::game_taskboard
