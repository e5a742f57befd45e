#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/translate.h"
#include "engine/toolkit/widget.h"

namespace qn::client_locales {

/// A window with a flag for each language; a click on one gives its name. So does Enter, on the flag to which the arrow
/// keys have led: they begin at the present language, and with that Escape ends it too.
Ref<Widget> openLanguageChooser(const std::vector<std::shared_ptr<const Locale>>& locales, const std::string& present,
                                const std::function<void(const std::string& name)>& chosen);

}  // namespace qn::client_locales
