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

// Tells this machine from others. DeviceId is made from it.
std::string MachineId() {
  std::string id;
  if (std::ifstream("/etc/machine-id") >> id && IsDeviceId(id)) return id;

  // Many containers have no such file. The id of the machine's last start is used instead, which changes at each
  // restart. The name of the container distinguishes it from others on the same machine.
  utsname system{};
  if (std::ifstream("/proc/sys/kernel/random/boot_id") >> id && uname(&system) == 0) return id + system.nodename;

  // The system has no id at all. A random one makes sure that this machine isn't taken for another.
  id.clear();
  std::random_device random;
  while (id.size() < 32) id += fmt::format("{:08x}", random());
  return id;
}

std::string FirstLineOf(const char* path) {
  std::ifstream file(path);
  std::string line;
  if (!std::getline(file, line) || line.empty()) return "unknown";
  return line;
}

// A locale is, for example, "de_DE.UTF-8". The locales "C" and "POSIX" have no language, so they count as English.
std::string UserLanguage() {
  std::string locale;
  for (const char* const name : {"LANG", "LC_MESSAGES", "LC_ALL"}) {  // each takes precedence over those before it
    const char* const value = std::getenv(name);
    if (value && *value) locale = value;
  }
  const std::size_t underscore = locale.find('_');
  return underscore == locale.npos ? "en" : locale.substr(0, underscore);
}

DeviceInfo ReadDeviceInfo() {
  DeviceInfo info;
  info.Model = FirstLineOf("/sys/class/dmi/id/product_name");
  utsname system{};
  info.System = uname(&system) == 0 ? fmt::format("{} {}", system.sysname, system.release) : "unknown";
  info.Language = UserLanguage();
  const long bytes = sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE);
  info.MemoryMegabytes = static_cast<int>(bytes >> 20);  // a megabyte has 2^20 bytes
  return info;
}

}  // namespace

// The ids of the machine and of the folder are hashed together, so nobody can find out the machine's own id from the
// result.
std::string DeviceId(const std::filesystem::path& dataFolder) {
  constexpr std::size_t length = 32;
  const std::string folder = std::filesystem::weakly_canonical(dataFolder).string();
  return Framework::Sha256("zendrik " + MachineId() + '\n' + folder).substr(0, length);
}

bool IsDeviceId(std::string_view text) {
  return text.size() == 32 && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos;
}

DeviceInfo& DeviceInfo::Current() {
  static DeviceInfo current = ReadDeviceInfo();
  return current;
}

}  // namespace Engine
