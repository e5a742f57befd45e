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
  /// From now on it does not hear its signal any more.
  void disconnect() { ended_ = true; }
  bool isConnected() const { return !ended_ && isAlive(); }
  /// The handler as it was given: a script's function is found again by it.
  virtual Ref<Callable> given() { return this; }
  /// It ends with its owner; with a class, it hears only the senders of that class.
  void belongTo(Object* owner, const Class* only = nullptr) {
    owner_ = Weak<Object>(owner);
    only_ = only;
    if (owner && owner->isDestroyed()) disconnect();
  }

 protected:
  /// Whether all is still there that the handler works with. A script may have kept it for longer, to call it itself.
  bool isAlive() const { return !senderEnded_ && (owner_ || !owner_.wasSet()) && (code_ || !code_.wasSet()); }

 private:
  friend class SlotList;
  friend class SignalBase;
  template <class...>
  friend class SignalFor;

  static inline std::uint32_t made_ = 0;
  const std::uint32_t number_ = ++made_;
  Ref<Slot> next_;
  Weak<Object> owner_, code_;
  const Class* only_ = nullptr;  // for handlers of a whole class
  bool ended_ = false, senderEnded_ = false;
  bool front_ = false;
  bool assigned_ = false;  // by a script or a layout
  bool hidden_ = false;    // while there is an assigned one that takes its place

  // Only the first slot of a list knows these.
  Slot* last_ = nullptr;
  std::uint32_t addsUntilSweep_ = 0;
};

/// What scripts and layouts assign to a signal: nothing, a function or a list of them. Throws for anything else.
std::vector<Ref<Callable>> handlersOf(const Value& value);

/// Handlers in calling order. A class-wide list is shared by all classes that inherit the signal: there `only` names
/// the class whose handlers are meant.
class SlotList {
 public:
  bool isEmpty() const { return !first_; }
  void add(Ref<Slot> slot, bool front);
  void clear();
  /// The same because their sender ends.
  void end();
  /// Removes the first one that was made from this handler; with none, all that scripts and layouts have connected.
  bool remove(const Callable* handler, const Class* only = nullptr);

  /// What a script or a layout assigns takes the place of what was assigned before. Others go on hearing the signal.
  void assign(const std::vector<Ref<Slot>>& slots, const Class* only = nullptr);
  /// The other way round: none, the one handler, or a list.
  Value assigned(const Class* only = nullptr) const;

 protected:
  template <class...>
  friend class SignalFor;
  void dropEnded();

  Ref<Slot> first_;
};

/// What all signals have in common for those who reach them by name.
class SignalBase : public SlotList {
 public:
  /// Removes all handlers and, for this object, disables the class's default handler. Without others in its place, the
  /// default answers again.
  void replace(bool withOthers = true) {
    clear();
    replaced_ = withOthers;
  }
  /// The same by what a script or a layout assigns, but only until that ends with its code.
  void replaceWith(const std::vector<Ref<Slot>>& slots);
  bool isReplaced() const { return replaced_ || hidesOthers(); }
  /// All that hear the signal: none, the one handler, or a list.
  Value handlers() const;

 protected:
  bool hidesOthers() const { return mayHide_ && hasAssigned(); }

 private:
  bool hasAssigned() const;

  bool replaced_ = false, mayHide_ = false;
};

void reportFailure(const char* signal, const std::exception& failure);

template <class... A>
class SlotFor : public Slot {
 public:
  /// True ends the signal: the later handlers are not called.
  virtual bool run(A... arguments) = 0;
  Value call(Arguments values) override {
    if (!this->isAlive()) return {};
    return [&]<std::size_t... I>(std::index_sequence<I...>) {
      static const Value none;
      return Value(run(orDefault<A>(I < values.size() ? values[I] : none)...));
    }
    (std::index_sequence_for<A...>());
  }

 private:
  /// Whoever calls a handler may leave out what only tells how it came about, such as a click's position.
  template <class T>
  static decltype(auto) orDefault(const Value& value) {
    using Plain = std::remove_cvref_t<T>;
    if constexpr (!std::is_base_of_v<Object, Plain> && std::is_default_constructible_v<Plain>)
      return value.isNone() ? Plain() : Plain(argument<T>(value));
    else
      return argument<T>(value);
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
    return raiseFront(name, arguments...) || raiseRest(name, every, false, arguments...);
  }
  /// Only the handlers that were connected in front.
  bool raiseFront(const char* name, A... arguments) const {
    if (isEmpty() || !first_->front_) return false;
    return walk(name, first_.get(), true, false, arguments...);
  }
  /// Those of the class and the others. The first answer ends it, unless all are to hear the signal.
  bool raiseRest(const char* name, const SlotList& every, bool toAll, A... arguments) const {
    if (isEmpty() && every.isEmpty()) return false;
    bool isAnswered = !every.isEmpty() && !isReplaced() && walk(name, every.first_.get(), {}, toAll, arguments...);
    if (toAll || !isAnswered) isAnswered |= walk(name, first_.get(), false, toAll, arguments...);
    return isAnswered;
  }

 private:
  template <class First, class... Rest>
  static bool concerns(const Class* only, const First& sender, const Rest&...) {
    if constexpr (std::is_base_of_v<Object, First>)
      return sender.classOf().isA(*only);
    else
      return true;
  }
  bool walk(const char* name, Slot* slot, std::optional<bool> front, bool toAll, A... arguments) const {
    CallStack stack;
    const bool hidesOthers = this->hidesOthers();
    const std::uint32_t latest = Slot::made_;
    bool isAnswered = false;
    for (; slot && (toAll || !isAnswered); slot = slot->next_.get()) {
      if (!slot->isConnected() || (front && slot->front_ != *front) || (hidesOthers && slot->hidden_)) continue;
      if (slot->number_ > latest) continue;  // it waits for the next time
      if constexpr (sizeof...(A) > 0)
        if (slot->only_ && !concerns(slot->only_, arguments...)) continue;
      CodeOwnerScope code(slot->code_.get());
      const ProfileScope probe(Work::Handler, name);
      try {
        isAnswered |= static_cast<SlotFor<A...>*>(slot)->run(arguments...);
      } catch (const std::exception& failure) {
        reportFailure(name, failure);
      }
    }
    return isAnswered;
  }
};

/// An event that others can hear: a member of the class that raises it, under the name by which scripts and
/// layouts know it. The first argument is the sender.
///
///     Signal<"onValueChange", SpinBox&, int> valueChanged;
///     valueChanged(*this, value);
///
/// Handlers run in order until one answers true; a failing one is logged and the next runs. Handlers may
/// connect, disconnect and destroy whatever they like, the sender included. One that is connected meanwhile hears the
/// signal from the next time on.
template <FixedText N, class... A>
class Signal : public SignalFor<A...> {
 public:
  bool operator()(std::type_identity_t<A>... arguments) const {
    return this->raise(N.text, every(), std::forward<A>(arguments)...);
  }
  /// In two steps, for a sender that answers in between.
  bool front(std::type_identity_t<A>... arguments) const {
    return this->raiseFront(N.text, std::forward<A>(arguments)...);
  }
  bool rest(std::type_identity_t<A>... arguments) const {
    return this->raiseRest(N.text, every(), false, std::forward<A>(arguments)...);
  }
  /// The same, but an answer does not keep it from the later handlers.
  bool restToAll(std::type_identity_t<A>... arguments) const {
    return this->raiseRest(N.text, every(), true, std::forward<A>(arguments)...);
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
