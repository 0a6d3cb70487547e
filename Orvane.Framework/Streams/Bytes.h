#pragma once

#include <cstdint>
#include <vector>

namespace Framework {

using Bytes = std::vector<std::uint8_t>;

}  // namespace Framework
