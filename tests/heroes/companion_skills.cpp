#include "companion_skills.h"

#include "game/camp/people/pet_skills.h"
#include "game/camp/people/pets_db.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/traps/trap.h"
#include "game/monsters/companion.h"
#include "game/net/scene_copies.h"
#include "measures.h"

using engine::Ref;
using engine::resources::find;

namespace {

float hit(Creature& victim, const Ref<engine::Object>& by, float damage = 100) {
  return measures::lossOf(victim, damage, {.critical = -100, .source = by});
}

}  // namespace

MobPet& CompanionSkills::dog(const Row& row, int lvl) {
  newHero("CharacterWarrior");
  PetsDB& kennel = *PetsDB::Instance();
  MobPet& dog = *kennel.LoadPet(Pets::dog)->get<MobPet>();
  others.push_back(&dog.object());
  dog.DisableAllSkills();
  if (lvl >= 0) dog.SetPetSkill(1, PetSkillsDB::Instance()->GetByIdentifier(row.skill), lvl);
  kennel.LoadPet(Pets::dog);
  if (isAmongFriends) sharing::attach(dog.object());
  dog.object().setActive(true);
  dog.object().position(start + engine::Vec2(3, 0));
  frames(2);
  player->AddPet(&dog.object(), false, false);
  dog.HP_max(1000);
  dog.HP = 500;
  dog.get<AIController>()->_enableAI = false;
  return dog;
}

// The animation of the attack makes the bite.
float CompanionSkills::bite(MobPet& dog, Mob& victim) {
  tellFriend();
  const float before = healthOf(victim);
  dog.object().position(start + engine::Vec2(3, 0));
  dog.object().angle(0);
  dog.ctrl->nextAttack = 0;
  dog.ctrl->Attack(0);
  const float seen = victim.HP;  // rounded, if it comes from a friend's game
  for (int i = 0; i < 200 && victim.HP == seen; ++i) frames();
  return before - healthOf(victim);
}

std::vector<CompanionSkills::Row> CompanionSkills::rows() {
  using enum Says;
  const auto prey = [this]() -> Mob& { return foe({3.8f, 0}); };
  const auto marked = [=](Creature& victim, const auto& by, Creature& who, DebuffTypes with) {
    return measures::percentOf([&] {
      hit(victim, by, 1);
      const bool has = who.BuffsContainsType(with);
      who.RemoveEffect(with);
      return has;
    });
  };
  const auto secondsOf = [=](Creature& victim, const auto& by, Creature& who, DebuffTypes with) {
    const engine::LoadedDice lucky;
    hit(victim, by, 1);
    const auto debuff = who.BuffsGet(with);
    return debuff ? debuff->time() : 0;
  };
  return {{"sharpClaws", 0, PercentLess,
           [=, this](MobPet& dog) {
             Mob& victim = prey();
             const float part = bite(dog, victim);
             victim.Armor = 0;
             return 1 - part / bite(dog, victim);
           },
           1},
          {"sharpClaws", 1, Plus,
           [=, this](MobPet& dog) {
             Mob& victim = prey();
             victim.Armor = 0;
             return bite(dog, victim);
           },
           0.2f},
          {"sharpClaws", 2, PercentMore, [](MobPet& dog) { return dog.ctrl->animSpeed; }},
          {"tracker", 2, PercentMore, [](MobPet& dog) { return dog.ctrl->speed_move; }},
          {"ferocity", 0, PercentMore, [](MobPet& dog) { return dog.ctrl->speed_move; }},
          {"ferocity", -1, OnlyThatItRises, [=, this](MobPet& dog) { return bite(dog, prey()); }},
          {"bloodthirst", 0, Plus,
           [=, this](MobPet& dog) {
             dog.hpRegModSkills = 0;
             const float before = dog.HP, drunk = bite(dog, prey());
             return 100 * (dog.HP - before) / drunk;
           },
           6},
          {"stunBite", 0, Plus,
           [=](MobPet& dog) {
             Mob& victim = prey();
             return marked(victim, dog.ctrl, victim, DebuffTypes::Stun);
           }},
          {"stunBite", 1, Itself,
           [=](MobPet& dog) {
             Mob& victim = prey();
             return secondsOf(victim, dog.ctrl, victim, DebuffTypes::Stun);
           }},
          {"tracker", 0, Plus,
           [=](MobPet& dog) {
             Mob& enemy = prey();
             return marked(dog, enemy.ctrl, enemy, DebuffTypes::HunterSign);
           }},
          {"tracker", 1, Itself,
           [=](MobPet& dog) {
             Mob& enemy = prey();
             return secondsOf(dog, enemy.ctrl, enemy, DebuffTypes::HunterSign);
           }},
          {"guardian", 1, PercentMore,
           [this](MobPet& dog) {
             const float before = dog.HP;
             frames(300);
             return dog.HP - before;
           },
           1},
          {"thickHide", -1, OnlyThatItRises,
           [=, this](MobPet& dog) {
             Mob& enemy = prey();
             enemy.get<engine::Body>()->kind(engine::Body::Kind::Dynamic);
             enemy.get<AIController>()->_enableAI = false;
             hit(dog, enemy.ctrl);
             frames(10);
             return enemy.object().position().x;
           }},
          {"thickHide", 1, Plus,
           [=](MobPet& dog) {
             const auto enemy = prey().ctrl;
             return measures::percentOf([&] { return hit(dog, enemy) == 0; });
           }},
          {"trapSense", 0, PercentLess,
           [=, this](MobPet& dog) {
             dog.get<AIController>()->_target = &prey().object();
             return hit(dog, &trap());
           },
           1}};
}

void CompanionSkills::check(const Row& row, int lvl) {
  SCOPED_TRACE(std::string(row.skill) + ", number " + std::to_string(row.number) + " at level " +
               std::to_string(lvl + 1));
  const float without = row.measure(dog(row, -1)), with = row.measure(dog(row, lvl));
  const auto skill = PetSkillsDB::Instance()->GetByIdentifier(row.skill);
  const auto& effects = skill->effectLvls[std::size_t(lvl)].effects;
  const float promised = row.number < 0 ? 0 : float(effects[std::size_t(row.number)].GetValue());
  expect(row.says, without, with, promised, row.scatter);
}
