#include "Engine/Application/Device.h"

#include <fmt/format.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <random>

#include "Orvane.Framework/Text/Sha256.h"

namespace Engine {
namespace {

std::string MachineId() {
  std::string id;
  if (std::ifstream("/etc/machine-id") >> id && IsDeviceId(id)) return id;
  // Many containers have none. Until the machine starts anew, its start and their name tell them apart.
  utsname system{};
  if (std::ifstream("/proc/sys/kernel/random/boot_id") >> id && uname(&system) == 0) return id + system.nodename;
  // A system that tells nothing must not pass for another one.
  id.clear();
  for (std::random_device random; id.size() < 32;) id += fmt::format("{:08x}", random());
  return id;
}

}  // namespace

std::string DeviceId(const std::filesystem::path& dataFolder) {
  return Framework::Sha256("zendrik " + MachineId() + '\n' + std::filesystem::weakly_canonical(dataFolder).string())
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
    return info;
  }();
  return current;
}

}  // namespace Engine
