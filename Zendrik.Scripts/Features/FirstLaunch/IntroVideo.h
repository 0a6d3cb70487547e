#pragma once

#include <optional>

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

// The film that a new player sees. A double tap skips it.
//
//   const Awaiter<> ended = intro.WaitForEndOfVideo();
//   intro.Show([&] { intro.Play(); });
//   co_await ended;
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
  // Call this before Play, because a film that can't be played ends at once. After the end, throws an
  // InvalidOperationError.
  Awaiter<> WaitForEndOfVideo();
  // The time is rounded to whole seconds.
  Awaiter<> HideAfter(float seconds);

 private:
  bool HideOnBackButton() const override { return false; }
  void OnEnded();

  std::optional<Framework::Deferred<>> _ended{std::in_place};
  Subscription _endedCommand = Model().EndedCommand.Listen(On<&IntroVideoViewModel::OnEnded>(this));
};

}  // namespace Zendrik::Game
