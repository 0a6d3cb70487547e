#pragma once

#include "Orvane.Framework/Replication/Data.h"
#include "Orvane.Framework/Values/Value.h"

namespace Zendrik::Shared {

// The open form of the data with every dictionary in the order of its keys, whatever order they came in: equal data
// gives equal text.
Framework::IValue WriteOrderedValue(const Framework::Replication::IData& data);

}  // namespace Zendrik::Shared
