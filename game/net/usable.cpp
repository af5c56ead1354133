#include "game/net/usable.h"

#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/levers.h"
#include "game/dungeon/usables/shrines.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/teleports.h"
#include "game/dungeon/usables/torch.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/scene_copies.h"

COMPONENT(UsableObjectNetController, customUO, instantiateOnStart, whoCanUse)

using engine::as;
using engine::Ref;

// --- Sharing ---

void UsableObjectNetController::started() {
  if (!net::connected() || isAttached()) return;
  if (net::isClient()) {  // replaced by the host's object
    if (const auto container = get<Container>()) {
      container->onDestroyEnabled = false;
      object().remove(*container);
    }
    return engine::destroy(Ref(&object()));
  }
  if (!instantiateOnStart) return sharing::attach(object());
  if (sharing::replace(object(), sharing::templateOf(object()))) engine::destroy(Ref(&object()));
}

void UsableObjectNetController::Attached() {
  sharing::shareChanges(entity()->object());
  const auto used = usable();
  if (!ownState() || !used) return;
  state().changed("CustomBool").add(this, [this](int) { UpdateCustomBool(); });
  if (const auto what = used->object().getInChildren<IUO>())
    isOwner() ? CustomBool(what->sharedFlag()) : what->sharedFlag(CustomBool());
  const auto statue = used->get<UO_SacrificeCompanion>();
  if (statue && !isOwner() && DungeonNetworkManager::Instance)
    DungeonNetworkManager::Instance->restoreOwnSide(*statue);
}

Ref<UsableObject> UsableObjectNetController::usable() const {
  return customUO ? customUO : get<UsableObject>();
}

// --- A door's lock, a torch's fire ---

UsableObjectState* UsableObjectNetController::ownState() const {
  return isAttached() ? dynamic_cast<UsableObjectState*>(&state()) : nullptr;
}

bool UsableObjectNetController::CustomBool() const {
  return ownState() && ownState()->CustomBool();
}

void UsableObjectNetController::CustomBool(bool value) {
  if (ownState()) ownState()->CustomBool(value);
}

void UsableObjectNetController::UpdateCustomBool() {
  const auto used = usable();
  if (used && used->_IUO) used->_IUO->sharedFlag(CustomBool());
}

void UsableObjectNetController::SendEvent_DoorTurned(bool opened) {
  if (!isAttached() || !isOwner()) return;
  Event_DoorTurned turned(entity());
  turned.Opened(opened);
  turned.Send();
}

void UsableObjectNetController::OnEvent(Event_DoorTurned& event) {
  const auto door = object().getInChildren<UO_Door>();
  if (door && !event.FromSelf()) door->ScenarioSetOpened(event.Opened());
}

// --- A use ---

void UsableObjectNetController::SendEvent_UO() {
  const auto used = usable();
  // Only this game knows the hero's keys.
  const auto door = used ? as<UO_Door>(used->_IUO) : nullptr;
  if (door && door->isLockedFor(door->target())) return used->OnUseRPC();
  if (isAttached() && !(used && !used->IsScenarioInteractionEnabled()))
    Event_OnUseUO(entity()).Send();
}

namespace {

// Returns the player's hero within reach of the object, or up to `moved` cells farther away.
Ref<Character> userOf(const UsableObject& used, int player, float moved) {
  const auto run = GameManager::Instance;
  if (!run) return {};
  const auto circle = used.get<engine::CircleCollider>();
  const float reach = (circle ? circle->radius() : 1) + moved;
  for (const auto& hero : run->playerList) {
    const auto entity = hero ? hero->get<net::Entity>() : nullptr;
    if (entity && entity->isAttached() && entity->owner() == player &&
        distance(engine::Vec2(hero->object().position()), engine::Vec2(used.object().position())) <=
            reach)
      return hero;
  }
  return {};
}

}  // namespace

bool UsableObjectNetController::isPerformedHere(const Event_OnUseUO& event) const {
  switch (whoCanUse) {
    case WhoCanUse::All:
      return true;
    case WhoCanUse::OnlyServer:
      return net::isHost();
    case WhoCanUse::OnlyClient:
      return net::isClient();
    case WhoCanUse::OnlyUser:
      return event.FromSelf();
  }
  return false;
}

// Portals that any player may create. All other usable objects belong to the host.
static bool isPlayersPortal(const Ref<IUO>& what) {
  const auto way = as<UO_Move_to_Location>(what);
  const auto run = GameManager::Instance;
  return as<UO_RandomTeleport>(what) ||
         (way && way->targetSceneID == "_shop" && run && !run->BossArena &&
          run->locationType == LocationTypes::generatedDungeon);
}

bool UsableObjectNetController::isAllowed(const Ref<IUO>& what, const Event_OnUseUO& event) const {
  constexpr int host = 1;
  if (entity()->owner() == host) return true;
  if (!isPlayersPortal(what)) return false;
  // Only the host can use a guest's portal to the shop, because no other game knows whether the
  // guest owns the rune for it.
  if (event.IsFromHost() || !as<UO_Move_to_Location>(what)) return true;
  if (event.FromSelf())
    show::answer(object().position(), engine::texts::translate("Network/UI/HostLeads"),
                 {1, 0.8f, 0.3f, 1});
  return false;
}

// Whether a player can have used the object: it must be active and near the hero. Objects that
// react to attacks can also be used by shots from afar.
static bool isInReach(const UsableObject& used, const Event_OnUseUO& event) {
  constexpr float slowNetwork = 4, farShot = 30;
  const bool canBeStruck = bool(used.object().getInChildren<ActivateOnAttack>());
  return event.FromSelf() || (used.object().isActiveInHierarchy() &&
                              userOf(used, event.RaisedBy(), canBeStruck ? farShot : slowNetwork));
}

void UsableObjectNetController::OnEvent(Event_OnUseUO& event) {
  const auto used = usable();
  if (!used) return;
  if (!used->_IUO) used->_IUO = used->object().getInChildren<IUO>();
  used->prepare();
  const Ref<IUO> what = used->_IUO;
  if (!isAllowed(what, event)) return;
  // If two players use crystals at once, the order decides which pairs open. So the host repeats
  // the guests' uses, and every game follows its order.
  const bool isOfRiddle = bool(as<UO_ActivatedCrystal>(what));
  const bool isTold = isOfRiddle && event.IsFromHost();
  if (!isTold && !isInReach(*used, event)) return;
  if (isOfRiddle && !isTold) {
    if (net::isHost()) Event_OnUseUO(entity()).Send();
    return;
  }
  if (isOwner() && as<UO_Torch>(what)) CustomBool(!CustomBool());
  if (as<UO_Stairs>(what)) return takeStairs(event);
  if (const auto door = as<UO_Door>(what)) {
    // Only the owner turns the door, in case two players use it at once.
    if (isOwner() && door->cooldownLeft() <= 0) door->ScenarioSetOpened(!door->opened);
    return;
  }
  // Somebody else has used it first. For the user, the pause may have ended slightly earlier.
  constexpr float moment = 1;
  if (what && what->cooldownLeft() > moment) return;
  if (isPerformedHere(event)) return performUse(used, event);
  // The altar's blessing comes from the host's game, but only the hero's own can end his debuffs.
  if (const auto altar = event.FromSelf() ? as<UO_Altar>(what) : Ref<UO_Altar>()) altar->cleanse();
  if (what) what->showUse();
}

// Performs the action for the player who used the object. A local hero beside it is set as the
// target again afterwards, and so keeps his button.
void UsableObjectNetController::performUse(const Ref<UsableObject>& used,
                                           const Event_OnUseUO& event) {
  const auto here = used->_IUO ? used->_IUO->target() : Ref<Creature>();
  const bool isOthers = !event.FromSelf() && used->_IUO;  // two players at once may have used it up
  const auto user = isOthers ? userOf(*used, event.RaisedBy(), 0.5f) : Ref<Character>();
  if (user) used->_IUO->target(user);
  used->OnUseRPC();
  if (user && used && used->_IUO && used->_IUO->target() == user) used->_IUO->target(here);
}

void UsableObjectNetController::takeStairs(const Event_OnUseUO& event) {
  const auto run = GameManager::Instance;
  if (!run) return;
  if (event.FromSelf()) run->UseCustomButton();
  // Allowed even if a hero has died, because the vote will say so. A guest may not know yet.
  if (net::isHost() && DungeonNetworkManager::Instance)
    DungeonNetworkManager::Instance->NextFloor();
}
