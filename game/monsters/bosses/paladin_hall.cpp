// BossAI_Paladin: waiting in his hall, and closing it behind the heroes.
#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/places/location_script.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/usables/doors.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/music.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/bosses/boss_paladin.h"
#include "game/monsters/bosses/paladin_hammer.h"
#include "game/monsters/mob.h"
#include "game/net/creature_net_controller.h"

using engine::Ref;
using engine::Vec2;

static constexpr const char* killCounter = "PaladinBoss";  // stores his level
static constexpr float introSeconds = 1.5f;

void BossAI_Paladin::showBar(bool isShown) {
  UpdateStatsUI();  // sets hp1
  if (hp1) hp1->object().parent()->setActive(isShown);
}

// --- He waits ---

void BossAI_Paladin::started() { start(wait()); }

engine::Routine BossAI_Paladin::wait() {
  mob = get<Mob>();
  showBar(false);
  _creature->lockAsTarget = false;
  levelFromVictories(killCounter, 1, 1);
  while (!hasHero()) co_await engine::nextPhysicsStep();

  growWithVictories();
  showSecondHands(false);
  anim->set("animSpeed", animSpeed);
  if (!hasHall()) {
    _creature->lockAsTarget = isStirred_ = true;
    anim->trigger("Init");
    StartFight();
    co_return;
  }
  _creature->HP_reg(30);
  if (const auto cameras = CameraController::Instance) {
    cameras->useBossArenaOffset = false;
    if (const auto hall = GenerationManager::Instance)
      cameras->HardUpdatePosition(hall->customCharacterPosition);
  }
}

// For games that do not control the boss, including those that join late.
void BossAI_Paladin::followOwner() {
  if (anim->state() == "Grows")
    secondPhase = true;
  else if (secondPhase && SecondHandRight->colour.a < 0.8f)
    showSecondHands(true);
  const auto net = get<CreatureNetController>();
  if (isStirred_ || !hasHero() || !net->isAttached() || !net->state().MobStats.lockAsTarget())
    return;
  isStirred_ = true;
  faceHeroes();
}

// Starts the fight if he is hit from far away.
void BossAI_Paladin::wakeUp() {
  if (triggerEvent) triggerEvent->object().setActive(false);
  placeHeroes(true);
  InitBoss();
}

// Places heroes in front of him, where he can see them.
void BossAI_Paladin::placeHeroes(bool wherever) {
  constexpr float before = 5.5f;
  const Vec2 place = Vec2(object().position()) - Vec2{0, before};
  for (int player = 0; player < 2; ++player)
    if (const auto hero = GameManager::localHero(player);
        hero && (wherever || hero->object().position().y < place.y))
      hero->object().position(place - Vec2{float(player), 0});
}

// --- He begins ---

void BossAI_Paladin::InitBoss() {
  if (!std::exchange(isStirred_, true)) start(InitBossRoutine());
}

void BossAI_Paladin::lockHall() {
  if (doorEnter->opened) doorEnter->OnUse();
  for (const auto& door : {doorEnter, doorExit}) door->ChangeNeedKeyState(true);
}

// Called in all games, so that no hero is locked out.
void BossAI_Paladin::faceHeroes() {
  if (const auto cameras = CameraController::Instance) cameras->useBossArenaOffset = true;
  start(CameraClampRoutine());
  showBar(true);
  _creature->lockAsTarget = true;
  placeHeroes(false);
  for (const auto& hero : GameManager::Instance->Player_Local()) hero->ctrl->playerTarget = mob;
  FloorMessages::ShowMessage(_creature->creatureLocalizedName.text() + "\n",
                             GameManager::Instance->ShowFloorNameSound, 2.2f);
  later("music", introSeconds, [this] {
    if (const auto music = MusicController::Instance; music && _creature->alive)
      music->ChangeState(MusicController::MUSIC_STATE::BOSS);
  });
}

engine::Routine BossAI_Paladin::InitBossRoutine() {
  _creature->HP_reg(0);
  anim->trigger("Init");
  showSecondHands(false);
  anim->set("animSpeed", animSpeed);
  lockHall();
  faceHeroes();

  GameManager& run = *GameManager::Instance;
  // Only for the start, as he looks for other targets himself.
  targetPC = GameManager::localHero()->get<PlayerController>();
  ActivateSpawners(false);
  StartFight();
  for (const Ref<Character>& one : run.playerList) {
    if (!one || !one->alive) continue;
    if (const auto player = one->get<PlayerController>()) {
      player->StopAllSkills(false, true);
      one->GetDamageState();
      player->SetSpawnedMobsPositions(false, false);
    }
    one->RemoveEffect(BuffTypes::TeleportPoint);
  }
  UpdateStatsUI();
  co_await engine::seconds(introSeconds);

  if (!targetPC) co_return;
  targetPC->Staing(1);
  _target = &targetPC->object();
}

engine::Routine BossAI_Paladin::CameraClampRoutine() {
  const auto hall = GenerationManager::Instance;  // its bounds limit the cameras
  while (hall && hall->minPosition.y < 8.8f) {
    hall->minPosition = {0, hall->minPosition.y + 10 * engine::time::delta()};
    co_await engine::nextGameFrame();
  }
}

// --- He falls ---

void BossAI_Paladin::defeated() {
  recordVictory(killCounter, "boss_paladin", {keys::waterDung, keys::ruins});
  if (HummerGo) HummerGo->object().setActive(false);
  if (const auto hall = GenerationManager::Instance; hall && hasHall())
    hall->minPosition = {0, 8.5f};
}
