#pragma once

#include "Orvane.Framework/Replication/DictionaryData.h"
#include "Orvane.Framework/Replication/ListData.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Framework/Replication/ReferenceMapData.h"

// What the records shared with the server are made of, under short names.
namespace Zendrik::Shared {

using namespace Framework::Replication;

}  // namespace Zendrik::Shared
