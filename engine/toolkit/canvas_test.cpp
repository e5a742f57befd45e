/*
 * Tests what the interface paints, by looking at the quads themselves. One test compares letter
 * heights to tell whether a long text ends in dots. The other makes thousands of random changes to
 * a tree of widgets and compares the picture built up step by step with the one after a full
 * refresh.
 */
#include <random>

#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

/// The quads that are to be seen, each as one text.
std::vector<std::string> shownQuads() {
  // Asking for the quads also paints what is due, so each call brings the kept picture up to date.
  const Quads& quads = Interface::the().paint();
  std::vector<std::string> shown;
  for (std::size_t i = 0; i + 3 < quads.size(); i += 4) {
    const Vertex &a = quads[i], &b = quads[i + 2];
    // Corners 0 and 2 lie opposite each other; the same x means no width, which leaves out blanks,
    // whose number may differ between two equal pictures.
    if (a.x != b.x) shown.push_back(fmt::format("{} {} {} {} {} {}", a.x, a.y, b.x, b.y, a.u, a.color.text()));
  }
  return shown;
}

TEST_F(ToolkitTest, ALabelThatIsTooLongEndsInDotsAndAFieldDoesNot) {
  const auto painted = [&](const std::string& kind, const std::string& text) {
    const Ref<Widget> widget = load(kind + "\n  size: 60 20\n  text-align: left\n  text: " + text + "\n");
    float last = -1;  // the height of the last letter
    const Quads& quads = Interface::the().paint();
    for (std::size_t i = 0; i + 3 < quads.size(); i += 4)
      if (quads[i].x != quads[i + 2].x) last = quads[i + 2].y - quads[i].y;
    widget->destroy();
    return last;
  };
  // A lone dot gives the height to compare with: 30 letters don't fit into 60, so the label's last
  // quad must be as high as a dot, and the text view's must not.
  const float dot = painted("UILabel", ".");
  EXPECT_EQ(painted("UILabel", std::string(30, 'm')), dot);
  EXPECT_NE(painted("UITextView", std::string(30, 'm')), dot);
}

/// Whatever happens to the widgets, painting what changed gives the same picture as painting everything.
TEST_F(ToolkitTest, PaintingWhatChangedGivesTheWholePicture) {
  // The fixed seed gives the same numbers on every run, so a failing step can be reached again.
  std::mt19937 random(7);
  auto upTo = [&](std::size_t count) { return static_cast<int>(random() % count); };
  const Ref<Widget> all = load("UIWidget\n  size: 800 600\n");
  std::vector<Ref<Widget>> widgets{all};
  for (int step = 0; step < 4000; ++step) {
    // Destroyed widgets go before one is picked. The root is never destroyed here, so the list is
    // never empty and upTo() never divides by 0.
    std::erase_if(widgets, [](const Ref<Widget>& widget) { return widget->isDestroyed(); });
    Widget& widget = *widgets[static_cast<std::size_t>(upTo(widgets.size()))];
    const bool isAll = all == &widget;
    switch (upTo(14)) {
      case 0:
      case 1:
      case 2: {
        auto child = Widget::create("UIWidget", &widget);
        child->setRect({upTo(700), upTo(500), 20 + upTo(300), 20 + upTo(200)});
        child->change(&ComputedStyle::background, Color{static_cast<std::uint8_t>(upTo(255)), 0, 0});
        widgets.push_back(child);
        break;
      }
      case 3:
        widget.setText(std::string(static_cast<std::size_t>(upTo(12)), 'x'));
        break;
      case 4:
        if (!isAll) widget.setVisible(!widget.isShown());
        break;
      case 5:
        // From -50 to 849 across and -50 to 649 down, so widgets also cross the edges of the 800
        // by 600 root.
        if (!isAll) widget.setPosition({upTo(900) - 50, upTo(700) - 50});
        break;
      case 6:
        if (!isAll) widget.setSize({upTo(400), upTo(300)});
        break;
      case 7:
        widget.raise();
        break;
      case 8:
        widget.lower();
        break;
      case 9:
        widget.setClipping(!widget.isClipping());
        break;
      case 10:
        widget.setVirtualOffset({upTo(50), upTo(400)});
        break;
      case 11:
        widget.change(&ComputedStyle::opacity, upTo(5) / 4.0);
        break;
      case 12:
        if (!isAll && upTo(3) == 0) widget.destroy();
        break;
      case 13:
        if (Widget& to = *widgets[static_cast<std::size_t>(upTo(widgets.size()))]; !isAll) to.addChild(&widget);
        break;
    }
    // About one step in three paints, so several changes often meet in one painting. Of these
    // about one in four is compared; the others let incremental paintings build on each other
    // before a refresh clears the ground.
    if (upTo(3)) continue;
    const auto incremental = shownQuads();
    if (upTo(4)) continue;
    Interface::the().refresh();
    ASSERT_EQ(incremental, shownQuads()) << "step " << step;
  }
}

}  // namespace
}  // namespace qn
