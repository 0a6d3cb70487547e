#pragma once

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared::Descriptions {

// Something that players do, by the rules of the configuration.
struct ActionDescription : Description {
  using Description::Description;
};

}  // namespace Zendrik::Shared::Descriptions
