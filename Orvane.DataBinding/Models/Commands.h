#pragma once

#include <cstdint>
#include <string>

#include "Orvane.DataBinding/Models/EnumValue.h"
#include "Orvane.Framework/Events/Event.h"

namespace DataBinding {

// What the player did, on its way from a widget to the screen's code. It keeps no value.
template <class... T>
class CommandAsset {
 public:
  void OnNext(const T&... value) const { _raised.Raise(value...); }
  [[nodiscard]] Framework::Subscription Listen(Framework::Handler<const T&...> handler) const {
    return _raised.Listen(handler);
  }

 private:
  mutable Framework::Event<const T&...> _raised;
};

using VoidCommandAsset = CommandAsset<>;
using Int32CommandAsset = CommandAsset<std::int32_t>;
using SingleCommandAsset = CommandAsset<float>;
using StringCommandAsset = CommandAsset<std::string>;
using EnumCommandAsset = CommandAsset<EnumValue>;

}  // namespace DataBinding
