#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"

// What is known at run time of a class: its name, its bases, its stored fields and how to make one.
//
// A class that authored data names is registered in its .cpp, after which it is found by name and among the classes
// derived from each of its bases:
//
//   const Engine::Register<PathArea, Biome, Weather> classes;
namespace Engine {

class Component;

class Class {
 public:
  template <class T>
  static const Class& Of() {
    using Hook = void (Component::*)();
    static const Class found(
        typeid(T), &FieldsOf<T>, Maker<T>(), !requires { requires std::is_same_v<decltype(&T::Update), Hook>; },
        !requires { requires std::is_same_v<decltype(&T::LateUpdate), Hook>; });
    return found;
  }

  // The registered class of this name, with or without its namespace ("Game::Biome" or "Biome"); null when there is
  // none. A name without namespace that several classes bear finds the first of them by full name.
  static const Class* Find(std::string_view name);
  static const Class* FindIgnoringCase(std::string_view name);
  static const Class* Find(const std::type_info& type);
  // Every registered class that can be made and is derived from the base, by full name.
  template <class Base>
  static std::vector<const Class*> DerivedFrom() {
    return DerivedFrom(typeid(Base));
  }
  static std::vector<const Class*> DerivedFrom(const std::type_info& base);

  const std::type_info& Type() const { return _type; }
  const std::string& FullName() const { return _fullName; }
  const std::string& Name() const { return _name; }
  const Framework::FieldList& Fields() const { return _fields(); }
  // False for abstract classes and those whose constructor takes arguments.
  bool CanBeMade() const { return _make != nullptr; }
  // A class counts as derived from itself.
  bool IsDerivedFrom(const std::type_info& base) const;

  // The object as the base of that type; null when it has none. The object is given as its own class sees it.
  void* Cast(void* object, const std::type_info& base) const;
  // Whether a component class has these hooks of its own.
  bool HasUpdate() const { return _hasUpdate; }
  bool HasLateUpdate() const { return _hasLateUpdate; }

  // Null when it can't be made or is not derived from the base.
  template <class Base>
  std::unique_ptr<Base> Make() const {
    const bool isPossible = CanBeMade() && IsDerivedFrom(typeid(Base));
    return std::unique_ptr<Base>(isPossible ? static_cast<Base*>(Cast(_make(), typeid(Base))) : nullptr);
  }

 private:
  using MakeFunction = void* (*)();

  Class(const std::type_info& type, const Framework::FieldList& (*fields)(), MakeFunction make, bool hasUpdate,
        bool hasLateUpdate);

  template <class T>
  static const Framework::FieldList& FieldsOf() {
    if constexpr (requires(Framework::Fields<T> fields) { T::DeclareFields(fields); }) {
      return Framework::FieldsOf<T>();
    } else {
      static const Framework::FieldList none;
      return none;
    }
  }
  template <class T>
  static MakeFunction Maker() {
    if constexpr (std::is_default_constructible_v<T>) {
      return []() -> void* { return new T; };
    } else {
      return nullptr;
    }
  }

  const std::type_info& _type;
  std::string _fullName;
  std::string _name;
  const Framework::FieldList& (*_fields)();
  MakeFunction _make;
  bool _hasUpdate;
  bool _hasLateUpdate;
};

namespace Classes {

void Add(const Class& added);
// "Biome" of Game::Biome.
std::string ShortName(const std::type_info& type);

}  // namespace Classes

template <class... T>
struct Register {
  Register() { (Classes::Add(Class::Of<T>()), ...); }
};

}  // namespace Engine
