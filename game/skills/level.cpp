/*
 * Runs the effects of one level block at each step of a skill's use. Most steps first check the
 * block's interval and conditions, then go through forEffects, which picks the entries that work
 * at this level and do not wait for another effect. Activate and CustomLongPress also ask
 * NetConfirm, so that deciding effects run only in the game responsible for the caster. Entries
 * marked manualActivate are reached through ManualActivate alone.
 */
#include "game/skills/level.h"

#include "engine/core/types/type.h"
#include "game/combat/damage.h"
#include "game/skills/caster.h"
#include "game/skills/effects/shoot.h"
#include "game/skills/effects/spawn.h"
#include "game/skills/levels.h"

RECORD(SkillEffectContainer, effect, manualActivate, manualActivateFrom, lvlsInterval)

RECORD(SkillLvl, mainDamageType, lvlsInterval, effectsList, damageInjectors, conditions)

using engine::Ref;

namespace {

template <class Run>
void forEffects(const SkillLvl& block, int lvl, Run run) {
  // Runs the effects in list order. Entries without an effect are skipped.
  for (const SkillEffectContainer& entry : block.effectsList)
    if (entry.effect && !entry.manualActivate && worksAtLevel(entry.lvlsInterval, lvl))
      run(*entry.effect);
}

// Whether the effect only shows something. Every player's game then creates it itself.
bool isForAllPeers(const SkillEffect& effect) {
  return dynamic_cast<const SE_SpawnObject*>(&effect) ||
         dynamic_cast<const SE_SpawnObjectFromInjector*>(&effect) ||
         dynamic_cast<const SE_SlashTrail*>(&effect);
}

// Returns false if the effect needs mana and there is not enough.
bool payLongPress(const SkillEffectCustomLongPress& effect, const Ref<Controller>& source,
                  const SkillLvl& block, int lvl) {
  // Three outcomes: enough mana is spent and the effect runs; too little stops an effect with
  // requiredST; too little lets any other effect run without payment.
  if (effect.StPrice.CheckST(source, block, lvl)) {
    effect.StPrice.UseST(source, block, lvl);
    return true;
  }
  if (effect.requiredST) source->NoMana();
  return !effect.requiredST;
}

}  // namespace

bool SkillLvl::CheckConditions(Ref<Controller> source, int lvl) const {
  // The level comes first, so a block outside its interval makes no chance rolls and no search for
  // creatures.
  return worksAtLevel(lvlsInterval, lvl) &&
         std::all_of(conditions.begin(), conditions.end(),
                     [&](const ConditionSelfClass& condition) {
                       // Hands over the block's own injectors, so its MultiplyRange entries also
                       // widen the search around the caster.
                       return condition.Check(source, lvl, &damageInjectors);
                     });
}

void SkillLvl::OnEnter(Ref<Controller> source, int lvl) const {
  if (!CheckConditions(source, lvl)) return;
  forEffects(*this, lvl, [&](const SkillEffect& effect) {
    // These effects take the injectors directly; the others receive the whole block.
    if (const auto* injected = dynamic_cast<const SInject_OnEnter*>(&effect))
      injected->OnEnter(source, lvl, damageInjectors);
    else
      effect.OnEnter(source, lvl, this);
  });
}

void SkillLvl::Activate(const DamageStruct& damage, Ref<Controller> source, int lvl,
                        bool state) const {
  if (effectsList.empty() || !CheckConditions(source, lvl)) return;
  // Asked once before the loop, so all effects of this activation follow the same answer.
  const bool decides = source->_creature->NetConfirm();
  forEffects(*this, lvl, [&](const SkillEffect& effect) {
    // Tested first because a switcher runs in every game, and it is the only kind that learns
    // `state`.
    if (const auto* switcher = dynamic_cast<const SkillEffectSwitcher*>(&effect))
      switcher->Invoke(damage, source, lvl, state);
    else if (decides || isForAllPeers(effect))
      effect.Invoke(damage, source, lvl, this);
  });
}

void SkillLvl::OnExit(Ref<Controller> source, int lvl) const {
  if (!CheckConditions(source, lvl)) return;
  forEffects(*this, lvl, [&](const SkillEffect& effect) { effect.OnExit(source, lvl, this); });
}

void SkillLvl::CustomLongPress(Ref<Controller> source, int lvl) const {
  // Mana is spent below, so this may run only where NetConfirm agrees; otherwise several games
  // would pay for one press.
  if (!source->_creature->NetConfirm() || !CheckConditions(source, lvl)) return;
  forEffects(*this, lvl, [&](const SkillEffect& effect) {
    const auto* held = dynamic_cast<const SkillEffectCustomLongPress*>(&effect);
    // The order matters: payLongPress already spends the mana, so it must come after the type test
    // and right before the effect.
    if (held && payLongPress(*held, source, *this, lvl)) held->OnLongPress(source, lvl);
  });
}

void SkillLvl::InvokeTarget(Ref<engine::SceneObject> target, int lvl) const {
  forEffects(*this, lvl, [&](const SkillEffect& effect) {
    // Reactions to a target get the block's first level along with the current one. The block's
    // conditions are not checked, as there is no caster here to check them on.
    if (const auto* reaction = dynamic_cast<const SInject_GetTarget*>(&effect))
      reaction->InvokeTarget(target, lvl, lvlsInterval.x, damageInjectors);
  });
}

void SkillLvl::ManualActivate(Ref<SkillEffect> effect, const DamageStruct& damage,
                              Ref<Controller> source, int lvl) const {
  if (!CheckConditions(source, lvl)) return;
  // Walks the list itself, because forEffects leaves out exactly these entries. Several entries
  // may name the same effect, and all of them run.
  for (const SkillEffectContainer& entry : effectsList)
    if (entry.effect && entry.manualActivate && entry.manualActivateFrom == effect &&
        worksAtLevel(entry.lvlsInterval, lvl))
      entry.effect->Invoke(damage, source, lvl, this);
}
