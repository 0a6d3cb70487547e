#include "Orvane.Framework/Errors/Errors.h"

#include <typeinfo>

namespace Framework {

// An exception_ptr doesn't tell what it holds, so the error is thrown again and caught.
std::string Describe(const std::exception_ptr& error) {
  if (!error) return "no error";
  try {
    std::rethrow_exception(error);
  } catch (const Error& e) {
    std::string text = e.what();
    if (e.Inner()) text += (text.empty() ? "" : ": ") + Describe(e.Inner());
    return text;
  } catch (const std::exception& e) {
    return e.what();
  } catch (...) {
    return "unknown error";
  }
}

}  // namespace Framework
