/*
 * Works out at intervals which registered creatures stand in the auras of registered heroes, and
 * gives or ends effects to match. A pass first collects the keys of the effects each living
 * creature should have, then gives or resends those, and finally lets effects in given_ expire if
 * their key was not collected. Auras are copied from the perks at registration, so a hero must be
 * registered again when its perks change. In online games, the other games get short-lived copies
 * that the repeated passes renew.
 */
#include "game/combat/effects/aura_manager.h"

#include <fmt/format.h>

#include <tuple>

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_db.h"
#include "game/monsters/mob.h"
#include "game/net/protocol/events.h"

COMPONENT(AuraManager, updateInterval, maxCreaturesPerFrame, debugDrawAuras, debugLogs)

engine::Ref<AuraManager> AuraManager::Instance;

// Compares only the enum that effectType selects, as the other one stays at its default. If a hero
// has two auras of one buff type with values 5 and 8, inserting the second key into a set changes
// nothing and 5 stays.
bool AuraManager::AuraBuffKey::operator<(const AuraBuffKey& other) const {
  auto identity = [](const AuraBuffKey& key) {
    const int kind = key.effectType == EffectKeyType::Buff ? static_cast<int>(key.buffType)
                                                           : static_cast<int>(key.debuffType);
    return std::tuple(key.source, key.effectType, kind);
  };
  return identity(*this) < identity(other);
}

using engine::as;
using engine::enumName;
using engine::Ref;

namespace {

template <class... Values>
void trace(const AuraManager& auras, fmt::format_string<const Values&...> text,
           const Values&... values) {
  // Callers evaluate the arguments even when logging is off, so these must not dereference null;
  // the nameOf() helpers exist for that.
  if (auras.debugLogs) engine::log::info("[AuraManager] " + fmt::format(text, values...));
}

std::string nameOf(const Ref<IEffect>& effect) { return effect ? effect->name : "null"; }
std::string nameOf(const Ref<Controller>& one) { return one ? one->object().name : "null"; }

bool isAlive(const Ref<Creature>& creature) { return creature && creature->alive; }

// Lets the effect run out: the creature removes it in its next tick.
void expire(IEffect& effect) {
  // Creature::UpdateBuffs() passes over effects with a time of 0, which last forever. A time of 1
  // makes this one count as timed, and with nothing left of it the countdown is already over.
  effect.time(1);
  effect.timeReal(0);
}

// Only this game knows the aura. In the other games, the effect expires unless it is sent again.
void sendToPeers(const Creature& target, const IEffect& effect) {
  const auto entity = GameManager::isOnline() ? target.get<engine::net::Entity>() : nullptr;
  if (!entity || !entity->isAttached()) return;
  Event_CreatureAddEffect event(entity);
  event.Buff(dynamic_cast<const Buff*>(&effect) != nullptr);
  // Has to be longer than a whole round of updates, or the effect would lapse between two events.
  // At the default interval of 0.5 seconds, about three events fall into these 1.5 seconds.
  event.Time(AuraManager::remoteSeconds);
  event.EffPath(effect.name);
  event.Value(effect.value());
  event.Send();
}

AuraManager::AuraData auraOf(const PassiveSkillEffect& line) {
  const AuraSettings& settings = line.auraSettings;
  // Follows the order of AuraData's fields. Values in tenths lose their remainder, so 25 becomes
  // 2. Without filterByType, the perk's own targetTypes are ignored.
  return {settings.auraBuff,
          settings.auraDebuff,
          settings.radius,
          line.tenths ? line.value / 10 : line.value,
          line.type,
          settings.filterByType ? settings.targetTypes : AuraTargetType::AllAllies,
          settings.activationCondition,
          settings.excludeSource};
}

}  // namespace

// --- Effects from other players' games ---

bool AuraManager::isAuraBuff(const std::string& buff, float value) {
  PassiveSkillsDatabase::Instance();  // not loaded yet if the host has no perks
  // Searches every level of every perk, not just what some hero has learned. The half point leaves
  // room for inexact floats: an aura of 5 accepts 5.4 but not 5.5. Zero and negative values are
  // refused.
  for (const Ref<PassiveSkill>& perk : PassiveSkillsDatabase::GetSkillsArray())
    for (const auto& level : perk->skillLvls)
      for (const PassiveSkillEffect& line : level.effects)
        if (const AuraData aura = auraOf(line); aura.buff && aura.buff->name == buff)
          if (value > 0 && value < float(aura.value) + 0.5f) return true;
  return false;
}

// --- Lifecycle ---

void AuraManager::created() {
  // The first manager stays the shared one. A later one does not replace it, and destroyed()
  // clears the reference only if it is its own.
  if (!Instance) Instance = this;
}

void AuraManager::enabled() { updateCoroutine = start(keepUpdating()); }

void AuraManager::disabled() {
  // The routine stops before the lists are emptied. Cleaning up also forgets all heroes and
  // creatures, so they must be registered again after the component is enabled again.
  stop(std::exchange(updateCoroutine, {}));
  CleanupAllAuraBuffs();
}

void AuraManager::destroyed() {
  CleanupAllAuraBuffs();
  if (Instance == this) Instance = nullptr;
}

// --- Participants ---

void AuraManager::RegisterAuraSource(Ref<Character> character) {
  if (!character) return;
  // Prevents a second record for the same hero. The effects given so far run out, and a pass after
  // their removal gives new ones with the current values.
  UnregisterAuraSource(character);
  AuraSourceData record{character, {}};
  for (const Ref<PassiveSkill>& perk : character->PassiveSkills().skills()) {
    // The level is used below as an index into skillLvls, so level 0 reads the first entry.
    if (!perk || perk->lvl() > perk->maxLvl()) continue;
    for (const PassiveSkillEffect& line : perk->skillLvls[std::size_t(perk->lvl())].effects) {
      if (!line.IsAura()) continue;
      const AuraData& aura = record.auras.emplace_back(auraOf(line));
      trace(*this, "Найдена аура в перке {}: buff={}, debuff={}, radius={}, targetTypes={}",
            perk->name, nameOf(aura.buff), nameOf(aura.debuff), aura.radius, int(aura.targetTypes));
    }
  }
  if (record.auras.empty())
    return trace(*this, "У персонажа {} нет аур для регистрации", character->creatureID);
  auraSources.push_back(std::move(record));
}

void AuraManager::UnregisterAuraSource(Ref<Character> character) {
  if (!character) return;
  RemoveAllAuraBuffsFromSource(character);
  std::erase_if(auraSources, [&](const auto& record) { return record.source == character; });
}

void AuraManager::RegisterCreature(Ref<Creature> creature) {
  if (creature && std::ranges::count(allCreatures, creature) == 0) allCreatures.push_back(creature);
}

// Also removes its effects, which would no longer be updated: fallen heroes can be revived.
void AuraManager::UnregisterCreature(Ref<Creature> creature) {
  std::erase(allCreatures, creature);
  // An empty set of keys means that no aura reaches the creature, so all its effects in given_
  // expire.
  RemoveExpiredAuraBuffs({{creature, {}}});
}

// The entries stay in given_ until removeDestroyed() finds that the creature no longer lists the
// effect.
void AuraManager::RemoveAllAuraBuffsFromSource(Ref<Character> source) {
  for (const Given& one : given_)
    if (one.effect && one.key.source == source) expire(*one.effect);
}

void AuraManager::CleanupAllAuraBuffs() {
  trace(*this, "CleanupAllAuraBuffs вызван");
  // Drops entries without a target or effect, which the loop below would dereference.
  removeDestroyed();
  std::map<Ref<Creature>, int> removed;
  // The list is emptied before the loop, so listeners that call back into this class cannot change
  // the vector being walked. The effects are removed at once here, not through expire().
  for (const Given& one : std::exchange(given_, {})) {
    one.target->RemoveEffect(one.effect);
    ++removed[one.target];
  }
  for (const auto& [creature, count] : removed)
    trace(*this, "Удалено {} аурных эффектов у {}", count, creature->creatureID);
  auraSources.clear();
  allCreatures.clear();
  trace(*this, "Все аурные баффы очищены, списки сброшены");
}

// Brings the three lists up to date before a round. A hero or creature that has died leaves its
// list and must be registered again to take part.
void AuraManager::removeDestroyed() {
  std::erase_if(allCreatures, [](const Ref<Creature>& creature) { return !isAlive(creature); });
  std::erase_if(auraSources, [](const AuraSourceData& record) { return !isAlive(record.source); });
  // Also forgets effects that ended in another way or were refused by the target. This must come
  // before the next loop, which uses the effect without checking it.
  std::erase_if(given_, [](const Given& one) {
    return !one.target || !one.effect || std::ranges::count(one.target->buffsList, one.effect) == 0;
  });
  for (const Given& one : given_)
    if (!isAlive(one.key.source)) expire(*one.effect);
}

// Returns null for a hero without registered auras. The pointer is valid only until auraSources
// changes.
const AuraManager::AuraSourceData* AuraManager::recordOf(const Ref<Character>& hero) const {
  for (const AuraSourceData& record : auraSources)
    if (record.source == hero) return &record;
  return nullptr;
}

// --- Updating ---

engine::Routine AuraManager::keepUpdating() {
  while (true) {
    if (maxCreaturesPerFrame <= 0) {
      UpdateAllAuras();
    } else {
      // Spreads a round over several frames. With 45 creatures and 20 per frame, the batches are 0
      // to 20, 20 to 40 and 40 to 45, and the interval starts after the third.
      currentBatchIndex = 0;
      removeDestroyed();
      // Both lists are checked again after each frame, since heroes and creatures can come and go
      // in between.
      while (!auraSources.empty() && currentBatchIndex < std::ssize(allCreatures)) {
        UpdateAurasBatch();
        co_await engine::nextFrame();
      }
    }
    co_await engine::seconds(updateInterval);
  }
}

void AuraManager::UpdateAurasBatch() {
  const int end = std::min(currentBatchIndex + maxCreaturesPerFrame, int(allCreatures.size()));
  updateTargets(std::size_t(currentBatchIndex), std::size_t(end));
  currentBatchIndex = end;
}

void AuraManager::UpdateAllAuras() {
  removeDestroyed();
  trace(*this, "UpdateAllAuras: источников аур={}, существ={}", auraSources.size(),
        allCreatures.size());
  updateTargets(0, allCreatures.size());
}

void AuraManager::updateTargets(std::size_t from, std::size_t to) {
  ActiveBuffs active;
  for (std::size_t i = from; i < to; ++i) {
    const Ref<Creature>& target = allCreatures[i];
    // The lists were cleaned at the start of the round, and the creature may have died in a frame
    // since then.
    if (!isAlive(target)) continue;
    // Creates the entry even if no aura reaches the creature. The empty set is what ends its old
    // effects below, while creatures outside this batch have no entry and keep theirs.
    auto& keys = active[target];
    for (const AuraSourceData& record : auraSources)
      for (const AuraData& aura : record.auras)
        if (isAlive(record.source) && IsAuraConditionMet(record.source, aura))
          collect(record.source, aura, target, keys);
  }
  // Starts only when all keys are collected, because adding an effect runs code outside this class
  // that could change the lists being walked above.
  for (const auto& [target, keys] : active)
    for (const AuraBuffKey& key : keys)
      if (key.effectType == EffectKeyType::Debuff)
        ApplyOrRefreshAuraDebuff(target, key.source, key.debuffType, key.value);
      else
        ApplyOrRefreshAuraBuff(target, key.source, key.buffType, key.value);
  RemoveExpiredAuraBuffs(active);
}

void AuraManager::collect(const Ref<Character>& hero, const AuraData& aura,
                          const Ref<Creature>& target, std::set<AuraBuffKey>& keys) const {
  if (aura.excludeSource && target == hero) return;
  const std::string& id = target->creatureID;
  // One aura can hold both a buff and a debuff: allies get the first, all others the second.
  const bool ally = IsAlly(hero, target), cursed = !ally && aura.debuff;
  if (cursed && debugLogs)
    trace(*this, "Проверка врага: {}, Фракция источника: {}, Фракция цели: {}, isAlly: {}", id,
          enumName(hero->faction), enumName(target->faction), ally);
  if (!IsValidTarget(target, aura.targetTypes, hero->faction)) {
    if (cursed) trace(*this, "❌ {} не прошёл IsValidTarget", id);
    return;
  }
  // Measured in two dimensions and compared as squares, which needs no root. With a radius of 3,
  // an offset of (2, 2) gives 8 and is inside, (3, 1) gives 10 and is outside. The edge itself
  // counts as inside.
  const float squared =
      (engine::Vec2(target->object().position()) - engine::Vec2(hero->object().position()))
          .squaredLength();
  const bool inside = squared <= aura.radius * aura.radius;
  if (cursed)
    trace(*this, "Дистанция до {}: {:.2f} (радиус: {:.2f}), В радиусе: {}", id, std::sqrt(squared),
          aura.radius, inside);
  if (inside && ally && aura.buff) {
    keys.insert({hero, EffectKeyType::Buff, aura.buff->buffType, {}, aura.value});
    trace(*this, "✅ Добавлен бафф {} для союзника {}", enumName(aura.buff->buffType), id);
  } else if (inside && cursed) {
    keys.insert({hero, EffectKeyType::Debuff, {}, aura.debuff->debuffType, aura.value});
    trace(*this, "✅ Добавлен дебафф {} для врага {}", enumName(aura.debuff->debuffType), id);
  }
}

// --- Adding and removing effects ---

void AuraManager::ApplyOrRefreshAuraBuff(Ref<Creature> target, Ref<Character> source,
                                         BuffTypes buffType, int value) {
  const AuraSourceData* record = recordOf(source);
  if (!target || !record) return;
  // A buff of this type that already comes from the hero's controller is only sent again. Its
  // value stays, and a second copy would add to it.
  for (const Ref<IEffect>& effect : target->buffsList)
    if (const auto own = as<Buff>(effect);
        own && own->buffType == buffType && own->source() == source->ctrl)
      return sendToPeers(*target, *own);
  for (const AuraData& aura : record->auras)
    if (aura.buff && aura.buff->buffType == buffType)
      return give(target, aura.buff, {source, EffectKeyType::Buff, buffType, {}, value});
}

// Works like the method for buffs, but needs the hero's record only for a new effect, so an
// existing debuff is sent again even without one.
void AuraManager::ApplyOrRefreshAuraDebuff(Ref<Creature> target, Ref<Character> source,
                                           DebuffTypes debuffType, int value) {
  if (!target || !source) return;
  const std::string kind = enumName(debuffType), id = target->creatureID;
  trace(*this, "ApplyOrRefreshAuraDebuff вызван для {}, тип: {}, value: {}", id, kind, value);
  trace(*this, "Ищем существующий дебафф {} в списке из {} эффектов", kind,
        target->buffsList.size());
  for (const Ref<IEffect>& effect : target->buffsList) {
    const Ref<Debuff> own = as<Debuff>(effect);
    if (!own) continue;
    trace(*this, "Проверяем дебафф: type={}, source={}, нужный source={}",
          enumName(own->debuffType), nameOf(own->source()), nameOf(source->ctrl));
    if (own->debuffType != debuffType || own->source() != source->ctrl) continue;
    sendToPeers(*target, *own);
    return trace(*this, "✅ Дебафф {} уже активен на {}", kind, id);
  }
  const AuraSourceData* record = recordOf(source);
  if (!record) return trace(*this, "❌ Не найден auraSource для {}", source->creatureID);
  trace(*this, "Найден источник ауры, количество аур: {}", record->auras.size());
  for (const AuraData& aura : record->auras) {
    trace(*this, "Проверка ауры: debuff={}, debuffType={}", nameOf(aura.debuff),
          aura.debuff ? enumName(aura.debuff->debuffType) : "null");
    if (!aura.debuff || aura.debuff->debuffType != debuffType) continue;
    trace(*this, "🆕 Создаём новый дебафф {} для {}, value: {}", kind, id, value);
    give(target, aura.debuff, {source, EffectKeyType::Debuff, {}, debuffType, value});
    return trace(*this, "✅ Дебафф добавлен на {}", id);
  }
}

void AuraManager::give(const Ref<Creature>& target, const Ref<IEffect>& model,
                       const AuraBuffKey& key) {
  const Ref<IEffect> copy = engine::clone(model);
  // Makes Creature::AddEffect() use this very object. If it made another copy, given_ would hold
  // an effect that never appears in buffsList, and the aura could not end it.
  copy->instance(true);
  // A time of 0 keeps the effect from running out by itself; it lasts until expire() or a removal.
  copy->_time = copy->_timeReal = 0;
  copy->value(float(key.value));
  copy->source(key.source->ctrl);
  given_.push_back({target, copy, key});
  // With fromNet set, AddEffect() sends nothing. Its event would carry the effect's own time,
  // while the one sent below lasts only remoteSeconds.
  target->AddEffect(copy, {.pop = false, .fromNet = true});
  sendToPeers(*target, *copy);
}

void AuraManager::RemoveExpiredAuraBuffs(const ActiveBuffs& activeAuraBuffs) {
  // Creatures that are not in the map were not judged in this pass and are left alone. A changed
  // value does not end an effect, as keys compare without it.
  for (const Given& one : given_)
    if (const auto judged = activeAuraBuffs.find(one.target);
        one.effect && judged != activeAuraBuffs.end() && !judged->second.contains(one.key))
      expire(*one.effect);
}

// --- Rules ---

bool AuraManager::IsAuraConditionMet(Ref<Character> source, const AuraData& aura) {
  switch (aura.activationCondition) {
    case AuraActivationCondition::OnBlock:
      return source->ctrl && source->ctrl->anim && source->ctrl->anim->getBool("Block");
    case AuraActivationCondition::OnCast:
      return false;
    case AuraActivationCondition::OnLowHealth:
      // At exactly 30, the aura is off.
      return source->HP_persent() < 30;
    default:
      return true;
  }
}

// Without a controller on either side, the answer is false even within one faction.
bool AuraManager::IsAlly(Ref<Creature> source, Ref<Creature> target) {
  return source->ctrl && target->ctrl && source->faction == target->faction;
}

// Tests the types as bits. A hero needs the Characters bit as well as the one for its side; other
// creatures need only the latter. With Enemies alone, a hostile monster passes and a hostile hero
// does not.
bool AuraManager::IsValidTarget(Ref<Creature> target, AuraTargetType allowedTypes,
                                c::Factions auraSourceFaction) {
  const auto allows = [&](AuraTargetType type) { return (int(allowedTypes) & int(type)) != 0; };
  return (!engine::is<Character>(target) || allows(AuraTargetType::Characters)) &&
         allows(target->faction == auraSourceFaction ? AuraTargetType::Allies
                                                     : AuraTargetType::Enemies);
}

// Anything that is not a Mob gives false.
bool AuraManager::IsUndead(Ref<Creature> creature) {
  const Ref<Mob> mob = as<Mob>(creature);
  return mob && mob->mobClass == MobClassess::undead;
}
