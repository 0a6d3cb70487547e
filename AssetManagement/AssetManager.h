#pragma once

#include "Orvane.Framework/Promises/Awaiter.h"

namespace AssetManagement::AssetManager {

// Ends once content can be loaded; fails when there is none.
Framework::Awaiter<> Init();

}  // namespace AssetManagement::AssetManager
