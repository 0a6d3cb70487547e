#pragma once

#include <memory>
#include <new>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"

// The base classes for the results of checks, payments and awards.
namespace Zendrik::Shared {

// The base class of results that have no fields. As these are all alike, Instance always returns the same object, which
// costs no memory allocation:
//
//   struct Result : SharedResult<Result, IAwardResult> {};
//   return Result::Instance();
template <class T, class Base>
struct SharedResult : Base {
  static std::unique_ptr<const T> Instance() {
    static const T instance{};
    return std::unique_ptr<const T>(&instance);
  }
  // Each caller gets the object in a unique_ptr, which deletes it at the end. So this function does nothing, because
  // others still need the object.
  static void operator delete(SharedResult*, std::destroying_delete_t) {}
  static void* operator new(std::size_t) = delete;
};

// The outcome of a check. IsRight means that the check has passed. IsLeft means that it has failed, and AsLeft then
// says why.
template <class TLeft>
class [[nodiscard]] CheckResult {
 public:
  CheckResult() = default;
  template <class Record>
  CheckResult(std::unique_ptr<Record> left) : _left(std::move(left)) {}

  bool IsRight() const { return !_left; }
  bool IsLeft() const { return !IsRight(); }
  // Returns the reason why the check has failed. Throws an InvalidCastError if it has passed.
  const TLeft& AsLeft() const {
    if (!_left) throw Framework::InvalidCastError();
    return *_left;
  }

 private:
  std::unique_ptr<const TLeft> _left;
};

}  // namespace Zendrik::Shared
