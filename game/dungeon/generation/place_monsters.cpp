/*
 * Fills a generated floor with stairs, traps, monsters, altars, a gate and monster heroes.
 * TryBuildOtherForRooms drives this for floors made of rooms: it settles the stairs room, goes
 * through the cells of every room but the first, and then adds the rarer things in large rooms and
 * at walls. The steps know of each other through the occupied cells, which later searches such as
 * FindLargestRoom skip, so their order matters. Monster levels come from GetRandomMobLvl, which
 * gathers progress and party for randomMonsterLevel. TryBuildHeroes works without rooms, on
 * availableTiles.
 */
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/net/session.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/furnishing/floor_lights.h"
#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/monster_level.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "game/net/run_events.h"

using c::TileTypes;
using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using placing::centreCell;
using placing::dice;
using placing::isFarFromHeroes;
using placing::occupyAround;
using placing::pickTemplate;
using placing::randomAngle;
using placing::registerMonster;
using placing::Templates;
using Mod = TowerMod::ModTypes;
using Prefs = FileBasedPrefs;

// --- Levels ---

int Generation::GetRandomMobLvl(bool isEnemy) {
  // The level depends on saved progress and the present heroes, not on the monster. isEnemy only
  // decides whether the tower's doubling may apply.
  MonsterLevelBasis basis;
  basis.depth = Prefs::GetInt(keys::curDeep, 1);
  basis.guildLevel = Prefs::GetInt(keys::guildLvl, 1);
  const auto run = GameManager::Instance;
  if (hasHero())
    for (const auto& hero : run->playerList)
      if (hero) {
        basis.heroLevels += hero->realLvl;
        // Divided per hero, so remainders are lost: two heroes of level 15 add 1 + 1 = 2, not 30 /
        // 8 = 3.
        basis.heroEighths += hero->realLvl / 8;
      }
  if (GameManager::isOnline()) {
    basis.partyBonus = GlobalEventListener_Dungeon::GetGlobalLvl(8) / 5;
    basis.peers = engine::net::peerCount();
  } else {
    const int heroClass = classOfLeader();
    basis.partyBonus = Prefs::GetInt(keys::realLvl_ + std::to_string(heroClass), 0) / 4;
  }
  basis.doubledByTower = isEnemy && TowerMod::isActive(Mod::MobsLvlsUp);
  constexpr const char* regions[] = {keys::catacombsEndless, keys::prisonEndless,
                                     keys::waterDungEndless, keys::ruinsEndless};
  // Counts up to the first region whose key is 0; later ones do not matter. Values of 3, 1, 0, 5
  // give 2. If none is 0, the result is 4, which switches off the cut for beginners.
  basis.openedRegions = int(
      std::ranges::find_if(regions, [](const char* key) { return Prefs::GetInt(key, 0) == 0; }) -
      regions);
  // A side effect of every level roll: the run's curDungLvl follows the saved depth.
  if (run) run->curDungLvl = basis.depth;
  return randomMonsterLevel(basis, dice());
}

void Generation::ApplyManualRoomMobLevel(Mob& mob, const PalaceRoom& roomTemplate) {
  if (mob.get<BossAI>() || mob.mobPriority > MobPriority::elite) return;
  // Rounding up keeps the level at 1 or more for any positive modifier: 0.5 times 3 gives 2.
  mob.lvl = int(std::ceil(roomTemplate.autoLvlModifier * float(GetRandomMobLvl(true))));
}

// --- The content of a floor of rooms ---

bool Generation::TryBuildOtherForRooms() {
  // Generation can start over, so the room copies of an earlier pass are removed first.
  for (const auto& copy : _instancedRooms)
    if (copy) engine::destroy(copy);
  _instancedRooms.clear();
  // On false a restart has already been requested, so nothing more may be built on this layout.
  if (!TryBuildOtherForRoomsBase()) return false;
  for (auto& room : rooms) {
    Ref<SceneObject> copy;
    BuildEnvironment(*room, copy);
    if (copy) _instancedRooms.push_back(copy);
  }
  placing::resolve(*this, randomMobsTempList);
  CreateMobsFromSpawnPoints();
  placing::removeStrayLaunchers(*this);
  ReBuildRoomsContent();
  BuildDecorations(false);
  ApplyManualRoomCustomOverlayTilesForAllRooms();
  ApplyRemoveTiles();
  if (GameManager::Instance) GameManager::Instance->Recalculate_AI_Range();
  return true;
}

bool Generation::TryBuildOtherForRoomsBase() {
  // Has to be settled first: BuildCreatures puts the stairs into this room, and the monster heroes
  // and altars keep away from it. A preset customExitRoomIndex takes precedence over the search.
  stairsRoomIndex = customExitRoomIndex == -1 ? FindStairsRoom() : customExitRoomIndex;
  if (stairsRoomIndex == -1) {
    engine::log::warning("!!! WARNING: BAD GENERATION", this);
    RestartGeneration();
    return false;
  }
  // TryMonster reads this limit, so it is raised before the rooms are filled. Floor 40 adds 10,
  // and floor 120 or deeper adds 30.
  GenerManager->maxMobsDefault += std::clamp(CurrentDeep() / 4, 0, 30);
  // Room 0 is the start room and gets no monsters or traps from this loop.
  for (int i = 1; i < int(rooms.size()); ++i)
    BuildCreatures(*rooms[std::size_t(i)], false, i == stairsRoomIndex);
  // Comes before the altars, which must avoid the room that the monster hero took.
  const int heroRoom = PlaceMonsterHeroes();
  PlaceAltars(heroRoom);
  PlaceGate();
  PlaceWallTraps();
  if (!rooms.empty()) TryBuildCharacterDeadBody();
  return true;
}

// Returns the farthest room from the start. Rooms that do not suit stairs are only a last resort.
int Generation::FindStairsRoom() const {
  // The search begins at distance 0 and skips room 0, so a floor with a single room gives -1,
  // which leads to a restart. Of equally distant rooms the first one wins.
  auto farthest = [&](auto isGood) {
    int best = -1;
    float distance = 0;
    for (int i = 1; i < int(rooms.size()); ++i) {
      const Room& room = *rooms[std::size_t(i)];
      const float own = (room.Center() - rooms[0]->Center()).squaredLength();
      if (own <= distance || !isGood(room)) continue;
      best = i;
      distance = own;
    }
    return best;
  };
  const int best = farthest(
      [](const Room& room) { return !room.manualRoom || room.manualRoom->canBeStairsRoom; });
  return best != -1 ? best : farthest([](const Room&) { return true; });
}

// Returns the largest generated room with a free centre, or -1.
int Generation::FindLargestRoom(std::initializer_list<int> without) const {
  // An index of -1 in without matches no room, so callers can pass a failed search on as it is.
  // Room 0 is never returned.
  int best = -1, size = 0;
  for (int i = 1; i < int(rooms.size()); ++i) {
    const Room& room = *rooms[std::size_t(i)];
    const Int2 centre = centreCell(room);
    if (room.S() <= size || room.manualRoom || std::ranges::count(without, i) ||
        GetOccupied(centre.x, centre.y))
      continue;
    best = i;
    size = room.S();
  }
  return best;
}

namespace {

// Whether a monster hero appears. The deeper the floor, the more of these rolls apply.
bool rollMonsterHero(int depth) {
  const bool two = TowerMod::isActive(Mod::HeroesTwo);
  const float chance = (two ? 0.45f : 0.38f) + (TowerMod::isActive(Mod::HeroesCaptains) ? 0.1f : 0);
  // One success is enough. On floor 15 without mods the chances are 0.38, 0.19 and about 0.13,
  // together about 0.56; on floors 3 to 5 only the last one is left.
  return (depth >= 15 && dice().shareChance(chance)) ||
         (depth >= 6 && dice().shareChance(chance / 2)) ||
         (depth >= 3 && dice().shareChance(chance / 3));
}

bool canMeetMonsterHeroes() {
  return !GameManager::isOnline() && Prefs::GetInt(keys::prison, 0) >= 1;
}

}  // namespace

int Generation::PlaceMonsterHeroes() {
  int room = -1;
  if (!canMeetMonsterHeroes()) return room;
  const int tries = TowerMod::isActive(Mod::HeroesTwo) ? 2 : 1;
  for (int i = 0; i < tries; ++i) {
    if (!rollMonsterHero(CurrentDeep())) continue;
    // If there is no other room, the second monster hero shares that of the first.
    if (const int found = FindLargestRoom({stairsRoomIndex}); found != -1) room = found;
    if (room == -1) continue;
    CreateMiniboss(*rooms[std::size_t(room)]);
    // Takes the room out of the next search, so that a second hero looks for another one.
    // CreateMiniboss does not ensure this itself, since a hero at a wall leaves the centre free.
    occupy(centreCell(*rooms[std::size_t(room)]));
  }
  return room;
}

void Generation::PlaceAltars(int heroRoom) {
  const float chance = TowerMod::isActive(Mod::RareAltars) ? 0.35f : 0.7f;
  const auto build = [&](std::initializer_list<int> without) {
    const int room = FindLargestRoom(without);
    if (room != -1)
      BuildAltars(*rooms[std::size_t(room)]);
    else if (auto clearing = placing::pickFrom(placing::clearings(*this)))
      BuildAltars(*clearing);
    // Is -1 if a clearing was used or no place was found; the second altar then has one room less
    // to avoid.
    return room;
  };
  const int first = dice().shareChance(chance) ? build({heroRoom, stairsRoomIndex}) : -1;
  // This roll does not depend on the first. Without RareAltars the chances are 0.7 and 0.35, so
  // about a quarter of the floors roll both.
  if (dice().shareChance(chance / 2)) build({heroRoom, stairsRoomIndex, first});
}

// Returns a function that tells whether a torch hangs at a place.
static auto torchesOf(const Floor& floor) {
  // The lights are captured by value, because the returned function outlives this call.
  return [lights = lightsOf(floor)](const Generation::WallPoint& point) {
    return std::ranges::any_of(lights, [&](const FloorLight& light) {
      return light.kind == FloorLight::Kind::Torch &&
             distance(light.position, point.position) < 0.7f;
    });
  };
}

// Returns a free cell in front of the middle of a generated room's wall, where no torch hangs.
std::optional<Generation::WallPoint> Generation::FindWallPoint(int tries) {
  // The tries are random, so an empty result does not prove that no wall is suitable. PlaceGate
  // therefore goes on to search a full list, while PlaceWallTraps just drops that trap.
  const auto isBehindTorch = torchesOf(*floor);
  for (int i = 0; i < tries; ++i) {
    const Room& room = *dice().pick(rooms);
    WallPoint point;
    // A hand-made room uses up the try: position stays zero, which stands for no wall found.
    if (!room.manualRoom) GetGoodWall(room, point.position, point.angle, 0);
    if (point.position != Vec2{} && !isBehindTorch(point)) return point;
  }
  return {};
}

void Generation::PlaceGate() {
  if (GameManager::isOnline() || CurrentDeep() < 2 || !dice().shareChance(0.75f) || Gates.empty())
    return;
  auto point = FindWallPoint(40);
  if (!point) {
    auto others = placing::freeWalls(*this);
    std::erase_if(others, torchesOf(*floor));
    point = placing::pickFrom(others);
  }
  if (!point) return;
  const int index = dice().range(0, int(Gates.size()));
  const auto gate = CreateOnWall(Gates, point->position, point->angle, true, index);
  // Drops the placed gate from the list by its template name, so that a later pick from this list
  // cannot repeat it.
  if (gate)
    std::erase_if(Gates, [&](const auto& g) { return g->templateName() == gate->templateName(); });
  occupyAround(*this, point->position);
}

void Generation::PlaceWallTraps() {
  // A result of 0 or less means no wall traps, and that covers more than half of the range.
  const int count = dice().range(-3, 3);
  if (trapsOnWalls_x3.empty()) return;
  for (int i = 0; i < count; ++i) {
    const auto point = FindWallPoint(15);
    if (!point || !placing::mayShootFrom(*this, point->position, point->angle)) continue;
    CreateOnWall(trapsOnWalls_x3, point->position, point->angle, true, -1);
    occupyAround(*this, point->position);
  }
}

// --- The cells of a room ---

void Generation::BuildCreatures(Room& room, bool character, bool stairsRoom) {
  // The room may have been filled before; its listed monsters are destroyed so that they do not
  // pile up.
  for (const auto& monster : room.monstersList)
    if (monster) engine::destroy(monster);
  room.monstersList.clear();
  const Int2 centre = centreCell(room);
  int monsters = 0;
  for (int x = room.x1; x < room.x2; ++x)
    for (int y = room.y1; y < room.y2; ++y) {
      const Int2 cell{x, y};
      // The centre is reserved for stairs or heroes and never rolls for a trap or monster, even if
      // it stays empty here. FindLargestRoom relies on free centres later.
      if (cell == centre) {
        if (stairsRoom) PlaceStairs(room, centre);
        if (character) StartHeroes(room, centre);
      } else if (!character && !room.manualRoom && floor->TileEquals(x, y, TileTypes::floor) &&
                 !TryTrap(room, cell)) {
        // Reached only if TryTrap left the cell alone, so a cell gets a trap or a monster, not
        // both. The result adds 0 or 1 to the count, which in turn lowers the chance for the next
        // cells.
        monsters += TryMonster(room, cell, monsters, stairsRoom);
      }
    }
}

void Generation::PlaceStairs(const Room& room, Int2 centre) {
  const PalaceRoom* model = room.manualRoom.get();
  const bool own = model && model->canBeStairsRoom && model->StairsPosition != Int2{-1, -1};
  const Int2 cell = own ? Int2{room.x1, room.y1} + model->StairsPosition : centre;
  CreateStairs(float(cell.x), float(cell.y));
  if (stairsOnThisFloor && !GameManager::isOnline()) stairsOnThisFloor->setParent(&object());
  // CreateStairs occupies the cells of the stairs. The centre is taken as well, even if a
  // hand-made room has its stairs elsewhere, so that nothing that looks for a free centre picks
  // this room.
  occupy(centre);
}

// The stairs are wider than a cell, and extend downwards from their position.
void Generation::CreateStairs(float x, float y) {
  const Int2 cell{int(x), int(y)};
  stairsOnThisFloor = placing::spawnByName(stairs, cell);
  // Stairs at (10, 5) take x from 9 to 11 in the rows 5 and 4.
  for (int side : {-1, 0, 1}) {
    occupy(cell + Int2{side, 0});
    occupy(cell + Int2{side, -1});
  }
}

// A hand-made start room keeps its own content, except for the monsters that its placeholders would
// spawn.
void Generation::StartHeroes(Room& room, Int2 centre) {
  const PalaceRoom* model = room.manualRoom.get();
  const bool own = model && model->canBeStartRoom && model->StartPosition != Int2{-1, -1};
  const Int2 cell = own ? Int2{room.x1, room.y1} + model->StartPosition : centre;
  room.characterRoom = true;
  CreateCharacter(float(cell.x), float(cell.y), true);
  occupy(centre);
}

// Returns true if the cell is used up, even if there was no trap to place.
bool Generation::TryTrap(Room& room, Int2 cell) {
  if (dice().unit() > (TowerMod::isActive(Mod::TrapsPower) ? 0.075f : 0.025f)) return false;
  if (!isFarFromHeroes(*this, cell)) return false;
  const bool isCommon = dice().shareChance(0.8f);
  // About one trap in five comes from the second list. On floors 1 to 3, or if that list is empty,
  // the roll ends here: the cell gets no monster, but it is not occupied and adds nothing to the
  // price.
  if (!isCommon && (CurrentDeep() <= 3 || trapsObjects2.empty())) return true;
  if (!isCommon || !TryWallTrap(cell))
    PlaceFloorTrap(isCommon ? trapsObjects1 : trapsObjects2, cell);
  room.price += isCommon ? 20 : 100;
  occupy(cell);
  return true;
}

bool Generation::TryWallTrap(Int2 cell) {
  // Returning false is no failure for the caller: TryTrap then puts a common floor trap on the
  // cell instead.
  if (trapsOnWalls.empty() || (CurrentDeep() == 1 && !GameManager::isEndless())) return false;
  const auto angle = placing::wallAngle(*floor, cell);
  if (!angle || !placing::mayShootFrom(*this, cell, *angle)) return false;
  CreateOnWall(trapsOnWalls, cell, *angle, true, -1);
  return true;
}

void Generation::PlaceFloorTrap(const Templates& traps, Int2 cell) {
  if (traps.empty()) return;
  const auto trap = placing::spawnByName(pickTemplate(traps), cell);
  if (trap && !GameManager::isOnline()) trap->setParent(&object());
}

bool Generation::TryMonster(Room& room, Int2 cell, int monsters, bool stairsRoom) {
  if (!isFarFromHeroes(*this, cell)) return false;
  const int alive = GameManager::Instance ? int(GameManager::Instance->mobsGo.size()) : 0;
  const int depth = CurrentDeep(), most = GenerManager->maxMobsDefault;
  // The chance per cell. On floor 11 without mods and with fewer than 10 monsters alive, it is
  // 0.15 + 0.07 + 0.05 + 0.015 = 0.285 for a room's first three monsters and 0.135 after them. The
  // share of the depth stops growing at floor 41.
  const float chance = (monsters < 3 ? 0.15f : 0) +
                       (TowerMod::isActive(Mod::MobsMany) ? 0.091f : 0.07f) +
                       std::clamp(float(depth - 1) * 0.005f, 0.f, 0.2f) + (alive < 10 ? 0.015f : 0);
  if (!dice().shareChance(chance)) return false;
  // The first four monsters of a room are exempt from both limits. With a maximum of 40 and 10
  // rooms, a room's share is 4, so a fifth is refused; with 60 it could hold six.
  if (monsters >= 4 && (monsters >= most / int(rooms.size()) || alive > most + depth / 3))
    return false;

  const auto monster = placing::placeMonster(*this, cell, placing::Wanderers::Allowed).object;
  if (!monster) return false;

  Creature& creature = *monster->get<Creature>();
  const int level = GetRandomMobLvl(true);
  // The bonus for the stairs room is added before fairLevel, so it is subject to that adjustment
  // too.
  creature.lvl = placing::fairLevel(*this, level + (stairsRoom ? dice().range(5, 12) : 0));
  registerMonster(monster);
  // BuildCreatures destroys only what is in this list when it fills the room again.
  room.monstersList.push_back(monster);
  room.price += creature.mobPrice;
  ++room.monstersCount;
  occupy(cell);
  return true;
}

// Places a monster from another location.
void Generation::PlaceWanderer(Int2 cell) {
  const auto spot = CustomNetwork::Instantiate(randomMob, Vec2(cell), randomAngle());
  if (!spot) return;
  const auto places = WorldManager::AllAvailableLocations();
  const auto wanderer = spot->get<RandomMob>();
  wanderer->next = "floor_" + engine::enumName(dice().pick(places));
  wanderer->Init();
  occupy(cell);
}

// --- Single monsters ---

void Generation::SpawnMobOnPosiiton(float x, float y, int lvlMod) {
  // Unlike TryMonster, this enters the monster in no room's list, price or count, and its level
  // does not pass through fairLevel. lvlMod is added to the rolled level: 0 for spawn points, the
  // depth for a captain's companions.
  const Templates& list = placing::monstersHere(*this);
  if (list.empty()) return;
  const auto& model = pickTemplate(list);
  const auto monster = placing::spawnByName(model, {x, y}, randomAngle());
  if (!monster) return;
  monster->get<Creature>()->lvl = lvlMod + GetRandomMobLvl(true);
  registerMonster(monster);
  occupy({int(x), int(y)});
}

void Generation::CreateMobsFromSpawnPoints() {
  for (const auto& spot : floorMobsTempList) {
    // A spot with a chance of 1 or more always passes, without a draw.
    if (spot->chance < 1 && dice().unit() > spot->chance) continue;
    const Vec2 at = spot->object().position();
    if (unreachableFloorTiles.contains({engine::toIntFloor(at.x), engine::toIntFloor(at.y)}))
      continue;
    SpawnMobOnPosiiton(at.x, at.y, 0);
  }
}

Int2 Generation::GetEmptySpaceInRoom(const Room& room) {
  // Only 31 random tries, so {-1, -1} can come back although a free cell is left. Callers have to
  // check for it.
  for (int i = 0; i < 31; ++i) {
    const int x = dice().range(room.x1, room.x2), y = dice().range(room.y1, room.y2);
    if (!GetOccupied(x, y)) return {x, y};
  }
  return {-1, -1};
}

// --- Monster heroes ---

namespace {

bool tryCaptain(const Ref<SceneObject>& hero) {
  if (!dice().shareChance(0.4f) || !TowerMod::isActive(Mod::HeroesCaptains)) return false;
  const auto mob = hero->get<Mob>();
  mob->SetHeroCaptain();
  // Set after the promotion, so that the health matches the maximum that applies to a captain.
  mob->HP = mob->HP_max();
  return true;
}

}  // namespace

void Generation::CreateMiniboss(Room& room) {
  const Int2 centre = centreCell(room);
  if (!MonsterHeroes_OnWall.empty() && dice().shareChance(0.35f)) {
    // If no wall is found, the room gets neither a hero nor doors; the other list is not tried.
    if (PlaceOnFirstWall(room, centre)) CreateDoors(room, false);
    return;
  }
  if (MonsterHeroes.empty()) return;
  const auto& model = pickTemplate(MonsterHeroes);
  const auto hero = engine::spawn(model, {room.Center(), randomAngle()});
  // Occupied before the loop below, which thereby skips the hero's own cell. Up to eight cells
  // around it remain, so a captain gets about three companions on average.
  occupy(centre);
  if (tryCaptain(hero))
    for (int x = centre.x - 1; x <= centre.x + 1; ++x)
      for (int y = centre.y - 1; y <= centre.y + 1; ++y)
        if (!GetOccupied(x, y) && dice().shareChance(0.4f)) {
          SpawnMobOnPosiiton(float(x), float(y), CurrentDeep());
          occupy({x, y});
        }
  CreateDoors(room, false);
}

// Places a monster hero at the first wall, going from the centre in a random direction.
bool Generation::PlaceOnFirstWall(const Room& room, Int2 centre) {
  constexpr struct {
    Int2 step;
    float angle;
  } ways[] = {{{-1, 0}, 0}, {{0, 1}, -90}, {{1, 0}, 180}, {{0, -1}, 90}};
  // The upper bound is exclusive, so this picks one of the four entries.
  const auto& [step, angle] = ways[dice().range(0, 4)];
  const int most = step.x != 0 ? room.Width() : room.Height();
  for (int i = 1; i <= most; ++i) {
    const Int2 cell = centre + step * i;
    if (floor->TileEquals(cell.x, cell.y, TileTypes::floor)) continue;
    // The first cell that is not floor counts as the wall, and the hero stands one step before it.
    // From the centre (10, 8) going left to a wall at x 6, that is (7, 8). If the wall is next to
    // the centre, it is the centre itself.
    const Int2 last = cell - step;
    engine::spawn(pickTemplate(MonsterHeroes_OnWall), {Vec2(last), angle});
    occupy(last);
    return true;
  }
  return false;
}

void Generation::TryBuildHeroes() {
  if (GameManager::isOnline() || Prefs::GetInt(keys::prison, 0) == 0 || MonsterHeroes.empty())
    return;
  // One roll decides for all heroes here, whereas PlaceMonsterHeroes rolls for each.
  if (!rollMonsterHero(CurrentDeep()) || availableTiles.empty()) return;
  const int heroes = TowerMod::isActive(Mod::HeroesTwo) ? 2 : 1;
  for (int i = 0; i < heroes; ++i)
    for (int pick = 0; pick < 35; ++pick) {
      const Int2 cell = dice().pick(availableTiles);
      // Keeps a squared distance of 48, almost 7 cells, from charPos, so the player's hero must be
      // placed first. An offset of (5, 5) gives 50 and passes; (4, 5) gives 41 and does not. After
      // 35 cells that are too close, this monster hero is left out.
      if ((cell - charPos).squaredLength() < 48) continue;
      const auto& model = pickTemplate(MonsterHeroes);
      const auto hero = engine::spawn(model, {Vec2(cell), randomAngle()});
      occupyAround(*this, cell);
      tryCaptain(hero);
      break;
    }
}
