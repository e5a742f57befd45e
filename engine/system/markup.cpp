#include "engine/system/markup.h"
