// Pressing, paying for and performing a skill.
#include "engine/core/time.h"
#include "game/items/equipment.h"
#include "game/skills/effects/effect.h"
#include "tests/skills/caster.h"

namespace {

using engine::Ref;
using Kinds = CharacterSkill::SkillTypes;
using Injector = SkillDamageInjectContainer;
using Types = Injector::InjectTypes;
using Perks = PerkEffectTypes;

// Teller's methods are const and work on assets, so their record lives outside them. SkillUse
// clears it before each test, and tests with several cases clear it between them.
std::string heard;  // the calls of a test's effects, in order

// Records its calls. It also sets its damage to 0, which must not affect the next effect.
class Teller : public SkillEffect {
 public:
  std::string says;

  void OnEnter(Ref<Controller>, int, const SkillLvl*) const override { heard += says + "+ "; }
  void OnExit(Ref<Controller>, int, const SkillLvl*) const override { heard += says + "- "; }
  void Invoke(DamageStruct damage, Ref<Controller>, int, const SkillLvl*) const override {
    heard += says + std::to_string(static_cast<int>(float(damage))) + " ";
    // Were the damage shared between effects, the next one would record 0, so "a8 b8 " would
    // become "a8 b0 ".
    damage.Multiply(0);
  }
};

class SkillUse : public Skills {
 protected:
  Ref<CharacterSkill> skill = engine::makeAsset<CharacterSkill>();
  // This refers to the player's own slot, so the assignment in the constructor changes what the
  // player carries.
  CharacterSkillHolder& holder = player->characterSkillHolder_Spd;

  SkillUse() {
    heard.clear();
    holder = CharacterSkillHolder(skill, 26, CharacterStats::_null);  // back to the full price
    add("a");
  }
  // The returned reference points into effectsList, so use it at once: another add may move the
  // elements.
  SkillEffectContainer& add(std::string says, engine::Int2 levels = {0, 25}) {
    const Ref<Teller> teller = engine::makeAsset<Teller>();
    teller->says = std::move(says);
    return skill->skillLvls.effectsList.emplace_back(
        SkillEffectContainer{teller, false, {}, levels});
  }
  float price(int lvl) const { return skill->stPrice.GetPrice(player, skill->skillLvls, lvl); }
};

// Pressing calls OnEnter and costs nothing, Activate pays once and invokes, and releasing calls
// OnExit. Each stage goes through the effects in list order. "young" stays silent because its
// levels end at 10, and "chained" because of manualActivate.
TEST_F(SkillUse, isPressedPaidAndRunsItsEffectsInOrder) {
  add("b");
  add("young", {0, 10});
  add("chained").manualActivate = true;
  EXPECT_TRUE(holder.PlayAnimation(player, true));
  EXPECT_EQ(hero->ST, 100);
  holder.Activate(8, player, true);
  EXPECT_EQ(hero->ST, 100 - hero->GetAttackPrice(1));
  EXPECT_TRUE(holder.PlayAnimation(player, false));
  EXPECT_EQ(heard, "a+ b+ a8 b8 a- b- ");
}

// With 1 mana left, stRequired decides: if set, both the press and the blow are refused; if not,
// the blow is free and its damage falls from 8 to 4.
TEST_F(SkillUse, withoutManaASkillIsRefusedOrHitsHalfAsHard) {
  hero->ST = 1;
  EXPECT_FALSE(holder.PlayAnimation(player, true));
  holder.Activate(8, player, true);
  EXPECT_EQ(heard, "");
  EXPECT_EQ(hero->ST, 1);

  skill->stRequired = false;
  EXPECT_TRUE(holder.PlayAnimation(player, true));
  holder.Activate(8, player, true);
  EXPECT_EQ(heard, "a+ a4 ");
  EXPECT_EQ(hero->ST, 1) << "such a blow costs nothing";

  skill->stRequired = true;
  perk(Perks::special_mana_ignoreMpEmpty, 100);
  holder.Activate(8, player, true);
  // Only Activate was called this time, so "a8 " is added without another "a+ ". The perk restores
  // the full damage although the mana is still 1.
  EXPECT_EQ(heard, "a+ a4 a8 ");
}

TEST_F(SkillUse, priceGrowsWithTheLevelAndFallsByPerksOfTheDamage) {
  const float full = hero->GetAttackPrice(1);
  EXPECT_FLOAT_EQ(price(1), full * 0.5f);
  EXPECT_FLOAT_EQ(price(26), full);
  skill->stPrice.additionalPrice = 2;
  EXPECT_FLOAT_EQ(price(26), full + 2);
  skill->stPrice.additionalPrice = 0;

  perk(Perks::items_ReduceMpDmgType_ANY, 10);
  perk(Perks::items_ReduceMpDmgType_ElementalALL, 20);
  perk(Perks::items_ReduceMpDmgType_ElemFire, 5);
  // Only the 10 for any damage counts here, giving 0.9. The elemental perks need a matching damage
  // type.
  EXPECT_FLOAT_EQ(price(26), full * 0.9f);
  skill->skillLvls.mainDamageType = c::DamageTypes::Ice;
  // Ice adds the 20 for all elements to the 10 for any, giving 0.7. The 5 for fire stays out.
  EXPECT_FLOAT_EQ(price(26), full * 0.7f) << "it hurts nobody itself";
  for (const auto type : {c::DamageTypes::Fire, c::DamageTypes::Ice, c::DamageTypes::Phys_slash}) {
    skill->skillLvls.damageInjectors.push_back(injector(Types::AddDamageValue, 1));
    skill->skillLvls.damageInjectors.back()._damageType = type;
  }
  // Perks add up within one injector, and the injectors' factors are then multiplied: fire 1 -
  // 0.35, ice 1 - 0.3, slashing 1 - 0.1. The main type brings no factor of its own now that there
  // are injectors.
  EXPECT_FLOAT_EQ(price(26), full * 0.65f * 0.7f * 0.9f);
  EXPECT_FLOAT_EQ(skill->stPrice.GetPrice({}, skill->skillLvls, 26), 3);  // for a preview

  const float bare = price(26);
  const auto inHand = engine::makeAsset<SO_ItemShield>();
  hero->Shield = inHand;
  inHand->DamageDefence = 0.2f;
  // The same item with the same DamageDefence changes the price only once its slot is Book, where
  // 0.2 takes off a fifth.
  inHand->EquipSlot = EquipmentSlots::Shield;
  EXPECT_FLOAT_EQ(price(26), bare);
  inHand->EquipSlot = EquipmentSlots::Book;
  EXPECT_FLOAT_EQ(price(26), bare * 0.8f);
}

TEST_F(SkillUse, eachKindAnswersItsButton) {
  using Steps = std::vector<std::pair<bool, bool>>;  // whether pressed, and the expected result
  const struct {
    Kinds kind;
    Steps steps;
    std::string played;
  } cases[] = {
      {Kinds::Normal, {{true, true}, {false, true}}, "a+ a- "},
      {Kinds::LongPress, {{true, true}, {true, false}, {false, true}, {false, false}}, "a+ a- "},
      {Kinds::Switch, {{true, true}, {false, false}, {true, true}}, "a+ a- "},
      {Kinds::CustomLongPress, {{true, true}, {false, true}}, "a+ "},  // works when released
      {Kinds::Charged, {{true, true}, {false, true}}, "a+ "},
  };
  skill->skillCharges.resize(1);
  for (const auto& [kind, steps, played] : cases) {
    heard.clear();
    skill->skillType = kind;
    // The cases share one holder, so a press or a waiting time left by one kind would change the
    // answers of the next.
    holder.wasPressed = false;
    holder.nextActivateTimeLoop = -1;
    // LongPress refuses a repeated press or release, so its effects enter and exit once. Switch
    // ignores the release and exits at the second press.
    for (auto [press, answer] : steps)
      EXPECT_EQ(holder.PlayAnimation(player, press), answer) << engine::enumName(kind);
    EXPECT_EQ(heard, played) << engine::enumName(kind);
  }
  for (const Kinds kind : {Kinds::CustomLongPress, Kinds::Charged}) {
    heard.clear();
    skill->skillType = kind;
    holder.PlayAnimation(player, true);
    // Set between press and release, so that the release finds the time already reached. The empty
    // record also shows that the press alone starts no effect for these two kinds.
    holder.nextActivateTimeLoop = engine::time::nowSeconds();  // as if held long enough
    EXPECT_FALSE(holder.PlayAnimation(player, false)) << engine::enumName(kind);
    EXPECT_EQ(heard, "") << "that is no tap";
  }
  player->staing = 0;
  EXPECT_FALSE(holder.PlayAnimation(player, true));
}

TEST_F(SkillUse, chargesByStepsThatItsLevelReaches) {
  skill->skillType = Kinds::Charged;
  // Each step starts as a copy of the skill's own levels, then gets its own effect ("c", "cc",
  // "ccc") and its own first level (0, 5, 10).
  skill->skillCharges.resize(3, skill->skillLvls);
  for (int i = 0; i < 3; ++i) {
    const Ref<Teller> teller = engine::makeAsset<Teller>();
    teller->says = std::string(static_cast<std::size_t>(i + 1), 'c');
    skill->skillCharges[static_cast<std::size_t>(i)].effectsList = {{teller}};
    skill->skillCharges[static_cast<std::size_t>(i)].lvlsInterval = {5 * i, 25};
  }
  // Level 9 reaches the steps that begin at 0 and 5, but not the one at 10.
  EXPECT_EQ(skill->MaxChargeLvl(player, 9), 2);
  // Charge 0 is the plain skill, and charge n uses skillCharges[n - 1]. At level 9, -1 picks the
  // highest step within reach, the second, and 3 is lowered to it. -10 does nothing.
  const struct {
    int charge;
    std::string played;
  } cases[] = {{-10, ""},
               {0, "a8 "},
               {1, "c+ c8 "},
               {-1, "cc+ cc8 "},
               {3, "cc+ cc8 "}};  // 3: was possible when charging began
  for (const auto& [charge, played] : cases) {
    heard.clear();
    skill->ActivateCharge(8, player, 9, charge, false);
    EXPECT_EQ(heard, played) << charge;
  }
  skill->skillCharges.clear();
  heard.clear();
  // Without charge steps, -1 falls back to the skill's own effects.
  skill->ActivateCharge(8, player, 9, -1, false);
  EXPECT_EQ(heard, "a8 ");
}

TEST_F(SkillUse, levelSumsStoreSlotPerksAndArtifacts) {
  holder.lvl = 3;
  perk(Perks::skills_addLvlsType_Main, 2);
  perk(Perks::skills_addLvlsType_Power, 9);
  hero->skillsModifiers[skill] = 1;
  // 3 of its own + 2 from the Main perk + 1 from skillsModifiers. The 9 for Power must not count
  // for a SpeedAttack slot.
  EXPECT_EQ(holder.GetLvlFull(hero, SkillType::SpeedAttack), 6);
}

TEST_F(SkillUse, statesEndExactlyAsTheyBegan) {
  SkillState speed, regeneration;
  speed.stateType = SkillState::StateTypes::MovementSpeed;
  speed.defaultValue = {130, 1, {0, 25}};
  regeneration.stateType = SkillState::StateTypes::ST_reg_value;
  regeneration.defaultValue = {4, 0, {0, 25}};
  regeneration.conditions.push_back({.condition = ConditionSelfClass::ConditionType::ST_percent,
                                     .condValue = 50,
                                     .valueIsGreater = true});
  skill->skillStates = {speed, regeneration};
  skill->ActivateSkillStates(player, 10, true);
  // 130 + 1 for each of 10 levels is 140 percent.
  EXPECT_FLOAT_EQ(player->speedModBySkill, 1.4f);
  EXPECT_FLOAT_EQ(hero->stReg_mod, 4);
  hero->ST = 0;                                  // could not be started now
  skill->ActivateSkillStates(player, 3, false);  // and the skill has lost levels
  // The end must take back the 0.4 that was added. Counting anew at level 3 would take only 0.33
  // and leave the player too fast.
  EXPECT_FLOAT_EQ(player->speedModBySkill, 1);
  EXPECT_FLOAT_EQ(hero->stReg_mod, 0);
  // Ending twice must not subtract twice, which would leave 0.6.
  skill->ActivateSkillStates(player, 3, false);
  EXPECT_FLOAT_EQ(player->speedModBySkill, 1);
}

}  // namespace
