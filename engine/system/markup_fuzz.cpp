#include <cstdlib>

#include "engine/system/markup.h"
#include "engine/system/stored_values.h"

namespace {

bool isSame(const qn::MarkupNode& a, const qn::MarkupNode& b) {
  if (a.tag != b.tag || a.value != b.value || a.isProperty != b.isProperty || a.children.size() != b.children.size())
    return false;
  for (std::size_t i = 0; i < a.children.size(); ++i)
    if (!isSame(a.children[i], b.children[i])) return false;
  return true;
}

void demand(bool condition) {
  if (!condition) std::abort();
}

}  // namespace

/// Any text can be read, and what was read is read again from what is written of it.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  const std::string_view text(data, size);
  const qn::MarkupNode root = qn::parseMarkup(text);
  demand(isSame(root, qn::parseMarkup(qn::writeMarkup(root))));

  const qn::Record settings = qn::readSettings(text).settings;
  const qn::ReadSettings again = qn::readSettings(qn::writeSettings(settings));
  demand(again.settings == settings);

  // The text itself as key and value.
  const qn::Record own{{std::string(text), qn::List{text, qn::Record{{std::string(text), text}}}}};
  demand(qn::readSettings(qn::writeSettings(own)).settings == own);
  return 0;
}
