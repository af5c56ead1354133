#include "game/persistence/snapshot.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/date.h"
#include "engine/platform/game_services.h"
#include "engine/scene/game.h"
#include "engine/storage/files.h"
#include "engine/storage/split.h"
#include "engine/storage/store.h"
#include "game/foundation/prefs.h"
#include "game/foundation/variable.h"
#include "game/persistence/platform_save.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/start.h"

using engine::Date;
using Prefs = FileBasedPrefs;
namespace files = engine::files;
namespace services = engine::services;

class Snapshot : public testing::Test {
 protected:
  using Numbers = std::vector<std::pair<std::string, int>>;
  using Texts = std::vector<std::pair<std::string, std::string>>;
  static constexpr int absent = -77;

  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  engine::Ref<SavingData> save = SavingData::fresh();

  ~Snapshot() override { Date::pretend({}); }

  void restore(const std::string& text) {
    save->LoadConfirm(SavingDataClass::LoadFromCloud(text).value());
  }
  static void expect(const Numbers& numbers, const Texts& texts = {}) {
    for (const auto& [key, value] : numbers) EXPECT_EQ(Prefs::GetInt(key, absent), value) << key;
    for (const auto& [key, text] : texts) EXPECT_EQ(Prefs::GetString(key, "absent"), text) << key;
  }
};

TEST_F(Snapshot, carriesAllProgressThroughItsFileIntoAnEmptyStore) {
  Numbers numbers;
  for (const char* key : {"bld_mine",
                          "bld_campForgeEnchanter",
                          "skill_necrSpec_Zombies",
                          "prisonEndless",
                          "rustySword",
                          "honey",
                          "cryptEndless",
                          "ruby",
                          "tower_score",
                          "KilledMonsters",
                          "money",
                          "gems",
                          "tutorial",
                          "tutorialCheck",
                          "tut_charScreen",
                          "tut_skillPoints",
                          "inviteNew",
                          "rate",
                          "maxRaids",
                          "curPoints5",
                          "curSkill0_spd",
                          "curSkill1_spc",
                          "curSkill5_str",
                          "dog0",
                          "arma5_hp",
                          "lynx1_dmg",
                          "dog2_def",
                          "NECROM_endurance",
                          "WARRIOR_strength",
                          "HUNTER_agility",
                          "WIZARD_intelegence",
                          "besty_count_rat",
                          "besty_max_bossSlime",
                          "besty_upper_ghostly_rat",
                          "besty_upper_small_slimeSmall",
                          "towerMods_Rush",
                          "PetSkl_thickHide",
                          "UnlPet_Bug",
                          "metTrader",
                          "towerBossLvlCounter3",
                          "statsMain_char2_coins",
                          "statsMain_char5_maxScore_Grotto",
                          "statsCur_char0_killed_elite",
                          "CurLocation_1",
                          "sharedRaid_1",
                          "CurDeepChar_1_location_15",
                          "CurClearedChar_2_location_0",
                          "addClearedFloors_3_4",
                          "CurScoreChar_4_location_9",
                          "radiantQuest_DAY",
                          "radiantQuest_DAY_COMPLETED",
                          "consecutive",
                          "todayCompleted",
                          "besty_rankReward_ratWarrior",
                          "hunt",
                          "hunt_value",
                          "hunt_reward"})
    numbers.emplace_back(key, 100 + int(numbers.size()));
  numbers.insert(numbers.end(),
                 {{"skill_block", 0}, {"oblivionPriceMod", 9}, {"chestSlots_Third", 15}});
  Texts texts{{"radiantToday", "hunt*"}};
  for (const char* key :
       {"pet4", "cur_3_bug", "all_0_porc", "chest4", "chest_Second0", "chest_Third14",
        "crafting_allEffectsValues", "forge_knownRecipes", "forge_knownRecipesDuplicates",
        "forge_knownRecipesWithSteel", "NotesState", "NeedLoading_ReturnToTheFortress_2",
        "CurInventory_0", "DeadCharacterData_5", "besty_prey_3", "story"})
    texts.emplace_back(key, std::string("{\"ü\":\n") + key + "}");
  const auto story = engine::makeAsset<SerializedVariable>();
  story->variableID = "story";
  story->variableType = SerializedVariable::VariablesTypes::String;
  save->dialogueVariables.push_back(story);
  for (const auto& [key, value] : numbers) Prefs::SetInt(key, value);
  for (const auto& [key, text] : texts) Prefs::SetString(key, text);

  Date::pretend(Date::of(2031, 3, 4, 5, 6));
  ASSERT_TRUE(save->CreateSave());
  const std::string written = files::read("Quarrydeep Saves/QDeep.qds").value();
  for (const std::string& form : {written, Prefs::DataScramblerCustom(written)}) {
    files::write(SavingData::path, form);
    Prefs::DeleteAll();
    save->SetData({});
    save->LoadData();
    expect(numbers, texts);
    expect({{"year", 2031}, {"month", 3}, {"day", 4}, {"hour", 5}, {"skill_spdAtck", 1}});
    expect({{"SlimeBoss", absent}});  // or the boss would be of level 0
    EXPECT_EQ(Prefs::GetInt("towerMods_temp_Rush"), Prefs::GetInt("towerMods_Rush"));
    save->SetData({});
    EXPECT_EQ(save->GameDataToString(), written);
  }
}

TEST_F(Snapshot, lacksNothingThatAPlayerHasAfterWeeks) {
  // The beginnings of keys that are not saved: for the run, this device, or from older versions.
  const auto mayBeMissing = engine::texts::split(
      "0_raid Endless FirstAwake NeedLoading NewItem clear counter_ cur dungData_ genFails "
      "helloWorld loc mercenary_ moneyDefault newDungeon prevLoc raidBaseline_ realDeep reloadDung "
      "savedMinimap sceneName skillsDefault staticData_ thisIsClear towerScoreOnStart "
      "Autosave autoLoot autosave badWordsCounter gamepad guildLvl inp_ lang last set_ "
      "1. autoResetSettings gpg_ reset update version",
      ' ');
  storeValuesOf("src/tests/play/runs/store_2026.json");
  for (const char* key : {"mysticInCamp", "onBuild_blacksmith", "mapWasShown"})
    Prefs::SetInt(key, 1);
  const auto before = engine::store::keys();
  const std::string text = save->GameDataToString();
  Prefs::DeleteAll();
  SettingsManager::StaticResetAllSettings();
  restore(text);
  for (const std::string& key : before)
    EXPECT_TRUE(Prefs::HasKey(key) ||
                std::ranges::any_of(
                    mayBeMissing, [&](const std::string& start) { return key.starts_with(start); }))
        << key;
}

TEST_F(Snapshot, isWrittenInTheFormThatOtherVersionsRead) {
  save->buildings = {"a", "b"};
  save->heroes = {"skill_block", "skill_blockIron"};
  save->mobs = {"rat", "bat", "imp"};
  for (const auto& [key, value] : Numbers{{"b", 7},
                                          {"money", 5},
                                          {"dog2_def", 7},
                                          {"A", 1},
                                          {"A_value", 3},
                                          {"A_reward", 50},
                                          {"B_reward", 40},
                                          {"consecutive", 2},
                                          {"besty_upper_small_imp", 8},
                                          {"maxLocationsInWM", 3},
                                          {"CurDeepChar_0_location_2", 4},
                                          {"statsMain_char0_allRaids_asRaid", 4}})
    Prefs::SetInt(key, value);
  Prefs::SetString("radiantToday", "A**B*");
  Prefs::SetString("chest5", "beyond its slots");
  const std::string text = save->GameDataToString();
  for (const char* piece :
       {R"("buildingsLvls":[0,7],"heroSkillsLvls":[1,0],"freeSkillPoints":[0,0,0,0,0,0],)",
        R"("gold":5,"gems":0,"tutorial":0,"chekcTutorial":0,"questsDaily":"A:1:3:50*B:0:0:40*",)"
        R"("questDate":"0:0:2:0","join":0,)",
        R"({"pets":[{"opened":0,"hp":0,"dmg":0,"spd":7,"curSkills":"","allSkills":""},)",
        R"("chestContent":["","","","","","","","","","","","","","",""],"chestSize":5,)",
        R"(,8,0,0],"towerModifiers")", R"("character_statistics":["0|0:0:4|0:)",
        R"("characters_currentFloor":["-1:-1:4:","-1:-1:-1:",)", R"(,"manualEdited":false,)"})
    EXPECT_NE(text.find(piece), text.npos) << piece;
  EXPECT_EQ(save->DATA()->mobsUppers.size(), 41u);
}

TEST_F(Snapshot, restoresWhatAFileWrittenByHandHoldsAndLeavesTheRest) {
  save->buildings = {"a", "b", "c"};
  for (const char* key : {"c", "consecutive", "WARRIOR_endurance", "statsMain_char0_allRaids",
                          "CurDeepChar_0_location_2", "CurDeepChar_0_location_4", "inviteNew"})
    Prefs::SetInt(key, 9);
  for (const char* key : {"chest3", "chest_Second4", "chest_Third0", "questInList2"})
    Prefs::SetString(key, "old");
  files::write(SavingData::path, R"({
    "fromTheFuture": {"x": [1]}, "buildingsLvls": [1, 2], "gold": 12, "oblivionPriceMob": 40,
    "chestSize": 3, "chestContent": ["a", "b", "c", "d"],
    "chestSize2": 8, "chestContent2": ["a", "b", "c", "d"],
    "attributes_End": [1, 2, 3, 4, 5], "curPet": ["dog", "bug"], "allPets": [{"pets": [{"spd": 7}]}],
    "characters_currentFloor": ["-1:2:x:5:"], "character_statistics": ["12|x|30:3|"],
    "questDate": "1:2:3", "questsDaily": "A:1:3:50*C:x:0:0*B:0:0:40*", "manualEdited": true })");
  save->LoadData();
  expect({{"a", 1},
          {"b", 2},
          {"c", 9},
          {"money", 12},
          {"oblivionPriceMod", 15},
          {"chestSlots", absent},
          {"chestSlots_Second", 8},
          {"WARRIOR_endurance", 9},
          {"dog0_def", 7},
          {"lynx0", 0},
          {"CurDeepChar_0_location_1", 2},
          {"CurDeepChar_0_location_2", 9},
          {"CurDeepChar_0_location_3", 5},
          {"CurDeepChar_0_location_4", 9},
          {"statsMain_char0_timeInGame", 12},
          {"statsMain_char0_allRaids", 9},
          {"statsMain_char0_killed_normal", 3},
          {"consecutive", 9},
          {"inviteNew", 9},
          {"A_reward", 50},
          {"C_reward", absent}},
         {{"chest2", "c"},
          {"chest3", ""},
          {"chest_Second3", "d"},
          {"chest_Second4", ""},
          {"chest_Third0", "old"},
          {"pet1", "bug"},
          {"radiantToday", "A*B*"},
          {"questInList1", "B"},
          {"questInList2", ""}});
  EXPECT_NE(save->GameDataToString().find(R"("manualEdited":true)"), std::string::npos);
}

TEST_F(Snapshot, countsAffixesRightWhenTheListOfCreaturesHasChangedItsLength) {
  save->mobs = {"rat", "bat"};
  Prefs::SetInt("besty_upper_mad_bat", 4);
  const std::string text = save->GameDataToString();
  Prefs::DeleteAll();
  save->mobs = {"rat", "bat", "imp"};
  restore(text);
  expect({{"besty_upper_mad_bat", 4}, {"besty_upper_poison_2_rat", absent}});
}

TEST_F(Snapshot, aBrokenFileChangesNothing) {
  Prefs::SetInt("money", 70);
  EXPECT_FALSE(SavingData::GetDATA());
  EXPECT_THROW(save->LoadData(), std::runtime_error);
  const std::string whole = save->GameDataToString();
  Prefs::SetInt("money", 80);
  for (const std::string& text :
       {std::string(), std::string("null"), std::string("\xFF\x01 no"), std::string("[1]"),
        std::string(R"({"gold": "much"})"), std::string(R"({"buildingsLvls": 3})"),
        whole.substr(0, whole.size() / 2), whole + "}", std::string(5000, '[')}) {
    files::write(SavingData::path, text);
    EXPECT_THROW(save->LoadData(), std::runtime_error) << text.substr(0, 30);
    EXPECT_EQ(Prefs::GetInt("money"), 80) << text.substr(0, 30);
  }
  std::filesystem::remove_all(files::dataFolder() + "/Quarrydeep Saves");
  files::write("Quarrydeep Saves", "in the folder's way");
  EXPECT_FALSE(save->CreateSave());
}

TEST_F(Snapshot, raidsDecideWhoIsAheadAndThenBuildings) {
  using Record = SavingDataClass;
  const Record built{.buildingsLvls = {30, 10}, .maxRaids = 3},
      less{.buildingsLvls = {38}, .maxRaids = 3}, raided{.maxRaids = 4};
  const struct {
    std::optional<Record> a, b;
    int order;
  } cases[] = {{built, less, 1}, {raided, built, 1}, {built, built, 0}, {less, {}, 1}, {{}, {}, 0}};
  for (const auto& [a, b, order] : cases) {
    EXPECT_EQ(Record::CompareProgress(a, b), order);
    EXPECT_EQ(Record::CompareProgress(b, a), -order);
  }
}

TEST_F(Snapshot, claimedRewardsTravelBesideIt) {
  Prefs::SetInt("besty_rankReward_ratWarrior", 3);
  const std::string text = BestiaryRewardsData::CollectJsonFromSaveAsset();
  EXPECT_TRUE(text.starts_with(R"({"claimedRanks":[0,3,0,)")) << text;
  for (const char* nothing : {"null", "", "{oh", R"({"claimedRanks":[0]})"}) {
    BestiaryRewardsData::ApplyFromJson(nothing);
    expect({{"besty_rankReward_ratWarrior", 0}});
    BestiaryRewardsData::ApplyFromJson(text);
    expect({{"besty_rankReward_ratWarrior", 3}});
  }
}

TEST_F(Snapshot, eachTransferOfThePlatformHasItsOwnTextAndEnd) {
  services::provider(services::Provider::Local);
  const auto cloud = GameServicesCloudManager::Instance();
  std::vector<std::string> answers;
  const auto read = [&] {
    cloud->LoadFromCloud([&](const auto& text) { answers.push_back(text.value_or("failed")); });
  };
  const auto wait = [&] {
    game.run(0.1);
    EXPECT_FALSE(cloud->isProcessing());
  };
  read(), wait();  // only signs in
  read(), wait();
  cloud->SaveToCloud("first"), read(), wait();  // busy
  read(), cloud->SaveToCloud("second"), wait();
  services::provider(services::Provider::None);
  cloud->SaveToCloud("lost"), wait();
  read(), wait();
  services::provider(services::Provider::Local);
  read(), wait();
  EXPECT_EQ(answers, (std::vector<std::string>{"", "first", "failed", "second"}));
}

TEST_F(Snapshot, theSecondSavedGameIsRestoredOnRequestAndPrefersTheOtherDevice) {
  services::provider(services::Provider::Local);
  GameServicesCloudManager::Instance()->Login();
  game.frame();
  Prefs::SetInt("money", 70);
  save->SaveDataCloud();
  game.run(0.1);
  Prefs::SetInt("money", 5);
  save = SavingData::fresh();
  EXPECT_FALSE(save->GetDATA_Cloud());
  game.run(0.1);
  EXPECT_EQ(save->DATA().value().gold, 70);
  expect({{"money", 5}});
  files::write("services/Quarrydeep_Save.save.unmerged", R"({"gold": 90})");
  save->LoadDataCloud(true);
  game.run(0.1);
  expect({{"money", 90}});
}
