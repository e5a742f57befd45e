/*
 * Keeps the members that a class describes and serves them to whoever asks by name. Chained
 * builder calls fill the map while the class is made; later a lookup walks from a class to its
 * bases, so the nearest description wins. The member found then reads, writes or calls through its
 * stored function, on the object itself or on the one that answers for it.
 */
#include "engine/base/class.h"

namespace qn {

Value Member::read(Object& object) const {
  if (get_) return get_(answering(object), {});
  if (isSignal()) return object.classOf().isReplaceable() ? signalOf(object).handlers() : signalOf(object).assigned();
  return {};
}

void Member::write(Object& object, const Value& value) const {
  if (!isSignal()) {
    set_(answering(object), {&value, 1});
    return;
  }
  // All slots are made before the signal is touched, so a handler that fails to convert leaves the
  // old ones in place.
  const std::vector<Ref<Slot>> slots = slotsFor(value);
  SignalBase& signal = signalOf(object);
  if (!object.classOf().isReplaceable())
    signal.assign(slots);
  else if (slots.empty())
    signal.replace(!value.isNone());
  else
    signal.replaceWith(slots);
}

std::vector<Ref<Slot>> Member::slotsFor(const Value& value) const {
  std::vector<Ref<Slot>> slots;
  for (const Ref<Callable>& handler : handlersOf(value)) slots.push_back(slotFor(handler));
  return slots;
}

void Member::connectEvery(const Class& only, Ref<Callable> handler, bool front) const {
  Ref<Slot> slot = slotFor(std::move(handler));
  slot->belongTo(nullptr, &only);
  everySlot().add(std::move(slot), front);
}

Class&& Class::property(std::string_view name, Invoker get, Invoker set) && {
  Member member;
  member.get_ = get;
  member.set_ = set;
  std::string capital(name);
  // ASCII capitals lie 32 below the small letters: "value" becomes "Value", and from that getValue
  // and isValue.
  capital[0] = static_cast<char>(capital[0] - (capital[0] >= 'a' && capital[0] <= 'z' ? 32 : 0));
  std::move(*this).add(Name(name), member);
  std::move(*this).operation(Name("get" + capital), get);
  std::move(*this).operation(Name("is" + capital), get);
  if (set) std::move(*this).operation(Name("set" + capital), set);
  return std::move(*this);
}

Class&& Class::operation(Name name, Invoker function) && {
  Member member;
  member.operation_ = function;
  return std::move(*this).add(name, member);
}

Class&& Class::signal(Name name, SignalAccess access) && {
  Member member;
  member.signal_ = access;
  return std::move(*this).add(name, member);
}

Class&& Class::answeredBy(const Class& other, Object& (*answerer)(Object&)) && {
  for (const auto& [name, described] : other.members_) {
    // signalOf takes the object as given and does not ask the answerer, so a signal cannot be
    // delegated this way.
    if (described.isSignal()) continue;
    Member member = described;
    member.answerer_ = answerer;
    std::move(*this).add(name, member);
  }
  return std::move(*this);
}

// A name given twice keeps its later description, so what follows answeredBy in the chain
// overrides what that copied.
Class&& Class::add(Name name, Member member) && {
  members_.insert_or_assign(name, member);
  return std::move(*this);
}

bool Class::isA(const Class& other) const {
  for (const Class* c = this; c; c = c->base_)
    if (c == &other) return true;
  return false;
}

const Member* Class::find(Name name) const {
  for (const Class* c = this; c; c = c->base_) {
    auto found = c->members_.find(name);
    if (found != c->members_.end()) return &found->second;
  }
  return nullptr;
}

std::vector<Name> Class::names() const {
  std::vector<Name> names;
  for (const auto& [name, member] : members_) names.push_back(name);
  return names;
}

const Value& Class::field(Name name) const {
  static const Value none;
  for (const Class* c = this; c; c = c->base_) {
    auto found = c->fields_.find(name);
    if (found != c->fields_.end()) return found->second;
  }
  return none;
}

// Setting none removes the entry, so that reads fall through to the base class again.
void Class::setField(Name name, Value value) {
  if (value.isNone())
    fields_.erase(name);
  else
    fields_.insert_or_assign(name, std::move(value));
}

Object* detail::objectOf(const Value& value, const Class& c) {
  if (value.isNone()) return nullptr;
  Object* object = value.object();
  if (!object || !object->classOf().isA(c)) throw WrongKind(c.name().text().c_str(), value);
  return object;
}

}  // namespace qn
