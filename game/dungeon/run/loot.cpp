// The loot of monsters and broken things, and where it drops.
#include "game/dungeon/run/loot.h"

#include <functional>

#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/pet_skills.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/notes.h"
#include "game/flow/places.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/items/lesson.h"
#include "game/items/rules.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/ui/inventory/inventory_manager.h"

namespace {

using engine::as, engine::Vec2;
using Thing = engine::Ref<engine::SceneObject>;
using Loot = std::vector<Thing>;

// --- Gems ---

int rollGems(MobPriority rank, int level) {
  struct Row {
    int from, below, least;
  };
  const Row rows[] = {{0, 0, 0},  // no gems for normal monsters
                      {-1, 2, 0},
                      {0, 3, 0},
                      {3, std::min(3 + level / 5, 15), 5},
                      {5, std::min(4 + level / 3, 25), 7},
                      {5, std::min(5 + level / 3, 25), 7}};
  const Row& row = rows[int(rank)];
  int gems = std::max(engine::random().range(row.from, row.below), row.least);
  if (gems < 1)
    gems = engine::toIntTowardZero(float(rank) * 1.2f + float(engine::random().range(-5, 3)));
  return int(std::ceil(float(gems) * 1.3f));
}

void addGems(Loot& loot, const Mob& mob) {
  if (mob.mobPriority == MobPriority::normal || mob.faction == c::Factions::Human) return;
  int count = rollGems(mob.mobPriority, mob.lvl);
  if (mob.upper == MobUppers::demonic) count = std::min(count, 2);
  const auto assets = AssetsContainerManager::Instance();
  if (count < 1 || !assets) return;
  const Loot gems = assets->pool_drop_gems.Spawn(count, false);
  loot.insert(loot.end(), gems.begin(), gems.end());
}

// --- Special drops ---

void addEventDrop(GameManager& run, Loot& loot) {
  auto& special = run.dropOnThisFloor;
  if (special.empty() || loot.empty() || !engine::random().shareChance(run.chanceGenerate) ||
      FileBasedPrefs::GetInt(keys::maxRaids) <= 2)
    return;
  const int index = engine::random().range(0, int(special.size()));
  const auto found = special[std::size_t(index)];
  if (!found || FileBasedPrefs::GetInt(found->item->Name) != 0) return;
  if (const Thing object = found->item->CreateDrop(DropEffect::EVENT)) {
    object->setActive(false);
    loot.push_back(object);
  }
  special.erase(special.begin() + index);
}

// Returns an unknown entry, or null if 29 draws only found known ones.
template <class Kind>
engine::Ref<Kind> randomUnknown(const std::vector<engine::Ref<Kind>>& list, auto isKnown) {
  for (int draws = 29; draws > 0; --draws)
    if (const auto& drawn = engine::random().pick(list); drawn && !isKnown(*drawn)) return drawn;
  return {};
}

// Creates a special drop, which stays inactive until it falls.
Thing createSpecialDrop(const char* name, const engine::Ref<engine::Asset>& brought) {
  const Thing object =
      brought ? engine::spawn(engine::resources::find<engine::SceneObject>(name)) : Thing();
  if (!object) return {};
  object->setActive(false);
  lesson::put(*object->get<ItemDrop>(), brought);
  return object;
}

Thing petSkillDrop(const std::vector<engine::Ref<PetSkill>>& skills) {
  return createSpecialDrop("_DropItemPetSkill", randomUnknown(skills, [](const PetSkill& s) {
                             return s.IsAvailable();
                           }));
}

Thing towerModDrop(const std::vector<engine::Ref<TowerMod>>& mods) {
  return createSpecialDrop("_DropItemTowerMod",
                           randomUnknown(mods, [](const TowerMod& m) { return m.IsOpened(); }));
}

// Notes from places that are still ahead would give away the story.
Thing noteDrop(const std::vector<engine::Ref<Note>>& notes) {
  return createSpecialDrop("_DropItemNote", randomUnknown(notes, [](const Note& n) {
                             return !WorldPlace::isOpen(n._categoryLocation) || n.WasFounded();
                           }));
}

// --- Others ---

constexpr int walls = 8;

engine::LayerMask obstacles() { return engine::LayerMask::of({walls, 21, 25}); }

// Ghosts can die in walls, where nobody could pick up their loot.
Vec2 movedOutOfWalls(Vec2 place, const Character& hero) {
  const auto paths = engine::PathGrid::Instance;
  if (!paths || !engine::physics::atPoint(place, engine::LayerMask::of({walls}))) return place;
  return paths->reachable(hero.object().position(), place);
}

bool isSame(const engine::Ref<SO_Item>& a, const engine::Ref<SO_Item>& b) {
  if (!a || !b || a->Name != b->Name) return false;
  const auto gearA = as<SO_ItemEquip>(a), gearB = as<SO_ItemEquip>(b);
  return !gearA || !gearB || gearA->Quality == gearB->Quality;
}

}  // namespace

// --- Loot ---

void GameManager::CreateLoot(std::vector<Thing> loot, engine::Ref<Mob> mob, bool useOffset) {
  addEventDrop(*this, loot);
  addGems(loot, *mob);
  TrySpawnSpecialDrop(mob, useOffset);
  start(LootCoroutine(loot, mob->object().position(), useOffset, 0));
}

void GameManager::CreateLoot(std::vector<Thing> loot, Vec2 position, bool useOffset) {
  start(LootCoroutine(loot, position, useOffset, 0));
}

void GameManager::CreateLoot(std::vector<Thing> loot, Thing origin, bool useOffset) {
  const Vec2 position = origin ? Vec2(origin->position()) : Vec2();
  start(LootCoroutine(loot, position, useOffset, GetLootSpawnClearance(origin)));
}

void GameManager::TrySpawnSpecialDrop(engine::Ref<Mob> mob, bool useOffset) {
  const auto boss = as<BossAI>(mob->ctrl);
  if (!boss) return;
  const float chance = mob->mobPriority == MobPriority::hero ? 0.25f : 0.5f;
  Thing drop;
  if (!boss->dropPetSkills.empty() && engine::random().shareChance(chance * 0.2f) &&
      FileBasedPrefs::GetInt(keys::petSkillSystemActive) > 0)
    drop = petSkillDrop(boss->dropPetSkills);
  else if (!boss->dropModsList.empty() && engine::random().shareChance(chance * 0.25f) &&
           FileBasedPrefs::GetInt(keys::obsidianTowerEndless) > 0)
    drop = towerModDrop(boss->dropModsList);
  if (drop) CreateLoot({drop}, mob->object().position(), useOffset);
}

void GameManager::TrySpawnSpecialDrop(engine::Ref<Container> container, bool useOffset) {
  Thing drop;
  if (!container->dropPetSkills.empty() && engine::random().shareChance(0.25f) &&
      FileBasedPrefs::GetInt(keys::petSkillSystemActive) > 0)
    drop = petSkillDrop(container->dropPetSkills);
  else if (!container->dropTowerMods.empty() && engine::random().shareChance(0.25f) &&
           FileBasedPrefs::GetInt(keys::obsidianTowerEndless) > 0)
    drop = towerModDrop(container->dropTowerMods);
  else if (!container->dropNotes.empty() &&
           engine::random().shareChance(container->dropNotesChance))
    drop = noteDrop(container->dropNotes);
  if (drop) CreateLoot({drop}, container->object().position(), useOffset);
}

namespace {

struct Heap {
  Loot waiting;  // in reverse order
  std::function<void(Thing)> drop;
};

std::vector<Heap*> falling;  // all heaps that are still dropping; each belongs to a running routine

void dropNext(Heap& heap) {
  Thing object;
  while (!object && !heap.waiting.empty()) {
    object = heap.waiting.back();
    heap.waiting.pop_back();
  }
  if (object) heap.drop(object);
}

}  // namespace

// Drops one thing per frame, so that much loot does not slow down the game.
engine::Routine GameManager::LootCoroutine(std::vector<Thing> loot, Vec2 position, bool useOffset,
                                           float minClearance) {
  const auto hero = Player_Nearest(position);
  if ((IsConnected() && !IsServer()) || !hero) co_return;
  const float range = loot.size() > 15 ? 0.7f : loot.size() < 8 ? 0.25f : 0.4f;
  const float nearest = std::max(range, minClearance);
  const float farthest = std::max(range + 0.5f, minClearance + 0.3f);
  const Vec2 source = movedOutOfWalls(position, *hero);

  Heap heap{{loot.rbegin(), loot.rend()}, [&](Thing object) {
              const Vec2 place = useOffset ? GetPointNearby(source, nearest, farthest)
                                           : GetPointNearbySimple(source, range);
              if (IsConnected()) object = ItemDrop::Share(object, place);
              const auto drop = object->get<ItemDrop>();
              drop->customDir = place - position;
              object->position(place);
              object->setActive(true);
              drop->Init(0);
            }};
  falling.push_back(&heap);
  const engine::OnExit done([&heap] { std::erase(falling, &heap); });
  while (!heap.waiting.empty()) {
    dropNext(heap);
    co_await engine::nextFrame();
  }
}

void dropWaitingLoot() {
  for (Heap* heap : falling)
    while (!heap->waiting.empty()) dropNext(*heap);
}

// --- Free places ---

float GameManager::GetLootSpawnClearance(Thing origin) {
  float clearance = 0;
  if (!origin) return clearance;
  for (const auto& collider : origin->getAllInChildren<engine::Collider>()) {
    if (collider->isTrigger() || !collider->isActiveAndEnabled()) continue;
    const engine::Rect bounds = collider->bounds();
    const Vec2 away = bounds.centre() - Vec2(origin->position());
    clearance = std::max(clearance, std::max(bounds.width, bounds.height) / 2 + away.length());
  }
  return clearance;
}

Vec2 GameManager::GetPointNearby(Vec2 origin, float minDistance, float maxDistance) {
  auto& random = engine::random();
  const auto around = [&](float distance) {
    return origin + Vec2::fromAngle(random.range(0.f, 360.f)) * distance;
  };
  for (int tries = 0; tries < 10; ++tries) {
    const Vec2 place = around(random.range(minDistance, maxDistance));
    if (!ObstacleToTarget(origin, place, 0) && !ObstacleAroundPosition_Circle(place, 0.15f))
      return place;
  }
  if (!ObstacleAroundPosition_Circle(origin, 0.15f)) return origin;
  for (int tries = 0; tries < 10; ++tries)
    if (const Vec2 place = around(maxDistance); !ObstacleAroundPosition_Circle(place, 0.15f))
      return place;
  return origin;
}

Vec2 GameManager::GetPointNearbySimple(Vec2 origin, float maxDistance) {
  for (int tries = 0; tries < 46; ++tries) {
    const Vec2 place = origin + engine::random().inDisc() * maxDistance;
    if (!ObstacleToTarget(origin, place, 0)) return place;
  }
  return origin;
}

bool GameManager::ObstacleToTarget(Vec2 source, Vec2 target, float offset) {
  const Vec2 way = target - source;
  return static_cast<bool>(engine::physics::ray(source, way, way.length() + offset, obstacles()));
}

bool GameManager::ObstacleAroundPosition_Circle(Vec2 position, float radius) {
  return !engine::physics::inCircle(position, radius, obstacles()).empty();
}

void GameManager::UpdateActiveLootCounter(bool plus) { activeLoot += plus ? 1 : -1; }

// --- Lists of items ---

void GameManager::RemoveItemFromList(std::vector<engine::Ref<SO_Item>>& list,
                                     engine::Ref<SO_Item> item, bool removeAll) {
  for (std::size_t i = list.size(); i-- > 0;) {
    if (!isSame(list[i], item)) continue;
    list.erase(list.begin() + std::ptrdiff_t(i));
    if (!removeAll) return;
  }
}

bool GameManager::ListContainsItem(const std::vector<engine::Ref<SO_Item>>& list,
                                   engine::Ref<SO_Item> item) {
  return std::ranges::any_of(list, [&](const auto& entry) { return isSame(entry, item); });
}

bool GameManager::ListContainsItem(const std::vector<engine::Ref<SO_ItemEquip>>& list,
                                   engine::Ref<SO_Item> item) {
  return std::ranges::any_of(list, [&](const auto& entry) { return isSame(entry, item); });
}

std::string GameManager::GetItemTitleAndColor(engine::Ref<SO_Item> item, engine::Colour& colour) {
  colour = item->TitleColour({0.88f, 0.88f, 0.88f, 1});
  return item->InGameTitle();
}
