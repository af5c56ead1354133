#include "support.h"

#include "engine/physics/collider.h"
#include "game/combat/creature/creature.h"
#include "game/foundation/clock.h"
#include "game/foundation/json_helper.h"
#include "game/foundation/variable.h"
#include "game/unused/foundation.h"

using namespace engine;

TEST_F(HeadlessTest, scramblingTwiceGivesTheTextBack) {
  for (std::string text : {"", "{\"gold\": 12}", "Крипта, ключ и 100 монет в старом сундуке",
                           "a key \xF0\x9F\x97\x9D of two units, and more than the key is long"}) {
    const std::string scrambled = FileBasedPrefs::DataScramblerCustom(text);
    EXPECT_EQ(FileBasedPrefs::DataScramblerCustom(scrambled), text);
    EXPECT_EQ(text.empty(), scrambled == text);
    EXPECT_EQ(FileBasedPrefs::DataScrambler(FileBasedPrefs::DataScrambler(text)), text);
  }
}

TEST_F(HeadlessTest, readsTheSecondRecordWhenTheFirstIsBroken) {
  EXPECT_FALSE(FileBasedPrefs::BackupLoad());
  EXPECT_EQ(log::count(log::Level::Error), 0);
  FileBasedPrefs::SetString("SaveDataBackup", "{\"IntData\": [");
  FileBasedPrefs::WriteToSaveFile("{\"IntData\": [{\"Key\": \"money\", \"Value\": 7}]}");
  const auto record = FileBasedPrefs::BackupLoad();
  ASSERT_TRUE(record && record->IntData.size() == 1);
  EXPECT_EQ(record->IntData[0].Value, 7);
  EXPECT_TRUE(FileBasedPrefs::_latestData);
  FileBasedPrefs::OverwriteLocalSaveFile("{\"IntData\" 7}");
  EXPECT_FALSE(FileBasedPrefs::_latestData);
  EXPECT_FALSE(FileBasedPrefs::BackupLoad());
  EXPECT_EQ(log::count(log::Level::Error), 1);
  EXPECT_NE(log::recent().back().text.find("a colon was expected"), std::string::npos);
}

TEST_F(HeadlessTest, oneQuitListenerOutlivesItsScene) {
  const auto first = createObject("first"), second = createObject("second");
  first->add<FileBasedPrefsQuitListener>();
  second->add<FileBasedPrefsQuitListener>();
  EXPECT_FALSE(second);
  scenes::load("sandbox");
  game.frame();
  EXPECT_TRUE(FileBasedPrefsQuitListener::Instance);
  EXPECT_EQ(FileBasedPrefsQuitListener::Instance, first->get<FileBasedPrefsQuitListener>());
}

TEST_F(HeadlessTest, showsAnObjectFromACountOn) {
  const struct {
    int count, needed;
    bool shown;
  } cases[] = {{0, 1, false}, {2, 3, false}, {3, 3, true}, {0, 0, true}};
  for (const auto& c : cases) {
    store::set("visits", c.count);
    auto model = createTemplate("sign");
    auto& tool = model->add<FileBasedPrefs_Tool>();
    tool.IntPrefs = "visits";
    tool.IntValue = c.needed;
    EXPECT_EQ(spawn(model)->isActive(), c.shown) << c.count << " of " << c.needed;
  }
}

TEST_F(HeadlessTest, variablesCompareWhatIsStored) {
  using V = SerializedVariable;
  using L = V::LogicalTypes;
  V number;
  number.variableID = "rank";
  number.valueINT = 3;
  const struct {
    int stored;
    L logic;
    bool performed;
  } cases[] = {{3, L::Equals, true},  {4, L::Equals, false},  {4, L::NotEquals, true},
               {4, L::Greater, true}, {3, L::Greater, false}, {3, L::GreaterOrEquals, true},
               {2, L::Less, true},    {3, L::Less, false},    {3, L::LessOrEquals, true}};
  for (const auto& c : cases) {
    store::set("rank", c.stored);
    number.logicType = c.logic;
    EXPECT_EQ(number.IsPerformed(), c.performed) << c.stored << enumName(c.logic);
  }
  number.logicType = L::Greater;
  EXPECT_FALSE(number.IsPerformedCustom("-"));
  EXPECT_TRUE(number.IsPerformedCustom("2"));
  EXPECT_FALSE(number.IsPerformedCustom("letters"));

  V decimal;
  decimal.variableID = "share";
  decimal.variableType = V::VariablesTypes::Float;
  decimal.valueFLOAT = 1;
  store::set("share", 1.0000001f);
  EXPECT_TRUE(decimal.IsPerformed());
  store::set("share", 1.001f);
  EXPECT_FALSE(decimal.IsPerformed());

  V text;
  text.variableID = "name";
  text.variableType = V::VariablesTypes::String;
  text.logicStringType = V::LogicalStringTypes::IsEmpty;
  store::set("name", "   ");
  EXPECT_TRUE(text.IsPerformed());
}

TEST_F(HeadlessTest, variablesWriteTheirValueAndReadItBack) {
  SerializedVariable flag;
  flag.variableID = "metTrader";
  EXPECT_EQ(flag.GetValue(), "0");
  EXPECT_FALSE(flag.HasKey());
  flag.valueINT = 5;
  flag.Activate();
  flag.Activate();
  EXPECT_EQ(flag.GetValueInt(), 6);
  flag.SetValue("letters");
  EXPECT_EQ(flag.GetValueInt(), 6);
  flag.SetValue("12");
  EXPECT_EQ(store::getInt("metTrader"), 12);
  flag.RemovePrefs();
  EXPECT_FALSE(flag.HasKey());

  flag.variableType = SerializedVariable::VariablesTypes::Float;
  flag.SetValue("0.1");
  const std::string saved = flag.GetValue();
  flag.SetValue("7");
  flag.SetValue(saved);
  EXPECT_EQ(store::getFloat("metTrader"), 0.1f);
}

TEST_F(HeadlessTest, variablesFillTheirKeyFromOthers) {
  const auto named = [](std::string key, std::string value) {
    auto variable = makeAsset<SerializedVariable>();
    variable->variableID = key;
    variable->variableType = SerializedVariable::VariablesTypes::String;
    variable->SetValue(value);
    return variable;
  };
  SerializedVariable variable;
  variable.variableID = "{HERO}_{0}_{1}_{2}";
  variable.replaceTexts.push_back({.key = "{HERO}", .customResult = "archer"});
  variable.replaceVariables = {named("first", "a"), named("second", "b")};
  EXPECT_EQ(variable.GetVariableID(), "archer_a_b_{2}");
}

TEST_F(HeadlessTest, findsTheNearestOfAFaction) {
  std::vector<Ref<Collider>> colliders;
  std::vector<Ref<Creature>> creatures;
  const auto add = [&](float x, std::optional<c::Factions> faction) {
    auto object = createObject("thing");
    object->position(Vec2(x, 0));
    if (faction) {
      creatures.push_back(&object->add<Creature>());
      creatures.back()->faction = *faction;
    }
    colliders.push_back(&object->add<CircleCollider>());
  };
  EXPECT_FALSE(StaticTools::FindNearestObject(colliders, {}));
  add(5, c::Factions::Monster);
  add(1, {});
  add(2, c::Factions::Human);
  add(-3, c::Factions::Monster);
  add(3, c::Factions::Monster);
  EXPECT_EQ(StaticTools::FindNearestObject(colliders, {}), &colliders[1]->object());
  EXPECT_EQ(StaticTools::FindNearestCreature(colliders, {}, c::Factions::Monster), creatures[2]);
  EXPECT_FALSE(StaticTools::FindNearestCreature(colliders, {}, c::Factions::Demons));
}

TEST(Text, canDropBlanksOrSpecialCharacters) {
  const std::string text = "Ночь\t1 \u00A0\u3000\u200B%-\U0001F5DD_é";
  EXPECT_EQ(TextUtility::RemoveWhitespaces(text), "Ночь1\u200B%-\U0001F5DD_é");
  EXPECT_EQ(TextUtility::RemoveSpecialCharacters(text), "Ночь\t1 \u00A0\u3000é");
}

TEST_F(HeadlessTest, throttlesAcrossRuns) {
  EXPECT_TRUE(ExecutionTimerUtility::CanExecute("sync", 60));
  EXPECT_FALSE(ExecutionTimerUtility::CanExecute("sync", 60));
  store::set("LastExTime_sync", std::to_string(localTicks() - 61'000'0000));
  EXPECT_TRUE(ExecutionTimerUtility::CanExecute("sync", 60));
  store::set("LastExTime_sync", std::to_string(localTicks() + 61'000'0000));
  EXPECT_TRUE(ExecutionTimerUtility::CanExecute("sync", 60)) << "the clock was set back";
  store::set("LastExTime_sync", "yesterday");
  EXPECT_TRUE(ExecutionTimerUtility::CanExecute("sync", 60));
  EXPECT_FALSE(ExecutionTimerUtility::CanExecute("sync", 60));
}
