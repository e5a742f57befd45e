#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

namespace qn {

/// The base class of reference-counted objects: one lives as long as a Ref holds it.
///
/// A handler may destroy the object that it runs on, so deletion is deferred until the call stack is empty (see
/// CallStack). Only for the event loop's thread.
class RefCounted {
 public:
  RefCounted() = default;
  RefCounted(const RefCounted&) : count_(0) {}
  RefCounted& operator=(const RefCounted&) { return *this; }

  void retain() const { ++count_; }
  void release() const {
    if (--count_ == 0) deleteLater(this);
  }

 protected:
  virtual ~RefCounted() = default;

 private:
  friend class CallStack;
  static void deleteLater(const RefCounted* dead);

  mutable int count_ = 0;
  mutable bool isQueued_ = false;
};

namespace detail {
[[noreturn]] void throwGone();
}

/// Dereferences a pointer that is only null when a script has removed its object: throws instead of crashing.
template <class T>
T& needed(T* object) {
  if (!object) [[unlikely]]
    detail::throwGone();
  return *object;
}

/// A counted reference.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : object_(object) {
    if (object_) object_->retain();
  }
  Ref(const Ref& other) : Ref(other.object_) {}
  Ref(Ref&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(other.get()) {}
  ~Ref() {
    if (object_) object_->release();
  }
  Ref& operator=(Ref other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }

  T* get() const { return object_; }
  // These two throw when there is none.
  T& operator*() const { return needed(object_); }
  T* operator->() const { return &needed(object_); }
  explicit operator bool() const { return object_ != nullptr; }
  friend bool operator==(const Ref& a, const Ref& b) { return a.object_ == b.object_; }
  friend bool operator==(const Ref& a, const T* b) { return a.object_ == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a.object_; }

 private:
  T* object_ = nullptr;
};

template <class T, class... Args>
Ref<T> make(Args&&... args) {
  return Ref<T>(new T(std::forward<Args>(args)...));
}

/// Marks a scope in which code may hold plain pointers; whoever calls handlers opens one. When the outermost ends, the
/// deferred deletions are carried out.
class CallStack {
 public:
  CallStack() { ++depth_; }
  ~CallStack() {
    if (--depth_ == 0 && waiting_) sweep();
  }
  CallStack(const CallStack&) = delete;
  CallStack& operator=(const CallStack&) = delete;

 private:
  friend class RefCounted;
  static void sweep();

  static inline int depth_ = 0;
  static inline bool waiting_ = false;
};

}  // namespace qn
