#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

namespace Zendrik::Game {

// A list of view descriptions, which say how things look.
template <class View>
struct ViewCollection : std::vector<View> {
  // If several descriptions have this id, the last one counts.
  const View* TryGetView(std::string_view id) const {
    const auto found = std::find_if(this->rbegin(), this->rend(), [&](const View& view) { return view.Id() == id; });
    return found == this->rend() ? nullptr : &*found;
  }
};

}  // namespace Zendrik::Game
