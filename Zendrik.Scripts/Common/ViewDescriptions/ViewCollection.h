#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

namespace Zendrik::Game {

// Looks inside a description, each with the Id() of what it is the look of.
template <class View>
struct ViewCollection : std::vector<View> {
  // The last one of that id, or null.
  const View* TryGetView(std::string_view id) const {
    const auto found = std::find_if(this->rbegin(), this->rend(), [&](const View& view) { return view.Id() == id; });
    return found == this->rend() ? nullptr : &*found;
  }
};

}  // namespace Zendrik::Game
