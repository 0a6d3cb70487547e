#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Button.h"
#include "Zendrik.Scripts/Features/Heists/HeistCards.h"
#include "Zendrik.Scripts/Features/Raids/TargetPanel.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

namespace Zendrik::Game {

class AudioManager;
struct ClientData;

// A card that the player finds in a heist. It is shown twice: in its cell of the grid, and in the row of the cards of
// its kind. The clip "Open" shows the icon. In the grid, "Match" shows that the card has won, and "Dim" fades it.
struct HeistCardView : Engine::Component {
  Ref<Engine::Image> Icon;

  Engine::Animation& Animation() const;
  void Open(const Ref<Engine::Sprite>& icon, bool immediately) const;

  static constexpr Members<&HeistCardView::Icon> DeclareFields{};
};

// Shows how much one kind of card is worth, and how many of them have been found. The clip "Found" is played for each
// card, and "Match" when this kind has won.
struct AwardView : Engine::Component {
  std::string ItemsType;  // the kind of card
  Ref<Engine::Text> Amount;
  Ref<AttackBetView> Bet;
  std::vector<Ref<HeistCardView>> Slots;  // a place for each of the three cards

  static constexpr Members<&AwardView::ItemsType, &AwardView::Amount, &AwardView::Bet, &AwardView::Slots>
      DeclareFields{};
};

struct HeistScreenView : UIView {
  Ref<TargetPanelView> Target;  // who is robbed
  std::vector<Ref<AwardView>> Awards;
  Ref<Engine::Object> Cells;                     // its children are the cells, and each is a button
  Ref<Engine::Object> Hint, Result, Devastated;  // `Devastated` is shown if the target loses twice as much
  Ref<Engine::Text> Loot;                        // how much the player gets
  Ref<Engine::Button> Collect;
  Ref<Engine::Image> AutoCollectProgress;
  float AutoCollectSeconds = ProgressHelper::SecondsToRead;

  static void DeclareFields(Framework::Fields<HeistScreenView> fields);
};

struct HeistModel {
  std::string Id;  // different for each heist
  TargetModel Target;
  std::string AwardItemId;  // the kind of card that wins
  int Clicks = 0;           // how many cells the player opens until this kind wins
  bool IsDevastated = false;
  std::map<std::string, std::int64_t> HeistRewardAmounts;  // how many supplies each kind is worth, including the bet
};

// There are two templates for this screen, one of which is for mega heists.
class HeistScreenPresenter : public BlurSingletonUIPresenter<HeistScreenView> {
 public:
  enum class StateType { Close, Heist, HeistDone };

  HeistScreenPresenter(BlurController& blur, AudioManager& audio, ClientData& clientData)
      : BlurSingletonUIPresenter(blur), _audio(audio), _clientData(clientData) {}

  Framework::Event<> MatchCompleted, Collected;

  StateType State() const { return _state; }
  // Has to be called for each heist, after the screen's template has been loaded and before the screen is shown.
  Awaiter<> Init(HeistModel model);

  void HandleBackButton() override { Collect(); }

 private:
  void Subscribe() override;
  void ShowTargetAndAwards();
  void Unsubscribe() override;
  HeistCardView& Cell(int index) const;
  AwardView& AwardOf(const std::string& kind) const;
  void ShowCard(int cell, bool immediately);
  void OnCellClick(int cell);
  void Collect();
  Awaiter<> CountBetIn();
  void ShowWorth(const AwardView& award, float shareOfBet);
  Awaiter<> Complete();
  void RevealCells();
  void ShowLoot();
  void CollectSoon();

  AudioManager& _audio;
  ClientData& _clientData;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::map<std::string, Ref<Engine::Sprite>> _icons;  // by kind
  std::map<std::string, std::size_t> _found;          // how many cards the player has found of each kind
  HeistModel _model;
  std::optional<HeistCards> _cards;
  StateType _state = StateType::Close;
  bool _canCollect = false;
  Framework::CancellationSource _autoCollect;
};

}  // namespace Zendrik::Game
