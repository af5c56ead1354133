#include "game/dungeon/usables/torch.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/net/drop_net_controller.h"
#include "game/net/usable.h"

COMPONENT(UO_Torch, activeTorch, torchDrop, torchItem, activateChance, active, manualLoaded)

using engine::Ref;

namespace {

// Returns the hero, or null if the creature is no hero or carries no torch.
Ref<Character> bearerOf(const Ref<SO_Item>& torch, const Ref<Creature>& creature) {
  const auto hero = engine::as<Character>(creature);
  return hero && hero->InventoryContainsItem(torch) ? hero : nullptr;
}

void prepareDrop(UO_Torch& holder) {
  if (holder.torchDrop) return;
  holder.torchDrop = holder.torchItem->CreateDrop();
  holder.torchDrop->get<ItemDrop>()->item->CanBeRecipe = false;  // already burning
  if (const auto run = GameManager::Instance)
    run->allItems.push_back(holder.torchDrop->get<ItemDrop>());
  holder.torchDrop->setActive(false);
}

// Drops the torch on the floor, where it remains. Another torch gets a new drop.
void takeOut(UO_Torch& holder) {
  holder.activeTorch->setActive(false);
  prepareDrop(holder);
  const auto thing = std::exchange(holder.torchDrop, {});
  const engine::Vec2 at = holder.object().position();
  const auto drop = thing->get<ItemDrop>();
  thing->position(at);
  drop->Init(0.1f);
  if (GameManager::isOnline() && drop->NetEntity) drop->NetEntity->SetPlayerDrop();
  GameManager::Instance->CreateLoot({thing}, at, false);
}

void putIn(UO_Torch& holder, Character& hero) {
  hero.RemoveItem(holder.torchItem, 1);
  holder.activeTorch->setActive(true);
  prepareDrop(holder);
  holder.torchDrop->get<ItemDrop>()->isPlayerDrop = true;
  show::text(holder.object().position(),
             engine::texts::translate("UI/Words/Used") + ": " + holder.torchItem->InGameTitle(),
             {1, 0, 1, 1}, 1.3f);
}

}  // namespace

void UO_Torch::Initialize() {
  Initialize(manualLoaded ? active : engine::random().shareChance(activateChance));
  NetController = get<UsableObjectNetController>();
  if (!GameManager::isOnline() || !NetController || !NetController->isAttached()) return;
  if (NetController->isOwner())
    NetController->CustomBool(active);
  else
    Initialize(NetController->CustomBool());
}

void UO_Torch::Initialize(bool burns) {
  active = burns;
  activeTorch->setActive(burns);
  prepareDrop(*this);
}

bool UO_Torch::Condition(Ref<Creature> hero) {
  if (GameManager::isOnline() && !(hero && hero->NetConfirm())) return false;
  return active || bearerOf(torchItem, hero);
}

void UO_Torch::OnUse() {
  if (!UO) return;
  UO->OverlapTarget();
  if (active)
    takeOut(*this);
  else if (const auto hero = bearerOf(torchItem, target()))
    putIn(*this, *hero);
  else
    return;
  active = !active;
}

void UO_Torch::OnUseDisable() {
  active = false;
  activeTorch->setActive(false);
  if (const auto hero = bearerOf(torchItem, target()); hero && hero->NetConfirm())
    hero->RemoveItem(torchItem, 1);
}

void UO_Torch::showUse() { NetController->CustomBool() ? Initialize(true) : OnUseDisable(); }

void UO_Torch::DisableIUO() { activeTorch->setActive(false); }
