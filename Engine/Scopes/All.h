#pragma once

#include <cstddef>
#include <utility>
#include <vector>

namespace Engine {

// A list of all services that are a T. A constructor gets it as a parameter. The services of parent scopes come first.
// Those of one scope are in the order in which they were registered.
//
//   for (ITool& tool : _tools) tool.Sharpen();
template <class T>
class All {
 public:
  All() = default;
  All(std::initializer_list<T*> services) : _services(services.begin(), services.end()) {}
  explicit All(std::vector<void*> services) : _services(std::move(services)) {}

  struct Iterator {
    void* const* At;

    T& operator*() const { return *static_cast<T*>(*At); }
    void operator++() { ++At; }
    bool operator==(const Iterator&) const = default;
  };
  Iterator begin() const { return {_services.data()}; }
  Iterator end() const { return {_services.data() + _services.size()}; }
  std::size_t size() const { return _services.size(); }
  bool empty() const { return _services.empty(); }
  T& operator[](std::size_t index) const { return *static_cast<T*>(_services.at(index)); }

 private:
  std::vector<void*> _services;
};

}  // namespace Engine
