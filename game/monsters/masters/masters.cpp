#include "game/monsters/masters/masters.h"

#include "engine/scene/scene.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/music.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"

void masters::engageHero(BossAI& boss) {
  if (!BossAI::hasHall()) return boss.StartFight();  // there is no door to start it
  const auto hero = GameManager::localHero();        // for the start; later he chooses himself
  boss.targetPC = hero ? hero->get<PlayerController>() : engine::findFirst<PlayerController>();
  for (const auto& player : engine::findAll<PlayerController>())
    if (player->_creature->NetConfirm()) player->playerTarget = boss.mob;
  if (const auto music = MusicController::Instance)
    music->ChangeState(MusicController::MUSIC_STATE::BOSS);
}

void masters::shoot(BossAI& boss, const Shot& shot) {
  if (!boss.NetConfirm()) return;  // the owner's game shoots for all
  const auto made = blow::makeProjectile(boss.arrowGo, shot.at);
  const auto arrow = made ? made->get<ArrowController>() : nullptr;
  if (!arrow) return;
  if (shot.speed > 0) arrow->speedMod = shot.speed;
  made->localScale(made->localScale() * shot.scale);
  ArrowLaunch launch{.parent = boss._creature->faction, .direction = shot.way};
  if (shot.isCredited) launch.source = &boss;
  arrow->Init(shot.damage, launch);
  arrow->followTarget = boss._target;
}
