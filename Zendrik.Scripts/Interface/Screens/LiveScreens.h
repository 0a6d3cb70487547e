#pragma once

#include <algorithm>
#include <typeinfo>
#include <vector>

namespace Zendrik::Game {

// Lists all singleton presenters, or all singleton view models, in the order in which they were built. Screens can find
// each other here, without being given to each other's constructors.
template <class Base>
class LiveScreens {
 public:
  // Returns the screen whose class is exactly T.
  template <class T>
  T* TryGet() const {
    return static_cast<T*>(Find(typeid(T)));
  }
  template <class T>
  std::vector<T*> GetAllOfType() const {
    std::vector<T*> all;
    for (Base* screen : _screens) {
      if (auto* const found = dynamic_cast<T*>(screen)) all.push_back(found);
    }
    return all;
  }

  void Register(Base& screen) { _screens.push_back(&screen); }
  void Unregister(Base& screen) { std::erase(_screens, &screen); }

 protected:
  Base* Find(const std::type_info& type) const {
    const auto found = std::ranges::find_if(_screens, [&](Base* screen) { return typeid(*screen) == type; });
    return found != _screens.end() ? *found : nullptr;
  }

 private:
  std::vector<Base*> _screens;
};

}  // namespace Zendrik::Game
