#include "Orvane.Framework/Time/Now.h"

#include <chrono>

namespace Framework {

double RealNow::Get() const {
  return std::chrono::duration<double, std::milli>(std::chrono::system_clock::now().time_since_epoch()).count();
}

}  // namespace Framework
