#include "Engine/Scopes/ServiceClass.h"

#include <cxxabi.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <map>

#include "Engine/Log/Log.h"
#include "Engine/Scopes/Bases.h"

namespace Engine {
namespace {

// Services are registered before main begins, and only read afterwards.
std::map<std::string, const ServiceClass*, std::less<>>& ServiceClasses() {
  static std::map<std::string, const ServiceClass*, std::less<>> classes;
  return classes;
}
std::map<std::string_view, const ServiceGroup*>& ServiceGroups() {
  static std::map<std::string_view, const ServiceGroup*> groups;
  return groups;
}

}  // namespace

// "Engine::Steps<Zendrik::Path>" becomes "Steps<Path>".
std::string ServiceName(ServiceKey key) {
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> full(abi::__cxa_demangle(key, nullptr, nullptr, &status), std::free);
  std::string name;
  for (const char c : std::string_view(full ? full.get() : key)) {
    if (c == ':') {
      // What stands before a colon is a namespace, which is removed: "Steps<Zendrik" becomes "Steps<". It begins behind
      // a "<" or ", ", or at the start of the name.
      const std::size_t before = name.find_last_of("<,");
      const std::size_t begin = before == std::string::npos ? 0 : before + (name[before] == ',' ? 2 : 1);
      name.resize(begin);
    } else if (c == '>' && name.ends_with(' ')) {
      name.back() = c;  // the compiler writes "A<B<C> >"
    } else {
      name += c;
    }
  }
  return name;
}

std::string ServiceClass::Name() const {
  return ServiceName(Type.name());
}

bool ServiceClass::IsDerivedFrom(const std::type_info& base) const {
  return std::ranges::any_of(SelfAndBases(Type), [&](const std::type_info* each) { return *each == base; });
}

void ServiceClass::Register(const ServiceClass& added) {
  const auto entry = ServiceClasses().emplace(added.Name(), &added).first;
  const bool isOther = entry->second != &added;
  entry->second = &added;
  if (isOther) Log::Error("Two services are called " + entry->first + "; a table finds the later one.");
}

const ServiceClass* ServiceClass::Find(std::string_view name) {
  const auto found = ServiceClasses().find(name);
  return found == ServiceClasses().end() ? nullptr : found->second;
}

// Tables of screens may write the names of classes in any mix of upper and lower case.
const ServiceClass* ServiceClass::FindIgnoringCase(std::string_view name) {
  const auto lower = [](unsigned char c) { return std::tolower(c); };
  for (const auto& [candidate, found] : ServiceClasses()) {
    if (std::ranges::equal(candidate, name, {}, lower, lower)) return found;
  }
  return nullptr;
}

std::vector<const ServiceClass*> ServiceClass::Registered() {
  std::vector<const ServiceClass*> found;
  for (const auto& [name, each] : ServiceClasses()) found.push_back(each);
  return found;
}

ServiceGroup::ServiceGroup(std::string_view name, void (*install)(ScopeBuilder&), const std::type_info* covers)
    : Name(name), Install(install), Covers(covers) {
  if (!ServiceGroups().emplace(name, this).second) Log::Error("Two groups of services are called " + std::string(name));
}

const ServiceGroup* ServiceGroup::Find(std::string_view name) {
  const auto found = ServiceGroups().find(name);
  return found == ServiceGroups().end() ? nullptr : found->second;
}

std::vector<const ServiceGroup*> ServiceGroup::Registered() {
  std::vector<const ServiceGroup*> found;
  for (const auto& [name, each] : ServiceGroups()) found.push_back(each);
  return found;
}

}  // namespace Engine
