#pragma once

#include "Orvane.Framework/Replication/Enum.h"

namespace Zendrik::Shared {

// Descriptions refer to each other by id, so a broken configuration can lead the rules in a circle. Whatever follows
// such a reference holds a Nesting meanwhile; far deeper than any sound configuration goes, it throws an
// InvalidOperationError that names the description.
class Nesting {
 public:
  explicit Nesting(const Framework::Replication::EnumItem& description) {
    if (_depth == MaxDepth) [[unlikely]]
      ThrowCircle(description);
    ++_depth;
  }
  ~Nesting() { --_depth; }
  Nesting(const Nesting&) = delete;
  Nesting& operator=(const Nesting&) = delete;

 private:
  static constexpr int MaxDepth = 200;
  [[noreturn]] static void ThrowCircle(const Framework::Replication::EnumItem& description);

  static constinit thread_local int _depth;
};

}  // namespace Zendrik::Shared
