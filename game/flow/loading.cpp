#include "game/flow/loading.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/persistence/grants.h"

COMPONENT(LoadingManager, ProgressBar, loadingText, loadingTextProgress, TipsArrayText,
          TipsArrayString, maxTipIndex, pause, backupTime)

using engine::Ref;
using engine::texts::isBlank;
using engine::texts::translate;
namespace scenes = engine::scenes;
using Prefs = FileBasedPrefs;

Ref<engine::Scene> LoadingManager::LastLoadedScene;

namespace {

constexpr const char* camp = "_shop";
constexpr const char* backupKey = keys::locationStringBckp;  // key of the scene where the run began

std::string percent(float share) {
  return std::to_string(engine::toIntTowardZero(share * 100)) + "%";
}

}  // namespace

std::string LoadingManager::ResolveSceneName(const std::string& sceneName) {
  if (!isBlank(sceneName) && sceneName != Fading::loadingScreenScene) return sceneName;
  for (const char* key : {keys::loc, backupKey})
    if (const std::string name = Prefs::GetString(key, ""); !isBlank(name)) return name;
  return camp;
}

void LoadingManager::created() { scenes::onLoaded.add(this, &LoadingManager::onSceneLoaded); }

void LoadingManager::destroyed() { scenes::onLoaded.remove(this, &LoadingManager::onSceneLoaded); }

void LoadingManager::onSceneLoaded(Ref<engine::Scene> scene) { LastLoadedScene = scene; }

void LoadingManager::started() {
  for (engine::SceneObject* root : object().scene()->roots()) initialObjects.insert(root);
  loadingTextString = translate("UI/Words/Loading");
  LoadLevel(ResolveSceneName(Prefs::GetString(keys::sceneName, "")));
}

void LoadingManager::quitting() {
  Prefs::SetInt(keys::NewItem, 0);
  Prefs::SetInt(keys::clearsList, 0);
  const int depth = Prefs::GetInt(keys::realDeep, 0) + 1;
  if (Prefs::GetInt(keys::maxDeep, 0) < depth) Prefs::SetInt(keys::maxDeep, depth);
}

// --- Loading ---

void LoadingManager::LoadLevel(const std::string& scene) {
  NextTip();
  start(LoadAsynchronously(scene));
}

void LoadingManager::Show(float fill, const std::string& text) {
  if (ProgressBar) ProgressBar->fillAmount(fill);
  if (loadingTextProgress) loadingTextProgress->text(text);
}

namespace {

// Returns the scene itself if it exists, otherwise the one where the run began, or the camp.
std::string existingScene(const std::string& wanted) {
  if (scenes::exists(wanted)) return wanted;
  engine::log::warning("[LoadingManager] Сцена '" + wanted + "' недоступна, пробуем резервную.");
  const std::string backup = LoadingManager::ResolveSceneName(Prefs::GetString(backupKey, ""));
  return scenes::exists(backup) ? backup : camp;
}

// Replaces all scenes, including the loading screen.
void loadBackup(const std::string& broken) {
  const std::string backup = Prefs::GetString(backupKey, "");
  engine::log::error("LOADING ERRRORR: the scene " + broken + " cannot be read");
  engine::log::error("Try load backup scene: " + backup);
  scenes::load(scenes::exists(backup) ? backup : camp);
}

}  // namespace

engine::Routine LoadingManager::LoadAsynchronously(std::string sceneName) {
  sceneName = existingScene(ResolveSceneName(sceneName));
  engine::Random& random = engine::cosmeticRandom();
  for (progress = 0; progress < 0.6f; progress += random.range(0.01f, 0.05f)) {
    Show(progress, percent(progress));
    co_await engine::nextFrame();
  }
  Prefs::SaveOnExit();
  co_await engine::nextFrame();
  ItemsGrantApplier::ResetDungeonSession();
  const auto operation = scenes::loadInBackground(sceneName);
  operation->activate = !pause;
  progress = 0.7f + random.range(0.f, 0.26f);
  Show(progress, percent(progress));
  while (!operation->done) co_await engine::nextFrame();
  if (operation->failed) co_return loadBackup(sceneName);

  loadingTextString = translate("UI/Words/LoadingDone");
  Show(0.98f, "100%");
  loadingDone = true;
  co_await engine::nextFrame();
  co_await WaitForFloorGeneration();

  // Objects that the new scene created while this one was active belong to the new one.
  const auto own = object().scene();
  const std::vector<engine::SceneObject*> roots(own->roots().begin(), own->roots().end());
  for (engine::SceneObject* root : roots)
    if (!initialObjects.contains(root)) scenes::move(root, LastLoadedScene);
  scenes::setActive(LastLoadedScene);
  scenes::unload(own);
}

engine::Routine LoadingManager::WaitForFloorGeneration() {
  co_await engine::nextFrame();
  const auto run = GameManager::Instance;
  if (!run || !run->IsGeneratedLocation()) co_return;
  const auto isReady = [] {
    return GenerationManager::Instance && GenerationManager::Instance->WasGenerated();
  };
  float waited = 0;
  for (; !isReady() && waited < backupTime; waited += engine::time::unscaledDelta()) {
    if (waited > 1.2f) {
      loadingTextString = translate("UI/Words/LoadingGenerator");
      Show(1, translate("UI/Words/LoadingPleaseWait"));
    }
    co_await engine::nextFrame();
  }
  if (GenerationManager::Instance && !isReady())
    engine::log::error("<color=red>Generation break because timer: " +
                       engine::texts::plainNumber(waited) + "</color>");
}

// --- What is seen meanwhile ---

void LoadingManager::NextTip() {
  if (!TipsArrayText) return;
  engine::Random& random = engine::cosmeticRandom();
  std::string term;
  if (random.shareChance(0.5f) && !TipsArrayString.empty()) {
    term = random.pick(TipsArrayString);
  } else {
    int number = 0, draws = 0;
    do {
      if (++draws > 40) return;
      number = random.range(0, maxTipIndex);
    } while (std::ranges::count(oldIndexArray, number));
    oldIndexArray.push_back(number);
    term = "Tips/LoadingScreen_" + std::to_string(number);
  }
  TipsArrayText->text(translate(term));
  TipsArrayText->object().setActive(true);
  TipsArrayText->colour.a = 0;
  ++tipsIndex;
}

void LoadingManager::frame() {
  const float passed = engine::time::unscaledDelta();
  if (TipsArrayText)  // covers a twentieth of the difference, 60 times per second
    TipsArrayText->colour.a = 1 - (1 - TipsArrayText->colour.a) * std::pow(0.95f, 60 * passed);
  dotTimer += passed;
  if (dotTimer >= dotInterval) {
    dotTimer = 0;
    dotIndex = (dotIndex + 1) % 3;
  }
  if (!loadingText) return;
  const auto wave = static_cast<float>(std::fmod(engine::time::unscaledNow(), 1.2));
  loadingText->colour.a = 0.35f + 0.6f - std::abs(wave - 0.6f);
  loadingText->text(loadingTextString + std::string(std::size_t(dotIndex) + 2, '.'));
}
