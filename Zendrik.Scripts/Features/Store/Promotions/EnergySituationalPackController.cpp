#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathSceneRoot.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/Store/Promotions/SituationalPromotion.h"
#include "Zendrik.Scripts/Features/Store/StoreLock.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {
namespace {

// Offers energy when somebody wants a roll that can't be paid, and lowers the bet if it still can't afterwards. A
// player to whom the store is locked gets the offer when it opens; their bet is lowered as soon as it is too high.
class EnergySituationalPackController : public IScopeLoader<PathInstaller>,
                                        public IStateTickable<PathState>,
                                        public IDisposable {
 public:
  EnergySituationalPackController(IDiceRollProvider& dice, PathSceneProvider& scene, RollBetService& bets,
                                  Shared::IUser& user, SituationalPromotionViewModel& promotion, StoreLock& lock)
      : _dice(dice), _scene(scene), _bets(bets), _user(user), _promotion(promotion), _lock(lock) {}

  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    _outOfEnergy = _dice.OnOutOfEnergyRoll.Listen(On<&EnergySituationalPackController::OnOutOfEnergy>(this));
    _missed = _dice.OnMissedRoll.Listen(On<&EnergySituationalPackController::OnMissedRoll>(this));
    co_return;
  }

  void StateTick() override {
    if (!_needShowPack || !_lock.Unlocked.Value() || _scene.Root()->IsStepPlaying.Value()) return;
    _needShowPack = false;
    if (!_offer || _offer->IsCompleted()) Forget(*(_offer = ShowOffer()));
  }

  void Dispose() override {
    _outOfEnergy = {};
    _missed = {};
  }

 private:
  void OnMissedRoll(bool isPressed) {
    _needShowPack = true;
    _isPressed = isPressed;
  }
  void OnOutOfEnergy() {
    if (!_lock.Unlocked.Value()) _bets.LowerToAvailableRate();
  }

  Awaiter<> ShowOffer() {
    co_await _promotion.ShowBuyEnergy(_user.GetCounter("rate").Amount(), _isPressed);
    if (_user.Metadata().Actions.Get("dice_roll").Price->Check(_user).IsLeft()) _bets.DropRate();
  }

  IDiceRollProvider& _dice;
  PathSceneProvider& _scene;
  RollBetService& _bets;
  Shared::IUser& _user;
  SituationalPromotionViewModel& _promotion;
  StoreLock& _lock;
  Subscription _outOfEnergy, _missed;
  std::optional<Awaiter<>> _offer;
  bool _needShowPack = false, _isPressed = false;
};

const Services<EnergySituationalPackController> services;

}  // namespace
}  // namespace Zendrik::Game
