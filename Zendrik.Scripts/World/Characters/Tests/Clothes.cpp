/*
 * Checks that the clothes of the player's own character follow upgrades and skins, with the real
 * controllers and builders running in a session. The fixture writes a small configuration and
 * content, loads the controllers, and lets a Mirror note what is put on. A test changes the
 * player's data and then calls Changes, which runs one tick, waits for the loading and hands over
 * the notes. So each expectation covers only what happened since the previous call.
 */
#include <fmt/format.h>

#include "Engine/Scopes/Scope.h"
#include "Engine/Tests/ContentTest.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Running/SessionSteps.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"

namespace Zendrik::Game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Notes what is put on, but for what is only hair.
struct Mirror : Engine::Component, ICharacterCustomizationObserver {
  std::vector<std::string> Worn;

  void OnBodyPartChanged(GenderType, BodyPartType part, CharacterBodyPartResourcesAsset* asset) override {
    // Relies on the order of BodyPartType, in which the parts of clothing come before Haircut. An
    // emptied part also arrives with an asset, named NoPart.
    if (part < BodyPartType::Haircut) Worn.push_back(asset->Name());
  }
  void OnGenderChanged(GenderType) override {}
  void OnSkinColorChanged(const Color&) override {}
  void OnHairColorChanged(const Color&) override {}
  void OnWeaponChanged(WeaponViewDescription*) override {}
  void ChangeHairCutState(bool) override {}
  void ChangeBeardState(bool) override {}
};

// Every item has three grades: of the first set, of the knight's, and of one that has no look.
std::string KnightsConfiguration() {
  // Each look has exactly one grade, so the index of a grade is also that of its look: 0 is
  // collection_0, 1 is knight, 2 is dragon.
  constexpr std::string_view item = R"({"intervals": [
    {"collection_id": "collection_0", "grades": [{"id": "plain", "upgrade_action": "empty"}]},
    {"collection_id": "knight", "grades": [{"id": "fine", "upgrade_action": "empty"}]},
    {"collection_id": "dragon", "grades": [{"id": "new", "upgrade_action": "empty"}]}]})";
  // Only the format string needs doubled braces. The inserted texts aren't parsed, so theirs stay
  // single.
  return fmt::format(R"({{"equipment": {{"equipment_weapon": {0}, "equipment_hat": {0}, "equipment_torso": {0},
                                         "equipment_backpack": {0}}},
                         "skins": {{"clown": {1}}}, "backpack_skins": {{"balloons": {1}}}}})",
                     item, R"({"equip_skin_action_id": "empty", "un_equip_skin_action_id": "empty"})");
}

struct ClothesTest : Engine::ContentTest {
  ClothesTest()
      : ContentTest({{"Knight.set.json", R"({
          "EquipmentCollectionViewDescription_knight": { "EquipmentCollectionViewDescription": { "Views": [
            { "EquipmentId": "equipment_hat", "CustomizeAssets": [["Male", "Helmet"]] },
            { "EquipmentId": "equipment_torso", "CustomizeAssets": [["Male", "Mail"]] },
            { "EquipmentId": "equipment_backpack", "CustomizeAssets": [["Male", "Shield"]] }] } },
          "SkinViewDescription_clown": { "SkinViewDescription": { "Customize": ["Nose", "Bonnet", "Ruff"] } },
          "BackpackSkinViewDescription_balloons": { "BackpackSkinViewDescription": {
            "CustomizeAssets": [["Male", "Balloons"]] } },
          "SurvivorPaint": { "Material": {} },
          "Helmet": { "CharacterBodyPartResourcesAsset": { "Part": "Head" } },
          "Mail": { "CharacterBodyPartResourcesAsset": { "Part": "Torso" } },
          "Shield": { "CharacterBodyPartResourcesAsset": { "Part": "Backpack" } },
          "Nose": { "CharacterBodyPartResourcesAsset": { "Part": "Mask" } },
          "Bonnet": { "CharacterBodyPartResourcesAsset": { "Part": "Head", "Gender": "Female" } },
          "Ruff": { "CharacterBodyPartResourcesAsset": { "Part": "Torso" } },
          "Balloons": { "CharacterBodyPartResourcesAsset": { "Part": "Backpack" } } })"}}) {
    // These files supply what the JSON above lacks, such as the clothes of the first set. They
    // must be in place before the Application is created on this folder.
    std::filesystem::copy("Content/Characters/Looks.set.json", Folder / "content");
    std::filesystem::copy("Content/Characters/StyleIcons.set.json", Folder / "content");
    Application.emplace(Engine::ApplicationOptions{Folder / "data", Folder / "content"});
    Session.emplace("Session", [this](Engine::ScopeBuilder& builder) {
      builder.AddInstance(Player.User);
      builder.AddInstance(Client);
      for (const char* name :
           {"CharacterCustomizeCheatsModel", "CharacterChangeStyleController", "EquipCustomizeCharacterController"}) {
        // Found by name, because the controllers are defined inside a .cpp file and can't be named
        // as types here.
        builder.Add(*Engine::ServiceClass::Find(name));
      }
    });
    for (ISessionPreloader& preloader : Session->ResolveAll<ISessionPreloader>()) {
      // The first controller fills the pointers in ClientData that the second one reads in its
      // Load. So each gets five frames to finish before the next begins.
      Forget(preloader.Load({}));
      for (int frame = 0; frame < 5; ++frame) Step();
    }
    Own = AddObject("Own").Add<Mirror>();
    Client.SelfCustomizationBuilder->CharacterBodyPartBuilder.AddObserver(*Own);
  }
  ~ClothesTest() override {
    // The session ends first, since its controllers still use the descriptions that are released
    // next.
    Session.reset();
    ViewDescriptionManager::ReleaseAll();
    // An unexpected log entry fails any test here. A test that expects one has to take it out of
    // Logged.
    EXPECT_THAT(Logged, IsEmpty());
  }

  // What is put on after the next tick.
  std::vector<std::string> Changes() {
    Session->Resolve<IScopeTickable<SessionInstaller>>().ScopeTick();
    // The tick only starts the updates; their assets arrive during the following frames.
    for (int frame = 0; frame < 10; ++frame) Step();
    return std::exchange(Own->Worn, {});
  }
  void Upgrade(std::string_view item, int grade = 1) { Player.User.GetEquipment(item).GradeIndex.SetValue(grade); }

  Shared::TestPlayer Player{KnightsConfiguration()};
  ClientData Client;
  std::optional<Engine::Scope> Session;
  Ref<Mirror> Own;
};

TEST_F(ClothesTest, FollowEquipmentAndSkins) {
  Shared::CharacterCustomizeData& style = Player.User.Customization();
  // Load has noted the current looks as already worn, so the first tick finds nothing to do.
  EXPECT_THAT(Changes(), IsEmpty());

  Upgrade("equipment_hat");
  EXPECT_THAT(Changes(), ElementsAre("Helmet"));
  EXPECT_THAT(Changes(), IsEmpty());

  // A skin covers only what has been upgraded, and the first set has no backpack.
  style.SelectedSkin.Description.SetValue(&Player.Configuration.Skins.Get("clown"));
  // The nose is a mask, for which there is no item, so it shows regardless of upgrades. The hat is
  // upgraded, but the bonnet is marked Female and stays out.
  EXPECT_THAT(Changes(), ElementsAre("Nose", "NoPart"));
  Upgrade("equipment_torso");
  Upgrade("equipment_backpack");
  // While a skin is worn, an upgrade asks for a full update, so the nose is put on again too. Both
  // upgrades fall into one tick and cause one update.
  EXPECT_THAT(Changes(), ElementsAre("Nose", "Ruff", "Shield"));

  style.SelectedBackpackSkin.Description.SetValue(&Player.Configuration.BackpackSkins.Get("balloons"));
  EXPECT_THAT(Changes(), ElementsAre("Balloons"));
  style.SelectedSkin.Description.SetValue(nullptr);
  // The shield is put on with the other items, and then the backpack skin, which is still chosen,
  // takes its place. The last entry for a part is what the character ends up wearing.
  EXPECT_THAT(Changes(), ElementsAre("Helmet", "Mail", "Shield", "Balloons"));
}

TEST_F(ClothesTest, WithoutALookAreReplacedByTheFirst) {
  Upgrade("equipment_hat");
  Upgrade("equipment_torso", 2);
  // Grade 2 belongs to the dragon set, which has no description, so the torso falls back to the
  // first set's jacket. The hat keeps its knight's look.
  EXPECT_THAT(Changes(), ElementsAre("Helmet", "BlueJacket"));
  EXPECT_THAT(std::exchange(Logged, {}), ElementsAre(testing::HasSubstr("EquipmentCollectionViewDescription_dragon")));
}

}  // namespace
}  // namespace Zendrik::Game
