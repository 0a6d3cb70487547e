/*
 * Turns a failed lookup by type into an exception, so that Show and Instantiate can use the
 * presenter without a null check.
 */
#include "Zendrik.Scripts/Interface/Presenters/UIPresenterService.h"

#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Game {

SingletonUIPresenterBase& UIPresenterService::Get(const std::type_info& type) const {
  SingletonUIPresenterBase* const presenter = Find(type);
  if (!presenter) throw Framework::KeyNotFoundError("There is no " + Framework::TypeName(type) + " instance.");
  return *presenter;
}

}  // namespace Zendrik::Game
