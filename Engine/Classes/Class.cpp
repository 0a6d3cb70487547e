#include "Engine/Classes/Class.h"

#include <cxxabi.h>

#include <algorithm>
#include <map>
#include <typeindex>
#include <unordered_map>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Classes/Methods.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/Records.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Engine {
namespace {

// Names of classes have no capital letters other than A to Z.
std::string LowerCase(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
  return lower;
}

// Classes are added before main begins. After that, the registry doesn't change, so all threads may read it.
struct Registry {
  std::map<std::string_view, const Class*> ByFullName;
  std::unordered_map<std::string, const Class*> ByName;
  std::unordered_map<std::string, const Class*> ByLowerName;
  std::unordered_map<std::type_index, const Class*> ByType;
  std::vector<std::pair<const Class*, const Class*>> Namesakes;  // pairs with the same short name
};
// A global variable might be made too late: other global variables register their classes, and C++ makes them in no
// certain order.
Registry& Registered() {
  static Registry registry;
  return registry;
}

template <class Map>
const Class* Lookup(const Map& map, const typename Map::key_type& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : found->second;
}

// Converts a pointer to an object of the class `from` into a pointer to its base class `to`. A static_cast can't do
// this, because the classes are only known at run time. So this calls the function by which C++ converts an exception
// that is caught by its base class.
bool Upcast(const std::type_info& from, const std::type_info& to, void*& object) {
  if (from == to) return true;
  const auto* base = dynamic_cast<const abi::__class_type_info*>(&to);
  return base && from.__do_upcast(base, &object);
}

}  // namespace

void Class::Add(const Class& added) {
  Registry& registry = Registered();
  const Class* const other = Lookup(registry.ByName, added.Name());
  if (other && other != &added) registry.Namesakes.emplace_back(other, &added);  // ReportNamesakes logs them later
  registry.ByFullName.emplace(added.FullName(), &added);
  registry.ByType[added.Type()] = &added;

  // If two classes have the same short name, this name finds the class whose full name comes first in the alphabet.
  // Otherwise, the result would depend on the order in which the classes are registered, which may change with every
  // build.
  const auto keepFirst = [&](auto& map, std::string name) {
    const Class*& entry = map[std::move(name)];
    if (!entry || added.FullName() < entry->FullName()) entry = &added;
  };
  keepFirst(registry.ByName, added.Name());
  keepFirst(registry.ByLowerName, LowerCase(added.Name()));
}

Class::FieldLists::FieldLists(Framework::FieldList all) : All(std::move(all)) {
  std::ranges::copy_if(All, std::back_inserter(Referring),
                       [](const Framework::Field& field) { return MayHoldReferences(*field.Type); });
}

Class::Class(const std::type_info& type, const FieldLists& (*fields)())
    : _type(type), _fullName(Framework::FullTypeName(type)), _name(Framework::TypeName(type)), _fields(fields) {}

const Class* Class::Find(std::string_view name) {
  if (const Class* const found = Lookup(Registered().ByName, std::string(name))) return found;
  return Lookup(Registered().ByFullName, name);
}
const Class* Class::Find(const std::type_info& type) {
  return Lookup(Registered().ByType, type);
}
const Class* Class::FindIgnoringCase(std::string_view name) {
  return Lookup(Registered().ByLowerName, LowerCase(name));
}
const Class& Class::Get(const std::type_info& type) {
  if (const Class* found = Lookup(Registered().ByType, type)) return *found;
  throw Framework::KeyNotFoundError("The class " + Framework::FullTypeName(type) + " is not registered.");
}

void Class::ReportNamesakes() {
  for (const auto& [one, other] : Registered().Namesakes) {
    Log::Error("Two classes are called " + one->Name() + ": " + one->FullName() + " and " + other->FullName() + ".");
  }
}

std::vector<const Class*> Class::DerivedFrom(const std::type_info& base) {
  std::vector<const Class*> found;
  for (const auto& [name, candidate] : Registered().ByFullName) {
    if (candidate->CanBeMade() && candidate->IsDerivedFrom(base)) found.push_back(candidate);
  }
  return found;
}

const std::vector<Method>& Class::NoMethods() {
  static const std::vector<Method> none;
  return none;
}

void Class::CopyFields(void* to, const void* from) const {
  for (const Framework::Field& field : Fields()) Framework::CopyValue(*field.Type, field.In(to), field.In(from));
}

std::unique_ptr<Component> Class::MakeComponent() const {
  if (!_makeComponent) return nullptr;
  return std::unique_ptr<Component>(_makeComponent());
}

bool Class::IsDerivedFrom(const std::type_info& base) const {
  void* none = nullptr;  // only the answer matters here, not the pointer
  return Upcast(_type, base, none);
}

void* Class::Cast(void* object, const std::type_info& base) const {
  return Upcast(_type, base, object) ? object : nullptr;
}

}  // namespace Engine
