#pragma once

#include <memory>
#include <vector>

#include "Orvane.Framework/Replication/CompositeData.h"

namespace Zendrik::Shared {

// A record that creates its parts on the heap. So its header needn't include their headers, but only names their types.
class OwningData : public Framework::Replication::CompositeData {
 public:
  // Destroys the last child first, because a child may observe those before it.
  ~OwningData() override {
    while (!_children.empty()) _children.pop_back();
  }

 protected:
  // The key is the child's name in this record.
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
