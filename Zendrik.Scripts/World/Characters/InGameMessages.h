#pragma once

#include <string>
#include <vector>

#include "Engine/Interface/Text.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// Numbers that jump out of whoever is hit. Each is a particle of the emitter, which a label follows.
class InGameMessageControllerMono : public Engine::Component {
 public:
  Ref<Engine::Object> RootObject;  // where the next one appears
  Ref<Engine::ParticleSystem> Emitter;
  Ref<Engine::Text> Label;  // inactive; it is copied, and has its own size at a particle's size of 1

  void Init(bool isPvp);
  void SetRandomStartSize(float min, float max) const { Emitter->Size = {min, max}; }
  void Submit(float value);

  // Five symbols at most, and one decimal: "950", "1.2k", "2m".
  static std::string ConvertFloatToMessageString(float value);

  void LateUpdate() override;
  using Self = InGameMessageControllerMono;
  static constexpr Members<&Self::RootObject, &Self::Emitter, &Self::Label> DeclareFields{};

 private:
  std::vector<Ref<Engine::Text>> _labels;  // a particle names its own by position; those that are free are inactive
};

}  // namespace Zendrik::Game
