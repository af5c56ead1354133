// The spells of wizards and necromancers, cast with their buttons at their first and last level.
#include "engine/core/random.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/skills/skills_data_base.h"
#include "tests/input/duel.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::resources::find;
using Kinds = CharacterSkill::SkillTypes;

class Spells : public Duel {
 protected:
  Ref<PlayerController> caster;
  Ref<Character> hero;

  Spells() { engine::random().seed(1); }

  void learn(const char* name, int lvl) {
    const auto skill = find<CharacterSkill>(name);
    ASSERT_TRUE(skill) << name;
    if (!hero || hero->charClass != skill->mainClass) {
      if (caster) destroy(Ref(&caster->object()));
      run.playerList.clear();
      caster = enter(skill->mainClass == CharacterClasses::WIZARD ? "CharacterWizard"
                                                                  : "CharacterNecromancer");
      hero = engine::as<Character>(caster->_creature);
      hero->criticalChance = -100;
      hero->st_reg = 0;
      hero->HP = hero->hpMax = 1000;
    }
    *caster->GetSkill(skill->mainSkillSlot) = {skill, lvl, CharacterStats::_null};
    hero->ST = hero->stMax = 1000;
    fake::mouseMove({1200, 360});
    frames(20);
  }

  // Returns the mana that the spell has cost.
  float cast(const char* name, int held = 3, int after = 40) {
    const int button = int(find<CharacterSkill>(name)->mainSkillSlot);
    const float before = hero->ST;
    fake::mouseButton(button, true);
    frames(held);
    fake::mouseButton(button, false);
    frames(after);
    return before - hero->ST;
  }

  float price(const char* name, int lvl) const {
    const auto skill = find<CharacterSkill>(name);
    return skill->stPrice.GetPrice(caster, skill->skillLvls, lvl);
  }

  // A monster that faces the hero, so that hits get no bonus for surprise or from behind.
  Ref<Mob> watcher(Vec2 at) {
    const auto mob = dummy(at);
    const auto mind = mob->get<AIController>();
    mind->_creature = mob;
    mind->_target = &hero->object();
    mob->object().angle((place(caster) - at).angle());
    return mob;
  }

  // A rat that does nothing.
  static Ref<Mob> prey() {
    const auto rat = engine::spawn(find<SceneObject>("Mobs/Rat"), {{1.2f, 0}})->get<Mob>();
    rat->get<AIController>()->_enableAI = false;
    return rat;
  }

  static void forget(const Ref<Mob>& mob) {
    if (mob) destroy(Ref(&mob->object()));
  }
};

TEST_F(Spells, hurtAsMuchAsTheyPromiseAndCostTheirPrice) {
  constexpr float shotFromNear = 1.15f, fireOnBeasts = 1.5f, darkOnBeasts = 1.25f,
                  lightOnBeasts = 0.8f;
  const struct {
    const char* skill;
    float atFirst, atLast;  // damage of the first hit, relative to the hero's damage
    float rules;            // factor from other rules
  } cases[] = {
      {"skill_wizFireball", 0.79f, 1.51f, fireOnBeasts * shotFromNear},
      {"skill_wizLightball", 0.95f, 1.55f, shotFromNear},
      {"skill_wizLightblade", 0.9f, 1.5f, lightOnBeasts * shotFromNear},
      {"skill_wizPoison", 1.15f, 2.11f, darkOnBeasts},
      {"skill_wizBlackFire", 0.5f, 0.98f, darkOnBeasts},
      {"skill_wizInferno", 1.85f, 3.05f, fireOnBeasts},
      {"skill_necrSpd_DarkSphere", 1.31f, 2.03f, darkOnBeasts * shotFromNear},
      {"skill_necrSpd_Flame", 0.4f, 0.88f, darkOnBeasts},
      {"skill_necrSpd_Soul", 0.9f, 1.5f, darkOnBeasts * shotFromNear},
  };
  for (const auto& [name, atFirst, atLast, rules] : cases)
    for (const auto& [lvl, share] : {std::pair{1, atFirst}, {25, atLast}}) {
      SCOPED_TRACE(name + std::string(" at level ") + std::to_string(lvl));
      learn(name, lvl);
      while (!hero->buffsList.empty()) hero->RemoveEffect(hero->buffsList.back());
      const float asked = price(name, lvl);  // a hit may reduce the price of the next spell
      const auto target = watcher({1.5f, 0});
      const auto skill = find<CharacterSkill>(name);
      const int button = int(skill->mainSkillSlot);
      fake::mouseButton(button, true);
      for (int waited = 0; waited < 90 && target->HP == target->HP_max(); ++waited) {
        frames();
        if (skill->skillType != Kinds::LongPress) fake::mouseButton(button, false);
      }
      fake::mouseButton(button, false);
      EXPECT_NEAR((target->HP_max() - target->HP) / float(hero->DamageFull()), rules * share,
                  0.02f * rules);
      const float ofThePress = skill->skillType == Kinds::LongPress ? hero->GetAttackPrice(1) : 0;
      EXPECT_NEAR(1000 - hero->ST, ofThePress + asked, 0.05f);
      frames(60);
      forget(target);
      for (const auto& flames : engine::findAll<TrapDamageContinus>())
        destroy(Ref(&flames->object()));
    }
}

TEST_F(Spells, areAllCheaperByWhatLowersTheirPrice) {
  for (const auto& skill : find<SkillsDataBase>("SkillsDB")->GetAllSkills()) {
    if (skill->mainClass != CharacterClasses::WIZARD &&
        skill->mainClass != CharacterClasses::NECROM)
      continue;
    learn(skill->name.c_str(), 5);
    const float full = price(skill->name.c_str(), 5);
    for (const int change : {20, -20}) {
      hero->PassiveSkills().AddParams(PerkEffectTypes::items_ReduceMpDmgType_MagicALL, change);
      hero->PassiveSkills().AddParams(PerkEffectTypes::items_ReduceMpDmgType_ElementalALL, change);
      EXPECT_NEAR(price(skill->name.c_str(), 5) / full, change > 0 ? 0.8f : 1, 0.001f)
          << skill->name;
    }
  }
}

TEST_F(Spells, ofFireAndLightningReachThoseBehind) {
  learn("skill_wizFireball", 1);
  const Ref<Mob> row[] = {watcher({1.5f, 0}), watcher({1.9f, 1.2f}), watcher({3.1f, 1.3f}),
                          watcher({3.6f, 0})};
  const struct {
    const char* skill;
    std::vector<int> hurt;
  } cases[] = {{"skill_wizFireball", {1, 1, 0, 0}},
               {"skill_wizLightball", {1, 1, 0, 0}},
               {"skill_wizLightblade", {1, 0, 0, 1}}};
  for (const auto& [skill, hurt] : cases) {
    learn(skill, 1);
    for (const auto& mob : row) mob->HP = mob->HP_max();
    cast(skill, 3, 120);
    std::vector<int> found;
    for (const auto& mob : row) found.push_back(mob->HP < mob->HP_max());
    EXPECT_EQ(found, hurt) << skill;
  }
}

TEST_F(Spells, shieldAndHealingLastAndHelpAsTheirLevelSays) {
  for (const auto& [lvl, seconds, health] : {std::tuple{1, 3.f, 12.f}, {25, 6.f, 48.f}}) {
    learn("skill_wizShield", lvl);
    EXPECT_NEAR(cast("skill_wizShield", 3, 20), price("skill_wizShield", lvl), 0.01f);
    const auto loss = [&] {
      const float before = hero->HP;
      hero->_defenceAfterDamage = false;
      hero->SetDamage({c::DamageTypes::Dark, 100}, {.critical = 0, .notPlayerDamage = true});
      return before - hero->HP;
    };
    const float shielded = loss();
    frames(int(seconds * 50) - 30);
    EXPECT_LT(shielded + loss(), 25);
    frames(40);
    EXPECT_GT(loss(), 90);

    learn("skill_wizHeal", lvl);
    const auto friendly = dummy({-1.5f, 1});
    friendly->faction = hero->faction;
    friendly->object().layer = engine::layers::number("Pets");
    friendly->HP = hero->HP = 100;
    EXPECT_NEAR(cast("skill_wizHeal"), price("skill_wizHeal", lvl), 0.01f);
    EXPECT_NEAR(hero->HP, 100 + health, 1);
    EXPECT_NEAR(friendly->HP, 100 + health, 1);
    forget(friendly);
  }
}

TEST_F(Spells, mindControlBendsTheWeakAndALongPressLetsThemGo) {
  for (const int lvl : {1, 25}) {
    learn("skill_wizControl", lvl);
    SCOPED_TRACE(lvl);
    const auto weak = engine::spawn(find<SceneObject>("Mobs/Skeleton"), {{2, 0}})->get<Mob>();
    frames(2);
    EXPECT_NEAR(cast("skill_wizControl"), price("skill_wizControl", lvl), 0.01f);
    EXPECT_EQ(weak->faction, hero->faction);
    EXPECT_NEAR(hero->BuffsGet(BuffTypes::Control)->time(), lvl == 1 ? 12 : 30, 0.01f);
    cast("skill_wizControl", 60);
    EXPECT_EQ(weak->faction, c::Factions::Monster);
    weak->mobPriority = MobPriority::boss;
    cast("skill_wizControl");
    EXPECT_EQ(weak->faction, c::Factions::Monster);
    forget(weak);
    frames(30);
  }
}

TEST_F(Spells, healingLeadsBackToThePlaceThatALongPressMarked) {
  learn("skill_wizHeal", 1);
  const Vec2 marked = place(caster), away = marked + Vec2{4, 0};
  for (const bool isMarked : {true, false}) {
    if (isMarked) cast("skill_wizHeal", 60);
    caster->object().position(away);
    hero->HP = 100;
    cast("skill_wizHeal");
    EXPECT_GT(hero->HP, 105);
    EXPECT_LT(distance(place(caster), isMarked ? marked : away), 0.1f);
    EXPECT_FALSE(hero->BuffsContainsType(BuffTypes::TeleportPoint));
  }
}

TEST_F(Spells, corpseBlastLetsTheDeadBurst) {
  learn("skill_wizPoison", 1);
  const auto weak = watcher({2, 0}), strong = watcher({3.2f, 0});
  cast("skill_wizPoison", 3, 100);
  EXPECT_EQ(strong->HP, strong->HP_max()) << "too far away";
  weak->HP = 1;
  cast("skill_wizPoison", 3, 60);
  EXPECT_LT(strong->HP, strong->HP_max() - 5);
}

TEST_F(Spells, sealsRaiseTheDeadShareLifeAndBindMana) {
  for (const int lvl : {1, 25}) {
    learn("skill_necrStr_Spawner", lvl);
    const float most = hero->ST_max();
    EXPECT_NEAR(cast("skill_necrStr_Spawner", 3, 30), price("skill_necrStr_Spawner", lvl), 12.01f);
    EXPECT_NEAR(hero->ST_max(), most - 12, 0.01f);
    frames(300);
    ASSERT_TRUE(hero->tempSpawner);
    EXPECT_GE(hero->tempSpawner->mobsFriendly.size(), lvl == 1 ? 1u : 3u);
    cast("skill_necrStr_Spawner", 60, 5);
    EXPECT_FALSE(hero->tempSpawner) << "held, it is taken back";
    EXPECT_NEAR(hero->ST_max(), most, 0.01f);

    learn("skill_necrStr_Blood", lvl);
    const auto victim = prey();
    cast("skill_necrStr_Blood", 3, 100);
    EXPECT_LT(victim->HP, victim->HP_max());
    hero->HP = 100;
    victim->OnDie(caster);
    frames(5);
    EXPECT_GT(hero->HP, 101);
    cast("skill_necrStr_Blood", 60, 5);

    learn("skill_necrStr_Ress", lvl);
    const auto bound = prey();
    cast("skill_necrStr_Ress", 3, 40);
    ASSERT_TRUE(bound && bound->BuffsContainsType(DebuffTypes::NecroRessurection));
    bound->OnDie(caster);
    frames(10);
    const auto all = engine::findAll<Mob>();
    const auto shadow = std::ranges::find_if(all, [](const auto& mob) { return mob->isShadow; });
    ASSERT_NE(shadow, all.end());
    EXPECT_EQ((*shadow)->faction, c::Factions::Human);
    forget(*shadow);
    cast("skill_necrStr_Ress", 60, 5);
  }
}

TEST_F(Spells, showHowFarTheyReach) {
  for (const char* name : {"skill_wizInferno", "skill_wizBlackFire", "skill_necrSpd_Flame"})
    for (const float reach : {1.f, 1.22f}) {
      learn(name, 5);
      caster->_creature->rangeMod = reach;
      fake::mouseButton(int(find<CharacterSkill>(name)->mainSkillSlot), true);
      frames(30);
      float widest = 0;
      for (const auto& [effect, shown] : caster->spawnedBySkillEffects)
        if (shown && shown->isActive()) widest = std::max(widest, shown->localScale().x);
      EXPECT_FLOAT_EQ(widest, reach) << name;
      fake::mouseButton(int(find<CharacterSkill>(name)->mainSkillSlot), false);
      frames(60);
    }
}

// The tower gives heroes skills that they have not learnt.
TEST_F(Spells, workAlsoForHeroesWhoHaveNotLearntThem) {
  learn("skill_necrSpec_Zombies", 0);
  cast("skill_necrSpec_Zombies", 3, 60);
  EXPECT_EQ(caster->SpawnedMobs.size(), 1u);
  learn("skill_wizHeal", 0);
  hero->HP = 500;
  cast("skill_wizHeal");
  EXPECT_GT(hero->HP, 505);
}

TEST_F(Spells, aBetterZombieIsNeverReplacedByAPlainOne) {
  for (const int lvl : {8, 11, 12, 20}) {
    learn("skill_necrSpec_Zombies", lvl);
    for (int i = 0; i < 5; ++i) {
      cast("skill_necrSpec_Zombies", 3, 60);
      caster->UpdateSpawnedMobsList();
      EXPECT_FALSE(caster->SpawnedMobs.empty());
      for (const auto& summon : caster->SpawnedMobs)
        EXPECT_NE(summon->templateName(), "Pet_Zombie") << "level " << lvl;
    }
  }
}

TEST_F(Spells, armyGrowsWithTheSkillAndAHeldButtonDismisses) {
  const struct {
    const char* skill;
    std::vector<std::string> atFirst, atLast;  // the summoned creatures, in order
    std::size_t most;                          // at the last level
  } cases[] = {
      {"skill_necrSpec_Skeletons",
       {"Pet_Skeleton", "Pet_Skeleton"},
       {"Pet_Skeleton4Knight", "Pet_Skeleton3Assassin", "Pet_Skeleton2Swordsman", "Pet_Skeleton"},
       5},
      {"skill_necrSpec_Archers",
       {"Pet_SkeletonArcher"},
       {"Pet_SkeletonArcher3Dark", "Pet_SkeletonArcher2Crossbow", "Pet_SkeletonArcher"},
       4},
      {"skill_necrSpec_Zombies", {"Pet_Zombie"}, {"Pet_Zombie4", "Pet_Zombie3", "Pet_Zombie2"}, 3},
      {"skill_necrSpec_Nightmare", {"Pet_equip_skill_Nightmare"}, {"Pet_equip_skill_Nightmare"}, 1},
  };
  for (const auto& [name, atFirst, atLast, most] : cases)
    for (const auto& [lvl, expected] : {std::pair{1, atFirst}, {25, atLast}}) {
      SCOPED_TRACE(name + std::string(" at level ") + std::to_string(lvl));
      learn(name, lvl);
      std::set<std::string> kinds;
      for (std::size_t i = 0; i < expected.size(); ++i)
        EXPECT_NEAR(cast(name, 3, 60), price(name, lvl), 0.01f);
      for (const auto& summon : caster->SpawnedMobs) kinds.insert(summon->templateName());
      for (const std::string& one : expected) EXPECT_TRUE(kinds.contains(one)) << one;
      for (int i = 0; i < 3; ++i) cast(name, 3, 60);
      caster->UpdateSpawnedMobsList();
      const auto count = caster->SpawnedMobs.size();
      EXPECT_EQ(count, lvl == 1 ? expected.size() : most);
      cast(name, 60, 5);
      caster->UpdateSpawnedMobsList();
      EXPECT_EQ(caster->SpawnedMobs.size(), count - 1);
      for (const auto& summon : std::vector(caster->SpawnedMobs)) destroy(summon);
      frames(2);
      caster->UpdateSpawnedMobsList();
    }
}
