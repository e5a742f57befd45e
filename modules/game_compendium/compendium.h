#pragma once

#include "modules/game_compendium/news.h"
#include "modules/modulelib/controller.h"

namespace qn {

class TreeView;

/// The window with news, guides and the client's help page. All that it shows is untrusted: nothing in it runs. The
/// window is created when a game first needs it.
class Compendium : public Controller {
  OBJECT(Compendium)
 public:
  /// Each time it asks the status service for newer news.
  void show();
  void hide();
  void toggle() { hasUi() && ui().isShown() ? hide() : show(); }

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override { cancelHelpRequest(); }

 private:
  TreeView& tree() const;
  void requestNews();
  void takeNews(const std::string& reply);
  void rebuild();
  void buildCategoryButtons();
  /// Fills the tree with the entries of this category.
  void selectCategory(const std::string& id);

  /// Drawn on the next turn, unless another content comes before. Gives its token.
  int setContent(const std::string& title, const std::string& message);
  void showHelpPage();
  void cancelHelpRequest();
  void openContentLink(const Value& index) const;

  std::optional<game_compendium::News> news_;
  bool needsRebuild_ = true;
  std::optional<int> newsRequest_, helpRequest_;
  std::string helpPage_;  // once it has come
  int contentToken_ = 0;
  std::vector<std::string> links_;  // of the content on show
  Weak<Widget> button_;
};

}  // namespace qn
