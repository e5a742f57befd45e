#pragma once

#include <string_view>

#include "engine/base/class.h"

namespace qn {

/// Makes a class known to styles, layouts and scripts by its name. The toolkit's own stand in classes.cpp; a module
/// adds its own the same way, before it loads a layout that names them.
void addWidgetClass(Class& type);
/// None when no class bears the name.
Class* widgetClass(std::string_view name);
/// Gives scripts the record of every class, on which they hear all widgets of the class.
void publishWidgetClasses();

}  // namespace qn
