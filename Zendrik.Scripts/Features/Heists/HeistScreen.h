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

// A cell of the grid, or a slot of an award. Its clips are "Open", "Match" and "Dim", and begin where it is closed,
// open and open.
struct HeistCardView : Engine::Component {
  Ref<Engine::Image> Icon;

  Engine::Animation& Animation() const;
  void Open(const Ref<Engine::Sprite>& icon, bool immediately) const;

  static constexpr Members<&HeistCardView::Icon> DeclareFields{};
};

// What a kind of heist is worth, and how many of its cards are found. Its clips are "Found" and "Match".
struct AwardView : Engine::Component {
  std::string ItemsType;
  Ref<Engine::Text> Amount;
  Ref<AttackBetView> Bet;
  std::vector<Ref<HeistCardView>> Slots;

  static constexpr Members<&AwardView::ItemsType, &AwardView::Amount, &AwardView::Bet, &AwardView::Slots>
      DeclareFields{};
};

struct HeistScreenView : UIView {
  Ref<TargetPanelView> Target;
  std::vector<Ref<AwardView>> Awards;
  Ref<Engine::Object> Cells;  // its children, each a button
  Ref<Engine::Object> Hint, Result, Devastated;
  Ref<Engine::Text> Loot;
  Ref<Engine::Button> Collect;
  Ref<Engine::Image> AutoCollectProgress;
  float AutoCollectSeconds = ProgressHelper::SecondsToRead;

  static void DeclareFields(Framework::Fields<HeistScreenView> fields);
};

struct HeistModel {
  std::string Id;  // tells it from every other heist of any player
  TargetModel Target;
  std::string AwardItemId;
  int Clicks = 0;
  bool IsDevastated = false;
  std::map<std::string, std::int64_t> HeistRewardAmounts;  // by kind, with the bet
};

// The player opens cells until three cards match, and collects. Its view is loaded by one of two templates' names.
class HeistScreenPresenter : public BlurSingletonUIPresenter<HeistScreenView> {
 public:
  enum class StateType { Close, Heist, HeistDone };

  HeistScreenPresenter(BlurController& blur, AudioManager& audio, ClientData& clientData)
      : BlurSingletonUIPresenter(blur), _audio(audio), _clientData(clientData) {}

  // Each once, in this order.
  Framework::Event<> MatchCompleted, Collected;

  StateType State() const { return _state; }
  // With a view that is new, before it is shown.
  Awaiter<> Init(HeistModel model);

  void HandleBackButton() override { Collect(); }

 private:
  void Subscribe() override;
  void Unsubscribe() override;
  HeistCardView& Cell(int index) const;
  AwardView& AwardOf(const std::string& kind) const;
  void ShowCard(int cell, bool immediately);
  void OnCellClick(int cell);
  void Collect();
  Awaiter<> CountBetIn();
  Awaiter<> Complete();

  AudioManager& _audio;
  ClientData& _clientData;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::map<std::string, Ref<Engine::Sprite>> _icons;
  std::map<std::string, std::size_t> _found;
  HeistModel _model;
  std::optional<HeistCards> _cards;
  StateType _state = StateType::Close;
  bool _canCollect = false;
  Framework::CancellationSource _autoCollect;
};

}  // namespace Zendrik::Game
