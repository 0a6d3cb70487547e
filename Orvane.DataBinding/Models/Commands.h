#pragma once

#include <cstdint>
#include <string>

#include "Orvane.DataBinding/Models/EnumValue.h"
#include "Orvane.Framework/Events/Event.h"

namespace DataBinding {

// A member of a model (ModelAsset.h) by which a widget tells the screen's code what the player did. For example, a
// button raises the command Pay, and a slider raises a command with its new value:
//
//   _payments = model.Pay.Listen(On<&ShopDialog::Pay>(this));
//
// A command keeps no value. So a new listener isn't told what the player did before.
template <class... T>
class CommandAsset {
 public:
  // Raises the command.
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
