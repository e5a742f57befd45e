/*
 * Turns style lines into widgets. Lines go through add() into a prototype widget, finish() takes
 * the results over from it and drops it, and from then on make() and dress() copy them into
 * widgets, while setUp() applies what cannot be copied. When a widget's states change,
 * changeState() fetches the looks from wornIn(), which works out a combination of states once and
 * keeps it. Styles derived from one another copy the base's lines and share its looks until they
 * change them.
 */
#include "engine/toolkit/style.h"

#include <algorithm>

#include "engine/script/script_host.h"
#include "engine/toolkit/widget_style.h"

namespace qn {

namespace {

// Names are matched exactly, in lower case; an unknown one throws, so a misspelt state is not
// silently ignored.
std::uint16_t stateNamed(std::string_view name) {
  constexpr std::pair<std::string_view, State> states[] = {
      {"on", StateOn},       {"checked", StateChecked},     {"disabled", StateDisabled}, {"pressed", StatePressed},
      {"hover", StateHover}, {"focus", StateFocus},         {"dragging", StateDragging}, {"first", StateFirst},
      {"last", StateLast},   {"alternate", StateAlternate}, {"active", StateActive}};
  for (auto [known, state] : states)
    if (known == name) return state;
  throw std::runtime_error("there is no state \"" + std::string(name) + "\"");
}

/// The `create` of the script's class of this name, or none.
Ref<Callable> scriptFactory(const std::string& name) {
  // A global counts as a script class when it is a table with an "internalCreate"; a table that
  // merely has a "create" does not.
  ScriptHost& host = ScriptHost::the();
  const Value record = host.global(name.c_str());
  if (!record.isTable() || host.field(record, "internalCreate").isNone()) return nullptr;
  return host.field(record, "create").callable();
}

// The script's function may return anything, so the result must be a living object of the wanted
// class before it is cast. Otherwise this throws.
Ref<Widget> createByScript(const std::string& name, const Class& type) {
  const Ref<Callable> create = scriptFactory(name);
  const Value made = create ? create->call({}) : Value();
  if (Object* object = made.object(); object && !object->isDestroyed() && object->classOf().isA(type))
    return static_cast<Widget*>(object);
  throw std::runtime_error(name + ".create does not make a " + type.name().text());
}

}  // namespace

Ref<const Style> Style::ofScriptClass(const std::string& name) {
  struct Known {
    Ref<Callable> create;
    Ref<const Style> style;
  };
  static auto* known = new std::unordered_map<std::string, Known>;
  const Ref<Callable> create = scriptFactory(name);
  if (!create) return nullptr;
  // The cached style holds only while the global's `create` is still the same function. When a
  // script defines the class again, the style is made anew and replaces the old entry.
  if (auto found = known->find(name); found != known->end() && found->second.create->identity() == create->identity())
    return found->second.style;

  // One widget shows the class's defaults, which the lines of styles then refine.
  const Ref<Widget> sample = createByScript(name, Widget::type());
  Ref<Style> made = new Style(sample->classOf());
  made->scriptClass_ = Name(name);
  made->form_ = sample->form_;
  made->layout_ = sample->layout_;
  made->looks_ = std::make_shared<ComputedStyle>(sample->looks());
  // Form, layout and looks have been taken over by now, so the sample can go.
  sample->destroyed.replace();
  sample->destroy();
  known->insert_or_assign(name, Known{create, made});
  return made;
}

Ref<const Style> Style::ofClass(Class& type) {
  static auto* known = new std::unordered_map<const Class*, Ref<const Style>>;
  // The entry stays empty if creating the pattern throws, so a later call tries again. The
  // reference remains valid if other classes are added meanwhile, since the map does not move its
  // elements.
  Ref<const Style>& style = (*known)[&type];
  if (style) return style;
  Widget::creationMode_ = Widget::CreationMode::Pattern;
  Ref<Object> object = type.create();
  Widget::creationMode_ = Widget::CreationMode::Bare;
  if (!object || !type.isA(Widget::type()))
    throw std::runtime_error(type.name().text() + " cannot be made by a layout");
  Ref<Style> made = new Style(type);
  made->pattern_ = static_cast<Widget*>(object.get());
  made->looks_ = defaultStyle();
  made->finish();
  style = made;
  return style;
}

// The looks point past bases that add none: if B changes nothing about A, and C refines B, C
// refers straight to A. The pattern comes last because it is filled from the members copied above.
// The cache of resolved states is not copied, as new rules would make it wrong.
Style::Style(const Style& base, Class& type, std::string name, std::string source)
    : type_(&type),
      scriptClass_(base.scriptClass_),
      name_(std::move(name)),
      source_(std::move(source)),
      text_(base.text_),
      id_(base.id_),
      form_(base.form_),
      anchors_(base.anchors_),
      layout_(base.layout_),
      looks_(base.looks_),
      own_(base.own_),
      rules_(base.rules_),
      exchanges_(base.exchanges_),
      usedStates_(base.usedStates_),
      children_(base.children_),
      attributes_(base.attributes_),
      looksLike_(base.looksLike_ ? base.looksLike_ : Ref<const Style>(&base)) {
  pattern_ = makePattern();
}

// It is a plain Widget whatever class the style is for, so it shows just the attributes that all
// widgets share.
Ref<Widget> Style::makePattern() const {
  Widget::creationMode_ = Widget::CreationMode::Pattern;
  Ref<Widget> pattern = qn::make<Widget>();
  copyTo(*pattern);
  return pattern;
}

// Form and looks are replaced in any case. Layout, anchors, text and id are copied only if the
// style has them, so that what the widget got from its constructor stays.
void Style::copyTo(Widget& widget) const {
  widget.form_ = form_;
  widget.looks_ = looks_;
  if (layout_) widget.layout_ = layout_;
  if (!anchors_.empty()) widget.anchors_ = anchors_;
  if (!text_.empty()) widget.text_ = text_;
  if (!id_.empty()) widget.id_ = id_;
}

void Style::finish() {
  // This must come first: restingOf() still reads the pattern, which is emptied below.
  for (Exchange& exchange : exchanges_) exchange.resting = restingOf(exchange);
  form_ = pattern_->form_;
  anchors_ = std::move(pattern_->anchors_);
  layout_ = pattern_->layout_;
  text_ = pattern_->text_;
  id_ = pattern_->id_;
  // Overrides mean that a line has touched the looks. The style then owns them and can no longer
  // borrow from its base.
  if (pattern_->overrides_) {
    looks_ = std::make_shared<ComputedStyle>(std::move(pattern_->overrides_->looks));
    looksLike_ = nullptr;
  }
  pattern_ = nullptr;
}

// The base's children stand in front, so checking starts behind them. With two from the base and
// one added, only children_[2] is checked, but its target may be any of the three.
std::vector<std::string> Style::lostAnchors(const Style& base) const {
  std::vector<std::string> faults;
  for (std::size_t i = base.children_.size(); i < children_.size(); ++i)
    for (const Widget::Anchor& anchor : children_[i]->anchors_) {
      const std::string& target = anchor.target.text();
      if (target == "parent" || target == "prev" || target == "next" || target.empty()) continue;
      if (std::ranges::none_of(children_, [&](const Ref<const Style>& child) { return child->id_ == target; }))
        faults.push_back(children_[i]->source_ + ": it is anchored to \"" + target + "\", which is not beside it");
    }
  return faults;
}

void Style::add(const Attribute& attribute) {
  // Set first: if the value is invalid, this throws before anything has been recorded.
  if (attribute.isShared()) attribute.set(*pattern_);
  // A later line replaces an earlier one of the same name, also when the earlier one had to be set
  // on each widget and the new one is shared; else the old one would win again in setUp().
  std::erase_if(own_, [&](const Attribute& known) { return known.name() == attribute.name(); });
  if (!attribute.isShared()) own_.push_back(attribute);
  attributes_.set(attribute.name(), attribute.value());
}

// For "hover !checked" the mask holds both bits and wanted only hover. An empty text gives 0 and
// 0, which holds in every state.
Style::Condition Style::Condition::parse(std::string_view states) {
  Condition condition;
  for (std::string_view state : words(states)) {
    const bool isNegated = state.starts_with('!');
    const std::uint16_t bit = stateNamed(state.substr(isNegated));
    condition.mask |= bit;
    if (!isNegated) condition.wanted |= bit;
  }
  return condition;
}

void Style::add(const Condition& condition, const Attribute& attribute) {
  const Ref<Widget> trial = makePattern();
  // So that an invalid value is reported now, not when the state first applies.
  if (attribute.isShared()) attribute.set(*trial);
  usedStates_ |= condition.mask;
  // With a rule of its own the style must resolve its states itself; wornIn() would otherwise ask
  // the base, which does not know the rule.
  looksLike_ = nullptr;
  // Only neighbouring lines with the same condition share a rule. One that comes back later starts
  // a new rule, so the order of the lines, which decides who wins, is kept.
  if (rules_.empty() || rules_.back().condition != condition) rules_.push_back({condition, {}});
  rules_.back().attributes.push_back(attribute);
  // Overrides on the trial show that the attribute belongs to the looks, and wornIn() covers
  // those. Anything else has to be set on the widget whenever its states change.
  if (trial->overrides_) return;

  auto known = std::ranges::find(exchanges_, attribute.name(), &Exchange::name);
  if (known == exchanges_.end()) known = exchanges_.insert(known, Exchange{attribute.name(), {}, {}});
  // Put in front because Exchange::in() takes the first form that holds: the later line wins.
  known->forms.insert(known->forms.begin(), {condition, attribute});
}

/// The line that holds in every other state, or else the widget's default.
std::optional<Attribute> Style::restingOf(const Exchange& exchange) const {
  // The value of an expression is only its text: the attribute itself is kept.
  if (const auto own = std::ranges::find(own_, exchange.name, &Attribute::name); own != own_.end()) return *own;
  const Value line = attributes_.get(exchange.name);
  if (exchange.name == "layout" || exchange.name.starts_with("anchors."))
    return line.isNone() ? std::nullopt : std::optional(Attribute(exchange.name, line, *type_));
  const Name property = Attribute(exchange.name, line, *type_).property();
  if (property.isEmpty()) return Attribute(exchange.name, line, *type_);
  // Without a size of its own, the widget has that of its content again.
  for (const char* side : {"width", "height"})
    if (exchange.name == side) {
      const std::string wished = std::string("wished-") + side;
      return Attribute(wished, pattern_->get(memberName(wished)), *type_);
    }
  // The pattern is a plain Widget. For a property that Widget does not have, the default is read
  // from a fresh widget of the style's own class.
  Ref<Widget> sample = pattern_;
  if (!Widget::type().find(property)) {
    Widget::creationMode_ = Widget::CreationMode::Styled;
    sample = static_cast<Widget*>(type_->create().get());
  }
  const Value value = sample->get(property);
  return value.isNone() ? std::nullopt : std::optional(Attribute(exchange.name, value, *type_));
}

// Callers compare the returned pointers to see whether another line applies now. It is null when
// no form holds and there is no resting value.
const Attribute* Style::Exchange::in(std::uint16_t states) const {
  for (const auto& [condition, attribute] : forms)
    if (condition.holdsIn(states)) return &attribute;
  return resting ? &*resting : nullptr;
}

const Style::ResolvedState& Style::wornIn(std::uint16_t states) const {
  if (looksLike_) return looksLike_->wornIn(states);
  // States that no line mentions are dropped, so they need no entries of their own: if only hover
  // is used, hover with focus finds the result for hover.
  states &= usedStates_;
  for (const auto& worn : worn_)
    if (worn->states == states) return *worn;
  auto worn = std::make_unique<ResolvedState>(ResolvedState{states, looks_, {}});
  const Ref<Widget> pattern = makePattern();
  // All rules that hold are applied in turn to one pattern, so a later one overrides an earlier
  // one where both set the same thing.
  for (const Rule& rule : rules_) {
    if (!rule.condition.holdsIn(states)) continue;
    for (const Attribute& attribute : rule.attributes) {
      if (attribute.isShared()) attribute.set(*pattern);
      worn->attributes.set(attribute.name(), attribute.value());
    }
  }
  if (pattern->overrides_) worn->looks = std::make_shared<ComputedStyle>(std::move(pattern->overrides_->looks));
  worn_.push_back(std::move(worn));
  // The reference outlives later additions: the vector holds pointers, and the results themselves
  // do not move.
  return *worn_.back();
}

/// A new widget of the style's class, with nothing applied yet.
Ref<Widget> Style::makeBare() const {
  if (scriptClass_.isEmpty()) {
    Widget::creationMode_ = Widget::CreationMode::Styled;
    return static_cast<Widget*>(type_->create().get());
  }
  const Ref<Widget> made = createByScript(scriptClass_.text(), *type_);
  // The script may have put the widget somewhere already; make() decides on the parent.
  if (made->parent()) made->parent()->removeChild(made.get());
  // What `create` did to the looks is in the style already, by way of the sample.
  made->overrides_ = nullptr;
  if (made->textState_) made->textState_->isStale = true;
  return made;
}

Ref<Widget> Style::make(Widget* parent) const {
  CallStack stack;
  const Ref<Widget> made = makeBare();
  if (parent && parent->isEnding()) parent = nullptr;  // a handler came too late
  Widget& widget = *made;
  copyTo(widget);
  widget.awaitsStyle_ = false;
  widget.style_ = this;
  if (usedStates_) widget.looks_ = wornIn(form_.states).looks;
  // The widget joins its parent before setUp(), so its own attributes, its children and the
  // handlers find it in place.
  if (parent)
    parent->adopt(made, parent->children_.size());
  else
    widget.rearrange();
  setUp(widget, true);
  return made;
}

/// Applies the attributes that cannot simply be copied from the prototype.
void Style::setUp(Widget& widget, bool isNew) const {
  // A step that fails is logged with the style's source, and the next ones still run: one bad line
  // does not cost the widget its children.
  auto guarded = [&](auto&& step) {
    try {
      step();
    } catch (const std::exception& failure) {
      error("{}: {}", source_, failure.what());
    }
  };
  for (const Attribute& attribute : own_) guarded([&] { attribute.set(widget); });
  guarded([&] { refresh(widget); });
  guarded([&] {
    widget.onStyleApply(name_, attributes_);
    widget.styleApplied(widget, name_, attributes_);
  });
  if (!isNew) return;
  if (!children_.empty()) {
    widget.children_.reserve(widget.children_.size() + children_.size());
    for (const Ref<const Style>& child : children_) child->make(&widget);
  }
  // Set after the children are made. Until then they see an unfinished parent and leave the focus
  // to it, so it is chosen once, with all of them present. A widget added later to a finished
  // parent does it below.
  widget.isSetUp_ = true;
  if (!widget.focusedChild_) widget.focusAnyChild();
  guarded([&] { widget.tell(widget.setUp, &Widget::onSetup); });
  if (Widget* parent = widget.parent_; parent && parent->isSetUp_ && !parent->focusedChild_) parent->focusAnyChild();
}

void Style::dress(Widget& widget) const {
  // Whether there was one decides below if the children are made: a widget that already had a
  // style does not get them a second time.
  const Ref<const Style> former(widget.style_);
  const Widget::Form before = widget.form_;
  const std::string id = widget.id_;
  const auto anchors = widget.anchors_;
  copyTo(widget);
  widget.id_ = id;
  // It keeps its place and what the player or code has done with it.
  widget.form_.position = before.position;
  widget.form_.virtualOffset = before.virtualOffset;
  widget.form_.states = before.states;
  widget.form_.shown = before.shown;
  // A negative size means that the style gives none, and the widget keeps the one it had.
  if (form_.size.width < 0) widget.form_.size.width = before.size.width;
  if (form_.size.height < 0) widget.form_.size.height = before.size.height;
  if (!anchors.empty()) widget.anchors_ = anchors;
  widget.overrides_ = nullptr;
  widget.style_ = this;
  widget.looks_ = wornIn(widget.form_.states).looks;
  if (widget.textState_) widget.textState_->isStale = true;
  setUp(widget, !former);
  widget.rearrange();
  widget.rearrangeAround();
  widget.repaintBranch();
}

void Style::refresh(Widget& widget) const {
  widget.useComputedStyle(wornIn(widget.form_.states).looks);
  // The resting form is skipped: copying the form and setting the style's own attributes have put
  // it in place already.
  for (const Exchange& exchange : exchanges_)
    if (const Attribute* now = exchange.in(widget.form_.states); now && &*exchange.resting != now)
      now->set(widget);
}

void Style::changeState(Widget& widget, std::uint16_t before) const {
  const std::uint16_t now = widget.form_.states;
  // Changes of states that the style does not use end here. If it uses only hover, gaining focus
  // does nothing.
  if (!((before ^ now) & usedStates_)) return;
  const ResolvedState& worn = wornIn(now);
  widget.useComputedStyle(worn.looks);
  if (!widget.isSetUp_) return;
  CallStack stack;
  // A handler below may give the widget another style, which could drop the last reference to this
  // one.
  const Ref<const Style> kept(this);
  try {
    for (const Exchange& exchange : exchanges_) {
      const Attribute* form = exchange.in(now);
      // The same line before and now is not set again, so a value that code has changed since is
      // left alone.
      if (form && form != exchange.in(before)) form->set(widget);
    }
    widget.onStyleApply(name_, worn.attributes);
    widget.styleApplied(widget, name_, worn.attributes);
  } catch (const std::exception& failure) {
    error("{}: {}", source_, failure.what());
  }
}

}  // namespace qn
