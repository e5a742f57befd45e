/*
 * Lets scripts change the texts and buttons of an open message box. makeAdjustable names the
 * buttons and attaches three functions, which finish a change with rewrite to fit the box again.
 * It must run first, since modifyButton finds a button only by the id given there.
 */
#include "modules/game_rewardwall/wall_box.h"

#include "engine/base/text.h"

namespace qn::game_rewardwall {
namespace {

constexpr int kNarrowestButton = 86;
constexpr Size kSmallestBox{300, 119};

void setCaption(Widget& button, const std::string& text) {
  button.setText(text);
  // Estimates 8 per byte plus 10: 12 bytes give 106, while "ok" gives 26 and is raised to 86.
  button.setWidth(std::max(kNarrowestButton, 10 + 8 * static_cast<int>(text.size())));
}

/// Takes the size that its texts and buttons need.
void rewrite(MessageBox& box, const std::optional<std::string>& title, const std::optional<std::string>& message) {
  // A missing title or message is read back from the box, so changing one keeps the other.
  box.compose(title.value_or(box.find("title").text()), message.value_or(box.find("content").text()), {});
  box.setWidth(std::max(box.width(), kSmallestBox.width));
  box.WindowWidget::setHeight(std::max(box.height(), kSmallestBox.height));
}

void setContent(const Ref<MessageBox>& box, const std::string& message) { rewrite(needed(box.get()), {}, message); }
void setTitle(const Ref<MessageBox>& box, const std::string& title) { rewrite(needed(box.get()), title, {}); }

Widget* modifyButton(const Ref<MessageBox>& box, const std::string& id, const std::optional<std::string>& text,
                     const Ref<Callable>& callback) {
  Widget* button = needed(box.get()).find("holder").childById(id);
  if (!button) return nullptr;
  if (text) setCaption(*button, *text);
  if (callback) {
    // Cleared first, so that the new callback replaces the old actions instead of joining them.
    button->clicked.clear();
    button->clicked.add(button->clicked.slotFor(callback), false);
  }
  rewrite(*box, {}, {});
  return button;
}

}  // namespace

void makeAdjustable(MessageBox& box) {
  for (const Ref<Widget>& button : box.find("holder").children()) {
    const std::string text = button->text();
    // The id comes from the caption as shown: "Buy Now" becomes "buy_now". modifyButton can change
    // the caption later, but the id stays.
    button->setId(replaceAll(toLower(text), " ", "_"));
    setCaption(*button, text);
  }
  rewrite(box, {}, {});
  box.setField("setContent", toCallable(setContent));
  box.setField("setTitle", toCallable(setTitle));
  box.setField("modifyButton", toCallable(modifyButton));
}

}  // namespace qn::game_rewardwall
