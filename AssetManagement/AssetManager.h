#pragma once

#include "Orvane.Framework/Promises/Awaiter.h"

namespace AssetManagement::AssetManager {

// Ends as soon as content can be loaded. Throws an error if there is no content.
Framework::Awaiter<> Init();

}  // namespace AssetManagement::AssetManager
