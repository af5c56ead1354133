#include "game/dungeon/usables/altars.h"

#include "engine/core/random.h"
#include "engine/net/entity.h"
#include "engine/render/light.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/usables/cursed_altar.h"
#include "game/dungeon/usables/shrines.h"
#include "game/foundation/prefs.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/saveable.h"
#include "tests/dungeon/use_yard.h"

using engine::Ref;
using Altars = UseYard;
using Statue = UseYard;

TEST_F(Altars, blessAndCleanseOnceUntilTheyHaveRested) {
  const auto cauldron = put<UO_Altar>("Cauldron_Health");
  cauldron->timeUseOffset = 1;
  warrior->AddEffect(engine::resources::find<Debuff>("PadPoison"));
  ASSERT_TRUE(warrior->BuffsGet(DebuffTypes::Poison));
  EXPECT_TRUE(use(cauldron));
  EXPECT_EQ(warrior->BuffsGet(BuffTypes::HP_reg)->value(), 3);
  EXPECT_FALSE(warrior->BuffsGet(DebuffTypes::Poison));
  EXPECT_FALSE(use(cauldron));
  EXPECT_FALSE(cauldron->disableOnUse[0]->isActive());
  pass(1);
  goTo(farOff);
  goTo({10, 9.3f});
  EXPECT_TRUE(cauldron->disableOnUse[0]->isActive());
  cauldron->DisableIUO();
  EXPECT_FALSE(use(cauldron));
}

TEST_F(Altars, ofStrangeStoneCurseOneTimeInThreeForTheirOwnTime) {
  const auto stone = put<UO_AltarRandomEffect>("Altar_StrangeStone");
  goTo({10, 9.3f});
  int curses = 0;
  for (int i = 0; i < 400; ++i) {
    stone->OnUse();
    const auto gift = warrior->buffsList.back();
    curses += engine::is<Debuff>(gift);
    ASSERT_EQ(gift->timeReal(), engine::is<Debuff>(gift) ? 40 : 240);
    warrior->RemoveEffect(gift);
  }
  EXPECT_NEAR(curses, 140, 25);
  EXPECT_EQ(stone->effects_buffs[0]->time(), 120);
}

TEST_F(Altars, callCreaturesByDepthInPlaceOfEarlierOnes) {
  const auto& called = warrior->get<PlayerController>()->PetsFromAltars;
  warrior->realLvl = 11;
  FileBasedPrefs::SetInt("curDeep", 3);
  use(put<IUO>("Altar_CatacombsDeadPit"));
  ASSERT_EQ(called.size(), 1u);
  const auto first = called[0]->get<Mob>(), plain = model("Pet_Skeleton")->get<Mob>();
  EXPECT_EQ(first->lvl, plain->lvl + 2);
  EXPECT_GE(first->Armor, plain->Armor + 80);
  EXPECT_FALSE(first->get<SavingObject>());
  EXPECT_EQ(warrior->BuffsGet(BuffTypes::HP_mod)->time(), 90);

  FileBasedPrefs::SetInt("curDeep", 4);
  use(put<IUO>("Altar_CatacombsDeadPit", {15, 15}));
  EXPECT_EQ(called.size(), 2u);
  EXPECT_FALSE(first && first->alive);
}

TEST_F(Altars, callCreaturesThatFightAndDoNotCountAsFoes) {
  for (const auto side : {c::Factions::Human, c::Factions::Demons}) {
    const auto altar = put<UO_AltarSpawnCreature>("Altar_CatacombsDeadPit");
    altar->creatureFaction = side;
    altar->creatures[0].creatures = {
        model(side == c::Factions::Human ? "Pet_Skeleton" : "Skeleton")->get<Mob>()};
    use(altar);
    EXPECT_EQ(run.mobsCount, 0);
    const auto foe = monster("GoblinSwordsman", {12, 9});
    foe->_enableAI = false;
    const auto victim = side == c::Factions::Human ? foe->_creature : Ref<Creature>(warrior);
    if (victim == warrior) engine::destroy(Ref(&foe->object()));
    bool wasHit = false;
    victim->OnDamageWithParamsEvent.add(altar.get(), [&](DamageStruct) { wasHit = true; });
    for (int seconds = 0; seconds < 8 && !wasHit; ++seconds) pass(1);
    EXPECT_TRUE(wasHit) << engine::enumName(side);
    if (foe) {
      run.RemoveMob(foe);
      engine::destroy(Ref(&foe->object()));
    }
    engine::destroy(Ref(&altar->object()));
  }
}

TEST_F(Altars, areCursedOneInFiveFromTheFourthFloorOn) {
  for (auto [depth, expected] : {std::pair{3, 0}, {4, 30}}) {
    FileBasedPrefs::SetInt("curDeep", depth);
    std::vector<Ref<UO_Altar>> altars(150);
    for (auto& altar : altars) altar = put<UO_Altar>("Altar_Rage");
    pass(0.02);
    int cursed = 0;
    for (const auto& altar : altars) {
      const bool isCursed = bool(altar->get<UO_Component_CursedAltar>());
      altar->get<UO_Component_RenameConditions>()->Condition();  // called when a hero comes near
      EXPECT_EQ(altar->titleLocalized.term.ends_with("CursedAltar"), isCursed);
      cursed += isCursed;
      engine::destroy(&altar->object());
    }
    EXPECT_NEAR(cursed, expected, expected * 0.4);
  }
}

TEST(CursedAltar, sendsFewerAgainstLesserHeroes) {
  const struct {
    int rolled, level, count;
  } cases[] = {{8, 10, 3}, {10, 29, 3}, {11, 29, 4}, {8, 30, 6},
               {8, 69, 6}, {8, 70, 8},  {1, 80, 3}};
  for (auto [rolled, level, count] : cases)
    EXPECT_EQ(waveSize(rolled, level), count) << rolled << " at level " << level;
}

TEST(CursedAltar, callsWhatLivesInThePlace) {
  const auto wave = [](int deepest, std::vector<Locations> places) {
    MonsterWave wave;
    wave.maxFloor = deepest;
    wave.locations = std::move(places);
    return wave;
  };
  const MonsterWavesContainer container{{wave(-1, {}), wave(5, {Locations::tomb})}};
  EXPECT_EQ(container.GetWave(5, Locations::tomb), &container.waves[1]);
  EXPECT_EQ(container.GetWave(6, Locations::tomb), &container.waves[0]);
  EXPECT_EQ(container.GetWave(5, Locations::crypt), &container.waves[0]);
}

TEST_F(Altars, thatAreCursedBlessOnlyAfterTheirWavesAreBeaten) {
  FileBasedPrefs::SetInt("curDeep", run.curDungLvl = 4);
  warrior->Immortal = true;
  const auto altar = put<UO_Altar>("Altar_Rage");
  const auto curse = altar->get<UO_Component_CursedAltar>();
  curse->SetEnableChance(1);
  auto& waves = curse->monsterWavesContainer;
  for (auto& container : waves) container.waves[0].maxMobsCount = 10;
  waves.insert(waves.begin(), MonsterWavesContainer{});  // empty: skipped and not counted
  curse->maxWaves = 2;
  EXPECT_TRUE(use(altar));
  EXPECT_FALSE(warrior->BuffsGet(BuffTypes::damageMod));
  altar->target({});  // empty until the altar is offered again
  pass(0.1);
  EXPECT_FALSE(altar->target()) << "it does nothing while they fight";
  for (int i = 0; i < 10 && !curse->spawnedMod; ++i) game.frame();
  ASSERT_TRUE(curse->spawnedMod);
  EXPECT_EQ(curse->spawnedMod->get<AIController>()->_target, &warrior->object());
  EXPECT_FALSE(use(altar));

  for (int wave = 1; wave <= 2; ++wave) {
    pass(3);
    ASSERT_TRUE(curse);
    EXPECT_EQ(curse->currentWaveIndex, wave);
    EXPECT_EQ(curse->spawnedMobs.size(), 3u);
    EXPECT_TRUE(run.mobsGo.empty());
    EXPECT_EQ(lying(), Loot{});
    for (const auto& mob : std::vector(curse->spawnedMobs)) engine::destroy(&mob->object());
  }
  goTo(farOff);
  pass(1);
  EXPECT_FALSE(curse);
  EXPECT_GT(lying().gold, 0);
  EXPECT_FALSE(lying().items.empty());
  EXPECT_TRUE(engine::findAll<Container>().empty());
  EXPECT_TRUE(use(altar));
  EXPECT_EQ(altar->titleLocalized.term, "Objects/Usables/Altar_Rage");
  EXPECT_EQ(warrior->BuffsGet(BuffTypes::damageMod)->value(), 30);
}

TEST_F(Altars, ofCrystalShowWhatTheirScriptAnswers) {
  using enum UO_ActivatedCrystal::ActivateState;
  const auto crystal = usable<UO_ActivatedCrystal>();
  for (auto* sprite : {&crystal->sr_bg, &crystal->sr_top, &crystal->sr_crystal, &crystal->sr_light})
    *sprite = &engine::createObject("part")->add<engine::Sprite>();
  crystal->sflight = &crystal->object().add<engine::Light>();
  constexpr engine::Colour blue{0, 0, 1, 1}, red{1, 0, 0, 1}, green{0, 1, 0, 1}, white{1, 1, 1, 1};
  crystal->color_normal = blue, crystal->color_fail = red, crystal->color_activated = green;
  const struct {
    UO_ActivatedCrystal::ActivateState answer, state;
    engine::Colour soon, late;
  } cases[] = {{failed, normal, red, blue},
               {activatedAndWait, activatedAndWait, green, white},
               {activatedAndWait, activatedAndWait, white, white},
               {success, success, white, white}};
  for (const auto& hit : cases) {
    crystal->onActivate = [&](auto) { return hit.answer; };
    use(crystal);
    pass(0.4);
    EXPECT_EQ(crystal->currentState, hit.state);
    EXPECT_EQ(crystal->sr_crystal->colour, hit.soon);
    pass(1.3);
    EXPECT_EQ(crystal->sr_crystal->colour, hit.late);
  }
  EXPECT_FALSE(crystal->IsActivate());
}

TEST_F(Statue, paysForAVictimWithACursedThingOnceItIsDead) {
  const auto statue = put<UO_SacrificeCompanion>("SacrificeStatue");
  const auto foreignShield = engine::clone(engine::as<SO_ItemShield>(item("roundShield")));
  foreignShield->characterClass = CharacterClasses::ARCHER;
  foreignShield->characterClasses.clear();
  statue->reward_dropItems = {foreignShield, foreignShield, foreignShield, item("mace")};
  const auto victim = put<Mob>("Pet_Skeleton", {18, 18});
  pass(0.1);
  victim->lvl = 40;
  statue->Activate(victim);
  EXPECT_FALSE(use(statue));
  EXPECT_TRUE(lying().items.empty());

  goTo(farOff);
  victim->alive = false;
  pass(0.1);
  EXPECT_TRUE(use(statue, {0, 0.9f}));
  ASSERT_EQ(lying().items, std::vector<std::string>{"mace"});
  const auto reward = engine::as<SO_ItemEquip>(engine::findFirst<ItemDrop>()->item);
  EXPECT_EQ(reward->Quality, Qualities::UNCOMMON2);
  EXPECT_TRUE(reward->isCursed);
  EXPECT_EQ(reward->curseEffects.size(), 1u);
  EXPECT_TRUE(item("mace")->curseEffects.empty());
  EXPECT_TRUE(statue->enableOnActivate[0]->isActive());
  EXPECT_EQ(statue->get<SavingObject>()->path, "Usables/SacrificeStatue_Used");
  // The name sent to other players' games.
  EXPECT_EQ(statue->get<engine::net::Entity>()->sharedName, "SacrificeStatue");
}

TEST(StatueReward, isBetterForGreaterVictims) {
  const struct {
    int level;
    Qualities quality;
    int inAThousand;
  } cases[] = {{30, Qualities::COMMON1, 600},     {50, Qualities::UNCOMMON2, 1000},
               {60, Qualities::RARE3, 600},       {120, Qualities::EPIC4, 400},
               {121, Qualities::LEGENDARY5, 300}, {121, Qualities::EPIC4, 280}};
  engine::Random dice;
  for (auto [level, quality, inAThousand] : cases) {
    int count = 0;
    for (int i = 0; i < 1000; ++i) count += sacrificeQuality(level, dice) == quality;
    EXPECT_NEAR(count, inAThousand, 45) << level;
  }
}
