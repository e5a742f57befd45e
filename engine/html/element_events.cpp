/*
 * Connects the event attributes and assignments of a template to its widgets. A table maps each
 * attribute to a signal or to a function that is polled; "onchange" takes its signal from the
 * widget's class instead. An event's handler drops the widget from the signal's arguments, packs
 * the others by name into a record and passes it to the template's code, while an assignment
 * passes the bare value. During a refill of rows, assignments, "onchange" and "ontextchange" stay
 * silent, since the new values do not come from the player.
 */
#include "engine/html/element_events.h"

#include <algorithm>

#include "engine/html/binding_watch.h"
#include "engine/toolkit/library/check_box.h"
#include "engine/toolkit/library/combo_box.h"

namespace qn {

namespace {

/// Which dimension must change for a geometry event to fire.
enum class Only { Any, Width, Height, Size };

struct Known {
  std::string_view attribute;
  const char* signal;
  Only only = Only::Any;
  Value (*changing)(Widget&) = nullptr;  // polled, where the widget has no signal for it
  // Without a name of its own, an entry tells the signal's. "oncreate" needs one, because it runs
  // on onSetup but tells the code "onCreate".
  const char* name = signal;             // as the event itself tells it
};

constexpr Known kEvents[] = {
    {"onchange", ""},  // the widget's own change: see changeSignal
    {"oncreate", "onSetup", Only::Any, nullptr, "onCreate"},
    {"onsetup", "onSetup"},
    {"onstyleapply", "onStyleApply"},
    {"onpropertychange", "onStyleApply", Only::Any, nullptr, "onPropertyChange"},
    {"onidchange", "onIdChange", Only::Any, [](Widget& w) { return Value(w.id()); }},
    {"onenabled", "onEnabled", Only::Any, [](Widget& w) { return Value(w.isEnabled()); }},
    {"onfontchange", "onFontChange", Only::Any, [](Widget& w) { return w.get("font"); }},
    {"ondestroy", "onDestroy"},
    {"onwidthchange", "onGeometryChange", Only::Width, nullptr, "onWidthChange"},
    {"onheightchange", "onGeometryChange", Only::Height, nullptr, "onHeightChange"},
    {"onresize", "onGeometryChange", Only::Size, nullptr, "onResize"},
    {"ongeometrychange", "onGeometryChange"},
    {"onlayoutupdate", "onLayoutUpdate"},
    {"onfocus", "onFocusChange"},
    {"onchildfocus", "onChildFocusChange"},
    {"onhover", "onHoverChange"},
    {"onvisibility", "onVisibilityChange"},
    {"ondragenter", "onDragEnter"},
    {"ondragleave", "onDragLeave"},
    {"ondragmove", "onDragMove"},
    {"ondrop", "onDrop"},
    {"onkeytext", "onKeyText"},
    {"onkeydown", "onKeyDown"},
    {"onkeypress", "onKeyPress"},
    {"onkeyup", "onKeyUp"},
    {"onmousepress", "onMousePress"},
    {"onmouserelease", "onMouseRelease"},
    {"onmousemove", "onMouseMove"},
    {"onmousewheel", "onMouseWheel"},
    {"onclick", "onClick"},
    {"ondoubleclick", "onDoubleClick"},
    {"ontextareaupdate", "onTextAreaUpdate"},
    {"ontextchange", "onTextChange"},
    {"onscroll", "onScrollChange"},
    {"onactivate", "onActivate"},
    {"onmenu", "onMenu"},
    {"onenter", "onEnter"},
    {"onescape", "onEscape"},
};

const Known* find(std::string_view attribute) {
  const auto found = std::ranges::find(kEvents, attribute, &Known::attribute);
  return found == std::end(kEvents) ? nullptr : found;
}

/// The widget's signal behind "change", and the names of its arguments.
std::pair<const char*, std::vector<const char*>> changeSignal(const Class& type) {
  // The field names match the signal's arguments by position. The tests run from the special to
  // the general, and a text change is the last resort for a class that fits none of them.
  if (type.isA(ComboBox::type())) return {"onOptionChange", {"text", "data"}};
  if (type.isA(CheckBox::type())) return {"onCheckChange", {"checked"}};
  if (type.find("onValueChange")) return {"onValueChange", {"value", "delta"}};
  return {"onTextChange", {"value"}};
}

/// Code of the template as a handler of a signal.
class Handler final : public Callable {
 public:
  using Run = std::function<void(Arguments told)>;  // without the widget
  explicit Handler(Run run) : run_(std::move(run)) {}
  Value call(Arguments arguments) override {
    // The first argument is the widget. An empty list is passed on as it is, because subspan(1) of
    // it would be undefined.
    run_(arguments.empty() ? arguments : arguments.subspan(1));
    return {};
  }

 private:
  Run run_;
};

bool hear(Widget& widget, const char* signal, Object* owner, Handler::Run run) {
  const Member* member = widget.classOf().find(signal);
  // The class may lack such a member or have one of another kind; false lets the caller warn of
  // it.
  if (!member || !member->isSignal()) return false;
  const Ref<Slot> slot = member->slotFor(new Handler(std::move(run)));
  if (owner) slot->belongTo(owner);
  member->signalOf(widget).add(slot, false);
  return true;
}

// Starts from the value at the time of connection, so the first look does not fire by itself.
// Polling skips the widget while it is hidden: several changes in that time count as one, and as
// none if the old value is back.
class ChangeWatch final : public Watched {
 public:
  ChangeWatch(Widget& widget, Value (*read)(Widget&), Handler::Run run)
      : Watched(widget), read_(read), known_(read(widget)), run_(std::move(run)) {}
  void look() override {
    const Value now = read_(*widget());
    if (!(std::exchange(known_, now) == now)) run_({&now, 1});
  }

 private:
  Value (*read_)(Widget&);
  Value known_;
  Handler::Run run_;
};

bool concerns(Only only, Arguments told) {
  if (only == Only::Any || told.size() < 2) return true;
  const Rect now = fromValue<Rect>(told[0]), before = fromValue<Rect>(told[1]);
  // From 100 x 20 to 100 x 30, a width event stays silent, while height and size events fire.
  return (only != Only::Height && now.width != before.width) || (only != Only::Width && now.height != before.height);
}

}  // namespace

bool isKnownEvent(std::string_view attribute) { return find(attribute); }

void connectEvent(Widget& widget, const BoundCode& event, const PagePart& part, HtmlPage& page, Ref<RowValues> row) {
  // The name must be one for which isKnownEvent() holds, since find() gives null for others.
  const Known& known = *find(event.name);
  std::string name = known.signal;
  std::vector<const char*> fields{"value"};
  if (name.empty()) std::tie(name, fields) = changeSignal(widget.classOf());
  // The widget and the page are held weakly, so that a handler does not keep them alive. The row
  // is held firmly and changes in place, so the code sees the item that is shown now. The event is
  // held by reference and must outlive the handler.
  auto run = [target = Weak<Widget>(&widget), &event, kept = Ref<const PagePart>(&part),
              name = known.signal[0] ? known.name : name, fields, row, only = known.only,
              page = Weak<HtmlPage>(&page)](Arguments told) {
    const Ref<HtmlPage> its = page.get();
    const Ref<Widget> widget = target.get();
    if (!its || !widget || !event.code || !concerns(only, told)) return;
    if (BindingWatch::the().isRefilling() && (event.name == "onchange" || event.name == "ontextchange")) return;
    Record record{{"target", Value(widget.get())}, {"name", name}};
    // A value change told as 5 and 2 sets "value" to 5 and "delta" to 2. Attributes other than
    // "onchange" have the single field "value", so their further arguments are dropped.
    for (std::size_t i = 0; i < fields.size() && i < told.size(); ++i) record.set(fields[i], told[i]);
    try {
      callTemplateCode(*event.code, {Value(its->controller()), Value(std::move(record)), Value(widget.get())},
                       row.get());
    } catch (const std::exception& failure) {
      // The failure is reported with its place in the template and does not reach whoever sent the
      // signal.
      reportRuntimeFault(failure, event.context, kept->place);
    }
  };
  // An element is complete when its template has made it.
  if (name == "onSetup") return run({});
  if (known.changing) return BindingWatch::the().add(new ChangeWatch(widget, known.changing, std::move(run)));
  if (!hear(widget, name.c_str(), page.controller(), std::move(run)))
    warning("[{}]:{} Event {} does not exist.", part.place.source, widget.id(), event.name);
}

void connectAssignment(Widget& widget, const BoundCode& code, const PagePart& part, HtmlPage& page,
                       Ref<RowValues> row) {
  const bool isChecked = code.name == "*checked";
  const char* signal = isChecked ? "onCheckChange" : changeSignal(widget.classOf()).first;
  const std::size_t which = widget.classOf().isA(ComboBox::type()) && !isChecked ? 1 : 0;  // an option's data
  // A half-written text stays as it is, even where the controller takes numbers only.
  const bool isWritten = std::string_view(signal) == "onTextChange";
  hear(widget, signal, page.controller(),
       [target = Weak<Widget>(&widget), &code, kept = Ref<const PagePart>(&part), row, which, isWritten,
        property = Name(isChecked ? "checked" : "value"), page = Weak<HtmlPage>(&page)](Arguments told) {
         const Ref<HtmlPage> its = page.get();
         if (!its || which >= told.size() || BindingWatch::the().isRefilling()) return;
         // Comes before the code, so that the watched binding knows the player's value by the time
         // the controller changes, and before the test below, so that it is told even where there
         // is no code to run.
         if (target && !isWritten) BindingWatch::the().onInput(*target.get(), property, told[which]);
         if (!code.code) return;
         try {
           callTemplateCode(*code.code, {Value(its->controller()), told[which], Value(target.get())}, row.get());
         } catch (const std::exception& failure) {
           reportRuntimeFault(failure, code.context, kept->place);
         }
       });
}

}  // namespace qn
