#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

// How a counter, such as energy, looks wherever an amount of it is shown.
struct CounterViewDescription : ViewDescription, IIconViewDescription {
  Color OverrideColor;
  std::string LocaleId;

  using Self = CounterViewDescription;
  static constexpr Members<&Self::OverrideColor, &Self::LocaleId, &Self::Icons> DeclareFields;
};

// Returns null if the counter has no CounterViewDescription. The icons are few and small, so they stay loaded until the
// game is loaded again.
Framework::Awaiter<Ref<Engine::Sprite>> LoadCounterIcon(std::string counterId,
                                                        IconSizeType size = IconSizeType::Medium);

}  // namespace Zendrik::Game
