/*
 * Turns one line of a style, or one named value from code, into an Attribute that can be set on
 * many widgets. The constructors do the costly work once: they read the name's prefix, compile
 * code, look up the member and convert text, and they throw when the line makes no sense. What
 * they find is kept as a kind, and set() switches on it to write a member or field, or to change
 * anchors or layout. An expression is the exception, being evaluated anew for each widget.
 */
#include "engine/toolkit/attribute.h"

#include <unordered_map>

#include "engine/script/script_host.h"
#include "engine/system/files.h"

namespace qn {

// Drops each dash and raises the letter after it: "image-source" becomes "imageSource". Names
// without a dash stay as they are.
std::string memberName(std::string_view name) {
  std::string member;
  bool isNext = false;
  for (char c : name) {
    if (c == '-') {
      isNext = true;
      continue;
    }
    // The exchange clears the flag as it is read, so just one letter is raised for each dash.
    member += std::exchange(isNext, false) ? toUpper({&c, 1})[0] : c;
  }
  return member;
}

namespace {

AnchorEdge edgeNamed(std::string_view name) {
  constexpr std::pair<std::string_view, AnchorEdge> edges[] = {{"top", AnchorEdge::Top},
                                                               {"bottom", AnchorEdge::Bottom},
                                                               {"left", AnchorEdge::Left},
                                                               {"right", AnchorEdge::Right},
                                                               {"none", AnchorEdge::None},
                                                               {"verticalCenter", AnchorEdge::VerticalCenter},
                                                               {"horizontalCenter", AnchorEdge::HorizontalCenter}};
  for (auto [known, edge] : edges)
    if (known == name) return edge;
  throw std::runtime_error("there is no edge \"" + std::string(name) + "\"");
}

// True for the edges that fix a horizontal position. readAnchor compares two edges by it, so that
// a left side is never tied to a top.
bool isUpright(AnchorEdge edge) {
  return edge == AnchorEdge::Left || edge == AnchorEdge::Right || edge == AnchorEdge::HorizontalCenter;
}

/// The environment of a module's layout code: the module's own names, then the globals. A script set stores its sandbox
/// in the field that caches this table.
Value environmentOf(Object* code) {
  if (!code) return {};
  const Name kept("layoutNames");
  if (const Value& known = code->field(kept); !known.isNone()) return known;
  // Compiled once and shared by all modules; each call builds a table for the module passed in.
  // The test against nil lets a module's own false hide a global of the same name. Layout code
  // that assigns a new name writes to this table, not to the module or the globals.
  static const Ref<Callable> make =
      ScriptHost::the()
          .compile(
              "return setmetatable({}, {__index = function(_, name) "
              "local own = module[name] if own ~= nil then return own end return _G[name] end})",
              "layout", {"module"})
          .function;
  const Value module(code);
  const Value names = make->call({&module, 1});
  code->setField(kept, names);
  return names;
}

// An expression sees only "self", while a handler also gets up to three arguments from its caller.
// The file and line serve as the name of the chunk, so that script errors point at the style.
Ref<Callable> compile(const MarkupNode& line, const StyleOrigin& origin, bool isExpression) {
  const std::string place = origin.file + ":" + std::to_string(line.line);
  const Value names = environmentOf(origin.code.get());
  auto compiled = isExpression
                      ? ScriptHost::the().compileExpression(line.value, place, {"self"}, names)
                      : ScriptHost::the().compile(line.value, place, {"self", "value", "second", "third"}, names);
  if (!compiled.function) throw std::runtime_error(compiled.error);
  return compiled.function;
}

/// A relative path means the folder of the style's own module, whoever's code makes the widget.
std::string picturePath(const std::string& path, const StyleOrigin& origin) {
  if (path.empty() || path.starts_with('/') || !origin.code) return path;
  // Makes the style's module the current code while the path is resolved, which is what gives a
  // relative path its folder.
  const CodeOwnerScope code(origin.code.get());
  const std::string file = Files::the().resolve(path, ".png");
  // The ending was added only for the lookup and is cut off again. A result without it leaves the
  // path as it was written.
  return file.ends_with(".png") ? file.substr(0, file.rfind('.')) : path;
}

/// The described names, which a layout can misspell.
const std::vector<std::string>& writableNames(const Class& type) {
  static auto* byClass = new std::unordered_map<const Class*, std::vector<std::string>>;
  // The names are gathered only at the first question about a class, walking up through its bases.
  // The returned reference stays good as the map grows, because its nodes do not move.
  const auto [known, isNew] = byClass->try_emplace(&type);
  for (const Class* c = &type; c && isNew; c = c->base())
    for (Name name : c->names())
      if (const Member* member = c->find(name); member->canWrite()) known->second.push_back(name.text());
  return known->second;
}

/// One letter is wrong, missing or too many, or two neighbours have changed places. With another last letter, as "slots"
/// beside "slot", it is a name of its own, and so is a short one.
bool isMisspelt(std::string_view name, std::string_view meant) {
  constexpr std::size_t kShortest = 5;
  // From here on name is the shorter one, so a missing letter and an extra letter are the same
  // case.
  if (name.size() > meant.size()) std::swap(name, meant);
  if (name.size() < kShortest || meant.size() - name.size() > 1) return false;
  std::size_t at = 0;
  while (at < name.size() && name[at] == meant[at]) ++at;
  // Rejects equal names and those that differ only in the last letter: "images" beside "image"
  // stops at 5, and 6 is the longer length.
  if (at + 1 >= meant.size()) return false;
  // Skips the extra letter and compares the rest: "heigt" and "height" part at 4, and "t" equals
  // "t".
  if (name.size() < meant.size()) return name.substr(at) == meant.substr(at + 1);
  // First one wrong letter, then a swap: "widht" and "width" part at 3, where "h" and "t" stand
  // crosswise and nothing is left after them.
  const std::string_view rest = name.substr(at + 1), meantRest = meant.substr(at + 1);
  return rest == meantRest || (!rest.empty() && name[at] == meant[at + 1] && name[at + 1] == meant[at] &&
                               rest.substr(1) == meantRest.substr(1));
}

// Lets "layout: grid" and a layout block with lines below it be read alike: the value on the line
// itself becomes the entry "type".
Record entriesOf(const MarkupNode& node) {
  Record entries;
  if (!node.value.empty()) entries.set("type", node.value);
  for (const MarkupNode& line : node.children)
    if (line.isProperty) entries.set(line.tag, line.value);
  return entries;
}

}  // namespace

Attribute::Attribute(const MarkupNode& line, const Class& type, const StyleOrigin& origin)
    : name_(line.tag), value_(line.value) {
  if (name_.starts_with('@')) {
    // The prefix has to go before find() turns the name into a member. The value is already a
    // function by then, so find() does not try to convert it as text.
    name_.erase(0, 1);
    value_ = Value(compile(line, origin, false));
    find(type);
  } else if (name_.starts_with('!')) {
    name_.erase(0, 1);
    code_ = compile(line, origin, true);
    find(type);
    // Set after find(), which chooses a kind and sharing for a plain value and would overwrite
    // these.
    kind_ = Kind::Expression;
    isShared_ = false;
  } else if (name_ == "layout") {
    readLayout(entriesOf(line));
  } else {
    if (name_.ends_with("-source")) value_ = picturePath(line.value, origin);
    find(type);
    const bool isColor = name_ == "color" || name_.ends_with("-color") || name_.starts_with("border-color");
    // Only a property is checked; a field may hold any text, since the class does not say what it
    // is for.
    if (isColor && kind_ == Kind::Property && !Color::isColor(line.value))
      throw std::runtime_error("there is no colour \"" + line.value + "\"");
    // A name that the class does not describe may be a script's own field, so a likely misspelling
    // is only noted as a doubt and does not throw.
    if (kind_ != Kind::Field) return;
    for (const std::string& meant : writableNames(type))
      if (isMisspelt(field_.text(), meant)) doubt_ = "there is no \"" + field_.text() + "\"; \"" + meant + "\" is meant?";
  }
}

Attribute::Attribute(const std::string& name, const Value& value, const Class& type)
    : name_(name), value_(value.plain()) {
  if (name_.starts_with('!') || name_.starts_with('@')) {
    // Code is compiled the same way as in a style, so the entry is dressed up as a line and passed
    // to the other constructor, with the currently running code as its module.
    MarkupNode line;
    line.tag = name;
    line.value = value.text();
    *this = Attribute(line, type, {Weak<Object>(CodeOwnerScope::code()), "attributes"});
  } else if (name_ == "layout") {
    // A plain value such as "grid" is taken as the layout's type.
    readLayout(value_.isRecord() ? value_.record() : Record{{"type", value_}});
  } else {
    find(type);
  }
}

void Attribute::find(const Class& type) {
  if (name_.starts_with("anchors.")) return readAnchor();
  field_ = Name(memberName(name_));
  member_ = type.find(field_);
  if (member_ && member_->canWrite()) {
    kind_ = Kind::Property;
    // Shared means that the member is Widget's own and not redefined by the class, so write() may
    // use it on any widget without another lookup.
    isShared_ = member_->isProperty() && Widget::type().find(field_) == member_;
    return;
  }
  // A property that can only be read is an error, but a method of that name is not: the value then
  // goes into a field.
  if (member_ && member_->isProperty()) throw std::runtime_error("\"" + name_ + "\" cannot be set");
  // A null member is how write() recognises a field.
  member_ = nullptr;
  kind_ = Kind::Field;
  // A tooltip is always a text: "[Ctrl+F]" is no list.
  if (value_.isText() && !name_.ends_with("tooltip")) value_ = typed(value_.text());
}

void Attribute::readAnchor() {
  isShared_ = true;
  const std::string_view edge = std::string_view(name_).substr(8);
  const std::string_view target = trim(value_.text());
  if (edge == "fill" || edge == "centerIn") {
    kind_ = edge == "fill" ? Kind::Fill : Kind::CenterIn;
    // For these two the whole value names the target widget, without an edge.
    field_ = Name(target);
    return;
  }
  kind_ = Kind::Anchor;
  edge_ = edgeNamed(edge);
  // The field name stays empty, which set() takes as the order to remove this anchor.
  if (target == "none") return;
  // Splits at the last dot: "prev.bottom" gives the widget "prev" and the edge Bottom.
  const std::size_t point = target.rfind('.');
  if (point == target.npos) throw std::runtime_error("\"" + std::string(target) + "\" names no edge");
  field_ = Name(target.substr(0, point));
  targetEdge_ = edgeNamed(target.substr(point + 1));
  if (isUpright(edge_) != isUpright(targetEdge_))
    throw std::runtime_error("an upright edge cannot be tied to a level one");
}

void Attribute::readLayout(const Record& entries) {
  kind_ = Kind::Layout;
  isShared_ = true;
  auto layout = std::make_shared<BoxLayout>();
  bool isAnchored = false;
  for (const auto& [name, given] : entries) {
    const std::string text = given.asText();
    // Worked out for every entry, though only some use it. Text that is no number counts as 0, and
    // the bounds keep the value well inside an int.
    const int number =
        static_cast<int>(std::clamp<std::int64_t>(roundToWhole(toNumber(text).value_or(0)), -100'000, 100'000));
    if (name == "type") {
      if (text == "verticalBox")
        layout->kind = BoxLayout::Kind::Vertical;
      else if (text == "horizontalBox")
        layout->kind = BoxLayout::Kind::Horizontal;
      else if (text == "grid")
        layout->kind = BoxLayout::Kind::Grid;
      else if (text == "anchor")
        isAnchored = true;
      else
        throw std::runtime_error("there is no layout \"" + text + "\"");
    } else if (name == "spacing" || name == "cell-spacing") {
      layout->spacing = number;
    } else if (name == "fit-children") {
      layout->fitChildren = text == "true";
    } else if (name == "align-end") {
      layout->alignEnd = text == "true";
    } else if (name == "cell-size") {
      const Size size = Size::parse(text);
      layout->cellSize = {std::clamp(size.width, 0, 10'000), std::clamp(size.height, 0, 10'000)};
    } else if (name == "columns") {
      layout->columns = number;
    } else {
      throw std::runtime_error("a layout has no \"" + name + "\"");
    }
  }
  // For "anchor" the pointer stays null, and set() passes that null on. Otherwise every widget
  // that gets this attribute receives the same layout object, so changing it through one would
  // change all.
  if (!isAnchored) layout_ = std::move(layout);
}

void Attribute::set(Widget& widget) const {
  switch (kind_) {
    case Kind::Property:
    case Kind::Field:
      return write(widget, value_);
    case Kind::Expression: {
      // The widget is passed as "self", and the result takes the same way through write() as a
      // fixed value.
      const Value self(&widget);
      return write(widget, code_->call({&self, 1}));
    }
    case Kind::Anchor:
      return field_.isEmpty() ? widget.removeAnchor(edge_) : widget.anchor(edge_, field_.text(), targetEdge_);
    case Kind::Fill:
      return field_.text() == "none" ? widget.removeAnchors() : widget.fill(field_.text());
    case Kind::CenterIn:
      return widget.centerIn(field_.text());
    case Kind::Layout:
      return widget.setLayout(layout_);
  }
}

void Attribute::write(Widget& widget, const Value& value) const {
  // Without a member there is nothing to convert to, so the value is stored as it is.
  if (!member_) return widget.setField(field_, value);
  // A style can be laid over a widget of another class than its own.
  const Member* member = isShared_ ? member_ : widget.classOf().find(field_);
  if (!member || !member->canWrite()) return widget.setField(field_, value);
  // A flag is written as a word; where a text is asked for, the word is meant.
  if (value.isText() && (value.text() == "true" || value.text() == "false")) {
    // The flag is tried first. A member that wants text throws WrongKind, and the write below then
    // passes the word itself; other errors go on to the caller.
    try {
      return member->write(widget, Value(value.text() == "true"));
    } catch (const WrongKind&) {
    }
  }
  member->write(widget, value);
}

// Gives a field's text the type it looks like: "3" becomes a whole number, "2.5" a fraction, "[1,
// a]" a list of 1 and "a", and "[]" an empty list. Anything else stays text, without the spaces
// around it.
Value Attribute::typed(std::string_view text) {
  text = trim(text);
  if (text == "true") return true;
  if (text == "false") return false;
  if (auto number = toNumber(text)) {
    if (*number == static_cast<double>(roundToWhole(*number))) return roundToWhole(*number);
    return *number;
  }
  if (text.starts_with('[') && text.ends_with(']')) {
    List list;
    if (const std::string_view inside = trim(text.substr(1, text.size() - 2)); !inside.empty())
      for (std::string_view entry : split(inside, ',')) list.push_back(typed(entry));
    return list;
  }
  return text;
}

}  // namespace qn
