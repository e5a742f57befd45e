#pragma once

#include <deque>

#include "modules/game_rewardwall/reward_choice.h"
#include "modules/game_rewardwall/wall_view.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The wall of daily rewards, and the way of a claim from the click to the server's answer. It also shows the rewards
/// icon while the character is in a resting area. The window is made when a game first needs it.
class RewardWall : public Controller {
  OBJECT(RewardWall)
 public:
  void toggle();
  void show();
  /// Unless it is closed for good, the wall still shows the server's errors.
  void hide(bool forGood);

 protected:
  ServedGames servedGames() const override { return {.minVersion = 1141}; }
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override { onGameEnd(); }

 private:
  game_rewardwall::WallView& view();
  bool isShown() const { return hasUi() && ui().isShown(); }
  void bringToFront();
  /// A quiet answer redraws the wall where it is.
  void requestRewardWall(bool quiet);
  /// After a box or the choice.
  void reopen();

  void onOpen(const event::OpenRewardWall& state);
  void onClose();
  void onServerError(const event::ServerError& failure);
  void onRestingArea(const event::RestingArea& area);

  // For scripts: each explains what the widget stands for, or with `false` clears the explanation.
  void onHover(const Ref<Widget>& widget, bool isHovered);
  void onHoverEvent(const Record& event);

  void onClickshowHistory();
  void onClickPickReward(const Ref<Widget>& button);
  /// In front, as he has left it.
  void showChoice();
  void onClickBtnOk();
  void claim(Ordered<std::uint16_t, std::uint8_t> choice);
  /// The claim has come to its end.
  void endClaim();
  void destroyPickReward(bool reopens);

  /// The first button is the rightmost. It takes the place of the box that is open.
  void displayGeneralBox3(const std::string& title, const std::string& message, const std::vector<BoxButton>& buttons,
                          const BoxAction& enter, const BoxAction& escape);
  MessageBox* keepBox(const Ref<MessageBox>& box);
  void closeBox();
  void managerMessageBoxWindow(int id);

  struct PerGameState {
    Ref<game_rewardwall::WallView> view;
    Ref<game_rewardwall::RewardChoice> choice;
    Weak<MessageBox> generalBox;
    std::deque<bool> pendingWallRequests;  // whether each is quiet
    bool claimPending = false, isAtShrine = false, hearsErrors = false;
    std::optional<int> zone;
  };
  PerGameState game_;
  Weak<Widget> button_;
};

}  // namespace qn
