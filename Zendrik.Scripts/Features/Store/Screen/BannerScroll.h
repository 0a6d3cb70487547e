#pragma once

#include "Engine/Input/Pointer.h"
#include "Engine/Interface/Rectangle.h"

namespace Zendrik::Game {

// A row of pages, of which one is in view. The player turns the page by a swipe: the row follows the finger, and when
// the finger lets go, the row glides to the next page, or back if the swipe was too short. The pages are the active
// children of the row's object. Each page must be as wide as this component.
class BannerScrollMonoComponent : public Engine::InterfaceComponent, public Engine::IDragHandler {
 public:
  // Raised with the index of a page that has glided into view. This may be the same page as before.
  Engine::Signal<int> ChangeBannerIndex;

  int GetCurrentPageIndex() const { return _currentPageIndex; }
  // Does nothing if there is no such page.
  void GoToPage(int pageIndex);

  void OnEnabled() override { GoToPage(_currentPageIndex); }
  void OnDisabled() override { _target.reset(); }
  void Update() override;
  void OnBeginDrag(Engine::PointerEvent& event) override;
  void OnDrag(Engine::PointerEvent& event) override;
  void OnEndDrag(Engine::PointerEvent& event) override;
  static void DeclareFields(Framework::Fields<BannerScrollMonoComponent> fields);

 private:
  int PageCount() const;
  void MoveTo(float position);
  void Glide();
  void Arrive();

  Engine::Ref<Engine::Rectangle> _content;  // the row
  float _snapSpeed = 5;                     // how fast the row glides
  float _swipeThreshold = 0.1f;             // the swipe that turns the page, as a share of the row: see OnEndDrag

  int _currentPageIndex = 0;
  float _position = 0;               // how far the row has moved, in pages: 1.5 is in the middle between pages 1 and 2
  std::optional<float> _startDragX;  // where on the screen the swipe has begun; empty without a swipe
  std::optional<int> _target;        // the page to which the row is gliding; empty while it doesn't glide
  float _glidedFor = 0;              // seconds
};

}  // namespace Zendrik::Game
