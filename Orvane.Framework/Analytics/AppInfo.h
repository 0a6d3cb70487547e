#pragma once

#include <string>

namespace Framework {

// The running application, as other systems know it.
struct AppInfo {
  std::string Name;
  int Process = 0;
  std::string Version;
  std::string Environment;

  bool operator==(const AppInfo&) const = default;
  std::string ToString() const;
};

}  // namespace Framework
