#pragma once

#include "engine/html/binding_watch.h"
#include "engine/html/program_styles.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {

/// For tests of pages: a controller that takes any field, and the program's own styles.
class HtmlTest : public ToolkitTest {
 protected:
  static void SetUpTestSuite() { useProgramStyles(); }
  HtmlTest() {
    Log::the().setHook([this](const Log::Line& line) {
      if (line.level >= LogLevel::Warning && !line.text.starts_with("no ")) logged += line.text + "\n";
    });
  }

  Ref<HtmlPage> open(const std::string& markup) {
    Ref<HtmlPage> page = HtmlLoader::the().loadText(markup, "/test.html", controller.get(), &root());
    if (page) page->start();
    return page;
  }
  /// The widget's place, seen from the page's root.
  Rect place(const HtmlPage& page, std::string_view selector) {
    Widget* widget = findFirst(*page.root(), selector);
    if (!widget) throw std::runtime_error("nothing is " + std::string(selector));
    return widget->rect().moved(Point() - page.root()->position());
  }
  static std::string textOf(const HtmlPage& page, std::string_view selector) {
    Widget* widget = findFirst(*page.root(), selector);
    return widget ? widget->text() : "(nothing)";
  }

  const Ref<Object> controller = make<Object>();
};

inline std::ostream& operator<<(std::ostream& out, const Rect& rect) { return out << rect.text(); }

}  // namespace qn
