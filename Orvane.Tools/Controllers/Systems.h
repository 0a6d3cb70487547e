#pragma once

#include <memory>
#include <vector>

namespace Tools {

class SystemCollection;

// Work that is done once per frame while it belongs to a collection.
class SystemBase {
 public:
  SystemBase() = default;
  SystemBase(const SystemBase&) = delete;
  SystemBase& operator=(const SystemBase&) = delete;
  virtual ~SystemBase();

  // Seconds since the frame before.
  virtual void Update(float deltaTime) = 0;

  bool Removed() const { return _removed; }
  // Takes the system out of its collection, for good.
  void Remove() { _removed = true; }

 private:
  friend class SystemCollection;

  SystemCollection* _collection = nullptr;
  bool _removed = false;
};

// Updates systems in order; being one itself, it may belong to another. Its systems are owned elsewhere and leave when
// they are destroyed. The last one takes the place of one that left.
class SystemCollection final : public SystemBase {
 public:
  ~SystemCollection() override;

  // A system added by another's update is updated in the same pass.
  void Add(SystemBase& system);
  void Clear();
  // One of the systems may destroy the collection.
  void Update(float deltaTime) override;

 private:
  friend class SystemBase;

  std::vector<SystemBase*> _systems;  // null for destroyed ones
  std::shared_ptr<bool> _life = std::make_shared<bool>();
};

}  // namespace Tools
