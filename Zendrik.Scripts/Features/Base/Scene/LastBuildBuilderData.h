#pragma once

#include <string>

#include "Orvane.Framework/Fields/Fields.h"
#include "Zendrik.Scripts/Common/Saves/ClientSaveData.h"

namespace Zendrik::Game {

// It comes from a file: its indices may lead to nothing.
struct LastBuilderClickData {
  std::string BuilderId;
  int BuildingIndex = 0, CardIndex = 0, GradeIndex = 0;

  using Self = LastBuilderClickData;
  static constexpr Framework::Members<&Self::BuilderId, &Self::BuildingIndex, &Self::CardIndex, &Self::GradeIndex>
      DeclareFields;
};

// The card that was upgraded last, where the camera of the next visit begins.
struct LastBuildBuilderData : ClientSaveData<LastBuilderClickData> {
  std::string_view FileName() const override;
  void Save(LastBuilderClickData click);
};

}  // namespace Zendrik::Game
