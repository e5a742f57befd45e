#pragma once

#include "engine/toolkit/text_edit.h"

namespace qn {

/// Whether a text is among what the player looks for: it contains the search, in whatever case. Blanks around the
/// search do not count, and an empty one finds everything.
bool matchesSearch(std::string_view text, std::string_view search);

/// The field in which the player narrows a list. Hear textChanged, and keep what matchesSearch.
///
/// It gets the keys by a click or by focus(), never by itself, and what is typed into it means nothing to the widgets
/// around it. The layout supplies "clearButton".
class SearchField : public TextEdit {
  OBJECT(SearchField)
 public:
  SearchField();

  /// The one that the player writes in, or none.
  static SearchField* writtenIn();
  /// It gives up the keys, as it does when it is hidden or they go elsewhere.
  void stopWriting();
  Signal<"onWritingChange", SearchField&, bool> writingChanged;
  /// Enter, which confirms no window here: most lists have followed each letter. Others search or choose now.
  Signal<"onSearch", SearchField&> searched;

 protected:
  void onSetup() override;
  void onDestroy() override { stopWriting(); }
  void onTextChange(const std::string& now, const std::string& before) override;
  void onFocusChange(bool focused, FocusReason reason) override;
  bool onMousePress(Point point, MouseButton button) override;
  bool onKeyDown(int key, int modifiers) override;
  bool onKeyPress(int key, int modifiers, int ticks) override;
  void paintContent(Painter& painter) override;

 private:
  void startWriting();
  void updateClearButton();

  Ref<Object> writing_;  // owns the handlers that notice its end
};

}  // namespace qn
