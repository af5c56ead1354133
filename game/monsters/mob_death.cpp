// Mob: death and rewards.
#include "engine/net/session.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/explosion.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"
#include "game/net/creature_net_controller.h"
#include "game/ui/companions/companion_bar.h"

using engine::Ref;
using engine::SceneObject;

namespace {

void freeTargets(Mob& dead) {
  GameManager& run = *GameManager::Instance;
  for (const Ref<Character>& hero : run.playerList)
    if (hero && hero->ctrl && hero->ctrl->playerTarget == &dead) hero->ctrl->playerTarget = nullptr;
  // Runs after the loop above, so that automatic lock-on searches for a new target with the dead
  // one already released.
  for (const Ref<Character>& hero : run.Player_Local())
    if (hero->ctrl && PlayerInputManager::autoLockOn(hero->playerID())) hero->ctrl->UpdTarget();
}

void reward(Character& hero, const Mob& dead, int score) {
  // The source of the blow may be empty or no component; experience is then given without a
  // killer.
  const auto killer = as<engine::Component>(dead.damageSourceTemp);
  const auto entity = killer ? killer->get<CreatureNetController>() : Ref<CreatureNetController>();
  hero.AddXP(dead.XP_price, false, entity ? &entity->object() : nullptr, false);
  if (const auto player = as<PlayerController>(hero.ctrl)) player->AddScore(score);
}

// Players on a split screen share the score, but not the experience.
void rewardHeroes(const Mob& dead) {
  GameManager& run = *GameManager::Instance;
  const bool shared = run.PlayersSplitScreen();
  // A single named list is needed, because both reverse iterators must come from the same
  // container.
  const std::vector<Ref<Character>> heroes = run.Player_Local();
  for (auto hero = heroes.rbegin(); hero != heroes.rend(); ++hero)
    if (*hero) reward(**hero, dead, shared ? dead.mobPrice / 2 : dead.mobPrice);
}

void bleedOut(Mob& dead) {
  const engine::Vec3 here = dead.object().position();
  dead.CreateBlood(true);
  // Special particles that differ from the usual blood appear even when blood is switched off. If
  // they are the same, the setting decides.
  if (!dead.dieAltParticles && dead.IsAlivedCreature())
    show::blood(*GameManager::Instance, here, 2);
  else if (dead.dieAltParticles != dead.bloodParticle || show::showsBlood())
    show::effect(dead.dieAltParticles, here, 3);
  show::effect(dead.deadParticles, {here.x, here.y, here.z - 1}, 25);
}

void leaveMaster(Mob& dead) {
  if (dead.faction != c::Factions::Human) return;
  if (const auto bar = GameManager::Instance->PetUI) bar->OnDie(&dead);
  // The short delay lets Death finish first, so the body is already inactive when the master's
  // list is updated.
  for (const Ref<Character>& hero : GameManager::Instance->Player_Local())
    if (const auto master = hero->ctrl)
      master->later("UpdateSpawnedMobsList", 0.1,
                    [master = master.get()] { master->UpdateSpawnedMobsList(); });
}

// Destroys shared children, such as arrows in its body, for all players. Last ones first.
void destroySharedBelow(const SceneObject& parent) {
  // Works on a copy, because detaching a child changes the parent's own list during the loop.
  const std::vector<Ref<SceneObject>> children(parent.children().rbegin(),
                                               parent.children().rend());
  for (const Ref<SceneObject>& child : children) {
    // Goes deeper before testing the child, so shared objects below an unshared one are found too,
    // and nested ones go before their parent.
    destroySharedBelow(*child);
    if (!engine::net::isShared(*child)) continue;
    child->setParent({});
    engine::net::destroy(child);
  }
}

}  // namespace

// Rewards, loot and effects come first, while the body is still active and in place; deactivating
// and destroying it come last.
void Mob::Death() {
  const Ref<GameManager> run = GameManager::Instance;
  if (!run) return;
  freeTargets(*this);
  rewardHeroes(*this);
  run->CreateLoot(dropedGo, Ref(this), false);
  bleedOut(*this);
  leaveMaster(*this);
  const auto boss = mobPriority >= MobPriority::miniBoss ? get<BossAI>() : Ref<BossAI>();
  if (boss) {
    boss->OnDeath();
    show::sound(object().position(), DeathSound, deathSFX_volume);
  } else {
    // Read before the controller's OnDeath, so the remains get the side the monster had when it
    // died.
    const c::Factions side = faction;
    if (const auto ai = get<AIController>()) ai->OnDeath();
    leaveRemains(*this, side);
  }
  // The exchange sets the mark and tests the old value in one step, so a repeated death is not
  // counted twice for the floor.
  if (!std::exchange(wasCheckedInGM, true)) run->CheckMobsOnFloor(&object(), !uncheckInGM, false);
  if (!Controller::IsConnected()) return object().setActive(false);
  if (object().childCount() > 0) destroySharedBelow(*object().child(0));
  object().setActive(false);
  // Only the game that decides over this object destroys it; the others just hide their copy.
  if (!engine::net::decides(object())) return;
  engine::destroy(Ref(&object()), 0.15);  // the other games must get its death first
}

engine::Routine Mob::KillDelay(float time) {
  co_await engine::seconds(time);
  // Every protection is lifted first, otherwise the damage below might not kill the summon.
  if (const auto ai = get<AIController>())
    ai->RemoveAdditionalBehavior(ADDITIONAL_BEHAVIORS::IMMORTAL);
  Immortal = false;
  alive = true;
  if (auto* companion = dynamic_cast<MobPet*>(this)) companion->StopPetsImmortal();
  // Taken before the damage, because dying deactivates the object and may already schedule its
  // destruction.
  const Ref<SceneObject> body = &object();
  SetDamage(5 * HP_max(), {.ignoreShield = true, .ignoreDefencePersent = 100});
  // Forces the death if the damage did not bring it about.
  if (alive) OnDie();
  destroy(body);
}

// Shows the last picture for which it still has enough health.
void Mob::OnGetDamage() {
  const auto body = heroSprite();
  if (!body) return;
  // The search runs from the back, so entries must rise in health share. With 0.2, 0.5 and 1 and
  // 120 of 200 health, 1 fails and 0.5 is shown. If none fits, the picture stays.
  const auto fits = [this](const CustomSprite& s) { return s.hpValue * HP_max() <= HP; };
  const auto look = std::find_if(customSprites.rbegin(), customSprites.rend(), fits);
  if (look != customSprites.rend()) body->picture = look->sprite;
}

void Mob::AddToGM_RPC() {
  // The call may come before the manager has registered itself, so the scene is searched as a
  // fallback.
  const auto run = GameManager::Instance ? GameManager::Instance : engine::findFirst<GameManager>();
  if (run) run->AddMob(get<AIController>(), false);
}
