#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Engine/Input/Pointer.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipData.h"

namespace Engine {
class InputAction;
}

// Shows a tooltip, a small bubble with an explanation, beside its object. It comes up when the player taps or presses
// the object, or by itself when code activates it. The next touch closes it, wherever the finger is. The kind of the
// tooltip is chosen in a JSON file (TooltipData.h), and code can change what it shows:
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
  template <class T>
  T* GetActiveData() const {
    return dynamic_cast<T*>(_data.get());
  }
  // Only an active tooltip opens when the player touches the object, unless its data says otherwise. A tooltip with
  // AutoShow opens at once when it is activated.
  void SetTooltipActiveStatus(bool isActive);
  // Closes the tooltip, but the next touch can open it again.
  void HandleDisable();
  void TryCreateTooltip() { Open(); }  // even if the tooltip isn't active
  bool IsInteractBlocked() const;
  TooltipView* Shown() const;  // null if none is shown

  // Called at the end of the program: tooltips that open by themselves once in each run may do so again in the next
  // run.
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
  bool MayOpenByItself();
  bool HasOpenedByItself();
  bool TakeFreeIndex();
  void SaveOpening();
  void FreeIndices();
  void OpenUnlessTooSoon();
  void Open();
  Framework::Awaiter<> Run();
  Framework::Awaiter<> HoldPress(Engine::Vector2 pressedAt);
  bool IsDraggedFrom(Engine::Vector2 pressedAt) const;
  void OpenDuringPress();
  void CloseOrInterruptTooltip();
  void TryCloseTooltip();
  void OnTouch(const Engine::InputAction&);

  std::unique_ptr<BaseTooltipData> _data = std::make_unique<BigTextTooltipData>();
  Engine::Ref<Engine::Object> _beside;  // where the tooltip is shown; by default, beside its own object

  bool _activeStatus = false;
  bool _isCountingDown = false;      // true during a long press, until the tooltip opens
  bool _blocksButton = false;        // true while the tooltip keeps ButtonToBlock from being pressed
  std::int64_t _closedInFrame = -1;  // the frame in which a touch has closed the tooltip
  // The touch that has closed the tooltip must not open it again.
  bool _hasPressClosed = false;
  Engine::Ref<TooltipView> _view;
  Engine::Routine _life, _press;
  Framework::Subscription _touches;
};

}  // namespace Zendrik::Game
