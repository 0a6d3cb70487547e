#pragma once

#include "Orvane.Framework/Replication/Data.h"
#include "Orvane.Framework/Values/Value.h"

namespace Zendrik::Shared {

// Sorts all dictionaries by their keys. So equal data always gives the same text, in whichever order it was added.
Framework::IValue WriteOrderedValue(const Framework::Replication::IData& data);

}  // namespace Zendrik::Shared
