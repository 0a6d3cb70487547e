#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"
#include "Orvane.Framework/Fields/Variants.h"

// What is known at run time of a class: its name, its bases, its stored fields and how to make one.
//
// A class that authored data names is registered in its .cpp, after which it is found by name and among the classes
// derived from each of its bases:
//
//   const Engine::Register<PathArea, Biome, Weather> classes;
namespace Engine {

class Component;
class Entity;
struct Method;
template <class T>
class Methods;
template <class... T>
struct Register;

class Class {
 public:
  template <class T>
  static const Class& Of() {
    static const Class found{std::type_identity<T>()};
    return found;
  }

  // The registered class of this name, with or without its namespace ("Game::Biome" or "Biome"); null when there is
  // none.
  static const Class* Find(std::string_view name);
  static const Class* Find(const std::type_info& type);
  static const Class* FindIgnoringCase(std::string_view name);
  // Throws when the class is not registered.
  static const Class& Get(const std::type_info& type);
  // Every registered class that can be made and is derived from the base, by full name.
  static std::vector<const Class*> DerivedFrom(const std::type_info& base);

  // Content could name only one of two classes that have one short name. Logs an error for each such pair.
  static void ReportNamesakes();

  const std::type_info& Type() const { return _type; }
  const std::string& FullName() const { return _fullName; }
  const std::string& Name() const { return _name; }
  // Those that every component or data asset has come first.
  const Framework::FieldList& Fields() const { return _fields().All; }
  // What content may call; see Methods.h.
  const std::vector<Method>& CallableMethods() const { return _methods(); }
  // Between two objects of this class.
  void CopyFields(void* to, const void* from) const;
  // Those fields that may hold references.
  const Framework::FieldList& ReferringFields() const { return _fields().Referring; }

  // False for abstract classes and those whose constructor takes arguments.
  bool CanBeMade() const { return _make != nullptr; }
  // A class counts as derived from itself.
  bool IsDerivedFrom(const std::type_info& base) const;
  // An object of this class as its base of that type; null when it has none.
  void* Cast(void* object, const std::type_info& base) const;
  // Null when it can't be made or is not derived from the base.
  template <class Base>
  std::unique_ptr<Base> Make() const {
    const bool isPossible = CanBeMade() && IsDerivedFrom(typeid(Base));
    return std::unique_ptr<Base>(isPossible ? static_cast<Base*>(Cast(_make(), typeid(Base))) : nullptr);
  }

  // Null when it is no component class or can't be made.
  std::unique_ptr<Component> MakeComponent() const;
  // Whether a component class has these hooks of its own.
  bool HasUpdate() const { return _hasUpdate; }
  bool HasLateUpdate() const { return _hasLateUpdate; }

 private:
  template <class... T>
  friend struct Register;
  template <class Holder>
  friend void AddRegistered(const Framework::Variants<Holder>& variants);

  struct FieldLists {
    explicit FieldLists(Framework::FieldList all);
    Framework::FieldList All, Referring;
  };

  template <class T>
  explicit Class(std::type_identity<T>) : Class(typeid(T), &FieldsOf<T>) {
    if constexpr (std::is_base_of_v<Component, T>) {
      if constexpr (!std::is_same_v<decltype(&T::DeclareMethods), void (*)()>) _methods = &Methods<T>::Declared;
    }
    using Hook = void (Component::*)();
    _hasUpdate = !requires { requires std::is_same_v<decltype(&T::Update), Hook>; };
    _hasLateUpdate = !requires { requires std::is_same_v<decltype(&T::LateUpdate), Hook>; };
    if constexpr (std::is_default_constructible_v<T>) {
      _make = []() -> void* { return new T; };
      if constexpr (std::is_base_of_v<Component, T>) _makeComponent = []() -> Component* { return new T; };
      if constexpr (requires { &T::DeclareVariants; }) _variant = VariantOf<T>(&T::DeclareVariants);
    }
  }
  Class(const std::type_info& type, const FieldLists& (*fields)());

  template <class T>
  static const FieldLists& FieldsOf() {
    static const FieldLists lists = [] {
      Framework::FieldList all;
      if constexpr (std::is_base_of_v<Entity, T>) {
        const Framework::Fields<T> fields(all);
        T::DeclareCommonFields(fields);
        T::DeclareFields(fields);
      }
      return FieldLists(std::move(all));
    }();
    return lists;
  }
  static const std::vector<Method>& NoMethods();
  template <class T, class Holder>
  Framework::Variant VariantOf(void (*)(Framework::Variants<Holder>)) const {
    return {_name, &_type, &Framework::FieldsOf<T>, &Framework::Maker<Holder, T>::Make};
  }

  static void Add(const Class& added);

  const std::type_info& _type;
  std::string _fullName;
  std::string _name;
  const FieldLists& (*_fields)();
  const std::vector<Method>& (*_methods)() = &NoMethods;
  void* (*_make)() = nullptr;
  Component* (*_makeComponent)() = nullptr;
  Framework::Variant _variant{};
  bool _hasUpdate = false;
  bool _hasLateUpdate = false;
};

// The variants of a record whose classes are found in the registry:
//
//   static void DeclareVariants(Framework::Variants<std::unique_ptr<Condition>> variants) { AddRegistered(variants); }
template <class Holder>
void AddRegistered(const Framework::Variants<Holder>& variants) {
  for (const Class* found : Class::DerivedFrom(typeid(typename Holder::element_type))) variants.Add(found->_variant);
}

template <class... T>
struct Register {
  Register() { (Class::Add(Class::Of<T>()), ...); }
};

}  // namespace Engine
