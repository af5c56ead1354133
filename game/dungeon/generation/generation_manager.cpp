/*
 * Chooses between loading a saved floor and building one, and puts the heroes in it. created()
 * gathers the references and calls GenerateFunction, which first tries to take back heroes from a
 * KeptRaid, then asks ShouldRestore, and so ends in LoadSavedDungeon or StartGenerator.
 * StartGenerator seeds the random numbers, then uses a generator or a fixed layout according to
 * mapType. An exception on this path is logged and leads to another scene. The seasonal components
 * at the end alter the floor's settings and lists, so they have to run before generation reads
 * them.
 */
#include "game/dungeon/generation/generation_manager.h"

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/furnishing/seasons.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/layouts/cave.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/places.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/policy.h"
#include "game/persistence/records.h"
#include "game/persistence/waiting_floor.h"
#include "game/ui/hud/minimap.h"

COMPONENT(GenerationManager, _dungeonSaving, useCustomCP, useCustomCP_camera,
          customCharacterPosition, mapType, width, height, autoIncreaseSizeWithDeep, offset,
          DoubleResolution, caveGenerationChance, roomsCount, failsMax, roomsOffset, maxMobsDefault,
          maxMobsAtRoom, useSeed, customSeed, drawGizmos, backGroundGO, minPosition, maxPosition,
          ObstaclesMask, cameraAmbient, floorStartPoint)
COMPONENT(MOD_GenerationManager)

using c::MapTypes;
using engine::Ref;
using engine::SceneObject;
using engine::texts::isBlank;
using Prefs = FileBasedPrefs;

Ref<GenerationManager> GenerationManager::Instance;
bool GenerationManager::_genFailsSanitizedThisSession = false;

namespace {

// Ties a player index to the hero class chosen for it. snapshot() gives an empty string for a raid
// that is set aside, so callers treat that case like having no kept hero.
struct LocalPlayer {
  int index;
  int heroClass() const { return classOfPlayer(index); }
  std::string snapshot() const {
    const KeptRaid raid = KeptRaid::of(heroClass());
    return raid.isSetAside() ? "" : raid.hero;
  }
};
constexpr LocalPlayer firstPlayer{0}, secondPlayer{1};

bool localHeroExists() {
  return GenerationManager::HasExistingLocalPlayer(0) ||
         (KeyBinding::isSplitScreen() && GenerationManager::HasExistingLocalPlayer(1));
}

bool isGuest(const Ref<GameManager>& run) { return run && run->IsConnected() && !run->IsServer(); }

// The fallback serves a component created before GameManager::Instance is set. The result can
// still be null, so test it before use.
Ref<GameManager> runOf(const engine::Component& component) {
  return GameManager::Instance ? GameManager::Instance
                               : component.object().getInParents<GameManager>();
}

// With a seed, the floor of each depth is always the same, whatever was played before. Without one,
// every floor is random.
void seedFloor() {
  const std::uint64_t seed = engine::Game::current()->options().seed;
  if (!seed) return;
  const int depth = Prefs::GetInt(keys::curDeep, 1), fails = Prefs::GetInt(keys::genFails, 0);
  // Seed 7 at depth 3 with genFails 2 gives 7000021 + 303 + 2 = 7000326. A changed genFails
  // therefore gives other numbers at the same depth.
  engine::floorRandom().seed(seed * 1'000'003 + std::uint64_t(depth) * 101 + std::uint64_t(fails));
}

template <class Placeholder>
void fillPlaceholders(const std::string& location) {
  for (auto& place : engine::findAll<Placeholder>()) {
    place->next = location;
    place->Init();
  }
}

}  // namespace

void GenerationManager::created() {
  Instance = this;
  wasGenerated = false;
  GEN = get<Generation>();
  // Both references must be in place before GenerateFunction, which uses them within this call. A
  // _dungeonSaving that is already set is kept.
  if (!_dungeonSaving) _dungeonSaving = object().getInParents<DungeonSaving>();
  GenerateFunction();
}

// Tagged objects are searched too, so a hero is found even when there is no GameManager or it does
// not know the player. A tagged object without a PlayerController is passed over.
bool GenerationManager::HasExistingLocalPlayer(int playerID) {
  if (GameManager::Instance && GameManager::Instance->Player_Mine(playerID)) return true;
  return std::ranges::any_of(engine::findByTag("Player"), [&](const Ref<SceneObject>& object) {
    const auto control = object->get<PlayerController>();
    return control && control->playerID() == playerID;
  });
}

void GenerationManager::GenerateFunction() {
  const Ref<GameManager> run = runOf(*this);
  if (_dungeonSaving) {
    _dungeonSaving->ForcedFullLoadOnce(Prefs::GetInt(keys::ForcedFullLoading, 0) == 1);
    // Cleared once read, so the forced load applies to this floor alone.
    if (_dungeonSaving->ForcedFullLoadOnce()) Prefs::SetInt(keys::ForcedFullLoading, 0);
  }
  // Declared outside the try so that the catch can tell a failed restore from other failures; only
  // the former is passed to noteFailedLoad.
  bool isRestoring = false;
  try {
    const bool heroesReturned = mapType != MapTypes::CUSTOM_MAP && TakeBackHeroes();
    // Returned heroes rule out a restore: ShouldRestore is not even asked, and the floor is
    // started afresh for them.
    isRestoring = !heroesReturned && ShouldRestore(run);
    if (isRestoring) {
      isRestored_ = true;
      LoadSavedDungeon();
      wasGenerated = true;
    } else {
      // Forgets the last floor's minimap. Guests keep it, as they may be returning to this floor.
      if (run && run->locationType == LocationTypes::generatedDungeon && !isGuest(run))
        MinimapFowController::ClearSavedMinimap();
      Prefs::ManualySave();
      StartGenerator();
    }
    if (ClustersManager::Instance && run)
      for (const auto& hero : run->Player_Local())
        ClustersManager::Instance->AddTarget(&hero->object());
    // The first floor of the session to get this far without an exception clears the stored count.
    // This must follow StartGenerator, because seedFloor reads genFails. Later floors leave the
    // count alone here.
    if (!_genFailsSanitizedThisSession) Prefs::SetInt(keys::genFails, 0);
    _genFailsSanitizedThisSession = true;
  } catch (const std::exception& e) {
    engine::log::error(std::string("ERROR: ") + e.what(), this);
    if (isRestoring) DungeonSaving::noteFailedLoad();
    const bool isCamp = Generation::GetActiveSceneName() == "_shop";  // the camp itself has failed
    Fading::LoadScene(isCamp ? "Base" : "_shop", false, true, true);
  }
}

// Restores heroes who went home during a raid and now continue it. Their `KeptRaid` stays until the
// run has a save of its own, which never happens in a boss's hall.
bool GenerationManager::TakeBackHeroes() {
  const bool isOnline = GameManager::isOnline();
  if (HasExistingLocalPlayer(0)) return false;
  if (KeyBinding::Instance) KeyBinding::Instance->CheckSecondPlayer();  // the player may have left
  const bool split = KeyBinding::isSplitScreen();
  if (isBlank(firstPlayer.snapshot()) && !(split && !isBlank(secondPlayer.snapshot())))
    return false;
  useCustomCP = true;
  // The heroes must exist before the loop, which relies on Player_Mine finding one for each index
  // it loads.
  GEN->CreateCharacter(0, 0, true);
  for (const LocalPlayer& player : {firstPlayer, secondPlayer}) {
    const std::string snapshot = player.snapshot();
    // In split screen, one player may have a kept hero and the other none, who is then skipped.
    // Without split screen, index 1 is ignored even if its class has a kept raid.
    if (snapshot.empty() || (player.index == 1 && !split)) continue;
    _dungeonSaving->LoadCharacterFromString(snapshot, player.index, player.heroClass());
    GameManager::Instance->Player_Mine(player.index)->LoadItems(true);
  }
  if (isOnline)
    Prefs::SetInt("PlayWithChar_" + std::to_string(firstPlayer.heroClass()),
                  engine::Date::local().dayOfYear());
  return true;
}

bool GenerationManager::ShouldRestore(const Ref<GameManager>& run) const {
  using Policy = DungeonSaveLoadPolicy;
  using Save = WaitingFloor::Save;
  if (isGuest(run) || !WaitingFloor::isWaiting()) return false;

  const bool isCamp = run && run->location == Locations::_shop;
  if (Policy::ShouldBlockAutosaveLoad(WaitingFloor::has(Save::Automatic),
                                      WaitingFloor::has(Save::Left), HasExistingLocalPlayer(0),
                                      bool(KeyBinding::Instance), KeyBinding::isSplitScreen(),
                                      HasExistingLocalPlayer(1)) ||
      Policy::ShouldBlockCampSaveLoadOnExistingPlayer(isCamp, localHeroExists()))
    return false;
  // Each kind of scene needs its own kind of save, so a dungeon save alone does not restore the
  // camp. StartFixedLayout handles that case.
  const bool isDungeon =
      std::ranges::count(WorldManager::AllDungeonLocations(), Generation::GetActiveSceneName());
  return (isDungeon && DungeonSaving::HasSavePrefs(false)) ||
         (isCamp && DungeonSaving::HasStaticPrefs(false));
}

namespace {

void dig(GenerationManager& floor, WorldPlace::Floors kind) {
  using enum WorldPlace::Floors;
  floor.GEN->Init();
  // Rooms is settled without drawing a random number. For Either with a caveGenerationChance of
  // 0.7, a draw of 0.6 runs Generate and one of 0.8 runs GenerateCats.
  if (kind == Rooms ||
      (kind == Either && engine::floorRandom().unit() < floor.caveGenerationChance))
    return floor.GEN->Generate();
  floor.get<GenerateCave>()->GenerateCats();
}

}  // namespace

void GenerationManager::StartGenerator() {
  seedFloor();
  // A mapType known to WorldPlace is settled here and never reaches the switch. Seeding comes
  // first because dig may draw from floorRandom.
  if (const WorldPlace* place = WorldPlace::find(mapType)) return dig(*this, place->floors);
  switch (mapType) {
    case MapTypes::PALACE:
    case MapTypes::_LAIR:
    case MapTypes::_MAZE:
      return dig(*this, WorldPlace::Floors::Rooms);
    case MapTypes::BOSS:
      GEN->TryBuildCharacterDeadBody();
      return CustomPosition();
    case MapTypes::_SHOP:
    case MapTypes::_AMBUSH:
    case MapTypes::_TREASURY:
    case MapTypes::_MINIBOSS:
      return StartFixedLayout();
    case MapTypes::CUSTOM_MAP:
      return UpdateShadowSoon();
    default:
      CustomPosition();
      wasGenerated = true;  // the scene has a fixed layout; monsters wait for this flag
  }
}

void GenerationManager::StartFixedLayout() {
  const Ref<GameManager> run = runOf(*this);
  // True for a camp that opens with no first hero and no camp save while a dungeon save waits.
  // Recovery then goes around CustomPosition: it begins before the heroes are created and finishes
  // afterwards.
  const bool needsHeroes = mapType == MapTypes::_SHOP && run && run->location == Locations::_shop &&
                           !HasExistingLocalPlayer(0) && !DungeonSaving::HasStaticPrefs(false) &&
                           DungeonSaving::HasSavePrefs(false) && WaitingFloor::isWaiting();
  const bool recovers =
      needsHeroes && _dungeonSaving->TryBeginColdCampCharacterRecoveryFromDungeonSave();
  // A guest skips the placeholders and CustomPosition here; WaitWhileFloorGenerate runs in their
  // place.
  if (isGuest(run)) {
    GEN->start(GEN->WaitWhileFloorGenerate(false));
  } else {
    fillPlaceholders<RandomMob>(Prefs::GetString(keys::loc, ""));
    CustomPosition();
    if (recovers) _dungeonSaving->FinishColdCampCharacterRecoveryFromDungeonSave();
  }
  UpdateShadowSoon();
}

void GenerationManager::LoadSavedDungeon() {
  const Ref<GameManager> run = runOf(*this);
  if (run && run->location == Locations::dirtDung) GEN->storeDestrData = true;
  if (GEN->storeDestrData) {
    GEN->objectsOnWallCache.emplace();
    GEN->destroyableWallsCache.emplace();
  }
  _dungeonSaving->LoadFloor();
  // The catch in GenerateFunction receives this, notes the failed load and leaves the scene.
  if (!_dungeonSaving->dung) throw std::runtime_error("there is no saved floor");
  GEN->Init();

  // Both fields must be set before CustomPosition, or the heroes would not start at the saved
  // position.
  useCustomCP = true;
  customCharacterPosition = _dungeonSaving->dung->position;
  DungeonSaving::welcomeSecondPlayer(*_dungeonSaving->dung);
  CustomPosition();
  _dungeonSaving->LoadObjects();
  if (const auto stairs = engine::findByTag("Stairs"); !stairs.empty())
    GEN->stairsOnThisFloor = stairs[0];

  const bool isArena = run && run->BossArena;
  if (isArena && DungeonSaving::HasStaticPrefs(false)) {
    // A failure here is only logged, so the restore goes on. Without this inner try it would reach
    // GenerateFunction, which would leave the scene. If filling RandomTile fails, RandomMob is
    // skipped as well.
    try {
      fillPlaceholders<RandomTile>(Prefs::GetString(keys::loc, ""));
      fillPlaceholders<RandomMob>(Prefs::GetString(keys::loc, ""));
    } catch (const std::exception& e) {
      engine::log::error(std::string("DS.RandomTile error: ") + e.what(), this);
    }
    DungeonSaving::keepAsReserve(DungeonSaving::Place::Camp);
    DungeonSaving::RemoveStaticSaves();
  } else {
    Prefs::SetInt(keys::helloFromGates, 0);  // still set if the program ended behind a gate
    // The floor's save has the heroes as they were before the gate, so this updates them.
    if (!_dungeonSaving->dung->fullSaving) _dungeonSaving->saveHeroesAlone();
    DungeonSaving::keepAsReserve(DungeonSaving::Place::Floor);
    DungeonSaving::RemoveSaves();
  }
  // The Left mark goes only when no floor save remains and, in an arena, no camp save either. An
  // arena that has used its camp save while a floor save still exists keeps the mark.
  if (!DungeonSaving::HasSavePrefs(false) && !(isArena && DungeonSaving::HasStaticPrefs(false)))
    WaitingFloor::forget(WaitingFloor::Save::Left);
  UpdateShadowSoon();
}

// Scheduled on GEN and holding GEN itself, so the callback does not reach through this component.
void GenerationManager::UpdateShadowSoon() {
  GEN->later("UpdateShadow", 0.05, [generator = GEN] { generator->UpdateShadow(); });
}

void GenerationManager::CustomPosition() {
  const engine::Vec2 start = useCustomCP ? customCharacterPosition : engine::Vec2{};
  GEN->CreateCharacter(start.x, start.y, useCustomCP_camera);
  // Searching after a delay also finds stairs that are created after this call.
  later("SetStairsForced", 0.1, [this] { SetStairsForced(); });
}

void GenerationManager::SetStairsForced() {
  const auto stairs = engine::findByTag("Stairs");
  // Without stairs the reference is cleared, so that none from an earlier search stays behind.
  GEN->stairsOnThisFloor = stairs.empty() ? Ref<SceneObject>() : stairs[0];
}

// --- Seasons ---

namespace {

// Returns the floor's own component, not that of another season.
template <class T, class Seasonal>
Ref<T> findOnFloor() {
  // GameManager's object goes in front so that its children are searched first. The cast below is
  // needed because a seasonal component derives from T and so counts as one.
  std::vector<Ref<SceneObject>> roots = engine::findByTag("GameController");
  if (GameManager::Instance) roots.insert(roots.begin(), &GameManager::Instance->object());
  for (const auto& root : roots)
    for (const auto& found : root->getAllInChildren<T>())
      if (!dynamic_cast<Seasonal*>(found.get())) return found;
  return {};
}

template <class T>
void replace(T& value, const T& seasonal) {
  if (seasonal) value = seasonal;
}

template <class T>
void append(std::vector<T>& list, const std::vector<T>& seasonal) {
  list.insert(list.end(), seasonal.begin(), seasonal.end());
}

}  // namespace

// The base created() is not called, so this component never becomes Instance and generates
// nothing. Instance may still be unset at this point, and then the floor's manager is searched
// for.
void MOD_GenerationManager::created() {
  if (!SeasonsObject::allows(*this)) return;
  auto floor = Instance ? Instance : findOnFloor<GenerationManager, MOD_GenerationManager>();
  const auto& [r, g, b, a] = cameraAmbient;
  // A red of 0.1 alone gives 0.01, which passes the threshold and is applied. All zeros leave the
  // floor's colour as it is.
  if (floor && r * r + g * g + b * b + a * a >= 1e-10f) floor->cameraAmbient = cameraAmbient;
}

void MOD_Generate::created() {
  if (!SeasonsObject::allows(*this)) return;
  const auto manager = GenerationManager::Instance;
  // GenerationManager::created fills in GEN, so until then the floor's Generation has to be
  // searched for.
  auto floor = manager && manager->GEN ? manager->GEN : findOnFloor<Generation, MOD_Generate>();
  if (!floor) return;
  replace(floor->wallsTile, wallsTile);
  replace(floor->floorTile, floorTile);
  replace(floor->shadowTemplate, shadowTemplate);
  // The variations are replaced as a whole, whereas the lists below are extended and keep the
  // floor's own entries.
  if (!shadowTemplateVariations.empty()) floor->shadowTemplateVariations = shadowTemplateVariations;
  append(floor->Altars, Altars);
  append(floor->destrObjects1, destrObjects1);
  append(floor->destrObjects2, destrObjects2);
  append(floor->destrObjects3, destrObjects3);
  append(floor->GenerateOnAnyFloor.mobsList, GenerateOnAnyFloor.mobsList);
  // In front, because the first surface sets how their layer acts, and snow covers all others.
  floor->randomTile.insert(floor->randomTile.begin(), randomTile.begin(), randomTile.end());
  append(floor->decorations, decorations);
  append(floor->decorOnWalls, decorOnWalls);
}
