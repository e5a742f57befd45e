#pragma once

#include "practice/item.h"

namespace qn::practice {

/// Whether it has an imbuement that has not run out.
bool isImbued(const Item& item);

}  // namespace qn::practice
