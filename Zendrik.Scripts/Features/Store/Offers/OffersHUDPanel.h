#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Features/Store/Offers/OffersModel.h"
#include "Zendrik.Scripts/Features/Store/ShopBadges.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Engine {
class Animation;
}

// The column of buttons at the left of the board: one for the store, and one for each active collection of offers.
namespace Zendrik::Game {

class ButtonsInteractableController;
class FlaggedButton;
class HUDOfferScreensService;
class IOpenStoreService;
struct PathSceneProvider;
class PopupManager;
class ScenariosService;
class UIManager;

// The button of a collection of offers. It is on the screen as long as this object exists.
class HUDOfferIconViewModel : public ViewModel<OfferCollectionModel&> {
 public:
  HUDOfferIconViewModel(OfferCollectionModel& collection, float animationDelay);

  const float AnimationDelay;  // the seconds until the button appears
  Property<Ref<Engine::Sprite>> IconField;
  // Completes when the last popup that this button has opened is closed.
  std::optional<Awaiter<>> Popup;

 private:
  Awaiter<> SetupIcon();

  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

class OffersHUDPanelViewModel : public ViewModel<OffersModel&> {
 public:
  static constexpr float SHOW_ANIMATION_DELAY = 0.075f;  // the seconds from one button's appearance to the next one's

  OffersHUDPanelViewModel(OffersModel& offers, HUDOfferScreensService& screens, PathSceneProvider& scene,
                          IOpenStoreService& store, StoreOfferGiftsModel& gifts, ScenariosService& scenarios,
                          PopupManager& popups, UIManager& hud, ButtonsInteractableController& buttons);

  Shared::AndFlag Interactable{true};  // while false, none of the buttons can be pressed
  ShopButtonNotifyViewModel ShopBadge;
  std::vector<std::unique_ptr<HUDOfferIconViewModel>> Icons;
  Framework::Event<HUDOfferIconViewModel&> IconAdded;
  // Called when the player taps the button of a collection, whether or not a window opens.
  Trigger OpenOfferTrigger;
  // False while the store is locked, and outside the board. Activate then does nothing.
  bool IsAllowed = false;

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  void OpenStore();
  void OpenOffer(HUDOfferIconViewModel& icon);

 private:
  bool IsBoardBusy() const;
  void SetIcon(OfferCollectionModel& collection, float delay);

  HUDOfferScreensService& _screens;
  PathSceneProvider& _scene;
  IOpenStoreService& _store;
  ScenariosService& _scenarios;
  PopupManager& _popups;
  Bindings _whileShown;
};

struct HUDOfferIconUIComponent : ViewComponent {
  Ref<FlaggedButton> Button;
  Ref<Engine::Image> Icon;
  Ref<Engine::Animation> Animation;
  Ref<TimerView> Timer;
  Ref<DataBinding::StateElementBase> Notification;  // 0 if the collection is new to the player, otherwise 1

  static void DeclareFields(Framework::Fields<HUDOfferIconUIComponent> fields);
};

struct OffersHUDPanelUIComponent : ViewComponent {
  Ref<HUDOfferIconUIComponent> OfferIconTemplate;
  Ref<Engine::Object> ItemsContent;
  Ref<FlaggedButton> StoreButton;
  Ref<Engine::Animation> StoreIconAnimation;
  Ref<NotifyUIComponent> ShopNotifyUIComponent;

  static void DeclareFields(Framework::Fields<OffersHUDPanelUIComponent> fields);
};

class OffersHUDPanelView : public ActivationView<OffersHUDPanelViewModel, OffersHUDPanelUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { _icons.clear(); }
  void CreateIcon(HUDOfferIconViewModel& icon);

  std::vector<std::unique_ptr<ViewBase>> _icons;
};

struct OffersHUDPanelViewFactory : ViewFactory<OffersHUDPanelUIComponent, OffersHUDPanelViewModel, OffersHUDPanelView> {
};

}  // namespace Zendrik::Game
