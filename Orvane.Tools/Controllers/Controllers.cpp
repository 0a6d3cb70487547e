#include "Orvane.Tools/Controllers/Controllers.h"

#include <utility>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Tools {

void ControllersCollection::Create(Controllers controllers) {
  if (!_controllers.empty()) {
    throw Framework::InvalidOperationError("Method called when controllers is not empty");
  }
  _controllers = std::move(controllers);
}

void ControllersCollection::Activate() {
  _isActivating = true;
  for (const auto& controller : _controllers) controller->Activate();
  _isActivating = false;
}

void ControllersCollection::Deactivate() {
  // The loop goes by the index, because one of the controllers may clear the collection meanwhile.
  for (std::size_t i = 0; i < _controllers.size(); ++i) _controllers[i]->Deactivate();
}

void ControllersCollection::Clear() {
  if (_isActivating) {
    if (_controllers.empty()) throw Framework::InvalidOperationError("Call clear while activating");
    const IController& first = *_controllers.front();
    throw Framework::InvalidOperationError("Call clear while activating type : " +
                                           Framework::FullTypeName(typeid(first)));
  }
  // The controllers are destroyed at the end of this function. If one of them uses the collection at that moment, the
  // collection is already empty.
  const Controllers dropped = std::exchange(_controllers, {});
}

void ControllersGroupController::Activate() {
  _controllers.Create(CreateControllers());
  _controllers.Activate();
}

void ControllersGroupController::Deactivate() {
  _controllers.Deactivate();
  _controllers.Clear();
}

}  // namespace Tools
