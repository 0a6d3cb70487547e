#pragma once

#include <utility>
#include <variant>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Results/Unit.h"

// The result of an operation that can fail: Left carries the failure, Right the value.
//
//   IEither<std::string, int> Parse(...) { return ok ? Right(5) : Left("no number"); }
namespace Framework {

template <class T>
struct Left {
  T Value;
  explicit Left(T value) : Value(std::move(value)) {}
};
template <class T>
struct Right {
  T Value;
  explicit Right(T value) : Value(std::move(value)) {}
};

template <class L, class R>
class IEither {
 public:
  template <class T>
  IEither(Left<T> left) : _value(std::in_place_index<0>, std::move(left.Value)) {}
  template <class T>
  IEither(Right<T> right) : _value(std::in_place_index<1>, std::move(right.Value)) {}

  bool IsLeft() const { return _value.index() == 0; }
  bool IsRight() const { return _value.index() == 1; }

  // Asking for the wrong side is an error of the caller.
  const L& AsLeft() const { return Get<0>(_value); }
  const R& AsRight() const { return Get<1>(_value); }
  L& AsLeft() { return Get<0>(_value); }
  R& AsRight() { return Get<1>(_value); }

 private:
  template <std::size_t Side, class V>
  static auto& Get(V& value) {
    if (value.index() != Side) throw InvalidCastError();
    return *std::get_if<Side>(&value);
  }

  std::variant<L, R> _value;
};

}  // namespace Framework
