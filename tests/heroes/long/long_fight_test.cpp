// The damage of heroes who hold the attack button for as long as a boss fight takes.
#include "tests/input/duel.h"

namespace {

struct Learnt {
  int level, agility;
};

// Each hero fights in a game of his own.
class LongFight : Duel {
 public:
  float damageOf(const char* model, int skill, Learnt learnt) {
    const auto player = enter(model);
    const auto hero = engine::as<Character>(player->_creature);
    FileBasedPrefs::SetInt("curSkill" + std::to_string(int(hero->charClass)) + "_spd", skill);
    player->LoadDefault(true);
    player->characterSkillHolder_Spd.lvl = learnt.level;
    hero->Att_Agility(learnt.agility);
    hero->criticalChance = -100;
    const auto foe = dummy({0.9f, 0});
    foe->get<AIController>()->_creature = foe;
    fake::mouseMove({1200, 360});
    frames(20);
    fake::mouseButton(0, true);
    frames(45 * 50);
    return foe->HP_max() - foe->HP;
  }

 private:
  void TestBody() override {}
};

}  // namespace

TEST(LongFights, rewardEachPoint) {
  for (const char* hero : {"CharacterWarrior", "CharacterArcher", "CharacterWizard",
                           "CharacterHunter", "CharacterBerserker", "CharacterNecromancer"})
    for (const int skill : {0, 1, 2}) {
      float before = 0;
      for (const Learnt learnt : {Learnt{1, 0}, {12, 0}, {25, 0}, {25, 20}}) {
        const float dealt = LongFight().damageOf(hero, skill, learnt);
        EXPECT_GT(dealt, 0.95f * before) << hero << "'s attack " << skill << " at level "
                                         << learnt.level << " with agility " << learnt.agility;
        before = dealt;
      }
    }
}
