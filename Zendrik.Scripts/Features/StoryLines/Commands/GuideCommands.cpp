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
  bool FinishCommandByClick = false, CloseOnFinish = true, BlockUI = true;
  float AutoCloseTimeSec = -1;

  using Self = BubbleStoryLineCommandScriptable;
  static constexpr Members<&Self::TextLocalKey, &Self::WindowAction, &Self::AnchorPosition, &Self::NpcId,
                           &Self::Emotion, &Self::FinishCommandByClick, &Self::CloseOnFinish, &Self::BlockUI,
                           &Self::AutoCloseTimeSec>
      DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    auto& bubble = story.Resolve<StoryLineBubbleViewModel>();
    if (WindowAction == Kind::CloseWindow) co_return bubble.Hide();
    co_await story.Own(PrepareBubble(story));

    const UiBlockController& lock = UiBlockController::Instance();
    const bool unblocks = FinishCommandByClick && BlockUI && !lock.IsActive();
    if (unblocks) story.HoldInterface(false);
    const InputService& input = story.Resolve<InputService>();
    // While a popup shows, the bubble is not seen, and the finger is the popup's.
    const auto isTouched = [&] { return input.IsTouching() && !lock.IsSuspended; };
    co_await WaitUntil([&] { return !input.IsTouching(); });
    co_await WaitUntil([&] {
      if (isTouched()) bubble.FinishAnimation();
      return bubble.IsAnimationFinished();
    });
    co_await Engine::Seconds(0.2);
    const double end = Engine::Time::UnscaledNow() + AutoCloseTimeSec;
    co_await WaitUntil([&] {
      return !FinishCommandByClick || isTouched() || (AutoCloseTimeSec > 0 && Engine::Time::UnscaledNow() > end);
    });
    if (unblocks) story.ReleaseInterface();
    if (CloseOnFinish) bubble.Hide();
  }

  Awaiter<> PrepareBubble(StoryResolver& story) {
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
    story.Resolve<StoryLineBubbleViewModel>().Say(std::move(data));
  }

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
      hand.CursorRect().SetPosition(AnchorPosition);
    } else if (const Ref<Engine::Rectangle> element = co_await GetReferenceById(story, UiElementId, AwaitElement)) {
      const Vector2 place = element->ScreenArea().At(element->Pivot());
      hand.CursorRect().SetPosition(hand.CursorRect().Parent()->ScreenToLocal(place) + Offset);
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
