#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/convert.h"
#include "engine/base/one_line.h"
#include "engine/protocol/dialect.h"

namespace qn {

/// A malformed message: truncated, or of another form than described.
class BrokenMessage : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// A message being written: numbers with their lowest byte first, texts with their length in two bytes.
class OutputMessage {
 public:
  explicit OutputMessage(const Dialect& dialect = Dialect::plain()) : dialect_(&dialect) {}
  const Dialect& dialect() const { return *dialect_; }

  template <class T>
  requires std::is_arithmetic_v<T>
  void add(T number) {
    static_assert(std::endian::native == std::endian::little);
    char bytes[sizeof number];
    std::memcpy(bytes, &number, sizeof number);
    bytes_.append(bytes, sizeof number);
  }
  /// Throws for a text of more than 65535 bytes.
  void addText(std::string_view text);
  void addBytes(std::string_view bytes) { bytes_ += bytes; }
  /// Writes a number over bytes that are already there.
  template <class T>
  void patch(std::size_t at, T number) {
    std::memcpy(bytes_.data() + at, &number, sizeof number);
  }
  std::size_t size() const { return bytes_.size(); }
  const std::string& bytes() const { return bytes_; }
  std::string& bytes() { return bytes_; }

 private:
  const Dialect* dialect_;
  std::string bytes_;
};

/// A message being read. Reading past its end throws BrokenMessage.
class InputMessage {
 public:
  explicit InputMessage(std::string_view bytes, const Dialect& dialect = Dialect::plain())
      : rest_(bytes), dialect_(&dialect) {}
  const Dialect& dialect() const { return *dialect_; }

  template <class T>
  requires std::is_arithmetic_v<T> T get() {
    if constexpr (std::is_same_v<T, bool>) return get<std::uint8_t>() != 0;
    T number;
    std::memcpy(&number, getBytes(sizeof number).data(), sizeof number);
    return number;
  }
  std::string_view getText() { return getBytes(get<std::uint16_t>()); }
  std::string_view getBytes(std::size_t count) {
    if (count > rest_.size()) throw BrokenMessage("the message ends too early");
    std::string_view bytes = rest_.substr(0, count);
    rest_.remove_prefix(count);
    return bytes;
  }
  std::size_t unread() const { return rest_.size(); }

 private:
  std::string_view rest_;
  const Dialect* dialect_;
};

// Conditional fields: their type says when they are on the wire. Absent ones read as their default.

/// What When, Since and Until have in common: used like the plain value.
template <class T, class Self>
struct Conditional {
  T value{};
  operator const T&() const { return value; }
  const T& operator*() const { return value; }
  const T* operator->() const { return &value; }
  Self& operator=(T v) { return value = std::move(v), static_cast<Self&>(*this); }
  Value asValue() const { return toValue(value); }
  static Self ofValue(const Value& v) {
    Self self;
    self.value = fromValue<T>(v);
    return self;
  }
  friend bool operator==(const Conditional&, const Conditional&) = default;
};

/// Travels only while all these features are on.
template <Feature F, class T, Feature... Also>
struct When : Conditional<T, When<F, T, Also...>> {
  using Conditional<T, When>::operator=;
  static bool travels(const Dialect& dialect) { return dialect.has(F) && (dialect.has(Also) && ...); }
};

/// Travels from a client version on.
template <int Version, class T>
struct Since : Conditional<T, Since<Version, T>> {
  using Conditional<T, Since>::operator=;
  static bool travels(const Dialect& dialect) { return dialect.version >= Version; }
};

/// Travels below a client version.
template <int Version, class T>
struct Until : Conditional<T, Until<Version, T>> {
  using Conditional<T, Until>::operator=;
  static bool travels(const Dialect& dialect) { return dialect.version < Version; }
};

/// Travels, and is there, when an earlier field of the same struct has one of these values:
/// `For<&Thing::category, Item, 0> item;`
template <auto Field, class T, auto... Values>
struct For : std::optional<T> {
  using OnlyFor = void;
  using std::optional<T>::optional;
  using std::optional<T>::operator=;
  template <class Owner>
  static bool travelsIn(const Owner& owner) {
    return ((owner.*Field == Values) || ...);
  }
  Value asValue() const { return this->has_value() ? toValue(**this) : Value(); }
  friend bool operator==(const For& a, const For& b) {
    return static_cast<const std::optional<T>&>(a) == static_cast<const std::optional<T>&>(b);
  }
  static For ofValue(const Value& v) { return For(fromValue<T>(v)); }
};

/// A map that keeps the order in which its entries came.
template <class K, class T>
struct Ordered : std::vector<std::pair<K, T>> {
  using std::vector<std::pair<K, T>>::vector;
  /// None for a key that is not there.
  const T* find(const K& key) const {
    for (const auto& [k, entry] : *this)
      if (k == key) return &entry;
    return nullptr;
  }
  Value asValue() const {
    Record record;
    record.setNumbered(!std::is_same_v<K, std::string>);
    for (const auto& [key, entry] : *this) record.append(toValue(key).asText(), toValue(entry));
    return record;
  }
  static Ordered ofValue(const Value& v) {
    const Value content = v.plain();
    Ordered map;
    for (const auto& [key, entry] : content.record()) map.emplace_back(fromValue<K>(Value(key)), fromValue<T>(entry));
    for (std::size_t i = 0; i < content.list().size(); ++i)
      map.emplace_back(fromValue<K>(Value(i + 1)), fromValue<T>(content.list()[i]));
    return map;
  }
};

/// A text that no log, script or inspector gets to see.
struct Secret {
  std::string value;
  Value asValue() const { return "***"; }
  static Secret ofValue(const Value& v) { return {fromValue<std::string>(v)}; }
  friend bool operator==(const Secret&, const Secret&) = default;
};

/// A text of one line that others have chosen, such as a player's name. Where one comes in, its control characters
/// become blanks: with a line break it could forge another line around it.
struct OneLine : std::string {
  using std::string::string;
  using std::string::operator=;
  OneLine(std::string text) : std::string(std::move(text)) {}
  Value asValue() const { return std::string_view(*this); }
  static OneLine ofValue(const Value& v) { return fromValue<std::string>(v); }
};

// From a described struct follow its bytes in both directions:
//   lists   a count in two bytes, then the elements      optionals   one byte, then the value when it is 1
//   arrays  the elements alone                           maps        like lists of key and value

namespace detail {

/// One field of a described struct on the wire, without its type (see Field in convert.h).
struct WireField {
  void* (*in)(void* owner);
  void (*read)(InputMessage& in, void* field);
  void (*write)(OutputMessage& out, const void* field);
  bool (*travelsIn)(const void* owner);  // none: always
};
template <class T>
std::span<const WireField> wireFieldsOf();

void writeFields(OutputMessage& out, std::span<const WireField> fields, const void* owner);
void readFields(InputMessage& in, std::span<const WireField> fields, void* owner);
// The elements of a list of structs, one after the other.
void writeElements(OutputMessage& out, std::span<const WireField> fields, const void* first, std::size_t count,
                   std::size_t stride);
void readElements(InputMessage& in, std::span<const WireField> fields, void* first, std::size_t count,
                  std::size_t stride);

}  // namespace detail

template <class T>
void writeTo(OutputMessage& out, const T& value) {
  if constexpr (requires { T::travels(out.dialect()); }) {
    if (T::travels(out.dialect())) writeTo(out, value.value);
  } else if constexpr (std::is_enum_v<T>) {
    out.add(static_cast<std::underlying_type_t<T>>(value));
  } else if constexpr (std::is_arithmetic_v<T>) {
    out.add(value);
  } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, OneLine>) {
    out.addText(value);
  } else if constexpr (IsA<T, std::optional>::value) {
    out.add(std::uint8_t(value.has_value()));
    if (value) writeTo(out, *value);
  } else if constexpr (IsA<T, std::pair>::value) {
    writeTo(out, value.first);
    writeTo(out, value.second);
  } else if constexpr (isArray<T>) {
    for (const auto& element : value) writeTo(out, element);
  } else if constexpr (std::is_same_v<T, Secret>) {
    out.addText(value.value);
  } else if constexpr (IsA<T, std::vector>::value || IsA<T, Ordered>::value || IsA<T, std::map>::value) {
    if (value.size() > 0xFFFF) throw BrokenMessage("a list is too long for a message");
    out.add(static_cast<std::uint16_t>(value.size()));
    if constexpr (detail::isRecordList<T>)
      detail::writeElements(out, detail::wireFieldsOf<typename T::value_type>(), value.data(), value.size(),
                            sizeof(typename T::value_type));
    else
      for (const auto& element : value) writeTo(out, element);
  } else {
    static_assert(isDescribed<T>, "describe the struct: DESCRIBE(T, field, field)");
    detail::writeFields(out, detail::wireFieldsOf<T>(), &value);
  }
}

template <class T>
void readFrom(InputMessage& in, T& value) {
  if constexpr (requires { T::travels(in.dialect()); }) {
    if (T::travels(in.dialect())) readFrom(in, value.value);
  } else if constexpr (std::is_enum_v<T>) {
    value = static_cast<T>(in.get<std::underlying_type_t<T>>());
  } else if constexpr (std::is_arithmetic_v<T>) {
    value = in.get<T>();
  } else if constexpr (std::is_same_v<T, std::string>) {
    value = in.getText();
  } else if constexpr (std::is_same_v<T, OneLine>) {
    value = inOneLine(std::string(in.getText()));
  } else if constexpr (IsA<T, std::optional>::value) {
    if (in.get<bool>()) readFrom(in, value.emplace());
  } else if constexpr (IsA<T, std::pair>::value) {
    readFrom(in, value.first);
    readFrom(in, value.second);
  } else if constexpr (isArray<T>) {
    for (auto& element : value) readFrom(in, element);
  } else if constexpr (std::is_same_v<T, Secret>) {
    value.value = in.getText();
  } else if constexpr (IsA<T, std::vector>::value || IsA<T, Ordered>::value) {
    const std::size_t count = in.get<std::uint16_t>();
    // No element is smaller than a byte, so a forged count cannot make it allocate much memory.
    if (count > in.unread()) throw BrokenMessage("a list is longer than its message");
    value = T(count);
    if constexpr (detail::isRecordList<T>)
      detail::readElements(in, detail::wireFieldsOf<typename T::value_type>(), value.data(), count,
                           sizeof(typename T::value_type));
    else
      for (auto& element : value) readFrom(in, element);
  } else if constexpr (IsA<T, std::map>::value) {
    for (std::size_t count = in.get<std::uint16_t>(); count > 0; --count) {
      typename T::key_type key{};
      readFrom(in, key);
      typename T::mapped_type entry{};
      readFrom(in, entry);
      value.insert_or_assign(std::move(key), std::move(entry));
    }
  } else {
    static_assert(isDescribed<T>, "describe the struct: DESCRIBE(T, field, field)");
    detail::readFields(in, detail::wireFieldsOf<T>(), &value);
  }
}

namespace detail {

template <class F>
void readField(InputMessage& in, void* field) {
  if constexpr (requires { typename F::OnlyFor; })
    readFrom(in, static_cast<F*>(field)->emplace());
  else
    readFrom(in, *static_cast<F*>(field));
}
template <class F>
void writeField(OutputMessage& out, const void* field) {
  if constexpr (requires { typename F::OnlyFor; })
    writeTo(out, static_cast<const F*>(field)->value_or(typename F::value_type()));
  else
    writeTo(out, *static_cast<const F*>(field));
}
template <class F, class T>
constexpr bool (*travelsIn())(const void*) {
  if constexpr (requires { typename F::OnlyFor; })
    return [](const void* owner) { return F::travelsIn(*static_cast<const T*>(owner)); };
  else
    return nullptr;
}

template <class T, class... M>
std::span<const WireField> wireFieldsOf(boost::mp11::mp_list<M...>) {
  if constexpr (sizeof...(M) == 0) {
    return {};
  } else {
    static constexpr WireField fields[] = {
        {&fieldIn<M::pointer, T>, &readField<std::remove_cvref_t<decltype(std::declval<T>().*M::pointer)>>,
         &writeField<std::remove_cvref_t<decltype(std::declval<T>().*M::pointer)>>,
         travelsIn<std::remove_cvref_t<decltype(std::declval<T>().*M::pointer)>, T>()}...};
    return fields;
  }
}
template <class T>
std::span<const WireField> wireFieldsOf() {
  return wireFieldsOf<T>(DescribedFields<T>());
}

}  // namespace detail

}  // namespace qn
