// AIController: how people stop fighting.
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/peace.h"
#include "game/net/protocol/floor_events.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/popups/notifications_manager.h"

using engine::Ref;

namespace {

void tell(NotificationsManager::PenMessages message) {
  if (NotificationsManager::Instance)
    NotificationsManager::Instance->ShowMessage(
        message, engine::texts::translate("Bestiary/NPCs/Trader"), {1, 1, 1, 1}, {}, 3);
}

bool takeFromHeroes(NPC& npc) {
  if (!GameManager::Instance) return false;
  bool found = false;
  for (const Ref<Character>& hero : GameManager::Instance->Player_Local()) {
    const std::size_t missing = npc.itsMyItemsList.size();
    hero->RemoveFromInventory(npc.itsMyItemsList);
    found |= npc.itsMyItemsList.size() < missing;
  }
  return found;
}

// Asks the other games, because only they know their heroes' bags.
void askFriends(const NPC& npc) {
  Event_AskedBack question(net::GlobalTargets::Others);
  const int count = std::min(int(npc.itsMyItemsList.size()), question.Things.length());
  for (int i = 0; i < count; ++i) question.Things[i](npc.itsMyItemsList[std::size_t(i)]->uniqueID);
  if (count > 0) question.Send();
}

}  // namespace

void peace::hear(Event_AskedBack& event) {
  const auto isAsked = [&](const Ref<SO_Item>& item) {
    return item && item->uniqueID != 0 &&
           std::ranges::any_of(event.Things, [&](auto& id) { return id() == item->uniqueID; });
  };
  for (const Ref<Character>& hero : GameManager::Instance->Player_Local()) {
    std::vector<Ref<SO_Item>> loot = hero->inventory;
    for (int place = worn::Ring1; place >= worn::Art3; --place)
      loot.push_back(worn::at(*hero, place));
    std::erase_if(loot, std::not_fn(isAsked));
    if (loot.empty()) continue;
    hero->RemoveFromInventory(loot);
    tell(NotificationsManager::PenMessages::heGotItemsBack);
  }
}

// Calms an angry person, who takes back what was stolen.
void AIController::NpcStopFight() {
  auto* npc = dynamic_cast<NPC*>(_creature.get());
  if (!npc) return;
  const engine::LayerMask mobs = engine::LayerMask::of({engine::layers::number("Mobs")});
  for (const auto& found : GetOverlapCircleResults(object().position(), 15, mobs))
    if (const auto mob = found->get<Mob>(); mob && mob->faction == c::Factions::Human)
      mob->lockAsTarget = true;

  using enum NotificationsManager::PenMessages;
  const bool pending = npc->HasUnresolvedStolenLoot();
  const bool hurt = npc->HP < npc->HP_max();
  if (!(pending || (npc->Type == NPC::NPC_Type::Trader && hurt)) ||
      !npc->TryBeginStolenLootReclaim())
    return;
  bool returned = !npc->itsMyItemsList.empty();
  if (pending) {
    returned |= takeFromHeroes(*npc);
    askFriends(*npc);
    returned |= ReclaimStolenGroundLoot(*npc);
  }
  if (hurt) {
    tell(heWillRememberIt);
  } else if (returned) {
    npc->Trader_AngryPrices(false);
    tell(heGotItemsBack);
  }
  npc->ClearStolenLootState();
}
