#pragma once

#include <vector>

#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Zendrik::Game {

struct TipsPopUpUIView : UIView {
  std::vector<Ref<Engine::Button>> CloseButtons;

  static void DeclareFields(Framework::Fields<TipsPopUpUIView> fields);
};

// Explains something over the frozen game. A feature's tips are a class derived from it, a variant of the template
// "TipsPopUp" and a row.
class TipsPopUpUIPresenter : public BlurSingletonUIPresenter<TipsPopUpUIView> {
 public:
  explicit TipsPopUpUIPresenter(BlurController& blur) : BlurSingletonUIPresenter(blur) { IsJustCapture = true; }

 protected:
  void Subscribe() override;
};

}  // namespace Zendrik::Game
