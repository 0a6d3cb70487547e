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

// The pack's animation calls PackShake and PackExplosion.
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

// A part of the pack's picture, such as its seal. Each kind of pack has its own sprite for this part.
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

  // `sprites` has the pieces of the pack's picture, in any order.
  void InitPack(const std::vector<Ref<Engine::Sprite>>& sprites) const {
    for (const PackPiecesPair& piece : PackPieces) {
      const auto found = std::ranges::find_if(sprites, [&](const auto& sprite) {
        return sprite && sprite->Name().find(piece.PieceImageName) != std::string::npos;
      });
      if (found == sprites.end()) {
        Engine::Logger::LogWarning("Cannot init pack with sprite that contains " + piece.PieceImageName + " in name!");
        return;
      }
      piece.PackPieceImage->SetSprite(*found);
    }
  }

  // The last card is seen first, so it has to be the rarest.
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

// A pack that waits to be opened, with its picture. The picture is released together with this object.
class PackScreen::PackSpriteLoadHandle : public Service {
 public:
  // Finds out which cards of the pack are duplicates: the player has more than one copy of them. This can't wait until
  // the pack is opened: if an earlier pack completes an album, the duplicates are traded at once, and can't be counted
  // any more. `later` are the packs that are opened after this one.
  PackSpriteLoadHandle(const PackResults::value_type& pack, std::span<const PackResults::value_type> later)
      : Pack(pack) {
    for (const Shared::CollectionItemData* item : *pack.Items) {
      // The player got the cards of all packs before the first one is opened here. So Collected also counts the copies
      // from the later packs, which must be left out. Those from this pack count: if it contains a new card twice, both
      // copies are duplicates.
      std::ptrdiff_t copies = item->Collected.Value();
      for (const auto& next : later) copies -= std::ranges::count(*next.Items, item);
      const bool isDuplicate = copies > 1;
      Cards.push_back({item, isDuplicate});
    }
  }

  const PackResults::value_type Pack;
  std::vector<DrawnCard> Cards;
  std::vector<Ref<Engine::Sprite>> LoadedSprites;
  CollectionItemRarity Rarity = CollectionItemRarity::Common;

  Awaiter<> WaitLoading() {
    if (!_load) _load = Load();
    return *_load;
  }

 private:
  Awaiter<> Load() {
    const auto look =
        co_await ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionItemsPackViewDescription>(Pack.Pack.Id());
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

// If the screen is still being loaded, it doesn't open its pack any more.
void PackScreen::OnDispose() {
  OwnCoroutines().Abandon();
  BlurSingletonUIPresenter::OnDispose();
}

void PackScreen::Init(const PackResults& packs, std::function<void()> onAllOpened) {
  if (packs.empty()) {
    if (onAllOpened) onAllOpened();
    return;
  }

  // Some screens call this function twice with the same packs.
  if (HandedOverPacks* const known = FindKnown(packs)) {
    known->OnCollected = std::move(onAllOpened);
    return;
  }

  _handedOver.push_back({packs, std::move(onAllOpened)});  // Run calls the function when it has opened all packs
  AddToQueue(packs);
  OpenWhenBoardIsIdle();  // unless LoadNextPack is called before, which opens the packs at once
}

// Returns what an earlier call of Init has stored about these packs.
PackScreen::HandedOverPacks* PackScreen::FindKnown(const PackResults& packs) {
  // Two packs are the same if they point to the same list of cards (Items). A copy of a pack still points to the list
  // of the original.
  const auto isSamePack = [](const auto& a, const auto& b) { return a.Items == b.Items; };
  for (HandedOverPacks& known : _handedOver) {
    if (std::ranges::equal(known.Packs, packs, isSamePack)) return &known;
  }
  return nullptr;
}

void PackScreen::AddToQueue(const PackResults& packs) {
  for (std::size_t i = 0; i < packs.size(); ++i) {
    // If two packs contain the same new card, it is new in the first pack, and a duplicate in the second. But the
    // player owns both copies already. So when a pack counts the player's copies, it leaves out those from later packs.
    const auto laterPacks = std::span(packs).subspan(i + 1);
    _packs.push_back(std::make_unique<PackSpriteLoadHandle>(packs[i], laterPacks));
  }
  Forget(_packs.front()->WaitLoading());  // begins to load the picture of the pack that is opened next
}

void PackScreen::OpenWhenBoardIsIdle() {
  constexpr int afterAllOthers = 1000;  // popups with lower numbers come first
  _popupManager.AddRootPopup(
      std::make_unique<CollectionPackPopupExecutor>(*this, afterAllOthers, PopupTriggerEvent::PathIdle));
}

// Opens all packs in the queue, not just the next one.
Awaiter<> PackScreen::LoadNextPack() {
  if (!_isRunning && !_packs.empty()) Forget(Run());
  while (_isRunning && !ViewIsShowed().Value()) co_await Engine::NextFrame();
}

// Opens all packs, and shows the rewards for what their cards have completed.
Awaiter<> PackScreen::Run() {
  _isRunning = true;

  // As long as _flag is set, no notification and no other panel comes up.
  Feedback().GlobalWidgetsFlag.AddUniqueFlag(_flag);
  Feedback().GlobalNotificationsFlag.AddUniqueFlag(_flag);

  // One of the rewards may be a lunch box with more packs. These are then in the queue (_packs), and are opened too.
  while (!_packs.empty()) {
    try {
      co_await OpenQueue();
    } catch (...) {
      // A pack or a reward that can't be shown must not hold up the others.
      Engine::Log::Exception(std::current_exception());
    }
  }

  if (ViewIsShowed().Value()) HideView(/*useAnimation=*/false);
  _currentPack.reset();
  Feedback().GlobalWidgetsFlag.RemoveFlag(_flag);
  Feedback().GlobalNotificationsFlag.RemoveFlag(_flag);
  _isRunning = false;
  CallWhoeverHandedOverPacks();
}

void PackScreen::CallWhoeverHandedOverPacks() {
  // Empty _handedOver before the functions are called, because they may hand over new packs, which are stored there.
  for (const HandedOverPacks& packs : std::exchange(_handedOver, {})) {
    if (packs.OnCollected) packs.OnCollected();
  }
}

// The rewards are for the collections and albums that the cards have completed.
Awaiter<> PackScreen::OpenQueue() {
  while (!_packs.empty()) co_await OpenNextPack();
  HideView(/*useAnimation=*/false);
  for (auto& reward : _collectionsCollectService.TakeRewards()) co_await ShowAlbumReward(std::move(reward));
}

Awaiter<> PackScreen::OpenNextPack() {
  std::unique_ptr<PackSpriteLoadHandle> pack = std::move(_packs.front());
  _packs.pop_front();
  co_await pack->WaitLoading();
  const bool hasView = co_await CreateInstanceIfRequiredAsync();
  if (hasView) FillView(*pack);

  // If these cards complete a collection, the player gets its reward now, even if the screen can't be shown. OpenQueue
  // shows the rewards later.
  for (const DrawnCard& card : pack->Cards) _collectionsCollectService.Collect(card.Item->Description);

  _currentPack = std::move(pack);
  if (!_packs.empty()) Forget(_packs.front()->WaitLoading());  // so that the next pack can be shown without a wait

  ShowView();  // logs an error if the screen couldn't be loaded
  while (IsShowPending()) co_await Engine::NextFrame();
  const bool isShown = ViewIsShowed().Value();  // false if the screen couldn't be loaded, or was hidden again
  if (isShown) co_await PlayWhileShown();
}

void PackScreen::FillView(const PackSpriteLoadHandle& pack) {
  View()->InitPack(pack.LoadedSprites);
  View()->PackRarity->SetState(static_cast<int>(pack.Rarity));
  View()->InitCards(pack.Cards);
}

// Completes when the player has collected the cards, or when the screen is hidden.
Awaiter<> PackScreen::PlayWhileShown() {
  Framework::Tasks playing;  // stops PlayPack at the end of this function
  const Awaiter<> played = playing.Own(PlayPack());
  while (ViewIsShowed().Value() && View() && !played.IsCompleted()) co_await Engine::NextFrame();
  std::exchange(_autoCollect, {}).Cancel();      // the countdown that collects the cards during auto roll
  if (played.IsCompleted()) played.GetResult();  // throws the error if PlayPack has failed
}

void PackScreen::Subscribe() {
  OnClick(View()->Collect, [this] { _collectClicked = true; });  // PlayPack waits for it
  Keep(View()->CardsHolder->CardSelected.Listen(On<&PackScreen::OnCardSelected>(this)));
  Keep(View()->CardsHolder->OnCardCollected.Listen(On<&PackScreen::PlaySound>(this)));
}

// If the screen is hidden or destroyed meanwhile, PlayWhileShown stops this function.
Awaiter<> PackScreen::PlayPack() {
  using DataBinding::AnimationExtension::PlayFromStart;
  const Ref<CollectionCardsCollectScreenUIView> view = View();
  Framework::Tasks steps;  // stops the step that is being played if this function is stopped
  _selectedCard = nullptr;
  _collectClicked = false;

  const bool isAutoCollect = _clientData.IsAutoDiceRoll.Value();  // a countdown then collects the cards
  view->CollectStateGroup->SetState(isAutoCollect);
  view->ProgressImage->SetFillAmount(0);

  co_await steps.Own(PlayBurst());
  PlayFromStart(*view->Animation, "Button");  // lets the button "Collect" appear
  co_await steps.Own(view->CardsHolder->PlayCardsAnimation());
  co_await steps.Own(WaitForCollect(isAutoCollect));

  // The cards fly away. WaitForCollect only completes while the screen exists, but this wait also does so if the screen
  // has just been destroyed, before PlayWhileShown stops this function.
  co_await Engine::Seconds(PlayFromStart(*view->Animation, "Collect"));
  if (!view) co_return;
  co_await steps.Own(view->CardsHolder->CollectCards());
}

Awaiter<> PackScreen::PlayBurst() {
  const Ref<CollectionCardsCollectScreenUIView> view = View();
  DataBinding::AnimationExtension::Reset(*view->Animation, "Title");  // stops the clips of the previous pack
  DataBinding::AnimationExtension::PlayFromStart(*view->Animation, "Title");

  // The animation sets HasBurst to true when the pack bursts. If the screen is destroyed before that, PlayWhileShown
  // stops this function.
  view->InitAnimation->HasBurst = false;
  DataBinding::AnimationExtension::PlayFromStart(*view->InitAnimation->Owner().Find<Engine::Animation>());
  co_await Engine::Until([view] { return view && view->InitAnimation->HasBurst; });
}

// During auto roll (`isAutoCollect`), a countdown presses the button "Collect" for the player.
Awaiter<> PackScreen::WaitForCollect(bool isAutoCollect) {
  const Ref<CollectionCardsCollectScreenUIView> view = View();
  if (isAutoCollect) {
    ProgressHelper::AutoCollect(
        view->ProgressImage, [this] { _collectClicked = true; }, view->AutoCollectSeconds, _autoCollect.Token());
  }

  // If the screen is destroyed meanwhile, PlayWhileShown stops this function.
  co_await Engine::Until([this, view] { return view && _collectClicked; });
  if (isAutoCollect) ProgressHelper::Destroy();  // the player may have pressed the button before the countdown was over
}

// Called in each frame in which the cards move, with the card in the middle of the row.
void PackScreen::OnCardSelected(CollectionCardsCardHolderMono& card) {
  View()->CardName->SetText(card.Face->CardName());  // each time, because the name may have been loaded only now

  const bool isSameCard = _selectedCard == &card;
  _selectedCard = &card;
  if (isSameCard) return;
  View()->CardRarity->SetText(RarityLocalization::GetLocalization(card.ItemData->Description.Rarity));
  View()->IsNew->SetActive(!card.IsDuplicate);

  // When the player collects the cards, OnCardCollected already plays this sound for each card that flies away.
  const bool areCardsFlyingAway = _collectClicked;
  if (!areCardsFlyingAway) PlaySound();
}

// Plays the sound for a card that comes to the middle of the row, or flies away.
void PackScreen::PlaySound() const {
  _audioManager.Play(AudioGroupType::UniversalReward,
                     _audioManager.References.UniversalRewardAudioDescription.CollectionCardHideSound);
}

}  // namespace Zendrik::Game
