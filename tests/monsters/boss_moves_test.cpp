#include "engine/physics/layers.h"
#include "engine/physics/query.h"
#include "game/combat/controller/controller.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/monsters/bosses/boss_ghost.h"
#include "game/monsters/bosses/boss_monk.h"
#include "game/monsters/chosen_level.h"
#include "game/monsters/wind_up.h"
#include "tests/monsters/den.h"

using engine::AnimatorState;
using engine::Ref;
using engine::SceneObject;

namespace {

std::vector<Ref<SceneObject>> allBosses() {
  std::vector<Ref<SceneObject>> all;
  for (const Ref<BossAI>& boss : engine::resources::all<BossAI>())
    if (const auto body = boss->get<Mob>(); body && !body->creatureID.empty())
      all.push_back(&boss->object());
  return all;
}

bool hurts(const engine::ClipEvent& event) {
  return event.time > 0 && !event.operation.starts_with("Play") &&
         !event.operation.starts_with("Spawn") && !event.operation.starts_with("Shake") &&
         !event.operation.starts_with("Get") && !event.operation.ends_with("Heal");
}

// "Hidden" is for the one in the wall.
bool rests(const engine::Animator& animator) {
  return animator.state() == "Idle" || animator.state() == "Hidden";
}

}  // namespace

// For each state in a boss's own animations: attacks must be announced, and every state must end.
TEST_F(Den, bossesAnnounceTheirMovesAndAreFreeAfterThem) {
  const auto bosses = allBosses();
  ASSERT_FALSE(bosses.empty());
  for (const Ref<SceneObject>& model : bosses) {
    const Ref<engine::AnimatorGraph> graph = model->get<engine::Animator>()->graph;
    for (const AnimatorState& state : graph->layers.at(0).states) {
      if (state.on.empty()) continue;
      SCOPED_TRACE(model->name + ", " + state.on);
      const auto boss = engine::spawn(model, {engine::Vec2{10, 10}});
      const auto ai = boss->get<BossAI>();
      ai->setEnabled(false);
      engine::Animator& animator = *boss->get<engine::Animator>();
      pass(2);  // some have to get up first
      const bool isSwitch = std::ranges::any_of(graph->parameters, [&](const auto& p) {
        return p.name == state.on && p.kind == engine::AnimatorParameter::Kind::Bool;
      });
      isSwitch ? animator.set(state.on, true) : animator.trigger(state.on);
      bool entered = false, held = false;
      float warned = 0, lasted = 0;
      for (; lasted < 10 && !(entered && rests(animator)); lasted += 0.02f) {
        game.frame();
        if (animator.state() == state.name) entered = true;
        if (isSwitch && entered && animator.stateTime() > 0.9f) animator.set(state.on, false);
        held |= ai->staing == 0;
        if (boss->get<WindUp>()->isWindingUp()) warned += 0.02f;
      }
      EXPECT_TRUE(entered);
      EXPECT_LT(lasted, 10) << "seconds";
      EXPECT_TRUE(held);
      EXPECT_EQ(ai->staing, 1);
      EXPECT_TRUE(ai->canMove);
      if (std::ranges::any_of(state.events, hurts)) EXPECT_GE(warned, 0.3f);
      destroy(boss);
      game.frame();
    }
  }
}

namespace {

// A target that doesn't block anybody. It is only hit if its centre is.
Creature& stake() {
  const auto object = engine::createObject("stake");
  object->layer = engine::layers::number("MonNoBody");
  object->add<engine::Body>().kind(engine::Body::Kind::Kinematic);
  object->add<engine::CircleCollider>().radius(0.05f);
  Creature& creature = object->add<Creature>();
  creature.faction = c::Factions::Human;
  creature.hpMax = creature.stMax = 1e6f;
  creature.Init();
  creature.ctrl = &object->add<Controller>();
  creature.ctrl->setEnabled(false);
  return creature;
}

// Two rings of targets: one just inside the area that a boss announces, and one just outside.
class Stakes {
 public:
  Stakes() {
    for (int i = 0; i < 2 * ways; ++i) all_.push_back(&stake());
  }

  void stand(const WindUp::Circle& mark) {
    for (int i = 0; i < 2 * ways; ++i) {
      const engine::Vec2 out = engine::Vec2::fromAngle(360.f / ways * (float(i) + 0.5f));
      all_[std::size_t(i)]->object().position(mark.centre +
                                              out * (mark.radius + (i < ways ? -step : step)) +
                                              (dot(out, mark.way) > 0 ? mark.way : engine::Vec2{}));
      all_[std::size_t(i)]->HP = all_[std::size_t(i)]->HP_max();
    }
  }

  std::string struck() const {
    std::string text;
    for (const Creature* one : all_) text += one->HP < one->HP_max() ? 'x' : '.';
    return text.insert(ways, " ");
  }

 private:
  static constexpr int ways = 8;
  static constexpr float step = 0.35f;
  std::vector<Creature*> all_;
};

std::vector<AnimatorState> statesOf(const engine::AnimatorGraph& graph) {
  std::vector<AnimatorState> all = graph.layers.at(0).states;
  if (graph.builtOn)
    for (const AnimatorState& state : statesOf(*graph.builtOn))
      if (std::ranges::none_of(all, [&](const auto& own) { return own.name == state.name; }))
        all.push_back(state);
  return all;
}

// Leaves out projectiles, which fly on, marks for objects or fires that appear later, and the
// paladin's change, where code strikes instead of the animation.
bool strikesMark(const AnimatorState& state) {
  const auto calls = [&](const char* operation) {
    return std::ranges::any_of(
        state.events, [&](const auto& event) { return event.operation.starts_with(operation); });
  };
  return !state.on.empty() && state.on != "SecondPhase" && state.on != "rockPhase" &&
         (calls("AnnounceF") || calls("AnnounceR") || calls("AnnounceS") || calls("AnnounceZ")) &&
         !calls("UseSkill") && !calls("SpawnWeb") && !calls("ActivateSecondPhase");
}

}  // namespace

// Bosses are also tested at a high level, and while burning.
TEST_F(Den, bossesStrikeAllOfTheirMarkAndNothingBesideIt) {
  for (const Ref<SceneObject>& model : allBosses())
    for (const AnimatorState& state : statesOf(*model->get<engine::Animator>()->graph))
      for (const int level : {1, 200}) {
        if (!strikesMark(state)) continue;
        SCOPED_TRACE(model->name + ", " + state.on + ", level " + std::to_string(level));
        const auto boss = engine::spawn(model, {engine::Vec2{10, 10}, 40});
        boss->add<ChosenLevel>();
        boss->get<Creature>()->lvl = level;
        game.frame();
        Stakes stakes;
        const auto ai = boss->get<BossAI>();
        ai->_target = &stake().object();
        ai->setEnabled(false);
        ai->rigid->velocity({});
        run.mobsAI.clear();
        if (const auto monk = boss->get<BossAI_M_SunMonk>()) {
          monk->savedTargetPosition = engine::Vec2{10, 10} + boss->forward() * 4;
          if (level > 1 && !monk->isHero) monk->ActivateSecondPhase();
        }
        pass(2);
        for (const auto& fire : engine::findAll<TrapDamageContinus>())
          destroy(Ref(&fire->object()));
        engine::Animator& animator = *boss->get<engine::Animator>();
        const auto windUp = boss->get<WindUp>();
        animator.trigger(state.on);
        bool isOver = false, hasFallen = false;
        WindUp::Circle mark{};
        for (int i = 0; i < 300 && !isOver; ++i) {
          game.frame();
          for (const auto& shot : engine::findAll<ArrowController>()) destroy(Ref(&shot->object()));
          isOver = mark.radius > 0 && animator.state() != state.name;
          if (mark.radius > 0 && (isOver || (hasFallen && windUp->isWindingUp()))) {
            EXPECT_EQ(stakes.struck(), "xxxxxxxx ........") << mark.radius << " cells";
            mark = {};
            hasFallen = false;
          }
          hasFallen |= mark.radius > 0 && !windUp->isWindingUp();
          if (windUp->showsArea() && windUp->progress > 0.85f) stakes.stand(mark = windUp->area());
        }
        EXPECT_TRUE(isOver);
        const auto roots = engine::scenes::active()->roots();
        for (SceneObject* root : std::vector(roots.begin(), roots.end()))
          if (Ref(root) != services) destroy(Ref(root));
        game.frame();
      }
}

// The bosses are walking towards their enemy when the attack begins.
TEST_F(Den, bossesStandStillForTheBlowThatTheyAnnounce) {
  for (const auto& [name, blow] :
       {std::pair{"Bosses/Boss_Ghost", "Attack"}, {"Bosses/MiniBoss_SUN_MONK", "t_Attack_1"}}) {
    SCOPED_TRACE(name);
    const auto boss = as<BossAI>(monster(name, {5, 10}));
    pass(0.1);
    boss->FightStarted = true;
    boss->_target = &hero({7.5f, 10}).object();
    boss->nextAttack = engine::infinity;
    if (const auto ghost = as<BossAI_Ghost>(boss)) ghost->circleOrbsTime = engine::infinity;
    pass(0.5);
    boss->anim->trigger(blow);
    game.frame();
    const engine::Vec2 mark = boss->get<WindUp>()->area().centre;
    pass(0.3);
    EXPECT_TRUE(boss->get<WindUp>()->isWindingUp());
    const engine::Vec2 here = boss->object().position();
    const float reach = boss->_creature->attackDistance;
    EXPECT_LT(distance(mark, here + boss->object().forward() * reach), 0.1f);
    sweep();
  }
}

TEST_F(Den, bossesWithoutAFoeFollowTheirMaster) {
  Creature& master = hero({15, 10});
  for (const char* name :
       {"Bosses/Boss_Ghost", "Bosses/Boss_Paladin", "Bosses/Boss_Slime", "Bosses/H_DeadEater",
        "Bosses/H_GiantRat", "Bosses/H_GoblinOfficer", "Bosses/H_SkeletonGiant", "Bosses/H_SunMonk",
        "Bosses/H_ZombieGuardian", "Bosses/Hero_JackKiller", "Bosses/MiniBoss_BUTCHER",
        "Bosses/MiniBoss_DARK_WIZARD", "Bosses/MiniBoss_GIANT_SPIDER"}) {
    const auto boss = as<BossAI>(monster(name, {8, 10}));
    pass(0.1);
    boss->StartFight();
    boss->_ai->canMove = false;  // as some bosses leave it after a fight
    boss->_creature->faction = master.faction;
    boss->followTarget = &master.object();
    pass(6);
    EXPECT_NEAR(boss->object().position().x, 13.6f, 0.5f) << name;
    destroy(Ref(&boss->object()));
    game.frame();
  }
}

// The ghost must leave the pillar to attack, or heroes beside it could not hit back. It comes no
// closer than necessary.
TEST_F(Den, ghostComesOutOfAPillarToStrike) {
  wall({10, 10}, {2, 2});
  const auto ghost = as<BossAI_Ghost>(monster("Bosses/Boss_Ghost", {10, 10}));
  const engine::Vec2 foe{11.5f, 10};
  pass(0.1);
  ghost->FightStarted = true;
  ghost->_target = &hero(foe).object();
  ghost->nextAttack = ghost->circleOrbsTime = engine::infinity;
  const auto place = [&] { return engine::Vec2(ghost->object().position()); };
  const auto isBehind = [&] {
    return !!engine::physics::line(foe, place(), Controller::WallsLayerMask);
  };
  for (int i = 0; i < 200 && isBehind(); ++i) game.frame();
  EXPECT_FALSE(isBehind());
  EXPECT_GT(engine::distance(foe, place()), 1.4f);
}

TEST_F(Den, chargesAndLeapsEndAtWalls) {
  wall({14.5f, 10}, {1, 4});
  const auto butcher = monster("Bosses/MiniBoss_BUTCHER", {10, 10});
  pass(3);
  butcher->setEnabled(false);
  butcher->anim->trigger("attackRun");
  for (int i = 0; i < 100 && butcher->anim->state() != "RunEnds"; ++i) game.frame();
  EXPECT_EQ(butcher->anim->state(), "RunEnds");
  destroy(Ref(&butcher->object()));

  const auto rat = monster("Bosses/H_GiantRat", {13, 10});
  pass(0.1);
  rat->setEnabled(false);
  rat->anim->trigger("AttackJump");
  game.frame();
  const float mark = rat->get<WindUp>()->area().centre.x;
  pass(0.9);
  EXPECT_NEAR(mark, rat->object().position().x + rat->_creature->attackDistance, 0.1f);
}

TEST_F(Den, bossesRockAwayFromTheBlow) {
  const auto officer = as<BossAI>(monster("Bosses/H_GoblinOfficer", {10, 10}, 90));
  pass(0.1);
  officer->setEnabled(false);
  const struct {
    engine::Vec2 from;
    const char* state;
  } blows[] = {{{10, 12}, "HurtFromBefore"},
               {{10, 8}, "HurtFromBehind"},
               {{8, 10}, "HurtFromLeft"},
               {{12, 10}, "HurtFromRight"}};
  for (const auto& [from, state] : blows) {
    Creature& attacker = hero(from);
    officer->object().angle(90);
    officer->GetDamageAnimation(&attacker.object().add<Controller>());
    game.frame();
    EXPECT_EQ(officer->anim->state(2), state);
    destroy(Ref(&attacker.object()));
    pass(0.5);
  }
}
