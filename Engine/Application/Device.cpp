#include "Engine/Application/Device.h"

#include <fmt/format.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <random>

namespace Engine {
namespace {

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

// A guest signs in with this id. It is random, so that other users of this machine can't find it out.
std::string DeviceId(const Files& files) {
  constexpr std::string_view name = "DeviceId";
  const std::optional<std::string> stored = files.Read(name);
  if (stored && IsDeviceId(*stored)) return *stored;

  std::random_device random;
  const std::string id = fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
  files.Write(name, id);
  return id;
}

bool IsDeviceId(std::string_view text) {
  return text.size() == 32 && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos;
}

DeviceInfo& DeviceInfo::Current() {
  static DeviceInfo current = ReadDeviceInfo();
  return current;
}

}  // namespace Engine
