#pragma once

#include <map>

#include "engine/html/controller_names.h"
#include "engine/html/page_part.h"
#include "engine/toolkit/library/radio_group.h"

namespace qn {

/// The style rules and elements of a template, shared by all pages that are made from it.
struct PageTemplate : RefCounted {
  std::string source;
  std::shared_ptr<const std::vector<StyleRule>> rules;
  std::vector<Ref<const PagePart>> parts;
  mutable ControllerNames names;  // checked when its first page starts
};

/// The widgets made from a template, and the controller whose fields they show. It lives as long as its root widget.
class HtmlPage : public Object {
  OBJECT(HtmlPage)
 public:
  /// A new page as the parent's last child.
  static Ref<HtmlPage> make(Ref<const PageTemplate> from, Object* controller, Widget* parent);

  Widget* root() const { return root_.get(); }
  /// None once the module has ended.
  Object* controller() const { return controller_.get(); }
  /// The page that a widget belongs to, or none.
  static HtmlPage* of(const Widget& widget);
  /// As Widget::source, but of an element its own line in the template; of words and of what was inserted, that of
  /// the element around them.
  static std::string sourceOf(const Widget& widget);
  void destroy() override;

  /// Runs the template's scripts and fills its lists. Whoever loads a page does this once it knows the root.
  void start();
  /// Runs those scripts that have come with elements since.
  void runScripts();

  /// Builds markup as if it stood in the template, as the parent's child at a position. Gives the top widget. Its
  /// own "style" and "link" hold for it alone; it may be a file's UTF-8.
  Ref<Widget> insert(const std::string& markup, Widget& parent, std::size_t position);
  Ref<Widget> append(const std::string& markup, Widget& parent) {
    return insert(markup, parent, parent.children().size());
  }
  /// Shows markup from a server or another player in the place of what the widget holds: nothing in it is run, and its
  /// links only do what the controller's openContentLink does with their number.
  void show(const std::string& foreignMarkup, Widget& in);

  /// The part as the parent's child at this position; what only shows once it is seen waits for that.
  Ref<Widget> build(const PagePart& part, Widget* parent, std::size_t position, const Ref<RowValues>& row, bool isSeen);

 private:
  void buildAll(const std::vector<Ref<const PagePart>>& parts, Widget& parent, const Ref<RowValues>& row, bool isSeen);
  void joinChoice(Widget& widget, const std::string& name);
  void hear(Widget& widget, const PagePart& part, const Ref<RowValues>& row);
  PageElement& adopt(Widget& widget);
  void addScrollBar(Widget& area, Widget& parent);
  void bind(Widget& widget, const PagePart& part, const Ref<RowValues>& row, bool& isSeen);
  std::vector<Ref<const PagePart>> compile(const std::string& markup, const Widget& parent, bool isForeign);

  Ref<const PageTemplate> template_;
  Weak<Object> controller_;
  Weak<Widget> root_;
  std::vector<Ref<const PagePart>> scripts_;  // that have not run
  std::map<std::string, Ref<RadioGroup>> choices_;
  Weak<Widget> writtenIn_;
};

/// The name of the module that a controller is, for reports.
std::string controllerName(const Object* controller);

/// The item of a list that an element's row shows now; of the outermost list, when several lie in each other. None
/// outside of rows.
Value shownItem(const Widget& element);

// Elements are found by "#id", ".class", a tag or a whole selector; ":node-all" means every widget. In document order.

/// When no selector finds one, it is the first with this text.
Widget* findFirst(const Widget& in, std::string_view selector);
std::vector<Widget*> findAll(const Widget& in, std::string_view selector);

}  // namespace qn
