#pragma once

#include <string>
#include <vector>

#include "Engine/Interface/Text.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// Shows the damage of each hit as a number that jumps out of whoever is hit. For each number, a particle system throws
// an invisible particle, and a label moves with this particle.
class InGameMessageControllerMono : public Engine::Component {
 public:
  Ref<Engine::Object> RootObject;       // where the next number appears
  Ref<Engine::ParticleSystem> Emitter;  // throws one invisible particle for each number
  Ref<Engine::Text> Label;              // the label that is copied for the numbers; it isn't shown itself

  // The numbers are smaller in the arena, that is, if `isPvp` is true.
  void Init(bool isPvp);
  void SetRandomStartSize(float min, float max) const { Emitter->Size = {min, max}; }
  void Submit(float value);

  // Returns a short text of at most five symbols, without counting the decimal point: "950", "1.2k", "2m".
  static std::string ConvertFloatToMessageString(float value);

  void LateUpdate() override;
  using Self = InGameMessageControllerMono;
  static constexpr Members<&Self::RootObject, &Self::Emitter, &Self::Label> DeclareFields{};

 private:
  // When a number has disappeared, its label is switched off, and can show another number later.
  std::vector<Ref<Engine::Text>> _labels;
};

}  // namespace Zendrik::Game
