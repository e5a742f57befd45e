/*
 * Tests the window by what it paints and by the signals it raises. One window, opened off screen,
 * and one folder of pictures serve the whole suite, so each test has to leave no held keys or
 * paint function behind for the next. Painting tests set a paint function, capture the window into
 * a PNG and compare single pixels of it. Input tests call the simulate functions or push SDL
 * events and have the window process them, then compare what listeners have noted.
 */
#include "engine/graphics/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/graphics/keys.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/png.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/shaders.h"
#include "engine/system/files.h"

namespace qn {
namespace {

namespace fs = std::filesystem;

constexpr Color kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255}, kBlack{0, 0, 0};

// Four bytes a pixel, row by row: 8 by 8 pixels give 256 bytes.
Picture plain(Size size, Color color) {
  Picture picture{size, {}};
  for (int i = 0; i < size.width * size.height; ++i)
    for (std::uint8_t byte : {color.r, color.g, color.b, color.a}) picture.rgba.push_back(byte);
  return picture;
}

/// A window off screen, and a folder with pictures.
class WindowTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    // The time in the name keeps the folders of different runs apart.
    folder() = fs::temp_directory_path() / ("window-test-" + std::to_string(freshMicros()));
    fs::create_directories(folder());
    write("sharp.png", writePng(plain({8, 8}, kRed)));
    // The sharper version has another colour, so a pixel tells which of the two files was painted.
    write("sharp@2x.png", writePng(plain({16, 16}, kGreen)));
    write("large.png", writePng(plain({2000, 40}, kBlue)));
    // A PNG begins with 8 bytes of signature and 25 of header, so 60 bytes keep the size readable
    // but lose the end of the file.
    write("broken.png", writePng(plain({8, 8}, kRed)).substr(0, 60));
    Files::the().mount(folder().string());
    ASSERT_TRUE(window().open({300, 200}, true));
  }
  static void TearDownTestSuite() {
    window().close();
    fs::remove_all(folder());
  }
  void SetUp() override { log_.clear(); }
  // The paint function often refers to a test's local variables and must not outlive them; the
  // scale would change the next test's pixels.
  void TearDown() override {
    window().setPaint(nullptr);
    window().setScale(1);
  }

  static Window& window() { return Window::the(); }
  // Made at the first call and returned by reference, so that SetUpTestSuite can assign the path.
  static fs::path& folder() {
    static fs::path folder;
    return folder;
  }
  // The stream is a temporary, closed at the end of the statement, so the file is complete when
  // the window reads it.
  static void write(const char* name, const std::string& content) {
    std::ofstream(folder() / name, std::ios::binary) << content;
  }

  /// What the screen shows once this is painted.
  Picture shot(std::function<void(Painter&)> paint) {
    // Takes a copy of the function, since the window calls it again at each later shot() without
    // an argument.
    window().setPaint([paint] {
      Quads quads;
      Painter painter(quads);
      paint(painter);
      window().draw(quads);
    });
    return shot();
  }
  // Paints again with the function set last. A file that is no readable PNG ends the test here, as
  // value() throws.
  Picture shot() {
    const std::string file = (folder() / "shot.png").string();
    EXPECT_TRUE(window().capture(file));
    std::ifstream in(file, std::ios::binary);
    return readPng(std::string(std::istreambuf_iterator<char>(in), {})).value();
  }
  // The pixel must lie inside the picture. At a width of 300, the pixel (10, 2) begins at byte (2
  // * 300 + 10) * 4 = 2440.
  static Color at(const Picture& picture, int x, int y) {
    const auto* pixel = &picture.rgba[(static_cast<std::size_t>(y) * picture.size.width + x) * 4];
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
  }

  // Notes the key signals in the order in which they come. A press with 0 ticks is the first one,
  // any other a repeat.
  void hear(Object* owner) {
    connect(owner, window().keyDown, [this](int key, int modifiers) { note("down", key, modifiers); });
    connect(owner, window().keyUp, [this](int key, int modifiers) { note("up", key, modifiers); });
    connect(owner, window().keyPressed,
            [this](int key, int modifiers, int ticks) { note(ticks ? "repeat" : "press", key, modifiers); });
  }
  void note(const char* what, int key, int modifiers) {
    log_.push_back(std::string(what) + " " + keyComboOf(key, modifiers));
  }
  // Turns the event loop for at least this long, so that the repeats of held keys can come.
  void run(int ms) {
    for (const std::int64_t end = freshMillis() + ms; freshMillis() < end;) EventLoop::the().turn(5);
  }
  std::vector<std::string> log_;
};

TEST_F(WindowTest, PaintsInOrderAndInsideTheClip) {
  window().renderer().forgetPictures();
  // The totals run on from test to test, so only the difference counts.
  const std::int64_t calls = window().renderer().totals().calls;
  const Picture picture = shot([](Painter& painter) {
    painter.fill({0, 0, 300, 200}, kBlue);
    // Covers the pixels 10 to 29 both ways, so the image, though larger, ends before 30.
    painter.setClip({10, 10, 20, 20});
    painter.image(*Image::load("/sharp"), {0, 0, 100, 100});
    painter.setClip({0, 0, 300, 200});
    painter.image(*Image::load("/large.png"), {100, 0, 10, 10});
    painter.fill({100, 0, 5, 5}, {0, 255, 0, 128});
  });
  EXPECT_EQ(picture.size, (Size{300, 200}));
  EXPECT_EQ(at(picture, 9, 10), kBlue);
  EXPECT_EQ(at(picture, 10, 10), kRed);
  EXPECT_EQ(at(picture, 29, 29), kRed);
  EXPECT_EQ(at(picture, 30, 29), kBlue);
  // Green at an alpha of 128 over blue: 255 * 128 / 255 = 128 green, and 255 * 127 / 255 = 127
  // blue remain.
  EXPECT_EQ(at(picture, 100, 0), (Color{0, 128, 127}));
  // The large picture's texture is the only other one.
  EXPECT_LE(window().renderer().totals().calls - calls, 2);
}

TEST_F(WindowTest, SharperPicturesAndLargerLettersAtATwofoldScale) {
  const auto paint = [](Painter& painter) {
    painter.image(*Image::load("/sharp"), {0, 0, 8, 8});
    painter.text(TextLayout("lll", nullptr), {20, 0}, {255, 255, 255});
    painter.outline({100, 10, 20, 20}, {1, 1, 1, 1}, kBlue);
  };
  EXPECT_EQ(at(shot(paint), 4, 4), kRed);
  int raised = 0;
  Object owner;
  connect(&owner, window().repaintNeeded, [&] { ++raised; });
  window().setScale(2);
  EXPECT_EQ(raised, 1);
  // The window keeps its 300 by 200 pixels; at two pixels a unit that makes 150 by 100 units.
  EXPECT_EQ(window().size(), (Size{150, 100}));
  const Picture picture = shot();
  // Eight units are now 16 pixels, 0 to 15, painted from the sharper file.
  EXPECT_EQ(at(picture, 15, 15), kGreen);
  EXPECT_EQ(at(picture, 16, 15), kBlack);
  // The outline begins at pixel (200, 20) and is one unit, so two pixels, thick: (201, 21) is its
  // last corner pixel and (202, 22) is inside.
  EXPECT_EQ(at(picture, 201, 21), kBlue);
  EXPECT_EQ(at(picture, 202, 22), kBlack);
  // A stem at least two pixels wide and fully white
  int white = 0;
  // The text begins at unit 20, so at pixel 40. Three letters with stems of two pixels give at
  // least 6 white ones in this row.
  for (int x = 40; x < 80; ++x) white += at(picture, x, 20).r > 200;
  EXPECT_GE(white, 6);
}

TEST_F(WindowTest, APictureFromTheWebIsNoLargerThanAScreen) {
  expectLog("too large for one from the web");
  // 2000 * 2000 pixels of four bytes. The same file lies in two places, and only the one below
  // downloads is refused.
  const std::string huge = writePng({{2000, 2000}, std::vector<std::uint8_t>(16'000'000)});
  fs::create_directories(folder() / "downloads");
  write("downloads/huge.png", huge);
  write("huge.png", huge);
  EXPECT_FALSE(Image::load("/downloads/huge"));
  EXPECT_TRUE(Image::load("/huge"));
}

TEST_F(WindowTest, APictureReplacedByALargerOneIsShownWhole) {
  write("replaced.png", writePng(plain({8, 8}, kRed)));
  const Ref<Image> image = Image::load("/replaced");
  const auto paint = [&](Painter& painter) { painter.image(*image, {0, 0, 60, 60}); };
  EXPECT_EQ(at(shot(paint), 59, 59), kRed);
  Picture larger = plain({30, 30}, kGreen);
  // Only the last pixel is blue. Stretched from 30 to 60, it covers the lower right corner, which
  // would show another colour if the old 8 by 8 area were still in use.
  std::copy_n(plain({1, 1}, kBlue).rgba.begin(), 4, larger.rgba.end() - 4);
  write("replaced.png", writePng(larger));
  // The Image and the paint function stay the same; only the file behind them has changed.
  window().reloadPictures();
  EXPECT_EQ(at(shot(), 59, 59), kBlue);
}

TEST_F(WindowTest, AbsentAndDamagedPicturesAreReportedOnce) {
  for (const char* part : {"no picture /absent", "no picture /broken.png"}) expectLog(part);
  std::vector<std::string> lines;
  // The hook refers to a local variable, so it is removed before the test ends.
  Log::the().setHook([&](const Log::Line& line) { lines.push_back(line.text); });
  for (int i = 0; i < 3; ++i) {
    EXPECT_FALSE(Image::load("/absent"));
    const auto broken = Image::load("/broken");
    const Picture picture = shot([&](Painter& painter) {
      // Damage may show at loading or only at painting; the test allows both, as long as nothing
      // is painted.
      if (broken) painter.image(*broken, {0, 0, 8, 8});
    });
    EXPECT_EQ(at(picture, 1, 1), kBlack);
  }
  Log::the().setHook(nullptr);
  // One line for each of the two pictures, in spite of three rounds.
  EXPECT_EQ(lines.size(), 2u);
}

TEST_F(WindowTest, ShadersAndFramebuffersChangeWhatIsPainted) {
  expectLog("the shader \"wrong\" has errors");
  // Swaps red and blue and leaves green as it is, so a red picture comes out blue.
  Shaders::the().add("swapped", "vec4 paint() { return picture().bgra; }");
  // Uses a name that is not declared, so it cannot be compiled.
  Shaders::the().add("wrong", "vec4 paint() { return nothing; }");
  Framebuffer map(Atlas::shared(), {20, 20});
  const auto mapImage = [&](Painter& painter) {
    Quads quads;
    Painter inside(quads);
    inside.fill({0, 0, 20, 10}, kGreen);
    inside.fill({0, 10, 20, 10}, kBlue);
    // The map is painted while the outer quads are still being collected; shot() draws those
    // afterwards. The target therefore has to be the window's again before this function returns.
    window().renderer().setTarget(&map);
    window().renderer().clear(kBlack);
    window().renderer().draw(quads, Atlas::shared(), 1);
    window().renderer().setTarget(nullptr, {300, 200});
    painter.region(map.region(), {100, 100, 20, 20});
  };
  const Picture picture = shot([&](Painter& painter) {
    int x = 0;
    for (const char* shader : {"swapped", "wrong", "unknown", ""}) {
      painter.setShader(shader);
      painter.image(*Image::load("/sharp"), {x, 0, 8, 8});
      x += 10;
    }
    mapImage(painter);
  });
  EXPECT_EQ(at(picture, 4, 4), kBlue);
  // A shader with errors, one that was never added and none at all paint alike.
  for (int x : {14, 24, 34}) EXPECT_EQ(at(picture, x, 4), kRed);
  EXPECT_EQ(at(picture, 105, 102), kGreen);
  EXPECT_EQ(at(picture, 105, 118), kBlue);

  window().setScreenShader("swapped");
  const Picture changed = shot();
  // Now the shader works on the finished picture: the red image turns blue, the map's blue half
  // red, and its green half stays.
  EXPECT_EQ(at(changed, 14, 4), kBlue);
  EXPECT_EQ(at(changed, 105, 102), kGreen);
  EXPECT_EQ(at(changed, 105, 118), kRed);
  window().setScreenShader("");
  EXPECT_EQ(at(shot(), 14, 4), kRed);
}

TEST_F(WindowTest, TheSameQuadsAreDrawnAgainOnlyWhenTheirLooksHaveChanged) {
  const auto imageOf = [](Color color) { return Image::fromPixels({7, 7}, plain({7, 7}, color).rgba.data(), "dot"); };
  Ref<Image> image = imageOf(kRed);
  Shaders::the().add("changing", "vec4 paint() { return picture(); }");
  bool isGreenOnTop = true;
  // The green square lies wholly inside the blue one, so the order of the two decides what is seen
  // at (105, 105).
  shot([&](Painter& painter) {
    painter.image(*image, {0, 0, 7, 7});
    if (!isGreenOnTop) painter.fill({104, 104, 4, 4}, kGreen);
    painter.fill({64, 64, 96, 96}, kBlue);
    if (isGreenOnTop) painter.fill({104, 104, 4, 4}, kGreen);
    painter.setShader("changing");
    painter.fill({200, 0, 7, 7}, kRed);
  });
  const std::int64_t pixels = window().renderer().totals().pixels;
  EXPECT_EQ(at(shot(), 105, 105), kGreen);
  // Not one pixel is painted again for the same quads.
  EXPECT_EQ(window().renderer().totals().pixels, pixels);

  isGreenOnTop = false;
  EXPECT_EQ(at(shot(), 105, 105), kBlue);
  // Only the 16 pixels of the green square look different, so the 96 by 96 of the blue one are not
  // painted anew.
  EXPECT_EQ(window().renderer().totals().pixels, pixels + 4 * 4);

  // The quads stay the same, but a shader replaced under its name has to count as a change.
  Shaders::the().add("changing", "vec4 paint() { return picture().bgra; }");
  EXPECT_EQ(at(shot(), 203, 3), kBlue);

  // The old image has to go first, or the new one could not take its place. Then the quads are
  // equal and only the pixels behind them differ.
  image = nullptr;
  image = imageOf(kGreen);  // in the same place of the atlas
  EXPECT_EQ(at(shot(), 3, 3), kGreen);
}

TEST_F(WindowTest, KeysGoDownRepeatAndComeUp) {
  Object owner;
  hear(&owner);
  window().simulateKey(KeyControl, 0, true);
  EXPECT_EQ(window().modifiers(), CtrlModifier | PrimaryModifier);
  window().simulateKey('A', 0, true);
  window().simulateKey('A', 0, true);  // the system's repeat
  EXPECT_TRUE(window().isKeyHeld('A'));
  window().simulateKey(KeyControl, 0, false);
  window().simulateKey('A', 0, false);
  window().simulateKey('A', 0, false);
  EXPECT_FALSE(window().isKeyHeld('A'));
  // The second press and the second release of A leave no entry. A comes up without Ctrl, which
  // was released before it.
  EXPECT_EQ(log_,
            (std::vector<std::string>{"down Ctrl", "press Ctrl", "down Ctrl+A", "press Ctrl+A", "up Ctrl", "up A"}));

  log_.clear();
  window().simulateKey('W', 0, true);
  run(60);
  EXPECT_EQ(log_.size(), 2u);  // a tap is one press
  // Set while the key is held, and it takes effect at once: after the down and the press, at least
  // three repeats follow in 100 ms.
  window().setKeyRepeatDelay('W', 1);
  run(100);
  EXPECT_GE(log_.size(), 5u);
  EXPECT_EQ(log_.back(), "repeat W");
  window().simulateKey('W', 0, false);
  log_.clear();
  run(50);
  EXPECT_TRUE(log_.empty());
}

TEST_F(WindowTest, EachHeldKeyRepeatsWithItsOwnModifiers) {
  Object owner;
  hear(&owner);
  const auto repeats = [this](const char* entry) {
    log_.clear();
    run(60);
    return std::ranges::count(log_, entry) > 0;
  };
  for (const int key : {'Q', 'W'}) {
    window().simulateKey(key, 0, true);
    window().setKeyRepeatDelay(key, 10);
  }
  EXPECT_TRUE(repeats("repeat Q"));
  EXPECT_TRUE(repeats("repeat W"));
  window().simulateKey(KeyControl, 0, true);
  // Q went down without Ctrl, so a Ctrl pressed later must not turn its repeats into a shortcut.
  EXPECT_FALSE(repeats("repeat Ctrl+Q")) << "he is logged out";
  // The other way round: R goes down with Ctrl and must not repeat as a plain R once Ctrl is up.
  window().simulateKey('R', 0, true);
  window().simulateKey(KeyControl, 0, false);
  EXPECT_TRUE(repeats("repeat Q"));
  EXPECT_FALSE(repeats("repeat R")) << "it goes up in a moment, too";
  // The window is shared, and keys left down would go on repeating in the next test.
  for (const int key : {'Q', 'W', 'R'}) window().simulateKey(key, 0, false);
}

TEST_F(WindowTest, AShortcutTypesNothing) {
  Object owner;
  std::string typed;
  connect(&owner, window().textTyped, [&](const std::string& text) { typed += text; });
  for (int modifier : {KeyControl, KeyAltOpt, KeyMeta, KeyShift}) {
    window().simulateKey(modifier, 0, true);
    // Zeroed, so the single character that is set below ends as a string should.
    SDL_Event text{};
    text.type = SDL_TEXTINPUT;
    text.text.text[0] = '-';
    SDL_PushEvent(&text);
    window().processPendingEvents();
    window().simulateKey(modifier, 0, false);
  }
  // Four modifiers, one text: only Shift lets it through.
  EXPECT_EQ(typed, "-");
}

TEST_F(WindowTest, AltGrIsKnownByTheTextThatItGives) {
  Object owner;
  std::string typed;
  connect(&owner, window().textTyped, [&](const std::string& text) { typed += text; });
  connect(&owner, window().keyDown, [this](int key, int modifiers) { note("down", key, modifiers); });
  // The key and the text share the event's memory, so only one of them is set.
  const auto push = [](Uint32 type, SDL_Keysym key, char text = 0) {
    SDL_Event event{};
    event.type = type;
    if (text)
      event.text.text[0] = text;
    else
      event.key.keysym = key;
    SDL_PushEvent(&event);
  };
  const SDL_Keysym rightAlt{SDL_SCANCODE_RALT, SDLK_RALT, KMOD_RALT, 0}, q{SDL_SCANCODE_Q, SDLK_q, KMOD_RALT, 0};
  // The text is pushed directly after the press of Q, since detectAltGr looks no further than the
  // next event.
  const auto pressBoth = [&](char text) {
    push(SDL_KEYDOWN, rightAlt);
    push(SDL_KEYDOWN, q);
    push(SDL_TEXTINPUT, q, text);
    push(SDL_KEYUP, q);
    push(SDL_KEYUP, rightAlt);
  };
  // All are queued before any is handled. The first press gives a plain q, so Alt stays Alt and
  // its text is dropped. The second gives @: Alt is released and Q becomes an unknown key, noted
  // as "down ". At the third the right Alt is skipped from the start, so only "down " is noted.
  for (char text : {'q', '@', '@'}) pressBoth(text);
  window().processPendingEvents();
  EXPECT_EQ(typed, "@@");
  EXPECT_EQ(log_, (std::vector<std::string>{"down Alt", "down Alt+Q", "down Alt", "down ", "down "}));

  log_.clear();
  // The new layout forgets AltGr, so the same keys are Alt+Q again.
  push(SDL_KEYMAPCHANGED, {});
  pressBoth('q');
  window().processPendingEvents();
  EXPECT_EQ(log_, (std::vector<std::string>{"down Alt", "down Alt+Q"}));
}

TEST_F(WindowTest, TheMouseActsAsKeysWhereNobodyTakesIt) {
  Object owner;
  hear(&owner);
  bool taken = false;
  connect(&owner, window().mouseWheeled, [&](Point, MouseWheel) { return taken; });
  window().simulateWheel({5, 5}, MouseWheel::Up);
  // The listener now takes the wheel, so the log must show no MouseDown.
  taken = true;
  window().simulateWheel({5, 5}, MouseWheel::Down);
  window().simulateMouse({9, 9}, MouseButton::Fourth, true);
  EXPECT_TRUE(window().isButtonPressed(MouseButton::Fourth));
  EXPECT_EQ(window().mousePosition(), (Point{9, 9}));
  window().simulateMouse({9, 9}, MouseButton::Fourth, false);
  EXPECT_FALSE(window().isAnyButtonPressed());
  EXPECT_EQ(log_, (std::vector<std::string>{"down MouseUp", "press MouseUp", "up MouseUp", "down Mouse4",
                                            "press Mouse4", "up Mouse4"}));
}

TEST_F(WindowTest, LeavingItWithAHeldButtonClicksNothing) {
  Object owner;
  // Neither the place of the press nor the one outside, so a missing signal would be noticed.
  Point released{7, 7};
  connect(&owner, window().mouseReleased, [&](Point point, MouseButton) { released = point; });
  // The release comes from releaseAll() when the focus is lost, not from the mouse.
  window().simulateMouse({9, 9}, MouseButton::Left, true);
  SDL_Event leaving{};
  leaving.window.type = SDL_WINDOWEVENT;
  leaving.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  SDL_PushEvent(&leaving);
  window().processPendingEvents();
  EXPECT_EQ(released, (Point{-1, -1}));
  EXPECT_EQ(window().mousePosition(), (Point{9, 9}));  // whatever is dragged stays where it is
  EXPECT_FALSE(window().isAnyButtonPressed());
}

TEST_F(WindowTest, TheSizeBeforeMaximisingIsKept) {
  window().resize({320, 240});
  window().move({10, 20});
  Size heard;
  Object owner;
  connect(&owner, window().resized, [&](Size size) { heard = size; });
  window().maximize();
  // The new size arrives as events, which are handled here without waiting for a turn of the loop.
  window().processPendingEvents();
  EXPECT_TRUE(window().isMaximized());
  EXPECT_EQ(heard, window().size());
  EXPECT_EQ(window().size(), window().displayArea().size());
  // Still the size set by resize(), although the window now fills the display's area.
  EXPECT_EQ(window().unmaximizedSize(), (Size{320, 240}));
}

}  // namespace
}  // namespace qn
