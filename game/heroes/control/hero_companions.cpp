// PlayerController: the hero's companions.
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/layers.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/pets_db.h"
#include "game/combat/controller/summons.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/companion.h"
#include "game/monsters/saveable.h"
#include "game/net/custom_network.h"
#include "game/net/scene_copies.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/hud/minimap.h"

using engine::Ref;
using engine::SceneObject;
using CompanionTypes = MobPet::companionTypes;

// --- The hero's own companion ---

namespace {

// Returns the companions chosen for the current hero.
std::vector<Pets> chosenKinds() {
  const std::string heroClass = std::to_string(classOfLeader());
  const std::string chosen = FileBasedPrefs::GetString("pet" + heroClass, "");
  const Ref<PetsDB> registry = PetsDB::Instance();
  std::vector<Pets> kinds;
  for (int i = 0; registry && i < int(registry->AllPets.size()); ++i)
    if (registry->GetPet(Pets(i))->get<Creature>()->creatureID + heroClass == chosen)
      kinds.push_back(Pets(i));
  return kinds;
}

Ref<MobPet> companionOfKind(const std::vector<Ref<SceneObject>>& companions, Pets kind) {
  const std::string id = engine::enumName(kind);
  for (const Ref<SceneObject>& object : companions)
    if (const auto pet = object ? object->get<MobPet>() : nullptr; pet && pet->creatureID == id)
      return pet;
  return {};
}

Ref<MobPet> ownCompanion(const std::vector<Ref<SceneObject>>& companions) {
  if (companions.empty()) return {};
  for (const Pets kind : chosenKinds())
    if (const auto pet = companionOfKind(companions, kind)) return pet;
  return {};
}

PetBehaviours lastOrder(Pets kind) {
  const int order = FileBasedPrefs::GetInt(
      keys::constantPetBehTemp + std::to_string(classOfLeader()) + "_" + engine::enumName(kind), 0);
  return PetBehaviours(std::clamp(order, 0, int(PetBehaviours::Angry)));
}

}  // namespace

void PlayerController::LoadPets() {
  // On a split screen, only the first player's hero has a companion.
  if (KeyBinding::isSplitScreen() && playerID() > 0) return;
  const std::vector<::Pets> chosen = chosenKinds();
  if (!chosen.empty()) {
    const ::Pets kind = chosen.front();
    if (const auto present = companionOfKind(Pets, kind))
      return present->ChangeRessurectionCounter(0);
    try {
      BringPet(kind);
    } catch (const std::exception& e) {
      return engine::log::warning(std::string("The companion stays away: ") + e.what(), this);
    }
  }
  if (GameManager::Instance) GameManager::Instance->CheckPetsUiRightButton();
}

void PlayerController::BringPet(::Pets kind) {
  const Ref<SceneObject> object = PetsDB::Instance()->InstantiatePet(kind);
  // LoadPet reads the skills that the companion has learnt for its master's class.
  if (const auto pet = object->get<MobPet>()) pet->petMaster = Hero();
  PetsDB::Instance()->LoadPet(kind);
  if (GameManager::isOnline() && !engine::net::isShared(*object)) sharing::attach(*object);
  object->setActive(true);
  if (const auto pet = object->get<MobPet>()) {
    pet->companionType = CompanionTypes::constantPet;
    pet->mobPrice = 0;  // otherwise, its death would count as a kill
    // Only applies to the companion in the save, which has used up these lives.
    if (_creature)
      pet->ChangeRessurectionCounter(std::exchange(_creature->checkPetTempResCounter, 0));
    pet->ChangeBegaviour(lastOrder(kind), true);
  }
  AddPet(object, false, true);
  const auto pet = object->get<MobPet>();
  if (pet && pet->petBehaviour == PetBehaviours::Stop && GameManager::Instance)
    object->position(GameManager::Instance->GetPositionAround(this->object().position(), 1, 3, 0));
}

bool PlayerController::HasOwnPet() const { return bool(ownCompanion(Pets)); }

int PlayerController::GetPetResCount() const {
  const auto pet = ownCompanion(Pets);
  return pet ? pet->ressurectionCounter : 0;
}

// --- Joining and leaving ---

void PlayerController::AddPet(Ref<SceneObject> pet, bool temporary, bool placeNearHero) {
  const auto mob = pet->get<Mob>();
  Pets.push_back(pet);
  summons::follow(*this, *mob);
  if (temporary) return;
  summons::showInHud(mob, mob->icon);
  pet->setParent({});
  engine::scenes::keep(pet);
  if (placeNearHero) pet->position(GetPointNearby(true, 0.5f));
  if (Hero()) Hero()->AddCompanionPassiveSkillBonuses(mob);
  if (GameManager::Instance) GameManager::Instance->CheckPetsUiRightButton();
}

void PlayerController::RemovePet(::Pets kind) {
  for (const Ref<SceneObject>& object : std::vector(Pets)) {
    const auto pet = object ? object->get<MobPet>() : nullptr;
    if (!pet || pet->petType != kind) continue;
    std::erase(Pets, object);
    if (const auto bar = summons::companionBar()) bar->OnDie(pet);
    return engine::destroy(object);
  }
}

void PlayerController::SetPetAsEnemy(Ref<Creature> pet) {
  const Ref<SceneObject> object = &pet->object();
  pet->faction = c::Factions::Demons;
  object->layer = engine::layers::number("Mobs");
  if (const auto ai = object->get<AIController>()) {
    if (ai->trigger) ai->trigger->faction = pet->faction;
    ai->followTarget = nullptr;
    ai->_target = &this->object();
    ai->OverlapTargets(false);
    if (GameManager::Instance) GameManager::Instance->AddMob(ai, true);
  }
  if (const auto saved = object->get<SavingObject>()) saved->active = false;
  std::erase(Pets, object);
  UpdateSpawnedMobsList();
  engine::scenes::move(object, engine::scenes::active());
}

// --- Undead raised by the weapon ---

namespace {

void strikeDown(Creature& skeleton) {
  skeleton.SetDamage(skeleton.HP_max(), {.ignoreShield = true, .ignoreDefencePersent = 100});
}

// Returns the skeleton that is the weakest compared to the monster just killed.
std::size_t skeletonToReplace(const std::vector<Ref<SceneObject>>& skeletons, const Mob& model,
                              const Mob& slain) {
  std::size_t chosen = 0;
  int lowest = slain.lvl;
  for (std::size_t i = 0; i < skeletons.size(); ++i)
    if (const auto one = skeletons[i]->get<Mob>();
        one && one->lvl < lowest && one->normalLvl <= model.normalLvl) {
      chosen = i;
      lowest = one->lvl;
    }
  return chosen;
}

void markAsRaised(Mob& skeleton) {
  constexpr engine::Colour greenish{0.65f, 1, 0.88f, 1}, cyan{0, 1, 1, 1};
  skeleton.GetCustomBodySprites();
  for (const Ref<engine::Sprite>& sprite : skeleton.customBodySprites)
    if (sprite) sprite->colour = greenish;
  if (const auto marker = skeleton.get<MinimapTarget>()) {
    marker->customColor = cyan;
    marker->UpdateIcon();
  }
}

}  // namespace

void PlayerController::AddPetResSkeleton(Ref<SceneObject> skeletonTemplate, Ref<Mob> slain) {
  if (!skeletonTemplate || !slain) return;
  const int intelligence = Hero()->Att_Intelegence();
  std::erase_if(RessurectedSkeletons,
                [](const auto& one) { return !one || !one->isActiveInHierarchy(); });
  if (std::ssize(RessurectedSkeletons) > intelligence / 7) {
    const std::size_t index =
        skeletonToReplace(RessurectedSkeletons, *skeletonTemplate->get<Mob>(), *slain);
    const Ref<SceneObject> victim = RessurectedSkeletons[index];
    std::erase(Pets, victim);
    std::erase(RessurectedSkeletons, victim);
    if (const auto creature = victim->get<Creature>()) strikeDown(*creature);
  }

  const Ref<SceneObject> object = CustomNetwork::Instantiate(
      skeletonTemplate, slain->object().position(), slain->object().angle());
  if (const auto mob = object->get<Mob>()) {
    mob->mobPrice = mob->XP_price = 0;
    mob->uncheckInGM = true;
    mob->lvl = std::max(slain->lvl / 2, intelligence);
    mob->mobPriority = slain->mobPriority;
    mob->upper = slain->upper;
    mob->faction = _creature->faction;
    object->layer = engine::layers::number("Pets");
    if (const auto assets = AssetsContainerManager::Instance();
        assets && assets->particles_blood_shadows)
      mob->cachedBloodParticle =
          engine::spawn(assets->particles_blood_shadows, engine::Place{this->object().position()});
    mob->Init();
    mob->UseUppers();
    if (const auto saved = object->get<SavingObject>()) saved->active = false;
    markAsRaised(*mob);
    if (const auto pet = object->get<MobPet>()) pet->companionType = CompanionTypes::summon;
    AddPet(object, false, false);
    RessurectedSkeletons.push_back(object);
  }
  UpdateSpawnedMobsList();
}

void PlayerController::KillAll_RessurectedSkeletons() {
  for (const Ref<SceneObject>& object : std::exchange(RessurectedSkeletons, {}))
    if (const auto creature = object ? object->get<Creature>() : nullptr;
        creature && creature->alive)
      strikeDown(*creature);
}

// --- Queries ---

static bool canSave(const MobPet& pet, const Creature& hero) {
  const auto skills = pet.PetSkills();
  if (!pet.alive || !skills || !skills->Contains(PetBonusTypes::SaveChar_Distance)) return false;
  const engine::Vec2 way = pet.object().position() - hero.object().position();
  return way.length() <= static_cast<float>(skills->GetValue(PetBonusTypes::SaveChar_Distance));
}

bool PlayerController::GetPetSaveCharacter(Ref<MobPet>& pet) const {
  for (const Ref<SceneObject>& object : Pets) {
    pet = object ? object->get<MobPet>() : nullptr;
    if (pet && canSave(*pet, *_creature)) return true;
  }
  pet = {};
  return false;
}

bool PlayerController::HasPets() const {
  return !Pets.empty() || !SpawnedMobs.empty() ||
         (controlledMob && controlledMob->object().isActiveInHierarchy());
}

bool PlayerController::HasPet(const std::string& creatureID) const {
  return std::ranges::any_of(std::array{&Pets, &SpawnedMobs}, [&](const auto* companions) {
    return std::ranges::any_of(*companions, [&](const Ref<SceneObject>& object) {
      const auto creature = object ? object->get<Creature>() : nullptr;
      return creature && creature->creatureID == creatureID;
    });
  });
}

void PlayerController::ChangePetsFaction(c::Factions faction) {
  for (const auto* companions : {&Pets, &SpawnedMobs})
    for (const Ref<SceneObject>& object : *companions)
      if (const auto creature = object ? object->get<Creature>() : nullptr)
        creature->faction = faction;
}
