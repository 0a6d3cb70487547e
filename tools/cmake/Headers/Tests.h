#pragma once

#include <gmock/gmock.h>

#include <exception>
#include <iostream>

#include "Orvane.Framework/Text/EnumName.h"

// When a test fails, GoogleTest prints the members of an enumeration by name. It looks for this function in the
// namespace of the enumeration.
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

// If a test ends by an exception, GoogleTest doesn't say in which SCOPED_TRACE it was thrown. So each trace prints its
// own text when an exception leaves it.
class ReportedTrace : testing::ScopedTrace {
 public:
  template <class T>
  ReportedTrace(const char* file, int line, const T& message)
      : ScopedTrace(file, line, message), _text(testing::Message() << file << ":" << line << ": " << message) {}
  ~ReportedTrace() {
    if (std::uncaught_exceptions() > _exceptions) std::cout << "thrown in " << _text << std::endl;
  }

 private:
  const testing::Message _text;
  const int _exceptions = std::uncaught_exceptions();
};
#undef SCOPED_TRACE
#define SCOPED_TRACE(message) const ReportedTrace GTEST_CONCAT_TOKEN_(trace, __LINE__)(__FILE__, __LINE__, message)
