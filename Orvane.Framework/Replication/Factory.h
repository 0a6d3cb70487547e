#pragma once

#include <functional>
#include <memory>
#include <type_traits>

namespace Framework::Replication {

// Makes the items of a collection. Without a function an item is made from nothing or, when it can't, from the
// arguments: the key of a dictionary, the registry's item of a reference map. A function returns the item itself, or a
// std::unique_ptr where items are of several kinds.
template <class T, class... Args>
class Factory {
 public:
  Factory()
      : _build([](Args... args) {
          if constexpr (std::is_default_constructible_v<T>) {
            return std::make_unique<T>();
          } else {
            return std::make_unique<T>(args...);
          }
        }) {}

  template <class F>
    requires std::is_invocable_v<F&, Args...>
  Factory(F build)
      : _build([build = std::move(build)](Args... args) -> std::unique_ptr<T> {
          if constexpr (std::is_same_v<std::invoke_result_t<const F&, Args...>, T>) {
            return std::unique_ptr<T>(new T(build(args...)));
          } else {
            return build(args...);
          }
        }) {}

  std::unique_ptr<T> operator()(Args... args) const { return _build(args...); }

 private:
  std::function<std::unique_ptr<T>(Args...)> _build;
};

}  // namespace Framework::Replication
