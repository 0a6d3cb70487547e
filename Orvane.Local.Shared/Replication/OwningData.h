#pragma once

#include <memory>
#include <vector>

#include "Orvane.Framework/Replication/CompositeData.h"

namespace Zendrik::Shared {

// A record whose children are no members of it, so that its header needs no more than their names.
class OwningData : public Framework::Replication::CompositeData {
 public:
  // The last goes first, for a child may watch those before it.
  ~OwningData() override {
    while (!_children.empty()) _children.pop_back();
  }

 protected:
  // Makes the next child.
  template <class T, class... Args>
  T& Own(const char* key, Args&&... args) {
    T* child = new T(std::forward<Args>(args)...);
    _children.emplace_back(child);
    return Add(key, *child);
  }

 private:
  std::vector<std::unique_ptr<IData>> _children;
};

}  // namespace Zendrik::Shared
