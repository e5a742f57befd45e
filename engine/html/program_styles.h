#pragma once

#include <filesystem>

#include "engine/html/html_loader.h"
#include "engine/system/files.h"
#include "engine/toolkit/layout_loader.h"

namespace qn {

/// For tests and benchmarks, which run in the program's folder: the styles that its pages have.
inline void useProgramStyles() {
  static const bool once = [] {
    Files::the().setWorkFolder(std::filesystem::current_path().string());
    for (const std::string& path : Files::the().listFiles("/styles"))
      if (path.ends_with(".qnui")) LayoutLoader::the().importStyle(path);
    HtmlLoader::the().addGlobalStyleSheet("/styles/html.css");
    HtmlLoader::the().addGlobalStyleSheet("/styles/custom.css");
    return true;
  }();
  (void)once;
}

}  // namespace qn
