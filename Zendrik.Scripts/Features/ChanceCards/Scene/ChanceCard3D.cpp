#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCard3D.h"

#include <fmt/format.h>

#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Register<ChanceCard3DViewComponent> classes;

}  // namespace

void ChanceCard3DViewModel::SetText(std::string text) {
  Text.SetValue(std::move(text));
  RewardIcon.SetValue(nullptr);
}

void ChanceCard3DViewModel::SetCustom(std::string text, Ref<Engine::Sprite> picture) {
  Background.SetValue(picture);
  SetText(std::move(text));
}

void ChanceCard3DViewModel::SetResult(const CardChanceResultViewData& result) {
  if (result.Background) Background.SetValue(result.Background);
  if (result.MidLayer) MidLayer.SetValue(result.MidLayer);
  if (result.Icon) TopLayer.SetValue(result.Icon);
}

Awaiter<> ChanceCard3DViewModel::SetCounterReward(std::string counterId, std::int64_t amount) {
  Text.SetValue(NumberFormatter::AsReward(amount));
  RewardIcon.SetValue(co_await LoadCounterIcon(counterId, IconSizeType::Small));
  TryShowBet();
}

void ChanceCard3DViewModel::TryShowBet() {
  Rate.SetValue(_user.GetCounter("rate").Amount());
  IsMaxBet.SetValue(Rate.Value() >= _bets.GetPossibleMaxRate().Value);
  NeedShowBet.SetValue(Rate.Value() >= 2);
}

void ChanceCard3DViewComponent::LateUpdate() {
  const Engine::Camera* const camera = Engine::Camera::Main();
  if (!camera) return;
  const bool isFaceUp = Dot(Owner().Rotation() * Vector3{0, 0, 1}, Owner().Position() - camera->Owner().Position()) > 0;
  Face->SetActive(isFaceUp);
  Back->SetActive(!isFaceUp);
}

void ChanceCard3DViewComponent::DeclareFields(Framework::Fields<ChanceCard3DViewComponent> fields) {
  using Self = ChanceCard3DViewComponent;
  Members<&Self::Face, &Self::Back, &Self::Bet, &Self::Background, &Self::MidLayer, &Self::TopLayer, &Self::RewardIcon,
          &Self::BackPicture, &Self::Title, &Self::BetText, &Self::BetImageState>()(fields);
}

void ChanceCard3DView::BindViewModel() {
  const ChanceCard3DViewModel& card = ViewModel();
  Follow(card.Text, Instance().Title);
  Follow(card.Background, Instance().Background);
  Follow(card.MidLayer, Instance().MidLayer);
  Follow(card.TopLayer, Instance().TopLayer);
  Follow(card.RewardIcon, [this](const Ref<Engine::Sprite>& icon) {
    Instance().RewardIcon->SetSprite(icon);
    Instance().RewardIcon->Owner().SetActive(static_cast<bool>(icon));
  });
  Follow(card.NeedShowBet, Instance().Bet);
  Follow(card.IsMaxBet, [this](bool isMax) { Instance().BetImageState->SetState(isMax ? 1 : 0); });
  Follow(card.Rate, [this](std::int64_t rate) { Instance().BetText->SetText(fmt::format("x{}", rate)); });
  Listen(Instance().OnClick, [this] { ViewModel().ClickedTrigger.Call(); });
}

}  // namespace Zendrik::Game
