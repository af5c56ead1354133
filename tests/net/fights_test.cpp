// How guests see the host's monsters, and how these react to guests.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/input/devices.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/render/particles.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/camp/people/npc.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/traps/dying_fire.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/usables/altars.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/boss_monk.h"
#include "game/monsters/mob.h"
#include "game/monsters/wind_up.h"
#include "game/net/custom_network.h"
#include "game/ui/inventory/inventory_manager.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/net/fights.h"
#include "tests/party.h"

using engine::Ref;
using engine::SceneObject;
using namespace fights;

namespace {

bool marksGround(AIController& ai) { return ai.get<WindUp>()->showsArea(); }
bool windsUp(AIController& ai) { return ai.get<WindUp>()->isWindingUp(); }
template <class Value>
void set(AIController& ai, const char* parameter, Value value) {
  ai.anim->set(parameter, value);
}

// The host's game starts each action, and all players must see it.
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
    {"Skeleton", "rises as a shadow",
     [](AIController& ai) { ai._creature->SetAsShadow(ai.get<Mob>(), false); },
     [](AIController& ai) {
       return ai._creature->isShadow && ai._creature->heroSprite()->colour.r < 0.1f;
     }},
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
    if (std::string_view(deed) == "swells") continue;  // and then disappears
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

// The smith stays friendly while he fights a monster.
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

// Monsters that belong to the floor have started before other players' games get them.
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

// Objects that belong to the floor are only shared after they were placed.
void watchSpikes(Partner& partner) {
  const auto model = engine::resources::find<SceneObject>("TrapSpikes");
  std::vector<Ref<SceneObject>> own;
  while (partner.number == 0 && own.size() < 4)
    own.push_back(engine::spawn(model, {mine().object().position()}));
  std::map<engine::net::EntityId, int> begun;  // the frame in which each started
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

// The freed prisoner thanks the nearest hero, and all players must see him follow.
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

// Only the guest's own game knows whether he has dodged the look that petrifies.
void dodgeLooks(Partner& partner) {
  const bool isGuest = partner.number == 1;
  if (!isGuest)
    CustomNetwork::Instantiate("Gorgon", mine().object().position() + engine::Vec3{0, 3})
        ->get<AIController>()
        ->_enableAI = false;
  partner.until(
      "a gorgon comes", [] { return !!named("Gorgon"); }, 2);
  for (const bool dodges : {true, false}) {
    if (isGuest)
      mine().PassiveSkills().AddParams(PerkEffectTypes::stats_dodgeChance, dodges ? 100 : -100);
    partner.run(0.5);
    partner.meet("before she looks");
    if (!isGuest) {
      const engine::Vec2 there = GameManager::Instance->Players_Other()[0]->object().position();
      named("Gorgon")->SpawnArrow(there - engine::Vec2{0, 1}, {0, 1}, 1, {});
    }
    partner.run(1);
    expect(mine().BuffsContainsType(DebuffTypes::Pertification) == (isGuest && !dodges),
           dodges ? "whoever dodges is turned to stone" : "nobody is turned to stone");
    partner.meet("she has looked");
  }
  if (!isGuest) engine::net::destroy(&named("Gorgon")->object());
  partner.until(
      "she goes", [] { return !named("Gorgon"); }, 2);
}

// The fire must react to a guest's shot as to one by the host.
void shootAtFire(Partner& partner) {
  if (partner.number == 0) {
    const auto beetle =
        CustomNetwork::Instantiate("BugFire", mine().object().position() + engine::Vec3{2, 0});
    beetle->get<AIController>()->_enableAI = false;
    beetle->get<AIController>()->fireEffect = true;
  }
  partner.until(
      "a beetle burns", [] { return !!named("BugFire"); }, 2);
  partner.run(0.5);
  partner.meet("it burns");
  if (partner.number == 1)
    mine().ctrl->SpawnArrow(
        engine::Vec2(named("BugFire")->object().position()) - engine::Vec2{1, 0}, {1, 0}, 1,
        {.arrowGoCustom = engine::resources::find<SceneObject>("Projectiles/Arrow")});
  float pace = 0;
  for (int frame = 0; frame < 60; ++frame) {
    partner.frame();
    for (const auto& shot : engine::findAll<ArrowController>())
      if (shot->object().templateName() == "ShamanFire")
        pace = std::max(pace, shot->rigid->velocity().length());
  }
  if (partner.number == 0) expect(pace > 1, "its answer hangs in the air");
  partner.meet("it has answered");
  if (partner.number == 0) engine::net::destroy(&named("BugFire")->object());
  partner.until(
      "it goes", [] { return !named("BugFire"); }, 2);
}

// A single spell must create a single ball of fire, not one per game.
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

Character& archer(Partner& partner) {
  return partner.number == 1 ? mine() : *GameManager::Instance->Players_Other()[0];
}

void slipAway(Partner& partner) {
  partner.meet("before she hides");
  if (partner.number == 1) {
    const auto player = mine().get<PlayerController>();
    player->UseSkill(SkillType::SpecialSkill, true, false);
    player->UseSkill(SkillType::SpecialSkill, false, false);
  }
  partner.until(
      "she hides", [&] { return archer(partner).ctrl->stealth; }, 2);
  partner.run(0.5);
  partner.meet("she is hidden");
}

// The host's monsters must react to whether she is hidden in the host's game.
void hide(Partner& partner) {
  const auto isHidden = [&] { return archer(partner).ctrl->stealth; };
  for (int time = 0; time < 2; ++time) {
    slipAway(partner);
    // As when she runs or is hit.
    if (partner.number == 1) mine().get<PlayerController>()->StopSkills();
    partner.until(
        "she is seen again", [&] { return !isHidden(); }, 2);
    partner.run(0.5);
  }
}

// Each of her arrows must slow down the host's monster, because of her perk.
void stickArrows(Partner& partner) {
  if (partner.number == 0)
    CustomNetwork::Instantiate("Troll", mine().object().position())
        ->get<AIController>()
        ->_enableAI = false;
  partner.until(
      "a troll comes", [&] { return !!named("Troll"); }, 2);
  partner.run(0.5);
  const auto troll = named("Troll");
  if (partner.number == 1) {
    mine().PassiveSkills().AddParams(PerkEffectTypes::stats_arrowStuckCount_slowdown, 10);
    for (int i = 0; i < 3; ++i)
      troll->_creature->AddArrowStuck(engine::createObject("arrow"), 10, mine().ctrl);
  }
  partner.until(
      "three arrows slow it down", [&] { return std::abs(troll->speed_modSlowly - 0.7f) < 0.01f; },
      2);
  partner.meet("it is slow");
  if (partner.number == 0) engine::net::destroy(&troll->object());
  partner.until(
      "it goes", [&] { return !troll; }, 2);
}

// An archer who dies while hiding must look like a ghost to all players.
void fall(Partner& partner) {
  slipAway(partner);
  if (partner.number == 1) mine().OnDie();
  partner.until(
      "she falls", [&] { return !archer(partner).alive && !archer(partner).ctrl->stealth; }, 2);
  expect(archer(partner).customBodySprites[0]->colour.a < 1, "she looks alive");
  partner.meet("both see a ghost");
  // A ghost can only wait, and still gets her share of the gold.
  PlayerInputManager::Instance->sleepTime = 60;
  partner.run(0.2);
  expect(partner.number == 0 || !PlayerInputManager::isAway(), "a ghost counts as away");
  partner.meet("she has waited");
}

// Steps make sounds and leave traces in water and snow. Heroes who are pushed must not do that.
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

// The monk must start to burn, even if a stun has ended the animation that would set him on fire.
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
  if (partner.number == 0)  // as for a player who has just arrived
    for (const int guest : engine::net::connections()) DyingFire::sendTo(guest);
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

std::string monsters() { return std::to_string(GameManager::Instance->mobsCount); }

// All games must count the same monsters.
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

// A rat that only passes by must not count as one of the nest's.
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

// A guest starts the fight, and the host ends it for both.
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

  // The guest must give back what he has stolen, but not his own items of the same kind.
  const auto hood = [](int id) {
    const auto one = Character::ItemCopy(engine::resources::find<SO_Item>("hood"));
    one->uniqueID = id;
    return one;
  };
  const auto isHood = [](const auto& one) { return one && one->Name == "hood"; };
  const auto hoods = [&] {
    return std::ranges::count_if(mine().inventory, isHood) + isHood(mine().Head);
  };
  if (partner.number == 1) {
    mine().AddItem(hood(200001), {}, false, false);
    GameManager::Instance->Inventory->SetCharacter(&mine());
    GameManager::Instance->Inventory->EquipItem(as<SO_ItemEquip>(hood(200002)));
  }
  const auto before = hoods();
  partner.until(
      "both see what he has stolen",
      [&] {
        return std::ranges::any_of(GameManager::Instance->playerList, isHood, &Character::Head);
      },
      2);
  partner.meet("he has robbed him");
  if (partner.number == 0) merchant->itsMyItemsList = {hood(200002)};
  if (partner.number == 0) as<AIController>(merchant->ctrl)->NpcStopFight();
  partner.run(1);
  expect(hoods() == before - partner.number, "the merchant lacks a hood");
}

void fight(Partner& partner) {
  meetInRoom(partner, 2,
             {.hero = partner.number == 1 ? CharacterClasses::ARCHER : CharacterClasses::WARRIOR});
  goDownTogether(partner, "_shop");
  putOutFire(partner);
  dodgeLooks(partner);
  mine().Immortal = true;
  quarrel(partner);
  sendPeopleAway(partner);
  breakNest(partner);
  freePrisoner(partner);
  hide(partner);
  countSpells(partner);
  shootAtFire(partner);
  watchSpikes(partner);
  watchSleeper(partner);
  watchSmith(partner);
  watchMonsters(partner);
  kindle(partner);
  countBrood(partner);
  walk(partner);
  stickArrows(partner);
  fall(partner);
}

}  // namespace

TEST(SharedFights, lookTheSameToAll) { EXPECT_EQ(playInStep(options, {fight, fight}), ""); }
