// Fuzzes the parsing and layout of untrusted HTML.

#include "engine/html/html_loader.h"
#include "engine/toolkit/interface.h"

using namespace qn;

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
  // The controller and the page are made on the first call and shared by later ones, so an input
  // meets whatever state earlier inputs left.
  static const Ref<Object> controller = make<Object>();
  static const Ref<HtmlPage> page =
      HtmlLoader::the().loadText("<div style='width: 300px'></div>", "/fuzz.html", controller.get(), &root());
  page->show({reinterpret_cast<const char*>(data), size}, *page->root());
  Interface::the().paint();
  return 0;
}
