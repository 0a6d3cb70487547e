#include "Zendrik.Scripts/World/Characters/InGameMessages.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <ranges>

#include "Engine/Geometry/Rect.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Camera.h"
#include "Zendrik.Scripts/Common/Texts/NumberText.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<InGameMessageControllerMono, KeepsNumbersClear> classes;

constexpr Vector2 MessageSize{0.1f, 0.175f};
constexpr float PvpMessageScale = 0.75f;
constexpr Vector2 PvpMessageSpeed{2, 2.6f};  // below the bar over the head
constexpr std::size_t MaxSymbols = 5;        // the decimal point is none
// In a skipped fight blows follow each other faster than weapons do: they stand side by side, and only the last of
// them.
constexpr std::size_t MostAtOnce = 6;
constexpr float SoonAfter = 0.2f;                 // in seconds
constexpr std::array Columns{0.0f, -1.1f, 1.1f};  // as the camera sees them

std::vector<InGameMessageControllerMono*> active;
std::vector<KeepsNumbersClear*> kept;

// As far up as it takes to lie free.
float LiftOver(const std::vector<Engine::Rect>& taken, Engine::Rect area) {
  const float from = area.Min.Y;
  const auto covers = [&](const Engine::Rect& other) { return area.Overlaps(other); };
  for (auto other = taken.begin(); (other = std::ranges::find_if(taken, covers)) != taken.end();) {
    area = {{area.Min.X, other->Max.Y}, {area.Max.X, other->Max.Y + area.Height()}};
  }
  return area.Min.Y - from;
}

}  // namespace

void KeepsNumbersClear::OnEnabled() {
  kept.push_back(this);
}

void KeepsNumbersClear::OnDisabled() {
  std::erase(kept, this);
}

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
  if (isPvp) Emitter->Speed = {PvpMessageSpeed.X, PvpMessageSpeed.Y};
}

void InGameMessageControllerMono::Submit(float value) {
  std::vector<Engine::Particle>& numbers = Emitter->Particles;
  if (numbers.size() >= MostAtOnce) numbers.erase(numbers.begin());
  const std::size_t before = numbers.size();
  Emitter->Emit(1);
  if (numbers.size() == before) return;

  auto label = std::ranges::find_if(_labels, [](const auto& one) { return !one->Owner().IsActive(); });
  if (label == _labels.end()) {
    label = _labels.emplace(label, Owner().AddChild(Label->Owner().Clone()).Find<Engine::Text>());
  }
  Engine::Particle& number = numbers.back();
  const Engine::Particle* const last = before > 0 ? &numbers[before - 1] : nullptr;
  const bool isSoon = last && last->StartLifetime - last->RemainingLifetime < SoonAfter;
  _column = isSoon ? (_column + 1) % Columns.size() : 0;
  if (const Engine::Camera* const camera = Engine::Camera::Main())
    number.Position += camera->Owner().Rotation() * Vector3{Columns.at(_column), 0, 0};
  (*label)->SetText(TextHelper::LocalizeNumber(ConvertFloatToMessageString(value)));
  (*label)->Owner().SetActive(true);
  number.Custom1.X = static_cast<float>(label - _labels.begin());
  LayOutAll();
}

void InGameMessageControllerMono::OnEnabled() {
  active.push_back(this);
}

void InGameMessageControllerMono::OnDisabled() {
  std::erase(active, this);
}

void InGameMessageControllerMono::LateUpdate() {
  if (this == active.front()) LayOutAll();
}

// The newest stays where its particle is, and lifts those before it that it would cover.
void InGameMessageControllerMono::LayOutAll() {
  const Engine::Camera* const camera = Engine::Camera::Main();
  if (!camera) return;
  const Engine::Object& eye = camera->Owner();
  const Vector3 right = eye.Rotation() * Vector3{1, 0, 0}, up = eye.Rotation() * Vector3{0, 1, 0};

  std::vector<std::pair<const InGameMessageControllerMono*, const Engine::Particle*>> numbers;
  for (const InGameMessageControllerMono* source : active) {
    std::vector<bool> areShown(source->_labels.size());
    for (const Engine::Particle& particle : std::views::reverse(source->Emitter->Particles)) {
      areShown[static_cast<std::size_t>(particle.Custom1.X)] = true;
      numbers.emplace_back(source, &particle);
    }
    for (std::size_t i = 0; i < areShown.size(); ++i) {
      if (!areShown[i]) source->_labels[i]->Owner().SetActive(false);
    }
  }
  std::ranges::stable_sort(
      numbers, {}, [](const auto& number) { return number.second->StartLifetime - number.second->RemainingLifetime; });

  std::vector<Engine::Rect> taken;  // as the camera sees them, at a distance of 1
  const auto seenAt = [&](Vector2 pixel) {
    const Vector3 way = camera->ScreenToWorldPoint({pixel.X, pixel.Y, 1}) - eye.Position();
    return Vector2{Dot(way, right), Dot(way, up)};
  };
  for (const KeepsNumbersClear* bar : kept) {
    const Engine::Rect area = bar->Owner().Rectangle()->ScreenArea();
    taken.push_back({seenAt(area.Min), seenAt(area.Max)});
  }
  for (const auto& [source, particle] : numbers) {
    Engine::Text& text = *source->_labels[static_cast<std::size_t>(particle->Custom1.X)];
    Engine::Object& label = text.Owner();
    label.SetLocalScale(source->Label->Owner().Local().Scale * particle->Size *
                        source->Emitter->SizeOverLife.At(particle->Age()));

    const Vector3 way = particle->Position - eye.Position();
    const float distance = Dot(way, eye.Rotation() * Vector3{0, 0, 1});
    const Vector2 center = Vector2{Dot(way, right), Dot(way, up)} / distance;
    const Vector2 half = Vector2{text.PreferredWidth(), text.Size()} * (Length(label.ToWorld().Y) / distance / 2);
    const float lift = LiftOver(taken, {center - half, center + half});
    taken.push_back({center - half + Vector2{0, lift}, center + half + Vector2{0, lift}});
    label.SetPosition(particle->Position + up * (lift * distance));
  }
}

}  // namespace Zendrik::Game
