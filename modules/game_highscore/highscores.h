#pragma once

#include "engine/protocol/messages/quests.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The world's ranking, a page at a time. The window is made when a game first needs it, and its filters are those of
/// that game's first reply.
class Highscores : public Controller {
  OBJECT(Highscores)
 public:
  /// With the first page. Nothing happens in a game without highscores.
  void show();
  void hide();
  void toggle() { hasUi() && ui().isShown() ? hide() : show(); }

 protected:
  void onGameStart() override;
  void onGameEnd() override { first_ = last_ = std::nullopt; }

 private:
  /// With the chosen filters; the buttons wait for the reply.
  void highscoreRequest(int page, std::uint8_t type = 0);
  /// Of the list that is shown, whatever the filters say meanwhile.
  void turnTo(int page);
  /// The first page of the first category.
  void requestInfo();
  void ask(const request::RequestHighscore& wanted);
  void onReply(const event::Highscores& reply);
  void fillFilters(const event::Highscores& reply);
  int page() const { return last_ ? last_->page : 0; }
  int pageCount() const { return last_ ? last_->pageCount : 0; }

  request::RequestHighscore asked_;
  std::optional<event::Highscores> first_, last_;  // of the replies; the boxes offer what the first one has listed
  Weak<Widget> button_;
};

}  // namespace qn
