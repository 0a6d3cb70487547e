#include "AssetManagement/AssetLoader.h"
#include "Engine/Frames/Time.h"
#include "Engine/Input/EventSystem.h"
#include "Engine/Log/Logger.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/TextChecks.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Avatars/StoryCharacterViewDescription.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/StoryLines/Bubble.h"
#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryLineViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUIPresenter.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"

// Speaking, pointing and shading. What these show stays until another command hides it.
namespace Zendrik::Game {
namespace {

struct BubbleStoryLineCommandScriptable : StoryLineCommandScriptable {
  enum class Kind { ShowBubble, CloseWindow };

  std::string TextLocalKey;  // the term without "Dialogs/"
  Kind WindowAction = Kind::ShowBubble;
  Vector2 AnchorPosition;
  std::string NpcId = "guide", Emotion = "empty";
  // An element of the window that it speaks of, if it does: it comes with that, and goes with it.
  std::string WindowId;
  bool FinishCommandByClick = false, CloseOnFinish = true, BlockUI = true;
  float AutoCloseTimeSec = -1;

  using Self = BubbleStoryLineCommandScriptable;
  static constexpr Members<&Self::TextLocalKey, &Self::WindowAction, &Self::AnchorPosition, &Self::NpcId,
                           &Self::Emotion, &Self::WindowId, &Self::FinishCommandByClick, &Self::CloseOnFinish,
                           &Self::BlockUI, &Self::AutoCloseTimeSec>
      DeclareFields{};

  bool ShowsTheWay() const override { return WindowId.empty(); }
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    auto& bubble = story.Resolve<StoryLineBubbleViewModel>();
    if (WindowAction == Kind::CloseWindow) co_return bubble.Hide();
    Ref<Engine::Rectangle> subject;
    const auto isOpen = [&] { return subject && subject->IsActiveInScene(); };
    const auto isClosed = [&] { return !WindowId.empty() && !isOpen(); };
    const double latest = Engine::Time::UnscaledNow() + SecondsToOpen;
    co_await WaitUntil([&] {
      subject = UIElementReferencesProvider::TryGetUiReferenceById(WindowId);
      return !isClosed() || Engine::Time::UnscaledNow() >= latest;
    });
    if (isClosed()) co_return;
    co_await story.ComeWithinReach(subject);
    // Before the bubble is ready: nothing may open in between and lie over it.
    const UiBlockController& lock = UiBlockController::Instance();
    const bool unblocks = FinishCommandByClick && BlockUI && !lock.IsActive();
    if (unblocks) story.HoldInterface(false);
    co_await story.Own(PrepareBubble(story, subject));

    const InputService& input = story.Resolve<InputService>();
    // While a popup shows, the bubble is not seen, and the finger is the popup's.
    const auto isTouched = [&] { return input.IsTouching() && !lock.IsSuspended; };
    // Who has the dice roll by themselves already need not be told how.
    const auto isHeeded = [&] {
      const auto* const dice = story.TryResolve<IDiceRollProvider>();
      return AutoCloseTimeSec > 0 && dice && dice->IsExecuting() && story.Resolve<ClientData>().IsAutoDiceRoll.Value();
    };
    co_await WaitUntil([&] { return !input.IsTouching() || isHeeded(); });
    co_await WaitUntil([&] {
      if (isTouched() || isClosed()) bubble.FinishAnimation();
      return bubble.IsAnimationFinished();
    });
    // Who is interrupted may just be tapping on something else.
    co_await Engine::Seconds(unblocks ? 0.7 : 0.2);
    double left = AutoCloseTimeSec;
    const auto isTimeUp = [&] { return AutoCloseTimeSec > 0 && left <= 0; };
    co_await WaitUntil([&] {
      if (!lock.IsSuspended) left -= Engine::Time::UnscaledDelta();
      return !FinishCommandByClick || isTouched() || isHeeded() || isTimeUp() || isClosed();
    });
    // A tap that was meant to send it away may come too late.
    if (isTimeUp() && !isTouched()) Engine::EventSystem::PassOverPresses();
    if (unblocks) story.ReleaseInterface();
    if (CloseOnFinish || isClosed()) bubble.Hide();
  }

  Awaiter<> PrepareBubble(StoryResolver& story, Ref<Engine::Rectangle> subject) {
    using Engine::Localization;
    const auto speaker = co_await ViewDescriptionManager::RequireViewDescription<StoryCharacterViewDescription>(NpcId);
    StoryLineBubbleViewModel::BubbleData data;
    data.IsNpc = speaker->IsNpc;
    data.Portrait = co_await _icons.LoadAssetAsync(speaker->CharacterIcon);
    if (const SpriteReference* icon = speaker->TryGetEmotion(Emotion))
      data.Emotion = co_await _icons.LoadAssetAsync(*icon);
    if (!speaker->LocalizeNameKey.empty()) data.Name = Localization::Translate(speaker->LocalizeNameKey);
    if (!TextLocalKey.empty()) {
      // The bubble shows pictures, and a name is only ever text.
      const auto plain = [](const std::optional<std::string>& name) {
        return TextHelper::StringReplace(name.value_or(""), "<");
      };
      const std::string name = plain(story.User().Name().Value());
      const std::string raided = plain(story.Resolve<ClientData>().CachedRaidedUserName);
      data.Text = Localization::Translate("Dialogs/" + TextLocalKey, {{"NAME", name}, {"RAID_NAME", raided}});
    }
    data.Key = TextLocalKey;
    data.Position = AnchorPosition;
    data.WaitsForTap = FinishCommandByClick;
    data.Subject = subject;
    story.Resolve<StoryLineBubbleViewModel>().Say(std::move(data));
  }

  static constexpr double SecondsToOpen = 5;

  AssetManagement::AssetLoader<Engine::Sprite> _icons;
};

struct CursorCommandScriptable : StoryLineCommandScriptable {
  enum class Kind { ShowCursor, CloseWindow };

  std::string UiElementId;  // without one, the hand is put at AnchorPosition
  Kind Action = Kind::ShowCursor;
  Vector2 AnchorPosition, Offset;
  bool AwaitElement = false;
  FingerPositionType FingerState = FingerPositionType::UpDown;

  using Self = CursorCommandScriptable;
  static constexpr Members<&Self::UiElementId, &Self::Action, &Self::AnchorPosition, &Self::Offset, &Self::AwaitElement,
                           &Self::FingerState>
      DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    auto& hand = story.Resolve<StoryLineFistViewModel>();
    if (Action == Kind::CloseWindow) co_return hand.Hide();
    co_await hand.CreateInstanceIfRequiredAsync();
    hand.Model().FingerState.SetValue(static_cast<int>(FingerState));
    hand.Hide();
    co_await Engine::NextFrame();
    if (UiElementId.empty()) {
      hand.PointAt(AnchorPosition);
    } else if (const Ref<Engine::Rectangle> element = co_await GetReferenceById(story, UiElementId, AwaitElement)) {
      co_await story.ComeWithinReach(element);
      if (!element) co_return;
      hand.PointAt(*element, Offset);
    } else {
      co_return Engine::Logger::LogError("Not Found UI element " + UiElementId);
    }
    hand.Show();
  }
};

struct ShowTutorialFrameStoryLineCommandScriptable : StoryLineCommandScriptable {
  std::string UiReferenceId;
  Vector2 Margin{32, 32}, Shift;
  Ref<Engine::Sprite> MaskSprite;
  using Self = ShowTutorialFrameStoryLineCommandScriptable;
  static constexpr Members<&Self::UiReferenceId, &Self::Margin, &Self::Shift, &Self::MaskSprite> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<Engine::Rectangle> element = co_await UIElementReferencesProvider::GetUiReferenceById(UiReferenceId);
    if (!element) {
      co_return Engine::Logger::LogError("Target ui reference with id '" + UiReferenceId +
                                         "' for tutorial frame not found");
    }
    co_await story.ComeWithinReach(element);
    co_await ShowFrame(story, element, MaskSprite, Shift, Margin);
  }
};

struct HideTutorialFrameStoryLineCommandScriptable : InstantStoryCommand {
  void Do(StoryResolver& story) override { story.Resolve<TutorialFrameViewModel>().Hide(); }
};

struct ShowTutorialFadeStoryLineCommandScriptable : InstantStoryCommand {
  void Do(StoryResolver& story) override { story.Resolve<TutorialFadeViewModel>().Show(); }
};

struct HideTutorialFadeStoryLineCommandScriptable : InstantStoryCommand {
  void Do(StoryResolver& story) override { story.Resolve<TutorialFadeViewModel>().Hide(); }
};

struct WaitFadeEndCommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto* const fader = story.TryResolve<ScreenFaderUIPresenter>();
    co_await WaitUntil([&] { return !fader || fader->FadeIsComplete(); });
  }
};

const Register<BubbleStoryLineCommandScriptable, CursorCommandScriptable, ShowTutorialFrameStoryLineCommandScriptable,
               HideTutorialFrameStoryLineCommandScriptable, ShowTutorialFadeStoryLineCommandScriptable,
               HideTutorialFadeStoryLineCommandScriptable, WaitFadeEndCommandScriptable>
    classes;

}  // namespace
}  // namespace Zendrik::Game
