#include "engine/toolkit/classes.h"

#include "engine/toolkit/text_edit.h"

namespace qn {

namespace {

std::unordered_map<Name, Class*>& classes() {
  // All in one place, since a linker drops what only registers itself.
  static auto* classes = [] {
    auto* known = new std::unordered_map<Name, Class*>;
    for (Class* type : {
             &Widget::type(),
             &TextEdit::type(),
         })
      known->emplace(type->name(), type);
    return known;
  }();
  return *classes;
}

}  // namespace

void addWidgetClass(Class& type) { classes().insert_or_assign(type.name(), &type); }

Class* widgetClass(std::string_view name) {
  const auto& known = classes();
  auto found = known.find(Name::existing(name));
  return found == known.end() ? nullptr : found->second;
}

}  // namespace qn
