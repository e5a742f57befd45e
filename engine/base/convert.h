#pragma once

#include <algorithm>
#include <array>
#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <cmath>
#include <functional>
#include <limits>
#include <map>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/base/class_fwd.h"
#include "engine/base/object.h"
#include "engine/base/text.h"
#include "engine/base/value.h"

/// Names the fields of a plain struct once. From that follow its form in scripts, in JSON, in a log and on the wire.
#define DESCRIBE(T, ...) BOOST_DESCRIBE_STRUCT(T, (), (__VA_ARGS__))

namespace qn {

/// Thrown for a value of the wrong type.
class WrongKind : public std::runtime_error {
 public:
  WrongKind(const char* wanted, const Value& got)
      : std::runtime_error(std::string("expected ") + wanted + ", got " + got.kindName()) {}
};

template <class T>
constexpr bool isDescribed = boost::describe::has_describe_members<T>::value;

template <class T>
using DescribedFields =
    boost::mp11::mp_rename<boost::describe::describe_members<T, boost::describe::mod_public>, boost::mp11::mp_list>;

template <class T, template <class...> class Of>
struct IsA : std::false_type {};
template <template <class...> class Of, class... T>
struct IsA<Of<T...>, Of> : std::true_type {};

template <class T>
constexpr bool isArray = false;
template <class T, std::size_t N>
constexpr bool isArray<std::array<T, N>> = true;

template <class T>
Value toValue(const T& value);
template <class T>
T fromValue(const Value& value);

/// A C++ function as a value, with the conversions that its signature asks for.
template <class Function>
Value toCallable(Function function);

namespace detail {

template <class F>
struct FunctionOf;
template <class R, class... A>
struct FunctionOf<std::function<R(A...)>> {
  static std::function<R(A...)> from(Ref<Callable> callable) {
    return [callable](A... arguments) -> R {
      const Value values[] = {toValue(arguments)..., Value()};
      Value result = callable->call({values, sizeof...(A)});
      if constexpr (!std::is_void_v<R>) return fromValue<R>(result);
    };
  }
};

/// The object of a value when it is of this class, else an error; none gives none.
Object* objectOf(const Value& value, const Class& c);

/// One field of a described struct, type-erased. Structs are converted in a loop over these, since generating code for
/// each field would take the compiler minutes.
struct Field {
  const char* name;
  void* (*in)(void* owner);
  Value (*get)(const void* field);
  void (*set)(void* field, const Value& value);
};

template <auto Member, class T>
void* fieldIn(void* owner) {
  return &(static_cast<T*>(owner)->*Member);
}
template <class F>
Value getField(const void* field) {
  return toValue(*static_cast<const F*>(field));
}
template <class F>
void setField(void* field, const Value& value) {
  *static_cast<F*>(field) = fromValue<F>(value);
}
template <class T, class... M>
std::span<const Field> fieldsOf(boost::mp11::mp_list<M...>) {
  if constexpr (sizeof...(M) == 0) {
    return {};
  } else {
    static constexpr Field fields[] = {{M::name, &fieldIn<M::pointer, T>,
                                        &getField<std::remove_cvref_t<decltype(std::declval<T>().*M::pointer)>>,
                                        &setField<std::remove_cvref_t<decltype(std::declval<T>().*M::pointer)>>}...};
    return fields;
  }
}
template <class T>
std::span<const Field> fieldsOf() {
  return fieldsOf<T>(DescribedFields<T>());
}

/// Lists of structs that have no form of their own: their elements are walked without their type too.
template <class T>
concept ReadsFromText = requires {
  T::parse(std::string_view());
};
template <class T>
concept MakesItsValue = requires(const T& element) {
  element.asValue();
};
template <class T>
constexpr bool isRecordList = false;
template <class T>
constexpr bool isRecordList<std::vector<T>> = isDescribed<T> && !ReadsFromText<T> && !MakesItsValue<T>;

List listOf(std::span<const Field> fields, const void* first, std::size_t count, std::size_t stride);
void elementsFrom(const List& given, std::span<const Field> fields, void* first, std::size_t stride);

Record recordOf(std::span<const Field> fields, const void* owner);
void fieldsFrom(const Value& given, std::span<const Field> fields, void* owner);

}  // namespace detail

template <class T>
Value toValue(const T& value) {
  if constexpr (std::is_same_v<T, Value>) {
    return value;
  } else if constexpr (requires { value.asValue(); }) {
    return value.asValue();
  } else if constexpr (std::is_enum_v<T>) {
    return static_cast<std::int64_t>(value);
  } else if constexpr (std::is_arithmetic_v<T>) {
    if constexpr (std::is_floating_point_v<T>)
      return static_cast<double>(value);
    else
      return value;
  } else if constexpr (std::is_base_of_v<Object, T>) {
    return Value(const_cast<T*>(&value));
  } else if constexpr (IsA<T, Ref>::value || std::is_pointer_v<T>) {
    if constexpr (std::is_convertible_v<T, std::string_view>)
      return std::string_view(value);
    else
      return value ? Value(const_cast<std::remove_const_t<std::remove_reference_t<decltype(*value)>>*>(&*value))
                   : Value();
  } else if constexpr (IsA<T, Weak>::value) {
    return Value(value.get());
  } else if constexpr (IsA<T, std::optional>::value) {
    return value ? toValue(*value) : Value();
  } else if constexpr (IsA<T, std::function>::value) {
    return value ? toCallable(value) : Value();
  } else if constexpr (IsA<T, std::pair>::value) {
    return List{toValue(value.first), toValue(value.second)};
  } else if constexpr (IsA<T, std::map>::value) {
    Record record;
    record.setNumbered(!std::is_same_v<typename T::key_type, std::string>);
    for (const auto& [key, entry] : value) record.append(toValue(key).asText(), toValue(entry));
    return record;
  } else if constexpr (isDescribed<T>) {
    return detail::recordOf(detail::fieldsOf<T>(), &value);
  } else if constexpr (detail::isRecordList<T>) {
    return detail::listOf(detail::fieldsOf<typename T::value_type>(), value.data(), value.size(),
                          sizeof(typename T::value_type));
  } else if constexpr (!std::is_same_v<T, List> && (IsA<T, std::vector>::value || isArray<T>)) {
    List list;
    list.reserve(value.size());
    for (const auto& entry : value) list.push_back(toValue(entry));
    return list;
  } else {
    return Value(value);
  }
}

/// Throws WrongKind. Numbers are taken from texts that hold one, and texts from numbers, as scripts expect it.
template <class T>
T fromValue(const Value& value) {
  if constexpr (std::is_same_v<T, Value>) {
    return value;
  } else if constexpr (requires { T::ofValue(value); }) {
    return T::ofValue(value);
  } else if constexpr (std::is_same_v<T, bool>) {
    return value.isTrue();
  } else if constexpr (std::is_enum_v<T>) {
    return static_cast<T>(fromValue<std::int64_t>(value));
  } else if constexpr (std::is_arithmetic_v<T>) {
    double number = value.number();
    if (value.isText()) {
      auto parsed = toNumber(value.text());
      if (!parsed) throw WrongKind("a number", value);
      number = *parsed;
    } else if (!value.isNumber()) {
      throw WrongKind("a number", value);
    }
    if constexpr (std::is_floating_point_v<T>) {
      return static_cast<T>(number);
    } else {
      // A number that is too large for the field is clamped instead of wrapping around.
      std::int64_t whole = value.isWhole() ? value.whole() : roundToWhole(number);
      if constexpr (sizeof(T) == 8) return static_cast<T>(whole);
      if (whole < static_cast<std::int64_t>(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
      if (whole > static_cast<std::int64_t>(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
      return static_cast<T>(whole);
    }
  } else if constexpr (std::is_same_v<T, std::string>) {
    if (value.isText()) return value.text();
    if (value.isNumber()) return value.asText();
    throw WrongKind("a text", value);
  } else if constexpr (std::is_pointer_v<T>) {
    using C = std::remove_const_t<std::remove_pointer_t<T>>;
    return static_cast<C*>(detail::objectOf(value, C::type()));
  } else if constexpr (std::is_same_v<T, Ref<Callable>>) {
    if (!value.isCallable() && !value.isNone()) throw WrongKind("a function", value);
    return value.callable();
  } else if constexpr (IsA<T, Ref>::value) {
    using C = std::remove_reference_t<decltype(*std::declval<T>())>;
    return static_cast<C*>(detail::objectOf(value, C::type()));
  } else if constexpr (IsA<T, std::optional>::value) {
    if (value.isNone() || value.isNull()) return std::nullopt;
    return fromValue<typename T::value_type>(value);
  } else if constexpr (IsA<T, std::function>::value) {
    Ref<Callable> callable = fromValue<Ref<Callable>>(value);
    return callable ? detail::FunctionOf<T>::from(callable) : T();
  } else if constexpr (IsA<T, std::map>::value) {
    const Value content = value.plain();
    T map;
    for (const auto& [key, entry] : content.record())
      map.emplace(fromValue<typename T::key_type>(Value(key)), fromValue<typename T::mapped_type>(entry));
    for (std::size_t i = 0; i < content.list().size(); ++i)
      map.emplace(fromValue<typename T::key_type>(Value(i + 1)), fromValue<typename T::mapped_type>(content.list()[i]));
    return map;
  } else if constexpr (std::is_same_v<T, Record>) {
    const Value content = value.plain();
    if (!content.isRecord() && !(content.isList() && content.list().empty())) throw WrongKind("a record", value);
    return content.record();
  } else if constexpr (std::is_same_v<T, List>) {
    const Value content = value.plain();
    if (!content.isList() && !(content.isRecord() && content.record().isEmpty())) throw WrongKind("a list", value);
    return content.list();
  } else if constexpr (detail::isRecordList<T>) {
    const List entries = fromValue<List>(value);
    T list(entries.size());
    detail::elementsFrom(entries, detail::fieldsOf<typename T::value_type>(), list.data(),
                         sizeof(typename T::value_type));
    return list;
  } else if constexpr (IsA<T, std::vector>::value) {
    T list;
    for (const Value& entry : fromValue<List>(value)) list.push_back(fromValue<typename T::value_type>(entry));
    return list;
  } else if constexpr (isArray<T>) {
    const List entries = fromValue<List>(value);
    T out{};
    for (std::size_t i = 0; i < out.size() && i < entries.size(); ++i)
      out[i] = fromValue<typename T::value_type>(entries[i]);
    return out;
  } else if constexpr (isDescribed<T>) {
    if constexpr (requires { T::parse(std::string_view()); })
      if (value.isText()) return T::parse(value.text());
    T out{};
    detail::fieldsFrom(value, detail::fieldsOf<T>(), &out);
    return out;
  } else {
    static_assert(isDescribed<T>, "describe the struct: DESCRIBE(T, field, field)");
  }
}

/// What scripts, layouts and templates hand to C++ as an `int` stays between this and its negative, so that operations
/// may add and subtract such numbers without overflow. Parameters for what is truly larger, such as ids, money,
/// experience and times since 1970, have a wider type. What is not a number becomes 0, also for a `double`: it would
/// pass through every comparison that is meant to limit it.
constexpr int kLargestArgument = 1'000'000'000;

/// Brings an argument within that limit: a number, or the numbers of a plain struct such as a rectangle.
template <class T>
void limitArgument(T& value) {
  if constexpr (std::is_same_v<T, int>) {
    value = std::clamp(value, -kLargestArgument, kLargestArgument);
  } else if constexpr (std::is_floating_point_v<T>) {
    if (std::isnan(value)) value = 0;
  } else if constexpr (std::is_enum_v<T>) {
    if constexpr (std::is_same_v<std::underlying_type_t<T>, int>)
      value = static_cast<T>(std::clamp(static_cast<int>(value), -kLargestArgument, kLargestArgument));
  } else if constexpr (IsA<T, std::optional>::value) {
    if (value) limitArgument(*value);
  } else if constexpr (isDescribed<T>) {
    boost::mp11::mp_for_each<DescribedFields<T>>([&](auto field) { limitArgument(value.*field.pointer); });
  }
}

/// What a C++ parameter of type A takes from a value: objects by reference, all else by value.
template <class A>
decltype(auto) argument(const Value& value) {
  using T = std::remove_cvref_t<A>;
  if constexpr (std::is_base_of_v<Object, T> && std::is_reference_v<A>) {
    Object* object = detail::objectOf(value, T::type());
    if (!object) throw WrongKind("an object", value);
    return static_cast<T&>(*object);
  } else if constexpr (std::is_same_v<T, std::string_view>) {
    return fromValue<std::string>(value);  // lives as long as the call
  } else {
    T given = fromValue<T>(value);
    limitArgument(given);
    return given;
  }
}

}  // namespace qn
