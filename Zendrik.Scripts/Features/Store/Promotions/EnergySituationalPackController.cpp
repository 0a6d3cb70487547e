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

// Offers energy to a player who has too little of it for the next roll. If they still have too little afterwards,
// lowers their bet. While the store is locked, the bet is lowered at once, and the offer comes later.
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
    if (!_needShowPack) return;  // OnOutOfEnergy sets this when the player can't pay for a roll
    const bool hasToWait = !_lock.Unlocked.Value() || _scene.Root()->IsStepPlaying.Value();
    if (hasToWait) return;

    _needShowPack = false;
    const bool isOffering = _offer && !_offer->IsCompleted();
    if (isOffering) return;
    _offer = ShowOffer();
    Forget(*_offer);
  }

  void Dispose() override { _outOfEnergy = {}; }

 private:
  // While the store is locked, there is no offer, so the bet is lowered at once.
  void OnOutOfEnergy() {
    _needShowPack = true;  // StateTick then offers them energy
    if (!_lock.Unlocked.Value()) _bets.LowerToAvailableRate();
  }

  // The offer depends on the player's bet ("rate").
  Awaiter<> ShowOffer() {
    co_await _promotion.ShowBuyEnergy(_user.GetCounter("rate").Amount());

    const bool canRoll = _user.Metadata().Actions.Get("dice_roll").Price->Check(_user).IsRight();
    if (!canRoll) _bets.DropRate();
  }

  IDiceRollProvider& _dice;
  PathSceneProvider& _scene;
  RollBetService& _bets;
  Shared::IUser& _user;
  SituationalPromotionViewModel& _promotion;
  StoreLock& _lock;
  Subscription _outOfEnergy;
  std::optional<Awaiter<>> _offer;  // the last offer; completed when the player has closed its window
  bool _needShowPack = false;       // the player has run out of energy, and the offer hasn't been shown yet
};

const Services<EnergySituationalPackController> services;

}  // namespace
}  // namespace Zendrik::Game
