#pragma once

#include "modules/game_cyclopedia/cyclopedia.h"

namespace qn::game_cyclopedia {

/// One tab of the window. It lives as long as one game, so that nothing of a character is shown to the next; its page
/// lives from the choice of the tab until another is chosen or the window closes.
///
///     void onGameStart() override {
///       connect(this, Session::heard<event::BossSlots>(), [this](const event::BossSlots& slots) { take(slots); });
///     }
///     void onShow(Widget& page) override {
///       connect(&page, page.find("select").clicked, [this] { select(); });
///       session().send(request::RequestBossSlots{});
///     }
///
/// A tab has a folder below tab/, with its class and its layout, and a row in tabs.cpp. What it describes in its type()
/// scripts reach through the module.
class Tab : public Object {
  OBJECT(Tab)
 public:
  /// Whether its page is there.
  bool isShown() const { return bool(page_); }

 protected:
  /// What it connects to Session::heard here also hears the messages of the login.
  virtual void onGameStart() {}
  virtual void onGameEnd() {}
  /// The page has just been made from the tab's layout, and is 736 by 440.
  virtual void onShow(Widget& page) = 0;
  /// The page is about to go, unless a script has taken it before.
  virtual void onHide() {}

  /// Throws when the tab is not shown.
  Widget& page() const { return needed(page_.get()); }
  /// For its boxes, modal windows and timers, and for the other tabs.
  Cyclopedia& cyclopedia() const { return needed(cyclopedia_.get()); }

 private:
  friend class qn::Cyclopedia;
  Weak<Cyclopedia> cyclopedia_;
  Weak<Widget> page_;
};

}  // namespace qn::game_cyclopedia
