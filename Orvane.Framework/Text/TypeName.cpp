#include "Orvane.Framework/Text/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace Framework {

std::string FullTypeName(const std::type_info& type) {
  // The compiler's own name of a type isn't readable: "N4Game5ToastE" for Game::Toast.
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                    std::free);
  return text ? text.get() : type.name();
}

std::string TypeName(const std::type_info& type) {
  const std::string name = FullTypeName(type);
  const std::size_t arguments = name.find('<');  // of a template: these keep their namespaces
  const std::size_t colon = name.rfind(':', arguments);
  return colon == std::string::npos ? name : name.substr(colon + 1);
}

}  // namespace Framework
