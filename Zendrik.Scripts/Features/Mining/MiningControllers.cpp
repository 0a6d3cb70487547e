// Creates the mine's popup when the player enters the map, and opens it when they tap the mine's chest.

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

// Keeps the mine's popup up to date. The popup also has a list of people: whenever supplies arrive from the mine, it
// looks as if one of the people who live in the player's bases had sent them.
class AFKViewModelController : public IStateActivatable<GlobalMapState>, public IStateTickable<GlobalMapState> {
 public:
  AFKViewModelController(AutoRewardPopUpNViewModel& popup, Shared::IUser& user, CharacterAfkSendersPool& people)
      : _popup(popup), _user(user), _people(people), _supplies(user.GetStash("supply_stash").GetCounter("supply")) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _prevSupply = _supplies.Amount();             // StateTick compares later amounts with this one
    _popup.IsActiveCloseBtnField.SetValue(true);  // a story may have hidden the button
    _popup.Refresh();

    // The popup lists the people who seem to have sent the supplies. If the tutorial shows the mine, this list is empty
    // at first, so that the player sees how the first person is added.
    if (IsTutorialComplete(_user)) ListEarlierSupplies();
    co_return;
  }

  // When supplies arrive from the mine, it looks as if one of the people in the player's bases had sent them.
  void StateTick() override {
    _popup.Refresh();

    const std::int64_t supplies = _supplies.Amount();
    const std::int64_t arrived = supplies - _prevSupply;  // below 0 if the player has just claimed the supplies
    _prevSupply = supplies;
    if (arrived > 0) _newSenders.Start(GenerateSupplyReward(arrived));  // adds this person to the popup's list
  }

  void StateDeactivate() override {
    _newSenders.Stop();
    _popup.Close();
  }

 private:
  // The popup lists who has sent supplies, but the game doesn't store this. So the supplies that are there already are
  // divided among seven random people.
  void ListEarlierSupplies() {
    constexpr int people = 7;
    std::int64_t left = _prevSupply;
    for (int peopleLeft = people; peopleLeft > 0; --peopleLeft) {
      const bool isLast = peopleLeft == 1;
      const std::int64_t amount = isLast ? left : AboutEqualShare(left, peopleLeft);
      if (amount > 0) _newSenders.Start(GenerateSupplyReward(amount));  // adds a random person to the list
      left -= amount;
    }
  }

  static std::int64_t AboutEqualShare(std::int64_t supplies, int people) {
    const float equalShare = static_cast<float>(supplies) / static_cast<float>(people);
    return Framework::ToInteger<std::int64_t>(Engine::Random::Range(0.6f, 1.4f) * equalShare);
  }

  // Adds a person to the popup's list, as if they had sent these supplies. The player has the supplies already.
  Awaiter<> GenerateSupplyReward(std::int64_t amount) {
    const StoryCharacterViewDescription* const person = ChoosePerson();
    if (!person || person->CharacterIcon.Key.empty()) co_return;

    const std::string name = Engine::Localization::Translate(person->LocalizeNameKey);
    const Ref<Engine::Sprite> icon = co_await _sprites.LoadAssetAsync(person->CharacterIcon);
    _popup.CharacterSendSupplyTrigger.Call({icon, name, amount});  // the popup's view then adds a row for this person
  }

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
  Framework::Tasks _newSenders;
};

namespace {
const Services<AutoRewardPopUpNViewModelLifeCycleController, AFKViewModelController> services;
}  // namespace

}  // namespace Zendrik::Game
