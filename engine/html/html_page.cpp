/*
 * Turns a compiled template into widgets tied to a controller, and does the same for markup that
 * is added later. make() creates the tree through build() and buildAll(), which call each other,
 * and leaves the scripts waiting until start(). insert() and show() compile markup against the
 * elements around its place and then build it in the same way. A widget built for a part gets a
 * PageElement, through which of() and sourceOf() lead back to its page; bindings and repeats are
 * handed to BindingWatch, whose update() keeps them current.
 */
#include "engine/html/html_page.h"

#include "engine/base/event_loop.h"
#include "engine/html/element_events.h"
#include "engine/html/foreign_markup.h"
#include "engine/html/html_loader.h"
#include "engine/html/html_node.h"
#include "engine/html/list_repeat.h"
#include "engine/html/page_binding.h"
#include "engine/html/page_compiler.h"
#include "engine/html/page_layout.h"
#include "engine/html/scroll_container.h"
#include "engine/modules/module.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"

namespace qn {

Class& HtmlPage::type() {
  static Class c = Class::of<HtmlPage>("HtmlPage", Object::type()).property("root", &HtmlPage::root);
  return c;
}

std::string controllerName(const Object* controller) {
  if (!controller) return "<unknown-controller>";
  if (controller->classOf().isA(Module::type())) return static_cast<const Module*>(controller)->name();
  return controller->classOf().name().text();
}

namespace {

/// A window that has come up hears the keys, unless its owner gives them to something at once, or the window declines.
void giveKeysTo(Widget& window) {
  if (window.field("autofocus") == Value(false)) return;
  // Whether the player caused this is asked now, since his input is over when the event runs. The
  // delay gives the owner time to focus something, which hasKeys() then finds.
  addEvent(&window, [&window, isByPlayer = InputRouter::the().isInputHeard()] {
    if (window.isVisible() && !window.hasKeys()) isByPlayer ? window.focus() : showOnTop(window);
  });
}

/// In another state it may have another place in the page.
void followStates(Widget& widget, const PagePart& part) {
  connect(nullptr, widget.styleApplied,
          [kept = Ref<const PagePart>(&part)](Widget& changed, const std::string&, const Record&) {
            PageElement& element = *PageElement::of(changed);
            const BoxRules& now = kept->boxes->in(changed.states());
            // Rule sets are compared by address: while the states choose the same one, the layout
            // is left alone. An element that was given rules of its own keeps them.
            if (element.hasOwnRules() || element.rules == &now) return;
            element.rules = &now;
            PageLayout::forget(changed);
          });
}

}  // namespace

Ref<HtmlPage> HtmlPage::make(Ref<const PageTemplate> from, Object* controller, Widget* parent) {
  CallStack stack;
  const CodeOwnerScope code(controller);
  const Ref<HtmlPage> page(new HtmlPage);
  page->template_ = std::move(from);
  page->controller_ = Weak<Object>(controller);
  const bool isSeen = !parent || parent->isVisible();
  for (const Ref<const PagePart>& part : page->template_->parts) {
    // Scripts are put aside in their order, so that start() runs them when the whole tree stands.
    if (part->script) page->scripts_.push_back(part);
    // The first part with a style becomes the root; later ones are passed over.
    if (!part->style || page->root_) continue;
    const Ref<Widget> root = page->build(*part, nullptr, 0, nullptr, isSeen);
    // The page holds its root weakly, and elements hold their page weakly too. This link ties the
    // page's life to the root.
    PageElement::of(*root)->ownPage = page.get();
    page->root_ = Weak<Widget>(root);
    if (!parent) continue;
    parent->addChild(root);
    // A page is as wide as what it lies in, a window as its content, unless they say otherwise.
    if (LayoutPass::wish(*root).width >= 0 || root->hasAnchor(AnchorEdge::Left) || parent->layout() ||
        root->classOf().isA(WindowWidget::type()))
      continue;
    root->anchor(AnchorEdge::Left, "parent", AnchorEdge::Left);
    root->anchor(AnchorEdge::Right, "parent", AnchorEdge::Right);
  }
  // Without a root the page is dropped here, and the scripts it has collected do not run.
  return page->root_ ? page : nullptr;
}

HtmlPage* HtmlPage::of(const Widget& widget) {
  // The nearest element decides, so a widget that a style has put inside an element belongs to
  // that element's page.
  for (const Widget* w = &widget; w; w = w->parent())
    if (const PageElement* element = PageElement::of(*w)) return static_cast<HtmlPage*>(element->page.get());
  return nullptr;
}

std::string HtmlPage::sourceOf(const Widget& widget) {
  for (const Widget* w = &widget; w && PageElement::of(*w); w = w->parent()) {
    // Adopted widgets have no part, and a part may have no line; the search then goes on with the
    // parent. The first widget without an element ends it.
    const auto* part = static_cast<const PagePart*>(PageElement::of(*w)->part.get());
    if (const HtmlPage* page = of(*w); page && part && part->line > 0)
      return page->template_->source + ":" + std::to_string(part->line);
  }
  return widget.source();
}

void HtmlPage::destroy() {
  if (const Ref<Widget> root = root_.get()) root->destroy();
  Object::destroy();
}

void HtmlPage::start() {
  // The order matters: scripts may set fields that the bindings read, so they come first. update()
  // then fills the lists, and the layout below can measure their rows.
  runScripts();
  template_->names.check(controller());
  BindingWatch::the().update();
  // Fetched only now, as a script or a handler may have destroyed the root.
  const Ref<Widget> root = root_.get();
  if (!root) return;
  root->updateLayout();  // so that scroll bars know their ranges
  if (!root->classOf().isA(WindowWidget::type())) return;
  connect(nullptr, root->visibilityChanged, [](Widget& window, bool isVisible) {
    if (isVisible) giveKeysTo(window);
  });
  giveKeysTo(*root);
}

void HtmlPage::runScripts() {
  const CodeOwnerScope code(controller());
  // The list is emptied before the first script runs. A script that inserts markup gets here again
  // through insert(), and must find none but the new ones.
  for (const Ref<const PagePart>& script : std::exchange(scripts_, {})) {
    try {
      callTemplateCode(*script->script, {Value(controller())}, nullptr);
    } catch (const std::exception& failure) {
      // A script that throws is reported with its own place, and the next one still runs.
      reportRuntimeFault(failure, {}, script->place);
    }
  }
}

// Building

Ref<Widget> HtmlPage::build(const PagePart& part, Widget* parent, std::size_t position, const Ref<RowValues>& row,
                            bool isSeen) {
  // The widget is made without a parent and gets its element before it is inserted, so that it
  // enters the page with its rules and its row known.
  const Ref<Widget> made = part.style->make(nullptr);
  Widget& widget = *made;
  const Ref<PageElement> element = qn::make<PageElement>();
  element->page = Weak<Object>(this);
  element->part = &part;
  element->facts = part.facts.get();
  element->rules = &part.boxes->in(widget.states());
  element->isSpaced = part.isSpaced;
  element->row = row;
  element->isShown = widget.isShown();
  widget.setElement(element.get());
  if (part.isContainer) {
    widget.setLayout(PageLayout::the());
    widget.setAutoFocus(AutoFocus::None);
  }
  // An id that the style has set goes before the one in the template.
  if (widget.id().empty() && !part.facts->id.empty()) widget.setId(part.facts->id);
  // Added to its parent first: a widget without a parent is measured again at each change.
  if (parent) parent->insertChild(position, made);
  // The bar becomes a sibling of the widget, so this has to wait until there is a parent to share.
  if (parent && part.scrolls) addScrollBar(widget, *parent);
  if (!part.text.empty()) widget.setText(part.text, true);
  if (part.hearsMouse) widget.setPhantom(false);
  if (!part.picture.empty()) showWebPicture(widget, part.picture);
  if (!part.options.empty()) {
    // The cast is unchecked: a part with options must have a style that makes a ComboBox. The
    // texts of the options are worked out once, with the fields as they are now; no binding
    // follows them.
    auto& box = static_cast<ComboBox&>(widget);
    for (const auto& [text, value] : part.options)
      box.addOption(textNow(text, {controller(), &widget, row.get()}, part.place), value);
    if (!part.chosenOption.empty()) box.setCurrentOptionByData(part.chosenOption, true);
  }

  if (!part.choice.empty()) joinChoice(widget, part.choice);
  // Initial values are set before the handlers are connected, so that they raise no change events.
  if (!part.values.empty()) bind(widget, part, row, isSeen);
  // bind() may have turned isSeen off by now. The data of children below a hidden widget is not
  // asked for yet.
  if (!part.children.empty()) buildAll(part.children, widget, row, isSeen && widget.isShown());
  // The color is handed down once the children exist, and again whenever a style is applied.
  if (part.propagatesColor) {
    propagateColor(widget);
    connect(nullptr, widget.styleApplied,
            [](Widget& from, const std::string&, const Record&) { propagateColor(from); });
  }
  if (!part.boxes->conditions.empty()) followStates(widget, part);
  hear(widget, part, row);
  return made;
}

void HtmlPage::joinChoice(Widget& widget, const std::string& name) {
  // One group for each name in the whole page, made when its first member comes.
  Ref<RadioGroup>& group = choices_[name];
  if (!group) group = qn::make<RadioGroup>();
  group->addWidget(widget);
  if (widget.isChecked()) group->selectWidget(&widget, true);
  // This also catches a member that code or a binding has checked, so that the others are
  // unchecked then too.
  connect(group.get(), widget.checkChanged, [group = group.get()](Widget& member, bool isChecked) {
    if (isChecked) group->selectWidget(&member);
  });
}

/// Connects the template's event handlers to the widget's signals.
void HtmlPage::hear(Widget& widget, const PagePart& part, const Ref<RowValues>& row) {
  // Events are connected before assignments, so an onchange handler still finds the old value in
  // the controller's field.
  for (const BoundCode& event : part.events) connectEvent(widget, event, part, *this, row);
  for (const BoundCode& code : part.assignments) connectAssignment(widget, code, part, *this, row);

  if (!part.labelFor.empty())
    connect(nullptr, widget.clicked, [&part, kept = Ref<const PagePart>(&part)](Widget& label, Point point) {
      // Looked up at each click, from the label's parent on, so the field may come later than its
      // label. Without one the click does nothing here.
      if (Widget* meant = label.parent() ? label.parent()->childById(part.labelFor) : nullptr) meant->click(point);
    });
  // Each row remembers its own focused field, but only the one that gets the keys should look focused.
  if (widget.classOf().isA(TextEdit::type()))
    connect(this, widget.focusChanged, [this](Widget& field, bool isFocused, FocusReason) {
      if (!isFocused) return;
      // The new field is noted before the old one is cleared. The signal that clearing raises has
      // isFocused false and returns above.
      const Ref<Widget> before = std::exchange(writtenIn_, Weak<Widget>(&field)).get();
      if (before && before != &field) before->clearFocus();
    });
  if (!part.link.empty())
    connect(nullptr, widget.clicked, [link = part.link](Widget& clicked, Point) { followForeignLink(clicked, link); });
  if (part.passesClicks)
    connect(nullptr, widget.clicked, [](Widget& clicked, Point point) {
      // Phantom widgets in between are skipped. If the next one has no element, the click ends
      // here.
      Widget* around = clicked.parent();
      while (around && around->isPhantom()) around = around->parent();
      if (around && PageElement::of(*around)) around->click(point);
    });
}

void HtmlPage::buildAll(const std::vector<Ref<const PagePart>>& parts, Widget& parent, const Ref<RowValues>& row,
                        bool isSeen) {
  // A ListView whose first part repeats leaves its rows to a ListRepeat, which is given that part
  // alone.
  if (auto* list = dynamic_cast<ListView*>(&parent); list && !parts.empty() && parts[0]->repeat)
    return BindingWatch::the().add(new ListRepeat(*list, *parts[0], *this));
  Ref<Repeat> before;
  std::size_t between = parent.children().size();  // its style may have given it some
  for (const Ref<const PagePart>& part : parts) {
    if (part->script) scripts_.push_back(part);
    if (part->repeat) {
      // A Repeat is told which one stands before it and how many widgets lie between, as the
      // number of rows may change at any time. For a "p", a "*for" and another "p" it gets 1, and
      // counting begins again at 0 behind it.
      before = new Repeat(parent, *part, *this, before, std::exchange(between, 0));
      BindingWatch::the().add(before.get());
    }
    if (!part->style) continue;
    // The difference is taken instead of 1, because a scrolling part adds its bar to the parent as
    // well.
    const std::size_t count = parent.children().size();
    build(*part, &parent, count, row, isSeen);
    between += parent.children().size() - count;
  }
}

/// Sets up the widget's bindings. Visibility comes first, since the data of a hidden element may not be ready.
void HtmlPage::bind(Widget& widget, const PagePart& part, const Ref<RowValues>& row, bool& isSeen) {
  for (const bool isFirst : {true, false}) {
    for (const BoundValue& value : part.values) {
      if (decidesVisibility(value) != isFirst) continue;
      const Ref<Binding> binding = qn::make<Binding>(widget, part, value, *this, row);
      // What decides visibility is looked at even below a hidden parent. The rest waits until it
      // is seen.
      if (isSeen || isFirst) binding->look();
      if (binding->isLasting()) BindingWatch::the().add(binding.get());
    }
    // If the first round has hidden the widget, this turns false and the second round looks at
    // nothing. The reference hands it on to build(), which needs it for the children.
    isSeen = isSeen && widget.isShown();
  }
}

/// Turns a widget that the template did not create into an element of the page.
PageElement& HtmlPage::adopt(Widget& widget) {
  const Ref<PageElement> element = qn::make<PageElement>();
  element->page = Weak<Object>(this);
  // One empty set of facts serves all adopted widgets. It is never freed, as their elements keep a
  // plain pointer to it.
  static const auto* plain = new ElementFacts;
  element->facts = plain;
  element->setRules({});
  widget.setElement(element.get());
  return *element;
}

void HtmlPage::addScrollBar(Widget& area, Widget& parent) {
  const Ref<ScrollBar> bar = Widget::create<ScrollBar>("VerticalScrollBar");
  if (!bar) return;
  adopt(*bar).isBar = true;
  PageElement& element = *PageElement::of(area);
  // Unless the rules keep a bar, it begins hidden, and the container is told the same.
  element.isScrolled = element.rules->keepsBar;
  bar->setVisible(element.isScrolled);
  parent.addChild(bar);
  element.bar = Weak<Widget>(bar.get());
  auto& container = static_cast<ScrollContainer&>(area);
  container.setBarHidden(!element.isScrolled);
  container.setVerticalScrollBar(bar.get());
  // The bar is a child of the parent and not of the area, so it would stay behind without this.
  connect(bar.get(), area.destroyed, [bar = bar.get()] { bar->destroy(); });
}

// Later additions

std::vector<Ref<const PagePart>> HtmlPage::compile(const std::string& markup, const Widget& parent, bool isForeign) {
  // Selectors have to match as if the markup had always stood in its place. The walk goes upwards
  // and inserts at the front, so the outermost element comes first.
  PageCompiler::Surroundings around;
  for (const Widget* w = &parent; w; w = w->parent())
    if (const PageElement* element = PageElement::of(*w))
      around.elements.insert(around.elements.begin(), element->facts);
  around.display = PageLayout::rules(parent).display;
  // Names such as "offer" from the row around the parent may be used in the markup.
  if (const PageElement* element = PageElement::of(parent); element && element->row)
    around.rowNames = *element->row->names;
  if (parent.looks().color != Color()) {
    InheritedStyle inherited;
    inherited.color = parent.looks().color.text();
    around.inherited = std::make_shared<InheritedStyle>(std::move(inherited));
  }
  HtmlNode page = isForeign ? parseForeignHtml(toUtf8(markup)) : parseHtml(mixedToUtf8(markup));
  std::vector<StyleRule> rules;  // the template's and the markup's own, when it has some
  // Foreign markup brings no rules of its own.
  if (!isForeign) HtmlLoader::the().gatherRules(page, template_->source, rules);
  // The template's rules go first, so that the markup's own count as later ones. Without own rules
  // the template's set is used as it is, uncopied.
  if (!rules.empty()) rules.insert(rules.begin(), template_->rules->begin(), template_->rules->end());
  PageCompiler compiler(rules.empty() ? *template_->rules : rules,
                        {template_->source, controllerName(controller()), isForeign, true});
  // The names known so far go through the compiler and back, so that the next check covers the new
  // markup too.
  compiler.names() = template_->names;
  auto parts = compiler.compile(page.children, around);
  template_->names = std::move(compiler.names());
  return parts;
}

Ref<Widget> HtmlPage::insert(const std::string& markup, Widget& parent, std::size_t position) {
  CallStack stack;
  const CodeOwnerScope code(controller());
  const PageElement* element = PageElement::of(parent);
  Ref<Widget> top;
  for (const Ref<const PagePart>& part : compile(markup, parent, false)) {
    if (part->script) scripts_.push_back(part);
    if (!part->style) continue;
    // Parts follow each other from the position on. They share the parent's row, so a list's item
    // is known in them.
    const Ref<Widget> made = build(*part, &parent, position++, element ? element->row : nullptr, parent.isVisible());
    if (!top) top = made;
  }
  // As in start(): scripts first, then the names, then the bindings.
  runScripts();
  template_->names.check(controller());
  BindingWatch::the().update();
  return top;
}

void HtmlPage::show(const std::string& foreignMarkup, Widget& in) {
  CallStack stack;
  in.destroyChildren();
  in.setText({});
  // compile() reads the elements around the markup, so a widget that no template has made needs
  // one first.
  if (!PageElement::of(in)) adopt(in);
  in.setLayout(PageLayout::the());
  buildAll(compile(foreignMarkup, in, true), in, nullptr, true);
}

}  // namespace qn
