// AIController: people who stop fighting.
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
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
  for (const Ref<Character>& hero : GameManager::Instance->playerList) {
    if (!hero) continue;
    const std::size_t missing = npc.itsMyItemsList.size();
    hero->RemoveFromInventory(npc.itsMyItemsList);
    found |= npc.itsMyItemsList.size() < missing;
  }
  return found;
}

}  // namespace

// An angry person makes peace and takes back what was stolen.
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
