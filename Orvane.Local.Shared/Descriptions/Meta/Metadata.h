#pragma once

#include "Orvane.Local.Shared/Descriptions/Randoms/RandomDescription.h"

namespace Zendrik::Shared::Descriptions {

// The game's configuration: every description that the rules refer to, by collection. Nothing changes it once it has
// been read.
struct Metadata {
  explicit Metadata(std::int32_t version = 0) : Version(version) {}

  // Stands beside the configuration, not in it.
  const std::int32_t Version;

  Descriptions<RandomDescription> Randoms;

  // In the order of the file.
  static void DeclareFields(Framework::Fields<Metadata> fields) { fields("randoms", &Metadata::Randoms); }
};

}  // namespace Zendrik::Shared::Descriptions
