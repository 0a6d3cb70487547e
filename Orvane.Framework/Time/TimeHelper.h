/*
 * Converts float seconds to whole milliseconds.
 */
#pragma once

#include <cstdint>

#include "Orvane.Framework/Numbers/Convert.h"

namespace Framework {

constexpr std::int64_t ConvertToMilliseconds(float seconds) {
  // The double 1000.0 avoids rounding in float.
  return ToInteger(seconds * 1000.0);
}

}  // namespace Framework
