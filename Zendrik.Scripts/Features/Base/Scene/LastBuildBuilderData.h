#pragma once

#include <string>

#include "Orvane.Framework/Fields/Fields.h"
#include "Zendrik.Scripts/Common/Saves/ClientSaveData.h"

namespace Zendrik::Game {

// The part of a base that the player has built last. It is read from a file that may be old, so the base may no longer
// have this part.
struct LastBuilderClickData {
  std::string BuilderId;
  int BuildingIndex = 0, CardIndex = 0;
  int GradeIndex = 0;  // the number of the part among those of its card, from 0

  using Self = LastBuilderClickData;
  static constexpr Framework::Members<&Self::BuilderId, &Self::BuildingIndex, &Self::CardIndex, &Self::GradeIndex>
      DeclareFields;
};

// Remembers the card that the player upgraded last. When the player comes back to the base, the camera begins there,
// unless the card's stage is finished.
struct LastBuildBuilderData : ClientSaveData<LastBuilderClickData> {
  std::string_view FileName() const override;
  void Save(LastBuilderClickData click);
};

}  // namespace Zendrik::Game
