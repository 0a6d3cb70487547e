#pragma once

#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Engine {

// This wait ends after 2 seconds, or when the row is destroyed:
//
//   co_await Seconds(2, UntilDestroyed(row));
Framework::CancellationToken UntilDestroyed(Object& object);

}  // namespace Engine
