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

// One card of a deck: a picture of up to three layers, a title or a prize, and the bet that has multiplied the prize.
namespace Zendrik::Game {

class RollBetService;

class ChanceCard3DViewModel : public ViewModel<> {
 public:
  ChanceCard3DViewModel(Shared::IUser& user, const RollBetService& bets) : _user(user), _bets(bets) {}

  Property<std::string> Text;
  Property<Ref<Engine::Sprite>> Background, MidLayer, TopLayer;
  Property<Ref<Engine::Sprite>> MidLayerMask, TopLayerMask;  // a layer shows as far as its mask does
  Property<Ref<Engine::Sprite>> RewardIcon;                  // beside the text, where that is a prize
  Property<std::int64_t> Rate;
  Property<bool> NeedShowBet, IsMaxBet;
  Trigger ClickedTrigger;

  void SetMasks(Ref<Engine::Sprite> middle, Ref<Engine::Sprite> top);
  void SetText(std::string text);
  void SetCustom(std::string text, Ref<Engine::Sprite> picture);
  void SetResult(const CardChanceResultViewData& result);
  Awaiter<> SetCounterReward(std::string counterId, std::int64_t amount);
  // From a bet of 2 on.
  void TryShowBet();
  void HideBet() { NeedShowBet.SetValue(false); }

 private:
  Shared::IUser& _user;
  const RollBetService& _bets;
};

// Its face looks along -Z. Clips only turn it: it shows the side that the camera sees.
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
