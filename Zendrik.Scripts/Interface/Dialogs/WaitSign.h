#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

// The one sign that a tap waits for the server or the shop. It takes all touches, so that nothing is asked for twice.
//
//   const WaitSignViewModel::Turn turn(_waitSign);
//   const Reply reply = co_await _commands.Send<CreateInvitationRequest>();
//
// What it stands for has to end by itself, for the player can't close it.
namespace Zendrik::Game {

struct WaitSignModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;

  using Self = WaitSignModel;
  static constexpr Members<&Self::IsActive> DeclareFields;
};

class WaitSignViewModel : public BlockerSingletonViewModel<WaitSignModel> {
 public:
  // The sign comes up once one of these has lived for so many seconds, and goes with the last. Most answers are there
  // before, and nothing flashes for those. Where the tap shows at once and can't be repeated, more time does no harm.
  class Turn {
   public:
    explicit Turn(WaitSignViewModel& sign, double patience = 0.15) : _sign(sign) {
      ++_sign._turns;
      // From the tap on. What comes up while it waits, such as the shop's own question, keeps the key for itself.
      _sign.ListenToBackButton(true);
      _showing.Start(_sign.ShowAfter(patience));
    }
    ~Turn() { _sign.End(); }
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

   private:
    WaitSignViewModel& _sign;
    Framework::Tasks _showing;
  };

  explicit WaitSignViewModel(IUIFeedbackContext& feedback) : BlockerSingletonViewModel(feedback) {}

 private:
  Awaiter<> ShowAfter(double seconds);
  void End();
  void HandleBackButtonInternal() override {}

  int _turns = 0;
};

}  // namespace Zendrik::Game
