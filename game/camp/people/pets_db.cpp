#include "game/camp/people/pets_db.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"

using engine::Ref;
using engine::SceneObject;

RECORD(PetObject, petGo, condition)
COMPONENT(PetsDB, AllPets)

Ref<PetsDB> PetsDB::_instance;

namespace {

constexpr std::size_t heroClasses = 6;

// --- What the player has paid for ---

struct Points {
  int health = 0, damage = 0, defence = 0;

  int level() const { return health + damage + defence + 1; }
  int& most() {
    return health >= damage && health >= defence ? health : damage >= defence ? damage : defence;
  }
};

// The keys that store a companion's points, for one hero class.
struct PointKeys {
  std::string stem;

  PointKeys(Pets pet, int heroClass) : stem(engine::enumName(pet) + std::to_string(heroClass)) {}
  Points read() const {
    const auto of = [this](const char* what) { return FileBasedPrefs::GetInt(stem + what, 0); };
    return {of("_hp"), of("_dmg"), of("_def")};
  }
  void write(const Points& points) const {
    FileBasedPrefs::SetInt(stem + "_hp", points.health);
    FileBasedPrefs::SetInt(stem + "_dmg", points.damage);
    FileBasedPrefs::SetInt(stem + "_def", points.defence);
  }
};

// Saves from before the limit can have more points. The excess is refunded, at the price that was
// paid: the n-th point has cost n.
Points withinLimit(const PointKeys& keys, int heroClass) {
  Points points = keys.read();
  const int excess = points.level() - PetsDB::maxLevel;
  if (excess <= 0) return points;
  int refund = 0;
  for (int* highest = &points.most(); points.level() > PetsDB::maxLevel;) {
    if (*highest == 0) highest = &points.most();
    refund += (*highest)--;
  }
  keys.write(points);
  const std::string unspent = keys::curPoints + std::to_string(heroClass);
  FileBasedPrefs::SetInt(unspent, FileBasedPrefs::GetInt(unspent, 0) + refund);
  return points;
}

void strengthen(MobPet& pet, const MobPet& model, const Points& points) {
  using enum PerkEffectTypes;
  const auto skills = pet.PetSkills();
  const auto bonus = [&](PerkEffectTypes type) {
    return skills ? float(skills->GetValue(type)) : 0.f;
  };
  const auto raised = [&](float value, PerkEffectTypes type) {
    return value * (1 + 0.01f * bonus(type));
  };
  pet.HP_max(model.hpMax * (1 + 0.12f * float(points.health)));
  pet.attackDamage =
      (model.attackDamage + bonus(stats_DmgPhysValue)) * (1 + 0.2f * float(points.damage));
  pet.Armor = model.Armor + 8 * points.defence;
  for (const auto resist : {&ResistStruct::magic, &ResistStruct::light, &ResistStruct::dark,
                            &ResistStruct::fire, &ResistStruct::ice, &ResistStruct::electricity})
    pet.ResistStruct.*resist = model.ResistStruct.*resist + points.defence;
  pet.hp_reg = raised(model.hp_reg, stats_regenHP_percent);

  const auto usual = model.get<Controller>();
  pet.setMoveSpeed(raised(usual->speed_move, stats_moveSpeed));
  pet.get<AIController>()->setAnimationSpeed(raised(usual->animSpeed, stats_fightSpeed));
  pet.attackCD = std::max(0.3f, model.attackCD * (1 - 0.01f * bonus(stats_fightSpeed)));
}

}  // namespace

// --- The registry ---

Ref<PetsDB> PetsDB::Instance() {
  if (!_instance)
    if (const auto model = engine::resources::find<SceneObject>("PetsDB")) engine::spawn(model);
  return _instance;
}

void PetsDB::created() {
  _instance = this;
  pets.assign(heroClasses, std::vector<Ref<SceneObject>>(AllPets.size()));
}

Ref<SceneObject> PetsDB::GetPet(Pets pet) const { return AllPets.at(std::size_t(pet)).petGo; }

std::string PetsDB::GetPetName(Pets pet) {
  const char* term = pet == Pets::dog     ? "dog"
                     : pet == Pets::lynx  ? "lynx"
                     : pet == Pets::golem ? "golem"
                     : pet == Pets::bug   ? "bug"
                     : pet == Pets::porc  ? "petPorcupine"
                     : pet == Pets::arma  ? "petArmadillo"
                                          : nullptr;
  return term ? engine::texts::translate(std::string("Bestiary/Mobs/") + term) : "";
}

// --- The living ones ---

namespace {

// Returns the companion that the hero has brought from another scene.
Ref<SceneObject> follower(Pets kind) {
  const auto hero = heroOfLeader();
  if (!hero || !hero->ctrl || int(hero->charClass) != classOfLeader()) return {};
  for (const Ref<SceneObject>& object : hero->ctrl->Pets)
    if (const auto pet = object ? object->get<MobPet>() : nullptr;
        pet && pet->petType == kind && pet->companionType == MobPet::companionTypes::constantPet)
      return object;
  return {};
}

}  // namespace

Ref<SceneObject> PetsDB::InstantiatePet(Pets pet) {
  Ref<SceneObject>& living = pets.at(std::size_t(classOfLeader())).at(std::size_t(pet));
  // A companion who has turned against the hero no longer counts.
  if (living && living->get<Mob>()->faction != c::Factions::Human) living = {};
  if (!living) living = follower(pet);
  if (living) return living;
  living = engine::spawn(GetPet(pet), {object().position(), object().angle()});
  living->setActive(false);  // so that other players only see it once a hero takes it along
  return living;
}

Ref<SceneObject> PetsDB::LoadPet(Pets pet) {
  const Ref<SceneObject> living = InstantiatePet(pet);
  const auto mob = living->get<MobPet>();
  const int heroClass = classOfLeader();
  const Points points = withinLimit({pet, heroClass}, heroClass);
  mob->lvl = points.level();
  try {
    mob->LoadPetSkills();
  } catch (const std::exception& e) {
    engine::log::error(std::string("LoadPet error (load pet skills): ") + e.what(), this);
  }
  strengthen(*mob, *GetPet(pet)->get<MobPet>(), points);
  return living;
}
