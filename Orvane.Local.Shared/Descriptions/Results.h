#pragma once

#include <memory>
#include <new>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"

// What checks, payments and awards hand back. The caller owns it.
namespace Zendrik::Shared {

// Of a record without fields one serves everybody, and costs no allocation:
//
//   struct Result : SharedResult<Result, IAwardResult> {};
//   return Result::Instance();
template <class T, class Base>
struct SharedResult : Base {
  static std::unique_ptr<const T> Instance() {
    static const T instance{};
    return std::unique_ptr<const T>(&instance);
  }
  // Its owners let go of it without ending it.
  static void operator delete(SharedResult*, std::destroying_delete_t) {}
  static void* operator new(std::size_t) = delete;
};

// The outcome of a check: Right when it passed, or Left with a record of why it didn't.
template <class TLeft>
class [[nodiscard]] CheckResult {
 public:
  CheckResult() = default;
  template <class Record>
  CheckResult(std::unique_ptr<Record> left) : _left(std::move(left)) {}

  bool IsRight() const { return !_left; }
  bool IsLeft() const { return !IsRight(); }
  // InvalidCastError after a check that passed.
  const TLeft& AsLeft() const {
    if (!_left) throw Framework::InvalidCastError();
    return *_left;
  }

 private:
  std::unique_ptr<const TLeft> _left;
};

}  // namespace Zendrik::Shared
