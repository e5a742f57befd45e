/*
 * Finds templates and style sheets, compiles them and makes pages from the result. load reads a
 * file and hands its text to loadText, which keeps one compiled template per source and calls
 * compile only when that one no longer fits. compile joins the global rules with those that
 * gatherRules finds in the page, then lets PageCompiler make the parts. Failures to load end in
 * Widget::fail and a null page, while a missing style sheet gives only a warning.
 */
#include "engine/html/html_loader.h"

#include "engine/html/html_node.h"
#include "engine/html/page_compiler.h"
#include "engine/html/scroll_container.h"
#include "engine/system/files.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/layout_loader.h"

namespace qn {

namespace {

/// What scripts can do with any widget.
void publishOperations() {
  Class& widget = Widget::type();
  widget.setField("findFirst", toCallable([](Widget& w, std::string selector) { return findFirst(w, selector); }));
  widget.setField("findAll", toCallable([](Widget& w, std::string selector) { return findAll(w, selector); }));
  widget.setField("isFromHtml", toCallable([](Widget& w) { return PageElement::of(w) != nullptr; }));
  widget.setField("insertMarkup", toCallable([](Widget& w, std::size_t place, std::string markup) {
                    HtmlPage* page = HtmlPage::of(w);
                    // Scripts count places from 1 and insert counts from 0: 3 becomes 2, and both
                    // 0 and 1 become 0. Taking the maximum first keeps the unsigned number from
                    // wrapping round.
                    return page ? page->insert(markup, w, std::max<std::size_t>(place, 1) - 1) : nullptr;
                  }));
  widget.setField("setHtml", toCallable([](Widget& w, std::string foreignMarkup) {
                    if (HtmlPage* page = HtmlPage::of(w)) page->show(foreignMarkup, w);
                  }));
}

}  // namespace

HtmlLoader& HtmlLoader::the() {
  // The registrations run once, on the first use of the loader and before it exists, so widgets
  // have these operations only from then on.
  static const Ref<HtmlLoader> loader = [] {
    addWidgetClass(ScrollContainer::type());
    publishOperations();
    return qn::make<HtmlLoader>();
  }();
  return *loader;
}

Class& HtmlLoader::type() {
  static Class c = Class::of<HtmlLoader>("HtmlLoader", Object::type());
  return c;
}

std::vector<StyleRule> HtmlLoader::rulesOf(const std::string& path, const std::string& source) const {
  const std::string file = Files::the().resolve(path, ".css");
  const auto text = file.empty() ? std::nullopt : Files::the().read(file);
  if (text) return parseStyleSheet(*text, file);
  warning("{}: there is no style sheet {}", source, path);
  return {};
}

void HtmlLoader::addGlobalStyleSheet(std::string_view path) {
  std::ranges::move(rulesOf(std::string(path), "html"), std::back_inserter(global_));
  // Each compiled template holds its own copy of the global rules, so those made before this sheet
  // would lack it.
  templates_.clear();
}

Ref<HtmlPage> HtmlLoader::load(std::string_view path, Object* controller, Widget* parent) {
  const CodeOwnerScope code(controller);
  const std::string file = Files::the().resolve(path, ".html");
  const auto text = file.empty() ? std::nullopt : Files::the().read(file);
  if (!text) {
    Widget::fail("There is no template " + std::string(path) + ".");
    return nullptr;
  }
  return loadText(*text, file, controller, parent);
}

Ref<HtmlPage> HtmlLoader::loadText(const std::string& text, const std::string& source, Object* controller,
                                   Widget* parent) {
  const CodeOwnerScope code(controller);
  try {
    Known& known = templates_[source];
    // If compile throws, the entry is not assigned and keeps its former state, so the next call
    // with this text tries again.
    if (!known.made || known.text != text || known.madeIn != LayoutLoader::the().generation())
      known = {text, compile(text, source, controller), LayoutLoader::the().generation()};
    // This reference keeps the template alive even if the entry is replaced or cleared while the
    // page is being made.
    const Ref<const PageTemplate> made = known.made;
    if (Ref<HtmlPage> page = HtmlPage::make(made, controller, parent)) return page;
    Widget::fail(source + " has nothing to show.");
  } catch (const std::exception& failure) {
    Widget::fail(source + ": " + failure.what());
  }
  return nullptr;
}

// Walks depth first, so rules are appended in the order of the document, with a linked sheet in
// the place of its link.
void HtmlLoader::gatherRules(const HtmlNode& in, const std::string& source, std::vector<StyleRule>& rules) const {
  for (const HtmlNode& node : in.children) {
    std::vector<StyleRule> more;
    if (node.tag == "style") more = parseStyleSheet(node.text, source, node.line);
    if (const std::string* file = node.attribute("href"); file && node.tag == "link") more = rulesOf(*file, source);
    std::ranges::move(more, std::back_inserter(rules));
    gatherRules(node, source, rules);
  }
}

Ref<const PageTemplate> HtmlLoader::compile(const std::string& text, const std::string& source,
                                            const Object* controller) const {
  const HtmlNode page = parseHtml(text);
  // A copy, so that the rules of this page stay out of global_. The global ones come first in it.
  auto rules = std::make_shared<std::vector<StyleRule>>(global_);
  gatherRules(page, source, *rules);

  const Ref<PageTemplate> made = qn::make<PageTemplate>();
  // The compiler gets the bare file name: "/bench.html" gives "bench.html", and a source without a
  // slash is used whole.
  const std::size_t slash = source.rfind('/');
  PageCompiler compiler(*rules,
                        {source.substr(slash == source.npos ? 0 : slash + 1), controllerName(controller), false});
  made->source = source;
  made->parts = compiler.compile(page.children, {});
  made->names = std::move(compiler.names());
  // Only the pointer moves; the vector stays where it is, so references to its rules remain valid.
  made->rules = std::move(rules);
  return made;
}

}  // namespace qn
