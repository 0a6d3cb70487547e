#pragma once

#include "Orvane.Framework/Replication/DictionaryData.h"
#include "Orvane.Framework/Replication/ListData.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Framework/Replication/ReferenceMapData.h"

// Includes what the player's state consists of, and makes it known without the namespace: LongData, ListData and so on.
namespace Zendrik::Shared {

using namespace Framework::Replication;

}  // namespace Zendrik::Shared
