#include "Engine/Classes/Class.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <typeindex>
#include <unordered_map>

namespace Engine {
namespace {

std::string FullNameOf(const std::type_info& type) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                         &std::free);
  return status == 0 ? name.get() : type.name();
}

std::string WithoutNamespace(const std::string& fullName) {
  std::size_t start = 0;
  int depth = 0;
  for (std::size_t i = 0; i < fullName.size(); ++i) {
    const char c = fullName[i];
    if (c == '<' || c == '(') ++depth;
    if (c == '>' || c == ')') --depth;
    if (c == ':' && depth == 0) start = i + 1;
  }
  return fullName.substr(start);
}

std::string LowerCase(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
  return lower;
}

// Filled before main begins and only read afterwards.
struct Registry {
  std::map<std::string_view, const Class*> ByFullName;
  std::unordered_map<std::string, const Class*> ByName;
  std::unordered_map<std::string, const Class*> ByLowerName;
  std::unordered_map<std::type_index, const Class*> ByType;
};
Registry& Registered() {
  static Registry registry;
  return registry;
}

template <class Map>
const Class* Lookup(const Map& map, const typename Map::key_type& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : found->second;
}

// Makes a pointer to a whole object one to its base, as catching an exception by its base does.
bool Upcast(const std::type_info& from, const std::type_info& to, void*& object) {
  if (from == to) return true;
  const auto* base = dynamic_cast<const abi::__class_type_info*>(&to);
  return base && from.__do_upcast(base, &object);
}

}  // namespace

std::string Classes::ShortName(const std::type_info& type) {
  return WithoutNamespace(FullNameOf(type));
}

void Classes::Add(const Class& added) {
  Registry& registry = Registered();
  registry.ByFullName[added.FullName()] = &added;
  registry.ByType[added.Type()] = &added;
  const auto keepFirst = [&](auto& map, std::string name) {
    const Class*& entry = map[std::move(name)];
    if (!entry || added.FullName() < entry->FullName()) entry = &added;
  };
  keepFirst(registry.ByName, added.Name());
  keepFirst(registry.ByLowerName, LowerCase(added.Name()));
}

Class::Class(const std::type_info& type, const Framework::FieldList& (*fields)(), MakeFunction make, bool hasUpdate,
             bool hasLateUpdate)
    : _type(type),
      _fullName(FullNameOf(type)),
      _name(WithoutNamespace(_fullName)),
      _fields(fields),
      _make(make),
      _hasUpdate(hasUpdate),
      _hasLateUpdate(hasLateUpdate) {}

const Class* Class::Find(std::string_view name) {
  const Class* found = Lookup(Registered().ByName, std::string(name));
  return found ? found : Lookup(Registered().ByFullName, name);
}
const Class* Class::FindIgnoringCase(std::string_view name) {
  return Lookup(Registered().ByLowerName, LowerCase(name));
}
const Class* Class::Find(const std::type_info& type) {
  return Lookup(Registered().ByType, type);
}

std::vector<const Class*> Class::DerivedFrom(const std::type_info& base) {
  std::vector<const Class*> found;
  for (const auto& [name, candidate] : Registered().ByFullName) {
    if (candidate->CanBeMade() && candidate->IsDerivedFrom(base)) found.push_back(candidate);
  }
  return found;
}

bool Class::IsDerivedFrom(const std::type_info& base) const {
  void* none = nullptr;
  return Upcast(_type, base, none);
}

void* Class::Cast(void* object, const std::type_info& base) const {
  return Upcast(_type, base, object) ? object : nullptr;
}

}  // namespace Engine
