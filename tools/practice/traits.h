#pragma once

#include "engine/things/thing_record.h"
#include "tools/practice/table.h"

namespace qn::art {

/// What a catalogue's row says of a thing, without its pictures.
ThingRecord recordOf(const Row& row);

/// The trader of a row and what he asks and pays.
std::vector<NpcSale> salesOf(const Row& row);

}  // namespace qn::art
