// Damage to guests, and the effects of guests' attacks on the host's monsters.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/items/item.h"
#include "game/items/item_effect.h"
#include "game/monsters/bosses/boss_parts.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "game/skills/effects/injections.h"
#include "game/skills/effects/movement.h"
#include "game/skills/level.h"
#include "tests/meeting.h"
#include "tests/net/fights.h"
#include "tests/party.h"

using engine::Ref;
using engine::SceneObject;
using namespace fights;

namespace {

// A guest must be hurt by monsters that run into him.
void beRammed(Partner& partner) {
  const auto victim =
      partner.number == 1 ? Ref(&mine()) : GameManager::Instance->Players_Other()[0];
  const float before = victim->HP;
  if (partner.number == 0) {
    const engine::Vec3 place = victim->object().position() - engine::Vec3{1, 0, 0};
    const auto bies = CustomNetwork::Instantiate("Bies", place)->get<AIController>();
    bies->_enableAI = false;
    bies->runAttack = true;
    bies->contactBegan(*victim->get<engine::Collider>());
  }
  partner.until(
      "it has rammed him", [&] { return victim->HP < before - 2; }, 2);
  partner.meet("he has been rammed");
  if (partner.number == 0) engine::net::destroy(&named("Bies")->object());
}

// Only the guest's own game knows whether he has dodged the blow that would set him on fire.
void dodgeFire(Partner& partner) {
  const bool isGuest = partner.number == 1;
  if (!isGuest)
    CustomNetwork::Instantiate("OrkWarrior", mine().object().position() + engine::Vec3{1, 0})
        ->get<AIController>()
        ->_enableAI = false;
  for (const bool dodges : {true, false}) {
    if (isGuest)
      mine().PassiveSkills().AddParams(PerkEffectTypes::stats_dodgeChance, dodges ? 100 : -100);
    partner.meet("before the fire");
    bool burns = false;
    for (int frame = 0; frame < 60; ++frame) {
      if (!isGuest)
        GameManager::Instance->Players_Other()[0]->SetDamage({c::DamageTypes::Fire, 0.1f},
                                                             {.source = named("OrkWarrior")});
      partner.frame();
      mine().HP = mine().HP_max();
      burns |= mine().BuffsContainsType(DebuffTypes::FireEffect);
    }
    expect(burns == (isGuest && !dodges), dodges ? "whoever dodges burns" : "nobody burns");
    partner.meet("after the fire");
  }
  mine().RemoveEffect(DebuffTypes::FireEffect);
  if (!isGuest) engine::net::destroy(&named("OrkWarrior")->object());
  partner.until(
      "the orc goes", [] { return !named("OrkWarrior"); }, 2);
  partner.meet("the orc has gone");
}

// The guest's terror effect must continue. If it restarted, it would forget earlier hits.
void frighten(Partner& partner) {
  if (partner.number == 0) {
    const auto guest = GameManager::Instance->Players_Other()[0];
    CustomNetwork::Instantiate("Wolf", guest->object().position() + engine::Vec3{1, 0, 0})
        ->get<AIController>()
        ->_enableAI = false;
  } else {
    mine().terrorValue = 1;
  }
  const auto terror = [] {
    const auto wolf = named("Wolf");
    return wolf ? wolf->_creature->BuffsGet(DebuffTypes::TerrorDebuff) : nullptr;
  };
  partner.until(
      "a wolf fears him", [&] { return !!terror(); }, 5);
  const auto first = terror();
  partner.run(5);
  expect(terror() == first, "its terror begins anew");
  mine().terrorValue = 0;
  partner.meet("it has been afraid");
  if (partner.number == 0) engine::net::destroy(&named("Wolf")->object());
  partner.until(
      "it goes", [] { return !named("Wolf"); }, 2);
}

// An arrow must stick to its victim, even if he has moved on before the others know of the hit.
void beShot(Partner& partner) {
  const bool isHost = partner.number == 0;
  const auto victim = isHost ? GameManager::Instance->Players_Other()[0] : Ref(&mine());
  const engine::Vec3 place = victim->object().position();
  partner.meet("before the shot");
  if (isHost) mine().Immortal = true;  // or the arrow may stick in him, because he is so close
  engine::net::EntityId shot = 0;      // other arrows may lie around
  if (isHost) {
    const auto arrow = CustomNetwork::Instantiate("Arrow", place);
    arrow->get<ArrowController>()->Init(1.f, {.parent = c::Factions::Monster, .direction = {1, 0}});
    shot = arrow->get<engine::net::Entity>()->id();
  } else {
    partner.stall(0.2);
    mine().object().position(place + engine::Vec3{0, 2});
  }
  shot = engine::net::EntityId(std::stoul(partner.exchange("a shot", std::to_string(shot)).at(0)));
  const auto arrow = [&] { return engine::net::find(shot); };
  partner.until(
      "an arrow comes", [&] { return !!arrow(); }, 2);
  partner.until(
      "it sticks in him", [&] { return arrow()->object().getInParents<Character>() == victim; }, 2);
  partner.run(0.5);
  expect(distance(engine::Vec2(arrow()->object().position()),
                  engine::Vec2(victim->object().position())) < 0.8f,
         "his arrow hangs in the air");
  partner.meet("it sticks in him");
  if (isHost) engine::net::destroy(&arrow()->object());
  partner.until(
      "it is gone", [&] { return !arrow(); }, 2);
}

// All players must see the smoke around a guest, and it must hurt the host's monsters.
void circleWithSmoke(Partner& partner) {
  const bool isHost = partner.number == 0;
  const auto ring = engine::makeAsset<SO_ItemTrash>();
  ring->Artifact = true;
  ring->ArtEffects = {engine::resources::find<ItemEffectArtifact>("Ring Effect - Smoke")};
  if (!isHost) mine().EquipArtifact(ring);
  partner.until(
      "smoke circles round him", [] { return !!engine::findFirst<ArrowForTrap>(); }, 4);
  partner.meet("all see it");
  if (isHost) {
    const auto bearer = GameManager::Instance->Players_Other()[0];
    const auto troll =
        CustomNetwork::Instantiate("Troll", bearer->object().position() + engine::Vec3{0.95f, 0});
    troll->get<AIController>()->_enableAI = false;
    troll->get<engine::Body>()->kind(engine::Body::Kind::Static);
  }
  partner.until(
      "a troll comes", [] { return !!named("Troll"); }, 2);
  partner.run(0.5);
  const auto troll = named("Troll")->_creature;
  troll->HP_reg(0);  // its wounds must not heal
  partner.until(
      "it strikes the troll", [&, unhurt = troll->HP] { return troll->HP < unhurt; }, 12);
  partner.meet("it has struck");
  if (!isHost) mine().UnequipArtifact(ring);
  partner.until(
      "the smoke is gone",
      [] { return !engine::findFirst<ArrowForTrap>(SceneObject::Inactive::Include); }, 2);
  if (isHost) engine::net::destroy(&troll->object());
  partner.until(
      "the troll goes", [] { return !named("Troll"); }, 2);
}

// What a boss throws must hurt guests as much as the host. The spear must pull them in.
constexpr struct {
  const char *boss, *throws;
  bool pulls;
} throwers[] = {{"H_ZombieGuardian", "AttackThrowSpear", true},
                {"H_SkeletonGiant", "AttackThrow", false}};

// Returns the direction with the most space on both sides.
engine::Vec2 freeWayFrom(engine::Vec2 place, float cells) {
  engine::Vec2 best;
  float most = 0;
  for (float angle = 0; angle < 360; angle += 10) {
    const auto way = engine::Vec2::fromAngle(angle);
    float room = 0;
    for (const float radius : {0.3f, 0.6f, 0.9f}) {
      const auto met = engine::physics::castCircle(
          place, radius, way, cells + 1, engine::LayerMask::all(), engine::physics::Triggers::Skip);
      room += met ? met.distance : cells + 1;
    }
    if (room > most) best = way * cells, most = room;
  }
  return best;
}

void beThrownAt(Partner& partner) {
  const bool isHost = partner.number == 0;
  const auto victim = isHost ? GameManager::Instance->Players_Other()[0] : Ref(&mine());
  const auto place = [](const auto& one) { return engine::Vec2(one->object().position()); };
  for (const auto& [name, throws, pulls] : throwers) {
    const engine::Vec2 stand = place(victim) + freeWayFrom(place(victim), 4);
    if (isHost)
      CustomNetwork::Instantiate(name, stand);
    else
      mine().HP = mine().HP_max();
    partner.until(
        std::string(name) + " comes", [&] { return !!named(name); }, 2);
    const auto boss = named(name);
    // The boss does nothing else meanwhile.
    const auto aim = [&] {
      if (!isHost) return;
      boss->nextAttack = engine::time::nowSeconds() + 1;
      boss->_target = &victim->object();
      boss->object().position(stand);
      boss->object().angle((place(victim) - stand).angle());
    };
    for (int frame = 0; frame < 30; ++frame) {
      aim();
      partner.frame();
    }
    partner.meet(std::string("before ") + throws);
    float health = victim->HP;
    if (isHost) boss->anim->trigger(throws);
    const auto isStruck = [&] {
      aim();
      return victim->HP < std::exchange(health, victim->HP) - 2;  // old wounds may still bleed
    };
    partner.until(std::string(throws) + " hits him hard", isStruck, 4);
    if (pulls)
      partner.until(
          "he is pulled in", [&] { return distance(place(victim), place(boss)) < 3; }, 2);
    partner.meet(std::string("after ") + throws);
    if (isHost) engine::net::destroy(&boss->object());
    partner.until(
        std::string(name) + " goes", [&] { return !boss; }, 2);
  }
}

// A monster that walks into a guest must push him as far as it would push the host.
void bePushed(Partner& partner) {
  const bool isHost = partner.number == 0;
  const auto victim = isHost ? GameManager::Instance->Players_Other()[0] : Ref(&mine());
  const engine::Vec2 before = victim->object().position(), way = freeWayFrom(before, 1);
  partner.meet("he stands there");
  if (isHost) {
    const auto orc = CustomNetwork::Instantiate("OrkWarrior", before - way)->get<AIController>();
    orc->_enableAI = false;
    orc->_ai->setEnabled(false);
  }
  for (int frame = 0; frame < 180; ++frame) {
    if (isHost) {
      named("OrkWarrior")->rigid->velocity(way * 1.2f);
      named("OrkWarrior")->anim->set("Move", true);
    }
    partner.frame();
  }
  const float pushed = distance(engine::Vec2(victim->object().position()), before);
  expect(pushed > 0.4f, fmt::format("an orc pushes him only {} cells", pushed));
  partner.meet("he is pushed");
  if (isHost) engine::net::destroy(&named("OrkWarrior")->object());
  partner.until(
      "the orc goes", [] { return !named("OrkWarrior"); }, 2);
}

// Fire that hits one player must also burn the other one beside him.
void beSplashed(Partner& partner) {
  mine().Immortal = false;
  for (const int struck : {0, 1}) {
    const bool isStruck = partner.number == struck;
    const auto victim = isStruck ? Ref(&mine()) : GameManager::Instance->Players_Other()[0];
    const engine::Vec2 place = victim->object().position();
    partner.meet("before the fire comes");
    if (!isStruck) mine().object().position(place + engine::Vec2{0, 0.7f});
    partner.run(0.5);
    partner.meet("they stand together");
    const float health = mine().HP = mine().HP_max();
    if (partner.number == 0)
      CustomNetwork::Instantiate("TrapsFireball", place - engine::Vec2{1, 0});
    partner.until(
        "it burns him", [&] { return mine().HP < health - 1; }, 2);
    partner.meet("it has burnt both");
  }
}

constexpr struct {
  const char* name;
  c::DamageTypes type;
  float ignoredArmour;  // percent
} blows[] = {{"a sword", c::DamageTypes::Phys_slash, 0},
             {"a pick", c::DamageTypes::Phys_slash, 80},
             {"a spell", c::DamageTypes::Magic, 0},
             {"a fist", c::DamageTypes::_none, 0}};

// The host's monster must lose the health that the guest sees on his own screen.
void strike(Partner& partner, Mob& victim) {
  victim.ArmorType = c::ArmorTypes::Heavy;
  victim.Armor = 200;
  victim.canRegen = false;
  if (partner.number == 0) {
    victim.HP_max(1500);
    victim.HP = victim.HP_max();
  }
  partner.run(0.5);
  for (const auto& [name, type, ignoredArmour] : blows) {
    partner.meet(std::string("before ") + name);
    const float health = victim.HP;
    float dealt = 0;
    victim.OnDamageWithParamsEvent.add(
        &victim, std::function([&](DamageStruct damage) { dealt += float(damage); }));
    for (int i = 0; i < 6; ++i) {
      if (partner.number == 1)
        victim.SetDamage(
            {type, 20},
            {.critical = 50, .source = mine().ctrl, .ignoreDefencePersent = ignoredArmour});
      partner.run(0.2);
    }
    victim.OnDamageWithParamsEvent.removeAll(&victim);
    const float read = std::stof(partner.exchange(name, std::to_string(dealt)).at(1));
    expect(std::abs(health - victim.HP - read) < 1,
           fmt::format("{} takes {}, not {}", name, health - victim.HP, read));
  }
}

void burnByRing(Partner& partner, Mob& victim) {
  victim.mobClass = MobClassess::undead;
  partner.meet("before he wears a ring");
  const float health = victim.HP;
  const engine::Vec2 stand = mine().object().position(), place = victim.object().position();
  if (partner.number == 1) {
    mine().object().position(place + freeWayFrom(place, 1));
    mine().ring_Aura_dmgPercentForUndead = 50;
  }
  partner.until(
      "his ring burns it", [&] { return victim.HP < health; }, 10);
  mine().ring_Aura_dmgPercentForUndead = 0;
  mine().object().position(stand);
  partner.meet("he has burnt it");
}

// With this perk, heroes who sprint past a monster stop it.
void shoveAside(Partner& partner, AIController& monster) {
  partner.meet("before he sprints");
  if (partner.number == 1) {
    const engine::Vec2 stand = mine().object().position(), place = monster.object().position();
    mine().PassiveSkills().AddParams(PerkEffectTypes::special_sprintPush, 10);
    mine().object().position(place + freeWayFrom(place, 0.4f));
    mine().ctrl->run = true;
    mine().ctrl->Move({1, 0});
    mine().PassiveSkills().AddParams(PerkEffectTypes::special_sprintPush, -10);
    mine().object().position(stand);
  }
  partner.until(
      "he shoves it aside", [&] { return !monster.canMove; }, 2);
}

// A guest's blow must affect the host's monster like one by the host.
void pushBack(Partner& partner) {
  partner.meet("the last one has gone");
  if (partner.number == 0)
    CustomNetwork::Instantiate("Troll", mine().object().position())
        ->get<AIController>()
        ->_enableAI = false;
  partner.until(
      "a troll comes", [] { return !!named("Troll"); }, 2);
  partner.run(0.5);
  const auto troll = engine::as<Mob>(named("Troll")->_creature);
  const engine::Vec2 before = troll->object().position();
  troll->Armor = 50;
  partner.meet("before the blow");
  if (partner.number == 1) {
    const engine::Vec2 from = before - freeWayFrom(before, 1);
    harm::push(*troll, from, 5);
    injections::damageArmour(*troll, 7, from, 1);
    injections::reduceArmourForGood(*troll, 5);
  }
  partner.run(0.7);
  const float pushed = distance(engine::Vec2(troll->object().position()), before);
  expect(pushed > 0.4f, fmt::format("the troll is pushed only {} cells", pushed));
  expect(troll->armorDamage == 7 && troll->Armor == 45, "its armour is whole");
  partner.meet("after the blow");
  shoveAside(partner, *named("Troll"));
  strike(partner, *troll);
  burnByRing(partner, *troll);
  if (partner.number == 0) engine::net::destroy(&troll->object());
  partner.until(
      "the troll goes", [] { return !named("Troll"); }, 2);
}

// A guest must get random rewards for a kill, from any card, even if his next dash starts before
// his game knows of the kill.
void leapToKill(Partner& partner) {
  const bool isGuest = partner.number == 1;
  const engine::Vec2 stand = mine().object().position();
  if (!isGuest) {
    const engine::Vec2 place = GameManager::Instance->Players_Other()[0]->object().position();
    CustomNetwork::Instantiate("Rat", place + freeWayFrom(place, 2))
        ->get<AIController>()
        ->_enableAI = false;
  }
  partner.until(
      "a rat comes", [] { return !!named("Rat"); }, 2);
  partner.run(0.5);
  const auto leap = engine::makeAsset<SE_JumpToTarget>();
  leap->damageEveryoneInRay = true;
  leap->rangeMod = 4;
  SkillDamageInjectContainer feast;
  feast.injectType = SkillDamageInjectContainer::InjectTypes::Vampire_ST;
  feast.defaultValue.baseValue = 1000;
  using Condition = ConditionClass::ConditionType;
  feast.conditions = {{.condition = Condition::Chance, .condValue = 100},
                      {.condition = Condition::KillsCount, .condValue = 1}};
  SkillLvl block;
  block.damageInjectors = {feast};
  if (isGuest) {
    mine().ST = 0;
    leap->Invoke(1000, mine().ctrl, 1, &block);
    partner.frame();
    mine().ctrl->stop(mine().ctrl->bersMoveToTargetCoroutine);
  } else {
    partner.frame();
  }
  partner.until(
      "he feasts on it", [&] { return !isGuest || mine().ST > mine().ST_max() / 2; }, 2);
  mine().object().position(stand);
  partner.until(
      "the rat is gone", [] { return !named("Rat"); }, 5);
  partner.meet("he has feasted");
}

// The guest hits the boss from behind, and she must stumble in the host's game, which controls her.
void breakPart(Partner& partner) {
  const std::string name = "MiniBoss_GIANT_SPIDER";
  if (partner.number == 0) CustomNetwork::Instantiate(name, mine().object().position());
  partner.until(
      "the Weaver comes", [&] { return !!named(name); }, 2);
  const auto boss = named(name);
  partner.run(0.5);
  boss->setEnabled(false);
  partner.run(2);
  partner.meet("she stands still");
  const auto abdomen = boss->object().getInChildren<BodyPartGetDamage>();
  for (int hits = 0; partner.number == 1 && hits < abdomen->minAttacks; ++hits) {
    abdomen->SetDamage(abdomen->partHP, mine().ctrl);
    partner.run(0.2);
  }
  partner.until(
      "she stumbles", [&] { return boss->anim->state() == "PartBroken"; }, 2);
  partner.meet("all have seen it");
  if (partner.number == 0) engine::net::destroy(&boss->object());
  partner.until(
      "the Weaver goes", [&] { return !named(name); }, 2);
}

void harmEachOther(Partner& partner) {
  meetInRoom(partner, 2,
             {.hero = partner.number == 1 ? CharacterClasses::ARCHER : CharacterClasses::WARRIOR});
  goDownTogether(partner, "_shop");
  mine().Immortal = true;
  sendPeopleAway(partner);
  circleWithSmoke(partner);
  leapToKill(partner);
  pushBack(partner);
  breakPart(partner);
  frighten(partner);
  mine().Immortal = false;
  partner.meet("all can be hurt");
  dodgeFire(partner);
  beRammed(partner);
  beShot(partner);
  beThrownAt(partner);
  bePushed(partner);
  beSplashed(partner);
}

}  // namespace

TEST(SharedFights, hurtTheSameInAllGames) {
  EXPECT_EQ(playInStep(options, {harmEachOther, harmEachOther}), "");
}
