#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/translate.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// A window with a flag for each language; a click on one gives its name.
Ref<Widget> openLanguageChooser(const std::vector<std::shared_ptr<const Locale>>& locales,
                                const std::function<void(const std::string& name)>& chosen);

}  // namespace qn
