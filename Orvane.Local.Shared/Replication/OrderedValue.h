#pragma once

#include "Orvane.Framework/Replication/Data.h"
#include "Orvane.Framework/Values/Value.h"

namespace Zendrik::Shared {

// Returns the data as a value that can be written as text. Dictionaries are sorted by their keys. So equal data always
// gives the same text, in whichever order its entries were added.
Framework::IValue WriteOrderedValue(const Framework::Replication::IData& data);

}  // namespace Zendrik::Shared
