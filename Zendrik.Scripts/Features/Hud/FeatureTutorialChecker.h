#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/World/Cameras/IBlockCameraByStoryLineInfo.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

// The steps from which the player may do more.
struct TutorialStepAmountConfig : ViewDescription {
  static constexpr std::string_view TutorialStepAmountId = "TutorialStepAmountConfig";

  std::string CameraCanMoveTutorStep = "tutor_step_10";
  std::string LockNewLocationWidget = "tutor_step_65";

  using Self = TutorialStepAmountConfig;
  static constexpr Members<&Self::CameraCanMoveTutorStep, &Self::LockNewLocationWidget> DeclareFields;
};

// What the tutorial has let the player have so far. Until it has loaded which steps those are, everything is held back;
// a step or a story line that the configuration does not have holds nothing back.
class FeatureTutorialChecker final : public IBlockCameraByStoryLineInfo, public IAsyncStartable, public IDisposable {
 public:
  explicit FeatureTutorialChecker(Shared::IUser& user) : _user(user) {}

  bool CanShowNewLocationWidget() const;
  // The tutorial is at the very step that frees the camera.
  bool CheckTutorialOnCameraCanMoveStep() const;
  bool IsBlockedByStoryLine() const override;

  Awaiter<> StartAsync(CancellationToken token) override;
  void Dispose() override;

 private:
  bool IsCompleted(std::string_view step) const;

  Shared::IUser& _user;
  Engine::Ref<TutorialStepAmountConfig> _stepAmountConfig;
};

}  // namespace Zendrik::Game
