#include "Orvane.Tools/Controllers/Systems.h"

#include <algorithm>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"

namespace Tools {

// The system's place in the list stays until the next Update, because an Update may be running at the moment.
SystemBase::~SystemBase() {
  if (_collection) std::ranges::replace(_collection->_systems, this, nullptr);
}

SystemCollection::~SystemCollection() {
  Clear();
}

void SystemCollection::Add(SystemBase& system) {
  if (system.Removed()) throw Framework::InvalidOperationError("adding an already remove system");
  if (system._collection) throw Framework::InvalidOperationError("adding a system that belongs to a collection");
  system._collection = this;
  _systems.push_back(&system);
}

void SystemCollection::Clear() {
  for (SystemBase* system : std::exchange(_systems, {})) {
    if (system) system->_collection = nullptr;
  }
}

// One of the systems may destroy this collection.
void SystemCollection::Update(float deltaTime) {
  const std::weak_ptr<bool> life = _life;  // expires when this object is destroyed
  std::size_t i = 0;
  while (i < _systems.size()) {
    SystemBase* const system = _systems[i];
    const bool hasLeft = !system || system->Removed();  // null if the system was destroyed
    if (hasLeft) {
      if (system) system->_collection = nullptr;
      _systems[i] = _systems.back();
      _systems.pop_back();
      continue;
    }

    system->Update(deltaTime);
    const bool isThisDestroyed = life.expired();
    if (isThisDestroyed) return;
    ++i;
  }
}

}  // namespace Tools
