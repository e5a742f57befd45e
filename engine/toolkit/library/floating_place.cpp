#include "engine/toolkit/library/floating_place.h"

#include <algorithm>
#include <cmath>

#include "engine/toolkit/widget.h"

namespace qn {

namespace {
double share(int way, int free) { return free > 0 ? std::clamp(static_cast<double>(way) / free, 0.0, 1.0) : 0; }
int along(int free, double share) { return static_cast<int>(std::lround(std::max(free, 0) * share)); }
}  // namespace

Rect rectWithin(const Widget& frame, const Widget& widget) { return widget.rect().moved(Point() - frame.position()); }

Point floatingPlace(const Rect& left, const Rect& before, const Rect& now, Size size) {
  if (now == before) return left.position();
  const double x = share(left.x - before.x, before.width - left.width),
               y = share(left.y - before.y, before.height - left.height);
  return {now.x + along(now.width - size.width, x), now.y + along(now.height - size.height, y)};
}

}  // namespace qn
