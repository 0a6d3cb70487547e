#pragma once

#include <memory>
#include <type_traits>
#include <utility>

namespace Framework {

// The type of a parameter for which the caller passes a lambda or another function:
//
//   void ForEach(FunctionRef<void(int)> call);
//   ForEach([&](int number) { sum += number; });
//
// Unlike a std::function, it doesn't copy the lambda, and needs no memory. So the function that gets it must not keep
// it after it has returned.
template <class Signature>
class FunctionRef;

template <class Result, class... Args>
class FunctionRef<Result(Args...)> {
 public:
  template <class Function>
    requires(!std::is_same_v<std::remove_cvref_t<Function>, FunctionRef> &&
             std::is_invocable_r_v<Result, Function&, Args...>)
  FunctionRef(Function&& function)
      : _object(const_cast<void*>(static_cast<const void*>(std::addressof(function)))),
        _call([](void* object, Args... args) -> Result {
          return (*static_cast<std::remove_reference_t<Function>*>(object))(std::forward<Args>(args)...);
        }) {}

  Result operator()(Args... args) const { return _call(_object, std::forward<Args>(args)...); }

 private:
  void* _object;
  Result (*_call)(void*, Args...);
};

}  // namespace Framework
