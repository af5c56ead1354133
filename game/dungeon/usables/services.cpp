/*
 * Implements two ways to regain health: a healer that acts at once on use, and a bag that adds a
 * little in every step. The healer refuses if nobody it serves is unwell; in split screen or
 * online it serves the whole party, otherwise just its user. The bag remembers its sleeper until
 * that hero dies, moves off or is replaced.
 */
#include "game/dungeon/usables/services.h"

#include "engine/core/maths.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"

COMPONENT(UO_HealMe, healPersent, healValue, removeEffects_OnUse, randomEffects_buff,
          randomEffects_debuff, randomEffectsChance)
COMPONENT(UO_SleepingBag)

using engine::as, engine::Ref;

// --- Healing ---

namespace {

constexpr float neverAgain = -1;

bool servesAll() { return KeyBinding::isSplitScreen() || GameManager::isOnline(); }

}  // namespace

float UO_HealMe::cooldownLeft() const {
  // The marker stands for a wait without end; other times are left to `Altar`.
  return _time == neverAgain ? engine::infinity : Altar::cooldownLeft();
}

void UO_HealMe::DisableIUO() {
  Altar::DisableIUO();
  // Comes after the call to `Altar`, so that the marker is what remains in `_time`.
  if (timeUseOffset < 0) _time = neverAgain;
}

bool UO_HealMe::showRefusal() {
  // One of the listed debuffs is enough to count as unwell, even at full health. Missing 0.03
  // health is not, as it is below `scratch`.
  const auto isUnwell = [this](const Ref<Creature>& hero) {
    constexpr float scratch = 0.05f;  // too little to show in the numbers
    return hero && hero->alive &&
           (hero->HP_max() - hero->HP_cur() >= scratch ||
            std::ranges::any_of(removeEffects_OnUse,
                                [&](DebuffTypes kind) { return bool(hero->BuffsGet(kind)); }));
  };
  if (servesAll() ? std::ranges::any_of(GameManager::Instance->playerList, isUnwell)
                  : isUnwell(target()))
    return false;
  show::answer(object().position(), engine::texts::translate("UI/Warning/FullHealth"),
               {1, 1, 1, 1});
  return true;
}

void UO_HealMe::OnUse() {
  showUse();
  if (!servesAll()) return HealCreature(target());
  // The use is sent to all games, and each heals its own heroes.
  for (const Ref<Character>& hero : GameManager::Instance->Player_Local()) HealCreature(hero);
}

void UO_HealMe::HealCreature(Ref<Creature> creature) {
  if (!creature) return;
  effects::endHealingBlocks(*creature);
  const float most = creature->HP_max();
  // The gain stops at the maximum: with 200 at most, a share of 0.25 and 10 extra, a hero at 170
  // gets 30 instead of 60.
  creature->AddHP(std::min(most * healPersent + healValue, most - creature->HP_cur()), true);
  const std::size_t buffs = randomEffects_buff.size(), all = buffs + randomEffects_debuff.size();
  if (all > 0 && engine::random().shareChance(randomEffectsChance)) {
    // One draw covers both lists. With 2 buffs and 3 debuffs it gives 0 to 4, and 3 means the
    // debuff at index 1.
    const auto drawn = std::size_t(engine::random().range(0, int(all)));
    if (drawn < buffs)
      creature->AddEffect(randomEffects_buff[drawn], {.pop = true});
    else
      creature->AddEffect(randomEffects_debuff[drawn - buffs], {.pop = true});
  }
  for (const DebuffTypes kind : removeEffects_OnUse)
    if (const auto effect = creature->BuffsGet(kind)) creature->RemoveEffect(effect, 0);
}

// --- Sleeping ---

bool UO_SleepingBag::Condition(Ref<Creature> hero) {
  return engine::is<Character>(hero) && hero != _sleepingCharacter &&
         !GameManager::Instance->InBattle(hero);
}

void UO_SleepingBag::OnUse() {
  if (UO) UO->OverlapTarget();
  if (const auto hero = as<Character>(target())) _sleepingCharacter = hero;
}

// Heals in every step, but only shows it once per second. Only the sleeper's own place counts: the
// bag is told of only one hero who leaves, and that may be another one.
void UO_SleepingBag::OnStay() {
  constexpr float gain = 0.1f;
  if (!_sleepingCharacter) return;
  Character& hero = *_sleepingCharacter;
  // Authors of maps can enlarge the bag.
  const float reach = (get<engine::Collider>()->bounds().width + hero.coll->bounds().width) / 2;
  const engine::Vec2 bag = object().position(), sleeper = hero.object().position();
  // Widths of 2 and 1 give a reach of 1.5. Forgetting the sleeper lets the same hero lie down
  // again.
  if (!hero.alive || distance(bag, sleeper) > reach) {
    _sleepingCharacter = {};
    return;
  }
  hero.ST_cur(hero.ST_cur() + gain);
  // The counter only advances while health is missing, so steps 0, 50 and 100 of those are shown.
  if (hero.HP_cur() < hero.HP_max() && steps_++ % 50 == 0)
    hero.AddHP(gain);
  else
    hero.Creature::AddHP(gain, false);
}
