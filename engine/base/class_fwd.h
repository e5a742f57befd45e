#pragma once

namespace qn {
class Class;
class Member;
}  // namespace qn
