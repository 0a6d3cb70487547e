/*
 * Throws the error with which Descriptions::Get ends when its collection lacks an id, naming the
 * description's type and the id.
 */
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Shared {

void ThrowMissing(const std::type_info& type, std::string_view id) {
  throw Framework::ArgumentError(fmt::format("has not {} with id '{}'", Framework::TypeName(type), id));
}

}  // namespace Zendrik::Shared
