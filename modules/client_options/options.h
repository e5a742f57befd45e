#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/signal.h"
#include "modules/client_options/option_defaults.h"

// What the player has chosen. It is there from the start, whatever is loaded:
//
//     if (options().moveStack) ...
//     followOption(this, &Options::showFps, [this](bool on) { label_->setVisible(on); });
//     setOption(&Options::showFps, true);

namespace qn {

struct Options : ControlOptions, InterfaceOptions, ConsoleOptions, GraphicsOptions, SoundOptions, ActionBarOptions {
  /// What the members of each sound group were when the group was switched off; see option_rules.h.
  std::array<std::vector<bool>, 3> silenced;
};

const Options& options();
/// All changes at once: handlers hear of them when every option has its new value. Each goes into the settings.
void changeOptions(const std::function<void(Options&)>& edit);
/// Anew from the settings.
void loadOptions();

/// Raised for each option that changed, with its name.
Signal<"onOptionChange", const std::string&>& optionChanged();

// By name, for scripts and for the controls of the options window. An unknown name gives a line in the log.

Value getOption(std::string_view name);
/// No value means off, 0 or the empty text; throws when another one does not fit. When forced, handlers and settings
/// hear of it although it is what it was.
void setOption(std::string_view name, const Value& value, bool force = false);

template <class Group, class T>
void setOption(T Group::*option, std::type_identity_t<T> value) {
  changeOptions([&](Options& options) { options.*option = std::move(value); });
}

template <class Group, class T>
std::string optionName(T Group::*option) {
  const Group& group = options();
  for (const detail::Field& field : detail::fieldsOf<Group>())
    if (field.in(const_cast<Group*>(&group)) == &(group.*option)) return field.name;
  return {};
}

/// Calls the handler with the option's value, now and whenever it changes, until the owner ends.
template <class Group, class T, class F>
void followOption(Object* owner, T Group::*option, F handler) {
  connect(owner, optionChanged(), [handler, option, name = optionName(option)](const std::string& changed) mutable {
    if (changed == name) handler(options().*option);
  });
  handler(options().*option);
}

}  // namespace qn
