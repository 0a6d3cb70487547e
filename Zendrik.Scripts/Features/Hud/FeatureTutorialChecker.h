#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/World/Cameras/IBlockCameraByStoryLineInfo.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

struct TutorialStepAmountConfig : ViewDescription {
  static constexpr std::string_view TutorialStepAmountId = "TutorialStepAmountConfig";

  std::string CameraCanMoveTutorStep = "tutor_step_10";  // when it is completed, the player can move the camera
  std::string LockNewLocationWidget = "tutor_step_65";   // when it is completed, new locations are announced

  using Self = TutorialStepAmountConfig;
  static constexpr Members<&Self::CameraCanMoveTutorStep, &Self::LockNewLocationWidget> DeclareFields;
};

// Says what the tutorial already allows. Everything is forbidden until the TutorialStepAmountConfig has been loaded.
class FeatureTutorialChecker final : public IBlockCameraByStoryLineInfo, public IAsyncStartable, public IDisposable {
 public:
  explicit FeatureTutorialChecker(Shared::IUser& user) : _user(user) {}

  bool CanShowNewLocationWidget() const;
  // Returns true only while the tutorial is at the step after which the player can move the camera.
  bool CheckTutorialOnCameraCanMoveStep() const;
  // Returns true while the player can't move the camera.
  bool IsBlockedByStoryLine() const override;

  Awaiter<> StartAsync(CancellationToken token) override;
  void Dispose() override;

 private:
  bool IsCompleted(std::string_view step) const;

  Shared::IUser& _user;
  Engine::Ref<TutorialStepAmountConfig> _stepAmountConfig;
};

}  // namespace Zendrik::Game
