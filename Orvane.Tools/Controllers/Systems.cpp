#include "Orvane.Tools/Controllers/Systems.h"

#include <algorithm>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"

namespace Tools {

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

void SystemCollection::Update(float deltaTime) {
  const std::weak_ptr<bool> life = _life;
  for (std::size_t i = 0; i < _systems.size();) {
    SystemBase* const system = _systems[i];
    if (system && !system->Removed()) {
      system->Update(deltaTime);
      if (life.expired()) return;
      ++i;
    } else {
      if (system) system->_collection = nullptr;
      _systems[i] = _systems.back();
      _systems.pop_back();
    }
  }
}

}  // namespace Tools
