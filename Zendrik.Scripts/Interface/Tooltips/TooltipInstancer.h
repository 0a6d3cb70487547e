#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Engine/Input/Pointer.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipData.h"

namespace Engine {
class InputAction;
}

// Opens a bubble beside its object: at a tap or a press, or by itself when it is made active. The next touch anywhere
// closes it, on its object too.
//
//   "TooltipInstancer": { "Data": { "BigTextTooltipData": { "BigTextLocale": "energy_hint", "ShowOnInteract": true,
//                                                           "IgnoreActiveStatusRequirement": true } } }
//
//   tooltip.GetActiveData<RewardTooltipData>()->Initialize(*action.Reward);
//   tooltip.SetTooltipActiveStatus(true);
namespace Zendrik::Game {

class TooltipInstancer : public Engine::Component,
                         public Engine::IPointerDownHandler,
                         public Engine::IPointerUpHandler,
                         public Engine::IPointerClickHandler {
 public:
  // Null where it is of another kind.
  template <class T>
  T* GetActiveData() const {
    return dynamic_cast<T*>(_data.get());
  }
  // True lets the finger open it, and opens it if it does that by itself; false closes it.
  void SetTooltipActiveStatus(bool isActive);
  // Closes it, and leaves the status.
  void HandleDisable();
  // Opens it without a finger.
  void TryCreateTooltip() { Open(); }
  bool IsInteractBlocked() const;
  // Null while none is shown.
  TooltipView* Shown() const;

  // Lets those that show once in a run show again in the next; the application's end calls it.
  static void DeleteSavedKeys();

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnPointerClick(Engine::PointerEvent& event) override;
  void OnDragClick(Engine::PointerEvent& event) override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<TooltipInstancer> fields);

 private:
  std::string ShowedStatusSaveKey() const;
  std::string LastAvailableIndexSaveKey() const;
  void HandleAutoShow();
  void OpenThroughGate();
  void Open();
  Framework::Awaiter<> Run();
  Framework::Awaiter<> HoldPress(Engine::Vector2 pressedAt);
  void CloseOrInterruptTooltip();
  void TryCloseTooltip();
  void OnTouch(const Engine::InputAction&);

  std::unique_ptr<BaseTooltipData> _data = std::make_unique<BigTextTooltipData>();
  Engine::Ref<Engine::Object> _beside;  // its own object where none is named

  bool _activeStatus = false;
  bool _isCountingDown = false, _blocksButton = false;
  std::int64_t _closedInFrame = -1;  // by a touch
  bool _hasPressClosed = false;      // the last one on the object has closed it, and opens nothing
  Engine::Ref<TooltipView> _view;
  Engine::Routine _life, _press;
  Framework::Subscription _touches;
};

}  // namespace Zendrik::Game
