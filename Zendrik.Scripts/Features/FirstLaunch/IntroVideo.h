#pragma once

#include <optional>

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

// The film of the first launch. A double tap skips it.
//
//   intro.Show([&] { intro.Play(); });
//   co_await intro.WaitForEndOfVideo();
//   co_await intro.HideAfter(1.5f);
namespace Zendrik::Game {

struct IntroVideoModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, IsPlay;
  VoidCommandAsset EndedCommand;

  using Self = IntroVideoModel;
  static constexpr Members<&Self::IsActive, &Self::IsPlay, &Self::EndedCommand> DeclareFields;
};

class IntroVideoViewModel final : public SingletonViewModel<IntroVideoModel> {
 public:
  void Play();
  // A film that does not come counts as ended. Throws once it has ended.
  Awaiter<> WaitForEndOfVideo();
  // In whole seconds.
  Awaiter<> HideAfter(float seconds);

 private:
  bool HideOnBackButton() const override { return false; }
  void OnEnded();

  std::optional<Framework::Deferred<>> _ended{std::in_place};
  Subscription _endedCommand = Model().EndedCommand.Listen(On<&IntroVideoViewModel::OnEnded>(this));
};

}  // namespace Zendrik::Game
