/*
 * Loads view descriptions and related assets from short JSON texts and checks what they work out
 * from them: lookups by id, defaults, values derived from position or name, and complaints about
 * content that doesn't fit. Each fixture hands its files to ContentTest under the names by which
 * they are loaded and by which they refer to one another. The tests then fetch assets with Load
 * and compare the messages in Logged, which add up during a test, so the order of loads and checks
 * matters.
 */
#include <gmock/gmock.h>

#include "Engine/Tests/ContentTest.h"
#include "Zendrik.Scripts/Features/Avatars/StoryCharacterViewDescription.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardViewDescriptions.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"
#include "Zendrik.Scripts/Features/Quests/QuestViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryLineViewDescriptions.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadViewDescription.h"
#include "Zendrik.Scripts/Interface/Components/NativeSizeImage.h"
#include "Zendrik.Scripts/World/Characters/CharacterViewDescriptions.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipmentViewDescriptions.h"

namespace Zendrik::Game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct ViewDescriptionsTest : Engine::ContentTest {
  using ContentTest::ContentTest;

  // Expects the asset to be there after one frame at most. The result is dereferenced without a
  // check, so the key must belong to a file of the fixture and hold a T. The reference is used
  // after the handle has gone.
  template <class T>
  T& Load(std::string_view key) {
    const auto handle = Application->Assets().Load<T>(key);
    if (!handle.IsDone()) Step();
    return *handle.Result();
  }
};

// "race" gives a Tournament a plain EventView on purpose, and "party" leaves out everything. The
// road writes its quests in three ways: an id alone, an id with a filled-in view, and an id with
// just the name of the view's class.
struct EventLooksTest : ViewDescriptionsTest {
  EventLooksTest()
      : ViewDescriptionsTest(
            {{"rush.json", R"({ "EventViewDescription": { "Type": "MiniBaseRush", "View": { "MiniEventView": {
                                "Name": "base_rush", "Icon": "rush", "PopUpWindowType": "CardBoom" } } } })"},
             {"race.json", R"({ "EventViewDescription": { "Type": "Tournament", "View": { "EventView": {} } } })"},
             {"party.json", R"({ "EventViewDescription": {} })"},
             {"road.json", R"({ "TrophyRoadViewDescription": { "Quests": [
                                ["first"],
                                ["second", { "TrophyRoadQuestBannerView": {
                                  "DoNotShowInTrophyRoadScreen": true, "NameParams": ["3"], "TypeReward": "Item" } }],
                                ["second", "TrophyRoadQuestEquipmentCollectionView"]] } })"},
             {"daily.json", R"({ "DailyQuestsViewDescription": {
                                "QuestViews": [["kill", "kill_text", "skull"], ["win_week_", "win_text"]],
                                "MilestoneViews": [["kill", 2]] } })"}}) {}
};

TEST_F(EventLooksTest, AnEventHasTheViewOfItsType) {
  const auto& rush = Load<EventViewDescription>("rush");
  // A cast to a reference throws if the view has another type, so a wrong class fails the test
  // here.
  const auto& mini = dynamic_cast<MiniEventView&>(*rush.View);
  EXPECT_EQ(mini.Name, "base_rush");
  EXPECT_EQ(dynamic_cast<IEventIcon&>(*rush.View).Icon.Key, "rush");
  EXPECT_EQ(mini.PopUpWindowType, PopUpWindowType::CardBoom);
  EXPECT_EQ(Load<EventViewDescription>("party").Type, EventType::Default);
  // This has to come before "race" is loaded, because that load logs a message.
  EXPECT_THAT(Logged, IsEmpty());

  // The view that doesn't fit is reported and replaced by one of the right type, so code that
  // relies on the type of the event still finds what it expects.
  EXPECT_NE(dynamic_cast<TournamentEventView*>(Load<EventViewDescription>("race").View.get()), nullptr);
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("race (EventViewDescription)] The view is not that of a Tournament")));
}

TEST_F(EventLooksTest, ViewsAreFoundById) {
  const auto& quests = Load<TrophyRoadViewDescription>("road").Quests;
  // Both entries for "second" stay in the list and can be reached by index, as quests[1] is below.
  // Only the lookup by id has to choose between them.
  EXPECT_EQ(quests.size(), 3u);
  // A quest that names no view gets one that shows a counter.
  EXPECT_EQ(quests.TryGetView("first")->View->Type(), TrophyQuestViewType::Counter);
  EXPECT_EQ(quests.TryGetView("second")->View->Type(), TrophyQuestViewType::EquipmentCollection) << "the last wins";
  EXPECT_EQ(quests.TryGetView("third"), nullptr);
  const auto& banner = dynamic_cast<TrophyRoadQuestBannerView&>(*quests[1].View);
  EXPECT_TRUE(banner.DoNotShowInTrophyRoadScreen);
  EXPECT_THAT(banner.NameParams, ElementsAre("3"));

  const auto& daily = Load<DailyQuestsViewDescription>("daily");
  EXPECT_EQ(daily.MilestoneViews.TryGetView("kill")->Index, 2);
  // Quests that come in weeks or variants share one view. The endings "_week_" and "_variant_"
  // with their numbers are left out in either order, so "kill_week_1_variant_20" leads to "kill".
  for (const char* id : {"kill", "kill_week_12", "kill_variant_3", "kill_week_1_variant_20", "kill_variant_2_week_1"}) {
    const QuestView* const view = daily.QuestViews.TryGetView(id);
    // A view that isn't found gives an empty key here, so the test reports the id instead of
    // crashing.
    EXPECT_EQ(view ? view->Icon.Key : "", "skull") << id;
  }
  // An id that is listed exactly as asked is found as it stands, even if it looks like the
  // beginning of an ending.
  EXPECT_EQ(daily.QuestViews.TryGetView("win_week_")->Description, "win_text");
  // Without a number, "_week_" is no ending, so this doesn't lead to "kill".
  EXPECT_EQ(daily.QuestViews.TryGetView("kill_week_"), nullptr);
  EXPECT_THAT(Logged, IsEmpty());
}

// The files hold repeated and empty entries on purpose: Night has two looks, the pool Bosses is
// listed twice, and one pool is null.
struct PlaceLooksTest : ViewDescriptionsTest {
  PlaceLooksTest()
      : ViewDescriptionsTest(
            {{"Forest.json", R"({ "PathAreaViewDescription": { "Rules": "Rules", "NpcsContainer": "Npcs" } })"},
             {"Rules.json", R"({ "LandingZoneGenerationRules": { "CustomizationChunkDataContainers": [
                                 ["Day", "Sunny"], ["Night", "Dark"], ["Night", "Sunny"]] } })"},
             {"Sunny.json", R"({ "CustomizationChunkData": {} })"},
             {"Dark.json", R"({ "CustomizationChunkData": {} })"},
             {"Npcs.json", R"({ "NpcsContainer": { "Pools": ["Bosses", null, "Walkers", "Bosses"] } })"},
             {"Walkers.json", R"({ "NpcsPoolConfiguration": { "Type": { "NpcsTypeConfiguration": { "Ids": ["npc"] } },
                                   "Stages": [{ "Stage": 1, "Views": [{ "Template": "Walker", "Weight": 3 }, {}] },
                                              { "Stage": 5, "Views": [{ "Size": 1.5 }] }] } })"},
             {"Bosses.json", R"({ "NpcsPoolConfiguration": { "Stages": [{ "Views": [{ "Avatar": "king" }] }] } })"},
             {"Tiles.json", R"({ "TileViewStates": {
                                 "Fork": {
                                   "Icon": { "IsEnabled": true, "AnimationPreset": { "ToColor": "Shifted" } },
                                   "TileVFXPrefabs": { "Stand": { "AssetReference": "Dust", "DisableAtState": "Dead" },
                                                       "Complete": { "AssetReference": "Smoke", "DisableAtState": "None" },
                                                       "Idle": { "DisableAtState": "Dead" } } },
                                 "AnimationPresets": { "pulse": { "Loop": true } } } })"},
             {"Base.json", R"({ "BuilderViewDescription": { "BuildingViews": [
                                 { "BuildingId": "barn_basic" }, { "BuildingId": "WeaponConstructor_bat_upgrade" }],
                                 "NpcSupplySenders": [["ann", "barn_basic"]] } })"},
             {"Levels.json", R"({ "PathDifficultySettings": { "DifficultyInfo": [[-5], [0], [10]] } })"}}) {}
};

TEST_F(PlaceLooksTest, AnAreaHasLooksOverTheDayAndNpcs) {
  const auto& forest = Load<PathAreaViewDescription>("Forest");
  // Night is listed with Dark and then with Sunny, and the first wins, unlike the quests of the
  // trophy road, where the last does. Comparing addresses also shows that a reference in a file
  // and a load by key lead to the same object.
  EXPECT_EQ(forest.GetCustomizationChunkData(LandingZoneDayCycleType::Night), &Load<CustomizationChunkData>("Dark"));
  EXPECT_EQ(forest.GetCustomizationChunkData(LandingZoneDayCycleType::Morning), nullptr);
  const auto looks = forest.NpcsContainer->GetAllNpc();
  // Bosses brings one look and Walkers three, two from its first stage and one from its second,
  // which makes 4. The null pool is skipped.
  ASSERT_EQ(looks.size(), 4u) << "a pool that is listed twice counts once";
  EXPECT_EQ(looks[0]->Avatar.Key, "king");
  EXPECT_EQ(looks[1]->Template.Key, "Walker");
  // Pools keeps the list as it was written, with the null at index 1, so Walkers is at index 2.
  EXPECT_EQ(forest.NpcsContainer->Pools[2]->Stages[0].Views[0].Weight, 3);
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(PlaceLooksTest, TilesHaveEffectsThatComeAndGo) {
  const auto& tiles = Load<TileViewStates>("Tiles");
  EXPECT_THAT(Logged, IsEmpty());
  EXPECT_EQ(tiles.States.size(), 19u);
  const TileViewState& fork = *tiles.States.at("fork_1");
  // The map points at the fields of the asset and holds no copies, so a state is the same object
  // whether it is reached by its id or by its field.
  EXPECT_EQ(&fork, &tiles.Fork);
  EXPECT_EQ(fork.Icon.AnimationPreset.ToColor, ColorType::Shifted);
  // The file gives no curve, and the default returns its input here.
  EXPECT_EQ(fork.Icon.AnimationPreset.Curve.At(0.25f), 0.25f);
  EXPECT_EQ(fork.TileVFXPrefabs.Find(TileStateType::Stand)->AssetReference.Key, "Dust");
  // Searches the other way round: given the state in which effects end, it lists the states whose
  // effects end there. Stand and Idle name Dead, while Complete names None and is left out.
  EXPECT_THAT(fork.GetDisableVFXByType(TileStateType::Dead), ElementsAre(TileStateType::Stand, TileStateType::Idle));
  // The name isn't written in the preset, it is taken from the key.
  EXPECT_EQ(tiles.AnimationPresets.Find("pulse")->Name, "pulse");
}

TEST_F(PlaceLooksTest, WhatFollowsFromTheRestIsNotAuthored) {
  const auto& buildings = Load<BuilderViewDescription>("Base").BuildingViews;
  EXPECT_FALSE(buildings[0].IsUpgradedWeapon());
  // Whether a building is an upgraded weapon is read from its id: "WeaponConstructor_bat_upgrade"
  // is one, "barn_basic" isn't.
  EXPECT_TRUE(buildings[1].IsUpgradedWeapon());
  // The row gives only the number 10. Its difficulty is its position counted from zero, so the
  // third row has 2.
  EXPECT_EQ(Load<PathDifficultySettings>("Levels").DifficultyInfo[2].Difficulty, 2);
}

// Again, some entries clash on purpose: two pieces of equipment are called "hat", a preset repeats
// an exclusion, and "happy" is listed three times, the first time without a picture.
struct CharacterLooksTest : ViewDescriptionsTest {
  CharacterLooksTest()
      : ViewDescriptionsTest({{"set.json", R"({ "EquipmentCollectionViewDescription": { "Views": [
                               { "EquipmentId": "hat", "Icon": "hat_icon", "CustomizeAssets": [["Female", "hat_mesh"]] },
                               { "EquipmentId": "hat" }, { "EquipmentId": "boots" }] } })"},
                              {"hat_icon.json", R"({ "Sprite": { "Size": [200, 100] } })"},
                              {"hat_mesh.json", R"({ "CharacterBodyPartResourcesAsset": {} })"},
                              {"style.json", R"({ "CharacterStyleViewDescription": {
                                 "BeardStyleData": [{}, {}, {}, {}, {}, {}, {}],
                                 "MaleHairStyleData": [{}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}],
                                 "FemaleHairStyleData": [{}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}],
                                 "SkinColors": [[1, 0, 0], [], []], "HaircutColors": [[], [], [], [], [], []],
                                 "FemaleEmptyPartAsset": "hat_mesh" } })"},
                              {"step.json", R"({ "StoryLineViewDescription": {
                                "SceneSelectionData": { "PreferScene": "Raid" },
                                "Filter": ["StoryLineViewDescription", "Lost"],
                                "ExcludedElements": ["a", "b"], "ExcludedPresets": ["preset", null] } })"},
                              {"preset.json", R"({ "ExclusionUIDataPreset": { "Exclusions": ["b", "c", "c"] } })"},
                              {"Who_transmitter.json", R"({ "StoryCharacterViewDescription": { "Emotions": [
                                ["sad"], ["happy"], ["happy", "smile"], ["happy", "grin"]] } })"}}) {}
};

TEST_F(CharacterLooksTest, AnImageTakesThePictureAndSizeOfAPieceOfEquipment) {
  const auto& set = Load<EquipmentCollectionViewDescription>("set");
  // Of the two hats, the first is found, which is the one with an icon and a mesh.
  const EquipmentView& hat = set.GetView("hat");
  EXPECT_EQ(hat.CustomizeAssets[0].Gender, GenderType::Female);
  // Equipment that lists no assets of its own gets two entries by default.
  EXPECT_EQ(set.GetView("boots").CustomizeAssets.size(), 2u);
  // GetView returns a reference, so for an unknown id it gives a view without an icon instead of
  // null.
  EXPECT_EQ(set.GetView("cape").Icon.Key, "");

  const auto makeImage = [&]() -> NativeSizeImage& {
    Engine::Object& object = AddObject("image");
    // Moves the upper anchor away from the lower one. SetupIcon has to bring them together again,
    // so that the size of the rectangle is its own and doesn't depend on its parent.
    object.Add<Engine::Rectangle>().SetAnchorMax({1, 1});
    return object.Add<NativeSizeImage>();
  };
  NativeSizeImage &shown = makeImage(), &calledOff = makeImage(), &destroyed = makeImage();
  Framework::CancellationSource source;
  // Starts four loads of the same icon: for an image that stays, one that is called off, one that
  // is destroyed and none at all.
  const auto first = hat.SetupIcon(shown), second = hat.SetupIcon(calledOff, source.Token()),
             third = hat.SetupIcon(destroyed), fourth = hat.SetupIcon(nullptr);
  // The cancellation and the destruction come before Step, while the icon is still loading. After
  // it, they would come too late to test anything.
  source.Cancel();
  DestroyNow(destroyed.Owner());
  Step();
  EXPECT_EQ(shown.Sprite(), first.GetResult());
  const auto& rectangle = *shown.Owner().Find<Engine::Rectangle>();
  EXPECT_EQ(rectangle.AnchorMax(), rectangle.AnchorMin());
  // The sprite measures 200 by 100, and a hundred of its pixels make one unit of the interface, so
  // the rectangle becomes 2 by 1.
  EXPECT_EQ(rectangle.Size(), (Vector2{2, 1}));
  EXPECT_EQ(calledOff.Sprite(), nullptr);
  // Calling off only keeps the image from being changed. The load still completes and returns the
  // sprite, as it does when the image is destroyed or null.
  EXPECT_EQ(second.GetResult(), first.GetResult());
  EXPECT_EQ(third.GetResult(), first.GetResult());
  EXPECT_EQ(fourth.GetResult(), first.GetResult());
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(CharacterLooksTest, StylesFitTheConfiguration) {
  const auto& style = Load<CharacterStyleViewDescription>("style");
  // The file names an empty part for women only, and the other one stays null.
  EXPECT_EQ(style.EmptyPartAsset(GenderType::Male), nullptr);
  EXPECT_EQ(style.EmptyPartAsset(GenderType::Female), &Load<CharacterBodyPartResourcesAsset>("hat_mesh"));
  // The file has seven beard styles, and the message asks for one less, 6. ElementsAre also
  // demands that the hair styles and colors bring no message.
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("BeardStyleData count is not valid. Update "
                                            "CustomizationDescription.BeardsCount to value 6")));
}

TEST_F(CharacterLooksTest, AStoryStepLeavesSomeElementsUsable) {
  const auto& step = Load<StoryLineViewDescription>("step");
  EXPECT_EQ(step.SceneSelectionData.PreferScene, PreferSceneType::Raid);
  // "a" and "b" are the step's own, and the preset adds "b", "c" and "c". Repeated names are
  // dropped, the order of first mention stays, and the null preset is skipped.
  EXPECT_THAT(step.ExcludedFromBlockUiElements(), ElementsAre("a", "b", "c"));
  // The filter in the file lists types by name, and Blocks compares them with the type it is
  // given.
  EXPECT_TRUE(step.Blocks(typeid(StoryLineViewDescription)));
  EXPECT_FALSE(step.Blocks(typeid(StoryCharacterViewDescription)));

  const auto& who = Load<StoryCharacterViewDescription>("Who_transmitter");
  // The first "happy" has no picture and is passed over, so the next one, "smile", wins over
  // "grin". "sad" has only an entry without a picture, so it counts as missing.
  EXPECT_EQ(who.TryGetEmotion("happy")->Key, "smile");
  EXPECT_EQ(who.TryGetEmotion("sad"), nullptr);
  EXPECT_THAT(Logged, IsEmpty());
}

}  // namespace
}  // namespace Zendrik::Game
