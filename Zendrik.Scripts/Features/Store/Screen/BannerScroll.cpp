#include "Zendrik.Scripts/Features/Store/Screen/BannerScroll.h"

#include <cmath>

#include "Engine/Classes/Class.h"
#include "Engine/Frames/Time.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<BannerScrollMonoComponent> classes;

}  // namespace

void BannerScrollMonoComponent::DeclareFields(Framework::Fields<BannerScrollMonoComponent> fields) {
  using Self = BannerScrollMonoComponent;
  Framework::Members<&Self::_content, &Self::_snapSpeed, &Self::_swipeThreshold>()(fields);
}

int BannerScrollMonoComponent::PageCount() const {
  return static_cast<int>(
      std::ranges::count_if(_content->Owner().Children(), [](const auto& page) { return page->IsActive(); }));
}

void BannerScrollMonoComponent::MoveTo(float position) {
  _position = position;
  _content->SetPosition({-position * Rectangle().Area().Width(), _content->Position().Y});
}

void BannerScrollMonoComponent::GoToPage(int pageIndex) {
  if (pageIndex < 0 || pageIndex >= PageCount()) return;
  _target = pageIndex;
  _glidedFor = 0;
  _startDragX.reset();
}

void BannerScrollMonoComponent::Update() {
  // The page in view may have gone.
  const int last = PageCount() - 1;
  if (_target.value_or(_currentPageIndex) > last) GoToPage(last);
  if (!_target) return;

  constexpr float LongestGlide = 1, Nearly = 0.001f;
  const auto target = static_cast<float>(*_target);
  _glidedFor += Engine::Time::Delta();
  MoveTo(std::lerp(_position, target, std::min(_snapSpeed * Engine::Time::Delta(), 1.f)));
  if (std::abs(_position - target) >= Nearly * static_cast<float>(std::max(last, 1)) && _glidedFor < LongestGlide)
    return;
  MoveTo(target);
  _currentPageIndex = *std::exchange(_target, std::nullopt);
  ChangeBannerIndex.Raise(_currentPageIndex);
}

void BannerScrollMonoComponent::OnBeginDrag(Engine::PointerEvent& event) {
  if (!_target) _startDragX = event.PressPosition.X;
}

void BannerScrollMonoComponent::OnDrag(Engine::PointerEvent& event) {
  if (!_startDragX) return;
  MoveTo(static_cast<float>(_currentPageIndex) - (event.Position.X - *_startDragX) / Rectangle().ScreenArea().Width());
}

void BannerScrollMonoComponent::OnEndDrag(Engine::PointerEvent&) {
  if (!std::exchange(_startDragX, std::nullopt) || PageCount() == 0) return;
  const float moved = _position - static_cast<float>(_currentPageIndex);
  const bool turns = std::abs(moved) >= _swipeThreshold * static_cast<float>(PageCount());
  GoToPage(std::clamp(_currentPageIndex + (!turns ? 0 : moved > 0 ? 1 : -1), 0, PageCount() - 1));
}

}  // namespace Zendrik::Game
