#pragma once

#include <memory>
#include <vector>

#include "Orvane.Framework/Replication/CompositeData.h"

namespace Zendrik::Shared {

// The base class of records that create their parts on the heap. In other records, the parts are members, so the header
// of the record has to include the headers of all parts. Here, it only has to name their types.
class OwningData : public Framework::Replication::CompositeData {
 public:
  // Destroys the last child first, because a child may observe those before it.
  ~OwningData() override {
    while (!_children.empty()) _children.pop_back();
  }

 protected:
  // Creates the next child of this record. The key is the child's name in this record.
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
