#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Orvane.Framework/Numbers/Convert.h"

// Content calls methods of components by name: clips at moments of an animation, widgets when something happens to
// them. A component class lists the methods that it offers:
//
//   static void DeclareMethods(Methods<Door> methods) {
//     methods("Open", &Door::Open);            // void Open()
//     methods("PlayAudio", &Door::PlayAudio);  // void PlayAudio(const std::string& key)
//   }
//
// A method takes nothing, a number, a flag, a text or a data asset.
namespace Engine {

class Object;

// The method to call, with its argument in the place for its kind.
struct MethodCall {
  std::string Method;
  double Number = 0;
  bool Flag = false;
  std::string Text;
  Ref<DataAsset> Asset;

  static void DeclareFields(Framework::Fields<MethodCall> fields);
};

// Calls the method on every component of the object that offers it. SetActive, which takes a flag, is the object's own.
// An error is logged, as is a method that nobody offers.
void Call(Object& target, const MethodCall& call);

struct Method {
  std::string_view Name;
  std::function<void(Component& component, const MethodCall& call)> Call;
};

template <class T>
class Methods {
 public:
  explicit Methods(std::vector<Method>& list) : _list(&list) {}
  // Made from the Methods of a derived class, it adds the base's to them.
  template <class Derived>
    requires(std::is_base_of_v<T, Derived> && !std::is_same_v<T, Derived>)
  Methods(const Methods<Derived>& methods) : _list(methods._list) {}

  static const std::vector<Method>& Declared() {
    static const std::vector<Method> list = [] {
      std::vector<Method> declared;
      T::DeclareMethods(Methods(declared));
      return declared;
    }();
    return list;
  }

  // The name is a literal.
  void operator()(std::string_view name, void (T::*method)()) const {
    Add(name, [method](T& object, const MethodCall&) { (object.*method)(); });
  }
  template <class Argument>
  void operator()(std::string_view name, void (T::*method)(Argument)) const {
    Add(name, [method](T& object, const MethodCall& call) {
      using Value = std::remove_cvref_t<Argument>;
      if constexpr (std::is_same_v<Value, bool>) {
        (object.*method)(call.Flag);
      } else if constexpr (std::is_integral_v<Value>) {
        (object.*method)(Framework::ToInteger<Value>(call.Number));
      } else if constexpr (std::is_floating_point_v<Value>) {
        (object.*method)(static_cast<Value>(call.Number));
      } else if constexpr (std::is_pointer_v<Value>) {
        (object.*method)(dynamic_cast<Value>(call.Asset.Get()));
      } else {
        (object.*method)(call.Text);
      }
    });
  }

 private:
  template <class>
  friend class Methods;

  template <class Function>
  void Add(std::string_view name, Function function) const {
    _list->push_back({name, [function](Component& component, const MethodCall& call) {
                        function(static_cast<T&>(component), call);
                      }});
  }

  std::vector<Method>* _list;
};

}  // namespace Engine
