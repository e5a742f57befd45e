/*
 * Describes the login state to scripts as named properties and holds its single instance. Each
 * property passes through one pair of templates that take a pointer to the field: read turns an
 * empty field into nil, and write turns nil back into an empty field. A field that is not listed
 * in type() stays out of reach of scripts.
 */
#include "modules/corelib/login_state.h"

namespace qn {

namespace {

template <auto Field>
constexpr auto read = [](LoginState& state) {
  using T = std::remove_reference_t<decltype(state.*Field)>;
  // A bool is exempt, so stayLogged reads as false and not as nil, while a port of 0 reads as nil.
  const bool isEmpty = !std::is_same_v<T, bool> && state.*Field == T();
  return isEmpty ? Value() : toValue(state.*Field);
};
template <auto Field>
constexpr auto write = [](LoginState& state, const Value& value) {
  using T = std::remove_reference_t<decltype(state.*Field)>;
  // Assigning nil resets the field to its type's default, for example port to 0 and host to an
  // empty text.
  state.*Field = value.isNone() ? T() : fromValue<T>(value.plain());
};

}  // namespace

Class& LoginState::type() {
  using S = LoginState;
  static Class c = Class::of<S>("LoginState", Object::type())
                       .property("host", read<&S::host>, write<&S::host>)
                       .property("port", read<&S::port>, write<&S::port>)
                       .property("account", read<&S::account>, write<&S::account>)
                       .property("requestId", read<&S::requestId>, write<&S::requestId>)
                       .property("characters", read<&S::characters>, write<&S::characters>)
                       .property("motdNumber", read<&S::motdNumber>, write<&S::motdNumber>)
                       .property("motdMessage", read<&S::motdMessage>, write<&S::motdMessage>)
                       .property("characterAccount", read<&S::characterAccount>, write<&S::characterAccount>)
                       .property("stayLogged", read<&S::stayLogged>, write<&S::stayLogged>)
                       .property("clientVersion", read<&S::clientVersion>, write<&S::clientVersion>)
                       .property("currentRsa", read<&S::currentRsa>, write<&S::currentRsa>);
  return c;
}

LoginState& loginState() {
  // Made at the first call and held by this static reference, so every caller gets the same
  // object.
  static Ref<LoginState> state = make<LoginState>();
  return *state;
}

}  // namespace qn
