// The headers that nearly every file reads; compiled once for all of them (see cmake/rooms.cmake).
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/base/class.h"
#include "engine/base/geometry.h"
#include "engine/base/log.h"
