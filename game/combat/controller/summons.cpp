// Controller: summoned creatures and pets.
#include "game/combat/controller/summons.h"

#include "engine/core/random.h"
#include "engine/net/session.h"
#include "engine/physics/path.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/statistics.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"
#include "game/skills/caster.h"
#include "game/ui/companions/companion_bar.h"

using engine::as;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

template <class Part>
Ref<Part> partOf(const Ref<SceneObject>& object) {
  return object ? object->get<Part>() : nullptr;
}

// Returns a copy, summons first, because the lists may change while the caller goes through them.
template <class Part>
std::vector<Ref<Part>> companionsOf(const Controller& master) {
  std::vector<Ref<Part>> all;
  for (const auto* list : {&master.SpawnedMobs, &master.Pets})
    for (const Ref<SceneObject>& object : *list)
      if (const Ref<Part> part = partOf<Part>(object)) all.push_back(part);
  return all;
}

bool holdsKind(const std::vector<Ref<SceneObject>>& list, const Creature& wanted) {
  return std::ranges::any_of(list, [&](const Ref<SceneObject>& object) {
    const Ref<Creature> one = partOf<Creature>(object);
    return one && one->creatureID == wanted.creatureID;
  });
}

}  // namespace

// --- Summoning ---

namespace summons {

Ref<SceneObject> weakest(const Controller& master, float bound) {
  Ref<SceneObject> found = master.SpawnedMobs.empty() ? nullptr : master.SpawnedMobs.front();
  for (const Ref<SceneObject>& object : master.SpawnedMobs)
    if (const auto one = partOf<Creature>(object); one && one->alive && one->HP < bound) {
      bound = one->HP;
      found = object;
    }
  return found;
}

void dismiss(const Ref<SceneObject>& summon) {
  const Ref<Creature> creature = partOf<Creature>(summon);
  if (!creature) return;
  if (Controller::IsConnected()) return engine::net::destroy(summon);
  creature->SetDamage(creature->HP, {.ignoreDefencePersent = 100});
  // Resistances or a lucky block may have saved it.
  if (creature && creature->alive) creature->OnDie();
}

void dismissBeyond(const Controller& master, int limit) {
  const std::vector<Ref<SceneObject>> all = master.SpawnedMobs;
  for (auto i = std::ssize(all) - 1; i >= std::max(limit, 0); --i) dismiss(all[std::size_t(i)]);
}

Ref<Buff> shieldBuff(const Controller& master) {
  const auto hero = as<Character>(master._creature);
  return hero && hero->Shield ? hero->Shield->newPetsBuff : nullptr;
}

void follow(Controller& master, Mob& summon) {
  if (const auto hero = as<Character>(master._creature))
    for (const Ref<IEffect>& effect : hero->effectsForAllPets) summon.AddEffect(effect);
  if (const auto ai = summon.get<AIController>()) {
    ai->followTarget = &master.object();
    ai->firstTarget = true;
    ai->OverlapTargets(false);
  }
}

void bind(Controller& master, Mob& summon) {
  follow(master, summon);
  summon.OnDieEvent.add(&master, std::function([&master, dead = Ref<Creature>(&summon)] {
    master.OnSpawnedCreatureDied(dead);
  }));
  if (const auto pet = summon.get<MobPet>()) pet->companionType = MobPet::companionTypes::summon;
}

void enlist(Controller& master, Mob& summon) {
  master.SpawnedMobs.push_back(&summon.object());
  showInHud(&summon, summon.icon);
  master.UpdateSpawnedMobsList();
  engine::scenes::keep(&summon.object());
}

void recordSummoning(Creature& hero, Way way) {
  using Statistics = CharacterStatisticDatabase;
  if (!hero.NetConfirm()) return;
  constexpr Statistics::StatisticTypesChilds ways[] = {
      Statistics::StatisticTypesChilds::summon_skill,
      Statistics::StatisticTypesChilds::summon_items,
      Statistics::StatisticTypesChilds::summon_altarts};
  Statistics::AddValue_All_Simple(Statistics::StatisticTypes::creaturesSummoned, false);
  Statistics::AddValue_All_Simple(ways[int(way)], false);
}

void showArrival(const Mob& summon, Vec2 heardAt) {
  show::sound(heardAt, summon.DeathSound, 0.8f);
  show::effect(summon.bloodParticle, summon.object().position(), 1, summon.object().angle());
}

Ref<PetUI_container> companionBar() {
  const auto run = GameManager::Instance;
  if (run && !run->PetUI)
    run->PetUI = run->object().getInChildren<PetUI_container>(SceneObject::Inactive::Include);
  return run ? run->PetUI : nullptr;
}

void showInHud(const Ref<Creature>& companion, const Ref<engine::Picture>& icon) {
  if (const auto bar = companionBar()) bar->AddCompanion(companion, icon);
}

}  // namespace summons

// --- The lists ---

const std::vector<Ref<SceneObject>>& Controller::GetSpawnedMobs() const { return SpawnedMobs; }

const std::vector<Ref<SceneObject>>& Controller::GetPets() const { return Pets; }

std::vector<Ref<Creature>> Controller::GetRealPets() const {
  using enum MobPet::companionTypes;
  std::vector<Ref<Creature>> pets;
  for (const Ref<SceneObject>& object : Pets)
    if (const Ref<MobPet> pet = object ? object->get<MobPet>() : nullptr;
        pet && (pet->companionType == constantPet || pet->companionType == mercenary))
      pets.push_back(pet);
  return pets;
}

bool Controller::CheckSpawnedPet(Ref<SceneObject> object) const {
  const Ref<Creature> wanted = partOf<Creature>(object);
  return wanted && holdsKind(SpawnedMobs, *wanted);
}

bool Controller::ListContainsMob(const std::vector<Ref<SceneObject>>& list, const Mob& mob) {
  return holdsKind(list, mob);
}

void Controller::UpdateSpawnedMobsList() {
  for (auto* list : {&SpawnedMobs, &Pets}) {
    for (const Ref<SceneObject>& object : std::vector(*list))
      if (object && !object->isActiveInHierarchy()) engine::net::destroy(object);
    std::erase_if(*list, [](const auto& one) { return !one || !one->isActiveInHierarchy(); });
  }
  if (const auto bar = summons::companionBar()) bar->CheckComp();
  if (GameManager::Instance) GameManager::Instance->CheckPetsUiRightButton();
}

void Controller::CheckSpawnedWithSkillMobsCount(int maxMobs) {
  if (std::ssize(SpawnedMobs) >= maxMobs) summons::dismiss(summons::weakest(*this, 9999));
}

void Controller::OnSpawnedCreatureDied(Ref<Creature> _cr) {
  const Ref<Buff> gift = summons::shieldBuff(*this);
  if (!gift || gift->buffType != BuffTypes::_OnSpawnedCreatureDie_HealAndBuff) return;
  for (const Ref<SceneObject>& object : std::vector(SpawnedMobs)) {
    const Ref<Creature> other = partOf<Creature>(object);
    if (!other || other == _cr || !object->isActiveInHierarchy()) continue;
    other->AddHP(other->HP_max() / 2);
    other->AddEffect(as<Buff>(gift->_customSO));
  }
}

// --- Placing them ---

Vec2 Controller::GetPointNearby(bool maxDistance, float forwardOffset) {
  const Vec2 here = object().position();
  const Vec2 centre = maxDistance ? here + object().forward() : here;
  for (int i = 0; i < 46; ++i)
    if (const Vec2 point = centre + engine::random().inDisc() * forwardOffset;
        !ObstacleToTarget(point, true, true))
      return point;
  return here;
}

void Controller::SetSpawnedMobsPositions(bool addToUI, bool ignoreHoldingPosition) {
  UpdateSpawnedMobsList();
  const auto fetch = [&](SceneObject& companion, bool stays) {
    if (!stays) companion.position(GetPointNearby(true, 0.5f));
    if (const auto ai = companion.get<AIController>()) ai->InitPetAfterLoad();
    if (const auto creature = companion.get<Creature>(); creature && addToUI)
      summons::showInHud(creature, creature->icon);
  };
  for (const auto& summon : std::vector(SpawnedMobs.rbegin(), SpawnedMobs.rend()))
    fetch(*summon, false);
  for (const auto& object : std::vector(Pets)) {
    const Ref<MobPet> pet = object->get<MobPet>();
    fetch(*object, pet && pet->petBehaviour == PetBehaviours::Stop && !ignoreHoldingPosition);
  }
  Pets_ResetTargets();
  Pets_OverlapTargets();
}

// --- All companions ---

void Controller::Pets_ResetTargets() {
  for (const auto& ai : companionsOf<AIController>(*this)) {
    ai->_target = nullptr;
    if (!ai->_ai || !ai->_ai->hasPath()) continue;
    ai->_ai->setEnabled(false);
    ai->_ai->setEnabled(true);
    ai->_ai->destination(object().position());
  }
}

void Controller::Pets_OverlapTargets() {
  for (const auto& ai : companionsOf<AIController>(*this)) ai->OverlapTargets(false);
}

void Controller::HealPets() {
  for (const auto& pet : companionsOf<Creature>(*this)) {
    effects::endHealingBlocks(*pet);
    pet->AddHP(pet->HP_max() - pet->HP_cur());
    pet->ST_cur(pet->ST_max());
  }
}

void Controller::HealPets(float value, bool percentValue) {
  for (const auto& pet : companionsOf<Creature>(*this))
    pet->AddHP(percentValue ? pet->HP_max() * value * 0.01f : value);
}

// Later companions get the effect with the same strength, so the hero keeps a copy with that value.
void Controller::AddEffect_Pets(Ref<IEffect> effect, float customValue) {
  if (!effect) return;
  for (const auto& pet : companionsOf<Creature>(*this))
    pet->AddEffect(effect, {.customValue = customValue});
  const Ref<Character> hero = heroOf(this);
  if (!hero) return;
  const Ref<IEffect> kept = engine::clone(effect);
  kept->instance(false);  // so that each companion creates its own copy
  if (customValue != 0) kept->value(customValue);
  hero->effectsForAllPets.push_back(kept);
}

void Controller::RemoveEffect_Pets(Ref<IEffect> effect, float customValue) {
  if (!effect) return;
  for (const auto& pet : companionsOf<Creature>(*this)) pet->RemoveEffect(effect, customValue);
  const Ref<Character> hero = heroOf(this);
  if (!hero) return;
  const float value = customValue != 0 ? customValue : effect->value();
  auto& all = hero->effectsForAllPets;
  const auto kept = std::ranges::min_element(all, {}, [&](const Ref<IEffect>& one) {
    return std::pair(one->name != effect->name, std::abs(one->value() - value));
  });
  if (kept != all.end() && (*kept)->name == effect->name) all.erase(kept);
}
