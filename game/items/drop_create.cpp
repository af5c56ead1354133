// Creates drops for items.
#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/asset_holder.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/lesson.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "game/net/drop_net_controller.h"

COMPONENT(AddParentLoot, targetMob, eachItemChance, items, addGems)

RECORD(DropQualitySounds, sfx_OnDrop_Rare, sfx_OnDrop_Epic, sfx_OnDrop_Legendary, sfx_OnGet_Rare,
       sfx_OnGet_Epic, sfx_OnGet_Legendary)

namespace {

using Thing = engine::Ref<engine::SceneObject>;
using engine::Vec2;

DropEffect effectOf(const SO_Item& item) {
  if (dynamic_cast<const SO_ItemEquip*>(&item)) return DropEffect::ITEM_EQUIP;
  return dynamic_cast<const SO_ItemUsable*>(&item) ? DropEffect::ITEM_USABLE
                                                   : DropEffect::ITEM_TRASH;
}

Thing usualTemplate() { return engine::resources::find<engine::SceneObject>("_DropItem"); }

void giveItem(const Thing& object, SO_Item& item, DropEffect effect) {
  object->name = ItemDrop::nameFor(item);
  const auto drop = object->get<ItemDrop>();
  drop->item = ItemDrop::ItemCopy(&item);
  drop->effect = effect;
  if (drop->itemSprite) drop->itemSprite->picture = item.Icon;
}

// Never spawns locally, WhenConnected asks GameManager::isOnline() at the moment of the drop, and
// Always goes through CustomNetwork without asking.
enum class Peers { Never, WhenConnected, Always };

// Creates the object, strips a private one of its network parts, gives it the item and calls
// WriteData last, when item and effect are already set. Returns an empty reference if the object
// could not be created. The model must carry an ItemDrop, because giveItem uses it without a
// check.
Thing makeDrop(SO_Item& item, const Thing& model, Vec2 place, Peers peers, DropEffect effect) {
  const bool shared =
      peers == Peers::Always || (peers == Peers::WhenConnected && GameManager::isOnline());
  const Thing object =
      shared ? CustomNetwork::Instantiate(model, place) : engine::spawn(model, {place});
  if (!object) return {};
  if (!shared) ItemDrop::KeepPrivate(object);
  giveItem(object, item, effect);
  if (const auto entity = shared ? object->get<DropNetController>() : nullptr) entity->WriteData();
  return object;
}

// --- A free spot beside a place ---

float awayFromZero(float x) { return x * 0.5f + (x < 0 ? -0.2f : 0.2f); }

// A spot is free when a circle of 0.2 around it touches no obstacle and the straight line from the
// viewpoint meets none. The line test rejects a spot that is clear in itself but lies behind an
// obstacle.
bool isFree(Vec2 spot, Vec2 viewpoint) {
  const auto obstacles = engine::LayerMask::of({8, 21});
  return engine::physics::inCircle(spot, 0.2f, obstacles).empty() &&
         !engine::physics::line(viewpoint, spot, obstacles);
}

Vec2 spotNear(Vec2 place, bool randomOffset) {
  // With randomOffset there are up to 51 tries; without it there are none and the place itself
  // comes back. It also comes back, untested, when all tries fail.
  for (int tries = randomOffset ? 51 : 0; tries > 0; --tries) {
    const Vec2 way = engine::random().inDisc();
    // awayFromZero halves each axis and pushes it out by 0.2: 0.6 becomes 0.5, -0.6 becomes -0.5
    // and 0 becomes 0.2. On both axes the spot is thus at least 0.2 from the place.
    const Vec2 spot = place + Vec2{awayFromZero(way.x), awayFromZero(way.y)};
    if (isFree(spot, place)) return spot;
  }
  return place;
}

}  // namespace

// --- Drops ---

Thing SO_Item::CreateDrop(Vec2 position, bool randomOffset) {
  return makeDrop(*this, dropObj ? dropObj : usualTemplate(), spotNear(position, randomOffset),
                  Peers::WhenConnected, effectOf(*this));
}

Thing SO_Item::CreateDrop() {
  // Stores the usual template in dropObj, which the other versions do not do, so later drops of
  // this item find it there.
  if (!dropObj) dropObj = usualTemplate();
  return makeDrop(*this, dropObj, {}, Peers::Never, effectOf(*this));
}

Thing SO_Item::CreateDrop(DropEffect dropEffect) {
  return makeDrop(*this, dropObj ? dropObj : usualTemplate(), {}, Peers::Never, dropEffect);
}

Thing SO_Item::CreateNetworkDrop() {
  return makeDrop(*this, dropObj ? dropObj : usualTemplate(), {}, Peers::Always, effectOf(*this));
}

Thing SO_Item::CreateDropWithPool(Vec2 position, bool randomOffset, bool networkIfPossible) {
  const auto assets = AssetsContainerManager::Instance();
  // Without a pool template CreateDrop takes over. It knows nothing of networkIfPossible and
  // shares the drop whenever the game is online.
  if (!assets || !assets->pool_drop_items.template_) return CreateDrop(position, randomOffset);
  const Vec2 spot = spotNear(position, randomOffset);
  const Thing& model = dropObj ? dropObj : assets->pool_drop_items.template_;
  Thing object;
  if (networkIfPossible && Controller::IsConnected() && model->get<DropNetController>()) {
    object = CustomNetwork::Instantiate(model, spot);
  } else {
    object = assets->pool_drop_items.Spawn(assets, spot, 0);
    if (object) ItemDrop::KeepPrivate(object);
  }
  if (!object) return {};
  // A pooled object may have been a drop before, so its old state is cleared before the new item
  // goes in.
  object->get<ItemDrop>()->ForgetPastLife();
  giveItem(object, *this, effectOf(*this));
  const auto drop = object->get<ItemDrop>();
  if (drop->effect == DropEffect::ITEM_EQUIP) drop->item->CreateUniqueID();
  return object;
}

// Differs from CreateDrop with the same parameters only in that the drop stays private in an
// online game too.
Thing SO_Item::CreateDropOld(Vec2 position, bool randomOffset) {
  return makeDrop(*this, dropObj ? dropObj : usualTemplate(), spotNear(position, randomOffset),
                  Peers::Never, effectOf(*this));
}

// --- Shared games ---

namespace {

void copyItem(const ItemDrop& from, ItemDrop& to) {
  to.item = ItemDrop::ItemCopy(from.item);
  to.effect = from.effect;
  to.Value = from.Value;
  to.wasLoaded = from.wasLoaded;
  to.isPlayerDrop = from.isPlayerDrop;
  to.hasPendingContainerEquipQuality = from.hasPendingContainerEquipQuality;
  to.pendingContainerEquipQuality = from.pendingContainerEquipQuality;
  // Initialised gear with a fixed quality hands that quality on as pending, unless the source
  // already had a pending one. This comes after the plain copies, which could otherwise overwrite
  // it.
  const auto gear = engine::as<SO_ItemEquip>(to.item);
  if (gear && gear->initialized && !from.hasPendingContainerEquipQuality && !gear->useRandomQuality)
    to.SetPendingContainerEquipQuality(gear->Quality);
}

}  // namespace

void ItemDrop::KeepPrivate(const Thing& object) {
  if (const auto controller = object->get<DropNetController>()) object->remove(*controller);
  if (const auto entity = object->get<engine::net::Entity>()) object->remove(*entity);
}

// Replaces a local drop by a shared one. On success the local object is destroyed and only the
// returned one may be used; if nothing could be created, the local drop itself comes back.
Thing ItemDrop::Share(Thing local, Vec2 place) {
  const auto drop = local->get<ItemDrop>();
  const std::string model = drop->item ? "_DropItem" : local->templateName();
  const Thing shared = CustomNetwork::Instantiate(model, place, local->angle());
  if (!shared) return local;
  const auto copy = shared->get<ItemDrop>();
  if (drop->item) copyItem(*drop, *copy);
  if (const auto taught = lesson::of(*drop)) lesson::put(*copy, taught);
  copy->UpgradeCoinsState(drop->Value);
  // Called once item, lesson and value are in place. The local object is destroyed after that,
  // because all three are read from it.
  if (const auto entity = shared->get<DropNetController>()) entity->WriteData();
  engine::destroy(local);
  return shared;
}

// --- Sounds of the better qualities ---

namespace {

engine::Ref<engine::Sound> soundForQuality(Qualities quality,
                                           const engine::Ref<engine::Sound>& rare,
                                           const engine::Ref<engine::Sound>& epic,
                                           const engine::Ref<engine::Sound>& legendary) {
  switch (quality) {
    case Qualities::RARE3:
      return rare;
    case Qualities::EPIC4:
      return epic;
    case Qualities::LEGENDARY5:
      return legendary;
    default:
      return {};
  }
}

}  // namespace

engine::Ref<engine::Sound> DropQualitySounds::GetSFX_OnDrop(Qualities quality) const {
  return soundForQuality(quality, sfx_OnDrop_Rare, sfx_OnDrop_Epic, sfx_OnDrop_Legendary);
}

// The clip is overwritten in any case. False means either a quality below RARE3, which has no
// sound, or a sound that was not assigned.
bool DropQualitySounds::TryGetSFX_OnDrop(Qualities quality,
                                         engine::Ref<engine::Sound>& clip) const {
  clip = GetSFX_OnDrop(quality);
  return static_cast<bool>(clip);
}

engine::Ref<engine::Sound> DropQualitySounds::GetSFX_OnGet(Qualities quality) const {
  return soundForQuality(quality, sfx_OnGet_Rare, sfx_OnGet_Epic, sfx_OnGet_Legendary);
}

bool DropQualitySounds::TryGetSFX_OnGet(Qualities quality, engine::Ref<engine::Sound>& clip) const {
  clip = GetSFX_OnGet(quality);
  return static_cast<bool>(clip);
}

// --- More for a monster ---

void AddParentLoot::started() {
  // A mob set beforehand wins over one found among the parents. Without either, neither items nor
  // gems are added.
  if (!targetMob) targetMob = object().getInParents<Mob>();
  if (!targetMob) return;
  for (const auto& item : items) {
    // Each entry rolls by itself: four items at a chance of 0.25 give one drop on average. Empty
    // entries are skipped before a roll is spent.
    if (!item || engine::random().unit() > eachItemChance) continue;
    const Thing object = item->CreateDrop(targetMob->object().position(), true);
    if (!object) continue;
    // CreateDrop may have made a shared object in an online game, so its network parts are removed
    // here.
    ItemDrop::KeepPrivate(object);
    targetMob->dropedGo.push_back(object);
    object->get<ItemDrop>()->DefInit(false);
    object->get<ItemDrop>()->item->CreateUniqueID();
    // Deactivated last, after DefInit and the new ID. The drop then waits in the mob's dropedGo
    // list, which the gems join below.
    object->setActive(false);
  }
  const auto assets = AssetsContainerManager::Instance();
  if (!assets || addGems < 1) return;
  const auto gems = assets->pool_drop_gems.Spawn(addGems, false);
  targetMob->dropedGo.insert(targetMob->dropedGo.end(), gems.begin(), gems.end());
}
