/*
 * Changes scenes behind a black curtain and sometimes inserts a camp, an ambush or a treasury
 * between two floors. LoadScene stores where to resume, chooses the real target and starts
 * FadeToBlack, which darkens the screen, saves the run and loads the scene. The Fading of the next
 * scene starts black and clears once the floor, or for a guest also the hero, is ready. In a
 * network session only the host loads the scene. Fades count unscaled time, because game time is
 * stopped while leaving alone.
 */
#include "game/flow/fading.h"

#include "engine/animation/tween.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/purse.h"
#include "game/dungeon/run/run_end.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/heroes/statistics.h"
#include "game/input/player_input_manager.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/persistence/dungeon_saving.h"

COMPONENT(Fading, fadeImage, loadDelay, duration, savePrefsOnLoad, disableIfReloadDung)

using engine::Colour;
using engine::Ref;
using Prefs = FileBasedPrefs;

Ref<Fading> Fading::Instance;

namespace {

constexpr Colour black{0, 0, 0, 1}, clear{0, 0, 0, 0};
constexpr const char* camp = "_shop";  // used if nothing else can be loaded

bool isIn(const std::string& scene, std::initializer_list<std::string_view> names) {
  return std::ranges::find(names, scene) != names.end();
}

// False for the scenes between two runs, where no run can be resumed.
bool isPlace(const std::string& scene) {
  // Decides whether a scene may be stored as the place to resume, so a new scene outside of runs
  // has to be added to this list.
  return !isIn(scene, {"Base", "characters", "world", "mainMenu"});
}

float bestPerkValue(PerkEffectTypes perk) {
  const auto run = GameManager::Instance;
  return run ? static_cast<float>(run->PlayersGetPerkValue(perk)) / 100 : 0;
}

std::string randomAmbush(bool shared) {
  static const std::vector<std::string> all{"_ambush", "_ambush2", "_ambush3", "_ambush4_bridge"};
  // The upper bound is exclusive. A shared run draws only from the first three, so the last entry
  // must stay the one that is for single players.
  return all[std::size_t(engine::random().range(0, shared ? 3 : 4))];
}

std::string randomTreasury(bool shared) {
  static const std::vector<std::string> all{"_treasury1", "_treasury3", "_treasury4",
                                            "_treasury5", "_treasury6", "_treasury7"};
  // As with ambushes, the last entry is left out of shared runs.
  return all[std::size_t(engine::random().range(0, shared ? 5 : 6))];
}

// Returns the place that the heroes visit between two floors, or an empty text.
std::string chooseSidePlace(const GameManager& run, const std::string& target) {
  if (run.BossArena || !isPlace(target)) return {};
  // Each draw happens only if those before it failed. With chances of 0.12, 0.06 and 0.05, a
  // treasury comes up in 0.88 * 0.94 * 0.05, or about 4.1% of cases.
  if (engine::random().shareChance(Fading::TraderChance(Prefs::GetInt(keys::bld_campChance)))) {
    // TraderChance measures the distance to the last camp from this floor.
    Prefs::SetInt(keys::lastShopFloor, run.curDungLvl);
    CharacterStatisticDatabase::AddValue_All_Simple(
        CharacterStatisticDatabase::StatisticTypesChilds::floors_camps, false);
    return camp;
  }
  if (engine::random().shareChance(Fading::AmbushChance())) return randomAmbush(run.IsConnected());
  if (engine::random().shareChance(Fading::TreasuryChance()))
    return randomTreasury(run.IsConnected());
  return {};
}

// Stores where to resume the run if it is interrupted now.
void storeDestination(const std::string& target, bool comesBack) {
  // Copied before prevLocation can change below. It is replaced by the current scene only if that
  // is one of the dungeon locations.
  Prefs::SetString(keys::prevLoc_temp, Prefs::GetString(keys::prevLocation, ""));
  // Going to a menu or the base leaves the stored location as it was.
  if (!isPlace(target)) return;
  Prefs::SetString(keys::loc, target);
  if (!comesBack) return;
  const std::string here = Generation::GetActiveSceneName();
  Prefs::SetString(keys::prevLocation, here);
  if (std::ranges::count(WorldManager::AllDungeonLocations(), here))
    Prefs::SetString(keys::prevLoc_temp, here);
}

void load(const std::string& target, bool useLoadingScreen) {
  std::string scene = target;
  // The loading screen takes its target from this key. It must not be its own target, so that case
  // falls through to the camp.
  if (useLoadingScreen && target != Fading::loadingScreenScene) {
    Prefs::SetString(keys::sceneName, target);
    scene = Fading::loadingScreenScene;
  } else if (target.empty() || target == Fading::loadingScreenScene) {
    scene = camp;
  }
  // A scene that cannot be loaded leads to the camp, so the player is not left behind a black
  // screen.
  try {
    engine::scenes::load(scene);
  } catch (const std::exception& e) {
    engine::log::error("<color=red>LOAD ERROR!</color> Can't load " + target +
                       "; error: " + e.what());
    engine::scenes::load(camp);
  }
}

}  // namespace

// --- Chances ---

float Fading::TraderChance(int lvl) {
  constexpr float byBuilding[] = {0.12f, 0.15f, 0.17f, 0.2f, 0.24f, 0.27f};
  // A level outside 0 to 5 counts as 0.
  float chance = byBuilding[lvl >= 0 && lvl <= 5 ? lvl : 0];
  const int floors = (GameManager::Instance ? GameManager::Instance->curDungLvl : 1) -
                     Prefs::GetInt(keys::lastShopFloor);
  // Soon after a camp another is unlikely, and after six floors it is much more likely. At level 0
  // the chance is 0.12 - 0.3 = -0.18 after two floors, unchanged after four, and 0.47 after six.
  if (floors >= 0 && floors <= 2) chance -= 0.3f;
  if (floors >= 6) chance += 0.35f;
  if (TowerMod::isActive(TowerMod::ModTypes::RareCamp) && floors < 10) chance = 0;
  // The perk is added last, so it can allow a camp even where RareCamp has set the chance to 0.
  return chance + bestPerkValue(PerkEffectTypes::special_location_campChance);
}

float Fading::AmbushChance() {
  // Ambushes stay off until a value other than 0 is stored here.
  if (Prefs::GetInt(keys::prisonEndless) == 0) return 0;
  float chance = TowerMod::isActive(TowerMod::ModTypes::Ambushes) ? 0.18f : 0.06f;
  if (Prefs::GetInt(keys::trapperAngry) == 1) chance += 0.3f;
  // With the tower mod and an angry trapper the chance is 0.48, and a perk value of 50 halves it
  // to 0.24.
  return chance * (1 - bestPerkValue(PerkEffectTypes::special_location_ambushChanceReduce));
}

float Fading::TreasuryChance() {
  return 0.05f + bestPerkValue(PerkEffectTypes::special_location_treasureChance);
}

// --- Changing the scene ---

void Fading::created() {
  Instance = this;
  engine::scenes::lastResort = camp;
}

void Fading::started() {
  // FadeToBlack may have stopped the time in the scene before.
  engine::time::scale(1);
  start(FadeToClear());
}

bool Fading::GameStarted() {
  // Counts as started when the curtain is nearly clear, a little before the fade ends.
  return Instance && Instance->fadeImage && Instance->fadeImage->colour.a < 0.1f;
}

bool Fading::isLeaving() {
  const auto run = GameManager::Instance;
  // During a run, disabled autosaving is the sign of leaving. The flag serves scenes without a
  // run.
  return run ? !run->autoSaveEnabled : Instance && Instance->isLeaving_;
}

void Fading::LoadScene(const std::string& sceneName, bool, bool useLoadingScreen,
                       bool useRandomEvents) {
  const auto run = GameManager::Instance;
  if (run) {
    run->SaveTimer();
    run->autoSaveEnabled = false;
    // The last save of the floor has already been deleted, and fading takes a while.
    if (sceneName != "mainMenu") DungeonSaving::saveReserve(*run);
  }
  if (!Instance) Instance = engine::findFirst<Fading>();
  // Receives the original scene, not a side place chosen later, so the stored location remains the
  // floor that the run is heading for.
  storeDestination(sceneName, useRandomEvents);
  if (PlayerInputManager::Instance) PlayerInputManager::Instance->SaveCurUsableIndex();
  std::string stop;
  if (run && useRandomEvents && run->locationType == LocationTypes::generatedDungeon)
    stop = chooseSidePlace(*run, sceneName);
  // Without a stop on the way there is nowhere to come back from, so the entry just stored is
  // removed.
  if (stop.empty()) Prefs::DeleteKey(keys::prevLocation);
  const std::string& target = stop.empty() ? sceneName : stop;
  if (Instance)
    Instance->StartChange(target, useLoadingScreen);
  else
    load(target, useLoadingScreen);  // this scene has no Fading
  // Writes the keys set above without waiting for the fade, which goes on over the following
  // frames.
  Prefs::ManualySave();
}

void Fading::LoadScene_Network(const std::string& sceneName, bool, bool useLoadingScreen) {
  if (Instance) Instance->stopAllRoutines();
  if (isPlace(sceneName)) Prefs::SetString(keys::loc, sceneName);
  // Without a connection only the destination is saved, and the scene does not change.
  if (!engine::net::connected()) return Prefs::ManualySave();
  Prefs::DeleteKey(keys::prevLocation);
  if (Instance) Instance->StartChange(sceneName, useLoadingScreen);
}

void Fading::StartChange(const std::string& sceneName, bool useLoadingScreen) {
  isLeaving_ = true;
  // A curtain that is still clearing would otherwise work against the one that closes.
  stopAllRoutines();
  start(FadeToBlack(sceneName, false, useLoadingScreen));
}

namespace {

// Keeps the heroes of other players in place until the new floor is ready.
void holdOtherHeroes(GameManager& run) {
  for (const auto& hero : run.Players_Other())
    if (const auto body = hero->get<engine::Body>()) {
      body->simulated(false);
      body->kind(engine::Body::Kind::Kinematic);
    }
}

}  // namespace

engine::Routine Fading::FadeToBlack(std::string sceneName, bool, bool useLoadingScreen) {
  // A run that was only opened to others after it had begun continues without them.
  const bool isShared = engine::net::connected() && isPlace(sceneName) &&
                        (!GameManager::Instance || GameManager::isOnline());
  // The exchange sets the delay to 0, so it applies to the first change only.
  if (const float delay = std::exchange(loadDelay, 0); delay > 0) co_await engine::seconds(delay);
  if (sceneName != "mainMenu") co_await engine::frameEnd();
  if (!isShared && !engine::net::connected()) engine::time::scale(0);
  co_await Fade(black, 1);
  const auto run = GameManager::Instance;
  if (savePrefsOnLoad) {
    if (run) run->ExitPrefs();
    Prefs::SaveOnExit();
  }
  if (engine::net::connected()) {
    if (!engine::net::isHost()) co_return;  // guests follow when the host changes the scene
    if (run) holdOtherHeroes(*run);
    engine::net::loadScene(sceneName);
    co_return;
  }
  if (isShared) {  // the session has ended, and nobody goes there alone
    isLeaving_ = false;
    co_return co_await FadeToClear();
  }
  if (run) {
    // Keeps the screen dark until the perk cards are done. The wait uses real time, since game
    // time is stopped here.
    while (PassiveSkillsUI::Instance &&
           (run->perkShowProcess() || purse::hasPendingPerk() || PassiveSkillsUI::isActive()))
      co_await engine::realSeconds(0.1);
    // Perk cards can still give something after floor and purse were saved.
    if (sceneName != "mainMenu") DungeonSaving::saveReserve(*run);
    // A run that has already made its final save is not saved a second time.
    if (!run->exitSaveDone) {
      run->SavePrefs();
      run->SaveCounters();
    }
  }
  engine::tween::killAll();
  if (run) run->DestroyAllItems();
  load(sceneName, useLoadingScreen);
}

// --- The curtain ---

// Covers a constant share of the remaining difference, 60 times per second.
engine::Routine Fading::Fade(Colour to, float speed) {
  fadeImage->object().setActive(true);
  fadeImage->catchesPointer = to == black;  // blocks further clicks while it gets dark
  // A larger duration or speed raises the share and ends the fade sooner. During a run the base is
  // lower, so the same fade takes longer.
  const float share =
      std::clamp((GameManager::Instance ? 0.08f : 0.14f) * duration * speed, 0.f, 1.f);
  while (true) {
    co_await engine::frameEnd();
    Colour& now = fadeImage->colour;
    // The power makes the pace independent of the frame rate. With a share of 0.14, one frame of
    // 1/30 second covers 1 - 0.86 * 0.86, about 0.26, as much as two frames of 1/60.
    now = engine::lerp(now, to, 1 - std::pow(1 - share, 60 * engine::time::unscaledDelta()));
    // The steps shrink and would approach the goal very slowly at the end, so the last 0.004 is
    // skipped.
    if (std::abs(now.a - to.a) > 0.004f) continue;
    now = to;
    co_return;
  }
}

namespace {

bool isFloorFinished() {
  const auto manager = GenerationManager::Instance;
  // Scenes without a generator have nothing to wait for and count as finished.
  return !manager || !manager->GEN || manager->GEN->wasUpdateShadow;
}

// A guest receives the floor and the hero after the scene.
bool isGuestReady(GameManager& run) {
  const bool fixed = LobbyManager::CheckStaticLocation(engine::scenes::active()->name()) ||
                     !run.IsGeneratedLocation();
  // A fixed location needs only the hero, while a generated one must also have been built on this
  // machine.
  return hasHero() &&
         (fixed || (GenerationManager::Instance && GenerationManager::Instance->WasGenerated()));
}

engine::Routine waitForHost(Ref<GameManager> run) {
  const auto protect = [run](bool on) {
    // The hero is looked up at each call, as it may arrive during the wait.
    if (const auto hero = soleHero()) hero->Immortal = on;
  };
  // A lost connection or a vanished run also ends the wait, and the protection is taken away in
  // these cases too.
  while (engine::net::connected() && run && !isGuestReady(*run)) {
    protect(true);
    co_await engine::realSeconds(0.2);
  }
  protect(false);
}

}  // namespace

engine::Routine Fading::FadeToClear(float durationMod) {
  fadeImage->object().setActive(true);
  fadeImage->colour = black;
  if (disableIfReloadDung && Prefs::GetInt(keys::reloadDung) == 1)
    co_await engine::seconds(0.6);
  else
    co_await engine::frameEnd();
  // Alone, the wait is limited to 40 frames, so a floor that is not finished cannot keep the
  // screen black. A host does not wait here at all.
  if (!engine::net::connected())
    for (int frames = 0; frames < 40 && !isFloorFinished(); ++frames) co_await engine::nextFrame();
  else if (engine::net::isClient() && GameManager::Instance)
    co_await waitForHost(GameManager::Instance);
  co_await Fade(clear, durationMod);
  fadeImage->object().setActive(false);
}

// Darkens the screen without changing the scene. The run is saved before the fade, except in a
// test play.
engine::Routine Fading::FadeToBlack_Simple(float durationMod) {
  fadeImage->colour = clear;
  if (const auto run = GameManager::Instance; run && !run_end::isTestPlay()) {
    run->SavePrefs();
    DungeonSaving::noteExchange();  // or the coins would also stay on the saved floor
  }
  co_await Fade(black, durationMod);
}

// Like FadeToBlack_Simple, but saves nothing and uses a fixed speed.
engine::Routine Fading::FadeToBlack_Network() {
  fadeImage->colour = clear;
  co_await Fade(black, 1);
}
