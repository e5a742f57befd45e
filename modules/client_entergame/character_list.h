#pragma once

#include "engine/game/local_player.h"
#include "engine/protocol/login.h"
#include "engine/toolkit/library/scroll_area.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/client_entergame/account_characters.h"
#include "modules/client_entergame/character_order.h"

namespace qn::client_entergame {

/// The window in which the player chooses one of the account's characters.
///
/// Newer versions tell more about each character: there the player also sorts, hides and pins them. Older ones list all
/// in the order in which the server names them.
class CharacterList : public Object {
  OBJECT(CharacterList)
 public:
  void destroy() override;

  /// Shows these from now on, in a new window.
  void create(const AccountCharacters& characters);
  /// Nothing while there are no characters.
  void show();
  /// Also ends a reconnection that is about to begin.
  void hide(bool showLogin = false);
  /// Back to the login window, with no list to return to.
  void close();
  bool isVisible() const { return window_ && window_->isVisible(); }
  bool isEmpty() const;

  /// The chosen character and where its world is; none while none is chosen.
  std::optional<CharacterEntry> chosen() const;
  /// Nothing when it is not listed.
  void choose(const CharacterEntry& character);
  /// What the game has told since the login, for its row.
  void takeProgress(const CharacterEntry& played, const LocalPlayer& player);
  /// Plays it, as if the player had confirmed his choice.
  void doLogin() { confirmed(); }
  /// The one who played last comes back, whatever was looked at in the list since.
  void returnToGame() { returnAsked(); }

  Signal<"onConfirm"> confirmed;
  Signal<"onReturnAsked"> returnAsked;
  Signal<"onCancel"> cancelled;  // the player wants to log in to another account
  Signal<"onUse"> used;          // by hand, also when that changes nothing
  Signal<"onHide"> hidden;
  // Raised for scripts; WorldEntry handles it, since it knows when the list may be shown.
  Signal<"onShowAsked"> showAsked;
  Signal<"onShowAgainAsked"> showAgainAsked;
  Signal<"onCancelWaitAsked"> cancelWaitAsked;
  Signal<"onDestroyLoadBoxAsked"> destroyLoadBoxAsked;

 private:
  static bool showsMore();
  template <class T = Widget>
  T& part(const char* id) const {
    return window_->find<T>(id);
  }

  void fill();
  void addRow(const Record& character, const PinnedCharacters& pinned);
  /// How a row looks in newer versions. Whether outfits are shown is the player's choice where it is not given.
  static void showAppearance(Widget& row, const Record& character, std::optional<bool> showOutfits);
  void showAppearances(std::optional<bool> showOutfits);
  void moveChoice(int step);
  void showAccount();
  void showOrder();
  void sortBy(CharacterColumn column);
  void pin(const Record& character, bool on);
  void toggleReconnection();
  void showReconnection(bool isClicked = false);

  Ref<WindowWidget> window_;
  List characters_;
  Record account_;
  bool isShowingOutfits_ = false;  // its own change of the check box is not the player's
};

/// Whether the client enters the world again by itself when the connection was lost.
bool reconnectsByItself();

}  // namespace qn::client_entergame
