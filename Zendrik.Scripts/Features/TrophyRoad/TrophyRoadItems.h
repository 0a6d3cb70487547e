#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRewards.h"

// The stages on the road's screen. The bar that leads to one begins in the stage before it.
namespace Zendrik::Game {

struct EquipmentCollectionViewDescription;
struct TrophyRoadQuestViewWrapper;

// Fills its images one after the other.
struct TrophyDoubleProgressorMono : Engine::Component {
  std::vector<Ref<Engine::Image>> FillAmounts;

  // Puts one in front.
  void SetFillAmount(Ref<Engine::Image> image);
  void SetValue(float share);

  static void DeclareFields(Framework::Fields<TrophyDoubleProgressorMono> fields);
};

struct TrophyRoadItemUIView : UIView {
  Ref<TrophyDoubleProgressorMono> Progressor;
  Ref<Engine::Image> NextFillAmount;  // of the next stage's bar
  Ref<Engine::Text> ConditionCounterValue;
  Ref<DataBinding::StateElementBase> CompleteStateGroup;

  // Each kind has some of these.
  Ref<Engine::Object> RewardContent;
  Ref<Engine::Text> TitleText, DescriptionText, LevelText;
  Ref<Engine::Image> ScreenImage;
  std::vector<Ref<Engine::Image>> EquipmentItemViews;

  static void DeclareFields(Framework::Fields<TrophyRoadItemUIView> fields);
};

class ITrophyRoadItemPresenter : public MultipleUIPresenter<TrophyRoadItemUIView>, public IAvailableForPopupView {
 public:
  // The entry outlives it.
  void Initialize(std::int64_t minAmount, Ref<Engine::Image> previousFill, const TrophyRoadQuestViewWrapper& entry);
  // When it comes into view; once.
  void LoadIcon();

 protected:
  explicit ITrophyRoadItemPresenter(Shared::IUser& user) : _user(user) {}

  virtual Awaiter<> Fill(const Shared::QuestDescription& quest, const TrophyRoadQuestViewWrapper& entry) = 0;
  virtual Awaiter<> LoadIcons(const TrophyRoadQuestViewWrapper&) { return Framework::ToAsync(); }

  Shared::IUser& _user;

 private:
  const TrophyRoadQuestViewWrapper* _withoutIcons = nullptr;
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
