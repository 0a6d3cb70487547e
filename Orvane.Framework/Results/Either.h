#pragma once

#include <utility>
#include <variant>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Results/Unit.h"

// An IEither is the result of a function that may fail. It holds either Left, which says what went wrong, or Right,
// which is the value that the caller wants:
//
//   IEither<std::string, int> ReadLevel(...) {
//     if (!isNumber) return Left("not a number");
//     return Right(5);
//   }
//
//   const auto level = ReadLevel(...);
//   if (level.IsRight()) Show(level.AsRight());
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

  // Both functions throw an InvalidCastError if the result doesn't hold this side.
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
