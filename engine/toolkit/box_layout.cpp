#include "engine/toolkit/box_layout.h"
