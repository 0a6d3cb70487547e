/*
 * Plays screens frame by frame over a small content of its own and checks which views lie on the
 * layers, what is still held and what was logged. The same popup exists as a bound view model, as
 * a presenter and as a reactive view model with a facade; `Make` puts them behind `AnyParcel`, so
 * that one test body runs for each. Class names tie the code to the JSON rows of the fixture, and
 * a row names the template. Frames pass only through `Step`, which `Click` and `PressBack` call
 * too, so whatever is expected without a step between has to happen at once. A test that provokes
 * an error has to take it, or the base fixture fails it at the end.
 */
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/InputField.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/UIViewModelService.h"
#include "Zendrik.Scripts/Interface/Dialogs/ParameterReceiver.h"
#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUI.h"
#include "Zendrik.Scripts/Interface/Dialogs/SearchPanel.h"
#include "Zendrik.Scripts/Interface/Dialogs/TapToContinue.h"
#include "Zendrik.Scripts/Interface/Dialogs/UniversalConfirmPopup.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"
#include "Zendrik.Scripts/Interface/Presenters/UIPresenterService.h"
#include "Zendrik.Scripts/Interface/Presenters/ViewObserverController.h"
#include "Zendrik.Scripts/Interface/Screens/Tests/ScreenTest.h"

namespace Zendrik::Game::ScreenTests {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The same popup in each generation.
struct ParcelModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset Amount;
  RectTransformReactivePropertyAsset Body;
  VoidCommandAsset Close;
  // Stays 1 unless the screen's row sets it. The row of ParcelViewModel gives 3, which tells a
  // test that the row's values reached the model.
  int Size = 1;

  using Self = ParcelModel;
  static constexpr Members<&Self::IsActive, &Self::Amount, &Self::Body, &Self::Close, &Self::Size> DeclareFields{};
};
struct ParcelViewModel : BlurSingletonViewModel<ParcelModel> {
  using BlurSingletonViewModel::BlurSingletonViewModel;
  // A field decides, so that a test can switch the release on for a single instance.
  bool ReleaseInstanceOnHide() const override { return Releases; }
  // Counts the views made, so that loads which overlap can be shown to share one.
  void HandleInstanceCreation() override { ++Creations; }

  bool Releases = false;
  int Creations = 0;
  // Listens to the model and not to the button. The subscription therefore outlives a release of
  // the view, and the button of the next view closes the screen as well.
  Subscription Closes = Model().Close.Listen(On<&ParcelViewModel::Close>(this));
};
// Takes no blur controller: it serves as a screen without the blur, or as the one behind it.
struct PlainParcelViewModel : SingletonViewModel<ParcelModel> {};
struct ParcelRowViewModel : MultipleViewModel<ParcelModel> {
  using MultipleViewModel::MultipleViewModel;
};

struct ParcelUIView : UIView {
  Ref<Engine::Button> Close;
  static constexpr MembersAfter<UIView, &ParcelUIView::Close> DeclareFields{};
};
// The second using-declaration lets a test call BuildObserver from outside.
struct ParcelUIPresenter : BlurSingletonUIPresenter<ParcelUIView> {
  using BlurSingletonUIPresenter::BlurSingletonUIPresenter;
  using BlurSingletonUIPresenter::BuildObserver;
  // Reads the button through `View()`, so it must not run before there is a view.
  void Subscribe() override {
    OnClick(View()->Close, [this] { CloseUI(); });
  }
};
// The back key doesn't close them.
struct SealedViewModel : ParcelViewModel {
  using ParcelViewModel::ParcelViewModel;
  bool HideOnBackButton() const override { return false; }
};
struct SealedUIPresenter : ParcelUIPresenter {
  using ParcelUIPresenter::ParcelUIPresenter;
  bool HideOnBackButton() const override { return false; }
};
struct ParcelItemUIPresenter : MultipleUIPresenter<UIView> {};
// Opens `Listen` to a test, which can then tie a listener to the presenter's lifetime.
struct WritingUIPresenter : UIViewPresenter<ParcelUIView> {
  using Bindings::Listen;
};

struct ParcelNViewModel : BlurViewModel<> {
  using BlurViewModel::BlurViewModel;
};
struct ParcelView : BlurView<ParcelNViewModel, ParcelUIView> {
  using BlurView::BlurView;
  void BindViewModel() override {
    OnClick(Instance().Close, [this] { ViewModel().Close(); });
  }
};
struct ParcelFactory : ViewFactory<ParcelUIView, ParcelNViewModel, ParcelView> {};

// Their templates are missing.
struct LostViewModel : ParcelViewModel {
  using ParcelViewModel::ParcelViewModel;
};
struct LostUIPresenter : ParcelUIPresenter {
  using ParcelUIPresenter::ParcelUIPresenter;
};
// Like the two above, it differs from its base in nothing but the class name. That name selects a
// row whose template, "Lost", isn't in the content.
struct LostFactory : ParcelFactory {};

// The content names these classes as text, in "ParcelModel" and "ParcelUIView", so they have to be
// registered before a test loads it.
const Register<ParcelModel, ParcelUIView> classes;

class Screens : public ScreenTest {
 protected:
  // A row holds the class and the template, and may go on with layer, order, sound key and values
  // for the model. ParcelUIPresenter has two rows: the first counts unless "BigParcel" is asked
  // for by name. A class without a row here can't be loaded by these tests, so a new variant of
  // the popup needs one too.
  Screens()
      : ScreenTest({{"Screens/ParcelScreens.json", R"({ "ScreenRows": { "Rows": [
            ["ParcelViewModel", "Parcel", "ForeLayer", 5, "popup", {"ParcelModel": {"Size": 3}}],
            ["PlainParcelViewModel", "Parcel"], ["ParcelRowViewModel", "ParcelRow"],
            ["ParcelUIPresenter", "Parcel", "ForeLayer", 5, "popup"], ["ParcelUIPresenter", "BigParcel"],
            ["SealedViewModel", "Parcel", "ForeLayer", 5, "popup", {"ParcelModel": {"Size": 3}}],
            ["SealedUIPresenter", "Parcel", "ForeLayer", 5, "popup"],
            ["ParcelItemUIPresenter", "ParcelRow"], ["ParcelFactory", "Parcel", "ForeLayer", 5, "popup"],
            ["LostViewModel", "Lost"], ["LostUIPresenter", "Lost"], ["LostFactory", "Lost"]] } })"},
                    {"Parcels.set.json", R"({
            "Parcel": { "template": "Popup", "UIBindingBrain": {}, "ParcelUIView": {},
                        "parts": { "Body": { "children": { "Amount": "Label" } } } },
            "BigParcel": { "template": "Parcel" },
            "ParcelRow": { "template": "ListRow", "UIBindingBrain": {}, "UIView": {},
                           "children": { "Amount": "Label" } } })"}}) {}

  // Whatever a screen may hold and has to give back.
  std::vector<std::string> Held() {
    // Each thing still held adds a word, so a failed IsEmpty says what was left. A view counts
    // only while it is active; one that is kept switched off for the next show is found by
    // `ViewsOn` instead.
    const ScreenContext& context = ScreenContext::Current();
    std::vector<std::string> held = context.Popups.GetBlockersList();
    if (!context.BackButton.Handlers().empty()) held.push_back("back key");
    if (Blur().IsActive()) held.push_back("blur demand");
    if (Feedback().GlobalWidgetsFlag.Value()) held.push_back("widgets");
    if (Shown("Parcel")) held.push_back("view");
    return held;
  }
  // Counts the layer's direct children, switched off or not.
  static std::size_t ViewsOn(UILayerStackType stack) {
    return ScreenContext::Current().Layers()[stack].Children().size();
  }
  // Puts a template on the layer without any screen around it. The layer owns the copy, and the
  // cast throws if the key leads to something other than an object.
  Engine::Object& Put(std::string_view key) {
    return ScreenContext::Current().Layers()[UILayerStackType::GameLayer].AddChild(
        dynamic_cast<Engine::Object&>(*Application->Assets().LoadForGood(key)).Clone());
  }
};

enum class Generation { Bound, Presenter, Reactive };

// One face for the three kinds of screen. The functions hold plain pointers into what `Owner`
// keeps alive, so they must not be copied out and called after it. Assigning `{}` destroys the
// screen and leaves the functions empty.
struct AnyParcel {
  std::function<void()> Show, Hide, Dispose;
  std::function<bool()> IsShown;
  std::shared_ptr<void> Owner;
};

class EachGeneration : public Screens, public testing::WithParamInterface<Generation> {
 protected:
  // The parameter of the test picks one of the three classes at run time; the other two are
  // compiled but not used.
  template <class Bound = ParcelViewModel, class Presenter = ParcelUIPresenter, class Factory = ParcelFactory>
  AnyParcel Make() {
    if (GetParam() == Generation::Bound) {
      const auto owner = std::make_shared<Bound>(Blur());
      // The lambdas get the bare pointer. If they shared the ownership, a copy of one of them
      // could keep the screen alive when a test means to destroy it.
      Bound* const screen = owner.get();
      return {[=, this] { screen->Show([this] { ++Completions; }); }, [=] { screen->Hide(); },
              [=] { screen->Dispose(); }, [=] { return screen->IsShowed(); }, owner};
    }
    if (GetParam() == Generation::Presenter) {
      const auto owner = std::make_shared<Presenter>(Blur());
      Presenter* const screen = owner.get();
      return {[=, this] { screen->ShowView(true, [this] { ++Completions; }); }, [=] { screen->HideView(); },
              [=] { screen->Dispose(); }, [=] { return screen->ViewIsShowed().Value(); }, owner};
    }
    // `Popup` refers to the two members before it. They have to be declared first, so that they
    // exist when it is made and are still there when it is destroyed.
    struct Reactive {
      ParcelNViewModel ViewModel;
      Factory Views{};
      SingletonPopUpNViewModelLifeCycleFacade<Factory> Popup{Views, ViewModel};
    };
    // The view model is built right in its place, and the whole stays where it was allocated,
    // because `Popup` keeps referring to its neighbours.
    const std::shared_ptr<Reactive> owner(new Reactive{ParcelNViewModel(Blur())});
    Reactive* const screen = owner.get();
    // Here the view is loaded before the first `Show`, so the frames that a test counts afterwards
    // cover the opening and not the load.
    Forget(screen->Popup.CreatePopUp());
    Step();
    return {[=, this] { Forget(ShowWithView(screen->Popup)); }, [=] { screen->ViewModel.Close(); },
            [=] { screen->ViewModel.Dispose(); }, [=] { return screen->ViewModel.IsShown().Value(); }, owner};
  }

  // As the owners of such screens do it.
  template <class Facade>
  Awaiter<> ShowWithView(Facade& popup) {
    // After a failed load the facade still gives the view model, but unattached. Opening is
    // skipped then, while the completion below is counted as in the other generations.
    if (auto* const screen = co_await popup.CreatePopUp(); screen->IsAttached.Value()) screen->Open();
    ++Completions;
  }

  // Counts the shows whose callers were told that they are through, whether the screen came in or
  // not.
  int Completions = 0;
};
INSTANTIATE_TEST_SUITE_P(Screens, EachGeneration,
                         testing::Values(Generation::Bound, Generation::Presenter, Generation::Reactive));

TEST_P(EachGeneration, IsShownOverTheBlurAtItsOrderAndClosedByItsButton) {
  std::vector<bool> sounds;
  const Framework::Listener listener(ScreenContext::Current().DialogSound, [&](const std::string& key, bool isShow) {
    EXPECT_EQ(key, "popup");
    sounds.push_back(isShow);
  });
  const AnyParcel parcel = Make();
  // The second round shows the view that the first one left hidden; the count at the end proves
  // that no other was made.
  for (int round = 0; round < 2; ++round) {
    parcel.Show();
    // A show isn't done at once: the blur, the load or the animation comes first.
    EXPECT_FALSE(parcel.IsShown());
    Step();
    ASSERT_TRUE(Shown("Parcel"));
    // The row's order 5 on ForeLayer arrives at the canvas as 104.
    EXPECT_EQ(Shown("Parcel")->Find<Engine::Canvas>()->SortingOrder, 104);
    // The lowest popup over the blur leaves its own background clear. One that lies over another
    // popup shows it, as TheBackKeyClosesTheLastOneAloneAndTheBlurIsShared checks with `upper`.
    EXPECT_EQ(Shown("Background")->Find<Engine::CanvasGroup>()->Alpha, 0);
    EXPECT_THAT(Held(), testing::IsSupersetOf({"blur demand", "widgets"}));
    Click("Close");
    Step();
    EXPECT_THAT(Held(), IsEmpty());
  }
  EXPECT_THAT(sounds, ElementsAre(true, false, true, false));
  EXPECT_EQ(ViewsOn(UILayerStackType::ForeLayer), 1u);
}

// The end comes in each frame of the wait for the blur, the load and the animation.
TEST_P(EachGeneration, LeavesNothingBehindHoweverAndWheneverItEnds) {
  for (const std::string_view end : {"hide", "dispose", "destroy"}) {
    for (const int frames : {0, 1, 2, 3, 4, 5, 15}) {
      SCOPED_TRACE(testing::Message() << end << " after " << frames);
      AnyParcel parcel = Make();
      // `Make` runs 21 times in one test, for 3 ends and 7 waits, and the count belongs to the
      // fixture, so it starts afresh here.
      Completions = 0;
      parcel.Show();
      // The second show comes while the first is under way. It must neither hold anything twice
      // nor lose its completion, hence the 2 below.
      parcel.Show();
      Step(frames);
      // Holds even after 0 frames: the blur is asked for within `Show` itself.
      EXPECT_THAT(Held(), Contains("blur demand"));
      if (end == "hide") parcel.Hide();
      if (end == "dispose") parcel.Dispose();
      if (end == "destroy") parcel = {};
      Step(20);
      if (end == "hide") EXPECT_EQ(Completions, 2) << "whoever has shown it waits no longer";
      EXPECT_THAT(Held(), IsEmpty());
      // After "destroy" the function is empty, and calling it would throw.
      EXPECT_FALSE(parcel.IsShown && parcel.IsShown());
      // A hidden screen may keep its view for the next show, or has none if the load was cut off.
      // Once disposed or destroyed it must leave none.
      EXPECT_LE(ViewsOn(UILayerStackType::ForeLayer), end == "hide" ? 1u : 0u);
      // The screen goes before the next one is made, and two frames let its view leave the layer.
      // Otherwise the next round would count it.
      parcel = {};
      Step(2);
    }
  }
}

TEST_P(EachGeneration, ShownAgainWhileItHidesItStays) {
  const AnyParcel parcel = Make();
  // The waits catch the hide at its start, on its way and near or past its end. The popup and the
  // blur must both turn back from there.
  for (const int frames : {0, 1, 2, 3, 4, 6, 8, 10}) {
    parcel.Show();
    Step();
    parcel.Hide();
    Step(frames);
    parcel.Show();
    // Long enough for a leftover of the hide to show itself, if it still ran against the new show.
    Step(25);
    ASSERT_TRUE(Shown("Parcel")) << frames;
    EXPECT_EQ(Shown("Parcel")->Find<Engine::CanvasGroup>()->Alpha, 1) << frames;
    EXPECT_EQ(Scope->Resolve<BlurBackgroundService>().State().Value(), BlurState::Shown) << frames;
  }
}

TEST_P(EachGeneration, AFailedLoadIsLoggedAndLeavesNobodyWaiting) {
  const AnyParcel parcel = Make<LostViewModel, LostUIPresenter, LostFactory>();
  parcel.Show();
  parcel.Show();
  Step(25);
  EXPECT_EQ(Completions, 2);
  // How many errors there are is left open, since the reactive generation asks for the view in
  // `Make` and again with every show.
  EXPECT_THAT(TakeErrors(), Contains(HasSubstr("\"Lost\"")));
  EXPECT_FALSE(parcel.IsShown());
  EXPECT_THAT(Held(), IsEmpty());
}

TEST_F(Screens, TheBackKeyClosesTheLastOneAloneAndTheBlurIsShared) {
  auto& camera = Application->World().FirstScene().Add("Camera").Add<Engine::Camera>();
  std::vector<BlurState> states;
  const Framework::Listener listener(Scope->Resolve<BlurBackgroundService>().State().Changed,
                                     [&](BlurState, BlurState state) { states.push_back(state); });
  ParcelViewModel lower(Blur());
  ParcelUIPresenter upper(Blur());
  lower.Show();
  Step();
  // Finds `upper` by its type alone: a presenter makes itself known when it is constructed.
  ScreenContext::Current().Presenters().Show<ParcelUIPresenter>();
  Step();
  EXPECT_EQ(upper.View()->Background->Alpha, 1);
  // While the blur stands, the camera leaves out layer 0. The end of the test checks that it gets
  // it back.
  EXPECT_FALSE(camera.CullingMask.Has(0));
  EXPECT_THAT(ScreenContext::Current().Popups.GetBlockersList(), ElementsAre("ParcelViewModel", "ParcelUIPresenter"));

  // The switch is static, so it has to be reset before anything can leave the test, or later tests
  // would have no back key.
  BackButtonController::BlockBackButton = true;
  PressBack();
  BackButtonController::BlockBackButton = false;
  EXPECT_TRUE(upper.ViewIsShowed().Value());
  PressBack();
  EXPECT_FALSE(upper.ViewIsShowed().Value());
  EXPECT_TRUE(lower.IsShowed());

  // One that follows at once keeps the frame.
  lower.Hide();
  // With one frame between the hide and the next show, the blur must not start to leave. Three
  // shows in this test therefore give just one run of the four states.
  Step(1);
  upper.ShowView();
  Step();
  EXPECT_EQ(upper.View()->Background->Alpha, 0);
  PressBack();
  Step();
  EXPECT_THAT(states, ElementsAre(BlurState::Showing, BlurState::Shown, BlurState::Hiding, BlurState::Hidden));
  EXPECT_TRUE(camera.CullingMask.Has(0));
}

TEST_F(Screens, TheBackKeyClosesNothingThatNobodyHasSeenYet) {
  ParcelViewModel parcel(Blur());
  for (int round = 0; round < 3; ++round) {
    parcel.Show();
    // The popup has barely begun to come in. The key must be ignored now, and must not be
    // remembered and close it later. From the second round on the view is already loaded, so it
    // comes in sooner.
    Step(1);
    PressBack();
    Step();
    ASSERT_TRUE(parcel.IsShowed()) << round;
    PressBack();
    Step();
    ASSERT_FALSE(parcel.IsShowed()) << round;
  }
}

TEST_P(EachGeneration, OverTheBlurTheBackKeyClosesNothingBehind) {
  PlainParcelViewModel lower;
  lower.Show();
  Step();
  // The reactive generation keeps its usual factory here and is expected to ignore the key just as
  // the sealed classes do.
  const AnyParcel parcel = Make<SealedViewModel, SealedUIPresenter>();
  for (int round = 0; round < 2; ++round) {
    parcel.Show();
    Step();
    PressBack();
    EXPECT_TRUE(parcel.IsShown());
    EXPECT_TRUE(lower.IsShowed());
    parcel.Hide();
    Step();
  }
  // With the popup gone the same key reaches the lower screen. That proves that it was held back
  // before and not merely without effect.
  PressBack();
  EXPECT_FALSE(lower.IsShowed());
}

TEST_F(Screens, ShownInstantlyWhileItHidesItIsSeen) {
  PlainParcelViewModel parcel;
  parcel.Show();
  Step();
  parcel.Hide();
  Step(2);
  ASSERT_TRUE(Shown("Parcel"));
  // Makes sure that the hide is really under way; at full alpha the rest would prove nothing.
  ASSERT_LT(Shown("Parcel")->Find<Engine::CanvasGroup>()->Alpha, 1);
  parcel.ShowInstantly();
  // The hide that was cut off must not go on and fade the view out again.
  Step();
  ASSERT_TRUE(Shown("Parcel"));
  EXPECT_EQ(Shown("Parcel")->Find<Engine::CanvasGroup>()->Alpha, 1);
}

TEST_F(Screens, TheFrozenFrameFillsTheView) {
  auto& camera = Application->World().FirstScene().Add("Camera").Add<Engine::Camera>();
  // A camera that is moved and turned askew, so that swapped axes or a forgotten offset can't pass
  // by chance.
  camera.Owner().SetPosition({3, 20, -5});
  camera.Owner().SetRotation(Engine::Rotation::Looking({1, -2, 3}));
  const Engine::Matrix quad = BackgroundDrawer(nullptr, {}).CreateMatrix(camera);
  // `X` and `Y` are whole edges and `Origin` is the middle, so half of both leads to a corner. If
  // the quad fills the view exactly, that corner is at (1, 1) in the viewport.
  const Vector3 corner = camera.WorldToViewportPoint(quad.Origin + (quad.X + quad.Y) / 2);
  EXPECT_NEAR(corner.X, 1, 1e-3);
  EXPECT_NEAR(corner.Y, 1, 1e-3);
  EXPECT_NEAR(corner.Z, 100, 1e-2);
}

TEST_F(Screens, BothWaysToLoadMakeOneViewAndAReleaseKeepsTheListeners) {
  ParcelViewModel parcel(Blur());
  EXPECT_EQ(ScreenContext::Current().ViewModels().Get<ParcelViewModel>(), &parcel);
  // The release comes before any frame, so this load ends with false at once and isn't left
  // waiting.
  const Awaiter<bool> givenUp = parcel.CreateInstanceIfRequiredAsync();
  parcel.ReleaseInstanceIfRequired();
  EXPECT_FALSE(givenUp.GetResult());

  for (int round = 1; round <= 2; ++round) {
    const Awaiter<bool> load = parcel.CreateInstanceIfRequiredAsync();
    // Overtakes the load that has just begun. Both have to end with the same view, and the awaiter
    // still has to report true.
    parcel.CreateInstanceIfRequired();
    parcel.Model().Amount.SetValue("7");
    parcel.Show();
    Step();
    parcel.CreateInstanceIfRequired();
    EXPECT_TRUE(load.GetResult());
    EXPECT_TRUE(parcel.CreateInstanceIfRequiredAsync().GetResult());
    // Five calls in a round could have made a view, but only one did.
    EXPECT_EQ(parcel.Creations, round);
    EXPECT_EQ(parcel.Model().Size, 3);
    EXPECT_EQ(Shown("Amount")->Find<Engine::Text>()->Value(), "7");
    // The first round releases the screen while it is shown, the second after its button has
    // closed it.
    if (round == 2) {
      Click("Close");
      EXPECT_FALSE(parcel.IsShowed());
    }
    parcel.ReleaseInstanceIfRequired();
    Step();
    // A release puts the values of the model back to their defaults but keeps its listeners.
    EXPECT_EQ(parcel.Model().Amount.Value(), "");
    EXPECT_THAT(Held(), IsEmpty());
    EXPECT_EQ(ViewsOn(UILayerStackType::ForeLayer), 0u);
  }
}

TEST_F(Screens, TheReleaseAfterAHideSparesAScreenThatIsShownAgain) {
  ParcelViewModel parcel(Blur());
  parcel.Releases = true;
  parcel.Show();
  Step();
  // The callback shows the screen again before the release that follows the hide. That release has
  // to notice it and leave the view alone.
  parcel.Hide([&] { parcel.Show(); });
  Step(30);
  EXPECT_TRUE(Shown("Parcel"));
  EXPECT_EQ(parcel.Creations, 1);
  parcel.Hide();
  Step();
  EXPECT_FALSE(parcel.HasTemplateInstance());
}

TEST_F(Screens, EveryShowAndHideOfABoundViewCompletesOnce) {
  PlainParcelViewModel parcel;
  std::string completed;
  const auto note = [&](char letter) { return [&completed, letter] { completed += letter; }; };
  // With no view there is nothing to wait for, so this one completes within the call.
  parcel.Hide(note('a'));  // never loaded
  parcel.Show(note('b'));
  parcel.Show(note('c'));  // while it loads
  Step(3);
  EXPECT_EQ(completed, "a");
  parcel.Show(note('d'));  // while it comes in
  Step();
  parcel.Show(note('e'));  // at rest
  parcel.Hide(note('f'));
  // The shows b, c and d ended together with the coming in, and e ended at once because the view
  // was at rest. Only f still waits for its hide.
  EXPECT_EQ(completed, "abcde");
  Step();
  parcel.Show(note('g'));
  parcel.Hide(note('h'));  // cuts it short
  Step();
  EXPECT_EQ(completed, "abcdefgh");
}

TEST_F(Screens, RowsArePooledAndShownInTurnUnderTheParentOfTheMoment) {
  PlainParcelViewModel parcel;
  int made = 0;
  ViewModelPool<ParcelRowViewModel> rows([&] {
    ++made;
    // The parent is a property of the popup's model and not a fixed object, so the rows follow
    // when the popup gets a new view in the second round.
    return std::make_unique<ParcelRowViewModel>(parcel.Model().Body);
  });
  for (int round = 0; round < 2; ++round) {
    for (int row = 0; row < 3; ++row) rows.Get();
    parcel.Show();
    Step();
    Forget(ShowWithIntervals(rows.UnreleasedViewModels(), 1));
    // 26 frames are about 0.87 seconds: the first two rows have come by then, and the third
    // hasn't.
    Step(26);
    std::vector<bool> shown;
    for (const ParcelRowViewModel* row : rows.UnreleasedViewModels()) {
      EXPECT_EQ(row->TemplateInstance()->Parent(), Shown("Body"));
      shown.push_back(row->TemplateInstance()->IsActive());
    }
    EXPECT_THAT(shown, ElementsAre(true, true, false));
    Step();
    parcel.ReleaseInstanceIfRequired();
    // One row is given back alone and the others together; `ReleaseAll` has to cope with the one
    // that is already back.
    rows.Release(*rows.UnreleasedViewModels().front());
    rows.ReleaseAll();
  }
  // Six calls of `Get` in two rounds were served by three rows.
  EXPECT_EQ(made, 3);

  // It goes at once, and isn't drawn under the next.
  auto row = std::make_unique<ParcelRowViewModel>(parcel.Model().Body);
  parcel.Show();
  Step();
  row->Show();
  Step(2);
  Engine::Object& view = *row->TemplateInstance();
  ASSERT_TRUE(view.IsActive());
  row.reset();
  // No frame has passed since the reset. The view must be switched off already, and not just be
  // due for removal.
  EXPECT_FALSE(view.IsActive());
}

TEST_F(Screens, AViewModelOverSomebodyElsesViewNeverDestroysIt) {
  Engine::Object& row = Put("ParcelRow");
  UIBindingBrainPropertyAsset given;
  {
    ChildMultipleViewModel<ParcelModel> child(given);
    EXPECT_FALSE(child.CreateInstanceIfRequiredAsync().GetResult());
    given.SetValue(row.Find<UIBindingBrain>());
    // Giving the same view again must change nothing.
    given.SetValue(row.Find<UIBindingBrain>());
    child.Model().Amount.SetValue("1");
    child.Show();
    EXPECT_EQ(Shown("Amount")->Find<Engine::Text>()->Value(), "1");
    child.Dispose();
  }
  // Had the child destroyed the view, it would be gone after this frame and the next view model
  // would have nothing to show.
  Step(1);
  ExistingViewModel<ParcelModel> next(*row.Find<UIBindingBrain>());
  next.Model().Amount.SetValue("2");
  next.Show();
  EXPECT_EQ(Shown("Amount")->Find<Engine::Text>()->Value(), "2");
}

TEST_F(Screens, AnIconIsTheFirstOfItsSizeElseTheOneForAll) {
  IconDataCollection icons;
  icons.Sizes = {{IconSizeType::Large, {"🎲"}}, {IconSizeType::Large, {"🎁"}}};
  EXPECT_EQ(icons.GetIconReferenceByType(IconSizeType::Large).Key, "🎲");
  // No size fits and there is no general icon yet, so the result is null and one error lists what
  // there is.
  EXPECT_EQ(icons.GetIconByType(IconSizeType::Small).GetResult(), nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("IconDataCollection: Small in [🎲, 🎁] not found!")));
  icons.Icon = {"💎"};
  const Awaiter<Engine::Sprite*> small = icons.GetIconByType(IconSizeType::Small);
  Step(2);
  EXPECT_TRUE(small.GetResult()->IsEmoji());
}

TEST_F(Screens, APresenterLoadsTheRowThatItIsToldAndObservesUntilItIsDisposed) {
  ParcelUIPresenter parcel(Blur());
  EXPECT_FALSE(parcel.CreateInstanceIfRequiredAsync("Small").GetResult());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Not found Container Small")));
  // Loads the second row's template ahead, and the `ShowView` below has to use it instead of
  // loading the first row's.
  Forget(ScreenContext::Current().Presenters().Instantiate<ParcelUIPresenter>("BigParcel"));
  parcel.ShowView();
  Step();
  EXPECT_TRUE(Shown("BigParcel"));
  EXPECT_FALSE(Shown("Parcel"));
  parcel.HideView(false, [&] { parcel.ShowView(); });
  Step();
  EXPECT_TRUE(Shown("BigParcel"));

  int value = 1;
  std::vector<int> seen;
  parcel.BuildObserver([&] { return value; }, [&](int now) { seen.push_back(now); });
  // The first 1 equals the value at the start and isn't reported; 2 is, its repetition isn't, and
  // 3 is. The presenter is disposed before 4, so that is never seen.
  for (const int next : {1, 2, 2, 3, 4}) {
    if (next == 4) parcel.Dispose();
    value = next;
    // A controller made just for this tick still reaches the observer, so the list of observers
    // doesn't live in the controller object.
    ViewObserverController().ScopeTick();
  }
  EXPECT_THAT(seen, ElementsAre(2, 3));
  EXPECT_EQ(ScreenContext::Current().Presenters().TryGet<ParcelUIPresenter>(), nullptr);
}

// By then it is half gone.
TEST_F(Screens, APresenterHearsNothingOfTheEndThatItsViewComesToWithIt) {
  Engine::Object& parcel = Put("Parcel");
  auto& field = parcel.Add<Engine::InputField>();
  std::vector<std::string> heard;
  {
    WritingUIPresenter presenter;
    presenter.SetView(parcel.Find<ParcelUIView>());
    presenter.ShowView();
    presenter.Listen(field.EditEnded, [&](const std::string& text) { heard.push_back(text); });
    // The first edit proves that the listener works. The second is left open, so that the
    // presenter's end has to finish it.
    field.SetText("before");
    field.Focus();
    field.Unfocus();
    field.SetText("after");
    field.Focus();
  }
  EXPECT_FALSE(field.IsFocused());
  EXPECT_THAT(heard, ElementsAre("before"));
}

TEST_F(Screens, PoolsOfPresentersHandOutTheLastAndKeepNoMoreThanTheirCapacity) {
  Engine::Object& list = Put("Column");
  Engine::Object& parked = *ScreenContext::Current().Layers().PoolRoot;
  MultipleUIPresenterPool<ParcelItemUIPresenter> pool(Scope->Resolve<MultipleUIPresenterFactory>(), list, parked, 2);
  for (int i = 0; i < 3; ++i) Forget(pool.GetOrCreate());
  Step();
  // A copy, because the releases below change what the pool counts as handed out.
  const std::vector<ParcelItemUIPresenter*> items = pool.UnreleasedPresenters();
  ASSERT_EQ(items.size(), 3u);
  items[0]->ShowView(false);
  pool.Release(*items[0]);
  // A second release of the same item must do nothing, or it would take up both places of the
  // pool.
  pool.Release(*items[0]);
  pool.ReleaseAll();
  // Items 0 and 1 fill the capacity of 2, so item 2 is disposed. Item 1 was parked last and is
  // therefore handed out first.
  EXPECT_TRUE(items[2]->Disposed().Value());
  EXPECT_EQ(parked.FindAllInChildren<UIView>(Engine::Search::All).size(), 2u);
  EXPECT_THAT(Held(), IsEmpty());
  EXPECT_EQ(pool.GetOrCreate().GetResult(), items[1]);
  EXPECT_EQ(items[1]->View()->Owner().Parent(), &list);

  // Takes an existing view as the template, so a child is there at once, without a load.
  UIViewFactory<ParcelItemUIPresenter> children(*Scope, *items[1]->View(), list);
  ParcelItemUIPresenter& child = children.GetOrCreate();
  children.Release(child);
  EXPECT_FALSE(Shown("ParcelRow"));
  EXPECT_EQ(&children.GetOrCreate(), &child);
  EXPECT_EQ(Shown("ParcelRow"), &child.View()->Owner());
}

TEST_F(Screens, APopUpIsMadeOnceAndAgainAfterItsRemovalOrLoss) {
  ParcelNViewModel parcel(Blur());
  ParcelFactory factory;
  SingletonPopUpNViewModelLifeCycleFacade<ParcelFactory> popup(factory, parcel);
  const Awaiter<ParcelNViewModel*> removed = popup.CreatePopUp();
  // Nothing has loaded yet. Whoever waits is told by an exception and doesn't get a view model
  // without a view.
  popup.RemovePopUp();
  EXPECT_THROW(removed.GetResult(), Framework::CancelledError);

  for (int round = 0; round < 2; ++round) {
    Forget(popup.CreatePopUp());
    const Awaiter<ParcelNViewModel*> second = popup.CreatePopUp();
    Step();
    second.GetResult()->Open();
    Step();
    EXPECT_EQ(ViewsOn(UILayerStackType::ForeLayer), 1u);
    EXPECT_TRUE(parcel.IsAttached.Value());
    // The view is lost from outside in the first round and removed through the facade in the
    // second. Both must detach the view model, and after the loss a new view has to be made.
    round == 0 ? Destroy(*Shown("Parcel")) : popup.RemovePopUp();
    Step();
    EXPECT_FALSE(parcel.IsAttached.Value());
  }
  EXPECT_THAT(Held(), IsEmpty());
}

TEST_F(Screens, ASecondQuestionAnswersTheFirstAndOneAnswerEndsTheBlur) {
  const auto made = Scope->Resolve<UniversalConfirmPopupFacade>().CreatePopUp();
  Step();
  UniversalConfirmPopupViewModel& popup = *made.GetResult();
  const Awaiter<bool> first = UniversalConfirmPopupVariants::AskCreateReferralDeeplink(popup);
  Step();
  EXPECT_TRUE(Shown("CancelButton"));
  const Awaiter<bool> second = UniversalConfirmPopupVariants::AskEthernetConnection(popup);
  Step();
  // The new question ended the old one as if it had been declined.
  EXPECT_FALSE(first.GetResult());
  EXPECT_FALSE(Shown("CancelButton"));
  EXPECT_EQ(Shown("Title")->Find<Engine::Text>()->Value(), "No connection");
  Click("OkButton");
  EXPECT_TRUE(second.GetResult());
  Step();
  EXPECT_THAT(Held(), IsEmpty());

  Framework::CancellationSource source;
  const Awaiter<bool> third = popup.Ask("a", "b", "c", "d", source.Token());
  Step();
  source.Cancel();
  EXPECT_THROW(third.GetResult(), Framework::CancelledError);
  // Cancelling ends only the wait. The popup stays open, and its button still has to close it.
  Click("CancelButton");
  EXPECT_FALSE(Shown("UniversalConfirmPopup"));
}

TEST_F(Screens, TapToContinueClosesOnceByATapOrItsTimeAndOnlyWhenStarted) {
  TapToContinueViewModel tap;
  auto& component = *Put("TapToContinue").Find<TapToContinueUIComponent>();
  const auto view = MakeView<TapToContinueView>(tap, component);
  int closes = 0;
  const Framework::Listener listener(tap.CloseTrigger.OnCall, [&] { ++closes; });
  const auto run = [&](int frames) {
    while (frames-- > 0) Step(1), tap.Update();
  };
  tap.Open();
  run(5);
  Click("Label");
  EXPECT_EQ(closes, 0);
  tap.Start();
  // 30 frames are one second and fill half, so the whole takes two seconds, or about 60 frames.
  // The 40 that follow go past the end, where it must close only once.
  run(30);
  EXPECT_NEAR(component.Progress->FillAmount(), 0.5f, 0.01f);
  run(40);
  EXPECT_EQ(closes, 1);
  tap.Open();
  tap.Start();
  Click("Label");
  // The first tap has closed it already, so this one must not count.
  Click("Label");
  EXPECT_EQ(closes, 2);
}

TEST_F(Screens, TheSearchShowsWhatMatchesInOrder) {
  Engine::Object& list = Put("Column");
  SearchPanelModel model;
  for (const char* key : {"cab", "Ёж", "Abc"}) {
    Engine::Object& row = list.AddChild(key);
    row.Add<Engine::Text>().SetText(key);
    auto& item = row.Add<TextLabelSearchItem>();
    item.Label = row.Find<Engine::Text>();
    model.SearchItemBehaviours.emplace_back(item);
  }
  SearchPanelPresenter search;
  search.SetView(Put("SearchPanel").Find<UIView>());
  search.SetModel(model);
  // "AB" is found in "Abc" and in "cab" whatever the case, and "ёЖ" shows that this holds beyond
  // ASCII too. The rows were added unsorted, and they are read in the order of the list's
  // children, so the search has to reorder the objects themselves.
  for (const auto& [input, expected] : {std::pair{"AB", "Abc cab "}, {"ёЖ", "Ёж "}, {"q", ""}, {"", "Abc cab Ёж "}}) {
    search.View()->InputField->SetText(input);
    std::string shown;
    for (const auto& row : list.Children()) shown += row->IsActive() ? row->Name() + " " : "";
    EXPECT_EQ(shown, expected);
    EXPECT_EQ(search.View()->NoAvailableItemsLabel->IsEnabled(), shown.empty());
  }
}

TEST_F(Screens, AFadeStopsTheOneBefore) {
  auto& fader = *Put("ScreenFader").Find<ScreenFaderUI>();
  int completions = 0;
  const Framework::Listener listener(fader.FadeComplete, [&] { ++completions; });
  fader.Fade(ScreenFaderUI::FadeType::DeathOut);
  Step(2);
  fader.Fade(ScreenFaderUI::FadeType::RaidIn);
  Step(30);
  // The fade that was cut off after two frames doesn't report an end; only the second one does.
  EXPECT_EQ(completions, 1);
  EXPECT_EQ(fader.Owner().Find<Engine::CanvasGroup>()->Alpha, 1);
}

TEST_F(Screens, TheTutorialFrameSurroundsItsMovingTarget) {
  Engine::Rectangle& target = Engine::Rectangle::Of(Put("Card"));
  target.SetPlace("top-left 100x50 at 40,-300");
  auto& frame = *Put("TutorialFrameOutline").Find<TutorialFrame>();
  frame.SetParameter("Margin", Vector2{20, 10});
  frame.SetParameter("Target", Ref<Engine::Rectangle>(target));
  // A value of the wrong type is logged and dropped. The target set before stays, as the checks
  // below depend on it.
  frame.SetParameter("Target", Vector2{});
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Parameter Target has type")));
  target.SetPosition({200, -500});
  Step(2);
  const Engine::Rect area = Engine::Rectangle::Of(frame.Owner()).ScreenArea();
  // The margin is added once to the size, 100 + 20 by 50 + 10. With the same centre that leaves 10
  // on the left and right and 5 above and below.
  EXPECT_EQ(area.Size(), (Vector2{120, 60}));
  EXPECT_EQ(area.Center(), target.ScreenArea().Center());

  // The frame goes and comes back with its target, though the target itself is never replaced.
  for (const bool isShown : {false, true, false}) {
    target.Owner().SetActive(isShown);
    Step(1);
    EXPECT_EQ(frame.Owner().Find<Engine::CanvasGroup>()->Alpha, isShown ? 1 : 0);
  }
}

}  // namespace
}  // namespace Zendrik::Game::ScreenTests
