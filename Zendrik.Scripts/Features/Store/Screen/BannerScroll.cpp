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

// The position is in pages: at 1.5, half of page 1 and half of page 2 are in view.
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
  // The page in view may have disappeared.
  const int last = PageCount() - 1;
  const int page = _target.value_or(_currentPageIndex);  // the page in view, or the one that is about to be
  if (page > last) GoToPage(last);
  if (!_target) return;

  Glide();

  // The nearer the row of pages gets to its target, the slower it glides. So it would never quite arrive. Put it into
  // its place when only a thousandth of its length is left to go, or after a second at most.
  const float pagesLeft = std::abs(_position - static_cast<float>(*_target));
  const float pagesInAll = static_cast<float>(std::max(last, 1));  // from the first page to the last
  const bool isFar = pagesLeft >= 0.001f * pagesInAll;
  constexpr float maxSeconds = 1;
  if (!isFar || _glidedFor >= maxSeconds) Arrive();
}

void BannerScrollMonoComponent::Glide() {
  const float delta = Engine::Time::Delta();
  _glidedFor += delta;
  const float share = std::min(_snapSpeed * delta, 1.f);  // how much of the way that is left the row moves now
  MoveTo(std::lerp(_position, static_cast<float>(*_target), share));
}

void BannerScrollMonoComponent::Arrive() {
  MoveTo(static_cast<float>(*_target));
  _currentPageIndex = *_target;
  _target.reset();
  ChangeBannerIndex.Raise(_currentPageIndex);
}

void BannerScrollMonoComponent::OnBeginDrag(Engine::PointerEvent& event) {
  const bool isGliding = _target.has_value();
  if (!isGliding) _startDragX = event.PressPosition.X;
}

// When the finger moves to the left, the next page comes into view.
void BannerScrollMonoComponent::OnDrag(Engine::PointerEvent& event) {
  if (!_startDragX) return;
  const float movedPages = (event.Position.X - *_startDragX) / Rectangle().ScreenArea().Width();
  MoveTo(static_cast<float>(_currentPageIndex) - movedPages);
}

void BannerScrollMonoComponent::OnEndDrag(Engine::PointerEvent&) {
  const bool wasDragged = _startDragX.has_value();
  _startDragX.reset();
  if (!wasDragged || PageCount() == 0) return;

  // _swipeThreshold is a share of all pages: if it is 0.03 and there are 5 pages, the player has to swipe 0.15 pages.
  // With many pages, nobody could swipe that far, so a fifth of a page is always enough.
  const float neededPages = std::min(_swipeThreshold * static_cast<float>(PageCount()), 0.2f);
  const float movedPages = _position - static_cast<float>(_currentPageIndex);
  const bool isLongEnough = std::abs(movedPages) >= neededPages;
  int page = _currentPageIndex;
  if (isLongEnough) page += movedPages > 0 ? 1 : -1;
  GoToPage(std::clamp(page, 0, PageCount() - 1));
}

}  // namespace Zendrik::Game
