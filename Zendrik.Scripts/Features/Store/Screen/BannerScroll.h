#pragma once

#include "Engine/Input/Pointer.h"
#include "Engine/Interface/Rectangle.h"

namespace Zendrik::Game {

// Turns the active children of a row into pages, each as wide as itself. They follow the finger, and glide to the
// nearest page or the next one when it lets go.
class BannerScrollMonoComponent : public Engine::InterfaceComponent, public Engine::IDragHandler {
 public:
  // At the end of every glide, also of one back to the same page.
  Engine::Signal<int> ChangeBannerIndex;

  int GetCurrentPageIndex() const { return _currentPageIndex; }
  // Nothing happens for a page that is not there.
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

  Engine::Ref<Engine::Rectangle> _content;
  float _snapSpeed = 5;
  float _swipeThreshold = 0.1f;  // of the width of all pages

  int _currentPageIndex = 0;
  float _position = 0;  // in pages
  std::optional<float> _startDragX;
  std::optional<int> _target;
  float _glidedFor = 0;
};

}  // namespace Zendrik::Game
