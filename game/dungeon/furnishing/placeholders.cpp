/*
 * Turns placeholders of hand-made rooms and scenes into their final content, or removes them.
 * Monsters and ground pieces are picked by land, spawned, and their placeholder is then discarded;
 * chests and depth lists choose by depth and chance; the other components keep or drop objects by
 * chance, weight or the walls around them. Some resolve themselves when created or started, while
 * RandomMob and RandomTile wait for a call to Init or Replace. The random choices draw on the dice
 * of the placing code or on weighted lists.
 */
#include "game/dungeon/furnishing/placeholders.h"

#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/cell_at.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(RandomMob, location, chance, catacombsMobs, cryptMobs, prisonMobs, tombMobs,
          waterDungMobs, ruinsMobs, grottoMobs, disableWalking, disableMeleeCombat,
          speedMovement_mod, speedAttack_mod, range_mod, lvl_mod, autoFindPlayer, next, ai)
COMPONENT(MobFloorPoint, chance)
RECORD(GenerationObject, minDeep, obj)
COMPONENT(RandomChest, defValue, objects, autoInitOnAwake, objectInChilds, resetRotation)
RECORD(ObjFloorReqHolder, obj, minFloor, normalFloor, chance, chanceAboveNormal)
COMPONENT(ObjectFloorRequired, objects, ignoreChance, destroyBadChildren)
COMPONENT(ObjectWithChance, onlyIfOtherEffects, chance, ElseObject)
COMPONENT(RequiredWalls, gridSize, considerRotation, centerOffset, checkGridArray, showDebugInfo)
COMPONENT(RandomChild, objects)
COMPONENT(RandomChildNoParams)
COMPONENT(RandomTile, location, tileType, catacombsBg, catacombsWall, catacombsFloor, cryptBg,
          cryptWall, cryptFloor, prisonBg, prisonWall, prisonFloor, tombBg, tombWall, tombFloor,
          waterDungBg, waterDungWall, waterDungFloor, ruinsBg, ruinsWall, ruinsFloor, grottoWall,
          grottoFloor, next, fails)

using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using placing::dice;
using placing::Templates;

namespace {

// Destroys the whole object, not just the component, so callers do nothing more after it.
void discard(const engine::Component& placeholder) { engine::destroy(Ref(&placeholder.object())); }

// Returns a copy of the list, so that callers can destroy children while they loop over it.
std::vector<Ref<SceneObject>> childrenOf(const SceneObject& parent) {
  return {parent.children().begin(), parent.children().end()};
}

// Spawned next to the placeholder, so that the new object is switched on and off with its room.
void putInPlaceOf(const SceneObject& placeholder, const Ref<SceneObject>& model) {
  // An inactive placeholder gets no replacement, though its caller still discards it.
  if (model && placeholder.isActive())
    engine::spawn(model, {placeholder.position(), placeholder.angle()}, placeholder.parent());
}

// --- Monsters ---

// Runs on the monster, because its placeholder is already destroyed.
engine::Routine findHero(Ref<AIController> ai) {
  while (!hasHero()) co_await engine::nextPhysicsStep();
  ai->_target = &GameManager::Instance->Player_Nearest(ai->object().position())->object();
  ai->pursuitDistance = 9999;
}

void giveLevel(Creature& creature, int lvlMod) {
  creature.lvl = Generation::GetRandomMobLvl(creature.faction != c::Factions::Human) + lvlMod;
  // In an ambush with this mod, level 4 at depth 5 becomes 4 * 3 + 5 * 3 / 2 = 12 + 7 = 19. The
  // division drops the half.
  if (GameManager::Instance && GameManager::Instance->location == Locations::_ambush &&
      TowerMod::isActive(TowerMod::ModTypes::Ambushes))
    creature.lvl = creature.lvl * 3 + FileBasedPrefs::GetInt(keys::curDeep, 0) * 3 / 2;
  if (const auto mob = creature.get<Mob>()) {
    // Init comes last, when the final level is set and autoSetLvl is off.
    mob->autoSetLvl = false;
    mob->Init();
  }
}

void adjust(AIController& ai, const RandomMob& spot) {
  // The walkable flag is cleared only if a walking behaviour was really removed.
  if (spot.disableWalking && ai.RemoveBehavior(BEHAVIORS::WALKABLE)) ai.b_walkable = false;
  if (spot.disableMeleeCombat) ai.RemoveBehavior(BEHAVIORS::COMBAT_MELEE);
  ai.speed_move *= spot.speedMovement_mod;
  // Attack speed divides the cooldown: a factor of 2 halves it. The factor must not be 0.
  ai.get<Creature>()->attackCD /= spot.speedAttack_mod;
  ai.agrRange *= spot.range_mod;
  ai.pursuitDistance *= spot.range_mod;
  // The sight collider is scaled by the same factor as agrRange, so that the two stay in step.
  if (const auto sight = ai.trigger ? ai.trigger->EnsureCollider() : nullptr)
    sight->radius(sight->radius() * spot.range_mod);
}

}  // namespace

void RandomMob::started() {
  // Covers a monster that is already assigned when the component starts; Replace starts the same
  // search for one that it spawns. Clients leave this to the host.
  if (autoFindPlayer && ai && !engine::net::isClient()) ai->start(findHero(ai));
}

void RandomMob::Init() {
  if (engine::net::isClient()) return;
  // A draw above the chance removes the placeholder without a monster.
  if (dice().unit() > chance) return discard(*this);
  // The scene name decides the land. If it yields none, or names this one boss floor, the location
  // set on the placeholder stays.
  if (next != "floor_waterDungBoss") location = landOfScene(next).value_or(location);
  Replace();
}

void RandomMob::Replace() {
  // The lists are passed in the order that valueForLand expects, with prison before crypt. This
  // differs from the order of the fields; RandomTile::Replace uses the same one.
  const Templates pool = valueForLand<Templates>(
      location,
      {catacombsMobs, prisonMobs, cryptMobs, tombMobs, waterDungMobs, ruinsMobs, grottoMobs});
  // With an empty pool or a failed spawn, ai keeps its earlier value, and the steps below apply to
  // that monster if there is one.
  if (!pool.empty())
    if (const auto made = CustomNetwork::Instantiate(placing::pickTemplate(pool),
                                                     object().position(), object().angle()))
      ai = made->get<AIController>();
  if (ai) {
    // Only a monster that faces almost exactly angle 0 gets a random direction. One that was
    // turned on purpose keeps its angle.
    const bool isUnturned = std::abs(engine::turnBetween(0, ai->object().angle())) < 0.16f;
    if (isUnturned) ai->object().angle(placing::randomAngle());
    giveLevel(*ai->get<Creature>(), lvl_mod);
    if (GameManager::Instance) GameManager::Instance->AddMob(ai, true);
    adjust(*ai, *this);
    // The search starts after adjust, so that range_mod does not scale the pursuit distance of
    // 9999 that findHero sets.
    if (autoFindPlayer) ai->start(findHero(ai));
  }
  discard(*this);
}

// --- Ground ---

void RandomTile::Init() {
  location = findLand(next, fails);
  Replace();
}

void RandomTile::Replace() {
  // The rows follow the values of TileTypes (0, 1, 2) and the columns follow the lands, so
  // tileType 2 reads the floor row. The grotto has no background piece and uses its wall there.
  const std::array<Ref<SceneObject>, 7> pieces[] = {
      {catacombsBg, prisonBg, cryptBg, tombBg, waterDungBg, ruinsBg, grottoWall},
      {catacombsWall, prisonWall, cryptWall, tombWall, waterDungWall, ruinsWall, grottoWall},
      {catacombsFloor, prisonFloor, cryptFloor, tombFloor, waterDungFloor, ruinsFloor,
       grottoFloor}};
  putInPlaceOf(object(), valueForLand(location, pieces[int(tileType)]));
  discard(*this);
}

// --- Things by depth ---

void RandomChest::created() {
  if (autoInitOnAwake && !engine::net::isClient()) Initialize();
}

void RandomChest::Initialize() {
  if (std::exchange(isResolved_, true)) return;  // both the generator and `created` call this
  // A negative defValue can lower the depth to 0 at the least: depth 2 with -3 gives 0.
  const int depth = std::max(0, FileBasedPrefs::GetInt(keys::curDeep, 1) + defValue);
  // Entries and children match by index. Going backwards keeps the lower indices valid after each
  // removal. At depth 5, entries with minDeep 1, 4 and 8 lose only the last.
  for (int i = int(objects.size()) - 1; i >= 0; --i) {
    if (objects[std::size_t(i)].minDeep <= depth) continue;
    objects.erase(objects.begin() + i);
    if (objectInChilds && i < object().childCount()) engine::destroy(object().child(i));
  }
  if (!objectInChilds) {
    // When the depth rules out every entry, the placeholder stays as it is.
    if (objects.empty()) return;
    putInPlaceOf(object(), dice().pick(objects).obj);
    return discard(*this);
  }

  const Templates left = childrenOf(object());
  if (left.empty()) return;
  const Ref<SceneObject> chosen = placing::pickTemplate(left);
  // Exactly one child survives. It may have been inactive in the room, so it is switched on
  // afterwards.
  for (const auto& child : left)
    if (child != chosen) engine::destroy(child);
  chosen->setActive(true);
  if (!resetRotation) return;
  // Takes the object's own turn out of each part: with the object at 90, a part at 120 ends at 30.
  for (SceneObject* part : chosen->children()) part->angle(part->angle() - object().angle());
}

int ObjFloorReqHolder::GetEffectiveChance(int depth) const {
  // With normalFloor 10, depth 9 uses chance and depth 10 uses chanceAboveNormal. Values below 1
  // switch the second chance off.
  return depth < normalFloor || normalFloor < 1 ? chance : chanceAboveNormal;
}

bool ObjFloorReqHolder::FailsFloorOrChanceCheck(int depth, int chanceMod, bool ignoreChance) const {
  if (depth < minFloor) return true;
  // Luck adds to the chance in percent points: chance 30 with luck 10 fails on a draw of 41 but
  // passes on 40.
  return !ignoreChance && chanceMod + GetEffectiveChance(depth) < dice().range(0, 100);
}

Ref<SceneObject> bestOf(const std::vector<ObjFloorReqHolder>& entries, bool ignoreChance) {
  const auto run = GameManager::Instance;
  int depth = FileBasedPrefs::GetInt(keys::curDeep, 1);
  // In a boss arena the boss level counts as the depth if it is higher than the stored one.
  if (run && run->BossArena && run->locationType == LocationTypes::bossArena)
    depth = std::max(depth, BossAI::GetLvl(false));
  const int luck = run ? run->PlayersGetPerkValue(PerkEffectTypes::drop_chestQuality) : 0;
  // Tried from the back, each entry with its own draw, so the list must be sorted by rising
  // minFloor for the deepest to come first. At depth 7, entries from floors 1, 5 and 10 are tried
  // as 5, then 1.
  for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry)
    if (entry->obj && !entry->FailsFloorOrChanceCheck(depth, luck, ignoreChance)) return entry->obj;
  // If every draw failed, chance is ignored, so that something appears whenever the depth permits
  // an entry at all.
  for (const ObjFloorReqHolder& entry : entries)
    if (entry.obj && entry.minFloor <= depth) return entry.obj;
  return {};
}

void ObjectFloorRequired::started() {
  if (isInEditor()) return;
  // bestOf relies on this order. Entries with equal minFloor keep their listed order, so the later
  // of them is tried first.
  std::ranges::stable_sort(objects, {}, &ObjFloorReqHolder::minFloor);
  const Ref<SceneObject> chosen = bestOf(objects, ignoreChance);
  if (chosen) chosen->setActive(true);
  for (const ObjFloorReqHolder& entry : objects) {
    // Comparing objects rather than entries spares the chosen one even if it is listed twice.
    if (!entry.obj || entry.obj == chosen) continue;
    if (const auto container = entry.obj->get<Container>()) {
      container->Master = {};  // so that breaking it angers nobody
      engine::destroy(Ref<Component>(container));
    }
    destroyBadChildren ? engine::destroy(entry.obj) : entry.obj->setActive(false);
  }
}

// --- Things by chance ---

void ObjectWithChance::created() {
  // The draw is made before the setting is read, so it uses up one random number either way.
  const bool misses = dice().unit() > chance;
  // A miss counts as a hit if the object depends on the effects option and that option is off.
  if (!misses || (onlyIfOtherEffects && !SettingsManager::vid_otherEffects())) {
    if (ElseObject) engine::destroy(ElseObject);
    return;
  }
  if (ElseObject) ElseObject->setActive(true);
  discard(*this);
}

void RandomChild::created() {
  const auto choice = WeightedRandom_Object::GetRandomItem(objects);
  // Without a choice all children stay. A choice with an empty item, in contrast, removes them
  // all.
  if (!choice) return;
  const Ref<SceneObject> chosen = choice->item;
  for (const auto& child : childrenOf(object()))
    if (child != chosen) engine::destroy(child);
  if (chosen) chosen->setActive(true);
}

void RandomChildNoParams::started() {
  const Templates children = childrenOf(object());
  if (children.empty()) return;
  // The other children are only hidden, not destroyed as in RandomChild.
  const Ref<SceneObject> chosen = placing::pickTemplate(children);
  for (const auto& child : children)
    if (child) child->setActive(child == chosen);
}

// --- Things that need walls ---

bool RequiredWalls::contains(int x, int y) const {
  return x >= 0 && y >= 0 && x < gridSize.x && y < gridSize.y;
}

std::size_t RequiredWalls::cellCount() const {
  // A negative size counts as 0 cells, so the product cannot turn two negative sides into a
  // positive count.
  return std::size_t(std::max(0, gridSize.x) * std::max(0, gridSize.y));
}

bool RequiredWalls::GetGridCell(int x, int y) const {
  // Cells outside the grid, and all cells of an array with the wrong length, read as not required.
  return contains(x, y) && checkGridArray.size() == cellCount() &&
         checkGridArray[std::size_t(x + y * gridSize.x)];
}

void RequiredWalls::SetGridCell(int x, int y, bool value) {
  // After a change of gridSize the old marks are dropped, since their indices no longer match the
  // cells.
  if (checkGridArray.size() != cellCount()) checkGridArray.assign(cellCount(), false);
  if (contains(x, y)) checkGridArray[std::size_t(x + y * gridSize.x)] = value;
}

Grid<bool> RequiredWalls::GetGrid() const {
  Grid<bool> grid(gridSize.x, gridSize.y);
  for (int x = 0; x < gridSize.x; ++x)
    for (int y = 0; y < gridSize.y; ++y) grid(x, y) = GetGridCell(x, y);
  return grid;
}

void RequiredWalls::SetGrid(const Grid<bool>& grid) {
  if (Int2{grid.width(), grid.height()} != gridSize) return;
  for (int x = 0; x < gridSize.x; ++x)
    for (int y = 0; y < gridSize.y; ++y) SetGridCell(x, y, grid(x, y));
}

Int2 RequiredWalls::GetRotatedPosition(Int2 center, int gridX, int gridY) const {
  // The middle cell maps to the centre: width 3 gives steps -1, 0 and 1, while width 4 gives -2 to
  // 1.
  const Int2 step = Int2{gridX - gridSize.x / 2, gridY - gridSize.y / 2} + centerOffset;
  if (!considerRotation) return center + step;
  // The step is turned around the centre and only then brought back to a cell, because a slanted
  // angle leaves it between cells.
  const engine::Vec2 turned = engine::Vec2(step).turned(object().angle());
  return center + cellAt(turned);
}

void RequiredWalls::started() {
  if (checkGridArray.size() != cellCount()) checkGridArray.assign(cellCount(), false);
  const auto manager = GenerationManager::Instance;
  // Without a floor nothing can be checked, so the object stays and only a warning is logged.
  if (!manager || !manager->GEN || !manager->GEN->floor)
    return engine::log::warning(
        "RequiredWalls: Не удалось получить доступ к GenerationManager или floor", this);
  const engine::Vec2 at = object().position();
  const Int2 center = cellAt(at);
  for (int x = 0; x < gridSize.x; ++x)
    for (int y = 0; y < gridSize.y; ++y) {
      const Int2 cell = GetRotatedPosition(center, x, y);
      const c::TileTypes tile = manager->GEN->floor->GetTile(cell.x, cell.y);
      // Only marked cells matter, and any tile type below floor satisfies them. The first marked
      // cell with floor or a higher type removes the object.
      if (!GetGridCell(x, y) || tile < c::TileTypes::floor) continue;
      if (showDebugInfo) {
        engine::log::info(
            fmt::format("RequiredWalls: Тайл в позиции ({}, {}) не является стеной (тип: {})",
                        cell.x, cell.y, engine::enumName(tile)));
        engine::log::info("RequiredWalls: Удаляем объект " + object().name +
                          " - не все необходимые стены найдены");
      }
      return discard(*this);
    }
}
