/*
 * Keeps each thread's count of nested descriptions and builds the error for a chain that gets too
 * deep.
 */
#include "Orvane.Local.Shared/Descriptions/Nesting.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Shared {

constinit thread_local int Nesting::_depth = 0;

// The constructor calls this before it counts, so a refused Nesting leaves _depth unchanged.
void Nesting::ThrowCircle(const Framework::Replication::EnumItem& description) {
  throw Framework::InvalidOperationError(fmt::format("A circle of references leads to {} '{}'",
                                                     Framework::TypeName(typeid(description)), description.Id()));
}

}  // namespace Zendrik::Shared
