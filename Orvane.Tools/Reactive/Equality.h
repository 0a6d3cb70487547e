#pragma once

#include <concepts>
#include <cstddef>
#include <tuple>
#include <type_traits>
#include <utility>

namespace Tools {

namespace Reactive {

template <class T>
concept Tuple = requires { std::tuple_size<T>::value; };

}  // namespace Reactive

// The same as ==, except that NaN equals NaN, also within pairs and tuples.
template <class T>
bool AreEqual(const T& a, const T& b) {
  if constexpr (std::floating_point<T>) {
    return a == b || (a != a && b != b);
  } else if constexpr (Reactive::Tuple<T>) {
    return [&]<std::size_t... I>(std::index_sequence<I...>) {
      return (AreEqual(std::get<I>(a), std::get<I>(b)) && ...);
    }(std::make_index_sequence<std::tuple_size_v<T>>());
  } else {
    return a == b;
  }
}

}  // namespace Tools
