#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/ViewDescriptions/ViewDescription.h"

// Loads looks by class and id, and keeps them until they are released:
//
//   auto* coins = co_await ViewDescriptionManager::GetViewDescription<CounterViewDescription>("coins");
//   if (coins) title.SetTerm(coins->LocaleId);
//
// Everybody gets the same object. What there is no look for gives null, until all are released.
namespace Zendrik::Game {

class ViewDescriptionManager {
 public:
  // The address of a look.
  static std::string GetKey(const std::type_info& type, std::string_view id);

  // Fails when the asset under the address is of another class.
  template <class T>
  static Framework::Awaiter<T*> GetViewDescription(std::string_view id) {
    co_return Cast<T>(co_await Load(typeid(T), id));
  }
  // All are loaded at the same time.
  template <class T>
  static Framework::Awaiter<OrderedMap<std::string, T*>> GetViewDescriptions(std::vector<std::string> ids) {
    OrderedMap<std::string, Framework::Awaiter<T*>> loads;
    for (const std::string& id : ids) loads.Set(id, GetViewDescription<T>(id));
    OrderedMap<std::string, T*> loaded;
    for (const auto& [id, load] : loads) loaded.Set(id, co_await load);
    co_return loaded;
  }
  // Nothing for what is not loaded.
  template <class T>
  static std::optional<T*> TryGetLoadedViewDescription(std::string_view id) {
    const std::optional<ViewDescription*> found = Find(typeid(T), id);
    return found ? std::optional(Cast<T>(*found)) : std::nullopt;
  }

  // The class has to be the one that it was loaded as.
  template <class T>
  static void Release(const T* viewDescription) {
    Release(typeid(T), viewDescription);
  }
  static void ReleaseAll();

 private:
  template <class T>
  static T* Cast(ViewDescription* found) {
    T* const description = dynamic_cast<T*>(found);
    if (found && !description) throw Framework::InvalidCastError();
    return description;
  }
  static Framework::Awaiter<ViewDescription*> Load(const std::type_info& type, std::string_view id);
  static std::optional<ViewDescription*> Find(const std::type_info& type, std::string_view id);
  static void Release(const std::type_info& type, const ViewDescription* viewDescription);
};

}  // namespace Zendrik::Game
