#pragma once

#include <gmock/gmock.h>

#include "Orvane.Framework/Text/EnumName.h"

// A failure tells the members of enumerations by name. GoogleTest looks for this in the namespace of each.
namespace Framework {

template <class Enum>
  requires(std::is_enum_v<Enum> && !std::is_convertible_v<Enum, int>)
void PrintTo(const Enum& value, std::ostream* out) {
  *out << EnumName(value);
}

}  // namespace Framework

namespace AudioCore {
using Framework::PrintTo;
}
namespace DataBinding {
using Framework::PrintTo;
}
namespace Engine {
using Framework::PrintTo;
}
namespace Network {
using Framework::PrintTo;
}
namespace Zendrik::Game {
using Framework::PrintTo;
}
namespace Zendrik::Shared {
using Framework::PrintTo;
}
