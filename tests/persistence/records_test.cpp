#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/files.h"
#include "game/foundation/prefs.h"
#include "game/persistence/policy.h"
#include "support.h"

namespace {

using Prefs = FileBasedPrefs;
using testing::HasSubstr;

struct Records : testing::Test {
  engine::Game game{{.headless = true}};
};

// The saves of a floor and of the camp, which follow the same rules.
struct StoredSaves : Records {
  struct Family {
    std::string key, file;
    Texts others;
    bool (*has)(bool);
    bool (*hasFiles)();
    void (*remove)();
  };
  const Texts needed = {"data", "objData", "mobsData", "invData"};
  const Family families[2] = {{"dungData_",
                               "data/_data",
                               {"tradersData", "connections"},
                               DungeonSaving::HasSavePrefs,
                               DungeonSaving::HaveSave,
                               DungeonSaving::RemoveSaves},
                              {"staticData_",
                               "data/_dataStatic",
                               {"tradersData"},
                               DungeonSaving::HasStaticPrefs,
                               DungeonSaving::HaveStaticSave,
                               DungeonSaving::RemoveStaticSaves}};

  static std::string stored(const std::string& key) { return Prefs::GetString(key, ""); }

  void store(const Family& family, const std::string& prefix, int depth) {
    for (const Texts& parts : {needed, family.others})
      for (const auto& part : parts)
        Prefs::SetString(prefix + family.key + part, part + std::to_string(depth));
    Prefs::SetString(prefix + family.key + "data", "{\"deep\":" + std::to_string(depth) + "}");
  }
};

}  // namespace

TEST_F(Records, objectsAndCreaturesAreWrittenInTheOrderOfTheFormat) {
  const auto object = engine::createObject("rat");
  object->position({1.5f, -2});
  object->localScale({2, 0.5f});
  DungObject drop(*object, DungItem{.path = "Items/Food/bread", .count = 2}, true);
  drop.AddTag(DungObject::SaveTags::CrsAlt);
  EXPECT_THAT(
      engine::json::save(drop),
      testing::AllOf(
          testing::StartsWith(
              R"({"position":{"x":1.5,"y":-2.0},"rotation":{"x":0.0,"y":0.0,"z":0.0,"w":1.0},)"
              R"("size":{"x":2.0,"y":0.5},"path":"Items/Food/bread","drop":true,)"
              R"("dropItem":{"path":"Items/Food/bread","effects":[],"count":2,)"),
          testing::EndsWith(R"("scenarioDisplayLabel":"","tags":[0]})")));

  DungTrader trader(*object, "Mobs/trader", 3, 7, false, 64, 9, 2);
  trader.SetColor({0.509f, 1, 0, 1});
  trader.inventory = {"bread:2"};
  EXPECT_THAT(engine::json::save(trader),
              testing::AllOf(HasSubstr(R"("tags":[],"lvl":3,"hp_cur":7.0,"hp_max":9.0,)"
                                       R"("attackDamage":2.0,"mercenary":false,"mobUpgrade":64,)"),
                             HasSubstr(R"("c_r":50,"c_g":100,"c_b":0,"c_a":100,"faction":255,)"),
                             testing::EndsWith(R"("priceMarkup":0,"inventory":["bread:2"]})")));
}

TEST_F(Records, compactFormCutsTowardZeroAndKeepsWholeDegrees) {
  const auto object = engine::createObject("barrel");
  object->position({1.234f, -0.019f});
  object->localScale({-1.5f, 0.999f});
  const auto compact = [&](float degrees) {
    object->angle(degrees);
    DungObject record(*object, "Objects/barrel");
    record.PrepareToSave();
    return record;
  };
  for (int degrees = -360; degrees <= 360; ++degrees)
    EXPECT_EQ(compact(float(degrees)).rotZ, (degrees + 360) % 360);
  const DungObject record = compact(-0.5f);
  EXPECT_EQ(record.rotZ, 359);
  EXPECT_EQ(record.posInt, (engine::Int2{123, -1}));
  EXPECT_EQ(record.szInt, (engine::Int2{-150, 99}));
  EXPECT_THAT(engine::json::save(record),
              HasSubstr(R"({"x":0.0,"y":0.0},"rotation":{"x":0.0,"y":0.0,"z":0.0,"w":1.0},)"
                        R"("size":{"x":0.0,"y":0.0})"));
}

TEST_F(Records, coloursNeedAllFourChannelsAndNamesFallBack) {
  DungObject record;
  engine::Colour colour;
  record.SetObjectLightColor({0.5f, 1.2f, -0.1f, 0.2f});
  ASSERT_TRUE(record.TryGetObjectLightColor(colour));
  EXPECT_EQ(colour, (engine::Colour{128 / 255.f, 1, 0, 51 / 255.f}));
  EXPECT_FALSE(record.TryGetObjectSpriteColor(colour));
  record.objectLightColorA = -1;
  EXPECT_FALSE(record.TryGetObjectLightColor(colour));
  EXPECT_EQ(colour, (engine::Colour{0, 0, 0, 0}));

  EXPECT_EQ(record.ResolveScenarioDisplayName(" \t"), "Object");
  EXPECT_EQ(record.ResolveScenarioDisplayName(" barrel "), "barrel");
  record.SetScenarioDisplayLabel(" Old gate ");
  EXPECT_EQ(record.ResolveScenarioDisplayName("barrel"), "Old gate");
}

TEST_F(Records, secondHeroGetsHisOwnFieldsAndNothingOfTheFirst) {
  const auto second = Dung::CreateDungForSecondCharacter(recordFrom<Dung>(R"({
      "hp_cur":9, "deepCleared":18, "score":50, "fullSaving":true, "head":{"path":"hood"}, "showedPerks":[1],
      "posSecChar":{"x":3,"y":4}, "rotSecChar":270, "usableSlotsSecChar":[1,2,3,4,5],
      "headSecChar":{"path":"a"}, "bodySecChar":{"path":"b"}, "shieldSecChar":{"path":"c"},
      "weaponSecChar":{"path":"d"}, "shieldWeaponSecChar":{"path":"e"}, "art1SecChar":{"path":"f"},
      "art2SecChar":{"path":"g"}, "art3SecChar":{"path":"h"}, "ring1SecChar":{"path":"i"},
      "ring2SecChar":{"path":"j"}, "hp_curSecChar":1, "mp_curSecChar":2, "xp_curSecChar":3,
      "petAliveSecChar":true, "bonusChestActiveSecChar":true, "killedMobs2":4,
      "killedMobs2_upper":5, "killedMobs2_elite":6, "killedMobs2_champions":7,
      "killedMobs2_bosses":8, "charRerollCounter_2":10, "perksCounter_2":11, "clearProgress_2":12,
      "passiveSkillsList_2":[13], "skillsLvlsList_2":[14], "oneTimeBonusesList_2":[15],
      "bonusesCountList_2":[16], "showedPerks_2":[17], "skills_2":["k"]})"));
  auto expected = recordFrom<Dung>(R"({"position":{"x":3,"y":4},
      "head":{"path":"a"}, "body":{"path":"b"}, "shield":{"path":"c"},
      "weapon":{"path":"d"}, "shieldWeapon":{"path":"e"}, "art1":{"path":"f"},
      "art2":{"path":"g"}, "art3":{"path":"h"}, "ring1":{"path":"i"},
      "ring2":{"path":"j"}, "hp_cur":1, "mp_cur":2, "xp_cur":3,
      "petAlive":true, "bonusChestActive":true, "killedMobs":4,
      "killedMobs_upper":5, "killedMobs_elite":6, "killedMobs_champions":7,
      "killedMobs_bosses":8, "charRerollCounter":10, "perksCounter":11, "clearProgress":12,
      "passiveSkillsList":[13], "skillsLvlsList":[14], "oneTimeBonusesList":[15],
      "bonusesCountList":[16], "showedPerks":[17], "skills":["k"]})");
  expected.deepCleared = 18;  // older saves only have one counter for both heroes
  expected.rotation = second.rotation;
  EXPECT_EQ(engine::json::save(second), engine::json::save(expected));
  EXPECT_FLOAT_EQ(second.rotation.degrees(), 270);
}

TEST_F(Records, quickSlotsAreAlwaysFive) {
  const auto record =
      recordFrom<Dung>(R"({"usableSlots":[3], "usableSlotsSecChar":[1,-1,2,3,4,5,6]})");
  EXPECT_THAT(engine::json::save(record),
              testing::AllOf(HasSubstr(R"("usableSlots":[3,0,0,0,0],)"),
                             HasSubstr(R"("usableSlotsSecChar":[1,-1,2,3,4],)")));
}

TEST_F(StoredSaves, needFourTextsAndRemovalLeavesTheRest) {
  for (const Family& family : families) {
    for (const auto& missing : needed) {
      store(family, "", 1);
      EXPECT_TRUE(family.has(false));
      Prefs::SetString(family.key + missing, "");
      EXPECT_FALSE(family.has(false)) << family.key << missing;
    }
    store(family, "", 1);
    store(family, "reserve_", 2);
    family.remove();
    for (const auto& part : needed) EXPECT_EQ(stored(family.key + part), "");
    EXPECT_EQ(stored(family.key + "tradersData"), "tradersData1");
    EXPECT_TRUE(family.has(true)) << "the reserve is still there";
  }
}

TEST_F(StoredSaves, reserveReplacesAllTextsOrNone) {
  for (const Family& family : families) {
    const struct {
      const char *spoiled, *with;
      int depth;
    } cases[] = {{"objData", "", 1}, {"data", "{\"deep\":", 1}, {"unused", "", 2}};
    for (const auto& c : cases) {
      SCOPED_TRACE(family.key + c.spoiled);
      store(family, "", 1);
      store(family, "reserve_", 2);
      Prefs::SetString("reserve_" + family.key + c.spoiled, c.with);
      EXPECT_TRUE(family.has(true));
      const auto record = recordFrom<Dung>(stored(family.key + "data"));
      EXPECT_EQ(record.deep, c.depth);
      EXPECT_EQ(record.fullSaving, c.depth == 2);
      for (const Texts& parts : {Texts{"objData", "mobsData", "invData"}, family.others})
        for (const auto& part : parts)
          EXPECT_EQ(stored(family.key + part), part + std::to_string(c.depth));
    }
  }
}

TEST_F(StoredSaves, oldFilesAreTakenOverOnlyAllFourTogether) {
  for (const Family& family : families) {
    const auto file = [&](int i) { return family.file + std::to_string(i) + ".json"; };
    const auto text = [](int i) { return "{\"deep\":" + std::to_string(i + 1) + "}"; };
    for (int i = 0; i < 3; ++i) engine::files::write(file(i), text(i));
    DungeonSaving::RewriteFromFileToPrefs();
    EXPECT_FALSE(Prefs::HasKey(family.key + "data"));
    family.remove();
    EXPECT_TRUE(engine::files::exists(file(0)));
    const auto camp = DungeonSaving::GetDungFromFile();
    EXPECT_EQ(camp ? camp->deep : 0, family.key == "staticData_" ? 1 : 0);

    engine::files::write(file(3), text(3));
    EXPECT_TRUE(family.hasFiles());
    DungeonSaving::RewriteFromFileToPrefs();
    for (int i = 0; i < 4; ++i) EXPECT_EQ(stored(family.key + needed[std::size_t(i)]), text(i));
    EXPECT_EQ(engine::files::list("data"), Texts{});

    for (int i = 0; i < 4; ++i) engine::files::write(file(i), text(i));
    family.remove();
    EXPECT_EQ(engine::files::list("data"), Texts{});
  }
}

TEST_F(StoredSaves, sizeReportCountsBytes) {
  Prefs::SetString("DeadCharacterData_5", "яя");
  Prefs::SetString("reserve_staticData_tradersData", std::string(1536, 'x'));
  Prefs::SetString("dungData_tradersData", "not counted");
  EXPECT_EQ(DungeonSaving::GetSaveDataSizeBytes(), 1540);
  EXPECT_THAT(engine::log::recent().back().text,
              testing::EndsWith(":\n  reserve_staticData_tradersData: 1.50 KB\n"
                                "  DeadCharacterData_5: 0.00 KB\n---\nИтого: 1.50 KB (0.00 MB)"));
}

TEST(SavePolicy, autosaveIsNotResumedOverHeroesWhoCameAlong) {
  const struct {
    int autosave, normal;
    bool first, splitScreen, second, blocked;
  } cases[] = {{1, 0, true, false, false, true},  {1, 1, true, true, true, false},
               {1, 0, false, false, true, false}, {1, 0, false, true, true, true},
               {2, 0, true, true, true, false},   {1, 0, false, true, false, false}};
  for (const auto& c : cases)
    EXPECT_EQ(DungeonSaveLoadPolicy::ShouldBlockAutosaveLoad(c.autosave, c.normal, c.first, true,
                                                             c.splitScreen, c.second),
              c.blocked)
        << "case " << &c - cases;
}
