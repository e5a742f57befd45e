/*
 * Turns ".qnui" text into styles, and styles into widgets. A text is parsed into markup nodes, its
 * variables are filled in, and its style nodes are registered as definitions; a definition or a
 * layout's main node becomes a Style only when somebody asks for it, and that Style then makes the
 * widgets. What is made is kept with the generation it was made in, and is made anew once the
 * counter has moved on. A fault in one line goes to skip() and costs that line, while a fault of a
 * whole style or layout is thrown, and most of the outer functions turn it into Widget::failure().
 */
#include "engine/toolkit/layout_loader.h"

#include <algorithm>

#include "engine/base/scoped_flag.h"
#include "engine/graphics/source_line_scope.h"
#include "engine/system/files.h"
#include "engine/toolkit/classes.h"

namespace qn {

namespace {

const std::string kExtension = ".qnui";
// The bound for all guards alive at once, whether they stand for nested lines or for script
// classes that ask for each other.
constexpr int kDeepest = 100;

/// A text, and not the name of a file.
bool isText(std::string_view pathOrText) { return pathOrText.find('\n') != pathOrText.npos; }

std::string placeOf(const StyleOrigin& origin, const MarkupNode& node) {
  return origin.file + ":" + std::to_string(node.line);
}

/// "Name < Base".
std::pair<std::string, std::string> namesOf(const MarkupNode& node) {
  // "Card < UIWidget" gives {"Card", "UIWidget"}; without the sign the second name is empty.
  const std::size_t sign = node.tag.find('<');
  if (sign == node.tag.npos) return {std::string(trim(node.tag)), {}};
  return {std::string(trim(std::string_view(node.tag).substr(0, sign))),
          std::string(trim(std::string_view(node.tag).substr(sign + 1)))};
}

/// Bounds how deep a file can nest widgets, whatever it holds.
class RecursionGuard {
 public:
  // Throws before it counts: a constructor that throws gets no destructor call, so the depth stays
  // right for the next guard.
  RecursionGuard() {
    if (depth_ == kDeepest) throw std::runtime_error("widgets are nested too deeply");
    ++depth_;
  }
  ~RecursionGuard() { --depth_; }

 private:
  static inline int depth_ = 0;
};

/// The first line that a tab seems to nest under another one; 0 for none.
int tabbedLine(const MarkupNode& file, std::string_view text) {
  // Spares the split for texts in which no line starts with a tab.
  if (!text.starts_with('\t') && text.find("\n\t") == text.npos) return 0;
  const std::vector<std::string_view> lines = split(text, '\n');
  // Only top-level nodes matter: a line that was meant to be nested but starts with a tab has
  // ended up here, beside its parent. Lines count from 1, hence the subtraction.
  for (const MarkupNode& node : file.children)
    if (lines[static_cast<std::size_t>(node.line - 1)].starts_with('\t')) return node.line;
  return 0;
}

// The values of these tags are left exactly as written, so "var(" inside them is not taken for a
// variable.
bool isCode(std::string_view tag) { return tag.starts_with('@') || tag.starts_with('!'); }

bool isStyle(const MarkupNode& node) { return !node.isProperty && node.tag.find('<') != node.tag.npos; }

}  // namespace

LayoutLoader& LayoutLoader::the() {
  static Ref<LayoutLoader> loader = qn::make<LayoutLoader>();
  return *loader;
}

Class& LayoutLoader::type() {
  static Class c = Class::of<LayoutLoader>("LayoutLoader", Object::type());
  return c;
}

// Styles

bool LayoutLoader::importStyle(std::string_view pathOrText) {
  // A bare text keeps the source "text", which define() never takes for a file that is read again.
  std::string source = "text", text(pathOrText);
  if (!isText(pathOrText)) {
    source = Files::the().resolve(pathOrText, kExtension);
    auto content = source.empty() ? std::nullopt : Files::the().read(source);
    if (!content) {
      Widget::fail("There is no style file " + std::string(pathOrText) + ".");
      return false;
    }
    text = *std::move(content);
  }
  MarkupNode file = parse(text, source);
  // All variables are taken in before anything is filled in, so a style may use one that stands
  // further down in its file.
  for (const MarkupNode& node : file.children) {
    if (!node.isProperty) continue;
    const auto [known, isNew] = variables_.try_emplace(node.tag, node.value);
    if (isNew || known->second == node.value) continue;  // nothing was made with another value
    // Definitions that were filled in earlier keep the old value in their nodes. The new
    // generation makes layouts be read anew, and these do get the new one.
    known->second = node.value;
    ++generation_;
  }
  fillIn(file, source);
  // The weak reference to the running code lets find() and define() notice later that the module
  // is gone.
  define(file, {Weak<Object>(CodeOwnerScope::code()), source});
  return true;
}

// Each round replaces the first "var(" from the start of the text, so a value may itself refer to
// a variable: with a = "var(b)" and b = "#231f1a", "var(a)" becomes "var(b)" and then "#231f1a".
// The bound of 100 rounds ends variables that refer to each other in a circle. A reference without
// its closing bracket ends the search and stays as it is.
std::string LayoutLoader::filledIn(std::string text, std::vector<std::string>& unknown) const {
  for (int count = 0; count < 100; ++count) {
    const std::size_t begin = text.find("var(");
    const std::size_t end = begin == text.npos ? begin : text.find(')', begin);
    if (end == text.npos) break;
    // In "x var(a)" begin is 2 and end is 7: the name is the 1 character from 6 on, and 6
    // characters are replaced.
    const std::string name(trim(std::string_view(text).substr(begin + 4, end - begin - 4)));
    auto variable = variables_.find(name);
    if (variable == variables_.end()) unknown.push_back(name);
    // An unknown name leaves nothing behind; otherwise the next round would find the same
    // reference again.
    text.replace(begin, end + 1 - begin, variable == variables_.end() ? std::string() : variable->second);
  }
  return text;
}

// Works on the node and everything below it. An unknown variable is reported with its line, and
// the line stays in use without it.
void LayoutLoader::fillIn(MarkupNode& node, const std::string& source) const {
  std::vector<std::string> unknown;
  if (!isCode(node.tag)) node.value = filledIn(std::move(node.value), unknown);
  for (const std::string& name : unknown)
    skip(fmt::format("{}:{}: there is no variable \"{}\"", source, node.line, name));
  for (MarkupNode& child : node.children) fillIn(child, source);
}

// A tab is only reported; the nodes are returned as the parser understood them.
MarkupNode LayoutLoader::parse(std::string_view text, const std::string& source) const {
  MarkupNode file = parseMarkup(text);
  if (const int line = tabbedLine(file, text))
    skip(fmt::format("{}:{}: a tab does not indent a line, only spaces do", source, line));
  return file;
}

// While a preview is under way its list takes the message, otherwise the log does.
void LayoutLoader::skip(std::string why) const {
  if (skipped_)
    skipped_->push_back(std::move(why));
  else
    warning("{}", why);
}

// The value as it was written: references to other variables in it are not replaced, which is the
// work of filledIn().
std::optional<std::string> LayoutLoader::variable(const std::string& name) const {
  auto found = variables_.find(name);
  return found == variables_.end() ? std::nullopt : std::optional(found->second);
}

// Passes over variables and plain widgets, so a layout can hold styles beside its main widget.
void LayoutLoader::define(const MarkupNode& file, const StyleOrigin& origin) {
  for (const MarkupNode& node : file.children) {
    if (!isStyle(node)) continue;
    auto [name, base] = namesOf(node);
    // What is made already can only depend on a name that has been defined or looked for.
    if (definitions_.contains(name)) ++generation_;
    auto& known = definitions_[name];
    // Read again, a file's styles replace themselves; those of modules that are gone go too.
    std::erase_if(known, [&](const auto& definition) {
      // make() still holds a reference to such a definition, so erasing it would pull it away in
      // the middle of the work.
      if (definition->isBeingMade) return false;  // by a script's class that reads its styles only now
      const StyleOrigin& other = definition->origin;
      // The second case needs the same file and the same code. Styles from bare texts all share
      // the source "text" and therefore do not replace each other; the later one simply wins in
      // find().
      return (other.code.wasSet() && !other.code) ||
             (other.file == origin.file && other.file != "text" && other.code.get() == origin.code.get());
    });
    // The order in the list is the order of import, on which find() relies. Each definition has
    // its own allocation, so references to it survive when the list grows.
    known.push_back(std::make_unique<Definition>(Definition{name, base, node, origin, {}, 0, false}));
  }
}

/// The last one that this code has imported, else the last one of all; before another one when a style refines one of
/// its own name.
LayoutLoader::Definition* LayoutLoader::find(std::string_view name, const Object* code, const Definition* before) {
  const auto found = definitions_.try_emplace(std::string(name)).first;  // so that define() knows of the search
  Definition* last = nullptr;
  Definition* own = nullptr;
  // Stopping at `before` leaves only earlier definitions. Those of an ended module are passed over
  // here, since define() erases them only when their name is defined again.
  for (const auto& definition : found->second) {
    if (definition.get() == before) break;
    const Weak<Object>& definer = definition->origin.code;
    if (definer.wasSet() && !definer) continue;
    last = definition.get();
    if (code && definer.get() == code) own = last;
  }
  return own ? own : last;
}

Ref<const Style> LayoutLoader::style(std::string_view name) { return styleFor(name, CodeOwnerScope::code()); }

// A definition goes before a class of the same name, and a built-in class before one from a
// script; the script is asked last.
Ref<const Style> LayoutLoader::styleFor(std::string_view name, const Object* code, const Definition* before) {
  if (Definition* definition = find(name, code, before)) return make(*definition);
  if (Class* type = widgetClass(name)) return Style::ofClass(*type);
  const RecursionGuard nesting;  // a script's `create` may ask for its own class
  if (Ref<const Style> scripted = Style::ofScriptClass(std::string(name))) return scripted;
  throw std::runtime_error("there is no style \"" + std::string(name) + "\"");
}

Ref<const Style> LayoutLoader::make(Definition& definition) {
  if (definition.made && definition.madeIn == generation_) return definition.made;
  const std::string place = placeOf(definition.origin, definition.node);
  // With "A < B" and "B < A", making A asks for B, which asks for A again and ends here; each
  // level then puts its own place before the message. A style that has itself as a child also ends
  // here, but the loop over its lines catches that, so it only loses the child.
  if (definition.isBeingMade) throw std::runtime_error(place + ": style \"" + definition.name + "\" contains itself");
  const ScopedFlag making(definition.isBeingMade);

  const Object* code = definition.origin.code.get();
  Ref<const Style> base;
  try {
    // The base is looked up for the module that wrote the style, not for the one that uses it now.
    // In "Button < Button" the search stops before this definition and finds the earlier one.
    base = styleFor(definition.base, code, definition.base == definition.name ? &definition : nullptr);
  } catch (const std::exception& failure) {
    throw std::runtime_error(place + ": " + failure.what());
  }
  // A style named after a class is that class's default style.
  Class* own = widgetClass(definition.name);
  // The class of the style's own name counts only when it derives from the base's class; otherwise
  // the widgets are of the base's class.
  Class& type = own && own->isA(base->type()) ? *own : base->type();
  if (&type != &base->type()) {
    const Ref<const Style> plain = Style::ofClass(type);
    // Only a base without a name gives way to the class's own style. A named one remains the base,
    // though the type is narrower.
    if (base->name().empty()) base = plain;
  }
  definition.made = make(definition.node, *base, type, definition.name, definition.origin);
  definition.madeIn = generation_;
  return definition.made;
}

Ref<const Style> LayoutLoader::make(const MarkupNode& node, const Style& base, Class& type, std::string name,
                                    const StyleOrigin& origin) {
  Ref<Style> style = new Style(base, type, std::move(name), placeOf(origin, node));
  // A doubtful attribute is reported and used all the same; only one that throws is left out.
  const auto read = [&](const MarkupNode& line) {
    Attribute attribute(line, type, origin);
    if (!attribute.doubt().empty()) skip(placeOf(origin, line) + ": " + attribute.doubt());
    return attribute;
  };
  for (const MarkupNode& line : node.children) {
    const SourceLineScope place(origin.file, line.line);
    try {
      if (!line.isProperty) {
        if (isStyle(line)) throw std::runtime_error("a style cannot be defined inside a widget");
        // Held while the child's own lines are read, so nested lines add up. The 101st guard
        // throws, and the handler below leaves out just that child.
        const RecursionGuard nesting;
        const Ref<const Style> child = styleFor(line.tag, origin.code.get());
        style->addChild(make(line, *child, child->type(), std::string(trim(line.tag)), origin));
      } else if (line.tag.starts_with('$')) {
        // A condition that cannot be read costs the whole block, while a bad entry inside costs
        // only itself, because it has its own handler.
        const auto condition = Style::Condition::parse(std::string_view(line.tag).substr(1));
        for (const MarkupNode& entry : line.children) {
          const SourceLineScope place(origin.file, entry.line);
          try {
            style->add(condition, read(entry));
          } catch (const std::exception& failure) {
            skip(placeOf(origin, entry) + ": " + failure.what());
          }
        }
      } else {
        style->add(read(line));
      }
    } catch (const std::exception& failure) {
      skip(placeOf(origin, line) + ": " + failure.what());
    }
  }
  style->finish();
  for (std::string& fault : style->lostAnchors(base)) skip(std::move(fault));
  return style;
}

// Makes the style if it is not ready yet. A failure ends here, without touching Widget::failure().
std::string LayoutLoader::styleClass(std::string_view styleName) {
  try {
    return style(styleName)->className();
  } catch (const std::exception&) {
    return {};
  }
}

// Layouts

Ref<Widget> LayoutLoader::load(std::string_view path, Widget* parent) {
  const std::string file = Files::the().resolve(path, kExtension);
  auto text = file.empty() ? std::nullopt : Files::the().read(file);
  if (!text) return Widget::fail("There is no layout " + std::string(path) + ".");
  // The resolved path goes along as the source: it names the file in messages and is the key under
  // which the layout is kept.
  return loadText(*text, parent, file);
}

// A text of styles alone still registers them, but counts as a failure here because there is no
// widget to return.
Ref<Widget> LayoutLoader::loadText(std::string_view text, Widget* parent, const std::string& source) {
  CallStack stack;
  try {
    const Ref<const Style> layout = layoutOf(std::string(text), source);
    if (layout) return layout->make(parent);
    return Widget::fail(source + " has no main widget.");
  } catch (const std::exception& failure) {
    return Widget::fail(failure.what());
  }
}

LayoutLoader::Preview LayoutLoader::preview(std::string text, Widget& parent, const std::string& source) {
  CallStack stack;
  Preview preview;
  // The faults of a style show when it is made.
  const auto tryStyle = [&](const std::string& name) {
    try {
      style(name);
    } catch (const std::exception& failure) {
      preview.skipped.emplace_back(failure.what());
    }
  };
  // The earlier target is kept and put back below. Failures are caught in between, so the list of
  // this call is not left behind in skipped_.
  auto* const before = std::exchange(skipped_, &preview.skipped);
  try {
    // Without this an unchanged text would come from the cache, and its skipped lines would not be
    // told again.
    layouts_.erase(source);
    if (const Ref<const Style> layout = layoutOf(text, source))
      preview.widget = layout->make(&parent);
    else
      for (const MarkupNode& node : parseMarkup(text).children)
        if (isStyle(node)) tryStyle(namesOf(node).first);
  } catch (const std::exception& failure) {
    preview.failure = failure.what();
  }
  skipped_ = before;
  return preview;
}

Ref<const Style> LayoutLoader::layoutOf(std::string text, const std::string& source) {
  Object* code = CodeOwnerScope::code();
  Layout& known = layouts_[source];
  // The code belongs to the check because the same style name can mean different things to two
  // modules. A hit also avoids define(), which would replace the file's styles and make everything
  // else out of date.
  if (known.made && known.madeIn == generation_ && known.text == text && known.origin.code.get() == code)
    return known.made;
  MarkupNode file = parse(text, source);
  fillIn(file, source);
  const StyleOrigin origin{Weak<Object>(code), source};
  if (std::ranges::any_of(file.children, isStyle)) define(file, origin);
  auto main =
      std::ranges::find_if(file.children, [](const MarkupNode& node) { return !node.isProperty && !isStyle(node); });
  // Its styles are registered by now, but nothing is kept for the layout, so the next call reads
  // the text again.
  if (main == file.children.end()) return nullptr;
  Ref<const Style> base;
  try {
    base = styleFor(main->tag, code);
  } catch (const std::exception& failure) {
    throw std::runtime_error(placeOf(origin, *main) + ": " + failure.what());
  }
  const Ref<const Style> made = make(*main, *base, base->type(), std::string(trim(main->tag)), origin);
  // Looked up again rather than written through `known`, since preview() can erase entries. The
  // generation is read only now because define() may have raised it above.
  layouts_[source] = {std::move(text), origin, made, generation_};
  return made;
}

// Widgets by style

namespace {

// A later success does not clear it, so it tells something only right after a call that failed.
std::string lastFailure;

// A value without a reference is returned as it is, with its type; only a filled one becomes text.
// Unlike in a file, an unknown variable throws here.
Value withVariables(std::string_view name, const Value& value) {
  if (isCode(name) || value.text().find("var(") == std::string::npos) return value;
  std::vector<std::string> unknown;
  std::string text = LayoutLoader::the().filledIn(value.text(), unknown);
  if (!unknown.empty()) throw std::runtime_error("there is no variable \"" + unknown[0] + "\"");
  return text;
}

}  // namespace

const std::string& Widget::failure() { return lastFailure; }

// Returns none, so that callers can write `return fail(...)`.
Ref<Widget> Widget::fail(std::string reason) {
  error("{}", reason);
  lastFailure = std::move(reason);
  return nullptr;
}

Ref<Widget> Widget::create(std::string_view styleName, Widget* parent) {
  try {
    return LayoutLoader::the().style(styleName)->make(parent);
  } catch (const std::exception& failure) {
    return fail(failure.what());
  }
}

// For callers that cannot do without the widget: failures are thrown instead of being turned into
// an empty result.
Ref<Widget> Widget::createNeeded(std::string_view styleName, Widget* parent) {
  Ref<Widget> made = LayoutLoader::the().style(styleName)->make(parent);
  // Its parent has ended, or a handler has ended it: the caller could not go on with it.
  if (made->isDestroyed() || (parent && !made->parent()))
    throw std::runtime_error("a " + std::string(styleName) + " has been destroyed while it was made");
  return made;
}

bool Widget::applyStyle(std::string_view styleName) {
  try {
    LayoutLoader::the().style(styleName)->dress(*this);
    return true;
  } catch (const std::exception& failure) {
    fail(failure.what());
    return false;
  }
}

// Plain attributes are set one after another. If one throws, the earlier ones stay set and the
// notice at the end is not sent.
void Widget::applyAttributes(const Record& attributes) {
  CallStack stack;
  Record applied;
  for (const auto& [name, value] : attributes) {
    if (!name.starts_with('$')) {
      const Attribute attribute(name, withVariables(name, value), classOf());
      attribute.set(*this);
      applied.set(attribute.name(), attribute.value());
      continue;
    }
    // A widget with its own state blocks gets an anonymous style.
    std::vector<Attribute> changes;
    // All entries are converted before a style is built, so a bad one leaves the widget's style as
    // it was.
    for (const auto& [changed, to] : fromValue<Record>(value))
      changes.emplace_back(changed, withVariables(changed, to), classOf());
    // Builds on the style the widget has now, so a second block adds to the first one. Name and
    // source stay those of the base.
    const Ref<const Style> base = style_ ? style_ : Style::ofClass(classOf());
    const Ref<Style> style = new Style(*base, classOf(), base->name(), base->source());
    style->addState(std::string_view(name).substr(1), changes);
    style->finish();
    style_ = style;
    style->refresh(*this);
  }
  // State blocks are not part of the record; when there was nothing else, nobody is notified.
  if (applied.isEmpty()) return;
  onStyleApply(styleName(), applied);
  styleApplied(*this, styleName(), applied);
}

}  // namespace qn
