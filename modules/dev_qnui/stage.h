#pragma once

#include <memory>
#include <unordered_map>

#include "modules/dev_qnui/qnml.h"
#include "modules/dev_qnui/status_line.h"

namespace qn::dev_qnui {

/// The positions among their parents' children from the stage down to a widget.
using IndexPath = std::vector<std::size_t>;

/// A widget's place in the file, or the reason why it has none.
struct Mapping {
  std::shared_ptr<const Qnml> document;  // holds the node
  const MarkupNode* node = nullptr;
  NodeRef ref;
  std::string error;
};

/// The file that is being edited: its document, its widgets live on the screen, and which line made which widget.
class Stage {
 public:
  explicit Stage(StatusLine& status) : status_(status) {}

  /// Shows the file's main widget, or samples of its styles when it has none. False for a failure, and for a file with
  /// wrong lines, which the status line names.
  bool load(const std::string& path);
  /// Path and document stay.
  void close();

  Widget* widget() const { return widget_.get(); }
  const std::string& path() const { return path_; }
  /// None when it could not be read.
  const Qnml* document() const { return document_.get(); }
  bool readDocument(const std::string& path);
  /// Whose code the file's is: relative pictures, own styles and expressions are looked up there.
  Object* code() const { return code_.get(); }

  /// Once for each change on disk.
  bool hasChangedOutside();
  /// The editor itself has written the file, perhaps with another id for this widget.
  void noteOwnWrite(const Widget* changed = nullptr);

  Mapping nodeForWidget(const Widget& widget) const;
  IndexPath indexPath(const Widget& widget) const;
  Widget* widgetFromIndexPath(const IndexPath& path) const;
  /// "MainWindow#shop > Button#buy".
  std::string describePath(const Widget& widget) const;

  struct TreeItem {
    Weak<Widget> widget;
    std::string text;
    std::size_t number;
  };
  std::vector<TreeItem> tree() const;

 private:
  struct Origin {
    Weak<Widget> widget;
    NodeRef ref;
    std::string tag, id;  // of its node, when it was made
  };
  Object* codeOf(const std::string& path);
  void noteOrigins();
  std::string buildStyleShowcase();
  const Origin* originOf(const Widget* widget) const;

  StatusLine& status_;
  Weak<Widget> widget_;
  std::string path_;
  std::int64_t fileTime_ = 0;
  std::shared_ptr<const Qnml> document_;
  Weak<Object> code_;
  Ref<Object> standIn_;  // for a module that is not loaded
  bool isShowcase_ = false;
  std::unordered_map<const Widget*, Origin> origins_;
};

}  // namespace qn::dev_qnui
