#include "game/monsters/ai/feeding.h"

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/layers.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/lists.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/companion.h"
#include "game/ui/hud/minimap.h"

COMPONENT(AI_DropItemFriend, targetItems, canBeFriendly, itemsCount, friendOnlyIfPlayerDrop,
          itemDistance, itemEatTimer, particles_onSeeEat, particles_onEat, particles_onFriend,
          angryOnlyIfStartEating, addItemToInventory, slowdownOnGetItem, chanceOnActivateEffect,
          sfx_onSeeEat, sfx_onEat, sfx_onFriend, healPersent_onEat, buff_onEatStopped, eatProgress,
          eatCount, resultItemsCount, nextAudioTimer)

using engine::Ref;
using engine::SceneObject;

static void display(const Ref<SceneObject>& particles, bool on) {
  if (particles) particles->setActive(on);
}

void AI_DropItemFriend::Initialize(Ref<AIController> aiController) {
  AI_Tag::Initialize(aiController);
  const auto mob = as<Mob>(_aiController->_creature);
  if ((mob && mob->mobClass == MobClassess::undead) || _aiController->_creature->isSummoned)
    return engine::destroy(Ref<engine::Component>(this));
  const auto [least, end] = itemsCount;
  resultItemsCount = least < end ? engine::random().range(least, end) : least;
}

bool AI_DropItemFriend::isFriend() const {
  return _aiController->_creature->faction == c::Factions::Human;
}

// --- To the food ---

bool AI_DropItemFriend::isHungry() const {
  return !isFriend() ||
         (!_aiController->HasTarget() && _aiController->_creature->HP_persent() < 95);
}

void AI_DropItemFriend::lookForFood() {
  _aiController->trigger->UpdateListItems();
  const std::vector<Ref<ItemDrop>> drops = _aiController->trigger->dropList;
  for (const Ref<ItemDrop>& drop : drops)
    if (drop->item && std::ranges::any_of(targetItems, [&](const Ref<SO_Item>& food) {
          return food->Name == drop->item->Name;
        })) {
      _aiController->secondTarget = &drop->object();
      OnSeeEat();
    }
}

bool AI_DropItemFriend::goForFood(float distance) {
  AIController& ai = *_aiController;
  const auto hasFood = [&] { return ai.secondTarget && ai.secondTarget->isActive(); };
  if (eatProgress == 0 && !hasFood()) {
    ai.secondTarget = nullptr;
    if (isHungry()) lookForFood();
  }
  if (!hasFood()) {
    if (eatProgress > 0) OnLooseEat();
    return false;
  }
  const engine::Vec2 there = ai.secondTarget->position();
  if (brain::squaredDistanceTo(ai, there) < itemDistance) {
    brain::halt(ai);
    ai.RotateTo(there);
    if (EatProcess()) {
      EatDone(ai.secondTarget);
      ai.secondTarget = nullptr;
    }
  } else {
    ai.run = true;
    ai.MoveMain(there, distance, true, {});
  }
  ai.UpdateAnimator();
  return true;
}

void AI_DropItemFriend::OnSeeEat() {
  display(particles_onSeeEat, true);
  show::sound(object().position(), sfx_onSeeEat);
  if (!angryOnlyIfStartEating) eatProgress = 0.01f;
}

void AI_DropItemFriend::OnLooseEat() {
  eatProgress = 0;
  Creature& creature = *_aiController->_creature;
  if (buff_onEatStopped && !isFriend()) creature.AddEffect(buff_onEatStopped);
  if (!creature.HitSound.empty())
    show::sound(object().position(), engine::random().pick(creature.HitSound));
  if (_aiController->EnsureAnim()) _aiController->anim->set("b_eating", false);
  display(particles_onEat, false);
}

// --- The meal ---

bool AI_DropItemFriend::EatProcess() {
  if (eatProgress == -1) return false;
  eatProgress += engine::time::step();
  const bool isDone = eatProgress >= itemEatTimer;
  if (!isDone && engine::time::nowSeconds() <= nextAudioTimer) return false;
  if (_aiController->EnsureAnim()) _aiController->anim->set("b_eating", !isDone);
  display(particles_onEat, !isDone);
  if (isDone) return true;
  if (!sfx_onEat.empty()) show::sound(object().position(), engine::random().pick(sfx_onEat), 0.5f);
  nextAudioTimer = engine::time::nowSeconds() + engine::random().range(0.25f, 0.4f);
  return false;
}

void AI_DropItemFriend::EatDone(Ref<SceneObject> food) {
  const auto drop = food->get<ItemDrop>();
  if (!drop)
    return engine::log::error(
        object().name + " ate something that is not an item! [" + food->name + "]", this);
  if (!friendOnlyIfPlayerDrop || drop->isPlayerDrop) ++eatCount;
  drop->LeaveCount();
  swallow(*drop);
  eatProgress = 0;    // so that this does not count as losing its food
  drop->DisableMe();  // also removes it in the other games
  Creature& creature = *_aiController->_creature;
  if (healPersent_onEat > 0) creature.AddHP(creature.HP_max() * healPersent_onEat);
  // Companions only heal, because they already follow.
  if (canBeFriendly && !isFriend() && eatCount >= resultItemsCount) SetAsFriendly();
  if (slowdownOnGetItem > 0) _aiController->speed_move *= 1 - float(slowdownOnGetItem) / 100;
}

void AI_DropItemFriend::swallow(const ItemDrop& drop) {
  Creature& creature = *_aiController->_creature;
  const auto drink = as<SO_ItemUsable>(drop.item);
  if (drink && chanceOnActivateEffect > 0 &&
      engine::random().percentChance(float(chanceOnActivateEffect))) {
    creature.AddEffect(drink->effect);
    show::sound(object().position(), drink->useSound);
  } else if (addItemToInventory) {
    hold(drop.item, drop.isPlayerDrop);
  }
}

// Keeps the item inside the monster until it dies.
void AI_DropItemFriend::hold(const Ref<SO_Item>& item, bool isPlayerDrop) {
  const auto mob = get<Mob>();
  if (!mob) return;
  const auto drop = held.emplace_back(item->CreateDrop());
  drop->get<ItemDrop>()->isPlayerDrop = isPlayerDrop;
  drop->setActive(false);
  mob->dropedGo.push_back(drop);
}

// --- Friends ---

void AI_DropItemFriend::SetAsFriendly() {
  AIController& ai = *_aiController;
  const auto hero = ownHeroNear(object().position());
  const auto master = hero ? as<PlayerController>(hero->ctrl) : Ref<PlayerController>();
  if (!master) return;
  display(particles_onFriend, true);
  ai.trigger->targetsList.clear();
  befriend(ai, *master);
  show::sound(object().position(), sfx_onFriend);
  eatProgress = 0;
  eatCount = 0;

  uncountFriend(ai);
}

void befriend(AIController& ai, PlayerController& master) {
  const auto creature = ai.get<Creature>();
  creature->faction = c::Factions::Human;
  if (ai.trigger) ai.trigger->faction = creature->faction;
  if (const auto pet = as<MobPet>(creature)) pet->companionType = MobPet::companionTypes::temp;
  master.AddPet(&ai.object(), false, false);
  if (const auto marker = ai.get<MinimapTarget>())
    marker->Replace(MinimapTarget::MinimapTypes::friendly);
  ai.object().layer = engine::layers::number("Pets");
}

void uncountFriend(AIController& ai) {
  GameManager& run = *GameManager::Instance;
  const bool wasCounted = contains(run.mobsGo, Ref(&ai.object()));
  run.RemoveMob(&ai);
  if (!wasCounted || run.locationType == LocationTypes::staticDungeon) return;
  run.NormalizeMobsList();
  run.CheckFloorIsCleared({});
}
