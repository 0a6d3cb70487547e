#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

// Wherever an amount of the counter is shown.
struct CounterViewDescription : ViewDescription, IIconViewDescription {
  Color OverrideColor;
  std::string LocaleId;

  using Self = CounterViewDescription;
  static constexpr Members<&Self::OverrideColor, &Self::LocaleId, &Self::Icons> DeclareFields;
};

// Absent for a counter without a look. Counters' looks are few and small: they stay until the client is loaded anew.
Framework::Awaiter<Ref<Engine::Sprite>> LoadCounterIcon(std::string counterId,
                                                        IconSizeType size = IconSizeType::Medium);

}  // namespace Zendrik::Game
