#pragma once

#include <new>
#include <type_traits>

#include "Orvane.Framework/Replication/Data.h"

namespace Framework::Replication {

// Makes the items of a collection. Without a function an item is made from nothing or, when it can't, from the
// arguments: the key of a dictionary, the registry's item of a reference map. A function returns the item itself, or a
// std::unique_ptr where items are of several kinds; it captures no more than a few references and numbers.
//
// Every file that includes a record compiles the factories of its collections, so this is a plain function pointer.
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
    if constexpr (std::is_same_v<decltype(build(args...)), T>) {
      return new T(build(args...));
    } else {
      return static_cast<T*>(build(args...).release());
    }
  }

  IData* (*_build)(const void* function, Args... args);
  alignas(void*) unsigned char _function[4 * sizeof(void*)] = {};
};

}  // namespace Framework::Replication
