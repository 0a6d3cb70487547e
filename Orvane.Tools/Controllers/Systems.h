#pragma once

#include <memory>
#include <vector>

namespace Tools {

class SystemCollection;

// Work that is done in every frame, for as long as it belongs to a SystemCollection.
class SystemBase {
 public:
  SystemBase() = default;
  SystemBase(const SystemBase&) = delete;
  SystemBase& operator=(const SystemBase&) = delete;
  virtual ~SystemBase();

  // `deltaTime` is how many seconds have passed since the previous frame.
  virtual void Update(float deltaTime) = 0;

  bool Removed() const { return _removed; }
  // A system that was removed can't be added to a collection again.
  void Remove() { _removed = true; }

 private:
  friend class SystemCollection;

  SystemCollection* _collection = nullptr;
  bool _removed = false;
};

// Updates its systems in each frame, one after the other. The collection doesn't own them: a system that is destroyed
// leaves the collection by itself. When a system leaves, the last one in the order takes its place.
//
// As the collection is a system too, it can belong to another collection.
class SystemCollection final : public SystemBase {
 public:
  ~SystemCollection() override;

  // If a system is added while another one is updated, it is updated in the same frame.
  void Add(SystemBase& system);
  void Clear();
  // One of the systems may destroy the collection.
  void Update(float deltaTime) override;

 private:
  friend class SystemBase;

  std::vector<SystemBase*> _systems;  // null if the system was destroyed
  // By this, Update notices that one of the systems has destroyed the collection.
  std::shared_ptr<bool> _life = std::make_shared<bool>();
};

}  // namespace Tools
