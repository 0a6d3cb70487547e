#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Tools/Random/Random.h"
#include "Zendrik.Scripts/Interface/Views/ViewModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Shared {
struct AirdropRewardVariant;
}

// In the arena stands a crate with a prize, for which the two players may fight. Over the crate, a reel with prizes
// spins, and stops at the prize that is in the crate. The rules have already chosen this prize.
namespace Zendrik::Game {

class AirdropRewardsRollerView;
class AudioManager;
struct PvpSceneProvider;

// A prize on the reel.
struct AirdropRewardViewModel {
  std::string Amount;  // empty for a pack of cards
  Ref<Engine::Sprite> Sprite;
};

// All prizes on the reel.
class AirdropRewardsRollerViewModel : public ViewModel<> {
 public:
  static constexpr std::size_t RewardsCount = 8;   // how many prizes are only for show
  static constexpr std::size_t SelectedIndex = 1;  // the place of the prize that the player can win; 0 is the top

  // Returns the prizes on the reel, from the top to the bottom. `selected` is the prize that the player can win, and
  // the others are random prizes from `airdrop`.
  static std::vector<const Shared::AirdropRewardVariant*> FillReel(const Shared::AirdropRewardsDescription& airdrop,
                                                                   const Shared::AirdropRewardVariant& selected,
                                                                   Tools::Random& random);

  explicit AirdropRewardsRollerViewModel(Shared::IUser& user);

  std::vector<AirdropRewardViewModel> Rewards;

  Awaiter<> LoadSprites();

 private:
  Shared::IUser& _user;
  std::vector<const Shared::AirdropRewardVariant*> _reel;
};

class AirdropRewardsRollerController : public IStateActivatable<PvpState> {
 public:
  AirdropRewardsRollerController(PvpSceneProvider& scene, Shared::IUser& user, AudioManager& audio);
  ~AirdropRewardsRollerController() override;

  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override;
  // Waits until the reel has stopped. Has to be called after the arena has opened.
  Awaiter<> RollReward(CancellationToken token);

 private:
  struct Factory;

  Shared::IUser& _user;
  AudioManager& _audio;
  std::unique_ptr<Factory> _factory;
  std::unique_ptr<AirdropRewardsRollerViewModel> _viewModel;
  std::unique_ptr<AirdropRewardsRollerView> _view;
};

}  // namespace Zendrik::Game
