#include "Zendrik.Scripts/Features/Store/Offers/OffersHUDPanel.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathSceneRoot.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Store/OfferViewDescriptions.h"
#include "Zendrik.Scripts/Features/Store/Offers/HUDOfferScreensService.h"
#include "Zendrik.Scripts/Features/Store/OpenStoreService.h"
#include "Zendrik.Scripts/Features/Store/StoreLock.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

class HUDOfferIconView : public ActivationView<HUDOfferIconViewModel, HUDOfferIconUIComponent> {
 public:
  HUDOfferIconView(HUDOfferIconViewModel& icon, HUDOfferIconUIComponent& instance, OffersHUDPanelViewModel& panel)
      : ActivationView(icon, instance), _panel(panel) {}

 private:
  void BindViewModel() override {
    Instance().Button->Interactable.AddUniqueFlag(_panel.Interactable);  // the panel can block all of its buttons
    OnClick(Instance().Button->Button, [this] { _panel.OpenOffer(ViewModel()); });
    Follow(ViewModel().IconField, Instance().Icon);
    Follow(ViewModel().Model().Seen, [this](bool isSeen) {
      constexpr int newMark = 0, noMark = 1;  // the states of Notification
      Instance().Notification->SetState(isSeen ? noMark : newMark);
    });
    FollowTimer(*this, ViewModel().Model().Timer.get(), Instance().Timer);
    StartTask(PlayAnimation());
  }

  // The delay makes the buttons appear one after the other.
  Awaiter<> PlayAnimation() {
    AnimationExtension::Reset(*Instance().Animation);
    co_await Engine::Seconds(ViewModel().AnimationDelay);
    AnimationExtension::PlayFromStart(*Instance().Animation);
  }

  OffersHUDPanelViewModel& _panel;
};

// Shows the panel while the player is on the board, unless the store is locked. Each time that the player comes to the
// board, also queues a popup with the offers that they haven't seen yet.
class HUDOffersController : public IScopeLoader<SessionInstaller>, public IStateActivatable<PathState> {
 public:
  HUDOffersController(OffersHUDPanelViewModel& panel, Shared::IUser& user, HUDOfferScreensService& screens,
                      PopupManager& popups, StoreLock& lock, OffersHUDPanelViewFactory& factory)
      : _panel(panel), _user(user), _screens(screens), _popups(popups), _lock(lock), _factory(factory) {}

  Awaiter<> ScopeLoadAsync(CancellationToken token) override { _view = co_await _factory.CreateAsync(_panel, token); }

  Awaiter<> StateActivateAsync(CancellationToken) override {
    // The panel with the offers is only shown if the store is unlocked.
    _onBoard.Follow(_lock.Unlocked, [this](bool isStoreUnlocked) { AllowPanel(isStoreUnlocked); });

    // When the player comes to the board, a popup shows them the offers that they haven't seen yet. The popup of their
    // last visit may still be in the queue.
    const bool isPopupQueued = _popup && !_popup->IsCompleted();
    if (!_lock.Unlocked.Value() || isPopupQueued) co_return;
    auto popup = std::make_unique<HUDOffersPopupExecutor>(_user, _panel.Model(), _screens);
    _popup = popup->WaitCompletion();
    _popups.AddRootPopup(std::move(popup));
  }

  void StateDeactivate() override {
    _onBoard.ClearBindings();
    AllowPanel(false);
  }

 private:
  void AllowPanel(bool isAllowed) {
    // As long as IsAllowed is false, nobody can open the panel, not even the code that shows the whole HUD again.
    _panel.IsAllowed = isAllowed;
    if (isAllowed) {
      _panel.Open();
    } else {
      _panel.Close();
    }
  }

  OffersHUDPanelViewModel& _panel;
  Shared::IUser& _user;
  HUDOfferScreensService& _screens;
  PopupManager& _popups;
  StoreLock& _lock;
  OffersHUDPanelViewFactory& _factory;
  std::unique_ptr<OffersHUDPanelView> _view;
  std::optional<Awaiter<>> _popup;  // completed when the last popup with new offers is over
  Bindings _onBoard;                // what this listens to while the player is on the board
};

const Register<HUDOfferIconUIComponent, OffersHUDPanelUIComponent> classes;
const Services<OffersHUDPanelViewModel, OffersHUDPanelViewFactory, HUDOffersController> services;

}  // namespace

HUDOfferIconViewModel::HUDOfferIconViewModel(OfferCollectionModel& collection, float animationDelay)
    : ViewModel(collection), AnimationDelay(animationDelay) {
  StartTask(SetupIcon());
}

Awaiter<> HUDOfferIconViewModel::SetupIcon() {
  const Ref<OfferCollectionViewDescription> look = co_await Model().GetOfferCollectionViewDescription();
  IconField.SetValue(co_await _sprites.LoadAssetAsync(look->Icon));
}

OffersHUDPanelViewModel::OffersHUDPanelViewModel(OffersModel& offers, HUDOfferScreensService& screens,
                                                 PathSceneProvider& scene, IOpenStoreService& store,
                                                 StoreOfferGiftsModel& gifts, ScenariosService& scenarios,
                                                 PopupManager& popups, UIManager& hud,
                                                 ButtonsInteractableController& buttons)
    : ViewModel(offers),
      ShopBadge(gifts),
      _screens(screens),
      _scene(scene),
      _store(store),
      _scenarios(scenarios),
      _popups(popups) {
  hud.Add(Views::OffersHUDPanel, *this);
  buttons.Add(ButtonGroup::PathPromotions, Interactable);
}

Awaiter<> OffersHUDPanelViewModel::Activate() {
  if (!IsAllowed || IsShown().Value()) co_return;  // IsAllowed is false while the store is locked
  co_await ViewModel::Activate();

  // The buttons appear one after the other, so each has a longer delay than the one before.
  for (const auto& collection : Model().Collections) {
    SetIcon(*collection, static_cast<float>(Icons.size() + 1) * SHOW_ANIMATION_DELAY);
    _whileShown.Listen(collection->State.Changed, [this, &collection = *collection](const bool&, const bool&) {
      SetIcon(collection, /*delay=*/0);
    });
  }
}

Awaiter<> OffersHUDPanelViewModel::Deactivate() {
  _whileShown.ClearBindings();
  Icons.clear();
  return ViewModel::Deactivate();
}

// Called again when the collection begins or ends.
void OffersHUDPanelViewModel::SetIcon(OfferCollectionModel& collection, float delay) {
  std::erase_if(Icons, [&](const auto& icon) { return &icon->Model() == &collection; });
  if (!collection.State.Value()) return;

  Icons.push_back(std::make_unique<HUDOfferIconViewModel>(collection, delay));
  IconAdded.Raise(*Icons.back());  // OffersHUDPanelView then creates the button on the screen
}

bool OffersHUDPanelViewModel::IsBoardBusy() const {
  return !_scene.Root() || _scene.Root()->IsStepPlaying.Value() || _scenarios.NeedWait();
}

void OffersHUDPanelViewModel::OpenStore() {
  if (!IsBoardBusy()) _store.OpenStore();
}

void OffersHUDPanelViewModel::OpenOffer(HUDOfferIconViewModel& icon) {
  const bool isAlreadyOpen = icon.Popup && !icon.Popup->IsCompleted();
  if (!IsBoardBusy() && !isAlreadyOpen) {
    auto popup = std::make_unique<HUDOffersPopupExecutor>(icon.Model(), _screens);
    icon.Popup = popup->WaitCompletion();
    _popups.AddRootPopup(std::move(popup));
  }
  OpenOfferTrigger.Call();  // whether or not a window opens; at present, nobody listens
}

void HUDOfferIconUIComponent::DeclareFields(Framework::Fields<HUDOfferIconUIComponent> fields) {
  using Self = HUDOfferIconUIComponent;
  Members<&Self::Button, &Self::Icon, &Self::Animation, &Self::Timer, &Self::Notification>()(fields);
}

void OffersHUDPanelUIComponent::DeclareFields(Framework::Fields<OffersHUDPanelUIComponent> fields) {
  using Self = OffersHUDPanelUIComponent;
  Members<&Self::OfferIconTemplate, &Self::ItemsContent, &Self::StoreButton, &Self::StoreIconAnimation,
          &Self::ShopNotifyUIComponent>()(fields);
}

void OffersHUDPanelView::BindViewModel() {
  OffersHUDPanelViewModel& panel = ViewModel();
  Instance().StoreButton->Interactable.AddUniqueFlag(panel.Interactable);  // the panel can block all of its buttons
  OnClick(Instance().StoreButton->Button, [&panel] { panel.OpenStore(); });
  AddView<NotifyView>(panel.ShopBadge, *Instance().ShopNotifyUIComponent);
  Listen(panel.IconAdded, [this](HUDOfferIconViewModel& icon) { CreateIcon(icon); });

  // CallShow is raised each time that the panel appears. The store's icon then plays its clip.
  Listen(panel.CallShow, [this] { AnimationExtension::PlayFromStart(*Instance().StoreIconAnimation); });
}

void OffersHUDPanelView::CreateIcon(HUDOfferIconViewModel& icon) {
  std::erase_if(_icons, [](const auto& view) { return view->IsDisposed(); });  // the buttons that are gone
  Engine::Object& object = Instance().ItemsContent->AddChild(Instance().OfferIconTemplate->Owner().Clone());
  object.SetName(icon.Model().Description.Id());
  _icons.push_back(MakeView<HUDOfferIconView>(icon, *object.Find<HUDOfferIconUIComponent>(), ViewModel()));
}

}  // namespace Zendrik::Game
