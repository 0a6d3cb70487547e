#include "Zendrik.Scripts/Features/Albums/Exchange/ExchangeScreen.h"

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Albums/Cards.h"
#include "Zendrik.Scripts/Features/Albums/Exchange/DuplicatesPopup.h"
#include "Zendrik.Scripts/Features/Albums/Exchange/LunchBox.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {

// A row that tells how many points a duplicate of one rarity is worth.
struct CardRatesPanelUIView : Engine::Component {
  Ref<DataBinding::StateElementBase> RarityStateGroup;
  Ref<Engine::Text> RarityText, RarityValue;

  using Self = CardRatesPanelUIView;
  static constexpr Members<&Self::RarityStateGroup, &Self::RarityText, &Self::RarityValue> DeclareFields{};
};

struct DestructionCardRatesPopUpUIView : UIView {
  std::vector<Ref<CardRatesPanelUIView>> Rows;  // one for each rarity, the most common first
  std::vector<Ref<Engine::Button>> CloseButtons;

  using Self = DestructionCardRatesPopUpUIView;
  static constexpr MembersAfter<UIView, &Self::Rows, &Self::CloseButtons> DeclareFields{};
};

// The panel of one lunch box.
struct DestructionCardButtonPanelUIView : Engine::Component {
  Ref<Engine::Image> RewardImage;
  Ref<Engine::Button> ExchangeButton;
  Ref<Engine::Text> CounterValue;
  Ref<TooltipInstancer> RewardTooltip;
  Ref<FeatureLockView> Lock;

  using Self = DestructionCardButtonPanelUIView;
  static constexpr Members<&Self::RewardImage, &Self::ExchangeButton, &Self::CounterValue, &Self::RewardTooltip,
                           &Self::Lock>
      DeclareFields{};
};

struct DestructionCardScreenUIView : UIView {
  std::vector<Ref<DestructionCardButtonPanelUIView>> Exchangers;  // one for each lunch box, the cheapest first
  Ref<Engine::Text> CurrencyValue;
  Ref<Engine::Button> InfoButton, Close;

  using Self = DestructionCardScreenUIView;
  static constexpr MembersAfter<UIView, &Self::Exchangers, &Self::CurrencyValue, &Self::InfoButton, &Self::Close>
      DeclareFields{};
};

namespace {

using ExchangeScreen = DestructionCardScreenUIPresenter;

const Register<CardRatesPanelUIView, DestructionCardRatesPopUpUIView, DestructionCardButtonPanelUIView,
               DestructionCardScreenUIView>
    classes;
const Services<DestructionCardRatesPopUpUIPresenter, ExchangeScreen> services;

}  // namespace

void DestructionCardRatesPopUpUIPresenter::Subscribe() {
  for (const Ref<Engine::Button>& button : View()->CloseButtons) OnClick(button, [this] { CloseUI(); });
  StartTask(Initialize());
}

// Fills the window that tells how many points a duplicate of each rarity is worth (Multiplier).
Awaiter<> DestructionCardRatesPopUpUIPresenter::Initialize() {
  // The most common rarity comes first here, and also in the rows.
  const auto rates = co_await ViewDescriptionManager::GetViewDescriptions<ExchangeCardRatesViewDescription>(
      {"RateOrdinary", "RateCommon", "RateRare", "RateEpic", "RateLegendary"});
  int rarity = 0;
  for (const auto& [id, look] : rates) {
    const CardRatesPanelUIView& row = *View()->Rows.at(static_cast<std::size_t>(rarity));
    row.RarityStateGroup->SetState(rarity);
    row.RarityText->SetText(Translate(look->RarityNameKey));
    row.RarityValue->SetText(std::to_string(look->Multiplier));
    ++rarity;
  }
}

ExchangeScreen::DestructionCardScreenUIPresenter(Shared::IUser& user, DestructionCardRatesPopUpUIPresenter& rates,
                                                 DestructionCardPopUpUIPresenter& duplicates,
                                                 LunchBoxViewModel& lunchBox)
    : _user(user), _rates(rates), _duplicates(duplicates), _lunchBox(lunchBox) {}

// On this screen, the player trades duplicates of cards for lunch boxes. In the code, the trade is an "exchanger", and
// each of its grades is a kind of lunch box.
void ExchangeScreen::Subscribe() {
  const DestructionCardScreenUIView& view = *View();
  const auto& exchanger = _user.Metadata().CollectionsExchangers.Get(ExchangerId);
  OnClick(view.Close, [this] { CloseUI(); });
  OnClick(view.InfoButton, [this] { _rates.ShowView(/*useAnimation=*/false); });

  for (std::size_t i = 0; i < view.Exchangers.size(); ++i) {  // the panels, each for one lunch box
    const bool hasLunchBox = i < exchanger.Grades.size();
    view.Exchangers[i]->Owner().SetActive(hasLunchBox);
    if (hasLunchBox) ShowLunchBox(static_cast<int>(i));
  }

  // The points change whenever the player gets or trades duplicates.
  _points = std::make_unique<Shared::SharedDataObserver>(exchanger, _user, [this] { UpdatePointsValue(); });
  UpdatePointsValue();
}

// Shows a lunch box, which the player gets for duplicates of cards. Each duplicate is worth some points. `gradeIndex`
// is the index of the lunch box, counted from the cheapest.
void ExchangeScreen::ShowLunchBox(int gradeIndex) {
  const auto index = static_cast<std::size_t>(gradeIndex);
  const DestructionCardButtonPanelUIView& panel = *View()->Exchangers[index];
  const int price = _user.Metadata().CollectionsExchangers.Get(ExchangerId).Grades[index].Points;
  panel.CounterValue->SetText(std::to_string(price));
  panel.Lock->Initialize(_user);  // covers the button until the player has enough points
  StartTask(ShowExchangerGrade(_user, gradeIndex, _loader, panel.RewardImage, panel.RewardTooltip));
  OnClick(panel.ExchangeButton, [this, gradeIndex] { OnExchangeButtonClicked(gradeIndex); });
}

void ExchangeScreen::Unsubscribe() {
  _points.reset();  // stops updating the player's points
  if (View()) {
    for (const auto& panel : View()->Exchangers) panel->Lock->Clear();  // stops updating the panel's lock
  }
  _rates.HideView(/*useAnimation=*/false);
  _duplicates.HideView(/*useAnimation=*/false);
}

// Shows how many points the player would have if they traded all duplicates.
void ExchangeScreen::UpdatePointsValue() const {
  if (!View()) return;
  const auto& exchanger = _user.Metadata().CollectionsExchangers.Get(ExchangerId);
  const int points = exchanger.GetDuplicatePoints(_user, exchanger.GetDuplicates(_user));
  View()->CurrencyValue->SetText(NumberFormatter::AsLargeReward(points));
}

// Points that are left from earlier trades may pay for the lunch box. Otherwise, the player chooses duplicates.
void ExchangeScreen::OnExchangeButtonClicked(int gradeIndex) {
  const auto& exchanger = _user.Metadata().CollectionsExchangers.Get(ExchangerId);
  const int price = exchanger.Grades[static_cast<std::size_t>(gradeIndex)].Points;
  const bool needsNoDuplicates = _user.GetCounter(ExchangePointsId).Amount() >= price;
  if (needsNoDuplicates) return _lunchBox.ShowExchange(gradeIndex, exchanger, /*duplicates=*/{});

  _duplicates.Initialize(gradeIndex);
  _duplicates.ShowView(/*useAnimation=*/false);
}

}  // namespace Zendrik::Game
