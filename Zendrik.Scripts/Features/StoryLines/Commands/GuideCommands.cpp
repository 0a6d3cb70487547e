#include "AssetManagement/AssetLoader.h"
#include "Engine/Frames/Time.h"
#include "Engine/Log/Logger.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/TextChecks.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Avatars/StoryCharacterViewDescription.h"
#include "Zendrik.Scripts/Features/StoryLines/Bubble.h"
#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"
#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUIPresenter.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"

// These commands of the story lines let a character speak, point at something with a hand or a frame, or darken the
// screen. The hand, the frame and the shade stay until another command hides them.
namespace Zendrik::Game {
namespace {

struct BubbleStoryLineCommandScriptable : StoryLineCommandScriptable {
  enum class Kind { ShowBubble, CloseWindow };

  std::string TextLocalKey;  // key of the text, without "Dialogs/" in front
  Kind WindowAction = Kind::ShowBubble;
  Vector2 AnchorPosition;
  std::string NpcId = "guide", Emotion = "empty";
  bool FinishCommandByClick = false, CloseOnFinish = true, BlockUI = true;
  float AutoCloseTimeSec = -1;  // below 0, only a tap closes the bubble

  using Self = BubbleStoryLineCommandScriptable;
  static constexpr Members<&Self::TextLocalKey, &Self::WindowAction, &Self::AnchorPosition, &Self::NpcId,
                           &Self::Emotion, &Self::FinishCommandByClick, &Self::CloseOnFinish, &Self::BlockUI,
                           &Self::AutoCloseTimeSec>
      DeclareFields{};

  // Lets a character say something in the speech bubble, and waits until the whole text is shown.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    auto& bubble = story.Resolve<StoryLineBubbleViewModel>();
    if (WindowAction == Kind::CloseWindow) {
      bubble.Hide();
      co_return;
    }

    // If the story's step ends early, RunDuringStep stops the coroutine that it gets. WaitForClosingTap isn't one.
    co_await story.RunDuringStep(PrepareBubble(story));  // opens the bubble

    // Without the lock, the tap might also press a button.
    const bool isAlreadyLocked = UiBlockController::Instance().IsActive();
    const bool needsLock = FinishCommandByClick && BlockUI && !isAlreadyLocked;
    if (needsLock) story.LockScreen(/*withBackKey=*/false);

    const InputService& input = story.Resolve<InputService>();
    co_await story.RunDuringStep(WaitForText(bubble, input));
    if (FinishCommandByClick) co_await WaitForClosingTap(input);

    if (needsLock) story.UnlockScreen();
    if (CloseOnFinish) bubble.Hide();
  }

  // The text appears with an animation, which the player can skip by a tap.
  static Awaiter<> WaitForText(StoryLineBubbleViewModel& bubble, const InputService& input) {
    co_await WaitUntil([&] { return !input.IsTouching(); });  // a finger from before doesn't skip the animation
    co_await WaitUntil([&] {
      if (IsTapped(input)) bubble.FinishAnimation();
      return bubble.IsAnimationFinished();
    });
    // Give the player a moment to lift the finger. Otherwise, the same tap would also close the bubble.
    co_await Engine::Seconds(0.2);
  }

  Awaiter<> WaitForClosingTap(const InputService& input) const {
    const double end = Engine::Time::UnscaledNow() + AutoCloseTimeSec;
    return WaitUntil([this, &input, end] {
      const bool isTimeUp = AutoCloseTimeSec > 0 && Engine::Time::UnscaledNow() > end;
      return isTimeUp || IsTapped(input);
    });
  }

  // While a popup is shown (IsSuspended), a tap is meant for the popup, and not for the bubble.
  static bool IsTapped(const InputService& input) {
    return input.IsTouching() && !UiBlockController::Instance().IsSuspended;
  }

  Awaiter<> PrepareBubble(StoryResolver& story) {
    using Engine::Localization;
    const auto speaker = co_await ViewDescriptionManager::GetViewDescription<StoryCharacterViewDescription>(NpcId);
    StoryLineBubbleViewModel::BubbleData data;
    data.IsNpc = speaker->IsNpc;
    data.Portrait = co_await _icons.LoadAssetAsync(speaker->CharacterIcon);
    const SpriteReference* const emotion = speaker->TryGetEmotion(Emotion);
    if (emotion) data.Emotion = co_await _icons.LoadAssetAsync(*emotion);
    if (!speaker->LocalizeNameKey.empty()) data.Name = Localization::Translate(speaker->LocalizeNameKey);

    if (!TextLocalKey.empty()) data.Text = TranslatedText(story);
    data.Key = TextLocalKey;  // the analytics get this key instead of the translated text
    data.Position = AnchorPosition;
    data.WaitsForTap = FinishCommandByClick;
    story.Resolve<StoryLineBubbleViewModel>().Say(std::move(data));
  }

  std::string TranslatedText(const StoryResolver& story) const {
    // Texts in the bubble may contain tags, such as "<b>". Players choose their names themselves, so "<" is removed
    // from the names.
    const auto withoutTags = [](const std::optional<std::string>& name) {
      return TextHelper::StringReplace(name.value_or(""), "<");
    };
    const std::string name = withoutTags(story.User().Name().Value());
    const std::string raidedName = withoutTags(story.Resolve<ClientData>().CachedRaidedUserName);
    return Engine::Localization::Translate("Dialogs/" + TextLocalKey, {{"NAME", name}, {"RAID_NAME", raidedName}});
  }

  AssetManagement::AssetLoader<Engine::Sprite> _icons;
};

struct CursorCommandScriptable : StoryLineCommandScriptable {
  enum class Kind { ShowCursor, CloseWindow };

  std::string UiElementId;  // if it is empty, the hand is placed at AnchorPosition
  Kind Action = Kind::ShowCursor;
  Vector2 AnchorPosition, Offset;
  bool AwaitElement = false;
  FingerPositionType FingerState = FingerPositionType::UpDown;

  using Self = CursorCommandScriptable;
  static constexpr Members<&Self::UiElementId, &Self::Action, &Self::AnchorPosition, &Self::Offset, &Self::AwaitElement,
                           &Self::FingerState>
      DeclareFields{};

  // Lets the hand of the tutorial point at an element of the screen, or hides the hand.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    auto& hand = story.Resolve<StoryLineFistViewModel>();
    if (Action == Kind::CloseWindow) {
      hand.Hide();
      co_return;
    }

    // If the hand points at something else, it disappears there before it appears at the new place.
    co_await hand.CreateInstanceIfRequiredAsync();
    hand.Model().FingerState.SetValue(static_cast<int>(FingerState));
    hand.Hide();
    co_await Engine::NextFrame();

    if (UiElementId.empty()) {
      hand.CursorRect().SetPosition(AnchorPosition);
    } else {
      const Ref<Engine::Rectangle> element = co_await GetReferenceById(story, UiElementId, AwaitElement);
      if (!element) {
        Engine::Logger::LogError("Not Found UI element " + UiElementId);
        co_return;
      }
      Forget(story.RunDuringStep(StayAt(hand, element)));
    }
    hand.Show();
  }

  // Moves the hand to the element, and again whenever the window has got another shape, until the hand is hidden.
  Awaiter<> StayAt(const StoryLineFistViewModel& hand, Ref<Engine::Rectangle> element) const {
    do {
      const Engine::Rectangle& screen = *hand.CursorRect().Parent();
      const Vector2 onScreen = element->ScreenArea().At(element->Pivot());
      hand.CursorRect().SetPosition(screen.ScreenToLocal(onScreen) + Offset);
      co_await Engine::Until([&, before = screen.Area()] { return !hand.IsShowed() || screen.Area() != before; });
    } while (element && hand.IsShowed());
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
      Engine::Logger::LogError("Target ui reference with id '" + UiReferenceId + "' for tutorial frame not found");
      co_return;
    }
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
