#pragma once

#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Engine {

// Ties a wait to an object: the token is cancelled when the object is destroyed.
//
//   co_await Seconds(2, UntilDestroyed(row));
Framework::CancellationToken UntilDestroyed(Object& object);

}  // namespace Engine
