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
  const auto isActive = [](const auto& page) { return page->IsActive(); };
  return static_cast<int>(std::ranges::count_if(_content->Owner().Children(), isActive));
}

// Moves the row at once. The position is in pages: at 1.5, half of page 1 and half of page 2 are in view.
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

// Called in each frame. While the row glides to a page (`_target`), makes it glide a little further.
void BannerScrollMonoComponent::Update() {
  // Pages can disappear. If the page in view was the last one and has disappeared, glide to the page that is the last
  // now.
  const int last = PageCount() - 1;
  if (_target.value_or(_currentPageIndex) > last) GoToPage(last);
  if (!_target) return;

  // The nearer the row gets to the page, the slower it glides. Positions are counted in pages: at 1.5, the row is in
  // the middle between pages 1 and 2.
  const auto target = static_cast<float>(*_target);
  const float delta = Engine::Time::Delta();
  _glidedFor += delta;
  MoveTo(std::lerp(_position, target, std::min(_snapSpeed * delta, 1.f)));

  // At this pace, the row would never quite arrive. So it is put into its place when it is near enough, or has been
  // gliding for long enough.
  constexpr float maxSeconds = 1;
  constexpr float nearlyThere = 0.001f;  // as a share of the whole row
  const bool isFar = std::abs(_position - target) >= nearlyThere * static_cast<float>(std::max(last, 1));
  if (isFar && _glidedFor < maxSeconds) return;
  MoveTo(target);
  _currentPageIndex = *_target;
  _target.reset();
  ChangeBannerIndex.Raise(_currentPageIndex);
}

void BannerScrollMonoComponent::OnBeginDrag(Engine::PointerEvent& event) {
  const bool isGliding = _target.has_value();
  if (!isGliding) _startDragX = event.PressPosition.X;
}

// Makes the row follow the finger. When the finger moves to the left, the next page comes into view.
void BannerScrollMonoComponent::OnDrag(Engine::PointerEvent& event) {
  if (!_startDragX) return;
  const float movedPages = (event.Position.X - *_startDragX) / Rectangle().ScreenArea().Width();
  MoveTo(static_cast<float>(_currentPageIndex) - movedPages);
}

// Called when the player lifts the finger. Makes the row glide to the next or the previous page, or back to the present
// one if the swipe was too short.
void BannerScrollMonoComponent::OnEndDrag(Engine::PointerEvent&) {
  const bool wasDragged = _startDragX.has_value();
  _startDragX.reset();
  if (!wasDragged || PageCount() == 0) return;

  // _swipeThreshold is a share of the whole row: of 5 pages, 0.1 is half a page. `movedPages` is above 0 if the row has
  // moved towards the next page.
  const float movedPages = _position - static_cast<float>(_currentPageIndex);
  const bool isLongEnough = std::abs(movedPages) >= _swipeThreshold * static_cast<float>(PageCount());
  int page = _currentPageIndex;
  if (isLongEnough) page += movedPages > 0 ? 1 : -1;
  GoToPage(std::clamp(page, 0, PageCount() - 1));
}

}  // namespace Zendrik::Game
