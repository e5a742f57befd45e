#pragma once

#include <algorithm>
#include <exception>

#include "engine/base/convert.h"
#include "engine/base/profile_scope.h"

namespace qn {

/// A string literal as a template argument.
template <std::size_t N>
struct FixedText {
  constexpr FixedText(const char (&characters)[N]) { std::copy_n(characters, N, text); }
  char text[N];
};

/// Sets the owner of the running code for its scope: the module or script set on whose behalf handlers and timers are
/// created. Relative paths are resolved in its folder, and what it created is destroyed with it.
class CodeOwnerScope {
 public:
  explicit CodeOwnerScope(Object* code) : before_(std::exchange(code_, code)) {}
  ~CodeOwnerScope() { code_ = before_; }
  CodeOwnerScope(const CodeOwnerScope&) = delete;
  CodeOwnerScope& operator=(const CodeOwnerScope&) = delete;

  static Object* code() { return code_; }

 private:
  static inline Object* code_ = nullptr;
  Object* before_;
};

/// One handler of one signal.
class Slot : public Callable {
 public:
  Slot() : code_(CodeOwnerScope::code()) {}
  /// From now on it is not called any more.
  void disconnect() { ended_ = true; }
  bool isConnected() const;
  /// The handler as it was given: a script's function is found again by it.
  virtual Ref<Callable> given() { return this; }
  /// It ends with its owner; with a class, it hears only the senders of that class.
  void belongTo(Object* owner, const Class* only = nullptr) {
    owner_ = Weak<Object>(owner);
    only_ = only;
    if (owner && owner->isDestroyed()) disconnect();
  }

 private:
  friend class SlotList;
  template <class...>
  friend class SignalFor;

  Ref<Slot> next_;
  Weak<Object> owner_, code_;
  const Class* only_ = nullptr;  // for handlers of a whole class
  bool ended_ = false;
};

/// What scripts and layouts assign to a signal: nothing, a function or a list of them. Throws for anything else.
std::vector<Ref<Callable>> handlersOf(const Value& value);

/// Handlers in calling order. A class-wide list is shared by all classes that inherit the signal: there `only` names
/// the class whose handlers are meant.
class SlotList {
 public:
  bool isEmpty() const { return !first_; }
  void add(Ref<Slot> slot, bool front);
  void clear(const Class* only = nullptr);
  /// Removes the first one that was made from this handler.
  bool remove(const Callable* handler, const Class* only = nullptr);
  /// The other way round: none, the one handler, or a list.
  Value handlers(const Class* only = nullptr) const;

 protected:
  template <class...>
  friend class SignalFor;
  void dropEnded();

  Ref<Slot> first_;
};

/// What all signals have in common for those who reach them by name.
class SignalBase : public SlotList {
 public:
  /// Removes all handlers and, for this object, disables the class's default handler: one that a script or a layout
  /// assigns takes its place. With nothing assigned, the default answers again.
  void replace(bool withOthers = true) {
    clear();
    replaced_ = withOthers;
  }
  bool isReplaced() const { return replaced_; }

 private:
  bool replaced_ = false;
};

void reportFailure(const char* signal, const std::exception& failure);

template <class... A>
class SlotFor : public Slot {
 public:
  /// True ends the signal: the later handlers are not called.
  virtual bool run(A... arguments) = 0;
  Value call(Arguments values) override {
    return [&]<std::size_t... I>(std::index_sequence<I...>) {
      static const Value none;
      return Value(run(argument<A>(I < values.size() ? values[I] : none)...));
    }
    (std::index_sequence_for<A...>());
  }
};

/// A handler written in C++. It may leave out the sender, or take nothing at all.
template <class F, class... A>
class CodeSlot final : public SlotFor<A...> {
 public:
  explicit CodeSlot(F function) : function_(std::move(function)) {}
  bool run(A... arguments) override {
    if constexpr (std::is_invocable_v<F&, A...>)
      return answer([&] { return function_(std::forward<A>(arguments)...); });
    else if constexpr (sizeof...(A) > 1 && invocableWithoutSender())
      return withoutSender(std::forward<A>(arguments)...);
    else
      return answer([&] { return function_(); });
  }

 private:
  template <class First, class... Rest>
  static constexpr bool withoutFirst() {
    return std::is_invocable_v<F&, Rest...>;
  }
  static constexpr bool invocableWithoutSender() { return withoutFirst<A...>(); }
  template <class First, class... Rest>
  bool withoutSender(First&&, Rest&&... rest) {
    return answer([&] { return function_(std::forward<Rest>(rest)...); });
  }
  template <class G>
  static bool answer(G&& call) {
    if constexpr (std::is_same_v<decltype(call()), bool>)
      return call();
    else
      return call(), false;
  }
  F function_;
};

/// A handler from outside C++.
template <class... A>
class ValueSlot final : public SlotFor<A...> {
 public:
  explicit ValueSlot(Ref<Callable> handler) : handler_(std::move(handler)) {}
  bool run(A... arguments) override {
    const Value values[] = {toValue<std::remove_cvref_t<A>>(arguments)..., Value()};
    return handler_->call({values, sizeof...(A)}).isTrue();
  }
  Value call(Arguments values) override { return handler_->call(values); }
  Ref<Callable> given() override { return handler_; }

 private:
  Ref<Callable> handler_;
};

template <class... A>
class SignalFor : public SignalBase {
 protected:
  bool raise(const char* name, const SlotList& every, A... arguments) const {
    if (isEmpty() && every.isEmpty()) return false;
    CallStack stack;
    if (!every.isEmpty() && !isReplaced() && walk(name, every.first_.get(), arguments...)) return true;
    return walk(name, first_.get(), arguments...);
  }

 private:
  template <class First, class... Rest>
  static bool concerns(const Class* only, const First& sender, const Rest&...) {
    if constexpr (std::is_base_of_v<Object, First>)
      return sender.classOf().isA(*only);
    else
      return true;
  }
  static bool walk(const char* name, Slot* slot, A... arguments) {
    for (; slot; slot = slot->next_.get()) {
      if (!slot->isConnected()) continue;
      if constexpr (sizeof...(A) > 0)
        if (slot->only_ && !concerns(slot->only_, arguments...)) continue;
      CodeOwnerScope code(slot->code_.get());
      const ProfileScope probe(Work::Handler, name);
      try {
        if (static_cast<SlotFor<A...>*>(slot)->run(arguments...)) return true;
      } catch (const std::exception& failure) {
        reportFailure(name, failure);
      }
    }
    return false;
  }
};

/// An event that others can hear: a member of the class that raises it, under the name by which scripts and
/// layouts know it. The first argument is the sender.
///
///     Signal<"onValueChange", SpinBox&, int> valueChanged;
///     valueChanged(*this, value);
///
/// Handlers run in order until one answers true; a failing one is logged and the next runs. Handlers may
/// connect, disconnect and destroy whatever they like, the sender included.
template <FixedText N, class... A>
class Signal : public SignalFor<A...> {
 public:
  bool operator()(std::type_identity_t<A>... arguments) const {
    return this->raise(N.text, every(), std::forward<A>(arguments)...);
  }
  /// The handlers that hear every object of a class.
  static SlotList& every() {
    static auto* list = new SlotList;
    return *list;
  }
  static Ref<Slot> slotFor(Ref<Callable> handler) { return new ValueSlot<A...>(std::move(handler)); }
};

enum class Order { Last, First };

/// Calls the handler whenever the signal is raised, until its owner is destroyed or the slot is disconnected.
template <class F, FixedText N, class... A>
Ref<Slot> connect(Object* owner, Signal<N, A...>& signal, F handler, Order order = Order::Last) {
  Ref<Slot> slot = new CodeSlot<F, A...>(std::move(handler));
  slot->belongTo(owner);
  signal.add(slot, order == Order::First);
  return slot;
}

/// The same for every object of class T, also those made later: `connectEvery(this, &Creature::walked, ...)`.
template <class T, class F, FixedText N, class... A>
Ref<Slot> connectEvery(Object* owner, Signal<N, A...> T::*, F handler, Order order = Order::Last) {
  Ref<Slot> slot = new CodeSlot<F, A...>(std::move(handler));
  slot->belongTo(owner, &T::type());
  Signal<N, A...>::every().add(slot, order == Order::First);
  return slot;
}

}  // namespace qn
