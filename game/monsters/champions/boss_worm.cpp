#include "game/monsters/champions/boss_worm.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/foundation/cell_at.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"

COMPONENT(BossAI_H_DirtDungWorm, archSourceTransform, wormHoleTemplate, DDW_ArchEvent)

using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

BossAI_H_DirtDungWorm::BossAI_H_DirtDungWorm() = default;

BossAI_H_DirtDungWorm::~BossAI_H_DirtDungWorm() = default;

void BossAI_H_DirtDungWorm::started() {
  beginAsHero();
  _creature->Init();
  for (const Ref<TrapSpikesTrigger>& zone : damageZones)
    if (zone) zone->damage = float(_creature->Damage());
  anim->set("FightStarted", false);
  FightStarted = false;
  if (NetConfirm())
    hideInWall();
  else
    start(hideInWallOnceBuilt());
}

// In other players' games, the worm may arrive before the floor is built.
engine::Routine BossAI_H_DirtDungWorm::hideInWallOnceBuilt() {
  while (brain::isFloorUnfinished()) co_await engine::nextFrame();
  hideInWall();
}

// Moves into the wall behind it. On players' maps, whose walls cannot be broken, it digs a hole.
void BossAI_H_DirtDungWorm::hideInWall() {
  if (!hasHall()) {
    dig();
    destoryableWallGo = wormHoleGo;
    return;
  }
  const auto floor = Generation::Instance;
  const Vec2 wall = Vec2(object().position()) - object().forward();
  if (floor) destoryableWallGo = floor->GetDestroyableWallsCache(cellAt(wall));
  if (!destoryableWallGo) return;
  // Attacks on the worm also hit the wall, so the worm falls out after enough of them.
  if (const auto wall = destoryableWallGo->get<DestroyableWall>()) wall->HP = 12;
  if (const auto front = destoryableWallGo->child("OnWall_Top")) front->setActive(false);
  dig();
}

void BossAI_H_DirtDungWorm::dig() {
  if (wormHoleTemplate)
    wormHoleGo = engine::spawn(wormHoleTemplate, {object().position(), object().angle()});
}

// Makes the worm lie outside, helpless, also if its wall was missing or destroyed before saving.
// Otherwise, the fight could never end, because a hidden worm cannot be hit.
void BossAI_H_DirtDungWorm::leaveWall() {
  if (std::exchange(liesOutside_, true)) return;
  const auto body = get<engine::CircleCollider>();
  if (wormHoleGo) {
    engine::destroy(wormHoleGo);
    _creature->HP /= 2;
    // To where its wall was. Behind worms that never had one, there may be solid rock.
    body->offset({-0.8f, 0});
  }
  mob->Armor = 0;
  body->setEnabled(true);
  anim->set("FightStarted", true);
  if (!FightStarted) anim->trigger("t_show");
}

void BossAI_H_DirtDungWorm::physicsStep() {
  if (!tickCreature()) return;
  if (!destoryableWallGo) return leaveWall();
  _target = {};  // it forgets targets that are out of reach
  CheckOtherTargets();
  if (_target && FightStarted)
    fight();
  else if (bool(_target) != FightStarted && nowSeconds() > nextChangeState)
    setShown(!FightStarted);
}

void BossAI_H_DirtDungWorm::setShown(bool isShown) {
  anim->set("FightStarted", isShown);
  anim->trigger(isShown ? "t_show" : "t_hide");
  if (isShown) {
    StartFight();
    show::shake(0.1f, 0.1f);
  }
  FightStarted = isShown;
  nextAttack = nowSeconds() + 2;
  nextChangeState = nowSeconds() + 5;
  get<engine::CircleCollider>()->setEnabled(isShown);
}

void BossAI_H_DirtDungWorm::fight() {
  const Vec2 prey = _target->position(), way = prey - Vec2(object().position());
  const float degrees = brain::angleTo(*this, prey);
  // The angle is positive to the worm's right.
  const float aside = cross(way, object().forward()) >= 0 ? degrees : -degrees;
  anim->ease("blend_signedAngle", aside, 0.1f, engine::time::step());
  if (staing == 0 || nowSeconds() <= nextAttack) return;
  const float distance = way.squaredLength(), pause = _creature->attackCD;
  if (distance < 3) {
    anim->trigger(engine::random().shareChance(0.5f) ? "t_attack1" : "t_attack2");
    nextAttack = nowSeconds() + 2 * pause;
  } else if (distance < 5.5f && degrees < 30) {
    anim->trigger("t_attackLong");
    nextAttack = nowSeconds() + 1.5f * pause;
  } else {
    anim->trigger(aside < -30  ? "t_attackDist_L"
                  : aside > 30 ? "t_attackDist_R"
                               : "t_attackDist_F");
    targetDirArch = way;
    nextAttack = nowSeconds() + pause;
  }
}

// Corrects its aim a little before shooting.
void BossAI_H_DirtDungWorm::DDW_ArchEvent() {
  if (!NetConfirm()) return;
  const Vec2 mouth = archSourceTransform->position();
  const Vec2 way = _target ? Vec2(_target->position()) - mouth : archSourceTransform->forward();
  if (std::abs(engine::turnBetween(targetDirArch.angle(), way.angle())) < 30) targetDirArch = way;
  if (targetDirArch.length() > 1) targetDirArch = targetDirArch.unit();
  const auto spit = netArrowSpawn ? CustomNetwork::Instantiate(arrowGo, mouth)
                                  : engine::spawn(arrowGo, engine::Place{mouth});
  spit->get<ArrowController>()->Init(_creature->Damage() * attackDamageMod,
                                     {.parent = _creature->faction,
                                      .direction = targetDirArch,
                                      .strAttack = true,
                                      .source = this,
                                      .stunMod = attackStunningMod});
}
