#include "game/heroes/statistics.h"

#include <limits>
#include <set>

#include "engine/storage/texts.h"
#include "game/foundation/keys/progress.h"
#include "heroes.h"

using Statistics = HeroArena;
using Database = CharacterStatisticDatabase;
using Main = Database::StatisticTypes;
using Part = Database::StatisticTypesChilds;

TEST_F(Statistics, areKeptByClassForAllTimeAndForTheRaid) {
  FileBasedPrefs::SetInt(keys::curChar, 3);
  Database::AddValue_All(Main::coins, 40, true);
  Database::AddValue_All(Main::coins, -15, true);
  Database::AddValue_All_Simple(Part::killed_bosses, false);
  Database::UpdateValue_CurrentRaid(Main::coins, CharacterClasses::ARCHER, 7, false);
  EXPECT_EQ(FileBasedPrefs::GetInt("statsMain_char3_coins"), 40);
  EXPECT_EQ(FileBasedPrefs::GetInt("statsCur_char3_killed_bosses"), 1);

  Database::RemoveCurrentRaidData();
  EXPECT_EQ(Database::GetValue_CurrentRaid(Main::coins), 0);
  EXPECT_EQ(Database::GetValue_CurrentRaid(Part::killed_bosses), 0);
  EXPECT_EQ(Database::GetValue_Main(Part::killed_bosses), 1);
  EXPECT_EQ(Database::GetValue_CurrentRaid(Main::coins, CharacterClasses::ARCHER), 7);

  Database::UpdateValue_Main(Main::maxFloor, 15, true);
  Database::UpdateValue_All(Main::maxFloor, 12, true);
  EXPECT_EQ(Database::GetValue_Main(Main::maxFloor), 15) << "a record never falls";
  EXPECT_EQ(Database::GetValue_CurrentRaid(Main::maxFloor), 12);

  Database::AddValue_Main(Main::coins, std::numeric_limits<int>::max());
  EXPECT_EQ(Database::GetValue_Main(Main::coins), std::numeric_limits<int>::max());
}

// Values that are missing in the list would be neither shown nor saved.
TEST_F(Statistics, areAllListedAndNamed) {
  std::set<std::string> listed{"_none"};
  const auto& data = item<Database>("Character_Statistic_Database")->Data();
  EXPECT_TRUE(std::ranges::is_sorted(data.keyData)) << "saves store positions";
  const auto list = [&](const std::string& name) {
    EXPECT_TRUE(listed.insert(name).second) << name;
    EXPECT_TRUE(engine::texts::isKnown("Characters/Statistics/" + name)) << name;
  };
  for (const auto [main, parts] : data) {
    list(engine::enumName(main));
    for (const Part part : parts.childsData) list(engine::enumName(part));
  }
  EXPECT_EQ(listed.size(),
            engine::enumTable<Main>().members.size() + engine::enumTable<Part>().members.size());
}
