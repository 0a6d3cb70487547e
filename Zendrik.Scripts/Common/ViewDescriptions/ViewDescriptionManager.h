#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// Loads view descriptions, which say how a thing of the configuration looks, and keeps them until they are released:
//
//   Ref<CounterViewDescription> _coins;
//   _coins = co_await ViewDescriptionManager::GetViewDescription<CounterViewDescription>("coins");
//   if (_coins) title.SetTerm(_coins->LocaleId);
//   ...
//   ViewDescriptionManager::Release(_coins);
//
// Everybody who asks for the same description gets the same object. It is unloaded when each of them has released it,
// or when the client reloads. If there is no such description, the Ref is empty.
namespace Zendrik::Game {

class ViewDescriptionManager {
 public:
  // Returns the name of the asset: "CounterViewDescription_coins".
  static std::string GetKey(const std::type_info& type, std::string_view id);

  // Fails if the asset is of another class than T.
  template <class T>
  static Framework::Awaiter<Ref<T>> GetViewDescription(std::string_view id) {
    co_return Cast<T>(co_await Load(typeid(T), id));
  }
  // If there is no such description, returns one without any pictures and texts. Use this for whatever the
  // configuration names, because it may be newer than this client.
  template <class T>
  static Framework::Awaiter<Ref<T>> GetViewDescriptionOrPlain(std::string id) {
    static T plain;
    const Ref<T> look = co_await GetViewDescription<T>(id);
    co_return look ? look : Ref<T>(plain);
  }
  // Loads the descriptions at the same time.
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
  // Returns a description that somebody else has loaded, or null. It must not be released.
  template <class T>
  static T* TryGetLoadedViewDescription(std::string_view id) {
    return Cast<T>(Find(typeid(T), id));
  }

  // T must be the class with which the description was loaded.
  template <class T>
  static void Release(const Ref<T>& viewDescription) {
    Release(typeid(T), viewDescription.Get());
  }
  // Unloads all descriptions, even those that somebody still uses.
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
