#include "Zendrik.Scripts/Features/Albums/Packs/PackScreen.h"

#include <algorithm>
#include <span>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Log/Logger.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Albums/AlbumRewards.h"
#include "Zendrik.Scripts/Features/Albums/Packs/CardStack.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

namespace Zendrik::Game {

// Lets the phone vibrate while a pack is opened. The pack's animation calls PackShake when the pack shakes, and
// PackExplosion when it bursts.
struct CollectionCardsInitAnimationHandlerMono : Engine::Component {
  Ref<VibrationFeedbackComponent> ShakeVibration, ExplosionVibration;
  bool HasBurst = false;

  void PackShake() { ShakeVibration->Execute(); }
  void PackExplosion() {
    ExplosionVibration->Execute();
    HasBurst = true;
  }

  using Self = CollectionCardsInitAnimationHandlerMono;
  static constexpr Members<&Self::ShakeVibration, &Self::ExplosionVibration> DeclareFields{};
  static void DeclareMethods(Engine::Methods<Self> methods) {
    methods("PackShake", &Self::PackShake);
    methods("PackExplosion", &Self::PackExplosion);
  }
};

// A part of the pack's picture, such as its seal. Each kind of pack has its own sprite for it.
struct PackPiecesPair {
  Ref<Engine::Image> PackPieceImage;
  std::string PieceImageName;  // the sprite with this text in its name is shown

  static constexpr Members<&PackPiecesPair::PackPieceImage, &PackPiecesPair::PieceImageName> DeclareFields{};
};

struct CollectionCardsCollectScreenUIView : UIView {
  Ref<CollectionCardsInitAnimationHandlerMono> InitAnimation;
  Ref<CollectionCardsHolderMono> CardsHolder;
  std::vector<PackPiecesPair> PackPieces;
  Ref<DataBinding::StateElementBase> PackRarity;
  Ref<Engine::Animation> Animation;  // has the clips "Title", "Button" and "Collect"
  Ref<Engine::Button> Collect;
  Ref<Engine::Object> IsNew;
  Ref<Engine::Text> CardName, CardRarity;
  Ref<DataBinding::StateElementBase> CollectStateGroup;  // 1 if the cards are collected without a click
  Ref<Engine::Image> ProgressImage;
  float AutoCollectSeconds = ProgressHelper::SecondsToRead;

  void InitPack(const std::vector<Ref<Engine::Sprite>>& sprites) const {
    for (const PackPiecesPair& piece : PackPieces) {
      const auto found = std::ranges::find_if(sprites, [&](const auto& sprite) {
        return sprite && sprite->Name().find(piece.PieceImageName) != std::string::npos;
      });
      if (found == sprites.end()) {
        return Engine::Logger::LogWarning("Cannot init pack with sprite that contains " + piece.PieceImageName +
                                          " in name!");
      }
      piece.PackPieceImage->SetSprite(*found);
    }
  }

  // The rarest is shown first.
  void InitCards(std::vector<DrawnCard> items) const {
    std::ranges::stable_sort(items, {}, [](const DrawnCard& card) { return card.Item->Description.Rarity; });
    CardsHolder->Init(items);
  }

  using Self = CollectionCardsCollectScreenUIView;
  static constexpr MembersAfter<UIView, &Self::InitAnimation, &Self::CardsHolder, &Self::PackPieces, &Self::PackRarity,
                                &Self::Animation, &Self::Collect, &Self::IsNew, &Self::CardName, &Self::CardRarity,
                                &Self::CollectStateGroup, &Self::ProgressImage, &Self::AutoCollectSeconds>
      DeclareFields{};
};

namespace {

using PackScreen = CollectionCardsCollectScreenUIPresenter;

const Register<CollectionCardsInitAnimationHandlerMono, CollectionCardsCollectScreenUIView> classes;
const Services<PackScreen> services;

}  // namespace

// A pack that waits to be opened, with its picture. The picture is released together with this object. A pack without a
// picture can be opened as well.
class PackScreen::PackSpriteLoadHandle : public Service {
 public:
  // The player has the cards of the later packs already. Told apart now: completing the album takes duplicates away.
  PackSpriteLoadHandle(const PackResults::value_type& pack, std::span<const PackResults::value_type> later)
      : Pack(pack) {
    for (const Shared::CollectionItemData* item : *pack.Items) {
      std::ptrdiff_t copies = item->Collected.Value();
      for (const auto& next : later) copies -= std::ranges::count(*next.Items, item);
      Cards.push_back({item, copies > 1});
    }
  }

  const PackResults::value_type Pack;
  std::vector<DrawnCard> Cards;
  std::vector<Ref<Engine::Sprite>> LoadedSprites;
  CollectionItemRarity Rarity = CollectionItemRarity::Common;

  // Loads the picture. The load begins with the first call, and all calls wait for the same load.
  Awaiter<> WaitLoading() {
    if (!_load) _load = Load();
    return *_load;
  }

 private:
  Awaiter<> Load() {
    const auto look =
        co_await ViewDescriptionManager::GetViewDescription<CollectionItemsPackViewDescription>(Pack.Pack.Id());
    if (!look) co_return;
    Rarity = look->Rarity;
    std::vector<Awaiter<Engine::Sprite*>> loads;
    for (const SpriteReference& part : look->ImageParts) loads.push_back(_spriteLoader.LoadAssetAsync(part));
    for (const auto& load : loads) LoadedSprites.push_back(co_await load);
  }

  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
  std::optional<Awaiter<>> _load;
};

PackScreen::CollectionCardsCollectScreenUIPresenter(BlurController& blur, AudioManager& audio, ClientData& clientData,
                                                    CollectionsCollectService& collect, PopupManager& popups)
    : BlurSingletonUIPresenter(blur),
      _audioManager(audio),
      _clientData(clientData),
      _collectionsCollectService(collect),
      _popupManager(popups) {}

PackScreen::~CollectionCardsCollectScreenUIPresenter() {
  _autoCollect.Cancel();
}

// A pack whose screen is still loading is not opened any more.
void PackScreen::OnDispose() {
  OwnCoroutines().Abandon();
  BlurSingletonUIPresenter::OnDispose();
}

void PackScreen::Init(const PackResults& packs, std::function<void()> onAllOpened) {
  if (packs.empty()) return onAllOpened ? onAllOpened() : void();
  constexpr auto Cards = &PackResults::value_type::Items;
  for (Context& known : _contexts) {
    if (!std::ranges::equal(known.Packs, packs, {}, Cards, Cards)) continue;
    known.OnCollected = std::move(onAllOpened);
    return;
  }
  _contexts.push_back({packs, std::move(onAllOpened)});
  for (std::size_t i = 0; i < packs.size(); ++i)
    _packs.push_back(std::make_unique<PackSpriteLoadHandle>(packs[i], std::span(packs).subspan(i + 1)));
  Forget(_packs.front()->WaitLoading());
  constexpr int AfterAllOthers = 1000;
  _popupManager.AddRootPopup(
      std::make_unique<CollectionPackPopupExecutor>(*this, AfterAllOthers, PopupTriggerEvent::PathIdle));
}

Awaiter<> PackScreen::LoadNextPack() {
  if (!_isRunning && !_packs.empty()) Forget(Run());
  while (_isRunning && !ViewIsShowed().Value()) co_await Engine::NextFrame();
}

Awaiter<> PackScreen::Run() {
  _isRunning = true;
  Feedback().GlobalWidgetsFlag.AddUniqueFlag(_flag);
  Feedback().GlobalNotificationsFlag.AddUniqueFlag(_flag);
  // The reward of a trade has packs in it again.
  while (!_packs.empty()) {
    try {
      while (!_packs.empty()) co_await OpenNextPack();
      HideView(false);
      for (auto& reward : _collectionsCollectService.TakeRewards()) co_await ShowAlbumReward(std::move(reward));
    } catch (...) {
      Engine::Log::Exception(std::current_exception());
    }
  }
  if (ViewIsShowed().Value()) HideView(false);
  _currentPack.reset();
  Feedback().GlobalWidgetsFlag.RemoveFlag(_flag);
  Feedback().GlobalNotificationsFlag.RemoveFlag(_flag);
  _isRunning = false;
  for (const Context& context : std::exchange(_contexts, {})) {
    if (context.OnCollected) context.OnCollected();
  }
}

// Over when it has been collected, or the screen has been hidden.
Awaiter<> PackScreen::OpenNextPack() {
  std::unique_ptr<PackSpriteLoadHandle> pack = std::move(_packs.front());
  _packs.pop_front();
  co_await pack->WaitLoading();
  if (co_await CreateInstanceIfRequiredAsync()) {
    View()->InitPack(pack->LoadedSprites);
    View()->PackRarity->SetState(static_cast<int>(pack->Rarity));
    View()->InitCards(pack->Cards);
  }
  for (const DrawnCard& card : pack->Cards) _collectionsCollectService.Collect(card.Item->Description);
  _currentPack = std::move(pack);
  if (!_packs.empty()) Forget(_packs.front()->WaitLoading());

  ShowView();
  while (IsShowPending()) co_await Engine::NextFrame();
  if (!ViewIsShowed().Value()) co_return;
  Framework::Tasks playing;
  const Awaiter<> played = playing.Own(PlayPack());
  while (ViewIsShowed().Value() && View() && !played.IsCompleted()) co_await Engine::NextFrame();
  std::exchange(_autoCollect, {}).Cancel();
  if (played.IsCompleted()) played.GetResult();
}

void PackScreen::Subscribe() {
  OnClick(View()->Collect, [this] { _collectClicked = true; });
  Keep(View()->CardsHolder->CardSelected.Listen(On<&PackScreen::OnCardSelected>(this)));
  Keep(View()->CardsHolder->OnCardCollected.Listen(On<&PackScreen::PlaySound>(this)));
}

Awaiter<> PackScreen::PlayPack() {
  using DataBinding::AnimationExtension::PlayFromStart;
  const Ref<CollectionCardsCollectScreenUIView> view = View();
  const bool isAutoCollect = _clientData.IsAutoDiceRoll.Value();
  Framework::Tasks steps;
  _selectedCard = nullptr;
  _collectClicked = false;
  view->CollectStateGroup->SetState(isAutoCollect);
  view->ProgressImage->SetFillAmount(0);

  DataBinding::AnimationExtension::Reset(*view->Animation, "Title");
  PlayFromStart(*view->Animation, "Title");
  view->InitAnimation->HasBurst = false;
  PlayFromStart(*view->InitAnimation->Owner().Find<Engine::Animation>());
  co_await Engine::Until([view] { return view && view->InitAnimation->HasBurst; });

  PlayFromStart(*view->Animation, "Button");
  co_await steps.Own(view->CardsHolder->PlayCardsAnimation());
  if (isAutoCollect) {
    ProgressHelper::AutoCollect(
        view->ProgressImage, [this] { _collectClicked = true; }, view->AutoCollectSeconds, _autoCollect.Token());
  }
  co_await Engine::Until([this, view] { return view && _collectClicked; });

  if (isAutoCollect) ProgressHelper::Destroy();
  co_await Engine::Seconds(PlayFromStart(*view->Animation, "Collect"));
  if (view) co_await steps.Own(view->CardsHolder->CollectCards());
}

void PackScreen::OnCardSelected(CollectionCardsCardHolderMono& card) {
  View()->CardName->SetText(card.Face->CardName());
  if (std::exchange(_selectedCard, &card) == &card) return;
  View()->CardRarity->SetText(RarityLocalization::GetLocalization(card.ItemData->Description.Rarity));
  View()->IsNew->SetActive(!card.IsDuplicate);
  if (!_collectClicked) PlaySound();
}

void PackScreen::PlaySound() const {
  _audioManager.Play(AudioGroupType::UniversalReward,
                     _audioManager.References.UniversalRewardAudioDescription.CollectionCardHideSound);
}

}  // namespace Zendrik::Game
