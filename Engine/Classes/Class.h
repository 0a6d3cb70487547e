#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"
#include "Orvane.Framework/Fields/Variants.h"

// Describes a class while the game runs: its name, its bases, its stored fields, which are those that content can set,
// and how to make an object of it. So content can name classes, as in { "Biome": { ... } }.
//
// For this, a class is registered in its .cpp:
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
  // Also works for a T that isn't registered.
  template <class T>
  static const Class& Of() {
    static const Class found{std::type_identity<T>()};
    return found;
  }

  // The name may have its namespace or not: "Game::Biome" or "Biome".
  static const Class* Find(std::string_view name);
  static const Class* Find(const std::type_info& type);
  static const Class* FindIgnoringCase(std::string_view name);
  // Throws a KeyNotFoundError if the class isn't registered.
  static const Class& Get(const std::type_info& type);
  // Returns only classes that can be made, ordered by their full names.
  static std::vector<const Class*> DerivedFrom(const std::type_info& base);

  // Logs an error for every pair of classes with the same short name, because content could name only one of them.
  static void ReportNamesakes();

  const std::type_info& Type() const { return _type; }
  const std::string& FullName() const { return _fullName; }  // "Game::Biome"
  const std::string& Name() const { return _name; }          // "Biome"
  // The fields that all components, or all data assets, have in common come first.
  const Framework::FieldList& Fields() const { return _fields().All; }
  // The methods that content may call by name; see Methods.h.
  const std::vector<Method>& CallableMethods() const { return _methods(); }
  // `to` and `from` must be objects of this class.
  void CopyFields(void* to, const void* from) const;
  // Returns only the stored fields that can refer to objects or assets, such as a Ref<Object> or a list of these.
  const Framework::FieldList& ReferringFields() const { return _fields().Referring; }

  // Returns false for abstract classes, and for those whose constructor needs arguments.
  bool CanBeMade() const { return _make != nullptr; }
  // Also true if the class is `base` itself.
  bool IsDerivedFrom(const std::type_info& base) const;
  // Converts a pointer to an object of this class to a pointer to its base.
  void* Cast(void* object, const std::type_info& base) const;
  template <class Base>
  std::unique_ptr<Base> Make() const {
    if (!CanBeMade() || !IsDerivedFrom(typeid(Base))) return nullptr;
    return std::unique_ptr<Base>(static_cast<Base*>(Cast(_make(), typeid(Base))));
  }

  // Returns null if the class isn't a component, or can't be made.
  std::unique_ptr<Component> MakeComponent() const;
  // Components without an Update or LateUpdate of their own are skipped in each frame, which saves time.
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

  // A call of a constructor can't name T in angle brackets, so the empty argument tells which class is described.
  template <class T>
  explicit Class(std::type_identity<T>) : Class(typeid(T), &FieldsOf<T>) {
    // Content may call the methods that T::DeclareMethods lists, which T may have inherited. That of Component lists
    // none, and has no parameter.
    if constexpr (std::is_base_of_v<Component, T>) {
      if constexpr (!std::is_same_v<decltype(&T::DeclareMethods), void (*)()>) _methods = &Methods<T>::Declared;
    }

    // Finds out whether T has an Update and a LateUpdate of its own. If T only inherits Update, then &T::Update is a
    // pointer to a member of Component.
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

  // The list is made when it is first asked for, so that a start doesn't have to make those of all classes.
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

// Lets a field hold any registered class that is derived from the field's type, such as any kind of Condition:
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
