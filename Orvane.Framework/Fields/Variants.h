#pragma once

#include <memory>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"
#include "Orvane.Framework/Memory/NodeMemory.h"

// Some fields point to an object that can be of one of several classes. For example, an Amount of the configuration can
// be the value of a counter, or the current time. These classes are called the variants of Amount. The base class lists
// them once, together with the type of pointer that holds them:
//
//   using AmountPointer = std::shared_ptr<const Amount>;
//
//   void Amount::DeclareVariants(Variants<AmountPointer> variants) {
//     variants.Add<CounterAmount>("counter");
//     variants.Add<NowAmount>("now");
//   }
//
// So the JSON for an Amount is {"counter": {...}} or "now". Binary data names a variant by its position in this list,
// so new variants go to the end.
//
// If a class has no fields, all its objects are the same. Then one object is enough:
//
//   struct NowAmount : Singleton<NowAmount, Amount> { ... };
namespace Framework {

// A class in a list of variants, such as CounterAmount for an Amount.
struct Variant {
  std::string_view Tag;
  const std::type_info* Type;
  const FieldList& (*Fields)();
  // Lets the smart pointer `holder` point to a new object, and returns this. Returns null if it is a Singleton.
  void* (*Make)(void* holder);
  // The other name that JSON uses for this variant if two have the same tag.
  std::string_view Alias = {};

  std::string_view Name() const { return Alias.empty() ? Tag : Alias; }
};

// All variants of a base class, such as CounterAmount and NowAmount for Amount.
struct VariantList {
  const std::type_info* Base;
  // False if the base class has declared no variants. Items then has only this class, and data doesn't name it.
  bool IsFamily = false;
  std::vector<Variant> Items;

  // Throws an ArgumentError if there is a variant with this name already.
  void Add(const Variant& variant);
  // The name is the one in JSON. Both functions return null if there is no such variant.
  const Variant* Find(const std::type_info& type) const;
  const Variant* Find(std::string_view name) const;
};

// The base class of a variant that has no fields, such as NowAmount. All pointers to a NowAmount share one object.
template <class T, class Base>
struct Singleton : Base {
  static const std::shared_ptr<const T>& Instance() {
    static const std::shared_ptr<const T> instance = std::make_shared<T>();
    return instance;
  }
  static void DeclareFields(Fields<T>) {}
};

// Provides Variant::Make. A Holder that doesn't work like a smart pointer needs its own specialisation.
template <class Holder, class T>
struct Maker {
  static void* Make(void* holder) {
    auto& pointer = *static_cast<Holder*>(holder);
    // A class that derives from NowAmount inherits the function Instance(), which returns a NowAmount. So T is a
    // Singleton only if T::Instance() returns a T.
    constexpr bool isSingleton =
        requires { requires std::is_same_v<std::remove_cvref_t<decltype(*T::Instance())>, T>; };
    constexpr bool isShared = requires(std::shared_ptr<T> made) { pointer = made; };
    if constexpr (isSingleton) {
      pointer = T::Instance();
      return nullptr;
    } else if constexpr (isShared) {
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

// The argument of DeclareVariants.
template <class Holder>
class Variants {
 public:
  explicit Variants(VariantList& list) : _list(&list) {}

  // The texts are not copied, so they must be literals. If variants have the same tag, all but one need an alias.
  template <class T>
  void Add(std::string_view tag, std::string_view alias = {}) const {
    Add({tag, &typeid(T), &FieldsOf<T>, &Maker<Holder, T>::Make, alias});
  }
  void Add(const Variant& variant) const { _list->Add(variant); }

 private:
  VariantList* _list;
};

// That a function T::DeclareVariants exists is not enough: a variant inherits this function from its base class, but
// has no variants itself.
template <class Holder, class T>
constexpr bool DeclaresVariants() {
  if constexpr (requires { &T::DeclareVariants; }) {
    // Find out which class has declared T::DeclareVariants. If its argument is a Variants<AmountPointer>, then Declared
    // is AmountPointer, and the function belongs to Amount.
    using Declared = decltype([]<class H>(void (*)(Variants<H>)) -> H {}(&T::DeclareVariants));
    if constexpr (std::is_same_v<std::remove_cv_t<typename Declared::element_type>, T>) {
      static_assert(std::is_same_v<Declared, Holder>, "the variants are declared for another kind of pointer");
      return true;
    }
  }
  return false;
}

// If T is Amount, Holder is AmountPointer. If T has declared no variants, the list has only T itself.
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
