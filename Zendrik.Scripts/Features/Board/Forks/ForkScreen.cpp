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
  // The counter "path_direction" is -1 until the player has chosen a way. Then it becomes 0 (left) or 1 (right).
  Shared::ICounterData& direction = _user.GetCounter("path_direction");
  _direction.emplace(direction, [this, &direction] {
    const bool hasChosen = direction.Amount() >= 0;
    if (hasChosen && ViewIsShowed().Value()) HideView(/*useAnimation=*/false);
  });
}

void ForkScreenUIPresenter::Subscribe() {
  const Shared::ForkTileDescription* const fork = _user.GetCurrentTile().AsFork();
  if (!fork) {
    Engine::Logger::LogError("Attempt to open fork screen from non-fork tile");
    return;
  }
  for (std::size_t i = 0; i < fork->Variants.size(); ++i) FillCard(*View()->Variants.at(i), fork->Variants[i]);

  // If the board is built again, hide this screen until the board has been loaded.
  Listen(_scene.IsSceneLoaded().Changed, [this](bool, bool isLoaded) { View()->Owner().SetActive(isLoaded); });

  // The device vibrates like a heartbeat until the screen is hidden.
  _vibration = {};
  Framework::Forget(RepeatVibration(HeartbeatVibration, _vibration.Token()));
}

void ForkScreenUIPresenter::FillCard(const ForkVariantUIView& card,
                                     const Shared::ForkTileDescription::ForkVariant& way) {
  card.Difficulty->SetState(way.Difficulty);
  card.Loot->SetState(way.Loot);
  OnClick(card.Button, [this, &way] { Choose(way); });
}

// The back key doesn't close this screen, because the player has to choose a way.
void ForkScreenUIPresenter::HandleBackButton() {
  DataBinding::AnimationExtension::PlayFromStart(*View()->ShowAnimation);
}

void ForkScreenUIPresenter::Choose(const Shared::ForkTileDescription::ForkVariant& way) {
  const Shared::ActionDescription& choice = _user.Metadata().Actions.Get(way.SelectAction);
  const bool isChosen = choice.Make(_user).IsRight();
  if (!isChosen) return;
  HideView(/*useAnimation=*/false);
  OnSelectPathEvent.Raise();  // tells those who wait for the choice
}

void ForkScreenUIPresenter::OnDispose() {
  _direction.reset();
  _vibration.Cancel();
  SingletonUIPresenter::OnDispose();
}

}  // namespace Zendrik::Game
