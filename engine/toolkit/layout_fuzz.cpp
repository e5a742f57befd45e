// Looks for layouts and styles that break what reads, places and paints them. The program's own files are good to begin
// with: `engine-toolkit-layout_fuzz data/styles -max_total_time=60`.

#include "engine/toolkit/interface.h"
#include "engine/toolkit/layout_loader.h"

using namespace qn;

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
  Log::the().setEchoed(false);
  root().setSize({800, 600});
  LayoutLoader::the().loadText({reinterpret_cast<const char*>(data), size}, &root(), "fuzz.qnui");
  Interface::the().paint();
  root().destroyChildren();
  Interface::the().paint();
  return 0;
}
