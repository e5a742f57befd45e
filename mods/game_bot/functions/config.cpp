// `Config`: a set's named configs, and the widget that chooses among them.

#include "engine/base/ownership.h"
#include "engine/toolkit/library/combo_box.h"
#include "mods/game_bot/functions/config_folder.h"
#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/hunt.h"
#include "mods/game_bot/set_folder.h"

namespace qn::game_bot {

namespace {

// Counted in bytes: a name of 29 passes in `ConfigControl::add`, one of 30 is refused.
constexpr std::size_t kLongestName = 29;

/// Runs the work and returns its result. If it throws, reports the error and returns none.
template <class F>
Value reported(const ScriptSet& set, F work) {
  try {
    // Work that has no result of its own returns true, so that callers can tell success from the
    // none of a failure.
    return toValue(work());
  } catch (const std::exception& failure) {
    set.error(failure.what());
    return {};
  }
}

// A folder with a role takes part in the hunt, which is told of its switch and can turn it off.
// Other folders only have a switch and a script callback.
std::optional<Hunt::Role> roleOf(std::string_view dir) {
  if (dir == "cavebot_configs") return Hunt::Role::Leads;
  if (dir == "targetbot_configs") return Hunt::Role::Fights;
  return std::nullopt;
}

/// Binds a BotConfig widget to a folder, and tells its script of every change.
class ConfigControl : public Object {
  OBJECT(ConfigControl)
 public:
  ConfigControl(ScriptSet& set, const std::string& dir, Widget& widget, std::string extension, Ref<Callable> callback)
      : set_(&set),
        folder_(set, dir),
        extension_(std::move(extension)),
        role_(roleOf(dir)),
        callback_(std::move(callback)),
        list_(&widget.find<ComboBox>("list")),
        switch_(&widget.find("switch")) {
    set.own().keep({"storage", "_configs", dir, "selected"});
    // With a role the hunt is given the folder's storage path for the switch. Without one,
    // `enabled` is kept in the same way as `selected`.
    if (role_)
      set.hunt().keepSwitch({"storage", "_configs", dir});
    else
      set.own().keep({"storage", "_configs", dir, "enabled"});
    // Each handler holds a counted reference, so the control lives at least as long as the widget
    // keeps its handlers.
    const auto handle = [&](const char* id, const char* signal, void (ConfigControl::*handler)()) {
      widget.find(id).set(signal,
                          set.function([control = Ref<ConfigControl>(this), handler] { ((*control).*handler)(); }));
    };
    handle("list", "onOptionChange", &ConfigControl::followList);
    handle("switch", "onClick", &ConfigControl::toggle);
    handle("add", "onClick", &ConfigControl::askForName);
    handle("edit", "onClick", &ConfigControl::openSelected);
    handle("remove", "onClick", &ConfigControl::askToRemove);
    // This only restores the switch. The list is filled and the script first called by the
    // `refresh` in `setUp`.
    switch_->setOn(selection().get("enabled").isTrue());
    // The hunt turns the control off through `setOn`, so the script hears of it as it does of a
    // click.
    if (role_)
      set.hunt().add(
          this, *role_, [this] { return isOn(); }, [this] { setOn(false); });
  }

  // Widget handlers may still hold the control after this, which is why `refresh` checks for a
  // callback before calling it.
  void destroy() override {
    callback_ = nullptr;
    Object::destroy();
  }

  // All changes end here: the folder is read again, the stored selection is put back in the list,
  // what the list then shows is stored, and the script is called with the name, the switch and the
  // loaded config.
  void refresh() {
    const Value names = reported(*set_, [&] { return folder_.list(); }), wanted = selection().get("selected");
    const auto stored = std::ranges::find(names.list(), wanted);
    // Must come before the list is rebuilt, or a running hunt would go on with whatever config the
    // list shows instead of the missing one. The switch is set directly, because `setOn` would
    // come back here through `toggle`.
    if (role_ && stored == names.list().end() && isOn() && !wanted.text().empty()) {
      switch_->setOn(false);
      set_->hunt().endRoutes(fmt::format("{} is gone from {}.", wanted.text(), folder_.dir()), true);
    }
    // Rebuilding the list can signal option changes. Without this flag `followList` would store a
    // passing option as the player's choice and refresh again from within.
    isRefreshing_ = true;
    list_->clearOptions();
    for (const Value& name : names.list()) list_->addOption(name.text());
    // The index counts from zero: with "a", "b" and "c" in the folder and "c" stored, it is 2.
    // With no match the list keeps the option it has.
    if (stored != names.list().end()) list_->setCurrentIndex(static_cast<int>(stored - names.list().begin()));
    isRefreshing_ = false;

    // Taken from the list and not from `wanted`, so storage agrees with what is shown even when
    // the stored config is gone. In an empty folder it is none.
    const Value name = list_->currentOption() ? list_->currentOption()->text : Value();
    selection().set("selected", name);
    selection().set("enabled", isOn());
    // Loading also notes the file's text as the base for merging the next save. If it fails, the
    // callback still comes, with none as the data.
    const Value data = name.isNone() ? Value() : reported(*set_, [&] { return folder_.load(name.text()); });
    if (callback_) callback_->call(List{name, isOn(), data});
  }

 private:
  /// What the set's storage keeps of this folder: `enabled` and `selected`.
  LiveTable selection() const { return set_->storage().child("_configs").child(folder_.dir()); }
  std::optional<std::string> selected() const {
    const Value name = selection().get("selected");
    return name.isText() ? std::optional(name.text()) : std::nullopt;
  }

  bool isOn() const { return switch_->isOn(); }
  void setOn(bool on) {
    // Only turning on needs the hunt's consent. A click on the switch goes to `toggle` without
    // passing here.
    if (on && role_ && !set_->hunt().mayBegin()) return;
    // Setting the state it already has neither reads the folder nor calls the script.
    if (on != isOn()) toggle();
  }
  void toggle() { switchAndRefresh(!isOn()); }
  // The order matters: the hunt hears of the change before the script does, and the switch is set
  // before `refresh`, which stores its state and passes it on.
  void switchAndRefresh(bool on) {
    if (role_) set_->hunt().noteSwitch(*role_, on);
    switch_->setOn(on);
    refresh();
  }

  void followList() {
    if (isRefreshing_ || !list_->currentOption()) return;
    // Stored first, because `refresh` selects what storage names.
    selection().set("selected", list_->currentOption()->text);
    refresh();
  }

  bool save(const std::string& name, const Value& data) {
    // `ConfigFolder::save` returns nothing, so the comma supplies the true. If it throws, the
    // error is reported and this gives false.
    return reported(*set_, [&] { return folder_.save(name, data, extension_), true; }).isTrue();
  }
  void saveSelected(const Value& data) {
    // With nothing selected this throws to the calling script, while a failed write is only
    // reported.
    if (!selected()) throw std::runtime_error("no config is selected in " + folder_.dir());
    save(*selected(), data);
  }

  /// For the answers of dialogs, which may come after the set's end.
  template <class F>
  std::function<void(const Value&)> answer(F handler) {
    return [self = Weak<ConfigControl>(this), handler](const Value& text) {
      // The handlers capture a bare `this`, so this check has to come before they run.
      if (!self) return;
      const CodeOwnerScope code(self->set_.get());
      handler(text.text());
    };
  }

  void askForName() {
    set_->call("UI.SinglelineEditorWindow", "config_name", Record{{"title", tr("Enter config name")}},
               answer([this](const std::string& name) { add(withoutWhiteSpace(name)); }));
  }

  void add(const std::string& name) {
    // The name becomes part of a file path, so a slash of either kind would point to another
    // folder.
    if (name.empty() || name.size() > kLongestName || name.find_first_of("/\\") != name.npos)
      return set_->error("Invalid config name");
    if (folder_.has(name, extension_)) return set_->error("Config " + name + " already exist");
    // An empty list has no form of its own. The control's extension decides which file is made.
    if (!save(name, List())) return;
    selection().set("selected", name);
    // The new config is selected but empty, so the control is turned off with it.
    switchAndRefresh(false);
  }

  void openSelected() {
    const auto name = selected();
    // The raw text is opened, so a config that does not decode can still be repaired in the
    // editor.
    const Value text = name ? reported(*set_, [&] { return folder_.loadRaw(*name); }) : Value();
    if (text.isText()) edit(*name, text.text(), text.text());
  }

  /// `known` is what the config held when it was opened.
  void edit(const std::string& name, const std::string& known, const std::string& text) {
    // When the editor opens again after a failure, `edited` becomes the new text but `known`
    // stays. The merge needs the text that the editing began from, not a rejected one.
    const auto take = [this, name, known](const std::string& edited) {
      const Value content = parseConfigAs(edited, extension_);
      if (content.isNone()) set_->error("Invalid config format");
      // Beside what the set has stored since the text was opened.
      folder_.setOwnText(name, extension_, known);
      if (content.isNone() || !save(name, content)) return edit(name, known, edited);  // what was typed is not lost
      refresh();
    };
    set_->call("UI.MultilineEditorWindow", text, Record{{"title", tr("Config editor - %s in %s", name, folder_.dir())}},
               answer(take));
  }

  void askToRemove() {
    const auto name = selected();
    if (!name) return;
    // The name is fixed when the question is asked, so selecting another config meanwhile does not
    // change what is removed. With a role, `refresh` itself notices that a running config is gone
    // and ends the routes. Without one, the switch is turned off here.
    set_->call("UI.ConfirmationWindow", tr("Config removal"),
               tr("Do you want to remove config %s from %s?", *name, folder_.dir()),
               answer([this, name](const std::string&) {
                 reported(*set_, [&] { return folder_.remove(*name); });
                 role_ ? refresh() : switchAndRefresh(false);
               }));
  }

  Ref<ScriptSet> set_;
  ConfigFolder folder_;
  std::string extension_;
  const std::optional<Hunt::Role> role_;
  Ref<Callable> callback_;
  Ref<ComboBox> list_;
  Ref<Widget> switch_;
  // True only while `refresh` rebuilds the list.
  bool isRefreshing_ = false;
};

// `setOff` inverts its argument and ends in the same `setOn`, so `setOff` with an off value can
// turn the control on, with the hunt's consent if it has a role.
Class& ConfigControl::type() {
  using Self = ConfigControl;
  static Class c = Class::of<Self>("ConfigControl", Object::type())
                       .nameSpace()
                       .operation("isOn", &Self::isOn)
                       .operation("isOff", [](Self& self) { return !self.isOn(); })
                       .operation("setOn", [](Self& self, const Value& on) { self.setOn(meansOn(on)); })
                       .operation("setOff", [](Self& self, const Value& off) { self.setOn(!meansOn(off)); })
                       .operation("save", &Self::saveSelected)
                       .operation("refresh", &Self::refresh)
                       .operation("reload", &Self::refresh)
                       .operation("getActiveConfigName", &Self::selected);
  return c;
}

Value setUp(ScriptSet& set, const Value& dir, Widget* widget, const Value& extension, const Ref<Callable>& callback) {
  const auto prepare = [&] {
    if (dir.text().empty()) throw std::runtime_error("Invalid config dir");
    if (!ConfigFolder(set, dir.text()).create()) throw std::runtime_error("Can't create config dir: " + dir.text());
    return true;
  };
  // The folder must exist before the control is built. On failure the error is already reported
  // and the script gets none.
  if (!reported(set, prepare).isTrue()) return {};
  // Anything other than "cfg" means JSON, including no extension at all.
  const auto control =
      make<ConfigControl>(set, dir.text(), needed(widget), extension == Value("cfg") ? "cfg" : "json", callback);
  endWith(&set, *control);
  // The callback runs for the first time in here, before the script has received the control.
  control->refresh();
  return control.get();
}

}  // namespace

void addConfigFunctions(ScriptSet& set) {
  // Each takes the folder first, and reports what fails.
  const auto define = [&set](const char* name, auto operation) {
    set.define("Config", name, [&set, operation](const std::string& dir, Value config, Value value, Value extension) {
      return reported(set, [&] { return operation(ConfigFolder(set, dir), config, value, extension); });
    });
  };
  const auto nameOf = [](const Value& name) { return fromValue<std::string>(name); };
  using Folder = const ConfigFolder&;
  define("exist", [](Folder folder, auto&&...) { return folder.exists(); });
  define("create", [](Folder folder, auto&&...) { return folder.create(); });
  define("list", [](Folder folder, auto&&...) { return folder.list(); });
  define("load", [=](Folder folder, const Value& name, auto&&...) { return folder.load(nameOf(name)); });
  define("loadRaw", [=](Folder folder, const Value& name, auto&&...) { return folder.loadRaw(nameOf(name)); });
  define("remove", [=](Folder folder, const Value& name, auto&&...) { return folder.remove(nameOf(name)); });
  // Unless the extension is "cfg" or "json", the form of the value decides. The true lets scripts
  // tell success from the none of a reported failure.
  define("save", [=](Folder folder, const Value& name, const Value& value, const Value& extension) {
    folder.save(nameOf(name), value, extension.text());
    return true;
  });
  set.define("endHunt", [&set](const std::string& reason) { set.hunt().endRoutes(reason); });
  // The script's function is kept and asked again whenever the hunt wants to know, so it should
  // answer for the present moment.
  set.define("addReserve", [&set](const Ref<Callable>& isLeft) {
    set.hunt().addReserve([isLeft] { return isLeft->call({}).isTrue(); });
  });
  set.define("leadBack", [&set](Widget* route) { return set.hunt().leadBack(needed(route)); });
  set.define("isSpent", [&set] { return set.hunt().isSpent(); });
  set.define("tellIdle", [&set](const std::string& reason) { set.hunt().tellIdle(reason); });
  // Leaving out the second argument means that the thing is lacking.
  set.define("tellLack", [&set](const std::string& text, const Value& isLacking) {
    set.hunt().tellLack(text, isLacking.isNone() || isLacking.isTrue());
  });
  // Other text than JSON is read as string pairs, so only a value that is no text is reported
  // here.
  set.define("Config", "parse", [&set](const Value& text) {
    if (!text.isText()) set.error("Invalid config format");
    return text.isText() ? parseConfig(text.text()) : Value();
  });
  set.define("Config", "setup",
             [&set](const Value& dir, Widget* widget, const Value& extension, Ref<Callable> callback) {
               return setUp(set, dir, widget, extension, callback);
             });
}

}  // namespace qn::game_bot
