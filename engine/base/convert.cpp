/*
 * Converts structs to and from values in plain loops over their type-erased fields, finding each
 * field through the owner's address and each element by its byte stride.
 */
#include "engine/base/convert.h"

namespace qn::detail {

Record recordOf(std::span<const Field> fields, const void* owner) {
  Record record;
  // A field whose value is none is left out of the record.
  for (const Field& field : fields)
    if (Value value = field.get(field.in(const_cast<void*>(owner))); !value.isNone())
      record.append(field.name, std::move(value));
  return record;
}

void fieldsFrom(const Value& given, std::span<const Field> fields, void* owner) {
  const Value value = given.plain();
  if (value.isList()) {  // the fields in their order, without names
    const List& entries = value.list();
    // The list {3, none, 5} sets the first and third fields and leaves the second as it was;
    // surplus entries are ignored.
    for (std::size_t i = 0; i < fields.size() && i < entries.size(); ++i)
      if (!entries[i].isNone()) fields[i].set(fields[i].in(owner), entries[i]);
    return;
  }
  if (!value.isRecord()) throw WrongKind("a record", value);
  for (const Field& field : fields)
    if (const Value& entry = value.record().get(field.name); !entry.isNone()) field.set(field.in(owner), entry);
}

List listOf(std::span<const Field> fields, const void* first, std::size_t count, std::size_t stride) {
  List list;
  list.reserve(count);
  for (std::size_t i = 0; i < count; ++i)
    list.emplace_back(recordOf(fields, static_cast<const char*>(first) + i * stride));
  return list;
}

// The caller must provide given.size() elements, already constructed, from `first` on.
void elementsFrom(const List& given, std::span<const Field> fields, void* first, std::size_t stride) {
  for (std::size_t i = 0; i < given.size(); ++i) fieldsFrom(given[i], fields, static_cast<char*>(first) + i * stride);
}

}  // namespace qn::detail
