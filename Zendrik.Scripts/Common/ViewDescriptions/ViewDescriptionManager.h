#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// Loads looks by class and id, and keeps them until they are released:
//
//   Ref<CounterViewDescription> _coins;
//   _coins = co_await ViewDescriptionManager::GetViewDescription<CounterViewDescription>("coins");
//   if (_coins) title.SetTerm(_coins->LocaleId);
//   ...
//   ViewDescriptionManager::Release(_coins);
//
// Everybody gets the same object, which stays until each of them has released it, or until all are released as the
// client is loaded anew. What there is no look for is absent.
namespace Zendrik::Game {

class ViewDescriptionManager {
 public:
  // The address of a look.
  static std::string GetKey(const std::type_info& type, std::string_view id);

  // Fails when the asset under the address is of another class.
  template <class T>
  static Framework::Awaiter<Ref<T>> GetViewDescription(std::string_view id) {
    co_return Cast<T>(co_await Load(typeid(T), id));
  }
  // Also fails when there is none.
  template <class T>
  static Framework::Awaiter<Ref<T>> RequireViewDescription(std::string id) {
    const Ref<T> look = co_await GetViewDescription<T>(id);
    if (!look) throw Framework::KeyNotFoundError("There is no " + GetKey(typeid(T), id));
    co_return look;
  }
  // All are loaded at the same time.
  template <class T>
  static Framework::Awaiter<OrderedMap<std::string, Ref<T>>> GetViewDescriptions(std::vector<std::string> ids) {
    OrderedMap<std::string, Framework::Awaiter<Ref<T>>> loads;
    for (const std::string& id : ids) {
      if (!loads.Find(id)) loads.Set(id, GetViewDescription<T>(id));
    }
    OrderedMap<std::string, Ref<T>> loaded;
    for (const auto& [id, load] : loads) loaded.Set(id, co_await load);
    co_return loaded;
  }
  // Null for what is not loaded. It needs no release.
  template <class T>
  static T* TryGetLoadedViewDescription(std::string_view id) {
    return Cast<T>(Find(typeid(T), id));
  }

  // The class has to be the one that it was loaded as.
  template <class T>
  static void Release(const Ref<T>& viewDescription) {
    Release(typeid(T), viewDescription.Get());
  }
  static void ReleaseAll();

 private:
  template <class T>
  static T* Cast(const Ref<ViewDescription>& found) {
    T* const description = dynamic_cast<T*>(found.Get());
    if (found && !description) throw Framework::InvalidCastError();
    return description;
  }
  static Framework::Awaiter<Ref<ViewDescription>> Load(const std::type_info& type, std::string_view id);
  static Ref<ViewDescription> Find(const std::type_info& type, std::string_view id);
  static void Release(const std::type_info& type, const ViewDescription* viewDescription);
};

}  // namespace Zendrik::Game
