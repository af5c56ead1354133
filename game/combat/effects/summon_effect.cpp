// Creatures that fight for a hero while a buff lasts.
#include "engine/core/random.h"
#include "engine/physics/layers.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/summons.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"
#include "game/net/custom_network.h"

using engine::as;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

int levelOf(const Character& hero, const Mob& summoned, CharacterStats stat) {
  auto bonus = [](int attribute) { return engine::toIntFloor(float(attribute) * 1.5f); };
  int level = summoned.normalLvl;
  if (stat == CharacterStats::STR) level += bonus(hero.Att_Strength());
  if (stat == CharacterStats::AGL) level += bonus(hero.Att_Agility());
  if (stat == CharacterStats::END) level += bonus(hero.Att_Endurance());
  if (stat == CharacterStats::INT) level += bonus(hero.Att_Intelegence());
  return hero.summonsLvlModifier > 0
             ? engine::toIntNearest((1 + float(hero.summonsLvlModifier) / 100) * float(level))
             : level;
}

void strengthen(Mob& summoned, int level) {
  summoned.autoSetLvl = summoned.useLevelBonuses = false;
  summoned.lvl = level;
  summoned.Armor += level;
  summoned.hpMax = summoned.HP_max() * (1 + 0.045f * float(level));
  summoned.attackDamage *= 1 + 0.04f * float(level);
}

void makeFollower(Mob& summoned, Character& hero) {
  summoned.faction = hero.faction;
  const auto companion = as<MobPet>(Ref<Creature>(&summoned));
  if (const auto ai = summoned.get<AIController>()) {
    if (ai->AddAdditionalBehavior(ADDITIONAL_BEHAVIORS::IMMORTAL) && companion)
      companion->ChangeRessurectionCounter(-1);
    ai->isSummoned = true;
  }
  const auto player = as<PlayerController>(hero.ctrl);
  if (hero.faction != c::Factions::Human || !player) return;
  if (companion) companion->SetCompanionType(MobPet::companionTypes::temp);
  player->AddPet(&summoned.object(), false, true);
  summoned.object().layer = engine::layers::number("Pets");
}

}  // namespace

Vec2 effects::freeSpotNear(const Creature& summoner, float range) {
  const Vec2 here = summoner.object().position();
  for (int i = 0; i < 12; ++i) {
    const Vec2 spot = here + engine::random().inDisc() * range;
    if (!summoner.ctrl->ObstacleToTarget(spot, true)) return spot;
  }
  return here;
}

void effects::removeRewards(Mob& summoned) {
  summoned.mobPrice = summoned.XP_price = 0;
  summoned.dropItems.clear();
  summoned.dropHeals.clear();
  summoned.dropTrash.clear();
  summoned.dropedGo.clear();
}

void effects::summon(Character& hero, const Buff& buff) {
  if (!buff.OnUseGo() || !hero.ctrl) return;
  const Ref<SceneObject> object = CustomNetwork::Instantiate(
      buff.OnUseGo()->name, freeSpotNear(hero, 0.6f), float(engine::random().range(0, 360)));
  if (!object) return;
  if (const auto saving = object->get<SavingObject>()) object->remove(*saving);
  const Ref<Mob> summoned = object->get<Mob>();
  if (!summoned) return;
  summoned->InitializeSpawnedMob(buff.time());
  strengthen(*summoned, levelOf(hero, *summoned, buff.targetStat));
  removeRewards(*summoned);
  makeFollower(*summoned, hero);
  summons::recordSummoning(hero, summons::Way::Item);
}

void effects::dismiss(Character& hero) {
  if (!hero.ctrl) return;
  for (const Ref<SceneObject>& object : std::vector(hero.ctrl->Pets)) {
    const auto ai = object && object->isActiveInHierarchy() ? object->get<AIController>() : nullptr;
    const auto pet = ai && ai->isSummoned ? ai->_creature : nullptr;
    if (!pet) continue;
    ai->stopAllRoutines();
    pet->stopAllRoutines();
    ai->RemoveAdditionalBehavior(ADDITIONAL_BEHAVIORS::IMMORTAL);
    pet->alive = true;
    pet->Immortal = false;
    HitTerms terms{.critical = 0, .notPlayerDamage = true};
    terms.ignoreShield = true;
    terms.ignoreDefencePersent = 100;
    pet->SetDamage(2 * pet->hpMax, terms);
    if (pet->alive) pet->OnDie();
    if (object) engine::destroy(object);
  }
}
