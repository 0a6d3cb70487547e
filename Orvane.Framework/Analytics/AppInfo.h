#pragma once

#include <string>

namespace Framework {

// Names the running application in what it sends, such as analytics.
struct AppInfo {
  std::string Name;
  int Process = 0;
  std::string Version;
  std::string Environment;  // such as "linux"

  bool operator==(const AppInfo&) const = default;
  std::string ToString() const;
};

}  // namespace Framework
