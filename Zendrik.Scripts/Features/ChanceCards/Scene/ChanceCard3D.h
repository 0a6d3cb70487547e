#pragma once

#include <cstdint>
#include <string>

#include "Zendrik.Scripts/Features/ChanceCards/ChanceCardViewDescription.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

namespace DataBinding {
class StateElementBase;
}
namespace Zendrik::Shared {
class IUser;
}

// One card in the scene of a chance card. If the player's bet has multiplied its prize, it also shows the bet.
namespace Zendrik::Game {

class RollBetService;

class ChanceCard3DViewModel : public ViewModel<> {
 public:
  ChanceCard3DViewModel(Shared::IUser& user, const RollBetService& bets) : _user(user), _bets(bets) {}

  Property<std::string> Text;
  Property<Ref<Engine::Sprite>> Background, MidLayer, TopLayer;
  Property<Ref<Engine::Sprite>> MidLayerMask, TopLayerMask;
  Property<Ref<Engine::Sprite>> RewardIcon;  // shown beside the text if the text is the amount of a prize
  Property<std::int64_t> Rate;
  Property<bool> NeedShowBet, IsMaxBet;
  Trigger ClickedTrigger;

  void SetMasks(Ref<Engine::Sprite> middle, Ref<Engine::Sprite> top);
  void SetText(std::string text);
  void SetCustom(std::string text, Ref<Engine::Sprite> picture);
  // Layers for which `result` has no picture stay as they are.
  void SetResult(const CardChanceResultViewData& result);
  Awaiter<> SetCounterReward(std::string counterId, std::int64_t amount);
  void TryShowBet();  // a bet of 1 isn't shown
  void HideBet() { NeedShowBet.SetValue(false); }

 private:
  Shared::IUser& _user;
  const RollBetService& _bets;
};

// Animations turn the card. LateUpdate then shows the side that the camera can see: Face or Back.
struct ChanceCard3DViewComponent : ViewComponent {
  Ref<Engine::Object> Face, Back, Bet;
  Ref<Engine::Image> Background, MidLayer, TopLayer, RewardIcon, BackPicture;
  Ref<Engine::Text> Title, BetText;
  Ref<DataBinding::StateElementBase> BetImageState;

  Engine::Signal<> OnClick;

  void Click() { OnClick.Raise(); }
  void LateUpdate() override;
  static void DeclareFields(Framework::Fields<ChanceCard3DViewComponent> fields);
};

class ChanceCard3DView : public View<ChanceCard3DViewModel, ChanceCard3DViewComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override;
  void ShowLayer(const Property<Ref<Engine::Sprite>>& picture, const Property<Ref<Engine::Sprite>>& mask,
                 const Ref<Engine::Image>& image);
};

}  // namespace Zendrik::Game
