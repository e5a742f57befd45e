#pragma once

#include "modules/dev_qnui/source_scan.h"
#include "modules/dev_qnui/widget_facts.h"

// Traces a widget to the code that creates or changes it, and to the lines that define it.
namespace qn::dev_qnui {

struct LayoutSource {
  std::string file;
  int line = 0;
  std::string kind;      // "id" or "style"
  bool primary = false;  // it lies in the widget's own module
};
DESCRIBE(LayoutSource, file, line, kind, primary)

struct References {
  std::vector<Reference> references;  // the widget's own module first, then the most telling
  bool dynamicPossible = false;       // there may be some that cannot be read from the text
  std::vector<LayoutSource> qnuiSources;
};
DESCRIBE(References, references, dynamicPossible, qnuiSources)

/// Reads the sources of all modules and mods but their tests, and their layouts and styles.
References discoverScriptReferences(const WidgetFacts& facts);
std::vector<LayoutSource> scriptReferenceQnuiSources(const std::string& styleName, const std::string& id,
                                                     const std::string& preferredFolder = {});

/// All of it as a text to copy.
std::string referencesText(const WidgetFacts* facts, const References& found);
/// Fills a QnuiScriptReferencesWindow.
void showReferences(Widget& window, const WidgetFacts& facts, const References& found);

}  // namespace qn::dev_qnui
