// When an effect ends, a creature must be as before.
#include <gtest/gtest.h>

#include "creature_state.h"
#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/ressurect_creature.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;

class States : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 2}};
  Ref<Creature> hero, companion, monster, boss;

  States() {
    SettingsManager::StaticResetAllSettings();
    engine::scenes::load("sandbox_companions");
    game.run(0.5);
    hero = GameManager::localHero();
    companion = as<PlayerController>(hero->ctrl)->Pets.at(0)->get<Creature>();
    monster = put("Mobs/SkeletonKnight", {16, -4});
    boss = put("Bosses/H_SunMonk", {18, -4});
    game.run(0.1);
    as<BossAI>(boss->ctrl)->EnsureInitialized();
  }

  static Ref<Creature> put(const char* name, engine::Vec2 at) {
    return engine::spawn(engine::resources::find<engine::SceneObject>(name), {at})->get<Creature>();
  }

  // One effect from the content for each kind that has a duration.
  static std::vector<Ref<IEffect>> effects() {
    std::map<int, Ref<IEffect>> kinds;
    const auto add = [&](int kind, const Ref<IEffect>& effect) {
      if (effect->time() > 0) kinds.emplace(kind, effect);
    };
    for (const auto& buff : engine::resources::all<Buff>())
      if (buff->buffType != BuffTypes::Usable_SummonCreatureByStat)  // creates a companion
        add(int(buff->buffType), buff);
    for (const auto& debuff : engine::resources::all<Debuff>())
      add(-1 - int(debuff->debuffType), debuff);
    std::vector<Ref<IEffect>> list;
    for (const auto& [kind, effect] : kinds) list.push_back(effect);
    return list;
  }

  // Gives an effect and undoes the health that it may cost at its start.
  static void give(Creature& creature, const Ref<IEffect>& effect) {
    creature.AddEffect(effect, {.pop = false});
    creature.HP = creature.HP_max();
  }

  static std::string on(const Creature& creature, const IEffect& effect) {
    return effect.name + " on " + creature.object().name;
  }
};

TEST_F(States, giveBackWhatTheyTook) {
  for (const auto& creature : {hero, companion, monster, boss}) {
    const std::size_t own = creature->buffsList.size();
    CreatureState before = stateOf(*creature);
    for (const bool isTimeUp : {true, false})
      for (const auto& effect : effects()) {
        give(*creature, effect);
        while (creature->buffsList.size() > own) {
          const Ref<IEffect> last = creature->buffsList.back();
          last->timeReal(0);
          if (isTimeUp)
            creature->UpdateBuffs();
          else
            creature->RemoveEffect(last);
        }
        CreatureState after = stateOf(*creature);
        expectSame(before, after, on(*creature, *effect));
        before = std::move(after);
      }
  }
}

TEST_F(States, changeNoOtherStatesWhenTheyEnd) {
  const auto all = effects();
  for (const auto& creature : {hero, monster}) {
    const auto own = creature->buffsList;
    const auto begin = [&](const Ref<IEffect>& missing) {
      for (const auto& effect : all)
        if (effect != missing) give(*creature, effect);
      creature->terrorHitsCount = 0;  // some effects hurt at their start
    };
    const auto end = [&] {
      while (creature->buffsList.size() > own.size())
        creature->RemoveEffect(creature->buffsList.back());
    };
    for (const auto& effect : all) {
      begin(effect);
      const CreatureState without = stateOf(*creature);
      end();
      begin({});
      creature->RemoveEffect(effect);
      expectSame(without, stateOf(*creature), "the end of " + on(*creature, *effect));
      end();
    }
  }
}

TEST_F(States, doNotOutlastADeath) {
  const auto raising = as<Character>(hero)->uo_ressurectChar;
  raising->object().setActive(true);  // as in split-screen games
  game.run(0.1);
  const auto fallAndRise = [&](Creature& creature) {
    if (&creature == hero) {
      GameManager::Instance->isCrossReviving = true;  // as if a friend were alive
      creature.OnDie();
      EXPECT_FALSE(creature.alive);
      raising->OnUse();
    } else {
      creature.get<AIController>()->AddAdditionalBehavior(ADDITIONAL_BEHAVIORS::IMMORTAL);
      creature.get<MobPet>()->ressurectionCounter = -1;
      creature.OnDie();
      EXPECT_FALSE(creature.alive);
      creature.get<MobPet>()->StopPetsImmortal();
    }
  };
  for (const auto& creature : {hero, companion}) {
    fallAndRise(*creature);
    CreatureState before = stateOf(*creature);
    for (const auto& effect : effects()) {
      if (!engine::is<Debuff>(effect)) continue;
      creature->AddEffect(effect, {.pop = false});
      creature->HP = 0;
      fallAndRise(*creature);
      EXPECT_TRUE(creature->alive);
      if (creature == hero) EXPECT_GE(creature->HP, creature->HP_max() / 2) << effect->name;
      CreatureState after = stateOf(*creature);
      expectSame(before, after, "death with " + on(*creature, *effect));
      before = std::move(after);
    }
  }
}

TEST_F(States, aCompanionGetsUpInItsOwnColours) {
  companion->get<AIController>()->AddAdditionalBehavior(ADDITIONAL_BEHAVIORS::IMMORTAL);
  companion->get<MobPet>()->ressurectionCounter = -1;
  const auto body = companion->customBodySprites.at(0);
  const engine::Colour usual = body->colour;
  companion->SetDamage(9999, {.ignoreShield = true});
  game.run(0.5);
  EXPECT_FALSE(companion->alive);
  companion->get<MobPet>()->StopPetsImmortal();
  EXPECT_EQ(body->colour.g, usual.g) << "still red from the hit";
}

TEST_F(States, neitherBlockNorReverseACompleteHealing) {
  for (const auto& effect : effects()) {
    give(*hero, effect);
    hero->HP = 5;
    GameManager::Instance->HealMe(as<Character>(hero));
    EXPECT_NEAR(hero->HP, hero->HP_max(), 1) << effect->name;
    while (!hero->buffsList.empty()) hero->RemoveEffect(hero->buffsList.back());
  }
}

// Orders and rages whose _customSO is empty would do nothing.
TEST_F(States, growingEffectsNameTheBuffThatTheyRaise) {
  for (const auto& buff : engine::resources::all<Buff>()) {
    give(*monster, buff);
    if (monster->effectModificationCounters.contains(buff->buffType) &&
        buff->buffType != BuffTypes::RaptureOfBattle)  // which heals instead
      EXPECT_TRUE(engine::is<Buff>(buff->_customSO)) << buff->name;
    monster->RemoveEffect(buff);
  }
}
