// The headers that nearly every test reads; compiled once for all of them (see cmake/rooms.cmake).
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/precompiled.h"
#include "engine/base/test_log.h"
