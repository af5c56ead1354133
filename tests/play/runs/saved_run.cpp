/*
 * Runs the game without a window on a scratch folder that outlives the game object, so that one
 * start can continue what an earlier one has stored. begin() stores some progress, loads a place
 * and waits for the heroes; end() or kill() destroys the game; resume() and giveUp() start it
 * again and answer the question in the main menu. killAndResume() does this with a forked process:
 * the child plays until a signal kills it, and the parent resumes from the same folder and looks
 * for lost, doubled or misplaced things.
 */
#include "tests/play/runs/saved_run.h"
#include "tests/start.h"

#include <fmt/format.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/scene/scene.h"
#include "engine/storage/store.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/flow/main_menu.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/scratch.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

// Only creates the folder. The game member stays empty until begin(), resume() or giveUp() starts
// a game.
SavedRun::SavedRun(std::uint64_t seed, bool pictures)
    : folder(newScratchFolder()), seed_(seed), pictures_(pictures) {}

SavedRun::~SavedRun() {
  // The game works in this folder, so it has to be gone before the folder is removed.
  game.reset();
  removeScratchFolder(folder);
}

void SavedRun::start() {
  game.emplace(engine::GameOptions{.content = "content",
                                   .baked = "baked",
                                   .data = folder,
                                   .headless = true,
                                   .pictures = pictures_,
                                   .seed = seed_});
  game->draws = false;
  // The second hero needs a device of his own, and it is connected anew at each start.
  if (heroes > 1 && !isPadOff) engine::input::fake::connectPad();
}

void SavedRun::begin(const std::string& scene, int depth, int count) {
  heroes = count;
  start();
  skipLessons();
  engine::scenes::load("Base");
  game->run(0.1);
  migrations::beforeScreenSetup();
  migrations::afterScreenSetup();
  // Comes before the values below are stored, so that the reset can't overwrite them.
  SettingsManager::StaticResetAllSettings();
  const std::pair<const char*, int> stored[] = {
      {"helloWorld", 1},        {"bld_base", 1},         {keys::tutorialCheck, 1},
      {keys::lang, 0},          {keys::curChar, 0},      {keys::curCharAlt, 1},
      {keys::Endless, 1},       {keys::curDeep, depth},  {keys::bld_veterans, 3},
      {keys::bld_pockets, 5},   {keys::bld_jeweler, 2},  {keys::bld_arts, 2},
      {keys::bld_perkSlots, 5}, {keys::bld_perkLvls, 4}, {"rustySword", 101},
      {"shortBow", 101},        {keys::bld_trader, 1}};
  for (const auto& [key, value] : stored) Prefs::SetInt(key, value);
  if (prepare) prepare();
  if (heroes > 1) {
    KeyBinding::Instance->AutoAddSecondPlayer();
    KeyBinding::Instance->ActivatePlayer(1, true);
  }
  Fading::LoadScene(scene, false, true, false);
  arrive();
}

bool SavedRun::arrive() {
  const auto hasRecords = [] {
    const auto saving = engine::findFirst<DungeonSaving>();
    return saving && saving->dung;
  };
  // Only a GameManager other than this one counts as a new place. If the new place is already
  // there when arrive() is called, it waits for all 900 frames and returns false.
  const Ref<GameManager> before = GameManager::Instance;
  const auto isThere = [&] {
    const auto run = GameManager::Instance;
    return run && run != before && run->Player_Mine() &&
           engine::scenes::active()->name() != Fading::loadingScreenScene;
  };
  for (int frame = 0; frame < 900 && !isThere(); ++frame) {
    const bool isResumed = Prefs::GetInt(keys::ForcedFullLoading) == 1 || hasRecords();
    if (isResumed && engine::scenes::active()->name() == Fading::loadingScreenScene)
      engine::time::scale(0);  // so that the place is compared before anything moves
    game->frame();
  }
  // Restores the normal speed even if the heroes haven't arrived in time.
  engine::time::scale(1);
  return isThere();
}

void SavedRun::end() {
  // The extra frame lets the game react to quitting before it is destroyed.
  game->quit();
  game->frame();
  game.reset();
}

void SavedRun::kill() {
  const std::string disk = newScratchFolder();
  // Keeps a copy of the stored files while the game is destroyed and then puts it back. So nothing
  // that is written during the destruction survives, just as in a real kill.
  copyStore(folder, disk);
  game.reset();
  copyStore(disk, folder);
  removeScratchFolder(disk);
}

Ref<MainMenuManager> SavedRun::ask() {
  // With a seed of 3, the next starts use 1003, 2003 and so on.
  seed_ += 1000;
  start();
  engine::scenes::load("mainMenu");
  game->frame();
  const auto menu = engine::findFirst<MainMenuManager>();
  const auto isAsked = [&] { return menu->LoadDungWarn->isActive() && WindowLayer::wasRead(); };
  // Waits until the question is open and counts as read, for at most 600 frames. The menu is
  // tested before isAsked(), which uses it.
  for (int frame = 0; frame < 600 && menu && !isAsked(); ++frame) game->frame();
  return menu && menu->LoadDungWarn->isActive() ? menu : nullptr;
}

bool SavedRun::resume() {
  const auto menu = ask();
  if (!menu) return false;
  menu->LoadDungConfirm();
  return arrive();
}

bool SavedRun::giveUp() {
  const auto menu = ask();
  if (!menu) return false;
  menu->LoadDungCancel();
  // Refusing takes two answers, and the popup with the second one gets a second to appear.
  game->run(1);
  menu->warningPopup->Btn_Confirm();
  return arrivesAt("Base");
}

// --- Killing the game ---

namespace {

constexpr int firstMark = 11, marks = 3;  // ids that items never get by chance

bool isMarked(const Ref<SO_Item>& item) {
  return item && item->uniqueID >= firstMark && item->uniqueID < firstMark + marks;
}

// Returns the floor's cells and depth.
std::string fingerprint() {
  const auto floor = GenerationManager::Instance->GEN->floor;
  if (!floor) return "camp";
  // The sum depends on the order of the cells: floor, no floor, floor gives (1 * 31 + 0) * 31 + 1
  // = 962. Overflow just wraps around, because the type is unsigned.
  std::uint64_t sum = 0;
  for (int x = 0; x < floor->GetWidth(); ++x)
    for (int y = 0; y < floor->GetHeight(); ++y)
      sum = sum * 31 + (floor->asBuilt(x, y) == c::TileTypes::floor);
  // Must not contain spaces, because faultsOfPlace() reads the file word by word.
  return fmt::format("{}:{}", GameManager::Instance->curDungLvl, sum);
}

// Puts down one marked item per call, so after two calls two lie at the stairs and one is still in
// the bag. Dropping and erasing happen between two frames, so a frame finds the item in exactly
// one of these places.
void putDownMarked(Character& hero) {
  const auto item = std::ranges::find_if(hero.inventory, isMarked);
  if (item == hero.inventory.end()) return;
  (*item)->CreateDrop(engine::findByTag("Stairs").at(0)->position(), false);
  hero.inventory.erase(item);
}

void takeUpMarked(Character& hero) {
  for (const auto& drop : engine::findAll<ItemDrop>())
    if (isMarked(drop->item)) {
      hero.inventory.push_back(drop->item);
      // Without this, the item would exist both in the bag and on the ground.
      engine::destroy(Ref(&drop->object()));
    }
}

// In each place, the heroes put items down, the window loses the focus, and the heroes pick the
// items up and take the stairs. Every third place is left by ending and resuming the game instead.
[[noreturn]] void playUntilKilled(SavedRun& saved, int lastFrame, int microseconds) noexcept {
  saved.begin("floor_catacombs");
  for (int mark = firstMark; mark < firstMark + marks; ++mark) {
    const auto item = Character::ItemCopy(engine::resources::find<SO_Item>("hood"));
    item->uniqueID = mark;
    GameManager::localHero()->inventory.push_back(item);
  }
  saved.game->frame();
  // Together with the flush, this ensures that even a kill in the first frames leaves a save with
  // all three marks.
  DungeonSaving::saveReserve(*GameManager::Instance);  // includes the marked items
  engine::store::flushNow();
  std::ofstream places(saved.folder + "/places");
  Ref<GameManager> place;
  for (int frame = 0, here = 0, visits = 0;; ++frame, ++here) {
    const auto run = GameManager::Instance;
    const auto hero = GameManager::localHero();
    // A new GameManager means a new place, also after a resume. Then the frames of the visit start
    // again from 0.
    if (hero && run != place && !GenerationManager::Instance->GEN->restarted) {
      // std::endl hands the line to the system at once. Text still in the stream's buffer would be
      // lost with SIGKILL.
      if (run->location != Locations::_treasury) places << fingerprint() << std::endl;
      place = run;
      here = 0;
      ++visits;
    }
    if (frame == lastFrame)
      std::thread([microseconds] {
        // Waits in a separate thread while the frames go on, so the kill can strike in the middle
        // of a frame or of a save.
        usleep(useconds_t(microseconds));
        kill(getpid(), SIGKILL);
      }).detach();
    if (hero && run == place) {
      hero->Immortal = true;
      // Treasuries and ambushes don't keep items that are left there.
      if ((here == 45 || here == 60) && WorldManager::ThisLocationCanBeSaved())
        putDownMarked(*hero);
      // The focus is lost at 50, when one item lies on the ground, and returns at 55. The second
      // item is put down after that, at 60.
      if (here == 50 || here == 55) saved.game->focus(here == 55);
      if (here == 70) takeUpMarked(*hero);
      // Visits 1, 3 and 4 end at the stairs, visits 2 and 5 with a restart.
      if (here == 80 && visits % 3 != 2) engine::findFirst<UO_Stairs>()->OnUse();
      if (here == 80 && visits % 3 == 2) {
        saved.end();
        saved.resume();
      }
    }
    saved.game->frame();
  }
}

std::string faultsOfPlace(const SavedRun& saved) {
  std::ifstream file(saved.folder + "/places");
  std::vector<std::string> visited{std::istream_iterator<std::string>(file), {}};
  // The kill may strike after an arrival was noted but before the new place was saved. So after A,
  // B and C, both B and C are accepted.
  if (visited.size() > 2) visited.erase(visited.begin(), visited.end() - 2);
  std::string faults;
  if (!std::ranges::count(visited, fingerprint())) faults += " none of the last two places;";
  if (engine::findByTag("Stairs").size() != 1) faults += " not one flight of stairs;";
  const auto hero = GameManager::localHero();
  std::vector<Ref<SO_Item>> items = hero->inventory;
  for (const auto& drop : engine::findAll<ItemDrop>()) items.push_back(drop->item);
  // Bags and ground are counted together: 0 means that an item was lost, 2 that it was doubled.
  for (int mark = firstMark; mark < firstMark + marks; ++mark)
    if (const auto count = std::ranges::count_if(
            items, [&](const auto& item) { return item && item->uniqueID == mark; });
        count != 1)
      faults += fmt::format(" item {} exists {} times;", mark, count);
  if (const auto floor = GenerationManager::Instance->GEN->floor) {
    std::vector<engine::Vec2> standing{hero->object().position()};
    for (const auto& box : engine::findAll<Container>())
      standing.push_back(box->object().position());
    for (const engine::Vec2 at : standing)
      if (floor->GetTile(at + engine::Vec2{0.5f, 0.5f}) != c::TileTypes::floor)
        faults += fmt::format(" something stands in the rock at {}, {};", at.x, at.y);
  }
  if (engine::log::count(engine::log::Level::Error)) faults += " errors in the log;";
  return faults;
}

}  // namespace

std::string killAndResume(std::uint64_t seed, int frame, int microseconds) {
  SavedRun saved(seed);
  // Buffered output would be copied into the child and could appear twice.
  std::fflush(nullptr);
  const int child = fork();
  if (child == 0) playUntilKilled(saved, frame, microseconds);
  int status = 0;
  waitpid(child, &status, 0);
  // Exceptions are reported here too: playUntilKilled() is noexcept, so they abort the child with
  // another signal.
  if (!WIFSIGNALED(status) || WTERMSIG(status) != SIGKILL) return "it ended by itself";
  return saved.resume() ? faultsOfPlace(saved) : "nothing is offered";
}
