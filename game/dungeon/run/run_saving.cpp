// Part of GameManager: saves the floor, automatically or when the player leaves the program.
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/net/session.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_end.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/object_memory.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/policy.h"
#include "game/persistence/waiting_floor.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/death_screen.h"

using Prefs = FileBasedPrefs;

namespace {

// Saves the place together with the gold. Otherwise, coins could be missing from both.
void savePlace(GameManager& run, const std::string& prefix) {
  const auto saving = run.get<DungeonSaving>();
  if (run.location == Locations::_shop)
    saving->SaveStaticLocation(prefix);
  else
    saving->SaveFloor(true, -1, prefix);
  run.SavePrefs();
  run.SaveCounters();
}

// These places cannot be generated again, so they are never saved. The heroes are saved alone, to
// keep what they found there. In a boss's hall, this only happens after the victory.
bool keepsFinds(const GameManager& run) {
  return run.locationType == LocationTypes::generatedSublocation ||
         run.location == Locations::_treasury || run.location == Locations::_ambush ||
         (run.BossArena && engine::findFirst<UO_Stairs>());  // stairs appear when the boss is dead
}

bool isUnderWay(const GameManager& run) {
  return run.IsInitialized() && !run.exitSaveDone && !run.finishGameConfirmed &&
         !run.returnToTheFortressMode;
}

// A second player can continue while the first is a ghost.
bool isAnybodyAlive(GameManager& run) {
  return std::ranges::any_of(run.Player_Local(), [](const auto& hero) {
    return hero && hero->alive && hero->object().isActiveInHierarchy();
  });
}

engine::Ref<engine::Image> curtain() {
  return Fading::Instance ? Fading::Instance->fadeImage : nullptr;
}

}  // namespace

bool GameManager::AutoSave(bool reserve) {
  const auto manager = GenerationManager::Instance;
  if (DungeonSaveLoadPolicy::ShouldSkipAutosaveUntilGenerationComplete(
          locationType, bool(manager), manager && manager->WasGenerated())) {
    deleteKey = false;
    return false;
  }
  if (!isAnybodyAlive(*this) || !isUnderWay(*this)) return false;
  if (!reserve) run_end::bankExperience(*this);
  if (!WorldManager::ThisLocationCanBeSaved()) {
    if (!WaitingFloor::has(WaitingFloor::Save::Reserve)) return false;
    deleteKey = false;  // the run continues on the last floor
    if (!keepsFinds(*this) || !get<DungeonSaving>()->saveHeroesAlone()) return false;
    if (const auto memory = engine::findFirst<TempSavingManager>()) memory->OnDestroyFunction();
    SavePrefs();
    SaveCounters();
    return false;
  }
  Prefs::SetString(keys::loc, WorldManager::GetSceneID());
  savePlace(*this, reserve ? keys::reserve_ : "");
  if (reserve) {
    const bool isCamp = location == Locations::_shop;
    const char* other = isCamp ? keys::dungData_objData : keys::staticData_objData;
    Prefs::SetString(std::string(keys::reserve_) + other, "");
  }
  run_end::saveRestBonus(*this);
  deleteKey = false;
  if (!_isConnected) run_end::forgetKeptRaids(*this);
  WaitingFloor::keep(reserve ? WaitingFloor::Save::Reserve : WaitingFloor::Save::Automatic);
  return true;
}

// Whether another raid waits at home. Saving this floor would replace that one.
static bool hasOwnRaidWaiting(GameManager& run) {
  const auto hero = soleHero();
  return run.IsConnected() && hero && KeptRaid::of(static_cast<int>(hero->charClass)).isSetAside();
}

void GameManager::ButtonSaveAndExitWarning() {
  using engine::texts::translate, engine::texts::upper;
  WarningPopup->ShowWarning(
      translate(hasOwnRaidWaiting(*this) ? "UI/Pause/ExitBesideRaid_WarningText"
                                         : "UI/Pause/ExitAndSave_WarningText") +
          run_end::friendsNote(!engine::net::isHost()),
      upper(translate("UI/Warning/Cancel")), upper(translate("UI/Warning/Confirm")), {},
      [this] { ButtonSaveAndExit(); }, true, false);
}

void GameManager::ButtonSaveAndExit() {
  if (!DeathScreenNew::isOpen()) start(SaveAndExitCoroutine());
}

// Saves the run as it is now, after which it must not change any more. Returns false if this fails.
static bool saveForExit(GameManager& run) {
  run.autoSaveEnabled = run.deleteKey = false;
  run_end::bankExperience(run);
  run.SendAnalytics();
  if (hasOwnRaidWaiting(run)) {
    run_end::leaveSharedRaid(run);
    return true;
  }
  try {
    savePlace(run, "");
  } catch (const std::exception& e) {
    engine::log::error(std::string("ButtonSaveAndExit : ") + e.what());
    run.autoSaveEnabled = true;
    return false;
  }
  run_end::saveRestBonus(run);
  if (const auto memory = engine::findFirst<TempSavingManager>(); memory && run.BossArena)
    memory->OnDestroyFunction();
  Prefs::SetString(keys::loc, WorldManager::GetSceneID());
  WaitingFloor::keep(WaitingFloor::Save::Left);
  WaitingFloor::forget(WaitingFloor::Save::Reserve);
  // Until now, a crash would have used the kept raid. The saved floor contains everything from it.
  run_end::forgetKeptRaids(run);
  run_end::forgetSharedBag();
  Prefs::SetInt(keys::sharedRun, 0);
  Prefs::ManualySave();
  Prefs::SaveOnExit();
  return true;
}

// Saves last: a shared raid goes on while the screen gets dark, and may even end. If the window is
// closed meanwhile, the run is saved as usual.
engine::Routine GameManager::SaveAndExitCoroutine() {
  curtain()->object().setActive(true);
  curtain()->catchesPointer = true;
  // Uses its own variable, because another fade may still be making the curtain transparent.
  for (float dark = curtain()->colour.a; dark < 0.95f;) {
    dark += 4 * engine::time::unscaledDelta();
    curtain()->colour = {0, 0, 0, dark};
    // Saving earlier in a frame would be undone by a reserve that is still due in it.
    co_await engine::frameEnd();
  }
  if (Fading::isLeaving()) co_return;  // the players have voted for the next floor
  if (!DeathScreenNew::isOpen() && saveForExit(*this)) co_return engine::Game::current()->quit();
  curtain()->colour = {0, 0, 0, 0};
  curtain()->object().setActive(false);
}
