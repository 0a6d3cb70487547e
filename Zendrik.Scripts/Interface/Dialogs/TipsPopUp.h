#pragma once

#include <vector>

#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Zendrik::Game {

struct TipsPopUpUIView : UIView {
  std::vector<Ref<Engine::Button>> CloseButtons;

  static void DeclareFields(Framework::Fields<TipsPopUpUIView> fields);
};

// Behind this popup, the game stands still, but isn't blurred. To explain another feature to the player, derive a class
// from this one, make a variant of the template "TipsPopUp", and add a row with both of them to Content/Screens/.
class TipsPopUpUIPresenter : public BlurSingletonUIPresenter<TipsPopUpUIView> {
 public:
  explicit TipsPopUpUIPresenter(BlurController& blur) : BlurSingletonUIPresenter(blur) { IsJustCapture = true; }

 protected:
  void Subscribe() override;
};

}  // namespace Zendrik::Game
