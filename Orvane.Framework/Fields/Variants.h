#pragma once

#include <memory>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"
#include "Orvane.Framework/Memory/NodeMemory.h"

// A member that owns a record of one of several classes stores which class it is. The base type lists the classes once,
// for the pointer that holds them:
//
//   using AmountPointer = std::shared_ptr<const Amount>;
//
//   void Amount::DeclareVariants(Variants<AmountPointer> variants) {
//     variants.Add<CounterAmount>("counter");
//     variants.Add<NowAmount>("now");
//   }
//
// Binary data stores the position in the list, authored text the tag. Of a class without fields, one object serves
// everywhere: struct NowAmount : Singleton<NowAmount, Amount>.
namespace Framework {

struct Variant {
  std::string_view Tag;
  const std::type_info* Type;
  const FieldList& (*Fields)();
  // Puts a new object into its holder and gives the object as its own class sees it, or null when there is nothing to
  // fill in.
  void* (*Make)(void* holder);
  // What authored text calls a kind that shares its tag with another.
  std::string_view Alias = {};

  std::string_view Name() const { return Alias.empty() ? Tag : Alias; }
};

struct VariantList {
  const std::type_info* Base;
  // False for a type without variants: the list then holds that type alone, and data stores no position or tag.
  bool IsFamily = false;
  std::vector<Variant> Items;

  // Throws when there is one with that name: text could only name the first.
  void Add(const Variant& variant);
  // The variant of that class, or null.
  const Variant* Find(const std::type_info& type) const;
  // The variant that authored text calls so, or null.
  const Variant* Find(std::string_view name) const;
};

template <class T, class Base>
struct Singleton : Base {
  static const std::shared_ptr<const T>& Instance() {
    static const std::shared_ptr<const T> instance = std::make_shared<T>();
    return instance;
  }
  static void DeclareFields(Fields<T>) {}
};

// How an object of class T gets into its holder. Specialise it for holders that are no smart pointers.
template <class Holder, class T>
struct Maker {
  static void* Make(void* holder) {
    auto& pointer = *static_cast<Holder*>(holder);
    if constexpr (requires { requires std::is_same_v<std::remove_cvref_t<decltype(*T::Instance())>, T>; }) {
      pointer = T::Instance();
      return nullptr;
    } else if constexpr (requires(std::shared_ptr<T> made) { pointer = made; }) {
      auto made = std::allocate_shared<T>(NodeAllocator<T>());
      void* object = made.get();
      pointer = std::move(made);
      return object;
    } else {
      auto made = std::make_unique<T>();
      void* object = made.get();
      pointer = std::move(made);
      return object;
    }
  }
};

template <class Holder>
class Variants {
 public:
  explicit Variants(VariantList& list) : _list(&list) {}

  // Both are literals. Kinds may share a tag when all but one have an alias.
  template <class T>
  void Add(std::string_view tag, std::string_view alias = {}) const {
    Add({tag, &typeid(T), &FieldsOf<T>, &Maker<Holder, T>::Make, alias});
  }
  void Add(const Variant& variant) const { _list->Add(variant); }

 private:
  VariantList* _list;
};

// Tells whether T itself declares its variants: a class inherits the declaration of its base, but not its variants.
template <class Holder, class T>
constexpr bool DeclaresVariants() {
  if constexpr (requires { &T::DeclareVariants; }) {
    using Declared = decltype([]<class Other>(void (*)(Variants<Other>)) -> Other {}(&T::DeclareVariants));
    if constexpr (std::is_same_v<std::remove_cv_t<typename Declared::element_type>, T>) {
      static_assert(std::is_same_v<Declared, Holder>, "the variants are declared for another kind of pointer");
      return true;
    }
  }
  return false;
}

// The classes that a holder of T can hold, listed at the first call.
template <class Holder, class T>
const VariantList& VariantsOf() {
  static const VariantList list = [] {
    VariantList variants{&typeid(T), DeclaresVariants<Holder, T>(), {}};
    if constexpr (DeclaresVariants<Holder, T>()) {
      T::DeclareVariants(Variants<Holder>(variants));
    } else {
      Variants<Holder>(variants).template Add<T>("");
    }
    return variants;
  }();
  return list;
}

}  // namespace Framework
