// The headers that nearly every module reads; compiled once for all of them (see cmake/rooms.cmake).
#pragma once

#include "engine/base/precompiled.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/toolkit/widget.h"
