#include "Zendrik.Scripts/World/Characters/InGameMessages.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Common/Texts/NumberText.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<InGameMessageControllerMono> classes;

constexpr Vector2 MessageSize{0.1f, 0.175f};
constexpr float PvpMessageScale = 0.75f;
constexpr std::size_t MaxSymbols = 5;  // the decimal point is none

}  // namespace

std::string InGameMessageControllerMono::ConvertFloatToMessageString(float value) {
  const auto [unit, suffix] = value < 1e3f   ? std::pair(1.0f, "")
                              : value < 1e6f ? std::pair(1e3f, "k")
                              : value < 1e9f ? std::pair(1e6f, "m")
                                             : std::pair(1e9f, "b");
  value = std::max(value, 0.0f) / unit;
  float whole = std::floor(value), tenth = std::nearbyint((value - whole) * 10);
  if (tenth == 10) {
    whole += 1;
    tenth = 0;
  }
  const std::string digits = fmt::format("{:.0f}", whole);
  if (tenth == 0 || digits.size() >= MaxSymbols) return (digits + suffix).substr(0, MaxSymbols);
  return fmt::format("{}.{:.0f}{}", digits, tenth, suffix).substr(0, MaxSymbols + 1);
}

void InGameMessageControllerMono::Init(bool isPvp) {
  const Vector2 size = MessageSize * (isPvp ? PvpMessageScale : 1);
  SetRandomStartSize(size.X, size.Y);
}

void InGameMessageControllerMono::Submit(float value) {
  const std::size_t before = Emitter->Particles.size();
  Emitter->Emit(1);
  if (Emitter->Particles.size() == before) return;

  auto label = std::ranges::find_if(_labels, [](const auto& one) { return !one->Owner().IsActive(); });
  if (label == _labels.end()) {
    label = _labels.emplace(label, Owner().AddChild(Label->Owner().Clone()).Find<Engine::Text>());
  }
  (*label)->SetText(TextHelper::LocalizeNumber(ConvertFloatToMessageString(value)));
  (*label)->Owner().SetActive(true);
  Emitter->Particles.back().Custom1.X = static_cast<float>(label - _labels.begin());
  LateUpdate();
}

void InGameMessageControllerMono::LateUpdate() {
  const std::vector<Engine::Particle>& particles = Emitter->Particles;
  for (std::size_t i = 0; i < _labels.size(); ++i) {
    Engine::Object& label = _labels[i]->Owner();
    if (!label.IsActive()) continue;
    const auto own = std::ranges::find(particles, static_cast<float>(i), [](const auto& one) { return one.Custom1.X; });
    if (own == particles.end()) {
      label.SetActive(false);
      continue;
    }
    label.SetPosition(own->Position);
    label.SetLocalScale(Label->Owner().Local().Scale * own->Size * Emitter->SizeOverLife.At(own->Age()));
  }
}

}  // namespace Zendrik::Game
