#include "engine/graphics/window.h"
