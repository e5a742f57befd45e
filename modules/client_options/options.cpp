/*
 * Holds the one set of options in force, fills it from the settings and lets it be changed by
 * member or by name. An edit works on a copy, agree() settles the dependent options, and commit()
 * puts the copy in force, stores what changed and then tells the handlers. A table of all
 * described fields, built once, serves reading, comparing and writing without knowing their types.
 */
#include "modules/client_options/options.h"

#include "engine/base/log.h"
#include "engine/system/settings.h"
#include "modules/client_options/option_rules.h"

namespace qn {

using namespace client_options;

namespace {

/// One option of whatever type, in any Options.
struct AnyOption {
  const detail::Field* field;
  // Options inherits several groups at different offsets, so the pointer must first become one to
  // the right group before the field can find its member.
  void* (*groupIn)(Options& options);

  const char* name() const { return field->name; }
  Value read(const Options& options) const {
    // The const goes only because groupIn takes a mutable Options.
    auto& mine = const_cast<Options&>(options);
    return field->get(field->in(groupIn(mine)));
  }
  void write(Options& options, const Value& value) const { field->set(field->in(groupIn(options)), value); }
};

template <class... Groups>
std::vector<AnyOption> optionsOf() {
  std::vector<AnyOption> all;
  // The null pointer carries just the type of the group; nothing reads through it.
  auto add = [&]<class Group>(Group*) {
    for (const detail::Field& field : detail::fieldsOf<Group>())
      all.push_back({&field, [](Options& options) -> void* { return static_cast<Group*>(&options); }});
  };
  (add(static_cast<Groups*>(nullptr)), ...);
  return all;
}

// Never changed once built, so the pointers from find() stay valid.
const std::vector<AnyOption>& allOptions() {
  static const auto all =
      optionsOf<ControlOptions, InterfaceOptions, ConsoleOptions, GraphicsOptions, SoundOptions, ActionBarOptions>();
  return all;
}

const AnyOption* find(std::string_view name, const char* doing) {
  for (const AnyOption& option : allOptions())
    if (option.name() == name) return &option;
  warning("[client_options] Attempted to {} unknown option: '{}'", doing, name);
  return nullptr;
}

/// What cannot be read leaves the default.
Options readOptions() {
  Options read;
  for (const AnyOption& option : allOptions()) {
    // Nothing has been written to this option yet, so this is its default.
    const Value otherwise = option.read(read);
    settings().setDefault(option.name(), otherwise);
    const Value& stored = settings().value(option.name());
    try {
      // asFlag lets a flag stored as the text "1" count as on.
      option.write(read, otherwise.isFlag() ? Value(Config::asFlag(stored)) : stored);
    } catch (const WrongKind& failure) {
      warning("The option {} keeps its default: {}", option.name(), failure.what());
    }
  }
  // The two flags outrank a stored mode, so settings that hold only classicControl give mode 1.
  read.mouseControlMode = mouseControlMode(read);
  settings().set("mouseControlMode", read.mouseControlMode);
  return read;
}

Options& current() {
  static Options current = readOptions();
  return current;
}

/// Puts these in force, keeps them, and tells of what changed.
void commit(const Options& after) {
  // The new options are in force before any handler runs; the old ones remain for comparison.
  const Options before = std::exchange(current(), after);
  std::vector<std::string> changed;
  for (const AnyOption& option : allOptions()) {
    Value value = option.read(after);
    if (value == option.read(before)) continue;
    settings().set(option.name(), std::move(value));
    changed.push_back(option.name());
  }
  // Told only after the loop, so a handler that changes options again finds these values all
  // stored.
  for (const std::string& name : changed) optionChanged()(name);
}

}  // namespace

const Options& options() { return current(); }

Signal<"onOptionChange", const std::string&>& optionChanged() {
  static Signal<"onOptionChange", const std::string&> signal;
  return signal;
}

void changeOptions(const std::function<void(Options&)>& edit) {
  // If the edit throws, only this copy is lost and the options in force stay as they were.
  Options after = options();
  edit(after);
  agree(options(), after);
  commit(after);
}

// The fresh options have nothing in `silenced`, and agree() is not asked here.
void loadOptions() { commit(readOptions()); }

std::vector<std::string> client_options::optionNames() {
  std::vector<std::string> names;
  for (const AnyOption& option : allOptions()) names.emplace_back(option.name());
  return names;
}

Value getOption(std::string_view name) {
  const AnyOption* option = find(name, "get");
  return option ? option->read(current()) : Value();
}

void setOption(std::string_view name, const Value& value, bool force) {
  const AnyOption* option = find(name, "set");
  if (!option) return;
  const Value before = option->read(current());
  // Follows the kind of the current value, because no value would not fit a number or a text.
  const Value blank = before.isNumber() ? Value(0) : before.isText() ? Value("") : Value();
  changeOptions([&](Options& options) { option->write(options, value.isNone() ? blank : value); });
  // If the value did change, commit() has told of it already, and forcing must not tell twice.
  if (!force || option->read(current()) != before) return;
  settings().set(option->name(), before);
  optionChanged()(option->name());
}

}  // namespace qn
