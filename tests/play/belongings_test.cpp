// Items on a floor, companions and the place of arrival must be the same after a resume or a trip
// through a gate, and nothing may be duplicated.
#include <gtest/gtest.h>

#include <map>

#include "engine/assets/resources.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "game/camp/people/pet_skills.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/hiring.h"
#include "game/dungeon/usables/lids.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/notes.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/items/lesson.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/companion.h"
#include "game/monsters/saveable.h"
#include "game/ui/pages/notes_reader.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/saved_run.h"

using engine::Ref, engine::SceneObject, engine::Vec2;
using engine::resources::find;
using resumed::run, resumed::make;

namespace {

// --- Items on the floor ---

const auto skill = [] { return find<PetSkill>("DB/PetSkills/guardian"); };
// These are functions because constants of this file are initialised before main, when no test has
// started a game whose assets could be found.
const auto modifier = [] { return find<TowerMod>("TowerMods/Ambushes"); };
const auto note = [] { return find<Note>("Notes/MasonsDiary"); };

// Drops that teach something must be told what. For other effects the result is empty, and layOut
// then puts nothing into the drop.
Ref<engine::Asset> lessonFor(DropEffect effect) {
  if (effect == DropEffect::ADD_PET_SKILL) return skill();
  if (effect == DropEffect::ADD_TOWER_MOD) return modifier();
  if (effect == DropEffect::SHOW_NOTE) return note();
  return {};
}

// The hero's amount of what each kind of drop gives.
const std::map<DropEffect, int (*)()> gains = {
    {DropEffect::ADD_GOLD, [] { return run().curMoney + run().moneyMod; }},
    {DropEffect::ADD_CRYSTALL, [] { return FileBasedPrefs::GetInt(keys::gems); }},
    {DropEffect::ADD_HP, [] { return int(run().Player_Mine()->HP); }},
    {DropEffect::ADD_ST, [] { return int(run().Player_Mine()->ST); }},
    {DropEffect::ADD_XP,
     [] { return int(run().Player_Mine()->xp_cur + run().Player_Mine()->xp_localCounter); }},
    {DropEffect::EVENT, [] { return FileBasedPrefs::GetInt("cryptEndless"); }},
    {DropEffect::ADD_PET_SKILL, [] { return int(skill()->IsAvailable()); }},
    {DropEffect::ADD_TOWER_MOD, [] { return int(modifier()->IsOpened()); }},
    {DropEffect::SHOW_NOTE, [] { return int(note()->WasFounded()); }}};

// Takes a drop as a player would. A note is used and its page closed at once; for anything else
// the drop is told that the hero's collider tagged "Player" has touched it. Returning at the first
// such collider keeps a hero with several from taking it twice.
void take(ItemDrop& drop) {
  Character& hero = *run().Player_Mine();
  if (const auto reading = drop.object().getInChildren<UO_Note>()) {
    reading->target(&hero);
    reading->OnUse();
    return NotesManager::Instance->notesUI->Hide();
  }
  for (const auto& body : hero.object().getAllInChildren<engine::Collider>())
    if (body->object().tag == "Player") return drop.OnPickupEnter(*body);
}

// A row of drops that is laid out before the heroes leave and checked after they return. An index
// gives both the place and the name of a drop, so it can be recognised by its position; references
// to the objects themselves wouldn't outlive the change of scene.
class Row {
 public:
  // Drops one of each kind with an effect of its own. The others only carry items.
  void layOut() {
    for (const auto& model : engine::resources::all<ItemDrop>()) {
      if (model->effect == DropEffect::NONE) continue;
      // The name is added only after the spawn, so names_.size() is still the index of this drop.
      const auto drop = engine::spawn(Ref(&model->object()), {place(names_.size())});
      if (const auto known = lessonFor(model->effect)) lesson::put(*drop->get<ItemDrop>(), known);
      names_.push_back(engine::resources::pathOf(model->object()));
    }
  }
  void expectEachOnce() const {
    for (std::size_t i = 0; i < names_.size(); ++i) {
      // Places are 0.05 apart and the tolerance is 0.01, so a neighbour is never counted, while a
      // duplicate on the same place gives 2 and a lost drop 0.
      std::vector<Ref<ItemDrop>> found;
      for (const auto& drop : engine::findAll<ItemDrop>())
        if (distance(Vec2(drop->object().position()), place(i)) < 0.01f) found.push_back(drop);
      ASSERT_EQ(found.size(), 1u) << names_[i];
      const DropEffect effect = found[0]->effect;
      // A health drop gives half its Value, so 30 must heal 15. The check below expects at least
      // 1, which covers a Value of 0 and the integer division of 1 by 2.
      const int value = found[0]->Value, gain = effect == DropEffect::ADD_HP ? value / 2 : value;
      // Read anew for each drop, because an earlier one in the row may have raised the same
      // amount.
      const int before = gains.at(effect)();
      take(*found[0]);
      EXPECT_EQ(gains.at(effect)() - before, std::max(gain, 1)) << names_[i];
    }
  }

 private:
  Vec2 place(std::size_t i) const { return first_ + Vec2{0.05f * float(i), 0}; }

  // A copy of the position, taken when the row is made. A floor must exist by then, and the row
  // keeps its place when that floor is built again.
  Vec2 first_ = resumed::generator().stairsOnThisFloor->position();
  std::vector<std::string> names_;
};

// --- Companions ---

Ref<Mob> hire(const char* name, MobUppers affix = MobUppers::normal) {
  const auto hired =
      engine::spawn(find<SceneObject>(name), {run().Player_Mine()->object().position()});
  const auto mob = hired->get<Mob>();
  mob->FullHP = false;  // he isn't offered for hire here
  mob->lvl = 10;
  mob->upper = affix;
  mob->Init();
  // The 15 extra points and the 7 missing below make him differ from a newly spawned man, so
  // followers() shows whether a resume restored him or merely made another.
  mob->HP_max(mob->HP_max() + 15);
  MercenaryController::SetAsMercenary(mob);
  // The maximum is read again, since the master's perks can have raised it in the meantime.
  mob->HP_cur(mob->HP_max() - 7);
  hired->get<MobPet>()->ChangeBegaviour(PetBehaviours::Defence, true);
  return mob;
}

// Feeds a wild animal two pieces of meat marked as dropped by a player. It appears beside the last
// hero of the party, while hire() uses Player_Mine(), so with two heroes the companions can have
// different masters.
void tame(SavedRun& saved, const char* name) {
  const Vec2 here = run().playerList.back()->object().position();
  const auto wild = engine::spawn(find<SceneObject>(name), {here});
  saved.game->run(0.1);
  for (int bite = 0; bite < 2; ++bite) {
    const auto meat = make("meat")->CreateDrop(here, false);
    meat->get<ItemDrop>()->isPlayerDrop = true;
    wild->get<AI_DropItemFriend>()->EatDone(meat);
  }
}

// Describes each companion in one line and sorts the lines, because the order in which objects are
// found may change after a resume. Adding 0.01 before the cut to whole numbers turns 41.999 into
// 42, so rounding in a save makes no difference.
resumed::Lines followers() {
  resumed::Lines lines;
  for (const auto& mob : engine::findAll<MobPet>()) {
    std::string masters;
    // Exactly one entry counts. A companion listed twice by the same hero loses that hero's number
    // here, and so a duplicate shows up as a difference.
    for (const auto& hero : run().playerList)
      if (std::ranges::count(hero->ctrl->Pets, Ref(&mob->object())) == 1)
        masters += std::to_string(hero->get<PlayerController>()->playerID());
    const bool isFoe = std::ranges::count(run().mobsGo, Ref(&mob->object())) > 0;
    // A human without a master is listed too, with no number after "follows", so that he doesn't
    // simply vanish from the comparison.
    if (!masters.empty() || mob->faction == c::Factions::Human)
      lines.push_back(mob->creatureID + " level " + std::to_string(mob->lvl) + ", health " +
                      std::to_string(int(mob->HP + 0.01f)) + " of " +
                      std::to_string(int(mob->HP_max() + 0.01f)) + ", follows " + masters +
                      ", order " + std::to_string(int(mob->petBehaviour)) +
                      (isFoe ? ", to be slain" : ""));
  }
  std::ranges::sort(lines);
  return lines;
}

// --- Leaving and returning ---

void closeAndResume(SavedRun& saved) {
  saved.end();
  ASSERT_TRUE(saved.resume());
}

// Makes its own gate on the spot, so the test depends neither on what the floor contains nor on
// the heroes walking there.
void goThroughAGate(SavedRun& saved) {
  auto& gate = engine::createObject("gate")->add<UO_Move_to_Location>();
  gate.targetSceneID = "subLocMini_altarLair";
  gate.OnUse();
  ASSERT_TRUE(saved.arrive());
}

void comeBack(SavedRun& saved) {
  // Stops after the first way back, so that the change of scene is started only once.
  for (const auto& way : engine::findAll<UO_Move_to_Location>())
    if (way->_returnToDungeon) {
      way->OnUse();
      break;
    }
  ASSERT_TRUE(saved.arrive());
}

void goThroughAGateAndBack(SavedRun& saved) {
  // A failed ASSERT only leaves the function it stands in. Without this check comeBack would go on
  // in a scene that was never reached.
  ASSERT_NO_FATAL_FAILURE(goThroughAGate(saved));
  comeBack(saved);
}

// Drops without an item are skipped, as they have no name to compare.
int lying(const std::string& name) {
  return int(std::ranges::count_if(engine::findAll<ItemDrop>(), [&](const auto& drop) {
    return drop->item && drop->item->Name == name;
  }));
}

}  // namespace

TEST(Belongings, areThereOnceAfterAResumeAndATrip) {
  const struct {
    const char* name;
    void (*leaveAndReturn)(SavedRun&);
    int heroes;
  } cases[] = {{"resumed", closeAndResume, 1},
               {"resumed by two", closeAndResume, 2},
               {"back through a gate", goThroughAGateAndBack, 2}};
  for (const auto& [name, leaveAndReturn, heroes] : cases) {
    SCOPED_TRACE(name);
    SavedRun saved(3);
    saved.begin("floor_catacombs", 4, heroes);
    // Remembered before the heroes are moved, as the rune must later bring the hero back to this
    // place.
    const Vec2 start = run().Player_Mine()->object().position();
    // They are about to be put beside a monster, and nobody may die before the comparison.
    for (const auto& hero : run().playerList) hero->Immortal = true;
    run().Player_Mine()->AddPassiveSkill(find<PassiveSkill>("Perks/Leadership"));
    hire("People/Hire_Warrior");
    tame(saved, "Mobs/BugFireYoung");
    Row row;
    row.layOut();
    const resumed::Lines companions = followers();
    // The sellsword and the animal. If either hadn't joined, the comparison after the return would
    // prove too little.
    ASSERT_EQ(companions.size(), 2u);
    // Takes the heroes away from the start; otherwise the check after the rune could pass without
    // any return.
    for (const auto& hero : run().playerList)
      hero->object().position(run().mobsGo.at(0)->position());

    // No frame runs between this call and the departure, so swords that haven't fallen yet must be
    // kept as well.
    run().CreateLoot({make("gladius")->CreateDrop(), make("gladius")->CreateDrop()},
                     run().mobsGo.at(0)->position(), false);  // they fall one by one

    ASSERT_NO_FATAL_FAILURE(leaveAndReturn(saved));
    EXPECT_EQ(lying("gladius"), 2);
    EXPECT_EQ(resumed::differences(companions, followers()), "");
    // Fetched again, because the return has built new heroes.
    const auto hero = run().Player_Mine();
    hero->AddEffect(find<Buff>("Effects/Usables/RuneReturn"));
    EXPECT_LT(distance(Vec2(hero->object().position()), start), 1.1f);
    saved.game->frame();
    // Drops that restore health or stamina need room to do so; with full bars their gain wouldn't
    // show.
    hero->HP = hero->ST = 1;
    row.expectEachOnce();
    EXPECT_EQ(resumed::errors(), 0);
  }
}

// The perk must raise his health at once, and by the same amount after two resumes. A bonus saved
// as part of his own health would be added again each time and exceed the tolerance of 0.1.
TEST(Belongings, aSellswordHasHisMastersPerksFromTheFirstMomentAndOnceAfterEveryResume) {
  for (const MobUppers affix : {MobUppers::normal, MobUppers::big}) {
    SCOPED_TRACE(engine::enumName(affix));
    SavedRun saved(3);
    saved.begin("floor_catacombs", 4);
    const auto learn = [](const char* perk) {
      run().Player_Mine()->AddPassiveSkill(find<PassiveSkill>(perk));
    };
    learn("Perks/Leadership");
    const auto man = hire("People/Hire_Warrior", affix);
    const float health = man->HP_max(), own = man->hpMax_GetReal();
    // With 100 points of his own he must have more than 115.
    EXPECT_GT(health, 1.15f * own);
    const auto expectAsBefore = [&] {
      // Looked up at each call, because a resume replaces the man who was hired.
      const auto now = run().Player_Mine()->ctrl->Pets.at(0)->get<Mob>();
      EXPECT_NEAR(now->HP_max(), health, 0.1f);
      EXPECT_EQ(now->damageMod_companion, 10);
    };
    expectAsBefore();
    for (int resumes = 0; resumes < 2; ++resumes) {
      ASSERT_NO_FATAL_FAILURE(closeAndResume(saved));
      expectAsBefore();
    }
    // Learning another perk mustn't add the first one's bonus a second time.
    learn("Perks/Sprint");
    expectAsBefore();
  }
}

// One companion dies and another joins in the place behind the gate, so the resume must restore
// this newer state and not the one in which the heroes left the floor.
TEST(Belongings, companionsWhoDieOrJoinBehindAGateDoSoForGood) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 4);
  run().Player_Mine()->Immortal = true;
  hire("People/Hire_Warrior");
  ASSERT_NO_FATAL_FAILURE(goThroughAGate(saved));
  run().Player_Mine()->ctrl->Pets.at(0)->get<Creature>()->OnDie();
  tame(saved, "Mobs/BugFireYoung");
  const resumed::Lines companions = followers();
  ASSERT_EQ(companions.size(), 1u);
  ASSERT_NO_FATAL_FAILURE(closeAndResume(saved));
  EXPECT_EQ(resumed::differences(companions, followers()), "");
}

TEST(Belongings, onlyWhatNoMachineFetchedLiesInALairAgain) {
  SavedRun saved(3);
  // Must be set before begin(), so that the run already starts with the machine.
  saved.prepare = [] { FileBasedPrefs::SetInt("bld_autoLoot", 2); };
  saved.begin("floor_catacombs", 4);
  run().Player_Mine()->Immortal = true;
  ASSERT_NO_FATAL_FAILURE(goThroughAGate(saved));
  // The things are dropped at a container and not at the hero's feet, where he might pick them up
  // himself.
  const Vec2 farOff = engine::findFirst<Container>()->object().position();
  for (const char* thing : {"gladius", "meat"}) make(thing)->CreateDrop(farOff, false);
  saved.game->run(0.2);
  // Proves that the sword was there and not yet fetched, without which its absence at the end
  // would mean nothing.
  ASSERT_EQ(lying("gladius"), 1);
  // From now on the floor counts as cleared. After the way back and forth the sword must be gone,
  // while the meat must still lie there.
  run().floorWasCleared = true;
  ASSERT_NO_FATAL_FAILURE(comeBack(saved));
  ASSERT_NO_FATAL_FAILURE(goThroughAGate(saved));
  saved.game->run(0.2);
  EXPECT_EQ(lying("gladius"), 0);
  EXPECT_EQ(lying("meat"), 1);
}
