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

// Keeps the mine's popup up to date while the player is on the map. The popup also has a list of people. Whenever
// supplies arrive from the mine, it looks as if one of the people who live in the player's bases had sent them, and
// this person is added to the list.
class AFKViewModelController : public IStateActivatable<GlobalMapState>, public IStateTickable<GlobalMapState> {
 public:
  AFKViewModelController(AutoRewardPopUpNViewModel& popup, Shared::IUser& user, CharacterAfkSendersPool& people)
      : _popup(popup), _user(user), _people(people), _supplies(user.GetStash("supply_stash").GetCounter("supply")) {}

  // Called when the player enters the map. Prepares the mine's popup, which they can open there. It shows the supplies
  // from the mine, and a list of people who seem to have sent them.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    _prevSupply = _supplies.Amount();             // StateTick compares later amounts with this one
    _popup.IsActiveCloseBtnField.SetValue(true);  // a story may have hidden the button
    _popup.Refresh();

    // During the tutorial, the list is empty at first, because a certain person has to be the first one on it.
    if (IsTutorialComplete(_user)) ListEarlierSupplies();
    co_return;
  }

  // Called in each frame while the player is on the map. If supplies have arrived from the mine since the last frame,
  // it should look as if one of the people who live in the player's bases had sent them. So adds a person to the
  // popup's list of senders.
  void StateTick() override {
    _popup.Refresh();

    const std::int64_t supplies = _supplies.Amount();
    const std::int64_t arrived = supplies - _prevSupply;  // below 0 if the player has just claimed the supplies
    _prevSupply = supplies;
    if (arrived > 0) _loads.Start(GenerateSupplyReward(arrived));
  }

  void StateDeactivate() override {
    _loads.Stop();
    _popup.Close();
  }

 private:
  // Called when the player enters the map. The popup lists who has sent supplies to the player, but the game doesn't
  // store this. So this function divides the supplies that are there already among seven random people.
  void ListEarlierSupplies() {
    constexpr int people = 7;
    std::int64_t left = _prevSupply;
    for (int peopleLeft = people; peopleLeft > 0; --peopleLeft) {
      const bool isLast = peopleLeft == 1;
      const std::int64_t amount = isLast ? left : AboutEqualShare(left, peopleLeft);
      if (amount > 0) _loads.Start(GenerateSupplyReward(amount));
      left -= amount;
    }
  }

  // Returns a random amount for one of these people: an equal share of the supplies, or up to 40 % more or less.
  static std::int64_t AboutEqualShare(std::int64_t supplies, int people) {
    const float equalShare = static_cast<float>(supplies) / static_cast<float>(people);
    return Framework::ToInteger<std::int64_t>(Engine::Random::Range(0.6f, 1.4f) * equalShare);
  }

  // Called when this amount of supplies has arrived from the mine. Adds a person to the list in the mine's popup, as if
  // this person had sent the supplies. The player has the supplies already.
  Awaiter<> GenerateSupplyReward(std::int64_t amount) {
    const StoryCharacterViewDescription* const person = ChoosePerson();
    if (!person || person->CharacterIcon.Key.empty()) co_return;

    const std::string name = Engine::Localization::Translate(person->LocalizeNameKey);
    const Ref<Engine::Sprite> icon = co_await _sprites.LoadAssetAsync(person->CharacterIcon);
    _popup.CharacterSendSupplyTrigger.Call({icon, name, amount});  // the popup's view then adds a row for this person
  }

  // Returns the person who seems to have sent the latest supplies from the mine, or null if nobody lives in the
  // player's bases yet. This is a random person, but in the tutorial, the first one is always the same.
  const StoryCharacterViewDescription* ChoosePerson() {
    const bool isFirstInTutorial = !IsTutorialComplete(_user) && _popup.IsFirstNpcAnimation.Value();
    if (!isFirstInTutorial) return _people.GetNext();
    _popup.IsFirstNpcAnimation.SetValue(false);
    return _people.GetFirst();
  }

  AutoRewardPopUpNViewModel& _popup;
  Shared::IUser& _user;
  CharacterAfkSendersPool& _people;
  Shared::ICounterData& _supplies;  // what has arrived from the mine, and what the player hasn't claimed yet
  std::int64_t _prevSupply = 0;     // the amount of _supplies in the last frame
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  Framework::Tasks _loads;
};

namespace {
const Services<AutoRewardPopUpNViewModelLifeCycleController, AFKViewModelController> services;
}  // namespace

}  // namespace Zendrik::Game
