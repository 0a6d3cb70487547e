#pragma once

#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Engine {

// Returns a token that is cancelled when the object is destroyed. A wait that gets it then ends too:
//
//   co_await Seconds(2, UntilDestroyed(row));
Framework::CancellationToken UntilDestroyed(Object& object);

}  // namespace Engine
