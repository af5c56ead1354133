// Creature: adding, removing and finding effects.
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_ends.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/player_input_manager.h"
#include "game/items/item.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/net/creature_net_controller.h"
#include "game/ui/popups/notifications_manager.h"

using engine::as;
using engine::Ref;
using Perks = PerkEffectTypes;

namespace {

const Buff* buffOf(const Ref<IEffect>& effect) { return dynamic_cast<const Buff*>(effect.get()); }
const Debuff* debuffOf(const Ref<IEffect>& effect) {
  return dynamic_cast<const Debuff*>(effect.get());
}

bool isOf(BuffTypes kind, const Ref<IEffect>& effect) {
  const Buff* buff = buffOf(effect);
  return buff && buff->buffType == kind;
}
bool isOf(DebuffTypes kind, const Ref<IEffect>& effect) {
  const Debuff* debuff = debuffOf(effect);
  return debuff && debuff->debuffType == kind;
}
// The model must be a Buff or a Debuff: the cast to a reference throws for anything else. An empty
// entry in the list matches nothing.
bool isOfSameKind(const IEffect& model, const Ref<IEffect>& effect) {
  if (const auto* buff = dynamic_cast<const Buff*>(&model)) return isOf(buff->buffType, effect);
  return isOf(dynamic_cast<const Debuff&>(model).debuffType, effect);
}

// Effects of items, perks or the creature's own armour stay until those are removed.
bool isPassive(const IEffect& effect) {
  // Buffs carry a flag of their own, while a debuff counts as passive when its time is 0.
  const auto* buff = dynamic_cast<const Buff*>(&effect);
  return buff ? buff->Passive : effect.time() == 0;
}

// An aura's effect depends on distance, so it does not end blessings of the same kind.
bool isOfAura(const IEffect& effect) { return isPassive(effect) && effect.source(); }

// Finds the newest effect of the kind, since new ones are appended. BuffsGet() searches from the
// front and returns the oldest.
template <class Kind>
Ref<IEffect> lastOf(const Creature& creature, Kind kind) {
  const auto& all = creature.buffsList;
  const auto last = std::find_if(all.rbegin(), all.rend(),
                                 [&](const Ref<IEffect>& effect) { return isOf(kind, effect); });
  return last == all.rend() ? nullptr : *last;
}

void refreshHud(const Creature& creature) {
  // Only creatures with a PlayerController have bars and a buff list to update.
  const auto player = as<PlayerController>(creature.ctrl);
  const auto input = player ? Creature::PIM() : nullptr;
  if (!input) return;
  input->UpdateBuffsList(player->playerID());
  input->UpdateBarsSize();
}

}  // namespace

// --- Adding ---

namespace {

void warnOfNoHealing(Character& hero, const IEffect& effect) {
  const auto* buff = dynamic_cast<const Buff*>(&effect);
  // This only decides about the message. AddEffect() goes on with the buff in either case.
  const bool heals = hero.canRegen && hero.antiRegen <= 0;
  if (!buff || heals || !hero.NetConfirm()) return;
  for (BuffTypes healing : {BuffTypes::HP_reg, BuffTypes::HP_mod, BuffTypes::HP_add})
    if (buff->buffType == healing)
      NotificationsManager::notify(Ref<Creature>(&hero),
                                   engine::texts::translate("Quests/Messages/CantRegen"),
                                   {1, 0, 0, 1}, {}, 2.5f);
}

void sendToPeers(Creature& creature, const IEffect& effect, float customValue) {
  const auto entity = GameManager::isOnline() ? creature.NetEntityCreature() : nullptr;
  if (!entity) return;
  // A customValue of 0 means that none was given.
  const float value = customValue != 0 ? customValue : effect.value();
  if (const auto* buff = dynamic_cast<const Buff*>(&effect)) {
    // Buffs are sent only if their kind is meant for other games, debuffs without such a test. A
    // passive buff travels with a time of -1 in place of its own.
    if (effects::isSentToPeers(buff->buffType))
      entity->SendEvent_GetBuff(true, int(buff->buffType), buff->Passive ? -1 : buff->time(),
                                buff->name, value);
  } else if (const auto* debuff = dynamic_cast<const Debuff*>(&effect)) {
    entity->SendEvent_GetBuff(false, int(debuff->debuffType), debuff->time(), debuff->name, value);
  }
}

// Copies assets, which must not change. An instance was already made for this creature.
Ref<IEffect> makeInstance(const Ref<IEffect>& effect, float customValue) {
  // An instance is returned as it is, and customValue is then ignored.
  if (effect->instance()) return effect;
  Ref<IEffect> copy = engine::clone(effect);
  copy->OnRemove = effect->OnRemove;
  if (customValue != 0) copy->value(customValue);
  return copy;
}

// Shortens the effect by this percentage. Returns false if no time is left: an effect with a time
// of 0 would last forever.
bool shorten(IEffect& effect, float percent) {
  // Effects that last forever are left alone. Otherwise 10 seconds shortened by 25 percent become
  // 7.5, and the countdown restarts from there; 100 percent leaves 0 and returns false.
  if (percent == 0 || effect.time() <= 0) return true;
  effect.time(effect.time() * (1 - percent / 100));
  effect.timeReal(effect.time());
  return effect.time() > 0;
}

// Applies the hero's perks to a debuff. Returns false if it has no effect at all.
bool weakenByPerks(const Character& hero, IEffect& debuff) {
  // The chance to ignore the debuff is rolled first. If it fails, the value shrinks and then the
  // time: a value of 20 reduced by 25 percent becomes 15.
  if (engine::random().percentChance(
          float(hero.GetPassiveParam(Perks::params_debuffs_ignoreDebuff))))
    return false;
  debuff.value(debuff.value() *
               (1 - float(hero.GetPassiveParam(Perks::params_debuffs_reduceDebuffEffect)) / 100));
  return shorten(debuff, float(hero.GetPassiveParam(Perks::params_debuffs_reduceDebuffTime)));
}

void apply(Creature& creature, const Ref<IEffect>& effect, bool pop, float popSize) {
  // Character's own UseEffect() takes no text size, so popSize has no influence on heroes.
  if (auto* hero = dynamic_cast<Character*>(&creature))
    hero->UseEffect(effect, pop);
  else
    creature.UseEffect(effect, pop, popSize);
}

void showTitle(const Creature& creature, const IEffect& effect, float size) {
  const engine::Vec2 at = creature.object().position();
  const std::string& term = effect.titleLocalized.term;
  if (const auto* buff = dynamic_cast<const Buff*>(&effect)) {
    // Buff titles are left out while time runs at any speed but the normal one. Debuff titles are
    // always shown, half a unit higher and in a fixed size.
    if (buff->hidePopup() || engine::time::scale() != 1) return;
    show::text(at, buff->GetTitle(), {0, 1, 1, 1}, size);
    show::textForPeers(at, term, {0, 1, 1, 1});
  } else {
    const engine::Colour colour{1, 0.1f, 0.4f, 1};
    show::text(at + engine::Vec2{0, 0.5f}, effect.titleLocalized.text(), colour, 1.2f);
    show::textForPeers(at, term, colour);
  }
}

}  // namespace

void Creature::AddEffect(Ref<IEffect> effect, const EffectTerms& terms) {
  // A timed effect needs a living creature. One with a time of 0 is also added to a dead one.
  if (!effect || (effect->time() != 0 && !alive)) return;
  auto* hero = dynamic_cast<Character*>(this);
  if (hero) warnOfNoHealing(*hero, *effect);
  if (effects::applyInstantEffect(*this, effect, terms)) return;
  // Sent before the hero's perks weaken the debuff, so the other games get the value as it was
  // given. Effects that came from the network are not sent back.
  if (!terms.fromNet) sendToPeers(*this, *effect, terms.customValue);
  // Ends timed effects of the same kind first, so that they are replaced and do not add up.
  if (!isOfAura(*effect)) NormalizeEffects(effect);
  const Ref<IEffect> copy = makeInstance(effect, terms.customValue);
  if (hero && debuffOf(copy)) {
    // Changes value and time, so it has to work on the copy and not on the shared asset.
    if (!weakenByPerks(*hero, *copy)) return;
    hero->TryProcCursePulseOnDebuffReceived();
  }
  apply(*this, copy, terms.pop, 0.7f);
}

void Creature::UseEffect(Ref<IEffect> effect, bool pop, float popSizeModifier) {
  if (!ctrl) ctrl = get<Controller>();
  if (pop) showTitle(*this, *effect, popSizeModifier);
  if (const auto* hero = dynamic_cast<const Character*>(this)) {
    // Comes on top of the perks' reduction in AddEffect(): 10 seconds cut by 20 percent and then
    // by 50 become 8 and then 4. The lower bound of 0 keeps a negative reduction from lengthening
    // the debuff.
    if (debuffOf(effect) && !shorten(*effect, std::max(hero->debuffTimerReduce, 0.f))) return;
    // With a modifier of 50, a value of 10 becomes 15. It must be set before beginEffect(), which
    // applies the value.
    if (hero->healthEffectsMod > 0 &&
        (isOf(BuffTypes::HP_reg, effect) || isOf(BuffTypes::HPReg_Rapture, effect)))
      effect->value(effect->value() * (1 + hero->healthEffectsMod / 100));
  }
  const bool wasAlive = alive;
  // An effect that cannot begin is never listed, so there is nothing to undo later.
  if (!beginEffect(*effect)) return;
  if (wasAlive && !alive) return endEffect(*effect);  // the effect itself has killed the creature
  // time() stays the full duration, and timeReal() is what UpdateBuffs() counts down.
  effect->timeReal(effect->time());
  buffsList.push_back(effect);
  effects::refresh(*this, *effect);
  if (effect->goAsChildParticles()) ActivateEffectVisuals(effect);
  refreshHud(*this);
}

// Goes straight to UseEffect(), so the effect is not sent, replaces nothing and is not weakened by
// perks. The same object is passed to RemoveEffect() afterwards, so it is found by identity if
// still listed.
engine::Routine Creature::BuffCoroutine(Ref<IEffect> effect) {
  apply(*this, effect, true, 1);
  co_await engine::seconds(effect->time());
  RemoveEffect(effect);
}

// --- Growing buffs ---

void Creature::ModifyEffect(BuffTypes originalEffect, BuffTypes effectType) {
  constexpr int mostSteps = 16;
  const Ref<Buff> driver = BuffsGet(originalEffect);
  const Ref<Buff> model = driver ? as<Buff>(driver->_customSO) : nullptr;
  if (!model) return;
  // The limit applies only once ResetOnEventBuffModifier() has made an entry. From 0, sixteen
  // calls pass; the next one would make it 17, is set back to 16 and changes nothing.
  if (auto steps = effectModificationCounters.find(originalEffect);
      steps != effectModificationCounters.end() && ++steps->second > mostSteps) {
    steps->second = mostSteps;
    return;
  }
  if (const Ref<Buff> target = BuffsGet(effectType)) {
    // The old value must be taken back before it changes. With 5 in effect and a driver of 5, this
    // undoes 5 and applies 10; changing the value first would undo 10 where only 5 was added.
    endEffect(*target);
    target->value(target->value() + driver->value());
    beginEffect(*target);
    return;
  }
  // The first step creates the buff with the driver's value, and later steps add that value again.
  // The model is cloned because it is shared.
  const Ref<Buff> grown = engine::clone(model);
  grown->buffType = effectType;
  grown->time(driver->time());
  grown->timeReal(driver->timeReal());
  grown->value(driver->value());
  AddEffect(grown, {.pop = false, .fromNet = true});  // the other games get the same event
}

// Creates the entry if there is none, which also switches on the limit in ModifyEffect().
void Creature::ResetOnEventBuffModifier(BuffTypes type) { effectModificationCounters[type] = 0; }

void Creature::CheckBerserkerSpecials(float hp_Max) {
  // Counting from 0, fifteen calls raise damageMod, by 0.45 in total.
  if (combatMadness && combatMadKilledCount <= 14) {
    ++combatMadKilledCount;
    damageMod += 0.03f;
  }
  if (battleHPonKill && ctrl)
    ctrl->BersSpecAddHP(TowerMod::isActive(TowerMod::ModTypes::NoLifeSpheres) ? hp_Max * 0.25f
                                                                              : hp_Max);
}

// --- Removing ---

Ref<IEffect> Creature::findOwnEffect(const IEffect& model, float value) const {
  if (value == 0) value = model.value();
  Ref<IEffect> nearest;
  auto distance = [&](const IEffect& effect) {
    // Compared in order, so the name outweighs the value. When looking for a value of 10, an
    // effect of the same name with 14 wins over one of another name with exactly 10.
    return std::pair(effect.name != model.name, std::abs(effect.value() - value));
  };
  for (const Ref<IEffect>& effect : buffsList) {
    // The very same object wins over any nearer match found before it.
    if (effect == &model) return effect;
    if (isOfSameKind(model, effect) && isPassive(*effect) == isPassive(model) &&
        (!nearest || distance(*effect) < distance(*nearest)))
      nearest = effect;
  }
  return nearest;
}

// Takes the effect off the list before undoing it, so that refresh() sees the creature without it.
// If the caller has already erased it, the first step does nothing.
void Creature::undoEffect(const Ref<IEffect>& own) {
  std::erase(buffsList, own);
  endEffect(*own);
  effects::refresh(*this, *own);
}

void Creature::RemoveEffect(Ref<IEffect> effect, float customValue) {
  // This reference keeps the effect alive after it leaves the list. If the given object is not
  // listed, as with an asset, the closest effect of the same kind is taken.
  const Ref<IEffect> own = effect ? findOwnEffect(*effect, customValue) : nullptr;
  if (!own) return;
  // First, because listeners may try to remove the effect again.
  std::erase(buffsList, own);
  // Listeners run while the creature's totals still include the effect.
  own->OnRemove(this);
  undoEffect(own);
  if (own->OnRemoveGo())
    if (const auto left = engine::spawn(own->OnRemoveGo(), {object().position()}, &object()))
      engine::destroy(left, 4);
  show::sound(object().position(), own->OnRemove_SFX());
  if (own->goAsChildParticles()) DeactivateEffectVisuals(own);
  refreshHud(*this);
}

void Creature::RemoveEffect(BuffTypes buffType) {
  if (dynamic_cast<Character*>(this))
    for (const Ref<IEffect>& own : std::vector(buffsList))
      if (isOf(buffType, own)) own->OnRemove(this);
  if (const Ref<IEffect> own = lastOf(*this, buffType)) {
    // Undoes only the newest effect of the kind.
    undoEffect(own);
  } else if (effects::clearsFlagUnlisted(buffType)) {
    // Some kinds set a flag that must be cleared even when no effect is listed. A blank buff tells
    // endEffect() the kind and nothing else.
    Buff blank;
    blank.buffType = buffType;
    endEffect(blank);
    effects::refresh(*this, blank);
  }
  effects::endTimedBuffs(*this, buffType);
  DeactivateEffectVisuals(buffType);
  refreshHud(*this);
}

// Does not call OnRemove(). If no such debuff is listed, a blank one still resets the kind's
// state.
void Creature::RemoveEffect(DebuffTypes debuffType) {
  if (const Ref<IEffect> own = lastOf(*this, debuffType)) {
    undoEffect(own);
  } else if (debuffType != DebuffTypes::MP_Seal) {  // this would return mana that was never taken
    Debuff blank;
    blank.debuffType = debuffType;
    endEffect(blank);
    effects::refresh(*this, blank);
  }
  DeactivateEffectVisuals(debuffType);
  refreshHud(*this);
}

void Creature::RemoveEffectType(Ref<IEffect> effect) {
  // Only empties the list of this kind. Neither endEffect() nor OnRemove() runs, so whatever the
  // effects changed on the creature stays changed.
  std::erase_if(buffsList, [&](const Ref<IEffect>& own) { return isOfSameKind(*effect, own); });
}

void Creature::NormalizeEffects(Ref<IEffect> effect) {
  // ContainsEffects() returns a list of its own, so removing effects inside the loop does not
  // disturb it. Passive effects stay.
  for (const Ref<IEffect>& own : ContainsEffects(effect))
    if (!isPassive(*own)) RemoveEffect(own);
}

void Creature::UpdateBuffs() {
  if (buffsList.empty()) return;
  const auto* ai = dynamic_cast<const AIController*>(ctrl.get());
  const bool skipsSteps =
      ai && !dynamic_cast<const BossAI*>(ai) && !ai->followTarget && NetConfirm();
  // A monster that follows no target counts each step double, unless it is a boss: 0.02 seconds
  // take 0.04 off its effects.
  const float passed = engine::time::step() * (skipsSteps ? 2 : 1);
  for (const Ref<IEffect>& effect : buffsList) {
    // A time of 0 marks an effect that lasts until something removes it.
    if (effect->time() <= 0) continue;
    if (effect->timeReal() > 0) {
      effect->timeReal(effect->timeReal() - passed);
      continue;
    }
    // Removing an effect can change the list, so start again.
    RemoveEffect(effect);
    return UpdateBuffs();
  }
}

void Creature::UseAnitdote() {
  for (DebuffTypes kind : {DebuffTypes::HunterSign, DebuffTypes::Slowly, DebuffTypes::SlowlyFull,
                           DebuffTypes::SlowlySpeedAndAttack, DebuffTypes::Poison,
                           DebuffTypes::Stun, DebuffTypes::Bleeding}) {
    // Must come before the removal, while the debuff can still be found. BuffsGet() returns null
    // for a kind the creature does not have, and RemoveEffect() then resets that kind with a blank
    // debuff.
    effect_ends::tell(*this, BuffsGet(kind));
    RemoveEffect(kind);
  }
}

void effects::endHealingBlocks(Creature& creature) {
  // The copy allows removal during the loop and keeps the effects alive until its end.
  for (const Ref<IEffect>& own : std::vector(creature.buffsList)) {
    const auto wound = engine::as<Debuff>(own);
    if (!wound || (wound->debuffType != DebuffTypes::HunterSign &&
                   wound->debuffType != DebuffTypes::CantRegen &&
                   wound->debuffType != DebuffTypes::AntiRegen))
      continue;
    effect_ends::tell(creature, wound);
    creature.RemoveEffect(wound);
  }
}

void effects::endDebuffs(Creature& creature) {
  // Takes passive debuffs as well as timed ones. It walks a copy because each removal changes the
  // list.
  for (const Ref<IEffect>& own : std::vector(creature.buffsList)) {
    if (!debuffOf(own)) continue;
    effect_ends::tell(creature, own);
    creature.RemoveEffect(own);
  }
}

// --- Queries ---

bool Creature::BuffsContainsType(BuffTypes type) const { return bool(BuffsGet(type)); }

bool Creature::BuffsContainsType(DebuffTypes type) const { return bool(BuffsGet(type)); }

bool Creature::BuffsContainsType(DebuffTypes type1, DebuffTypes type2, DebuffTypes type3,
                                 DebuffTypes type4) const {
  return BuffsGet(type1) || BuffsGet(type2) || BuffsGet(type3) || BuffsGet(type4);
}

bool Creature::BuffsContains(Ref<IEffect> effect, bool checkPassive) const {
  return std::ranges::any_of(ContainsEffects(effect), [&](const Ref<IEffect>& own) {
    // With checkPassive, a timed effect matches only timed ones and a passive effect only passive
    // ones.
    return !checkPassive || isPassive(*own) == isPassive(*effect);
  });
}

Ref<IEffect> Creature::BuffsGet(Ref<IEffect> effect) const {
  for (const Ref<IEffect>& own : buffsList)
    if (isOfSameKind(*effect, own)) return own;
  return {};
}

Ref<Buff> Creature::BuffsGet(BuffTypes type) const {
  for (const Ref<IEffect>& own : buffsList)
    if (isOf(type, own)) return as<Buff>(own);
  return {};
}

Ref<Debuff> Creature::BuffsGet(DebuffTypes type) const {
  for (const Ref<IEffect>& own : buffsList)
    if (isOf(type, own)) return as<Debuff>(own);
  return {};
}

// Keeps the order of buffsList, oldest first. Callers may remove effects while they walk the
// result.
std::vector<Ref<IEffect>> Creature::ContainsEffects(Ref<IEffect> effect) const {
  std::vector<Ref<IEffect>> all;
  for (const Ref<IEffect>& own : buffsList)
    if (isOfSameKind(*effect, own)) all.push_back(own);
  return all;
}

bool Creature::ContainsEffectAndValue(Ref<IEffect> effect) const {
  return std::ranges::any_of(ContainsEffects(effect), [&](const Ref<IEffect>& own) {
    // Allows for rounding: 5 and 5.05 count as equal, 5 and 5.2 do not.
    return std::abs(own->value() - effect->value()) < 0.1f;
  });
}

// Looks at the poison total alone; other debuffs do not count.
bool Creature::HasDebuffDamage() const { return debuffDamagePoison > 0; }

Ref<Buff> Creature::InventoryGetBuffs(BuffTypes type) const {
  const auto* hero = dynamic_cast<const Character*>(this);
  if (!hero) return {};
  for (const auto& item : hero->inventory) {
    const auto usable = as<SO_ItemUsable>(item);
    // The first passive item with this kind of buff decides. The result is the item's own effect,
    // not a copy, so callers must not change it.
    if (usable && usable->passive && isOf(type, usable->effect)) return as<Buff>(usable->effect);
  }
  return {};
}
