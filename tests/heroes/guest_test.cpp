// A sample of all tables, with a guest in a friend's game as the bearer.
#include "engine/scene/game.h"
#include "friends_game.h"
#include "game/combat/effects/effect_asset.h"
#include "game/skills/character_skill.h"
#include "gear_powers.h"
#include "perk_cards.h"
#include "perk_effects.h"
#include "tests/party.h"

namespace {

using enum PerkEffectTypes;

const engine::GameOptions options{
    .content = "content", .baked = "baked", .headless = true, .frameSeconds = 0.02};

constexpr const char* broken = "not all is what his cards say";

// By what they do; the first card that has such a line is drawn.
constexpr PerkEffectTypes lines[] = {
    dmg_mType_undead,
    special_dmg_lowHP,
    def_mType_undead,
    stats_MirrorDamage_OnlyMelee,
    special_demonAndMutantKillHp,
    items_onAttackPoison,
    params_coinsModPercent,
    perk_bers_autoRage_reduceDmgLowHp,
};

constexpr std::pair<const char*, const char*> powers[] = {
    {"Weapon Effect", "Humanoids"}, {"Weapon Effect", "Life Thief"}, {"Weapon Effect", "Chisel"},
    {"Weapon Effect", "Paralysis"}, {"Armor Effect", "Undead"},      {"Armor Effect", "Mirror"},
    {"Armor Effect", "Asceticism"}, {"Ring Effect", "Flames"}};

class Perks : public PerkEffects {
 public:
  void checkSample() {
    for (const PerkEffectTypes line : lines) check(line);
  }

  // His friend's game has thrown the dice for what strikes him, and for his guard.
  void checkThatNobodyIsStunnedTwice() {
    newHero("CharacterWarrior");
    Character& other = *GameManager::Instance->Players_Other()[0];
    PlayerController& player = *other.get<PlayerController>();
    *player.GetSkill(SkillType::SpecialSkill) = {
        engine::resources::find<CharacterSkill>("skill_blockIron"), 25, CharacterStats::_null};
    player.UseSkill(SkillType::SpecialSkill, true, true);
    Mob& enemy = foe();
    enemy.get<AIController>()->AddAdditionalBehavior(ADDITIONAL_BEHAVIORS::STUN_CHANCE);
    player.anim->set("Block", true);
    for (int i = 0; i < 100; ++i) {
      other.ST = other.ST_max();
      other.SetDamageRPC(10, {.source = enemy.ctrl});
    }
    EXPECT_FALSE(enemy.BuffsContainsType(DebuffTypes::Stun));
    EXPECT_FALSE(other.BuffsContainsType(DebuffTypes::Stun));
  }

 private:
  void TestBody() override {}
  using PerkEffects::check;
  void check(PerkEffectTypes type) {
    for (const auto& perk : PassiveSkillsDatabase::GetSkillsArray()) {
      const auto& effects = perk->skillLvls[std::size_t(perk->maxLvl())].effects;
      const auto found = std::ranges::find(effects, type, &PassiveSkillEffect::type);
      if (found == effects.end()) continue;
      SCOPED_TRACE(perk->name);
      return check(*perk, perk->maxLvl(), std::size_t(found - effects.begin()));
    }
    ADD_FAILURE() << "no card has " << engine::enumName(type);
  }
};

class Gear : public GearPowers {
 public:
  void checkSample() {
    for (const auto& [family, name] : powers)
      for (const auto& table : families.at(family))
        for (const Power& power : table)
          if (std::string_view(power.name) == name) check(family, power);
  }

 private:
  void TestBody() override {}
};

void play(Partner& partner, const std::function<void()>& checkSample) {
  friends_game::enter(partner);
  partner.pause = 2;
  if (partner.number == 0) return friends_game::serve(partner);
  checkSample();
  friends_game::leave();
  if (testing::Test::HasFailure()) throw std::runtime_error(broken);
}

// What travels may come a frame late, which can add a blow or a flame. What is wrong stays so.
void check(const std::function<void()>& sample) {
  const auto part = [&](Partner& partner) { play(partner, sample); };
  const std::string missed = "player 2: " + std::string(broken) + "\n";
  std::string log = missed;
  for (int tries = 3; tries > 0 && log == missed; --tries) log = playInStep(options, {part, part});
  EXPECT_EQ(log, "");
}

}  // namespace

TEST(Guest, getsWhatHisPotionsPromise) { check(checkUsablesOfGuest); }

TEST(Guest, getsWhatHisPerksPromise) {
  check([] {
    Perks perks;
    perks.checkSample();
    perks.checkThatNobodyIsStunnedTwice();
  });
}

TEST(Guest, getsWhatHisGearPromises) {
  check([] { Gear().checkSample(); });
}

TEST(Guest, getsWhatHisSkillsPromise) {
  check([] {
    checkSkillsOfGuest();
    checkCompanionOfGuest();
  });
}
