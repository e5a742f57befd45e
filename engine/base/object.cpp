/*
 * Resolves names on an object, and ends its life together with what it owns. Writing prefers a
 * writable member of the class, while reading prefers free fields, so a free field can hide a
 * member. Destroying is separate from freeing: destroy() empties the weak references and follows
 * the side table that endWith fills, while whoever holds a reference keeps the memory.
 */
#include "engine/base/object.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/census.h"
#include "engine/base/class.h"
#include "engine/base/destroyed_field_hook.h"
#include "engine/base/ownership.h"

namespace qn {

namespace {

struct Ownership {
  Ref<Object> owner;  // kept, so that no other object gets its address
  Ref<Object> owned;
};

/// A side table instead of a member, since few objects own anything.
auto& ownerships() {
  static auto* byOwner = new std::unordered_multimap<const Object*, Ownership>;
  return *byOwner;
}

}  // namespace

void endWith(Object* owner, Object& owned) {
  const CallStack stack;
  // Removing the old entry first is what leaves an object with one owner at most. The same pass
  // drops entries whose owned object is already destroyed, which would otherwise keep both objects
  // referenced.
  std::erase_if(ownerships(), [&](const auto& entry) {
    const Ownership& known = entry.second;
    return known.owned.get() == &owned || known.owned->isDestroyed();
  });
  // An owner that is already gone will not pass through destroy() for this object, so it ends at
  // once.
  if (owner && owner->isDestroyed())
    owned.destroy();
  else if (owner)
    ownerships().emplace(owner, Ownership{owner, &owned});
}

Object::Object() { Census::note(this); }

Object::~Object() {
  Census::forget(this);  // not every object is freed by its last reference
  endLife();
}

// The record is shared with the weak references. Whoever leaves last deletes it: this object when
// nobody watches, else the last Weak, which finds the null pointer here.
void Object::endLife() {
  if (!life_) return;
  life_->object = nullptr;
  if (life_->watchers == 0) delete life_;
  life_ = nullptr;
}

Object::Life* Object::life() const {
  if (!life_) life_ = new Life{const_cast<Object*>(this), 0};
  return life_;
}

// Each entry is taken out of the table before its object is destroyed, so the loop holds no
// iterator while that call changes the table, and two objects that own each other come to an end.
void Object::destroy() {
  destroyed_ = true;
  endLife();
  if (!fields_ && !ownerships().contains(this)) return;
  const CallStack stack;
  if (fields_ && destroyedFieldHook)
    std::erase_if(*fields_, [this](const auto& field) { return destroyedFieldHook(*this, field.first, field.second); });
  while (const auto entry = ownerships().extract(this)) entry.mapped().owned->destroy();
}

Class& Object::type() {
  static Class c = Class::of<Object>("Object").operation("isDestroyed", &Object::isDestroyed);
  return c;
}

const Value& Object::field(Name name) const {
  static const Value none;
  if (!fields_) return none;
  auto found = std::ranges::find(*fields_, name, &Fields::value_type::first);
  return found == fields_->end() ? none : found->second;
}

// None is never stored: setting it removes the field, so a later get falls through to `part` and
// the class again.
void Object::setField(Name name, Value value) {
  if (!fields_) fields_ = std::make_unique<Fields>();
  auto found = std::ranges::find(*fields_, name, &Fields::value_type::first);
  if (found == fields_->end()) {
    if (!value.isNone()) fields_->emplace_back(name, std::move(value));
  } else if (value.isNone()) {
    fields_->erase(found);
  } else {
    found->second = std::move(value);
  }
}

Value Object::own(Name name) const {
  const Value& free = field(name);
  return free.isNone() ? part(name) : free;
}

Value Object::get(Name name) const {
  if (Value value = own(name); !value.isNone()) return value;
  Class& c = classOf();
  if (const Member* member = c.find(name)) return member->read(const_cast<Object&>(*this));
  return c.field(name);
}

void Object::set(Name name, Value value) {
  const Member* member = classOf().find(name);
  if (member && member->canWrite())
    member->write(*this, value);
  else
    setField(name, std::move(value));
}

Value Object::call(Name operation, Arguments arguments) {
  // A copy, so the callable lives on even if the call replaces or removes this very field.
  const Value own = field(operation);
  if (Callable* callable = own.callable()) {
    if (classOf().isNameSpace()) return callable->call(arguments);
    // A function in a free field gets the object as its first argument: call("f", {1, 2}) passes
    // (this, 1, 2). A name space passes just (1, 2).
    List withSelf{Value(this)};
    withSelf.insert(withSelf.end(), arguments.begin(), arguments.end());
    return callable->call(withSelf);
  }
  const Member* member = classOf().find(operation);
  if (!member || !member->isOperation())
    throw std::runtime_error(classOf().name().text() + " has no operation " + operation.text());
  return member->call(*this, arguments);
}

}  // namespace qn
