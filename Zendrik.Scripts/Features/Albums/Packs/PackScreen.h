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

// Opens packs one after the other, and then shows the rewards of what their cards have completed. Packs that are handed
// in meanwhile join the run, and those whose giver never asks for them are opened when the board is next at rest.
class CollectionCardsCollectScreenUIPresenter : public BlurSingletonUIPresenter<CollectionCardsCollectScreenUIView>,
                                                public ICollectionPackScreen {
 public:
  CollectionCardsCollectScreenUIPresenter(BlurController& blur, AudioManager& audio, ClientData& clientData,
                                          CollectionsCollectService& collect, PopupManager& popups);
  ~CollectionCardsCollectScreenUIPresenter() override;

  void Init(const PackResults& packs, std::function<void()> onAllOpened) override;
  Awaiter<> LoadNextPack() override;
  void OnDispose() override;
  // Until the last reward has been shown.
  bool IsOpen() const override { return _isRunning; }
  // Collects the cards.
  void HandleBackButton() override { _collectClicked = true; }

 private:
  class PackSpriteLoadHandle;
  struct Context {
    PackResults Packs;
    std::function<void()> OnCollected;
  };

  void Subscribe() override;
  Awaiter<> Run();
  Awaiter<> OpenNextPack();
  Awaiter<> PlayPack();
  void OnCardSelected(CollectionCardsCardHolderMono& card);
  void PlaySound() const;

  AudioManager& _audioManager;
  ClientData& _clientData;
  CollectionsCollectService& _collectionsCollectService;
  PopupManager& _popupManager;

  std::vector<Context> _contexts;                            // of the run
  std::deque<std::unique_ptr<PackSpriteLoadHandle>> _packs;  // still to be shown
  std::unique_ptr<PackSpriteLoadHandle> _currentPack;
  const CollectionCardsCardHolderMono* _selectedCard = nullptr;
  bool _isRunning = false, _collectClicked = false;
  Shared::ConstFlag _flag{true};
  Framework::CancellationSource _autoCollect;
};

}  // namespace Zendrik::Game
