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

// Offers energy when the next roll can't be paid, and lowers the bet if it still can't afterwards. A player to whom the
// store is locked gets the offer when it opens; their bet is lowered at once.
class EnergySituationalPackController : public IScopeLoader<PathInstaller>,
                                        public IStateTickable<PathState>,
                                        public IDisposable {
 public:
  EnergySituationalPackController(IDiceRollProvider& dice, PathSceneProvider& scene, RollBetService& bets,
                                  Shared::IUser& user, SituationalPromotionViewModel& promotion, StoreLock& lock)
      : _dice(dice), _scene(scene), _bets(bets), _user(user), _promotion(promotion), _lock(lock) {}

  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    _outOfEnergy = _dice.OnOutOfEnergyRoll.Listen(On<&EnergySituationalPackController::OnOutOfEnergy>(this));
    co_return;
  }

  void StateTick() override {
    if (!_needShowPack || !_lock.Unlocked.Value() || _scene.Root()->IsStepPlaying.Value()) return;
    _needShowPack = false;
    if (!_offer || _offer->IsCompleted()) Forget(*(_offer = ShowOffer()));
  }

  void Dispose() override { _outOfEnergy = {}; }

 private:
  void OnOutOfEnergy() {
    _needShowPack = true;
    if (!_lock.Unlocked.Value()) _bets.LowerToAvailableRate();
  }

  Awaiter<> ShowOffer() {
    co_await _promotion.ShowBuyEnergy(_user.GetCounter("rate").Amount());
    if (_user.Metadata().Actions.Get("dice_roll").Price->Check(_user).IsLeft()) _bets.DropRate();
  }

  IDiceRollProvider& _dice;
  PathSceneProvider& _scene;
  RollBetService& _bets;
  Shared::IUser& _user;
  SituationalPromotionViewModel& _promotion;
  StoreLock& _lock;
  Subscription _outOfEnergy;
  std::optional<Awaiter<>> _offer;
  bool _needShowPack = false;
};

const Services<EnergySituationalPackController> services;

}  // namespace
}  // namespace Zendrik::Game
