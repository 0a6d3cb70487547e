#pragma once

#include <deque>

#include "Zendrik.Scripts/Features/Rewards/Screen/CollectionPackPopupExecutor.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Zendrik::Game {

class AudioManager;
class CollectionCardsCardHolderMono;
class CollectionsCollectService;
class PopupManager;
struct ClientData;
struct CollectionCardsCollectScreenUIView;

// The screen on which packs of cards are opened, one after the other. After the last one, the player sees the rewards
// for the collections that these cards have completed. Init only adds packs to the queue, and LoadNextPack opens them
// all. If nobody calls LoadNextPack, the packs are opened as soon as nothing else happens on the board.
class CollectionCardsCollectScreenUIPresenter : public BlurSingletonUIPresenter<CollectionCardsCollectScreenUIView>,
                                                public ICollectionPackScreen {
 public:
  CollectionCardsCollectScreenUIPresenter(BlurController& blur, AudioManager& audio, ClientData& clientData,
                                          CollectionsCollectService& collect, PopupManager& popups);
  ~CollectionCardsCollectScreenUIPresenter() override;

  void Init(const PackResults& packs, std::function<void()> onAllOpened) override;
  Awaiter<> LoadNextPack() override;
  void OnDispose() override;
  // Returns true from the first pack until the last reward has been shown.
  bool IsOpen() const override { return _isRunning; }
  void HandleBackButton() override { _collectClicked = true; }

 private:
  class PackSpriteLoadHandle;
  struct HandedOverPacks {
    PackResults Packs;
    std::function<void()> OnCollected;  // called when the player has opened all packs
  };

  void Subscribe() override;
  HandedOverPacks* FindKnown(const PackResults& packs);
  void AddToQueue(const PackResults& packs);
  void OpenWhenBoardIsIdle();
  Awaiter<> Run();
  Awaiter<> OpenQueue();
  void CallWhoeverHandedOverPacks();
  Awaiter<> OpenNextPack();
  void FillView(const PackSpriteLoadHandle& pack);
  Awaiter<> PlayWhileShown();
  Awaiter<> PlayPack();
  Awaiter<> PlayBurst();
  Awaiter<> WaitForCollect(bool isAutoCollect);
  void OnCardSelected(CollectionCardsCardHolderMono& card);
  void PlaySound() const;

  AudioManager& _audioManager;
  ClientData& _clientData;
  CollectionsCollectService& _collectionsCollectService;
  PopupManager& _popupManager;

  std::vector<HandedOverPacks> _handedOver;                  // those that are being opened, or wait for it
  std::deque<std::unique_ptr<PackSpriteLoadHandle>> _packs;  // those that haven't been shown yet
  std::unique_ptr<PackSpriteLoadHandle> _currentPack;        // the one on the screen; keeps its picture loaded
  const CollectionCardsCardHolderMono* _selectedCard = nullptr;
  bool _isRunning = false;        // packs are being opened, or the rewards for their cards are being shown
  bool _collectClicked = false;   // the cards can fly away: the player has pressed "Collect", or the countdown is over
  Shared::ConstFlag _flag{true};  // hides the widgets of the HUD and the notifications while packs are opened
  Framework::CancellationSource _autoCollect;
};

}  // namespace Zendrik::Game
