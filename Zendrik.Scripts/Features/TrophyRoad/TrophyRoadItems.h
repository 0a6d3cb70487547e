#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRewards.h"

// The items on the screen with all power goals. An item shows a goal, the progress bar that leads to it, and the
// beginning of the bar that leads to the next goal.
namespace Zendrik::Game {

struct EquipmentCollectionViewDescription;
struct TrophyRoadQuestViewWrapper;

// A progress bar of several images. Each image fills up when the one before it is full.
struct TrophyDoubleProgressorMono : Engine::Component {
  std::vector<Ref<Engine::Image>> FillAmounts;

  // In spite of its name, this adds an image at the beginning of the bar.
  void SetFillAmount(Ref<Engine::Image> image);
  // Fills this share of the whole bar: from 0 to 1.
  void SetValue(float share);

  static void DeclareFields(Framework::Fields<TrophyDoubleProgressorMono> fields);
};

struct TrophyRoadItemUIView : UIView {
  Ref<TrophyDoubleProgressorMono> Progressor;             // the bar that leads to this goal
  Ref<Engine::Image> NextFillAmount;                      // the beginning of the bar that leads to the next goal
  Ref<Engine::Text> ConditionCounterValue;                // how much power the player needs
  Ref<DataBinding::StateElementBase> CompleteStateGroup;  // 1 if the player has reached the goal

  // What the player gets for the goal. An item has only those of the members below that it needs.
  Ref<Engine::Object> RewardContent;
  Ref<Engine::Text> TitleText, DescriptionText, LevelText;
  Ref<Engine::Image> ScreenImage;
  std::vector<Ref<Engine::Image>> EquipmentItemViews;

  static void DeclareFields(Framework::Fields<TrophyRoadItemUIView> fields);
};

// There is a derived class for each kind of prize.
class ITrophyRoadItemPresenter : public MultipleUIPresenter<TrophyRoadItemUIView>, public IAvailableForPopupView {
 public:
  // `minAmount` is the power that the previous goal needed. `previousFill` is the beginning of the progress bar, and
  // lies in the previous goal's item. `entry` must not be destroyed before this item.
  void Initialize(std::int64_t minAmount, Ref<Engine::Image> previousFill, const TrophyRoadQuestViewWrapper& entry);
  // Call this when the player scrolls near the item. Only the first call has an effect.
  void LoadIcon();

 protected:
  explicit ITrophyRoadItemPresenter(Shared::IUser& user) : _user(user) {}

  // Fills the item, except for the pictures that LoadIcons loads.
  virtual Awaiter<> Fill(const Shared::QuestDescription& quest, const TrophyRoadQuestViewWrapper& entry) = 0;
  virtual Awaiter<> LoadIcons(const TrophyRoadQuestViewWrapper&) { return Framework::ToAsync(); }

  Shared::IUser& _user;

 private:
  void ShowProgress(std::int64_t minAmount, std::int64_t neededPower) const;

  const TrophyRoadQuestViewWrapper* _entryWithoutIcons = nullptr;  // null once the pictures are being loaded
};

class TrophyRoadCounterItemUIPresenter : public ITrophyRoadItemPresenter {
 public:
  TrophyRoadCounterItemUIPresenter(MultipleUIPresenterFactory& factory, Shared::IUser& user)
      : ITrophyRoadItemPresenter(user), _rewards(factory, user) {}

 private:
  Awaiter<> Fill(const Shared::QuestDescription& quest, const TrophyRoadQuestViewWrapper&) override;
  void OnDispose() override;

  TrophyCounterRewards _rewards;
};

// A goal with a picture, a title and a description.
class TrophyRoadBannerItemUIPresenter : public ITrophyRoadItemPresenter {
 public:
  explicit TrophyRoadBannerItemUIPresenter(Shared::IUser& user) : ITrophyRoadItemPresenter(user) {}

 private:
  Awaiter<> Fill(const Shared::QuestDescription& quest, const TrophyRoadQuestViewWrapper& entry) override;
  Awaiter<> LoadIcons(const TrophyRoadQuestViewWrapper& entry) override;

  AssetManagement::AssetLoader<Engine::Sprite> _assetLoader;
};

class TrophyRoadEquipmentCollectionUIPresenter : public ITrophyRoadItemPresenter {
 public:
  explicit TrophyRoadEquipmentCollectionUIPresenter(Shared::IUser& user) : ITrophyRoadItemPresenter(user) {}

 private:
  Awaiter<> Fill(const Shared::QuestDescription&, const TrophyRoadQuestViewWrapper& entry) override;
  Awaiter<> LoadIcons(const TrophyRoadQuestViewWrapper& entry) override;
};

}  // namespace Zendrik::Game
