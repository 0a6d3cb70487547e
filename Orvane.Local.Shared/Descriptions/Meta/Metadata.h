#pragma once

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared::Descriptions {

struct RandomDescription;

// The game's configuration: every description that the rules refer to, by collection. Nothing changes it once it has
// been read. Whoever uses a collection includes the header of its descriptions.
struct Metadata {
  explicit Metadata(std::int32_t version = 0) : Version(version) {}

  // Stands beside the configuration, not in it.
  const std::int32_t Version;

  Descriptions<RandomDescription> Randoms;

  static void DeclareFields(Fields<Metadata> fields);
};

}  // namespace Zendrik::Shared::Descriptions
