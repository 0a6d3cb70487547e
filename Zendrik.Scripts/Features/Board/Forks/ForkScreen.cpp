#include "Zendrik.Scripts/Features/Board/Forks/ForkScreen.h"

#include "Engine/Interface/Button.h"
#include "Engine/Log/Logger.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationPattern.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"

namespace Zendrik::Game {
namespace {
const Register<ForkVariantUIView, ForkScreenUIView> classes;
const Services<ForkScreenUIPresenter> services;
}  // namespace

void ForkVariantUIView::DeclareFields(Framework::Fields<ForkVariantUIView> fields) {
  Members<&ForkVariantUIView::Button, &ForkVariantUIView::Difficulty, &ForkVariantUIView::Loot>()(fields);
}

void ForkScreenUIPresenter::OnSetView() {
  SingletonUIPresenter::OnSetView();
  Shared::ICounterData& direction = _user.GetCounter("path_direction");
  _direction.emplace(direction, [this, &direction] {
    if (direction.Amount() >= 0 && ViewIsShowed().Value()) HideView(false);
  });
}

void ForkScreenUIPresenter::Subscribe() {
  const Shared::ForkTileDescription* const fork = _user.GetCurrentTile().AsFork();
  if (!fork) {
    Engine::Logger::LogError("Attempt to open fork screen from non-fork tile");
    return;
  }
  for (std::size_t i = 0; i < fork->Variants.size(); ++i) {
    const auto& way = fork->Variants[i];
    const ForkVariantUIView& card = *View()->Variants.at(i);
    card.Difficulty->SetState(way.Difficulty);
    card.Loot->SetState(way.Loot);
    OnClick(card.Button, [this, &way] { Choose(way); });
  }
  Listen(_scene.IsSceneLoaded().Changed, [this](bool, bool isLoaded) { View()->Owner().SetActive(isLoaded); });
  _vibration = {};
  Framework::Forget(RepeatVibration(HeartbeatVibration, _vibration.Token()));
}

void ForkScreenUIPresenter::HandleBackButton() {
  DataBinding::AnimationExtension::PlayFromStart(*View()->ShowAnimation);
}

void ForkScreenUIPresenter::Choose(const Shared::ForkTileDescription::ForkVariant& way) {
  if (_user.Metadata().Actions.Get(way.SelectAction).Make(_user).IsLeft()) return;
  HideView(false);
  OnSelectPathEvent.Raise();
}

void ForkScreenUIPresenter::OnDispose() {
  _direction.reset();
  _vibration.Cancel();
  SingletonUIPresenter::OnDispose();
}

}  // namespace Zendrik::Game
