#pragma once

#include <string>

namespace LocalServer {

inline std::string PlayerFileOf(const std::string& uid) {
  return uid + ".player";
}

}  // namespace LocalServer
