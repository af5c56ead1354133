// What a guest sees of the host's monsters, and they of him.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/particles.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/camp/people/npc.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/dying_fire.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/dungeon/usables/altars.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/item.h"
#include "game/items/item_effect.h"
#include "game/maps/placed/side.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/boss_monk.h"
#include "game/monsters/bosses/boss_slime.h"
#include "game/monsters/mob.h"
#include "game/monsters/wind_up.h"
#include "game/net/custom_network.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/skills/effects/injections.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/party.h"

using engine::Ref;
using engine::SceneObject;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

Character& mine() { return *GameManager::localHero(); }

void expect(bool isTrue, const std::string& what) {
  if (!isTrue) throw std::runtime_error(what);
}

Ref<AIController> named(const std::string& name) {
  for (const auto& one : engine::findAll<AIController>())
    if (one->object().templateName() == name) return one;
  return {};
}

bool marksGround(AIController& ai) { return ai.get<WindUp>()->showsArea(); }
bool windsUp(AIController& ai) { return ai.get<WindUp>()->isWindingUp(); }
template <class Value>
void set(AIController& ai, const char* parameter, Value value) {
  ai.anim->set(parameter, value);
}

// The host's mind does it, and all see it.
constexpr struct {
  const char* monster;
  const char* deed;
  void (*does)(AIController&);
  bool (*shows)(AIController&);
} deeds[] = {
    {"DemonDog", "breathes fire",
     [](AIController& ai) {
       ai._target = &mine().object();
       ai.UseContinusAttack(0, 0);
     },
     [](AIController& ai) { return marksGround(ai) && ai.CA_effectGO->isActive(); }},
    {"BugFire", "burns",
     [](AIController& ai) {
       ai._target = &mine().object();
       ai.later("burn", 0.5, [&ai] { ai.start(ai.AreaFireCoroutine()); });
     },
     [](AIController& ai) { return marksGround(ai) && ai.childParticleFire->isActive(); }},
    {"Bies", "is about to charge", [](AIController& ai) { ai.RunAttack(); }, marksGround},
    {"HobGoblinSwordsman", "leaps", [](AIController& ai) { ai.anim->trigger("4leg_jump"); },
     marksGround},
    {"HobGoblinHunter", "calls others",
     [](AIController& ai) { ai.anim->trigger("t_spawnCreature"); }, windsUp},
    {"Wolf", "howls", [](AIController& ai) { ai.anim->trigger("WizHeal"); }, windsUp},
    {"BugDirt", "digs",
     [](AIController& ai) {
       ai.run = true;
       brain::hide(ai, true);
     },
     [](AIController& ai) {
       return ai._creature->Immortal && !ai._creature->heroSpriteTransform()->isActive();
     }},
    {"OrkWarrior", "is half poisoned",
     [](AIController& ai) { ai._creature->PoisonCur(ai._creature->PoisonMaxFull() / 2); },
     [](AIController& ai) { return ai._creature->PoisonCur() > 0; }},
    {"DemonDog", "rises", [](AIController& ai) { set(ai, "RelaxState", false); },
     [](AIController& ai) { return ai.anim->state() != "Rest"; }},
    {"Troll", "wakes", [](AIController& ai) { ai.OnFirstTargetFounded(); },
     [](AIController& ai) { return !ai._creature->isSleeping; }},
    {"GolemStone", "cracks",
     [](AIController& ai) {
       ai._creature->HP_cur(0.5f * ai._creature->HP_max());
       engine::as<Mob>(ai._creature)->OnGetDamage();
     },
     [](AIController& ai) {
       return ai._creature->heroSprite()->picture ==
              engine::resources::find<engine::Picture>("art/stone_golem_cracked_1");
     }},
    {"ZombieCrossbowman", "shoots his last bolt",
     [](AIController& ai) {
       for (int i = 0; i < 4; ++i)
         ai.later("bolt" + std::to_string(i), 0.8 * i, [&ai] { ai.Attack(9); });
       ai.arrowsLimitGo->setActive(false);
     },
     [](AIController& ai) { return !ai.arrowsLimitGo->isActive(); }},
    {"Boss_Slime", "turns red", [](AIController& ai) { set(ai, "aggressive", true); },
     [](AIController& ai) { return ai.anim->state(2) == "Red"; }},
    {"ExplosionSkull", "swells", [](AIController& ai) { set(ai, "tryExpl", true); }, marksGround},
};

void watchMonsters(Partner& partner) {
  const bool isHost = partner.number == 0;
  for (const auto& [monster, deed, does, shows] : deeds) {
    const std::string what = std::string(monster) + " " + deed;
    const engine::Vec3 beside = mine().object().position() + engine::Vec3{1, 0, 0};
    if (isHost) {
      const auto own = CustomNetwork::Instantiate(monster, beside)->get<AIController>();
      own->_enableAI = false;
    }
    partner.until(
        std::string(monster) + " comes", [&] { return !!named(monster); }, 2);
    partner.run(0.5);
    const auto ai = named(monster);
    expect(!shows(*ai), what + " too early");
    partner.meet("before " + what);
    if (isHost) does(*ai);
    partner.until(
        what, [&] { return shows(*ai); }, 4);
    partner.meet(what);
    if (std::string_view(deed) == "swells") continue;  // and goes by itself
    if (isHost) engine::net::destroy(&ai->object());
    partner.until(
        std::string(monster) + " goes", [&] { return !ai; }, 2);
  }
  partner.until(
      "the skull bursts",
      [] {
        return std::ranges::any_of(
            engine::findAll<engine::Particles>(), [](const Ref<engine::Particles>& one) {
              return one->object().parent() && one->object().parent()->templateName() == "Blast";
            });
      },
      2);
  partner.meet("the skull has burst");
}

// Against a monster he stays a friend.
constexpr struct {
  const char* deed;
  void (*does)(AIController&);
  const char* state;
  bool fights;
} smithsDeeds[] = {
    {"hammers",
     [](AIController& ai) {
       set(ai, "RelaxState", true);
       set(ai, "RelaxIndex", 1.f);
     },
     "Waits", false},
    {"draws his mace",
     [](AIController& ai) {
       engine::as<NPC>(ai._creature)->UpdateAtFightState(true);
       set(ai, "RelaxState", false);
     },
     "Idle", true},
    {"walks", [](AIController& ai) { set(ai, "Move", true); }, "Walk", true},
};

void watchSmith(Partner& partner) {
  const bool isHost = partner.number == 0;
  if (isHost)
    CustomNetwork::Instantiate("NPC_Blacksmith", mine().object().position())
        ->get<AIController>()
        ->_enableAI = false;
  partner.until(
      "a smith comes", [] { return !!named("NPC_Blacksmith"); }, 2);
  const auto ai = named("NPC_Blacksmith");
  const auto smith = engine::as<NPC>(ai->_creature);
  for (const auto& [deed, does, state, fights] : smithsDeeds) {
    partner.meet(std::string("before he ") + deed);
    if (isHost) does(*ai);
    partner.run(1);
    expect(ai->anim->state() == state && smith->atFight == fights &&
               smith->WeaponRightHandSprite->isActive() == fights,
           fmt::format("the smith {}, but is in state {}", deed, ai->anim->state()));
  }
  partner.meet("the smith has walked");
  if (isHost) engine::net::destroy(&ai->object());
  partner.until(
      "he goes", [&] { return !ai; }, 2);
}

// Who belongs to the floor lives already when the others hear of him.
void watchSleeper(Partner& partner) {
  if (partner.number == 0) {
    const auto model = engine::resources::find<SceneObject>("Troll");
    engine::spawn(model, {mine().object().position()})->get<AIController>()->_enableAI = false;
  }
  partner.until(
      "a troll comes", [] { return !!named("Troll"); }, 2);
  partner.run(0.5);
  expect(named("Troll")->object().child("above/snore")->isActive(), "the troll does not snore");
  partner.meet("it sleeps");
  if (partner.number == 0) engine::net::destroy(&named("Troll")->object());
  partner.until(
      "it goes", [] { return !named("Troll"); }, 2);
}

// The floor's own are shared only once they stand there.
void watchSpikes(Partner& partner) {
  const auto model = engine::resources::find<SceneObject>("TrapSpikes");
  std::vector<Ref<SceneObject>> own;
  while (partner.number == 0 && own.size() < 4)
    own.push_back(engine::spawn(model, {mine().object().position()}));
  std::map<engine::net::EntityId, int> begun;  // in which frame
  for (int frame = 0; frame < 150; ++frame) {
    partner.frame();
    for (const auto& spikes : engine::findAll<TrapSpikesTrigger>())
      if (const auto rhythm = spikes->object().getInParents<engine::Animator>();
          rhythm && rhythm->getInt("Index") >= 0)
        begun.emplace(spikes->object().getInParents<engine::net::Entity>()->id(), frame);
  }
  std::string told;
  for (const auto& [id, frame] : begun) told += std::to_string(frame) + " ";
  for (const auto& [who, theirs] : partner.exchange("the spikes have struck", told)) {
    std::istringstream frames(theirs);
    for (const auto& [id, frame] : begun) {
      int other = 0;
      frames >> other;
      expect(std::abs(other - frame) < 10, "spikes strike when others do not see it");
    }
  }
  for (const auto& spikes : own) engine::net::destroy(spikes);
  partner.run(0.2);
}

// He thanks whoever is near, and all see him follow.
void freePrisoner(Partner& partner) {
  if (partner.number == 0) {
    const auto place = mine().object().position() + engine::Vec3{0.8f, 0};
    const auto cage = engine::spawn(engine::resources::find<SceneObject>("PrisonerCage"), {place});
    partner.run(0.2);
    cage->get<Container>()->SetDamage(100, true, false, {});
  } else {
    partner.run(0.2);
  }
  partner.until(
      "a chaplain comes", [] { return !!named("FreedChaplain"); }, 2);
  partner.run(0.5);
  expect(named("FreedChaplain")->_creature->faction == c::Factions::Human, "he is no friend");
  partner.meet("he is there");
  if (partner.number == 0) engine::net::destroy(&named("FreedChaplain")->object());
  partner.until(
      "he goes", [] { return !named("FreedChaplain"); }, 2);
}

// One spell is one ball of fire, for all together.
void countSpells(Partner& partner) {
  if (partner.number == 0) {
    const auto shaman = CustomNetwork::Instantiate("GoblinWizard1", mine().object().position());
    shaman->get<AIController>()->_enableAI = false;
  }
  partner.until(
      "a shaman comes", [&] { return !!named("GoblinWizard1"); }, 2);
  partner.run(0.5);
  partner.meet("he is there");
  std::set<Ref<ArrowController>> balls;
  if (partner.number == 0) named("GoblinWizard1")->Attack(9);
  for (int frame = 0; frame < 90; ++frame) {
    for (const auto& ball : engine::findAll<ArrowController>()) balls.insert(ball);
    partner.frame();
  }
  expect(balls.size() == 1, std::to_string(balls.size()) + " balls fly");
  partner.meet("he has cast");
}

// The host's monsters go by what they see of her there.
void hide(Partner& partner) {
  const auto archer =
      partner.number == 1 ? Ref(&mine()) : GameManager::Instance->Players_Other()[0];
  const auto isHidden = [&] { return archer->ctrl->stealth; };
  const auto press = [&] {
    if (partner.number != 1) return;
    const auto player = mine().get<PlayerController>();
    player->UseSkill(SkillType::SpecialSkill, true, false);
    player->UseSkill(SkillType::SpecialSkill, false, false);
  };
  for (int time = 0; time < 2; ++time) {
    partner.meet("before she hides");
    press();
    partner.until("she hides", isHidden, 2);
    partner.run(0.5);
    partner.meet("she is hidden");
    // As when she runs, or is struck
    if (partner.number == 1) mine().get<PlayerController>()->StopSkills();
    partner.until(
        "she is seen again", [&] { return !isHidden(); }, 2);
    partner.run(0.5);
  }
}

// Steps are heard, and seen in water and snow. Whoever is pushed takes none.
void walk(Partner& partner) {
  const auto other = GameManager::Instance->Players_Other()[0]->ctrl;
  partner.meet("both stand");
  const float lastStep = other->stepNext;
  for (int frame = 0; frame < 20; ++frame) {
    mine().object().position(mine().object().position() - engine::Vec3{0.02f, 0, 0});
    partner.frame();
  }
  partner.run(0.3);
  expect(other->stepNext == lastStep, "his friend walks while he is pushed");
  partner.meet("both were pushed");
  engine::input::fake::key("D", true);
  partner.run(0.5);
  engine::input::fake::key("D", false);
  partner.run(0.5);
  expect(other->stepNext > lastStep, "his friend walks without a sound");
}

// A guest is hurt by whatever runs him down.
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

// A guest's terror lasts on. Begun anew, it would forget how often he was struck under it.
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

// An arrow moves with whom it struck, also when he has run on before the others know.
void beShot(Partner& partner) {
  const bool isHost = partner.number == 0;
  const auto victim = isHost ? GameManager::Instance->Players_Other()[0] : Ref(&mine());
  const engine::Vec3 place = victim->object().position();
  partner.meet("before the shot");
  if (isHost) mine().Immortal = true;  // else it may stick in him, who stands close by
  engine::net::EntityId shot = 0;      // others may lie about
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

// The monk catches fire, though a stun has ended the movement that would show it.
void kindle(Partner& partner) {
  if (partner.number == 0)
    CustomNetwork::Instantiate("H_SunMonk", mine().object().position() + engine::Vec3{1, 0});
  partner.until(
      "a monk comes", [] { return !!named("H_SunMonk"); }, 2);
  partner.run(0.5);
  const auto monk = named("H_SunMonk")->get<BossAI_M_SunMonk>();
  if (partner.number == 0) monk->ActivateSecondPhase();
  partner.until(
      "he burns", [&] { return monk->arrowGo == monk->secondPhase_projectileTemplate; }, 2);
  if (partner.number == 0)  // as to somebody who arrives just then
    for (const int guest : engine::net::connections()) DyingFire::tell(guest);
  partner.run(0.3);
  agree(partner, "the same ground burns", [] {
    std::multiset<float> places;
    for (const auto& fire : engine::findAll<DyingFire>())
      places.insert(fire->object().position().x);
    expect(!places.empty(), "nothing burns");
    std::string all;
    for (const float place : places) all += std::to_string(place) + " ";
    return all;
  });
  for (const auto& fire : engine::findAll<DyingFire>()) engine::destroy(Ref(&fire->object()));
  if (partner.number == 0) engine::net::destroy(&monk->object());
  partner.until(
      "he goes", [&] { return !monk; }, 2);
}

// All see the smoke that circles round a guest, and it harms the host's monsters.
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
  troll->HP_reg(0);  // its wounds would close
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

// What a boss throws at a guest costs him as much as the host, and the spear pulls him in.
constexpr struct {
  const char *boss, *throws;
  bool pulls;
} throwers[] = {{"H_ZombieGuardian", "AttackThrowSpear", true},
                {"H_SkeletonGiant", "AttackThrow", false}};

// The one with the most room on both sides.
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
    // He does nothing else meanwhile.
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
    expect(distance(place(victim), place(boss)) > 3, "it was no throw");
    if (pulls)
      partner.until(
          "he is pulled in", [&] { return distance(place(victim), place(boss)) < 3; }, 2);
    partner.meet(std::string("after ") + throws);
    if (isHost) engine::net::destroy(&boss->object());
    partner.until(
        std::string(name) + " goes", [&] { return !boss; }, 2);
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

// On the host's screen it loses what the guest reads on his.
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

// His blow does to the host's monster what the host's own would.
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
    injections::wearArmour(*troll, 7, from, 1);
    injections::chisel(*troll, 5);
  }
  partner.run(0.7);
  const float pushed = distance(engine::Vec2(troll->object().position()), before);
  expect(pushed > 0.4f, fmt::format("the troll is pushed only {} cells", pushed));
  expect(troll->armorDamage == 7 && troll->Armor == 45, "its armour is whole");
  partner.meet("after the blow");
  strike(partner, *troll);
  burnByRing(partner, *troll);
  if (partner.number == 0) engine::net::destroy(&troll->object());
  partner.until(
      "the troll goes", [] { return !named("Troll"); }, 2);
}

std::string monsters() { return std::to_string(GameManager::Instance->mobsCount); }

// All wait for the same ones to fall.
void breakNest(Partner& partner) {
  if (partner.number == 0) CustomNetwork::Instantiate("SpawnerSpiders", mine().object().position());
  partner.run(0.5);
  const auto nest = engine::findFirst<SpawnOnDestroy>();
  nest->chance = 100;
  nest->get<Spawner>()->setEnabled(false);
  partner.meet("a nest is there");
  if (partner.number == 1) nest->get<Container>()->SetDamage(100, false, false, {});
  partner.until(
      "spiders come", [] { return !!named("Spider1"); }, 2);
  agree(partner, "the spiders have come", monsters);
  while (partner.number == 0 && named("Spider1")) engine::net::destroy(&named("Spider1")->object());
  partner.run(0.5);
}

// A rat that only passes by is none of its brood.
void countBrood(Partner& partner) {
  constexpr int brood = 2;
  const engine::Vec3 place = mine().object().position();
  if (partner.number == 0) {
    const auto hole = CustomNetwork::Instantiate("WallHoleSpawner", place)->get<Spawner>();
    hole->maxCreatures_All = brood;
    hole->spawnChance = 1;
  }
  const auto nest = [] { return engine::findFirst<Spawner>(); };
  partner.until("there is a hole", [&] { return !!nest(); });
  for (const bool isOn : {false, true}) nest()->setEnabled(isOn);
  partner.meet("both see a hole");
  if (partner.number == 0) CustomNetwork::Instantiate("Rat", nest()->object().position());
  partner.until(
      "it is spent", [&] { return nest()->IsFinished(); }, 20);
  partner.run(0.5);
  expect(nest()->spawnedCount == brood, fmt::format("{} came out", nest()->spawnedCount));
  expect(!nest()->IsFinishedAndCompleted(), "its brood is forgotten");
  expect(nest()->activateOnFinish->isActive(), "it looks as if more would come");
  partner.meet("it is spent");
  while (partner.number == 0 && named("Rat")) engine::net::destroy(&named("Rat")->object());
  partner.until(
      "its brood is gone", [&] { return nest()->IsFinishedAndCompleted(); }, 2);
  partner.meet("its brood is gone");
  if (partner.number == 0) engine::net::destroy(&nest()->object());
  partner.until("the hole is gone", [&] { return !nest(); });
}

void putOutFire(Partner& partner) {
  if (partner.number == 1)
    mine().AddEffect(engine::resources::find<Debuff>("Effects/Shared/eff_d_damageFireLongEffect"));
  const auto burns = [] { return mine().BuffsContainsType(DebuffTypes::FireEffect); };
  expect(burns() == (partner.number == 1), "he does not burn");
  if (partner.number == 0)
    CustomNetwork::Instantiate("Altar_Elemental",
                               GameManager::Instance->Players_Other()[0]->object().position());
  partner.run(0.5);
  if (partner.number == 1) engine::findFirst<UO_Altar>()->UO->OnUse();
  partner.until(
      "the altar puts out his fire", [&] { return !burns(); }, 1);
  partner.meet("nobody burns");
  if (partner.number == 0) engine::net::destroy(&engine::findFirst<UO_Altar>()->object());
}

// A guest picks the quarrel, and the host's peace is one for both.
void quarrel(Partner& partner) {
  const auto merchant = engine::findFirst<NPC>();
  if (partner.number == 1) merchant->Event_FightStart();
  partner.until(
      "the merchant fights", [&] { return merchant->atFight; }, 2);
  partner.meet("both see him fight");
  if (partner.number == 0) merchant->Event_FightEnd();
  partner.until(
      "he trades again", [&] { return !merchant->atFight; }, 2);
  partner.meet("there is peace");
}

// They would fight whatever comes now, and whoever they reach first is chance.
void sendPeopleAway(Partner& partner) {
  if (partner.number == 0)
    for (const auto& person : engine::findAll<NPC>()) engine::net::destroy(&person->object());
  partner.until("nobody lives here", [] { return engine::findAll<NPC>().empty(); });
  partner.meet("nobody lives here");
}

void fight(Partner& partner) {
  meetInRoom(partner, 2,
             {.hero = partner.number == 1 ? CharacterClasses::ARCHER : CharacterClasses::WARRIOR});
  goDownTogether(partner, "_shop");
  putOutFire(partner);
  mine().Immortal = true;
  quarrel(partner);
  sendPeopleAway(partner);
  breakNest(partner);
  freePrisoner(partner);
  hide(partner);
  countSpells(partner);
  watchSpikes(partner);
  watchSleeper(partner);
  watchSmith(partner);
  watchMonsters(partner);
  kindle(partner);
  circleWithSmoke(partner);
  pushBack(partner);
  frighten(partner);
  mine().Immortal = false;
  partner.meet("all can be hurt");
  beRammed(partner);
  beShot(partner);
  beThrownAt(partner);
  mine().Immortal = true;
  countBrood(partner);
  walk(partner);
}

// --- What monsters are worth, and how they go ---

struct Wages {
  float experience = mine().xp_cur + mine().xp_localCounter;
  int score = mine().get<PlayerController>()->score;
};

// All get what one would get alone. Shares of experience are whole numbers.
void slay(Partner& partner, const std::string& name, bool isPaid) {
  const auto victim = engine::as<Mob>(named(name)->_creature);
  partner.meet("before " + name + " falls");
  const std::string worth =
      partner.exchange("it is worth", fmt::format("{} {}", victim->XP_price, victim->mobPrice))[0];
  int experience = 0, score = 0;
  std::istringstream(worth) >> experience >> score;
  expect((experience > 10 && score > 10) == isPaid, name + " is worth " + worth);
  const Wages before;
  if (partner.number == 1) victim->SetDamage(DamageStruct(100000), {.source = mine().ctrl});
  partner.until(
      name + " falls", [&] { return !victim || !victim->alive; }, 2);
  partner.run(1);
  const Wages after;
  const float earned = after.experience - before.experience;
  expect(
      earned <= float(experience) && earned > float(experience) - 3 &&
          after.score - before.score == score,
      fmt::format("{} gives {} and {}, not {}", name, earned, after.score - before.score, worth));
  partner.meet(name + " has fallen");
}

// By the heroes' places in the room.
std::string whoIsInBattle() {
  std::vector<std::string> lines;
  for (const auto& hero : GameManager::Instance->playerList)
    lines.push_back(fmt::format("{} {}", hero->get<engine::net::Entity>()->owner(),
                                GameManager::Instance->InBattle(hero)));
  return sortedLines(lines);
}

void beHunted(Partner& partner, AIController& hunter) {
  const auto others = GameManager::Instance->Players_Other();
  if (partner.number == 0) hunter._target = &others[0]->object();
  partner.run(0.5);
  expect(bool(hunter._target), "it hunts nobody");
  partner.meet("all know whom it hunts", whoIsInBattle());
  if (partner.number == 1) hunter._creature->SetDamage(1, {.source = mine().ctrl});
  partner.run(1);
  partner.meet("all know whom it hunts now", whoIsInBattle());
  if (partner.number == 0) hunter._target = {};
  partner.run(0.5);
  expect(!hunter._target, "it still hunts somebody");
  partner.meet("it hunts nobody", whoIsInBattle());
}

void expectToFall(std::size_t count) {
  GameManager::Instance->NormalizeMobsList();
  const std::size_t all = GameManager::Instance->mobsGo.size();
  expect(all == count, fmt::format("{} must fall, not {}", all, count));
}

// Whoever leaves now and goes on alone meets it again.
int savedWorth(const std::string& name) {
  const auto saving = GameManager::Instance->get<DungeonSaving>();
  saving->SaveFloor(true, -1, "left_");
  for (const DungMob& one : saving->DO_mob)
    if (one.path.ends_with(name)) return one.experience;
  throw std::runtime_error("nobody saves " + name);
}

// It takes the stairs with what it has stolen.
void letThiefGo(Partner& partner) {
  if (partner.number == 0) {
    const auto stairs = engine::findByTag("Stairs").at(0)->position();
    const auto thief = CustomNetwork::Instantiate("GoblinThief", stairs)->get<AIController>();
    thief->_enableAI = false;
    thief->escapeFromFloor = true;
  }
  partner.until("a thief comes", [] { return !!named("GoblinThief"); });
  partner.run(0.5);
  const int kills = FileBasedPrefs::GetInt("KilledMonsters");
  partner.meet("a thief is there");
  if (partner.number == 0) named("GoblinThief")->EscapeFromFloor();
  partner.until("it goes", [] { return !named("GoblinThief"); });
  expect(FileBasedPrefs::GetInt("KilledMonsters") == kills, "the thief has died");
  agree(partner, "it has got away", census);
}

// A boss leads its young, too: nobody has to find them when it has fallen.
void splitSlime(Partner& partner) {
  if (partner.number == 0) {
    const Ref<SceneObject> slime =
        CustomNetwork::Instantiate("Boss_Slime", mine().object().position());
    slime->get<BossAI_Slime>()->BossPhase = BossAI_Slime::BOSS_SLIME_PHASES::POISONED;
    partner.run(0.5);
    slime->get<BossAI_Slime>()->OnDamage();
  }
  partner.until("it splits", [] { return !!named("SlimeSmall"); });
  partner.run(0.5);
  expectToFall(0);
  partner.meet("its young need not fall");
  if (partner.number == 0)
    for (const char* one : {"SlimeSmall", "Boss_Slime"})
      engine::net::destroy(&named(one)->object());
  partner.until("they go", [] { return !named("SlimeSmall") && !named("Boss_Slime"); });
}

void slayTogether(Partner& partner) {
  meetInRoom(partner, 3);
  goDownTogether(partner, "_shop");
  mine().Immortal = true;
  mine().xp_max = 1e6f;
  sendPeopleAway(partner);
  const engine::Vec3 here = mine().object().position();
  if (partner.number == 0) {
    const auto hunter = CustomNetwork::Instantiate("HobGoblinHunter", here)->get<Mob>();
    hunter->autoSetLvl = false;
    hunter->lvl = 45;
    hunter->get<AIController>()->_enableAI = false;
    CustomNetwork::Instantiate("BoxWithRat", here);
  }
  partner.until("a hunter comes", [] { return !!named("HobGoblinHunter"); });
  partner.run(0.5);
  const auto hunter = named("HobGoblinHunter");
  beHunted(partner, *hunter);

  for (const bool isEnemy : {false, true}) {
    if (partner.number == 0) countAsEnemy(*hunter->get<Mob>(), isEnemy);
    partner.run(0.5);
    expectToFall(isEnemy);
    partner.meet("they count alike");
  }

  // Those who come out of boxes, or are called, need not fall.
  if (partner.number == 0) {
    engine::findFirst<Container>()->SetDamage(9, false, false, {});
    hunter->Necr_SpawnPet();
  }
  const std::string called = hunter->spawnedGo->name;
  partner.until("somebody hears the hunter", [&] { return !!named(called); });
  partner.run(2);
  agree(partner, "all have come", census);
  expectToFall(1);
  expect(savedWorth("HobGoblinHunter") == hunter->get<Mob>()->XP_price, "he saves another hunter");
  if (partner.number == 0) {
    expect(!std::ranges::count(GameManager::Instance->mobsAI, named(called)), "it lives twice");
    named(called)->_enableAI = false;
  }
  beHunted(partner, *named(called));
  slay(partner, called, false);
  slay(partner, "HobGoblinHunter", true);
  letThiefGo(partner);
  splitSlime(partner);

  // A wild companion stays behind, and nobody takes that for its death.
  if (partner.number == 0) CustomNetwork::Instantiate("BugFireYoung", here);
  partner.until("a beetle comes", [] { return !!named("BugFireYoung"); });
  partner.run(0.5);
  goDownTogether(partner, "floor_catacombs", 2);
  partner.run(1);
  expect(!GameManager::Instance->floorWasCleared, "the floor counts as clean");
  agree(partner, "they have gone on", census);
}

}  // namespace

TEST(SharedFights, areWorthTheSameToAll) {
  EXPECT_EQ(playInStep(options, {slayTogether, slayTogether, slayTogether}), "");
}

TEST(SharedFights, lookTheSameToAll) { EXPECT_EQ(playInStep(options, {fight, fight}), ""); }
