#pragma once

#include <cstring>
#include <unordered_map>

#include "engine/base/convert.h"
#include "engine/base/signal.h"

namespace qn {

/// A C++ function that can be called with values: a member function, or a function that takes the object first.
/// Its code is shared by all functions of one signature.
class Invoker {
 public:
  Invoker() = default;

  template <class T, class R, class... A>
  Invoker(R (T::*function)(A...)) {
    keep(function, [](const Invoker& self, Object& object, Arguments arguments) {
      return run<A...>(arguments, [&](A... a) -> R {
        return (static_cast<T&>(object).*self.as<R (T::*)(A...)>())(std::forward<A>(a)...);
      });
    });
  }
  template <class T, class R, class... A>
  Invoker(R (T::*function)(A...) const) {
    keep(function, [](const Invoker& self, Object& object, Arguments arguments) {
      return run<A...>(arguments, [&](A... a) -> R {
        return (static_cast<const T&>(object).*self.as<R (T::*)(A...) const>())(std::forward<A>(a)...);
      });
    });
  }
  template <class R, class T, class... A>
  Invoker(R (*function)(T&, A...)) {
    keep(function, [](const Invoker& self, Object& object, Arguments arguments) {
      return run<A...>(arguments, [&](A... a) -> R {
        return self.as<R (*)(T&, A...)>()(static_cast<T&>(object), std::forward<A>(a)...);
      });
    });
  }
  /// A lambda without captures: `[](Widget& widget, int width) { ... }`.
  template <class F>
    requires requires(F f) { +f; } && std::is_class_v<F>
  Invoker(F function) : Invoker(+function) {}

  Value operator()(Object& object, Arguments arguments) const { return call_(*this, object, arguments); }
  explicit operator bool() const { return call_ != nullptr; }

  /// Calls a function with the values that its parameters ask for.
  template <class... A, class F>
  static Value run(Arguments arguments, F&& function) {
    if constexpr (std::is_same_v<void(std::remove_cvref_t<A>...), void(Arguments)>) {
      return answer([&] { return function(arguments); });
    } else {
      return [&]<std::size_t... I>(std::index_sequence<I...>) {
        static const Value none;
        return answer([&]() -> decltype(auto) {
          return function(argument<A>(I < arguments.size() ? arguments[I] : none)...);
        });
      }(std::index_sequence_for<A...>());
    }
  }

 private:
  template <class F>
  void keep(F function, Value (*call)(const Invoker&, Object&, Arguments)) {
    static_assert(sizeof function <= sizeof function_);
    std::memcpy(function_, &function, sizeof function);
    call_ = call;
  }
  template <class F>
  F as() const {
    F function;
    std::memcpy(&function, function_, sizeof function);
    return function;
  }
  template <class F>
  static Value answer(F&& function) {
    if constexpr (std::is_void_v<decltype(function())>) {
      function();
      return {};
    } else {
      return toValue<std::remove_cvref_t<decltype(function())>>(function());
    }
  }

  alignas(void*) unsigned char function_[2 * sizeof(void*)] = {};
  Value (*call_)(const Invoker&, Object&, Arguments) = nullptr;
};

class Member;

/// How a signal is reached by name.
struct SignalAccess {
  SignalBase& (*of)(const Member&, Object&) = nullptr;
  SlotList& (*every)() = nullptr;
  Ref<Slot> (*slot)(Ref<Callable>) = nullptr;
};

/// One described name of a class: a property, an operation or a signal.
class Member {
 public:
  bool isOperation() const { return bool(operation_); }
  bool isSignal() const { return signal_.of != nullptr; }
  bool isProperty() const { return bool(get_); }
  bool canWrite() const { return isSignal() || bool(set_); }

  /// A property's value, or a signal's handlers; operations read as none (callers ask isOperation).
  Value read(Object& object) const;
  void write(Object& object, const Value& value) const;
  Value call(Object& object, Arguments arguments) const { return operation_(answering(object), arguments); }

  SignalBase& signalOf(Object& object) const { return signal_.of(*this, object); }
  SlotList& everySlot() const { return signal_.every(); }
  Ref<Slot> slotFor(Ref<Callable> handler) const { return signal_.slot(std::move(handler)); }
  std::vector<Ref<Slot>> slotsFor(const Value& handlers) const;
  /// The handler hears every object of this class.
  void connectEvery(const Class& only, Ref<Callable> handler, bool front) const;

 private:
  friend class Class;
  Object& answering(Object& object) const { return answerer_ ? answerer_(object) : object; }

  Object& (*answerer_)(Object&) = nullptr;
  Invoker get_, set_, operation_;
  SignalAccess signal_;
  unsigned char offset_[sizeof(void*)] = {};  // the signal's pointer to member
};

/// What a class offers by name, said once beside its code and read by scripts, layouts, templates, the inspector
/// and late calls alike:
///
///     Class& SpinBox::type() {
///       static Class c = Class::of<SpinBox>("UISpinBox", TextEdit::type())
///                            .property("value", &SpinBox::value, &SpinBox::setValue)
///                            .operation("upSpin", &SpinBox::upSpin)
///                            .signal(&SpinBox::valueChanged);
///       return c;
///     }
///
/// A property "value" is also reached by the operations getValue, setValue and, for flags, isValue.
class Class {
 public:
  template <class T>
  static Class of(Name name, Class& base) {
    Class c(name, &base);
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
      c.create_ = [] { return Ref<Object>(new T); };
    return c;
  }
  template <class T>
  static Class of(Name name) {
    return Class(name, nullptr);
  }

  Class&& property(std::string_view name, Invoker get, Invoker set = {}) &&;
  Class&& operation(Name name, Invoker function) &&;
  template <class T, FixedText N, class... A>
  Class&& signal(Signal<N, A...> T::*signal) && {
    Member member;
    static_assert(sizeof signal == sizeof member.offset_);
    std::memcpy(member.offset_, &signal, sizeof signal);
    member.signal_ = {[](const Member& self, Object& object) -> SignalBase& {
                        Signal<N, A...> T::*signal;
                        std::memcpy(&signal, self.offset_, sizeof signal);
                        return static_cast<T&>(object).*signal;
                      },
                      &Signal<N, A...>::every, &Signal<N, A...>::slotFor};
    return std::move(*this).add(Name(N.text), member);
  }
  /// A signal that is not stored in the objects themselves.
  Class&& signal(Name name, SignalAccess access) &&;
  /// Delegates all that `other` describes to the object that `answerer` returns, as an item does to its type.
  Class&& answeredBy(const Class& other, Object& (*answerer)(Object&)) &&;

  /// Marks a singleton, such as a module or a service: scripts call its operations with "." instead of ":".
  Class&& nameSpace() && {
    nameSpace_ = true;
    return std::move(*this);
  }
  bool isNameSpace() const { return nameSpace_ || (base_ && base_->isNameSpace()); }

  /// Marks what scripts and layouts may change at will, as they may widgets: a handler that they assign takes the place
  /// of all others. Elsewhere it only takes the place of one that was assigned, and the client still hears the signal.
  Class&& replaceable() && {
    replaceable_ = true;
    return std::move(*this);
  }
  bool isReplaceable() const { return replaceable_ || (base_ && base_->isReplaceable()); }

  Name name() const { return name_; }
  Class* base() const { return base_; }
  bool isA(const Class& other) const;

  /// What this class or one of its bases describes under the name, or none.
  const Member* find(Name name) const;
  /// Every name that this class itself describes, for lists and the inspector.
  std::vector<Name> names() const;

  /// A new object, or none for a class that only C++ can make.
  Ref<Object> create() const { return create_ ? create_() : nullptr; }

  /// Fields that every instance reads when it has none of its own.
  const Value& field(Name name) const;
  void setField(Name name, Value value);

 private:
  Class(Name name, Class* base) : name_(name), base_(base) {}
  Class&& add(Name name, Member member) &&;

  Name name_;
  Class* base_;
  bool nameSpace_ = false, replaceable_ = false;
  Ref<Object> (*create_)() = nullptr;
  std::unordered_map<Name, Member> members_;
  std::unordered_map<Name, Value> fields_;
};

namespace detail {

template <class R, class... A>
class FunctionCallable final : public Callable {
 public:
  explicit FunctionCallable(std::function<R(A...)> function) : function_(std::move(function)) {}
  Value call(Arguments arguments) override {
    return Invoker::run<A...>(arguments, [&](A... a) -> R { return function_(std::forward<A>(a)...); });
  }

 private:
  std::function<R(A...)> function_;
};

template <class R, class... A>
Ref<Callable> callableOf(std::function<R(A...)> function) {
  return new FunctionCallable<R, A...>(std::move(function));
}

}  // namespace detail

template <class Function>
Value toCallable(Function function) {
  return detail::callableOf(std::function(std::move(function)));
}

}  // namespace qn
