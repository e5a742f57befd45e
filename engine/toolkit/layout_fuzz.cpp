// Looks for layouts and styles that break what reads, places and paints them, or whoever clicks on them. Run it in the
// program's folder, with the program's own files to begin with. What scripts hold looks like a leak:
//
//     ASAN_OPTIONS=detect_leaks=0 engine-toolkit-layout_fuzz -max_total_time=60 CORPUS data/styles

#include <filesystem>

#include "engine/graphics/keys.h"
#include "engine/system/files.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/interface.h"
#include "engine/toolkit/layout_loader.h"

using namespace qn;

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  Log::the().setEchoed(false);
  root().setSize({800, 600});
  Files::the().setWorkFolder(std::filesystem::current_path());
  for (const std::string& path : Files::the().listFiles("/styles"))
    if (path.ends_with(".qnui")) LayoutLoader::the().importStyle(path);
  return 0;
}

/// As the window does: what a handler cannot do is logged, and the player goes on.
template <class F>
static void attempt(F action) {
  try {
    action();
  } catch (const std::exception&) {
  }
}

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
  LayoutLoader::the().loadText({reinterpret_cast<const char*>(data), size}, &root(), "fuzz.qnui");
  Interface::the().paint();
  InputRouter& router = InputRouter::the();
  for (const Point at : {Point{10, 10}, {90, 40}, {400, 300}}) {
    const Point end{at.x + 20, at.y + 5};
    attempt([&] { router.moveMouse(at); });
    attempt([&] { router.pressMouse(at, MouseButton::Left); });
    attempt([&] { router.moveMouse(end); });
    attempt([&] { router.releaseMouse(end, MouseButton::Left); });
    attempt([&] { router.turnWheel(at, MouseWheel::Down); });
  }
  for (const int key : {int{KeyDown}, int{KeyEnter}, int{KeyEscape}})
    attempt([&] { router.repeatKey(key, NoModifier, 0); });
  attempt([&] { router.typeText("a"); });
  Interface::the().paint();
  root().destroyChildren();
  Interface::the().paint();
  return 0;
}
