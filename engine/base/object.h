#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/base/name.h"
#include "engine/base/ref_counted.h"
#include "engine/base/value.h"

namespace qn {

class Class;

/// What scripts, layouts, templates and the inspector reach by name: widgets, world objects, services, modules.
///
/// Each class describes once what it offers (see class.h); besides that, an object takes any further field.
class Object : public RefCounted {
 public:
  Object();
  ~Object() override;

  static Class& type();
  virtual Class& classOf() const { return type(); }

  /// As scripts see it: a free field of this name, else what `part` answers, else what the class describes, else
  /// a field of the class record; none when there is nothing.
  Value get(Name name) const;
  /// Gives a described property or signal its new value, or sets a free field. Throws when the value does not fit.
  void set(Name name, Value value);
  /// Throws when there is no such operation or when it fails.
  Value call(Name operation, Arguments arguments = {});

  /// Like get, but only the free fields and `part`: nothing that comes from the class.
  Value own(Name name) const;

  /// Only the free fields, ignoring what the class describes.
  const Value& field(Name name) const;
  void setField(Name name, Value value);

  /// Ends its life in the program, whoever still refers to it: weak references are empty from now on. Its fields
  /// can still be read.
  virtual void destroy();
  bool isDestroyed() const { return destroyed_; }

 protected:
  /// A look-up of dynamic names that belong to this object, such as a widget's children by id.
  virtual Value part(Name) const { return {}; }

 private:
  template <class T>
  friend class Weak;
  struct Life {
    Object* object;
    int watchers;
  };
  Life* life() const;
  void endLife();

  using Fields = std::vector<std::pair<Name, Value>>;
  std::unique_ptr<Fields> fields_;
  mutable Life* life_ = nullptr;
  bool destroyed_ = false;
};

/// In every class that describes something of its own: `OBJECT(SpinBox)`, and `Class& SpinBox::type()` beside its code.
#define OBJECT(T)                                          \
 public:                                                   \
  static ::qn::Class& type();                              \
  ::qn::Class& classOf() const override { return type(); } \
                                                           \
 private:

/// A weak reference. Whatever waits (a timer, a web answer, a pooled row) holds one.
template <class T>
class Weak {
 public:
  Weak() = default;
  Weak(T* object) : life_(object && !object->isDestroyed() ? object->life() : nullptr) { watch(); }
  Weak(const Ref<T>& object) : Weak(object.get()) {}
  Weak(const Weak& other) : life_(other.life_) { watch(); }
  Weak(Weak&& other) noexcept : life_(std::exchange(other.life_, nullptr)) {}
  ~Weak() {
    if (life_ && --life_->watchers == 0 && !life_->object) delete life_;
  }
  Weak& operator=(Weak other) noexcept {
    std::swap(life_, other.life_);
    return *this;
  }

  /// The object, or none when it has been destroyed or freed.
  T* get() const { return life_ ? static_cast<T*>(life_->object) : nullptr; }
  /// Throws when there is none.
  T* operator->() const { return &needed(get()); }
  explicit operator bool() const { return get() != nullptr; }
  /// Whether it ever referred to something.
  bool wasSet() const { return life_ != nullptr; }

 private:
  void watch() {
    if (life_) ++life_->watchers;
  }
  Object::Life* life_ = nullptr;
};

}  // namespace qn
