// Controller: summons and runes of necromancers without skill assets.
#include "engine/core/random.h"
#include "engine/input/devices.h"
#include "engine/net/session.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/summons.h"
#include "game/dungeon/traps/zones.h"
#include "game/foundation/show.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

Vec2 freePointAhead(Controller& caster, float distance) {
  const Vec2 here = caster.object().position();
  Vec2 point = here + caster.object().forward() * distance;
  for (int i = 0; i < 26; ++i) {
    point += Vec2{engine::random().range(-0.3f, 0.3f), engine::random().range(-0.3f, 0.3f)};
    if (!caster.ObstacleToTarget(point, true)) return point;
  }
  return here;
}

// One kind of undead. `moreFrom` lists the skill levels that allow one more, `betterFrom` those
// that bring a better template.
struct Undead {
  float lvl = 0;
  std::vector<Ref<SceneObject>> templates;  // the last is unique
  std::vector<float> moreFrom, betterFrom;
  float weakBelow = 999;

  int thresholdsReached(const std::vector<float>& bounds) const {
    return int(std::ranges::count_if(bounds, [this](float bound) { return lvl >= bound; }));
  }
  Ref<SceneObject> model(const Controller& caster) const {
    const auto rank = std::size_t(thresholdsReached(betterFrom));
    if (rank >= templates.size()) return {};
    const Ref<Mob> unique =
        rank == betterFrom.size() && templates[rank] ? templates[rank]->get<Mob>() : nullptr;
    return templates[rank - (unique && Controller::ListContainsMob(caster.SpawnedMobs, *unique))];
  }
};

Undead chosenUndead(const Controller& caster) {
  switch (caster.NecroSPEC) {
    case NecromSkillSpecial::necrSpecSkeleton:
      return {caster.necrSpec1, caster.Skeletons, {2, 4, 10, 18, 25}, {6, 15, 25}, 9999};
    case NecromSkillSpecial::necrSkeletonArcher:
      return {caster.necrSpec2, caster.SkeletonArchers, {5, 12, 20, 25}, {16, 25}};
    case NecromSkillSpecial::necrSkeletonZombie:
      return {caster.necrSpec3, caster.Zombies, {12, 20}, {4, 16, 25}};
  }
  return {};
}

struct Rune {
  Ref<SceneObject> model;
  float seconds = 0;
  float value = 0;  // strength of its debuff; 0: no debuff
};

Rune chosenRune(const Controller& caster) {
  switch (caster.NecroSTR) {
    case NecromSkillStrength::necrStrSkeletonSpawner:
      return {caster.necroRune_Spawner, 0.5f * caster.necrStrAtck1 + 4.5f};
    case NecromSkillStrength::necrStrBlood:
      return {caster.necroRune_Blood, 0.5f * caster.necrStrAtck2 + 8,
              caster.necrStrAtck2 * 0.01f + 1};
    case NecromSkillStrength::necrStrRessurection:
      return {caster.necroRune_Ressurection, 0.5f * caster.necrStrAtck3 + 7,
              caster.necrStrAtck3 + 6};
  }
  return {};
}

}  // namespace

void Controller::Necr_SpawnPet() {
  if (auto* player = dynamic_cast<PlayerController*>(this))
    return player->LastSkillAnimationEvent({CharacterSkill::AnimationTriggers::t_spawnCreature});
  const float price = _creature->GetAttackPrice(4.5f);
  if (_creature->ST_cur() < price) return NoMana();
  if (!_creature->NetConfirm() || dynamic_cast<AIController*>(this)) return;

  UpdateSpawnedMobsList();
  const Undead undead = chosenUndead(*this);
  const Ref<SceneObject> model = undead.model(*this);
  if (!model) return;
  int limit = 1 + undead.thresholdsReached(undead.moreFrom);
  if (const auto book = summons::shieldBuff(*this); book && book->buffType == BuffTypes::MaxPets)
    limit += engine::toIntTowardZero(book->value());
  if (std::ssize(SpawnedMobs) >= limit) summons::dismiss(summons::weakest(*this, undead.weakBelow));

  Mob& summon =
      *CustomNetwork::Instantiate(model, freePointAhead(*this, 0.5f), object().angle())->get<Mob>();
  summon.lvl = engine::toIntTowardZero(undead.lvl);
  summon.isSummoned = true;
  summon.faction = _creature->faction;
  summon.Init();
  summons::dismissBeyond(*this, limit);
  summons::bind(*this, summon);
  summons::enlist(*this, summon);
  _creature->ST_cur(_creature->ST_cur() - price);

  if (SettingsManager::NeedVibration(false)) {
    engine::input::phoneVibration(0.08f);
    KeyBinding::Vibrate(0.4f, 0.08f, false, 0);
  }
  show::shake(0.1f, 0.15f);
  summons::showArrival(summon, summon.object().position());
}

void Controller::Necr_CreateRune() {
  if (NecrCurrentRune) engine::net::destroy(NecrCurrentRune);
  const Vec2 point = freePointAhead(*this, 1);
  _creature->ST_cur(_creature->ST_cur() - _creature->GetAttackPrice(4));

  const Rune rune = chosenRune(*this);
  if (rune.model) {
    NecrCurrentRune = CustomNetwork::Instantiate(rune.model, point);
    if (IsConnected())
      later("rune", rune.seconds, [placed = NecrCurrentRune] { engine::net::destroy(placed); });
    else
      engine::destroy(NecrCurrentRune, rune.seconds);
    if (const auto zone = NecrCurrentRune->get<DeBuffZone>(); zone && rune.value > 0) {
      zone->Init();
      zone->effect->value(rune.value);
    }
  }
  if (mp_seal) {
    const Ref<Debuff> seal = engine::clone(mp_seal);
    if (rune.model) seal->_time = seal->_timeReal = rune.seconds;
    _creature->AddEffect(seal);
  }
  show::menuSound(_creature->WizShieldSound);
}
