#pragma once

#include <exception>
#include <stdexcept>
#include <string>

// Errors are thrown for mistakes in the code and broken data. Failures that are to be expected are returned (IEither).
namespace Framework {

class Error : public std::exception {
 public:
  explicit Error(std::string message = {}, std::exception_ptr inner = nullptr)
      : _message(std::move(message)), _inner(std::move(inner)) {}

  const char* what() const noexcept override { return _message.c_str(); }
  const std::exception_ptr& Inner() const { return _inner; }  // the error that caused this one, or null

 private:
  std::string _message;
  std::exception_ptr _inner;
};

struct InvalidCastError : Error {
  InvalidCastError() : Error("Specified cast is not valid.") {}
};

struct ArgumentError : Error {
  using Error::Error;
};
struct ArgumentRangeError : ArgumentError {
  using ArgumentError::ArgumentError;
};
struct NullArgumentError : ArgumentError {
  using ArgumentError::ArgumentError;
};

struct IndexError : Error {
  explicit IndexError(
      std::string message = "Index was out of range. Must be non-negative and less than the size of the collection.")
      : Error(std::move(message)) {}
};
struct KeyNotFoundError : Error {
  explicit KeyNotFoundError(std::string message = "The given key was not present.") : Error(std::move(message)) {}
};
struct DuplicateKeyError : ArgumentError {
  explicit DuplicateKeyError(std::string message = "An item with the same key has already been added.")
      : ArgumentError(std::move(message)) {}
};

struct FormatError : Error {
  explicit FormatError(std::string message = "Input text was not in a correct format.") : Error(std::move(message)) {}
};
struct OverflowError : Error {
  explicit OverflowError(std::string message = "Value was too large or too small.") : Error(std::move(message)) {}
};
struct NotSupportedError : Error {
  explicit NotSupportedError(std::string message = "Specified method is not supported.") : Error(std::move(message)) {}
};
// A cancelled wait isn't a failure, so this error is never reported.
struct CancelledError : Error {
  CancelledError() : Error("The operation was cancelled.") {}
};
struct InvalidOperationError : Error {
  using Error::Error;
};

// Returns the error's text and, after a colon, that of its inner error.
std::string Describe(const std::exception_ptr& error);

}  // namespace Framework
