#include "engine/base/convert.h"

namespace qn::detail {

Record recordOf(std::span<const Field> fields, const void* owner) {
  Record record;
  for (const Field& field : fields)
    if (Value value = field.get(field.in(const_cast<void*>(owner))); !value.isNone())
      record.append(field.name, std::move(value));
  return record;
}

void fieldsFrom(const Value& given, std::span<const Field> fields, void* owner) {
  const Value value = given.plain();
  if (!value.isRecord() && !(value.isList() && value.list().empty())) throw WrongKind("a record", value);
  for (const Field& field : fields)
    if (const Value& entry = value.record().get(field.name); !entry.isNone()) field.set(field.in(owner), entry);
}

}  // namespace qn::detail
