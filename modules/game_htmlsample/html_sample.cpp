/*
 * Drives a sample window whose HTML template reads and writes the controller through the
 * properties and operations registered in type(). The main tab keeps a list of players and moves a
 * set of equalizer bars, the examples tab renders a chosen HTML file, and the responsive tab
 * swings the width of a viewport full of boxes. selectTab() moves between them: it sets the tab,
 * fits the window to it and starts that tab's timer. One timer is shared by the examples and
 * responsive tabs, while the equalizer has its own. The page must be loaded before the other
 * set-up steps, which look up widgets in it.
 */
#include "engine/html/page_binding.h"
#include "engine/modules/module_loader.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/toolkit/library/combo_box.h"
#include "modules/game_things/game_things.h"
#include "modules/modulelib/controller.h"

namespace qn::game_htmlsample {

namespace {

constexpr Size kSmallWindow{500, 350}, kLargeWindow{900, 650};
constexpr const char* kBoxColors[] = {"red",          "blue",          "green",          "darkorange", "purple",
                                      "darkred",      "teal",          "navy",           "maroon",     "darkgreen",
                                      "brown",        "darkslategray", "crimson",        "darkviolet", "firebrick",
                                      "midnightblue", "sienna",        "darkolivegreen", "indigo",     "darkslateblue"};

/// A value that goes to and fro between two ends.
struct Oscillation {
  int lowest, highest, step, value, direction;

  // A step past an end is cut off there and turns the direction. From 240 downwards with step 24
  // and lowest 220, the sum 216 becomes 220, and the next step leads up to 244.
  void advance() {
    value = std::clamp(value + direction * step, lowest, highest);
    if (value == highest) direction = -1;
    if (value == lowest) direction = 1;
  }
};

int roll(int lowest, int highest) { return static_cast<int>(randomNumber(lowest, highest)); }

Oscillation randomBar() {
  const int lowest = roll(0, 30), highest = roll(70, 100);
  // The step is about a twentieth of the range: ends 0 and 100 give 5 or 6, ends 30 and 70 give 2
  // or 3. The last roll maps 0 to -1 and 1 to 1, so a bar never starts without a direction.
  return {lowest, highest, std::max(1, (highest - lowest) / 20) + roll(0, 1), roll(lowest, highest),
          roll(0, 1) * 2 - 1};
}

}  // namespace

/// Shows what templates can do. It loads only on request: `loadModule("game_htmlsample")` in the terminal.
class HtmlSample : public Controller {
  OBJECT(HtmlSample)
 protected:
  void onInit() override {
    loadHtml("htmlsample");
    resize();
    equalizerEffect();
    setupExamplesComboBox();
    // Creates the boxes and sets the first width; the movement waits until selectTab() opens the
    // responsive tab.
    setupResponsiveDemo();
  }

 private:
  enum class Tab { Main, Examples, Responsive };

  void close() {
    // Unloading is left to a later event, because it takes away the very module whose method is
    // running here.
    addEvent(this, [this] { ModuleLoader::the().unload(std::string(name())); });
  }

  Size size() const { return tab_ == Tab::Main ? kSmallWindow : kLargeWindow; }
  // The window is never made larger than the root widget. The width and height properties report
  // size() without this limit.
  void resize() {
    if (hasUi()) ui().setSize({std::min(size().width, root().width()), std::min(size().height, root().height())});
  }

  void selectTab(const Value& tab) {
    // An unknown name leads to the main tab. The tab must be set before resize(), which takes its
    // size from it.
    tab_ = tab.text() == "examples" ? Tab::Examples : tab.text() == "responsive" ? Tab::Responsive : Tab::Main;
    resize();
    // Stops whatever the former tab had started: a pending render of an example or the swinging of
    // the viewport.
    if (tabTimer_) tabTimer_->cancel();
    if (tab_ == Tab::Examples)
      tabTimer_ = scheduleEvent(
          this, [this] { renderSelectedExample(); }, 111);
    if (tab_ == Tab::Responsive) startResponsiveDemo();
  }

  // The main tab

  /// Rows are known by their number, since two players may be alike.
  void append(const Value& name, const Value& lookType) {
    // added_ only grows, even when players are removed or the list is replaced, so a number is not
    // given twice. After adding two and removing the first, the next one gets 3, not 2.
    players_.changeList().push_back(Record{{"name", name}, {"lookType", lookType}, {"number", ++added_}});
  }

  void addPlayer(std::optional<std::string> name) {
    if (!name || name->empty()) return;
    append(*name, lookType_);
    // The name is cleared for the next entry, while the look type stays.
    playerName_.clear();
  }

  void setPlayers(const Value& wanted) {
    // The entries are taken from the input before players_ is emptied. Each gets a new number
    // through append(), whatever number it came with.
    const Value players = wanted.plain();
    players_ = List();
    for (const Value& entry : players.list()) {
      const Record player = entry.plain().record();
      append(player.get("name"), player.get("lookType"));
    }
  }

  /// Counted from 1.
  void removePlayer(std::optional<std::size_t> index) {
    // Index 0 is caught as well: subtracting 1 from an unsigned 0 wraps to the largest value,
    // which is past the end of any list.
    if (!index || *index - 1 >= players_.list().size()) return;
    List& players = players_.changeList();
    players.erase(players.begin() + static_cast<std::ptrdiff_t>(*index - 1));
  }

  static bool isThingsLoaded(HtmlSample&) { return loaded<GameThings>() && loaded<GameThings>()->isLoaded(); }

  /// One that is no number shows nothing.
  static Record outfitOf(HtmlSample&, const Value& lookType) {
    // Text such as "abc" gives 0, and so does 70000, which lies beyond the 16-bit limit of 65535.
    const double type = toNumber(trim(lookType.asText())).value_or(0);
    return {{"type", type > 0 && type <= 0xFFFF ? static_cast<int>(type) : 0}};
  }

  // May be called again: the bars are gathered anew with fresh random swings, and the old timer is
  // cancelled so that two do not move them at once.
  void equalizerEffect() {
    bars_.clear();
    for (Widget* bar : findWidgets(".line")) bars_.emplace_back(bar, randomBar());
    if (equalizer_) equalizer_->cancel();
    if (hasUi())
      equalizer_ = cycleEvent(
          &ui(), [this] { moveBars(); }, 30);
  }

  void moveBars() {
    for (auto& [bar, swing] : bars_) {
      // A bar may have been destroyed since it was gathered, which leaves its weak reference
      // empty. A hidden one keeps its place in the swing.
      if (!bar || !bar->isVisible()) continue;
      swing.advance();
      // Height and top add up to 99 at any value, so the lower edge stands still and the bar grows
      // upwards. A value of 40 gives height 50 and top 49.
      setElementValue(*bar.get(), "height", 10 + swing.value);
      setElementValue(*bar.get(), "top", 89 - swing.value);
    }
  }

  // The examples

  void setupExamplesComboBox() {
    auto* box = dynamic_cast<ComboBox*>(findWidget("#exampleComboBox"));
    if (!box) return;
    box->clearOptions();
    // Forgets the former choice first, so that a folder without examples leaves no old file
    // selected.
    selectedExampleFile_.clear();
    // A folder that cannot be listed counts as an empty one and ends in the message below.
    for (const std::string& file : Files::the().list(exampleBasePath_).value_or(std::vector<std::string>()))
      if (file.ends_with(".html")) box->addOption(file, Record{{"file", file}});
    if (box->options().empty()) return showExampleMessage("No .html files found in " + exampleBasePath_);
    onExampleComboBoxChange();
  }

  void onExampleComboBoxChange() {
    const auto* box = dynamic_cast<ComboBox*>(findWidget("#exampleComboBox"));
    if (!box || !box->currentOption()) return;
    selectedExampleFile_ = box->currentOption()->text;
    // With another tab in front the choice is just remembered; selectTab() renders it when the
    // examples open.
    if (tab_ == Tab::Examples) renderSelectedExample();
  }

  void showExampleMessage(const std::string& message) {
    Widget* preview = findWidget("#examplePreview");
    if (!preview) return;
    preview->destroyChildren();
    // The message is set as text instead of being put into the markup, so a file name with HTML
    // characters is not parsed. The dot is replaced by it.
    createWidgetFromHtml("<div style=\"padding: 10px; color: #cfcfcf\">.</div>", *preview)->setText(message);
  }

  void renderSelectedExample() {
    // Folder and name are joined without a separator, so exampleBasePath_ has to end in a slash.
    const std::string &file = selectedExampleFile_, path = exampleBasePath_ + file;
    if (file.empty()) return showExampleMessage("Select an example to preview.");
    if (!Files::the().exists(path)) return showExampleMessage("File not found: " + file);
    // A file that cannot be read yields an empty string too, and is reported as empty.
    const std::string markup = Files::the().read(path).value_or("");
    if (markup.empty()) return showExampleMessage("File is empty: " + file);
    Widget* preview = findWidget("#examplePreview");
    if (!preview) return;
    // The old example goes only once the new one has been read; otherwise both would stand in the
    // preview.
    preview->destroyChildren();
    createWidgetFromHtml(markup, *preview);
  }

  // The responsive tab

  void setupResponsiveDemo() {
    constexpr int kBoxes = 30;
    Widget* viewport = findWidget("#responsiveViewport");
    if (!viewport) return;
    viewport->destroyChildren();
    std::string markup;
    // The boxes are gathered in one string and parsed together. Widths and colours are rolled anew
    // at each call.
    for (int i = 0; i < kBoxes; ++i)
      markup += fmt::format("<div class=\"responsiveBox\" style=\"width: {}px; background-color: {}\"></div>",
                            roll(10, 78), kBoxColors[roll(0, std::size(kBoxColors) - 1)]);
    createWidgetFromHtml(markup, *viewport);
    updateResponsiveViewport();
  }

  void updateResponsiveViewport() {
    Widget* viewport = findWidget("#responsiveViewport");
    if (!viewport) return;
    viewport->setWidth(responsive_.value);
    if (Widget* label = findWidget("#responsiveWidthLabel"))
      label->setText(fmt::format("Width: {}px", responsive_.value));
  }

  void startResponsiveDemo() {
    if (tab_ != Tab::Responsive || !hasUi()) return;
    // Also needed when called twice on the same tab, since two timers would double the speed.
    if (tabTimer_) tabTimer_->cancel();
    const auto tick = [this] {
      responsive_.advance();
      updateResponsiveViewport();
    };
    // A full way from 220 to 760 takes 23 ticks of 24 pixels, the last one cut short, so about two
    // seconds.
    tabTimer_ = cycleEvent(&ui(), tick, 90);
  }

  template <Tab Which>
  static bool isTab(HtmlSample& sample) {
    return sample.tab_ == Which;
  }

  /// A member that the template reads and writes.
  template <auto Member>
  static auto read(HtmlSample& sample) {
    return sample.*Member;
  }
  template <auto Member, class T>
  static void write(HtmlSample& sample, T value) {
    sample.*Member = std::move(value);
  }

  Tab tab_ = Tab::Main;
  Ref<Event> tabTimer_, equalizer_;
  bool showEqualizerEffect_ = true;
  std::string playerName_, lookType_;
  Value players_ = List();
  int added_ = 0;
  std::vector<std::pair<Weak<Widget>, Oscillation>> bars_;
  std::string exampleBasePath_ = "/docs/exampleHTML_flex/", selectedExampleFile_;
  // In the order of the fields: it swings between 220 and 760 in steps of 24, and starts at 480 on
  // its way down.
  Oscillation responsive_{220, 760, 24, 480, -1};
};

Class& HtmlSample::type() {
  using S = HtmlSample;
  using Text = std::string;
  // Built once, on the first call. A written responsiveDirection is reduced to -1 or 1, with 0
  // counting as 1, because the swing would stand still at 0. A written responsiveWidth is taken as
  // it is, and the next advance() brings it back between the ends.
  static Class c =
      Class::of<S>("HtmlSample", Controller::type())
          .property("title", [](S&) { return Text("HTML/CSS"); })
          .property("msg", [](S&) { return Text("Welcome to HTML/CSS"); })
          .property("width", [](S& s) { return s.size().width; })
          .property("height", [](S& s) { return s.size().height; })
          .property("isMainTab", &isTab<Tab::Main>)
          .property("isExamplesTab", &isTab<Tab::Examples>)
          .property("isResponsiveTab", &isTab<Tab::Responsive>)
          .property("showEqualizerEffect", &read<&S::showEqualizerEffect_>, &write<&S::showEqualizerEffect_, bool>)
          .property("playerName", &read<&S::playerName_>, &write<&S::playerName_, Text>)
          .property("lookType", &read<&S::lookType_>, &write<&S::lookType_, Text>)
          .property("players", &read<&S::players_>, &S::setPlayers)
          .property("exampleBasePath", &read<&S::exampleBasePath_>, &write<&S::exampleBasePath_, Text>)
          .property("selectedExampleFile", &read<&S::selectedExampleFile_>, &write<&S::selectedExampleFile_, Text>)
          .property(
              "responsiveWidth", [](S& s) { return s.responsive_.value; },
              [](S& s, int width) { s.responsive_.value = width; })
          .property(
              "responsiveDirection", [](S& s) { return s.responsive_.direction; },
              [](S& s, int direction) { s.responsive_.direction = direction < 0 ? -1 : 1; })
          .operation("close", &S::close)
          .operation("selectTab", &S::selectTab)
          .operation("addPlayer", &S::addPlayer)
          .operation("removePlayer", &S::removePlayer)
          .operation("isThingsLoaded", &S::isThingsLoaded)
          .operation("outfitOf", &S::outfitOf)
          .operation("equalizerEffect", &S::equalizerEffect)
          .operation("setupExamplesComboBox", &S::setupExamplesComboBox)
          .operation("onExampleComboBoxChange", &S::onExampleComboBoxChange)
          .operation("showExampleMessage", &S::showExampleMessage)
          .operation("renderSelectedExample", &S::renderSelectedExample)
          .operation("setupResponsiveDemo", &S::setupResponsiveDemo)
          .operation("updateResponsiveViewport", &S::updateResponsiveViewport)
          .operation("startResponsiveDemo", &S::startResponsiveDemo);
  return c;
}

MODULE(game_htmlsample, HtmlSample)

}  // namespace qn::game_htmlsample
