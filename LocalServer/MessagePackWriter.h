#pragma once

#include "Orvane.Framework/Values/Value.h"

namespace LocalServer {

// The value as the client's decoder reads it back, each number of its own kind.
Framework::Bytes WriteMessagePack(const Framework::IValue& value);

}  // namespace LocalServer
