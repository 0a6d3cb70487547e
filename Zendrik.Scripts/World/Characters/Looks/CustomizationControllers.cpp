// Services that change the looks of all characters that show the player, whenever the player changes something. There
// are three such characters: one in the inventory, one at the power goals, and one for all other scenes.

#include <list>
#include <memory>

#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Running/SessionSteps.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"

namespace Zendrik::Game {

// Creates the builders that make the looks of the four characters, and updates the player's own character when gender,
// colours, hair, beard or weapon change.
class CharacterChangeStyleController final : public ISessionPreloader, public IDisposable {
 public:
  CharacterChangeStyleController(Shared::UserClientData& user, ClientData& clientData,
                                 const CharacterCustomizeCheatsModel& cheats)
      : _user(user), _clientData(clientData), _cheats(cheats) {}

  // Called when the player is loaded. Creates a builder for each of the four characters, which dresses it and gives it
  // its face, hair and weapon. The characters in the scenes find the builders in ClientData.
  Awaiter<> Load(CancellationToken token) override {
    _description = co_await ViewDescriptionManager::GetViewDescription<CharacterStyleViewDescription>(
        CharacterStyleViewDescription::ViewDescriptionId);
    if (token.IsCancelled()) co_return;
    if (!_description) throw Framework::InvalidOperationError("There is no CharacterStyleViewDescription.");

    const auto make = [this](std::string_view name, const Shared::CharacterCustomizeData* style) {
      return &_facades.emplace_back(name, _user, style, _description, _cheats);
    };
    _clientData.SelfCustomizationBuilder = make("Self", &_user.Customization());
    _clientData.EnemyCustomizationBuilder = make("Enemy", nullptr);  // it gets a style when the player meets somebody
    _clientData.InventoryCustomizationBuilder = make("Inventory", &_user.Customization());
    _clientData.TrophyCustomizationBuilder = make("Trophy", &_user.Customization());

    // From now on, the player's own character changes as soon as the player chooses another hair colour, for example.
    // The other characters are updated when they are shown.
    CreateObservers(*_clientData.SelfCustomizationBuilder);
  }

  void Dispose() override {
    _allObservers.clear();

    // `_facades` owns the builders, and ClientData only points to them. So these pointers are reset first.
    _clientData.SelfCustomizationBuilder = _clientData.EnemyCustomizationBuilder = nullptr;
    _clientData.InventoryCustomizationBuilder = _clientData.TrophyCustomizationBuilder = nullptr;
    _facades.clear();
    if (_description) ViewDescriptionManager::Release(std::exchange(_description, {}));
  }

 private:
  void CreateObservers(CharacterCustomizeBuilderFacade& self) {
    Shared::CharacterCustomizeData& style = _user.Customization();
    Shared::EquipmentData& weapon = _user.GetEquipment(WeaponItemType);
    CharacterStyleBuilder& builder = self.CharacterStyleBuilder;
    _allObservers.emplace_back(style.HairColorIndex, [&builder] { builder.UpdateHairColor(); });
    _allObservers.emplace_back(style.SkinColorIndex, [&builder] { builder.UpdateSkinColor(); });
    _allObservers.emplace_back(style.HairStyles, [&builder] { Forget(builder.UpdateHairStyle()); });
    _allObservers.emplace_back(style.BeardStyle, [&builder] { Forget(builder.UpdateBeardStyle()); });
    _allObservers.emplace_back(style.SelectedGender, [&self] { Forget(self.FullRebuildCharacter()); });
    _allObservers.emplace_back(
        weapon, [&self, &weapon] { Forget(self.UpdateWeapon(weapon.GradeInterval().EquipmentCollectionId)); });
  }

  Shared::UserClientData& _user;
  ClientData& _clientData;
  const CharacterCustomizeCheatsModel& _cheats;
  Ref<CharacterStyleViewDescription> _description;
  std::list<CharacterCustomizeBuilderFacade> _facades;
  std::list<Shared::SharedDataObserver> _allObservers;
};

// Updates the clothes of the three characters that show the player, at most once in a tick.
class EquipCustomizeCharacterController final : public ISessionPreloader,
                                                public IScopeLoader<PathInstaller>,
                                                public IScopeTickable<SessionInstaller>,
                                                public IDisposable {
 public:
  EquipCustomizeCharacterController(ClientData& clientData, Shared::UserClientData& user)
      : _clientData(clientData), _user(user) {}

  // Three characters show the player: in the inventory, at the power goals (Trophy), and elsewhere (Self).
  Awaiter<> Load(CancellationToken) override {
    _facades = {_clientData.SelfCustomizationBuilder, _clientData.InventoryCustomizationBuilder,
                _clientData.TrophyCustomizationBuilder};
    NoteLooks();  // so that only later changes lead to an update
    ListenToEquipment();
    ListenToSkins();
    ListenToGender();
    co_return;
  }

  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    return _clientData.SelfCustomizationBuilder->CharacterEquipBuilder.UpdateDirtySlotsCustomize();
  }

  void ScopeTick() override {
    const bool hasSkinChanged = std::exchange(_needUpdateSkin, false);
    const bool hasEquipmentChanged = std::exchange(_needUpdateSlotsCustomize, false);
    const bool hasBackpackChanged = std::exchange(_needUpdateBackpackSkin, false);
    for (CharacterCustomizeBuilderFacade* facade : _facades) {  // one for each character that shows the player
      EquipCustomize& builder = facade->CharacterEquipBuilder;
      if (hasSkinChanged) Forget(builder.UpdateAllEquipCustomize());
      if (hasEquipmentChanged) Forget(builder.UpdateDirtySlotsCustomize());
      if (hasBackpackChanged) Forget(builder.UpdateBackpackCustomize());
    }
  }

  void Dispose() override {
    _slots.clear();
    _allObservers.clear();
    _facades.clear();
  }

 private:
  void NoteLooks() {
    for (CharacterCustomizeBuilderFacade* facade : _facades) {
      for (const auto& slot : facade->Provider.EquipCustomizeData().Slots())
        facade->CharacterEquipBuilder.SetSlot(*slot);
    }
  }

  // The character on the board always wears the player's equipment. The other two may show clothes that the player only
  // looks at.
  void ListenToEquipment() {
    for (const auto& slot : _clientData.SelfCustomizationBuilder->Provider.EquipCustomizeData().Slots()) {
      _slots.push_back(
          slot->IntervalIndex.Changed.Listen(Framework::On<&EquipCustomizeCharacterController::SetSlotsDirty>(this)));
    }
  }

  // ScopeTick reads these flags, and updates the characters.
  void ListenToSkins() {
    Shared::CharacterCustomizeData& style = _user.Customization();
    _allObservers.emplace_back(style.SelectedSkin, [this] { _needUpdateSkin = true; });
    _allObservers.emplace_back(_user.PreviewSelectedSkin(), [this] { _needUpdateSkin = true; });
    _allObservers.emplace_back(style.SelectedBackpackSkin, [this] { _needUpdateBackpackSkin = true; });
    _allObservers.emplace_back(_user.PreviewSelectedBackpackSkin(), [this] { _needUpdateBackpackSkin = true; });
  }

  // ClearSlotsInfo makes the next update load the clothes for the new gender. The first character, the one on the
  // board, is left out, because CharacterChangeStyleController updates it.
  void ListenToGender() {
    _allObservers.emplace_back(_user.Customization().SelectedGender, [this] {
      for (std::size_t i = 1; i < _facades.size(); ++i) _facades[i]->CharacterEquipBuilder.ClearSlotsInfo();
    });
  }

  // Called when one of the player's items gets another look, such as by an upgrade.
  void SetSlotsDirty(const int&, const int&) {
    const bool wearsSkin = !_user.Customization().SelectedSkin.IsEmpty();
    if (wearsSkin) {
      // A skin, which is a whole costume, shows its boots only if the player has boots. So it may look different now.
      _needUpdateSkin = true;
    } else {
      _needUpdateSlotsCustomize = true;
    }
  }

  ClientData& _clientData;
  Shared::UserClientData& _user;
  std::vector<CharacterCustomizeBuilderFacade*> _facades;  // the own one first
  std::vector<Framework::Subscription> _slots;
  std::list<Shared::SharedDataObserver> _allObservers;
  bool _needUpdateSlotsCustomize = false, _needUpdateSkin = false, _needUpdateBackpackSkin = false;
};

const Services<CharacterCustomizeCheatsModel, CharacterChangeStyleController, EquipCustomizeCharacterController>
    services;

}  // namespace Zendrik::Game
