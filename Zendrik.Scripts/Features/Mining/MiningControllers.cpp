// Creates the mine's popup when the player enters the map, and keeps it up to date while they are there.

#include "AssetManagement/AssetLoader.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Stashes/StashData.h"
#include "Zendrik.Scripts/Features/Mining/MiningPopup.h"
#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"
#include "Zendrik.Scripts/Features/Mining/SupplySenders.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

// Creates the mine's popup when the player enters the map, and removes it when they leave.
class AutoRewardPopUpNViewModelLifeCycleController : public IStateActivatable<GlobalMapState> {
 public:
  AutoRewardPopUpNViewModelLifeCycleController(AutoRewardPopUpFactory& factory, AutoRewardPopUpNViewModel& popup,
                                               AutoRewardScreenViewModel& screen)
      : _popup(popup), _screen(screen), _facade(factory, popup) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    // The screen raises this event when the player taps the mine's chest on the map.
    _chestTapped = _screen.OnOpenPopUpWindowEvent.Listen(On<&ViewModelBase::Open>(&_popup));
    co_await _facade.CreatePopUp();
  }

  void StateDeactivate() override {
    _chestTapped = {};
    _facade.RemovePopUp();
  }

 private:
  AutoRewardPopUpNViewModel& _popup;
  AutoRewardScreenViewModel& _screen;
  SingletonPopUpNViewModelLifeCycleFacade<AutoRewardPopUpFactory> _facade;
  Subscription _chestTapped;
};

// Keeps the mine's popup up to date while the player is on the map. What the mine has produced arrives in portions. The
// popup shows each portion as if one of the people in the base had sent it.
class AFKViewModelController : public IStateActivatable<GlobalMapState>, public IStateTickable<GlobalMapState> {
 public:
  AFKViewModelController(AutoRewardPopUpNViewModel& popup, Shared::IUser& user, CharacterAfkSendersPool& senders)
      : _popup(popup), _user(user), _senders(senders), _sent(user.GetStash("supply_stash").GetCounter("supply")) {}

  // Called when the player enters the map. Prepares the mine's popup, which they can open there.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    _prevSupply = _sent.Amount();                 // StateTick compares later amounts with this one
    _popup.IsActiveCloseBtnField.SetValue(true);  // a story may have hidden the button
    _popup.Refresh();

    // In the tutorial, the first sender whom the player sees is always the same person. So nobody is listed before this
    // person.
    if (IsTutorialComplete(_user)) ShowEarlierSenders();
    co_return;
  }

  // Called in each frame while the player is on the map. If supplies have arrived since the last frame, shows who has
  // sent them.
  void StateTick() override {
    _popup.Refresh();

    // After a claim, there are fewer supplies than before, and `arrived` is below 0. Then nobody has sent anything.
    const std::int64_t supplies = _sent.Amount();
    const std::int64_t arrived = supplies - _prevSupply;
    _prevSupply = supplies;
    if (arrived > 0) _loads.Start(GenerateSupplyReward(arrived));  // shows somebody who has sent them
  }

  void StateDeactivate() override {
    _loads.Stop();
    _popup.Close();
  }

 private:
  // Lists up to seven people who have sent the supplies that arrived before the player opened the map. The game doesn't
  // store who sent them, so both the people and their amounts are random. The amounts add up to all of these supplies.
  void ShowEarlierSenders() {
    constexpr int senderCount = 7;
    std::int64_t left = _prevSupply;
    for (int sendersLeft = senderCount; sendersLeft > 0; --sendersLeft) {
      // The last person has sent the rest. Each of the others has sent up to 40 % more or less than an equal share.
      std::int64_t amount = left;
      const bool isLast = sendersLeft == 1;
      if (!isLast) {
        const float equalShare = static_cast<float>(left) / static_cast<float>(sendersLeft);
        amount = Framework::ToInteger<std::int64_t>(Engine::Random::Range(0.6f, 1.4f) * equalShare);
      }
      if (amount > 0) _loads.Start(GenerateSupplyReward(amount));  // shows somebody who has sent this amount
      left -= amount;
    }
  }

  // Called when this amount of supplies has arrived from the mine. Chooses one of the people in the base, and shows in
  // the mine's popup that this person has sent the supplies. The player doesn't get any supplies by this function.
  Awaiter<> GenerateSupplyReward(std::int64_t amount) {
    // In the tutorial, the first supplies always come from the same person.
    const bool isFirst = !IsTutorialComplete(_user) && _popup.IsFirstNpcAnimation.Value();
    if (isFirst) _popup.IsFirstNpcAnimation.SetValue(false);
    const StoryCharacterViewDescription* const sender = isFirst ? _senders.GetFirst() : _senders.GetNext();
    if (!sender || sender->CharacterIcon.Key.empty()) co_return;

    const std::string name = Engine::Localization::Translate(sender->LocalizeNameKey);
    const Ref<Engine::Sprite> icon = co_await _sprites.LoadAssetAsync(sender->CharacterIcon);
    _popup.CharacterSendSupplyTrigger.Call({icon, name, amount});  // the popup's view then adds a row for this person
  }

  AutoRewardPopUpNViewModel& _popup;
  Shared::IUser& _user;
  CharacterAfkSendersPool& _senders;
  Shared::ICounterData& _sent;   // the supplies that have arrived, and that the player hasn't claimed yet
  std::int64_t _prevSupply = 0;  // what _sent was at the last tick
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  Framework::Tasks _loads;
};

namespace {
const Services<AutoRewardPopUpNViewModelLifeCycleController, AFKViewModelController> services;
}  // namespace

}  // namespace Zendrik::Game
