#pragma once

#include <gmock/gmock.h>

#include <exception>
#include <iostream>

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

// When an exception ends a test, GoogleTest reports it only after all traces are gone, and so can't say in which case
// it was thrown. So each trace prints itself as the exception passes it.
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
