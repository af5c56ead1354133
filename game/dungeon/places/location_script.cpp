#include "game/dungeon/places/location_script.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/places/veiled_chest.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/object_memory.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"

COMPONENT(LocationManager, secretChest, sfx_secretChestSpawn, secretChestType, secretChestVeil,
          autoFindGates, SpawnSecretChest, CheckFindGates)
COMPONENT(LocationManager_BonusChest)
COMPONENT(LocationManager_ArenaTestinghall, defaultPositions, playerIndex, InitialitePlayerIndex,
          OnTriggerEvent_ChangePlayerToAngry, OnTriggerEvent_ChangePlayerToFriendly)
COMPONENT(ScriptManager, allNPCs)
COMPONENT(TriggerEvent, ScriptObj, Event, once, SendObject, mustBeAlive)

using engine::Ref;
using engine::SceneObject;

engine::Ref<ScriptManager> ScriptManager::Instance;

// --- The secret chest and the way out ---

static bool wasWon() {
  const auto memory = engine::findFirst<TempSavingManager>();
  return memory && memory->wasWon;
}

// Hides the chest before it has started. Otherwise, other players would see it and could break it.
void LocationManager::created() {
  if (!secretChest || secretChest->isTemplate() || wasWon()) return;
  if (secretChestType == SecretChestTypes::InDeadEnd) return veilChest();
  secretChest->setActive(false);
}

// Replaces the last chest that was put into a dead end. A saved floor already has the veil.
void LocationManager::veilChest() {
  if (secretChest->get<VeiledChest>()) return;
  const auto chest = secretChest;
  engine::spawn(secretChestVeil, {chest->position()});  // also sets `secretChest`
  engine::destroy(chest);
}

engine::Routine LocationManager::hideSecretChest() {
  CheckFindGates();
  co_await engine::nextFrame();
  if (!secretChest || secretChestType == SecretChestTypes::InDeadEnd) co_return;
  if (wasWon()) {
    secretChest = {};  // it stays where it appeared, unless it was broken
    co_return;
  }
  if (secretChestType == SecretChestTypes::NearPlayer) secretChest = engine::spawn(secretChest);
  secretChest->setActive(false);
}

void LocationManager::SpawnSecretChest() {
  // Cleared first, because `FloorCleared` can call this again.
  auto chest = std::exchange(secretChest, {});
  if (!chest) return;
  if (!GameManager::Instance->autoClearFloor) GameManager::Instance->FloorCleared();
  if (const auto veil = chest->get<VeiledChest>()) chest = veil->unveil();
  if (const auto hero = GameManager::localHero();  // the same place for all players
      hero && secretChestType == SecretChestTypes::NearPlayer)
    chest->position(hero->ctrl->GetPointNearby(false, 3));
  const auto memory = engine::findFirst<TempSavingManager>();
  if (memory && secretChestType == SecretChestTypes::NearPlayer) memory->rewards.push_back(chest);
  chest->setActive(true);
  if (CameraController::Instance)
    CameraController::Instance->ShowPoint(chest->position(), 0.5f, 0.8f);
  show::menuSound(sfx_secretChestSpawn);
}

void LocationManager::CheckFindGates() {
  if (autoFindGates) start(findGates());
}

// If a place has no gate, this adds one, so that nobody is locked in.
engine::Routine LocationManager::findGates() {
  co_await engine::nextFrame();
  const auto generator = GenerationManager::Instance->GEN;
  if (const auto gate = engine::findFirst<UO_Move_to_Location>()) {
    generator->stairsOnThisFloor = &gate->object();
    co_return;
  }
  co_await engine::seconds(1);
  // At the heroes' position, who have just arrived.
  generator->stairsOnThisFloor =
      engine::spawn(generator->stairs, {GameManager::localHero()->object().position()});
}

engine::Routine LocationManager_BonusChest::prepare() {
  co_await hideSecretChest();
  if (GameManager::Instance)
    GameManager::Instance->OnFloorCleared.add(this, &LocationManager::SpawnSecretChest);
}

// --- The hall for tests of strength ---

void LocationManager_ArenaTestinghall::OnPlayerInstanced(engine::Ref<engine::SceneObject> hero) {
  if (playerIndex == -1) InitialitePlayerIndex();
  hero->position(defaultPositions.at(std::size_t(playerIndex)));
}

void LocationManager_ArenaTestinghall::InitialitePlayerIndex() {
  playerIndex = engine::random().range(0, int(defaultPositions.size()));
}

// --- Places with people ---

void ScriptManager::NpcsFactionUpdate(c::Factions newFaction) {
  for (const engine::Ref<NPC>& npc : allNPCs)
    if (npc) npc->faction = newFaction;
}

void ScriptManager::NpcsFactionUpdate(c::Factions newFaction, bool newFightState) {
  for (const engine::Ref<NPC>& npc : allNPCs) {
    if (!npc || !npc->alive || !npc->object().isActiveInHierarchy()) continue;
    const bool owed = npc->atFight || npc->HasUnresolvedStolenLoot();
    npc->faction = newFaction;
    npc->UpdateAtFightState(newFightState);
    if (newFightState) {
      npc->DisableAlert();
      continue;
    }
    const auto ai = npc->get<AIController>();
    if (owed && ai) ai->NpcStopFight();
    npc->RefreshDialogueNodes();
  }
}

void TriggerEvent::triggerEntered(engine::Collider& other) {
  if (other.object().tag != "Player") return;
  if (const auto hero = other.get<Creature>(); mustBeAlive && !(hero && hero->alive)) return;
  const Ref<SceneObject> own = &object();  // the operation may destroy it
  const bool hides = once;
  if (ScriptObj)
    ScriptObj->object().send(Event, SendObject ? other.object().name : engine::Argument());
  if (hides && own) own->setActive(false);
}
