// Character: armour that responds to a debuff with a pulse of darkness.
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/foundation/show.h"
#include "game/heroes/armour_effects.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"

using engine::Ref;

namespace {

constexpr ArmorEffect pulseEffect = ArmorEffect::cursePulseDamageOnDebuff;

void showPulse(Character& hero) {
  const engine::Vec2 here = hero.object().position();
  if (const auto shown =
          show::effect(hero.GetArmorEffectProcVisualFromEquipment(pulseEffect, false), here, 2))
    shown->setParent(&hero.object());
  const auto sound = hero.GetArmorEffectProcSoundFromEquipment(pulseEffect);
  using Assets = AssetsContainerManager;
  show::sound(here, sound ? sound : Assets::shared(&Assets::sfx_getBuff_dmgMod));
}

}  // namespace

int Character::GetCursePulseOnDebuffPercentFromEquipment() const {
  int sum = 0;
  for (const auto& item : armourOf(*this)) SumCursePulseOnDebuff(item, sum);
  return sum;
}

void Character::SumCursePulseOnDebuff(Ref<SO_ItemEquip> item, int& sum) {
  sum += sumOfEffects(item, pulseEffect);
}

float Character::GetCursePulseOnDebuffRadiusFromEquipment() const {
  float radius = 3;
  for (const auto& item : armourOf(*this)) MaxCursePulseRadius(item, radius);
  return radius;
}

void Character::MaxCursePulseRadius(Ref<SO_ItemEquip> item, float& radius) {
  forEffects(item, pulseEffect, [&](const auto& effect) {
    radius = std::max(radius, float(effect->customValue) * 0.1f);
  });
}

void Character::RecalculateCursePulseOnDebuffFromEquipment() {
  cursePulseOnDebuffPercent = GetCursePulseOnDebuffPercentFromEquipment();
  cursePulseOnDebuffRadius = GetCursePulseOnDebuffRadiusFromEquipment();
}

void Character::TryProcCursePulseOnDebuffReceived() {
  const float now = engine::time::nowSeconds();
  if (cursePulseOnDebuffPercent <= 0 || !alive || !CanProcLocalEquipmentEffects() ||
      now < cursePulseOnDebuffNextProcTime)
    return;
  const float total = float(Damage()) + WeaponDamageNormalized();
  if (total <= 0.01f) return;
  const DamageStruct pulse{c::DamageTypes::Dark, total * float(cursePulseOnDebuffPercent) * 0.01f};

  bool struck = false;
  for (const Ref<Mob>& mob : NearestMobs(cursePulseOnDebuffRadius)) {
    if (!mob || !mob->alive || mob->faction == faction) continue;
    const engine::Vec2 there = mob->object().position();
    if (ctrl->ObstacleToTarget(there, true)) continue;
    // Set before the hit, because its response could include another debuff.
    cursePulseOnDebuffNextProcTime = now + CursePulseOnDebuffCooldown;
    struck = true;
    mob->SetDamage(pulse, {.notPlayerDamage = true, .source = ctrl});
    show::lightning(object().position(), there, {.scale = 1.2f, .colour = {0.45f, 0.1f, 0.55f, 1}});
  }
  if (struck) showPulse(*this);
}
