#pragma once

#include <string>
#include <vector>

#include "Engine/Interface/Text.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// On what the screen shows over a fight, such as a bar: damage numbers lie above it, not under it.
struct KeepsNumbersClear : Engine::Component {
  void OnEnabled() override;
  void OnDisabled() override;
  static constexpr Members<> DeclareFields{};
};

// Numbers that jump out of whoever is hit. Each is a particle of the emitter, which a label follows as far as no newer
// number lies there, whoever that one is of.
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

  void OnEnabled() override;
  void OnDisabled() override;
  void LateUpdate() override;
  using Self = InGameMessageControllerMono;
  static constexpr Members<&Self::RootObject, &Self::Emitter, &Self::Label> DeclareFields{};

 private:
  static void LayOutAll();

  std::size_t _column = 0;                 // of the newest
  std::vector<Ref<Engine::Text>> _labels;  // a particle names its own by position; those that are free are inactive
};

}  // namespace Zendrik::Game
