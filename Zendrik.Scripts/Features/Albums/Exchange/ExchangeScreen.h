#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Zendrik::Shared {
class SharedDataObserver;
}

namespace Zendrik::Game {

class DestructionCardPopUpUIPresenter;
class LunchBoxViewModel;
struct DestructionCardRatesPopUpUIView;
struct DestructionCardScreenUIView;

// A window that tells how many points a duplicate of each rarity is worth.
class DestructionCardRatesPopUpUIPresenter : public BlockerSingletonUIPresenter<DestructionCardRatesPopUpUIView> {
 public:
  using BlockerSingletonUIPresenter::BlockerSingletonUIPresenter;

 private:
  void Subscribe() override;
  Awaiter<> Initialize();
};

// The screen on which the player trades duplicates of cards for lunch boxes.
class DestructionCardScreenUIPresenter : public SingletonUIPresenter<DestructionCardScreenUIView> {
 public:
  DestructionCardScreenUIPresenter(Shared::IUser& user, DestructionCardRatesPopUpUIPresenter& rates,
                                   DestructionCardPopUpUIPresenter& duplicates, LunchBoxViewModel& lunchBox);

 private:
  void Subscribe() override;
  void Unsubscribe() override;
  void ShowLunchBox(int gradeIndex);
  void UpdatePointsValue() const;
  void OnExchangeButtonClicked(int gradeIndex);

  Shared::IUser& _user;
  DestructionCardRatesPopUpUIPresenter& _rates;
  DestructionCardPopUpUIPresenter& _duplicates;
  LunchBoxViewModel& _lunchBox;
  std::unique_ptr<Shared::SharedDataObserver> _points;
  AssetManagement::AssetLoader<Engine::Sprite> _loader;
};

}  // namespace Zendrik::Game
