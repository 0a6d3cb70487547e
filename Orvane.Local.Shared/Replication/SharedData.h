#pragma once

#include "Orvane.Framework/Replication/DictionaryData.h"
#include "Orvane.Framework/Replication/ListData.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Framework/Replication/ReferenceMapData.h"

// Includes the types of which the player's state consists, and lets the rules use them without their namespace:
// LongData, ListData and so on.
namespace Zendrik::Shared {

using namespace Framework::Replication;

}  // namespace Zendrik::Shared
