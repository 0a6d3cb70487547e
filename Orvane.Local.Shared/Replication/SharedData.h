#pragma once

#include "Orvane.Framework/Replication/DictionaryData.h"
#include "Orvane.Framework/Replication/ListData.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Framework/Replication/ReferenceMapData.h"

// The rules can use the types of the player's state without their namespace: LongData, ListData and so on.
namespace Zendrik::Shared {

using namespace Framework::Replication;

}  // namespace Zendrik::Shared
