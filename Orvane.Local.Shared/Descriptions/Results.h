#pragma once

#include <memory>
#include <new>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Shared {

// Results without fields are all alike. So Instance always returns the same object, which costs no memory allocation:
//
//   struct Result : SharedResult<Result, IAwardResult> {};
//   return Result::Instance();
template <class T, class Base>
struct SharedResult : Base {
  static std::unique_ptr<const T> Instance() {
    static const T instance{};
    return std::unique_ptr<const T>(&instance);
  }
  // Each caller gets the object in a unique_ptr, which must not really delete it, because others still need it.
  static void operator delete(SharedResult*, std::destroying_delete_t) {}
  static void* operator new(std::size_t) = delete;
};

// IsRight means that the check has passed. IsLeft means that it has failed, and AsLeft then says why.
template <class TLeft>
class [[nodiscard]] CheckResult {
 public:
  CheckResult() = default;
  template <class Record>
  CheckResult(std::unique_ptr<Record> left) : _left(std::move(left)) {}

  bool IsRight() const { return !_left; }
  bool IsLeft() const { return !IsRight(); }
  const TLeft& AsLeft() const {
    if (!_left) throw Framework::InvalidCastError();
    return *_left;
  }

 private:
  std::unique_ptr<const TLeft> _left;
};

}  // namespace Zendrik::Shared
