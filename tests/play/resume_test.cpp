#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/render/light.h"
#include "engine/scene/scene.h"
#include "game/dungeon/furnishing/floor_litter.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/stairs.h"
#include "game/foundation/json_helper.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/popups/popup_events_manager.h"
#include "tests/play/player.h"
#include "tests/play/saved_run.h"

using engine::Ref;
using Lines = std::vector<std::string>;
using Prefs = FileBasedPrefs;

namespace {

GameManager& run() { return *GameManager::Instance; }
Generation& generator() { return *GenerationManager::Instance->GEN; }
int errors() { return engine::log::count(engine::log::Level::Error); }

Ref<SO_Item> make(const char* name) {
  return Character::ItemCopy(engine::resources::find<SO_Item>(name));
}

void equip(const Ref<Character>& hero) {
  run().Inventory->SetCharacter(hero);
  for (const char* name : {"barbute", "chainMail", "fireRing"}) {
    const auto gear = engine::as<SO_ItemEquip>(make(name));
    gear->ChangeQuality(Qualities::EPIC4, true, true);
    run().Inventory->EquipItem(gear);
  }
  for (const char* name : {"silver", "mace", "healthPotion", "healthPotion", "bread"})
    hero->AddItem(make(name), {}, false, false);
  for (int i = 0; i < 3; ++i) hero->AddPassiveSkill(hero->GetRandomPerks(1).at(0));
  hero->SetPerksCounter(3);
}

// What a save holds now, one line for each record.
Lines savedTexts() {
  const auto saving = engine::findFirst<DungeonSaving>();
  if (run().location == Locations::_shop)
    saving->SaveStaticLocation("test_");
  else
    saving->SaveFloor(true, -1, "test_");
  Lines lines;
  const auto add = [&](auto records) {
    for (auto& record : records) {
      record.rotation = {.z = std::round(record.rotation.degrees())};  // a turn is kept as a sine
      lines.push_back(engine::json::save(record));
    }
  };
  add(saving->DO);
  add(saving->DO_mob);
  add(saving->DO_traders);
  Dung record = *saving->dung;
  record.rotation = {.z = std::round(record.rotation.degrees())};
  record.rotSecChar = std::round(record.rotSecChar);
  if (record.perksCounter == 0) record.clearProgress = 0;  // not kept before the first perk
  record.showedPerks.clear();                              // they come up a moment later
  lines.push_back(engine::json::save(record));
  lines.push_back(JsonHelper::ToJson(saving->inv));
  return lines;
}

// What is seen of a floor without being in any record.
Lines sights() {
  Lines lines;
  const auto add = [&](const std::string& what, engine::Vec2 at) {
    lines.push_back(fmt::format("{} at {:.1f}, {:.1f}", what, at.x + 0.003f, at.y + 0.003f));
  };
  for (const auto& piece : generator().litter->pieces()) add("litter", piece.position);
  for (const auto& light : engine::findAll<engine::Light>()) {
    if (light->flicker == 0 || light->object().getInParents<Creature>()) continue;
    const auto thing = light->object().getInParents<SavingObject>();  // its parts may be moving
    add("light", thing ? thing->object().position() : light->object().position());
  }
  const Floor& floor = *generator().floor;
  for (int x = 0; x < floor.GetWidth(); ++x)
    for (int y = 0; y < floor.GetHeight(); ++y)
      if (floor.map(x, y) > c::TileTypes::wall)
        add(engine::enumName(floor.map(x, y)), engine::Int2{x, y});
  return lines;
}

// Each line that only one of the two has, from where it differs from its likest other.
std::string differences(Lines before, Lines after) {
  std::ranges::sort(before);
  std::ranges::sort(after);
  Lines lost, gained;
  std::ranges::set_difference(before, after, std::back_inserter(lost));
  std::ranges::set_difference(after, before, std::back_inserter(gained));
  std::string text;
  const auto list = [&](const char* sign, const Lines& lines, const Lines& others) {
    for (const std::string& line : lines) {
      std::ptrdiff_t same = 0;
      for (const std::string& other : others)
        same = std::max(same, std::ranges::mismatch(line, other).in1 - line.begin());
      text += sign + line.substr(std::size_t(std::max<std::ptrdiff_t>(same - 60, 0)), 170) + "\n";
    }
  };
  list("- ", lost, gained);
  list("+ ", gained, lost);
  return text;
}

void play(SavedRun& saved, int frames) {
  Player player;
  for (int frame = 0; frame < frames; ++frame) {
    GameManager::localHero()->HP_cur(GameManager::localHero()->HP_max() - 3);
    player.play();
    saved.game->frame();
  }
}

void expectSameAfterResume(SavedRun& saved) {
  const bool hasCells = bool(generator().floor);
  const Lines texts = savedTexts(), seen = hasCells ? sights() : Lines();
  saved.end();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(differences(texts, savedTexts()), "");
  if (hasCells) EXPECT_EQ(differences(seen, sights()), "");
  EXPECT_EQ(errors(), 0);
}

// A floor with a secret room that has a hidden zone of its own.
void beginWithTwoSecrets(std::optional<SavedRun>& saved) {
  for (std::uint64_t seed = 1; seed < 20; ++seed) {
    saved.emplace(seed).prepare = [] {
      for (const auto& room : engine::resources::all<PalaceRoom>()) {
        room->useCondition = room->secretRoom && !room->hiddenZone;  // which no first floor meets
        room->hiddenZoneChance = 1;
      }
    };
    saved->begin("floor_catacombs");
    for (const auto& secret : generator().secretRoomsArray)
      if (secret->hasHiddenZone) return;
  }
  throw std::runtime_error("no floor has a secret room");
}

GenerationRoomSecret& secretOfDouble(bool isZone) {
  return **std::ranges::find_if(generator().secretRoomsArray, [&](const auto& secret) {
    return secret->pseudoSecret == isZone &&
           secret->manualRoom->object().templateName() == "Secret_Double";
  });
}

void breakInto(const GenerationRoomSecret& secret) {
  for (const auto& [x, y] : std::vector(secret.secretTilesCorridor))
    if (secret.isSecret && generator().floor->TileEquals(x, y, c::TileTypes::destr) &&
        generator().floor->HasLineNeighbour(x, y, c::TileTypes::floor))
      generator().DestroyTile(x, y);
}

int chestsOfZone() {
  return int(std::ranges::count_if(engine::findAll<SavingObject>(), [](const auto& saving) {
    return saving->path == "Objects/Chest3";
  }));
}

}  // namespace

TEST(Resume, bringsBackAPlayedFloorAtEveryMoment) {
  for (const int heroes : {1, 2}) {
    SavedRun saved(std::uint64_t(4 + heroes));
    saved.begin("floor_catacombs", 12, heroes);
    ASSERT_EQ(std::ssize(run().playerList), heroes);
    for (const auto& hero : run().playerList) {
      hero->Immortal = true;
      equip(hero);
    }
    make("meat")->CreateDrop(run().playerList[0]->object().position(), true);
    for (int moment = 0; moment < 2; ++moment) {
      SCOPED_TRACE(fmt::format("{} heroes, moment {}", heroes, moment));
      play(saved, 300);
      expectSameAfterResume(saved);
      EXPECT_EQ(std::ssize(run().playerList), heroes);
    }
  }
}

TEST(Resume, keepsSecretsClosedAndDugWaysOpen) {
  std::optional<SavedRun> saved;
  beginWithTwoSecrets(saved);
  const int elsewhere = chestsOfZone();
  for (const bool isZone : {false, true}) {
    expectSameAfterResume(*saved);
    EXPECT_EQ(chestsOfZone(), elsewhere);
    GenerationRoomSecret& secret = secretOfDouble(isZone);
    const std::size_t boxes = engine::findAll<Container>().size();
    breakInto(secret);
    ASSERT_FALSE(secret.isSecret);
    EXPECT_EQ(engine::findAll<Container>().size(), boxes + (isZone ? 1 : 4));
    saved->game->run(0.1);
  }
  expectSameAfterResume(*saved);
  EXPECT_EQ(chestsOfZone(), elsewhere + 1);
}

TEST(Resume, leavesUsedAltarsUsed) {
  SavedRun saved(3);
  saved.begin("floor_catacombs");
  const auto usedOnes = [] {
    return std::ranges::count_if(engine::findAll<UO_Altar>(),
                                 [](const auto& altar) { return altar->used; });
  };
  const auto model = engine::resources::all<UO_Altar>().back();
  const engine::Vec2 at = generator().stairsOnThisFloor->position();
  const auto used = engine::spawn(model, {at + engine::Vec2{1, 0}});
  engine::spawn(model, {at - engine::Vec2{1, 0}});
  saved.game->run(0.1);
  used->DisableIUO();
  expectSameAfterResume(saved);
  EXPECT_EQ(usedOnes(), 1);
}

TEST(Resume, bringsBackTheCampAndTheWayOn) {
  SavedRun saved(3);
  saved.begin("_shop", 4, 2);
  Prefs::SetString(keys::prevLocation, "floor_catacombs");
  equip(run().playerList[1]);
  run().HealAll();  // as a place without monsters does
  const auto stack = engine::as<SO_ItemUsable>(make("healthPotion"));
  stack->count = 3;
  stack->CreateDrop({12, -5}, false);
  make("mace")->CreateDrop({14, -8}, false)->get<ItemDrop>()->SetAsRecipe();
  saved.game->run(0.1);
  expectSameAfterResume(saved);
  const auto& traders = engine::findFirst<DungeonSaving>()->DO_traders;
  ASSERT_FALSE(traders.empty());
  EXPECT_FALSE(traders[0].inventory.empty());
  engine::findFirst<UO_Stairs>()->OnUse();
  ASSERT_TRUE(saved.arrive());
  EXPECT_EQ(engine::scenes::active()->name(), "floor_catacombs");
  EXPECT_EQ(run().curDungLvl, 4);
  EXPECT_EQ(run().Player_Mine(1)->Head->Name, "barbute");
}

// The heroes keep what they have become in the camp, unless the program ended there.
TEST(Resume, findsTheFloorAgainAfterASideTrip) {
  for (const bool isKilledInCamp : {false, true}) {
    SCOPED_TRACE(isKilledInCamp);
    SavedRun saved(3);
    saved.begin("floor_catacombs", 3);
    equip(run().Player_Mine());
    const Lines seen = sights();
    const std::size_t monsters = run().mobsGo.size(),
                      carried = run().Player_Mine()->inventory.size();
    auto& gate = engine::createObject("gate")->add<UO_Move_to_Location>();
    gate.targetSceneID = "_shop";
    gate.OnUse();
    ASSERT_TRUE(saved.arrive());
    run().Player_Mine()->AddItem(make("gladius"), {}, false, false);
    if (isKilledInCamp) {
      run().autoSaveEnabled = run().deleteKey = false;
      saved.end();
      ASSERT_TRUE(saved.resume());
      EXPECT_EQ(engine::scenes::active()->name(), "_shop");
    }
    engine::findFirst<UO_Stairs>()->OnUse();
    ASSERT_TRUE(saved.arrive());
    EXPECT_EQ(differences(seen, sights()), "");
    EXPECT_EQ(run().mobsGo.size(), monsters);
    EXPECT_EQ(run().Player_Mine()->inventory.size(), carried + (isKilledInCamp ? 0 : 1));
    EXPECT_EQ(run().Player_Mine()->PerksCounter(), 3);
    EXPECT_EQ(errors(), 0);
  }
}

TEST(Resume, reopensThePerkChoiceOfAClearedFloor) {
  SavedRun saved(3);
  saved.begin("floor_catacombs");
  saved.game->run(1);
  run().KillThemAll();
  for (int frame = 0; frame < 900 && !PassiveSkillsUI::isActive(); ++frame) saved.game->frame();
  ASSERT_TRUE(PassiveSkillsUI::isActive());
  const auto cards = PassiveSkillsUI::Instance->GetShowedPerks();
  expectSameAfterResume(saved);
  saved.game->run(2);
  ASSERT_TRUE(PassiveSkillsUI::isActive());
  EXPECT_EQ(PassiveSkillsUI::Instance->GetShowedPerks(), cards);
  EXPECT_EQ(engine::time::scale(), 0);
  play(saved, 300);
  EXPECT_FALSE(PassiveSkillsUI::isActive());
  EXPECT_EQ(run().Player_Mine()->PerksCounter(), 1);
  EXPECT_EQ(engine::time::scale(), 1);
}

TEST(Resume, followsSaveAndExitButNotDeath) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 3);
  run().AddMoney(77, true, false, false);
  run().ShowPauseMenu(true);
  run().ButtonSaveAndExit();
  int frames = 0;
  while (frames < 100 && saved.game->frame()) ++frames;
  ASSERT_LT(frames, 100) << "the program ends";
  saved.game.reset();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(run().curMoney, 77);
  EXPECT_EQ(run().curDungLvl, 3);
  EXPECT_EQ(run().Player_Mine()->Weapon->Name, "rustySword");

  saved.game->run(0.5);
  run().Player_Mine()->Death();
  saved.game->run(0.2);
  saved.game.reset();
  EXPECT_FALSE(saved.resume()) << "his gear lies with his body";
}

TEST(Resume, tellsOfADamagedSaveAndGoesOnFromTheCamp) {
  for (const char* key : {keys::dungData_objData, keys::dungData_data}) {
    SCOPED_TRACE(key);
    SavedRun saved(3);
    saved.begin("floor_catacombs", 3);
    equip(run().Player_Mine());
    run().AddMoney(77, true, false, false);
    ASSERT_TRUE(run().AutoSave(false));
    run().autoSaveEnabled = false;
    const std::string damaged = Prefs::GetString(key, "").substr(0, 500);
    Prefs::SetString(key, damaged);
    saved.end();
    ASSERT_TRUE(saved.resume());
    saved.game->run(0.5);
    EXPECT_EQ(engine::scenes::active()->name(), "_shop");
    EXPECT_TRUE(PopupEventsManager::Instance()->IsActive());
    EXPECT_EQ(run().curMoney, 77);
    EXPECT_EQ(Prefs::GetString(key, ""), damaged);
    if (key == std::string(keys::dungData_data)) continue;  // it held the hero

    PopupEventsManager::Instance()->ClosePopup();
    engine::findFirst<UO_Stairs>()->OnUse();
    ASSERT_TRUE(saved.arrive());
    EXPECT_EQ(engine::scenes::active()->name(), "floor_catacombs");
    EXPECT_EQ(run().Player_Mine()->Head->Name, "barbute");
  }
}

TEST(Resume, takesBackAHeroWhoHadReturnedToTheFortress) {
  SavedRun saved(3);
  saved.begin("_shop", 4);
  equip(run().Player_Mine());
  run().Player_Mine()->HP_cur(5);
  const float health = run().Player_Mine()->HP_max();
  run().ReturnToTheFortress();
  saved.game.reset();
  saved.begin("floor_catacombs", 4);
  const auto hero = run().Player_Mine();
  EXPECT_EQ(hero->Head->Quality, Qualities::EPIC4);
  EXPECT_EQ(hero->PerksCounter(), 3);
  EXPECT_EQ(hero->HP_cur(), health);
  EXPECT_FALSE(hero->HasItem("mace")) << "the bag was sold";
  EXPECT_EQ(errors(), 0);
}

// After the loss of the focus, and behind the curtain of the stairs.
TEST(Resume, offersAWholeFloorAfterAKill) {
  for (const int frame : {62, 100}) EXPECT_EQ(killAndResume(3, frame, 0), "") << "frame " << frame;
}
