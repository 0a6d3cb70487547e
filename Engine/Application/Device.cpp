#include "Engine/Application/Device.h"

#include <fmt/format.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <random>

#include "Engine/Storage/Files.h"
#include "Orvane.Framework/Text/Sha256.h"

namespace Engine {

namespace {

// Many containers have none of their own.
std::string MachineId(const Files& data) {
  std::string id;
  if (std::ifstream("/etc/machine-id") >> id && IsDeviceId(id)) return id;
  if (const auto kept = data.Read("MachineId"); kept && IsDeviceId(*kept)) return *kept;
  id.clear();
  for (std::random_device random; id.size() < 32;) id += fmt::format("{:08x}", random());
  data.Write("MachineId", id);
  return id;
}

}  // namespace

std::string DeviceId(const std::filesystem::path& dataFolder) {
  return Framework::Sha256("zendrik " + MachineId(Files(dataFolder)) + '\n' +
                           std::filesystem::weakly_canonical(dataFolder).string())
      .substr(0, 32);
}

bool IsDeviceId(std::string_view text) {
  return text.size() == 32 && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos;
}

DeviceInfo& DeviceInfo::Current() {
  static DeviceInfo current = [] {
    DeviceInfo info;
    std::ifstream product("/sys/class/dmi/id/product_name");
    if (!std::getline(product, info.Model) || info.Model.empty()) info.Model = "unknown";
    utsname system{};
    info.System = uname(&system) == 0 ? fmt::format("{} {}", system.sysname, system.release) : "unknown";
    // "de_DE.UTF-8"; the plain locales name no language.
    const char* const set = std::getenv("LANG");
    const std::string locale = set ? set : "";
    info.Language = locale.find('_') == std::string::npos ? "en" : locale.substr(0, locale.find('_'));
    info.MemoryMegabytes = static_cast<int>(sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) >> 20);
    info.ProcessorCount = static_cast<int>(sysconf(_SC_NPROCESSORS_ONLN));
    return info;
  }();
  return current;
}

}  // namespace Engine
