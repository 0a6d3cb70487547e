#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Tools/Random/Random.h"
#include "Zendrik.Scripts/Interface/Views/ViewModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Shared {
struct AirdropRewardVariant;
}

// The reel over the crate, which spins and stops on what the encounter is about. It only shows: the rules know the
// prize.
namespace Zendrik::Game {

class AirdropRewardsRollerView;
class AudioManager;
struct PvpSceneProvider;

struct AirdropRewardViewModel {
  std::int64_t Amount;
  std::string CounterId;
  Ref<Engine::Sprite> Sprite = {};
};

class AirdropRewardsRollerViewModel : public ViewModel<> {
 public:
  static constexpr std::size_t RewardsCount = 8;  // of decoys
  static constexpr std::size_t SelectedIndex = 1;

  // From the top. No two neighbours are alike where the airdrop has enough of each type.
  static std::vector<const Shared::AirdropRewardVariant*> FillReel(const Shared::AirdropRewardsDescription& airdrop,
                                                                   const Shared::AirdropRewardVariant& selected,
                                                                   Tools::Random& random);

  explicit AirdropRewardsRollerViewModel(Shared::IUser& user);

  std::vector<AirdropRewardViewModel> Rewards;

  Awaiter<> LoadSprites();
};

class AirdropRewardsRollerController : public IStateActivatable<PvpState> {
 public:
  AirdropRewardsRollerController(PvpSceneProvider& scene, Shared::IUser& user, AudioManager& audio);
  ~AirdropRewardsRollerController() override;

  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override;
  // Once the state is active. Without a reel it is over at once.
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
