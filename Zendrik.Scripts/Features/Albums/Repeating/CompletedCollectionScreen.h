#pragma once

#include <deque>

#include "Engine/Animation/Animation.h"
#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Features/Albums/Repeating/CollectionTile.h"
#include "Zendrik.Scripts/Features/Board/Awards/ChestScenarioGenerator.h"
#include "Zendrik.Scripts/Features/Rewards/Items/RewardItems.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

namespace Zendrik::Game {

class UICommander;
struct ClientData;
struct PathSceneProvider;

struct ItemCollectionsRewardModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset Stage;
  RectTransformReactivePropertyAsset RewardsRoot;
  ReferencesProperty<CollectionItemPanel> PanelsRoot;
  AnimationReactivePropertyAsset Animation;
  DoubleReactivePropertyAsset AutoCloseProgress;
  Int32ReactivePropertyAsset CollectStateGroup;  // 1 if the rewards are collected without a click
  VoidCommandAsset Claim;
  VoidCommandAsset ShowRewards;  // raised by the animation when the rewards have to appear
  float AutoCollectSeconds = ProgressHelper::SecondsToRead;

  using Self = ItemCollectionsRewardModel;
  static constexpr Members<&Self::IsActive, &Self::Stage, &Self::RewardsRoot, &Self::PanelsRoot, &Self::Animation,
                           &Self::AutoCloseProgress, &Self::CollectStateGroup, &Self::Claim, &Self::ShowRewards,
                           &Self::AutoCollectSeconds>
      DeclareFields{};
};

// Shows the collections that the player has completed with cards from a chest, and claims their rewards.
class ItemCollectionRewardScreenViewModel : public BlurSingletonViewModel<ItemCollectionsRewardModel>,
                                            public IItemCollectionRewardScreen {
 public:
  ItemCollectionRewardScreenViewModel(BlurController& blur, Shared::IUser& user, ClientData& clientData,
                                      AudioManager& audio, PathSceneProvider& scene, UICommander& commander)
      : BlurSingletonViewModel(blur),
        _user(user),
        _clientData(clientData),
        _audioManager(audio),
        _pathSceneProvider(scene),
        _uiCommander(commander) {}
  ~ItemCollectionRewardScreenViewModel() override { _autoCollect.Cancel(); }

  BindingViewModel& ViewModel() override { return *this; }
  // Call this after the screen has been shown.
  void Setup(std::vector<CompletedCollection> collections) override;

 private:
  void HandleInstanceCreation() override;
  void HandleBackButtonInternal() override { OnClaimButtonClicked(); }
  void OnShowedChanged(bool isShowed, BindingViewModel&);
  void Clear();
  void StartNext();
  void ShowCards(const Shared::CollectionDescription& collection) const;
  Ref<CollectionItemPanel> FindTileOfLastCard(const CompletedCollection& completed) const;
  Shared::SharedAwardResult MakeClaimAction(const Shared::CollectionDescription& collection);
  Awaiter<> SetupStage(std::string collectionId);
  Awaiter<> SetupRewards();
  Awaiter<> StartAnimations(Ref<CollectionItemPanel> lastCollected);
  void StartCountdown();
  void StopCountdown() { std::exchange(_autoCollect, {}).Cancel(); }
  void OnClaimButtonClicked();
  Awaiter<> CloseAndContinue();

  Shared::IUser& _user;
  ClientData& _clientData;
  AudioManager& _audioManager;
  PathSceneProvider& _pathSceneProvider;
  UICommander& _uiCommander;

  std::deque<CompletedCollection> _queue;  // those that are shown after the present one
  Shared::SharedAwardResult _award;        // what the player got for the present collection; null if that was refused
  std::vector<std::unique_ptr<UniversalUniqueRewardItemCounterViewModel>> _rewards;
  std::vector<Subscription> _chain;  // each lets the next reward appear when the one before has done so
  bool _claimed = true;              // the player has collected the present rewards, or there are none
  bool _areRewardsDue = false;       // the animation has asked for the rewards
  Shared::ConstFlag _blockUI{false};
  Framework::CancellationSource _autoCollect;
  Subscription _showed = OnShowedStatusChanged.Listen(On<&ItemCollectionRewardScreenViewModel::OnShowedChanged>(this));
  Framework::Tasks _presentation;  // shows the present collection
  Framework::Tasks _closing;       // closes its window, and goes on with the next collection
};

}  // namespace Zendrik::Game
