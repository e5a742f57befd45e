#pragma once

#include "engine/base/event_loop.h"
#include "modules/dev_qnui/layout_files.h"
#include "modules/dev_qnui/status_line.h"
#include "modules/dev_qnui/style_checks.h"

namespace qn::dev_qnui {

/// A live sample of every style of "/styles", or the reason why there can be none. It fills one row at a time, so that
/// the client goes on and the last row names a style that hangs.
class Gallery {
 public:
  explicit Gallery(StatusLine& status) : status_(status) {}
  void open();
  void close();

 private:
  struct Entry {
    const StyleFile* file;
    const MarkupNode* definition;  // none: the file's header
  };
  struct Broken {
    std::string name, file, reason;
  };
  struct Build {
    std::shared_ptr<const std::vector<StyleFile>> files;
    StyleIndex index;
    std::vector<Entry> queue;
    std::size_t next = 0, shown = 0;
    std::vector<Broken> broken;
  };
  void stepSoon();
  void step();
  void renderStyle(const Entry& entry);
  void finish();

  StatusLine& status_;
  Weak<Widget> window_;
  Build build_;
};

}  // namespace qn::dev_qnui
