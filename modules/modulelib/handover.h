#pragma once

#include <any>
#include <optional>

// A change of language reloads all modules, even in the middle of a game. A module passes the state that would be lost
// to its next instance, in a struct of its own:
//
//     void onGameEnd() override { handOver(OpenLetter{text()}); }
//     void onGameStart() override {
//       if (const auto letter = takeOver<OpenLetter>()) show(letter->text);
//     }
namespace qn {

/// After what a state is still there to be taken over.
enum class Outlasts {
  Reload,
  LostConnection,  // or a death, too: the same character is back within five minutes
};

namespace modulelib {
/// Its address identifies the type; typeid cannot tell apart like-named types of two unnamed namespaces.
template <class T>
inline char handoverKey;
void leaveForSuccessor(const char* key, std::any state, Outlasts what);
/// Empty when there is none.
std::any takeFromPredecessor(const char* key);
}  // namespace modulelib

/// Nothing is kept when the game really ends, and nothing reaches another one. What is still waiting to be taken over
/// stays as it is.
template <class T>
void handOver(T state, Outlasts what = Outlasts::Reload) {
  modulelib::leaveForSuccessor(&modulelib::handoverKey<T>, std::move(state), what);
}

template <class T>
std::optional<T> takeOver() {
  std::any state = modulelib::takeFromPredecessor(&modulelib::handoverKey<T>);
  return state.has_value() ? std::optional(std::any_cast<T>(std::move(state))) : std::nullopt;
}

}  // namespace qn
