#pragma once

#include <new>
#include <type_traits>

#include "Orvane.Framework/Replication/Data.h"

namespace Framework::Replication {

// Makes the items of a ListData, DictionaryData or ReferenceMapData. The constructor of the collection takes a Factory
// as its last argument:
//
//   {}                                        // makes items by T() or, if T needs arguments, by T(args...)
//   [] { return StringData(64); }             // returns an item
//   [&user](int) { return MakeQuest(user); }  // returns a std::unique_ptr, so the items can have different classes
//
// The function gets the key of a dictionary or, for a reference map, the item of the registry. For a list, it has no
// argument. It can capture up to four references or numbers.
//
// This does the same as a std::function, but compiles faster: nearly every file includes some records, and compiles the
// factories of their collections.
template <class T, class... Args>
class Factory {
 public:
  Factory() : _build(&BuildPlain) {}

  template <class F>
    requires requires(const F& build, Args... args) { build(args...); }
  Factory(F build) : _build(&BuildWith<F>) {
    static_assert(std::is_trivially_copyable_v<F> && sizeof(F) <= sizeof _function && alignof(F) <= alignof(void*),
                  "capture up to four references or numbers");
    new (_function) F(build);
  }

  std::unique_ptr<IData> operator()(Args... args) const { return std::unique_ptr<IData>(_build(_function, args...)); }

 private:
  // The caller has given no function.
  static IData* BuildPlain(const void*, [[maybe_unused]] Args... args) {
    if constexpr (requires { T(); }) {
      return new T();
    } else {
      return new T(args...);
    }
  }
  template <class F>
  static IData* BuildWith(const void* function, Args... args) {
    const F& build = *static_cast<const F*>(function);
    constexpr bool returnsItem = std::is_same_v<decltype(build(args...)), T>;  // and not a std::unique_ptr
    if constexpr (returnsItem) {
      return new T(build(args...));
    } else {
      return static_cast<T*>(build(args...).release());
    }
  }

  IData* (*_build)(const void* function, Args... args);
  // The caller's function, with what it has captured.
  alignas(void*) unsigned char _function[4 * sizeof(void*)] = {};
};

}  // namespace Framework::Replication
