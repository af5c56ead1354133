// Every skill of the classes, used with a player's input at its first and its last level.
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/mob.h"
#include "game/skills/holder.h"
#include "game/skills/levels.h"
#include "tests/play/player/hands.h"

namespace {

using engine::Ref;
using engine::Vec2;

// What a use of the skill must bring about. The two effects have no empty value, so one enumerator
// of each stands for none and can't itself be expected here.
struct Outcome {
  bool hurts, moves;
  BuffTypes buff = BuffTypes::HP_reg;            // HP_reg: none
  DebuffTypes debuff = DebuffTypes::ItemBroken;  // ItemBroken: none
};
constexpr Outcome strikes{.hurts = true, .moves = false};
constexpr Outcome leaps{.hurts = true, .moves = true};
// False is a demand here, not a gap: the test fails if such a skill hurts an enemy or moves the
// hero.
constexpr Outcome becomes(BuffTypes buff) { return {.hurts = false, .moves = false, .buff = buff}; }
constexpr Outcome curses(DebuffTypes debuff) {
  return {.hurts = false, .moves = false, .debuff = debuff};
}

// Skills by slot, in the order of the catalogue.
struct ClassRow {
  CharacterClasses hero;
  // The first index is the slot, the second the skill within it. An entry left out would be filled
  // with the defaults and mean a skill that has no effect.
  Outcome skills[3][3];
};
const ClassRow classes[] = {
    {CharacterClasses::HUNTER,
     {{strikes, strikes, strikes},
      {strikes, strikes, strikes},
      {leaps, strikes, curses(DebuffTypes::HunterSign)}}},
    {CharacterClasses::BERSERKER,
     {{strikes, strikes, strikes},
      {strikes, leaps, strikes},
      {becomes(BuffTypes::Rage), becomes(BuffTypes::BattleMad),
       becomes(BuffTypes::RaptureOfBattle)}}},
};

// Loads the sandbox anew for each class. A test first calls choose, then use, which returns the
// damage and leaves the stamina cost in spent. The game is declared first, so it exists before the
// other members and outlives them.
struct ClassSkills : testing::TestWithParam<ClassRow> {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 5}};
  Hands hands;
  Ref<Character> hero;
  Ref<PlayerController> player;
  std::vector<Ref<Mob>> foes;
  std::vector<Vec2> places;  // of the enemies
  Vec2 start;

  ClassSkills() {
    // The class has to be set before the scene is loaded, as the hero is taken from that scene.
    FileBasedPrefs::SetInt("curChar", static_cast<int>(GetParam().hero));
    engine::scenes::load("sandbox_heroes");
    game.run(1.2);
    hero = GameManager::localHero();
    player = hero->get<PlayerController>();
    start = hero->object().position();
    foes = engine::findAll<Mob>();
    // Places and foes share their indices, which use relies on to put each enemy back.
    for (const Ref<Mob>& foe : foes) places.push_back(foe->object().position());
  }
  // The members still exist while this body runs, so errors from the whole test are counted before
  // the game is torn down.
  ~ClassSkills() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Selects the skill through the preferences and a reload, the way a saved choice is. The key is
  // "curSkill", the number of the class and the ending of the slot, such as "_str" for slot 1. The
  // level comes last, because it is set on the holder that the reload leaves in the slot.
  const CharacterSkillHolder& choose(int slot, int index, int level) {
    constexpr const char* names[] = {"_spd", "_str", "_spc"};
    const std::string key = "curSkill" + std::to_string(static_cast<int>(GetParam().hero));
    FileBasedPrefs::SetInt(key + names[slot], index);
    player->LoadDefault(true);
    CharacterSkillHolder& holder = *player->GetSkill(static_cast<SkillType>(slot));
    holder.lvl = level;
    return holder;
  }

  // Returns the highest health loss of an enemy. The hero is then back at his start.
  float use(int slot, const CharacterSkill& skill, std::size_t target) {
    // Each use begins from the same state, so that effects, wounds and positions left by the
    // previous skill don't count for this one.
    hero->object().position(start);
    while (!hero->buffsList.empty()) hero->RemoveEffect(hero->buffsList.back());
    hero->stMax = 500;
    hero->ST = 400;  // below the maximum, so that skills can restore some
    // Without regeneration the change in stamina comes from the skill alone.
    hero->st_reg = 0;
    for (std::size_t i = 0; i < foes.size(); ++i) {
      foes[i]->object().position(places[i]);
      foes[i]->HP = foes[i]->HP_max();
    }
    game.run(0.4);  // until the camera is back, too
    hands.aim(start, places[target]);
    game.run(0.1);
    spent = hero->ST;
    // The cast needs the first three deeds to be in the same order as the skill slots.
    const auto deed = static_cast<Hands::Deed>(slot);
    hands.hold(deed, true);
    // A long press must be held for a while to take effect; for the others a short tap is enough.
    game.run(skill.skillType == CharacterSkill::SkillTypes::LongPress ? 0.7 : 0.05);
    hands.hold(deed, false);
    game.run(0.8);
    // With 400 before and 380 after, spent is 20. Stamina that the skill restores lowers it.
    spent -= hero->ST;
    float most = 0;
    for (const Ref<Mob>& foe : foes) most = std::max(most, foe->HP_max() - foe->HP);
    return most;
  }
  float spent = 0;
};

TEST_P(ClassSkills, doWhatTheyShouldAtTheirFirstAndLastLevel) {
  // With another class the whole table would be wrong, so the test stops here.
  ASSERT_EQ(hero->charClass, GetParam().hero);
  for (int slot = 0; slot < 3; ++slot)
    for (int index = 0; index < 3; ++index) {
      const Outcome& expected = GetParam().skills[slot][index];
      float lost[2] = {};
      for (const int level : {1, lastSkillLevel}) {
        const CharacterSkillHolder& holder = choose(slot, index, level);
        const CharacterSkill& skill = *holder.skill;
        SCOPED_TRACE(skill.name + " at level " + std::to_string(level));
        EXPECT_EQ(skill.mainClass, GetParam().hero);
        (level == 1 ? lost[0] : lost[1]) = use(slot, skill, expected.moves ? 1 : 0);

        float price = skill.stPrice.GetPrice(player, skill.skillLvls, level);
        // Stamina won back by hitting is taken off the expected price: a price of 20 with 5
        // restored must show as 15.
        for (const SkillDamageInjectContainer& injector : skill.skillLvls.damageInjectors)
          if (injector.injectType == SkillDamageInjectContainer::InjectTypes::Vampire_ST &&
              injector.showDescriptionLine && injector.CheckLvl(1))
            price -= injector.GetResult(level);
        // For a held skill the price is only a lower bound.
        if (skill.skillType == CharacterSkill::SkillTypes::LongPress)
          EXPECT_GT(spent, price);
        else
          EXPECT_NEAR(spent, price, 0.02f);
        // Fails both when a leap stays in place and when another skill carries him away.
        EXPECT_EQ(distance(start, Vec2(hero->object().position())) > 0.7f, expected.moves);
        if (expected.buff != BuffTypes::HP_reg) {
          // The buff is compared with the first injector, so a skill that gives a buff must list
          // that one first.
          const auto& first = skill.skillLvls.damageInjectors.front();
          const Ref<Buff> buff = hero->BuffsGet(expected.buff);
          ASSERT_TRUE(buff);
          EXPECT_FLOAT_EQ(buff->value(), first.GetResult(level));
          EXPECT_FLOAT_EQ(buff->time(), first.GetResultTime(level));
        }
        // Skills that don't move him are aimed at the first enemy, so that is the one to carry the
        // debuff.
        if (expected.debuff != DebuffTypes::ItemBroken)
          EXPECT_TRUE(foes.front()->BuffsContainsType(expected.debuff));
      }
      if (expected.hurts) {
        EXPECT_GT(lost[0], 0) << slot << ", " << index;
        // A loss of 10 at the first level calls for more than 12 at the last.
        EXPECT_GT(lost[1], lost[0] * 1.2f) << slot << ", " << index << ": raising it must pay";
      } else {
        // Losses are never negative, so a sum of zero means that neither level did harm.
        EXPECT_EQ(lost[0] + lost[1], 0) << slot << ", " << index;
      }
    }
}

INSTANTIATE_TEST_SUITE_P(, ClassSkills, testing::ValuesIn(classes),
                         [](const auto& row) { return engine::enumName(row.param.hero); });

}  // namespace
