#include "Engine/Application/Device.h"

#include <fmt/format.h>

#include <random>

#include "Engine/Storage/Files.h"
#include "Orvane.Framework/Text/Sha256.h"

namespace Engine {

std::string DeviceId() {
  const std::filesystem::path file = "/etc/machine-id";
  std::string machine = std::filesystem::exists(file) ? ReadWholeFile(file) : "";
  // A system without an id must not pass for another one.
  std::random_device random;
  while (machine.size() < 32) machine += fmt::format("{:08x}", random());
  return Framework::Sha256("zendrik " + machine).substr(0, 32);
}

}  // namespace Engine
