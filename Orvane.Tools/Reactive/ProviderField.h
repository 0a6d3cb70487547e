#pragma once

#include <fmt/core.h>

#include <functional>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Tools {

// Lets one part of the program ask another for a value, without knowing which part that is. Whoever has the answer sets
// a provider, a function that returns the value.
template <class T>
class ProviderField {
 public:
  const Property<bool>& HasProvider() const { return _hasProvider; }

  void Set(std::function<T()> provider) {
    if (_provider) throw MakeError("Trying to set second provider for provider field {0}.");
    _provider = std::move(provider);
    _hasProvider.SetValue(true);
  }
  void Clear() {
    if (!_provider) throw MakeError("Trying to remove non existing provider from provider field {0}.");
    _provider = nullptr;
    _hasProvider.SetValue(false);
  }
  T Request() const {
    if (!_provider) throw MakeError("Requested value {0} from provider field without provider.");
    return _provider();
  }

 private:
  // "{0}" stands for the type of the value.
  static Framework::InvalidOperationError MakeError(fmt::string_view text) {
    return Framework::InvalidOperationError(fmt::format(fmt::runtime(text), Framework::TypeName(typeid(T))));
  }

  std::function<T()> _provider;
  Property<bool> _hasProvider;
};

}  // namespace Tools
