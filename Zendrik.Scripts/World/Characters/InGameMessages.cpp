#include "Zendrik.Scripts/World/Characters/InGameMessages.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Common/Texts/NumberText.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<InGameMessageControllerMono> classes;

constexpr Vector2 MessageSize{0.1f, 0.175f};  // the smallest and the largest size of a number
constexpr float PvpMessageScale = 0.75f;      // how much smaller the numbers are in the arena
constexpr std::size_t MaxSymbols = 5;         // without the decimal point

// 1.234 gives "1.2", and 2.04 gives "2".
std::string WithOneDecimal(float value) {
  float whole = std::floor(value);
  float tenths = std::nearbyint((value - whole) * 10);
  if (tenths == 10) {  // 1.96 has 10 tenths, and becomes 2
    whole += 1;
    tenths = 0;
  }
  const std::string digits = fmt::format("{:.0f}", whole);
  const bool hasDecimal = tenths != 0 && digits.size() < MaxSymbols;
  return hasDecimal ? fmt::format("{}.{:.0f}", digits, tenths) : digits;
}

}  // namespace

// 1234 gives "1.2k", and 2 million give "2m".
std::string InGameMessageControllerMono::ConvertFloatToMessageString(float value) {
  float unit = 1;
  const char* suffix = "";
  if (value >= 1e9f) {
    unit = 1e9f;
    suffix = "b";
  } else if (value >= 1e6f) {
    unit = 1e6f;
    suffix = "m";
  } else if (value >= 1e3f) {
    unit = 1e3f;
    suffix = "k";
  }
  const std::string text = WithOneDecimal(std::max(value, 0.0f) / unit) + suffix;

  // There is only room for five symbols and a decimal point. This is enough for all numbers below 1,000 billion. Larger
  // ones can lose their "b".
  const bool hasPoint = text.find('.') != text.npos;
  return text.substr(0, hasPoint ? MaxSymbols + 1 : MaxSymbols);
}

void InGameMessageControllerMono::Init(bool isPvp) {
  const Vector2 size = MessageSize * (isPvp ? PvpMessageScale : 1);
  SetRandomStartSize(size.X, size.Y);
}

// A particle system throws an invisible particle, and a label with the number moves with this particle.
void InGameMessageControllerMono::Submit(float value) {
  const std::size_t countBefore = Emitter->Particles.size();
  Emitter->Emit(1);
  const bool isFull = Emitter->Particles.size() == countBefore;
  if (isFull) return;  // there are too many numbers already

  auto label = std::ranges::find_if(_labels, [](const auto& each) { return !each->Owner().IsActive(); });
  if (label == _labels.end()) {
    label = _labels.emplace(label, Owner().AddChild(Label->Owner().Clone()).Find<Engine::Text>());
  }
  (*label)->SetText(TextHelper::LocalizeNumber(ConvertFloatToMessageString(value)));
  (*label)->Owner().SetActive(true);

  // LateUpdate moves the label with the particle that has its index.
  Emitter->Particles.back().Custom1.X = static_cast<float>(label - _labels.begin());
  LateUpdate();  // moves the label to its particle at once
}

// Each number is shown by a label, which moves with an invisible particle.
void InGameMessageControllerMono::LateUpdate() {
  const std::vector<Engine::Particle>& particles = Emitter->Particles;
  for (std::size_t i = 0; i < _labels.size(); ++i) {
    Engine::Object& label = _labels[i]->Owner();
    if (!label.IsActive()) continue;

    // Submit has stored the index of the label in its particle, as Custom1.X.
    const auto labelIndexOf = [](const Engine::Particle& particle) { return particle.Custom1.X; };
    const auto particle = std::ranges::find(particles, static_cast<float>(i), labelIndexOf);
    if (particle == particles.end()) {
      label.SetActive(false);
      continue;
    }
    label.SetPosition(particle->Position);
    const float growth = Emitter->SizeOverLife.At(particle->Age());  // the number grows and shrinks on its way
    const Vector3 scaleOfTemplate = Label->Owner().Local().Scale;    // all labels are copies of `Label`
    label.SetLocalScale(scaleOfTemplate * particle->Size * growth);
  }
}

}  // namespace Zendrik::Game
