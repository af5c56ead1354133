/*
 * Runs the fight that begins when a hero uses a cursed altar. OnUse starts ActivateEventRoutine,
 * which takes one wave from each container, lets send() call its monsters and waits until they are
 * beaten. The list spawnedMobs links the two: callMonster fills it and isBeaten empties it. After
 * the last wave come experience and loot, and DisableCurse removes the component. Two smaller
 * add-ons change the title, sounds or particles of the object they belong to.
 */
#include "game/dungeon/usables/cursed_altar.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/layers.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"

RECORD(MonsterWave, locations, minFloor, maxFloor, mobs, summonAsShadows, minMobsCount,
       maxMobsCount, minSpawnDelay, maxSpawnDelay)
RECORD(MonsterWavesContainer, waves)
COMPONENT(UO_Component_CursedAltar, minFloor, enableChance, template_curseEffect,
          showNotificationOnFinish, faction, uncheckInGM, monsterWavesContainer, maxWaves,
          spawnRangeMin, spawnRangeMax, template_onSpawnMob, template_activateOnWaveSpawn,
          template_activateOnFinish, template_isActivated, sfx_onWaveStart, sfx_onSpawnCreature,
          sfx_onFinish, dropOnClear)
COMPONENT(UO_Component_RenameConditions, components, customTitle, customSFX_onEnter,
          customSFX_onEnterDelay)
COMPONENT(UO_Component_ReplaceContainerElements, custom_DestroyedParticles2, custom_DestroyedSFX)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Curse = UO_Component_CursedAltar;

namespace {

constexpr double effectSeconds = 2;

Ref<SceneObject> attach(const Ref<SceneObject>& model, const Curse& curse) {
  return model ? engine::spawn(model, Ref(&curse.object())) : nullptr;
}

engine::Routine stepsUntil(double time) {
  while (engine::time::now() < time) co_await engine::nextPhysicsStep();
}

void callMonster(Curse& curse, const MonsterWave& wave) {
  float angle = 0;
  const Vec2 at = curse.GetPointNearby(angle);
  // spawnedMod is set along with the local, as send() reads it to decide whether to wait before
  // the next monster.
  const Ref<Mob> mob = curse.spawnedMod =
      engine::spawn(engine::random().pick(wave.mobs), {at, angle});
  const auto ai = mob->get<AIController>();
  // A monster with normalLvl 2 on floor 5 gets level 7.
  mob->lvl = mob->normalLvl + GameManager::Instance->curDungLvl;
  GameManager::Instance->RemoveMob(ai);  // may already count as one that must die
  mob->uncheckInGM = curse.uncheckInGM;
  // Shadows are not added to the GameManager again, but they still join spawnedMobs, so the wave
  // lasts until they are gone too.
  if (wave.summonAsShadows)
    mob->SetAsShadow(mob, false, engine::random().range(15.f, 30.f));
  else
    GameManager::Instance->AddMob(ai, true);
  mob->faction = curse.faction;
  if (curse.tempPlayerCharacter) ai->_target = &curse.tempPlayerCharacter->object();
  curse.spawnedMobs.push_back(mob);
  show::effect(curse.template_onSpawnMob, at, effectSeconds);
  show::sound(at, curse.sfx_onSpawnCreature);
}

// Drops monsters that are gone or inactive while it checks, so the next wave starts with an empty
// list. A wave that called nobody is beaten at once.
bool isBeaten(std::vector<Ref<Mob>>& wave) {
  std::erase_if(wave, [](const auto& mob) { return !mob || !mob->object().isActiveInHierarchy(); });
  return wave.empty();
}

void celebrate(const Curse& curse) {
  GameManager& run = *GameManager::Instance;
  // Each local hero gets 40 points per floor level, for example 200 on floor 5.
  for (const Ref<Character>& hero : run.Player_Local())
    hero->AddXP(run.curDungLvl * 40, false, {}, true);
  show::shake(0.15f, 0.1f);
  show::effect(curse.template_activateOnFinish, curse.object().position(), effectSeconds);
  if (curse.showNotificationOnFinish)
    show::notice(engine::texts::upper(engine::texts::translate("Quests/Messages/AltarCleared")),
                 {0, 1, 1, 1}, curse.sfx_onFinish, 1);
}

void spillReward(const Curse& curse) {
  const auto model = curse.GetChestDrop();
  if (!model) return;
  // This chest exists only to roll the loot. It is hidden first, and its items are moved out of
  // `droped` before it is destroyed, so they no longer belong to it.
  const Ref<Container> chest = engine::spawn(model, {curse.object().position()});
  chest->object().setActive(false);
  chest->GenerateLoot();
  GameManager::Instance->CreateLoot(std::exchange(chest->droped, {}), Ref(&curse.object()), true);
  engine::destroy(Ref(&chest->object()));
}

}  // namespace

// --- Waves ---

const MonsterWave* MonsterWavesContainer::GetWave(int currentFloor, Locations place) const {
  std::vector<const MonsterWave*> local, common;
  for (const MonsterWave& wave : waves) {
    // Both limits are inclusive: a wave from 4 to 8 fits floors 4 and 8.
    if (wave.minFloor > currentFloor || (wave.maxFloor != -1 && currentFloor > wave.maxFloor))
      continue;
    if (wave.locations.empty()) common.push_back(&wave);
    if (contains(wave.locations, place)) local.push_back(&wave);
  }
  // One wave that names this place is enough to shut out those without a place.
  const auto& fitting = local.empty() ? common : local;
  return fitting.empty() ? nullptr : engine::random().pick(fitting);
}

// Takes 30% below level 30, 65% below 70 and 100% from there on, rounded up and never under 3. A
// roll of 10 gives 3 at level 20, 7 at level 50 and 10 at level 70.
int waveSize(int rolled, int heroLevel) {
  const int percent = heroLevel < 30 ? 30 : heroLevel < 70 ? 65 : 100;
  return std::max((rolled * percent + 99) / 100, 3);
}

// --- The curse ---

bool Curse::EnableChance() {
  // The chance is rolled last, so online games and floors above minFloor use up no random number.
  return !GameManager::isOnline() && FileBasedPrefs::GetInt(keys::curDeep, 1) >= minFloor &&
         engine::random().shareChance(enableChance);
}

void Curse::Initialize() {
  if (!disabled) go_curseEffect = attach(template_curseEffect, *this);
}

void Curse::OnUse(Ref<Character> hero) {
  // Only the first use starts the fight; a second routine would share spawnedMobs and maxWaves
  // with it.
  if (std::exchange(activated, true)) return;
  tempPlayerCharacter = hero;
  start(ActivateEventRoutine());
}

engine::Routine Curse::ActivateEventRoutine() {
  go_activateOnWaveSpawn = attach(template_activateOnWaveSpawn, *this);
  const auto marker = attach(template_isActivated, *this);
  show::shake(0.15f, 0.2f);
  for (int i = 0; i < int(monsterWavesContainer.size()); ++i) {
    currentWaveIndex = i;
    const GameManager& run = *GameManager::Instance;
    const MonsterWave* wave =
        monsterWavesContainer[std::size_t(i)].GetWave(run.curDungLvl, run.location);
    if (go_activateOnWaveSpawn) go_activateOnWaveSpawn->setActive(true);
    show::menuSound(sfx_onWaveStart);
    if (wave) {
      // Only containers with a fitting wave use up maxWaves. With 3 allowed and four that fit, the
      // fourth ends the loop; one without a fit is passed over.
      if (maxWaves <= 0) break;
      --maxWaves;
      co_await send(*wave);
    }
    // Checked only after send() has called the whole wave, so killing early monsters quickly can't
    // end it too soon.
    do co_await engine::nextPhysicsStep();
    while (!isBeaten(spawnedMobs));
  }
  celebrate(*this);
  engine::destroy(marker);
  engine::destroy(go_activateOnWaveSpawn);  // still there if the last wave did not come
  spillReward(*this);
  // Has to be last, as it destroys the component whose members this routine uses.
  DisableCurse();
}

// Takes the wave by value, so the routine keeps its own copy through all its waits.
engine::Routine Curse::send(MonsterWave wave) {
  co_await stepsUntil(engine::time::now() + 0.1);
  const int rolled = engine::random().rangeInclusive(wave.minMobsCount, wave.maxMobsCount);
  const int count =
      tempPlayerCharacter ? waveSize(rolled, tempPlayerCharacter->realLvl) : std::max(rolled, 3);
  for (int k = 0; k < count && !wave.mobs.empty(); ++k) {
    double next = engine::time::now() + 0.1;
    // Each monster has a gap of 0.1 seconds; the last one, and 40% of the others, get a random
    // delay on top. With the default delays that makes 0.1 to 1.1 seconds.
    if (k == count - 1 || engine::random().shareChance(0.4f))
      next += engine::random().range(wave.minSpawnDelay, wave.maxSpawnDelay);
    // Null before the first monster of the fight, which therefore comes without this gap.
    if (spawnedMod) co_await stepsUntil(next);
    callMonster(*this, wave);
  }
  if (go_activateOnWaveSpawn) go_activateOnWaveSpawn->setActive(false);
}

// Tries up to 46 random points and takes the first whose ray from the altar meets no wall. If all
// fail, the monster appears on the altar itself with angle 0. `rotation` is set in both cases.
Vec2 Curse::GetPointNearby(float& rotation) const {
  const Vec2 altar = object().position();
  const auto walls = engine::LayerMask::of({engine::layers::number("Walls")});
  for (int attempt = 0; attempt < 46; ++attempt) {
    const Vec2 direction = engine::random().inDisc();
    const float distance = engine::random().range(spawnRangeMin, spawnRangeMax);
    if (engine::physics::ray(altar, direction.unit(), distance, walls)) continue;
    rotation = direction.angle();
    return altar + direction * distance;
  }
  rotation = 0;
  return altar;
}

Ref<Container> Curse::GetChestDrop() const {
  // Works on a copy, so dropOnClear keeps its entries. Those without an object or a Container are
  // dropped first, as bestOf could otherwise choose one that holds no loot.
  auto chests = dropOnClear;
  std::erase_if(chests, [](const ObjFloorReqHolder& entry) {
    return !entry.obj || !entry.obj->get<Container>();
  });
  const auto best = bestOf(chests);
  return best ? best->get<Container>() : nullptr;
}

void Curse::DisableCurse() {
  // Keeps a later Initialize from attaching the curse effect again.
  disabled = true;
  engine::destroy(go_curseEffect);
  engine::destroy(Ref<engine::Component>(this));
}

// --- Other add-ons ---

void UO_Component_RenameConditions::Initialize() {
  UsableObject& host = *get<UsableObject>();
  engine::LocalText& title = host._IUO->titleLocalized;
  if (std::ranges::any_of(components, [](const auto& part) { return bool(part); })) {
    if (std::exchange(inited, true)) return;
    // A term that is already set is kept; otherwise the title's present one is saved before
    // customTitle replaces it.
    if (originalTitleTerm.empty()) originalTitleTerm = title.term;
    title = customTitle;
    originalSFX_onEnter = std::exchange(host.SFX_OnAreaEnter, customSFX_onEnter);
    originalSFX_onEnterDelay = std::exchange(host.sfx_onEnter_timeout, customSFX_onEnterDelay);
    return;
  }
  if (inited) {
    if (!originalTitleTerm.empty()) title.term = originalTitleTerm;
    host.SFX_OnAreaEnter = originalSFX_onEnter;
    host.sfx_onEnter_timeout = originalSFX_onEnterDelay;
  }
  engine::destroy(Ref<engine::Component>(this));
}

bool UO_Component_RenameConditions::Condition() {
  // The check serves as a regular chance to notice that the components are gone. It never forbids
  // a use.
  Initialize();
  return true;
}

void UO_Component_ReplaceContainerElements::OnUse(Ref<Character>) {
  const auto container = get<Container>();
  if (!container) return;
  // An empty custom value leaves the container's own particles or sounds in place.
  if (custom_DestroyedParticles2) container->DestroyedParticles2 = custom_DestroyedParticles2;
  if (!custom_DestroyedSFX.empty()) container->DestroySoundsArray = custom_DestroyedSFX;
}
