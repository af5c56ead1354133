#include "game/flow/world_map.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/enums.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/platform/game_services.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/bestiary_ui.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/object_memory.h"
#include "game/flow/places.h"
#include "game/flow/raid.h"
#include "game/flow/tower/tower_run.h"
#include "game/flow/tutorials/tutorial_world_map.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/music.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/persistence/records.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/split_screen_canvas.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/pages/fallen_heroes.h"
#include "game/ui/pages/world_map_tabs.h"
#include "game/ui/rows/location_row.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(WorldManager, CameraPrefab, skipIfCatacombsOnly, locationsList, locationIndex,
          worldMap_Tabs, worldBackground, worldMap_default, worldMap_withTower,
          worldMap_towerOffset, worldMap_scrollContent, hideLocationsButton, locationsButtonsRoot,
          deadCharPrefab, showLocations, btn_Back, btn_Next, btn_Continue, TutorialWarning,
          TutButton, CoopButton, locationsCounter, bestiaryButton1, worldButtons, Icon,
          locationTitle, locationDesc, locationPrice, Icon2, locationTitle2, maxCoins, maxGems,
          TowerManager, Tutorial, DialogueSystem, VerticalMap, scrollView_locationDescription,
          sfx_selectLocation, sfx_nextCharacters, sfx_startGame, sfx_openTower, sfx_closeTower,
          but_rating, leadsGO, chosenMark, closedNotice, ButtonLocation, GamepadSelectLocation,
          ButStartGame, ButContinue, ButtonStartDeep, ButBack, ShowBestiary, ToggleHideLocations,
          ShowLocationRating, LoadScoreGP, HideLocationRation, StartObisidianTower,
          HideObsidianTower, ButtonShowTutWarning, ButtonSkipTutorial, ButtonStartTutorial)

using engine::Ref;
using engine::SceneObject;
using engine::texts::translate;
using Prefs = FileBasedPrefs;

Ref<WorldManager> WorldManager::Instance;

WorldManager::WorldManager() = default;

WorldManager::~WorldManager() = default;

void WorldManager::created() { Instance = this; }

LocationsClass& WorldManager::selected() const {
  return *locationsList.at(std::size_t(locationIndex));
}

// --- The map opens ---

namespace {

void openClosedPlaces(std::initializer_list<const char*> places) {
  for (const char* place : places)
    if (Prefs::GetInt(place) == 0) Prefs::SetInt(place, 1);
}

}  // namespace

void WorldManager::unlockPlaces() {
  // Floors cleared online also count as a record, but must not open other places.
  if (Prefs::GetInt(keys::ruinsEndless) > 0 && WorldPlace::isStoryOver())
    openClosedPlaces({"dirtDungEndless", keys::obsidianTowerEndless});
  if (Prefs::GetInt("1.35checkTombAndGarden") != 0) return;
  if (Prefs::GetInt("GhostBoss") > 1 || Prefs::GetInt(keys::waterDungEndless) > 0 ||
      Prefs::GetInt(keys::ruinsEndless) > 0)
    openClosedPlaces({keys::tombEndless, keys::waterDung});
  Prefs::SetInt("1.35checkTombAndGarden", 1);
}

void WorldManager::resetRaidCounters() {
  for (const char* key :
       {keys::counter_coins, keys::counter_gems, keys::counter_skillPoints, keys::towerScoreOnStart,
        keys::towerScoreOnStart_2, keys::tragerAngry, keys::trapperAngry, keys::lastShopFloor})
    Prefs::SetInt(key, 0);
  Prefs::SetInt(keys::helloFromGates, 0);  // the last raid may have ended beyond a gate
  Prefs::SetInt(keys::maxLocationsInWM, int(locationsList.size()));
  // Otherwise, a run that was closed on its result screen would count again.
  if (!KeptRaid::of(classOfLeader()).isWaiting())
    CharacterStatisticDatabase::RemoveCurrentRaidData();
  for (const int player : {0, 1}) RaidSessionTracker::ClearSession(classOfPlayer(player));
  TempSavingManager::forget();
}

void WorldManager::started() {
  dropSecondWithoutGamepad();
  if (!MusicController::Instance) engine::spawn(CameraPrefab);
  MusicController::Instance->ChangeState(MusicController::MUSIC_STATE::MAIN_MENU);
  unlockPlaces();
  if (Prefs::GetInt(keys::obsidianTowerEndless) > 0) {
    worldBackground->picture = worldMap_withTower;
    for (const auto& moved : {worldBackground->get<engine::RectTransform>(),
                              locationsButtonsRoot->get<engine::RectTransform>()})
      moved->anchored.y -= worldMap_towerOffset;
    worldMap_scrollContent->size.y += worldMap_towerOffset;
  }
  const int chosen =
      std::clamp(KeptRaid::placeOf(classOfLeader()), 0, int(locationsList.size()) - 1);
  locationIndex = chosen;
  SettingsManager::UpdateCurrentLocalization();
  resetRaidCounters();
  // Online, the hero may have been in places that are not open otherwise.
  if (Prefs::GetInt(keys::reloadDung) == 1 && selected().Opened()) return restartRun();
  for (const char* key :
       {keys::reloadDung, keys::ObsidianTowerMode, keys::oldCurDeep, keys::Endless})
    Prefs::SetInt(key, 0);
  if (skipIfCatacombsOnly && Prefs::GetInt(keys::catacombsBoss) == 0 &&
      Prefs::GetInt(keys::cryptEndless) == 0) {
    locationIndex = 0;
    return ButContinue();
  }

  showNewPlace();
  for (const int hero : localClasses()) LoadCharacters(hero);
  LoadDeadCharacters();
  UpdateWorld();
  // A player who has left the map to sign in, in order to play online, keeps the selected place.
  if (Prefs::GetInt(keys::showSettingsAccount) == 1) locationIndex = chosen;
  locationIndex = visibleFrom(locationIndex);
  DrawDetails();
  showOnMap(selected());
  display::show(TutButton, false);
  display::show(TutorialWarning, false);
  locationsCounter->text(translate("UI/Words/LocationsFound") + " " + std::to_string(count) + " " +
                         translate("UI/Words/ofCount") + " " +
                         std::to_string(worldButtons.size() - 1));
  if (selected().BossArena) but_rating->setActive(false);
  display::show(bestiaryButton1, BestiaryUI::Instance && Prefs::GetInt(keys::bld_bestiary) > 0);
  KeyBinding::Instance->ActivatePlayer(0, true);
  if (const auto players = SplitScreenCanvas::Instance) {
    players->SetOffset({0.065f, 0.02f});
    players->UpdateControllers();
  }
}

// Selects a newly opened place once, after the raid in which that happened.
void WorldManager::showNewPlace() {
  const auto continues = [](int hero) { return KeptRaid::of(hero).isWaiting(); };
  if (std::ranges::any_of(localClasses(), continues)) return;
  const std::string place = Prefs::GetString(keys::newPlace, "");
  const auto entry = std::ranges::find_if(
      locationsList, [&](const Ref<LocationsClass>& e) { return e->object().name == place; });
  if (entry != locationsList.end()) locationIndex = int(entry - locationsList.begin());
  Prefs::DeleteKey(keys::newPlace);
}

// Scrolls the entry to the middle, as far as the map allows.
void WorldManager::showOnMap(const LocationsClass& entry) {
  const auto view = worldMap_scrollContent->object().getInParents<engine::ScrollView>();
  const float shown = view->viewport->realSize().y, whole = worldMap_scrollContent->realSize().y;
  if (whole <= shown) return;
  const engine::Vec2 middle =
      worldMap_scrollContent->fromScreen(entry.get<engine::RectTransform>()->toScreen({0, 0}));
  const float fromTop = worldMap_scrollContent->rect().max().y - middle.y;
  view->value({view->value().x, 1 - std::clamp((fromTop - shown / 2) / (whole - shown), 0.f, 1.f)});
}

// --- Heroes who are on the way, and those who have fallen ---

void WorldManager::LoadCharacters(int curChar) {
  const KeptRaid raid = KeptRaid::of(curChar);
  dung.reset();
  if (!raid.isWaiting()) {
    GameManager::RemoveCurrentRaidData(true, curChar);
  } else {
    auto record = std::make_shared<Dung>();
    std::string error;
    if (engine::json::load(*record, raid.hero, &error)) dung = record;
    if (!dung) {
      engine::log::warning("A raid under way cannot be read: " + error);
      for (const int hero : localClasses()) GameManager::RemoveCurrentRaidData(true, hero);
    }
  }
  for (int place = 0; place < int(locationsList.size()); ++place)
    if (KeptRaid::of(curChar, place).floor < 1) Prefs::SetInt(skippedFloorsKey(curChar, place), 0);
  if (Prefs::GetInt(keys::NeedLoading_BossMod) != 0)
    return Prefs::SetInt(keys::NeedLoading_BossMod, 0);
  if (!dung || curChar != classOfLeader()) return;
  const auto waits = [&](int place) { return KeptRaid::of(curChar, place).floor > 0; };
  if (dung->endlessDung && !waits(locationIndex))  // the hero has been elsewhere online
    for (int place = 0; place < int(locationsList.size()); ++place)
      if (waits(place) && locationsList[std::size_t(place)]->Endless) locationIndex = place;
  if (dung->endlessDung) return;

  const std::size_t cut = dung->locationName.find('_');
  if (cut == std::string::npos) return;
  const std::string rest = dung->locationName.substr(cut + 1);
  const std::string name = rest.substr(0, rest.find('_'));
  engine::log::info("TargetLoc: " + name);
  const auto entry = std::ranges::find_if(locationsList, [&](const Ref<LocationsClass>& e) {
    return !e->Endless && engine::enumName(e->location) == name;
  });
  if (entry != locationsList.end()) locationIndex = int(entry - locationsList.begin());
}

void WorldManager::LoadDeadCharacters() {
  deadCharPreviewGroup.clear();
  lostGear_.clear();
  for (int heroClass = 0; heroClass < 6; ++heroClass) {
    const std::string key = keys::DeadCharacterData_ + std::to_string(heroClass);
    if (!Prefs::HasKey(key)) continue;
    DeadCharacterData fallen;
    std::string error;
    if (!engine::json::load(fallen, Prefs::GetString(key, ""), &error) ||
        fallen.equipment.empty()) {
      Prefs::DeleteKey(key);
      continue;
    }
    const auto entry = GetLocationsClass(fallen);
    if (!entry) continue;
    auto& group = deadCharPreviewGroup[entry];
    if (!group) {
      const auto preview = engine::spawn(deadCharPrefab, &entry->object());
      preview->setParent(entry->textRoot);
      group = preview->get<WorldMap_DeadCharPreview>();
    }
    group->ActivatePreview(heroClass, fallen.floor);
    if (!fallen.hasLostGear()) continue;
    std::string& names = lostGear_[entry.get()];
    const std::string name = GameManager::charClass(heroClass);
    names += (names.empty() ? "" : ", ") +
             (fallen.floor > 0
                  ? engine::texts::format(translate("UI/World/FallenOnFloor"), {name, fallen.floor})
                  : name);
  }
  for (const auto& [entry, group] : deadCharPreviewGroup) group->RecalculateSpaces();
}

Ref<LocationsClass> WorldManager::GetLocationsClass(const DeadCharacterData& data) {
  for (const auto& entry : locationsList)
    if (entry->Endless == data.endlessDung && entry->location == ConvertToLocation(data.location))
      return entry;
  engine::log::error("LocationsClass not found for data: " + engine::enumName(data.location) +
                     " / " + (data.endlessDung ? "True" : "False"));
  return {};
}

// --- The entries ---

void WorldManager::UpdateWorld() {
  count = 0;
  for (int i = 0; i < int(locationsList.size()); ++i) {
    const auto& entry = locationsList[std::size_t(i)];
    const auto& button = worldButtons.at(std::size_t(i));
    entry->Init(i);
    if (entry->Opened()) {
      CreateChildImage(&button->object(), entry->icon);
      if (i + 1 < int(locationsList.size())) ++count;
    } else {
      display::show(entry->iconImage, false);
      display::show(button, false);
    }
  }
}

// Adds the image behind everything that the button already has.
void WorldManager::CreateChildImage(Ref<SceneObject> parent, Ref<engine::Picture> icon) {
  const auto own = parent->get<LocationsClass>()->iconImage;
  const auto copy = engine::spawn(&own->object(), parent);
  copy->siblingIndex(0);
  const auto image = copy->get<engine::Image>();
  image->picture = icon;
  image->colour = icon ? engine::Colour{0.8f, 0.8f, 0.8f, 0.8f} : engine::Colour{0, 0, 0, 0};
}

int WorldManager::visibleFrom(int index) const {
  while (index >= 1 && !locationsList.at(std::size_t(index))->object().isActiveInHierarchy())
    --index;
  return index;
}

void WorldManager::ButtonLocation(int index) {
  locationIndex = visibleFrom(index);
  KeyBinding::Vibrate(0.4f, 0.1f, true, KeyBinding::actingPlayer);
  DrawDetails();
  const bool keepsTab = selected().Endless && selected().location != Locations::obsidianTower;
  worldMap_Tabs->SelectTab(keepsTab ? int(worldMap_Tabs->_tab) : 0);
  show::menuSound(sfx_selectLocation);
}

void WorldManager::GamepadShowLocation(int index) {
  ButtonLocation(index);
  Instance->UpdateGamepadSettings();
}

void WorldManager::UpdateGamepadSettings() { engine::selection::set(&selected().object()); }

void WorldManager::GamepadSelectLocation(float yPos) {
  if (!KeyBinding::menusUseGamepad()) return;
  stopAllRoutines();
  start(VerticalLerp(yPos / 10));
}

engine::Routine WorldManager::VerticalLerp(float yPos) {
  while (VerticalMap->value() != yPos) {
    co_await engine::frameEnd();
    const float before = VerticalMap->value();
    VerticalMap->value(before +
                       (yPos - before) * std::clamp(5 * engine::time::unscaledDelta(), 0.f, 1.f));
    if (VerticalMap->value() == before) break;  // the end of the scroll bar
  }
}

void WorldManager::ToggleHideLocations() {
  show::click();
  showLocations = !showLocations;
  locationsButtonsRoot->setActive(showLocations);
  hideLocationsButton->child("eye")->get<engine::Image>()->colour =
      showLocations ? engine::Colour{1, 1, 1, 1} : engine::Colour{0.5f, 0.5f, 0.5f, 1};
}

// --- Other screens ---

void WorldManager::ButBack() {
  if (isLeaving_ || !btn_Back->interactable()) return;
  isLeaving_ = true;
  KeptRaid::choosePlace(classOfLeader(), locationIndex);
  btn_Back->interactable(false);
  Fading::LoadScene("characters", false, false, true);
  show::menuSound(sfx_nextCharacters);
}

void WorldManager::StartObisidianTower() {
  TowerManager->But_Show();
  show::menuSound(sfx_openTower);
}

void WorldManager::HideObsidianTower() {
  if (isLeaving_) return;
  TowerManager->But_Hide();
  show::menuSound(sfx_closeTower);
}

void WorldManager::ButtonShowTutWarning() { display::open(TutorialWarning); }

void WorldManager::ButtonSkipTutorial() { display::close(TutorialWarning); }

void WorldManager::ButtonStartTutorial() {
  Prefs::SetInt(keys::Endless, 0);
  Fading::LoadScene("_tutorial_light", false, true, true);
}

void WorldManager::ShowBestiary(bool show) {
  using Navigation = engine::Control::Navigation;
  const auto let = [&](const Ref<engine::Control>& control) {
    control->navigation = show ? Navigation::None : Navigation::Automatic;
  };
  for (const auto& entry : locationsList) let(entry->get<engine::Button>());
  let(bestiaryButton1->get<engine::Button>());
  for (const auto& button :
       {worldMap_Tabs->but5, worldMap_Tabs->but10, worldMap_Tabs->but25, worldMap_Tabs->but50})
    let(button);
  if (show) return BestiaryUI::Instance->ShowBestiary();
  engine::selection::set(bestiaryButton1);
  BestiaryUI::Instance->HideBestiary();
}

void WorldManager::ShowLocationRating() {
  if (engine::services::isSignedIn()) return LoadScoreGP();
  engine::services::signIn([map = Ref(this)](bool success) {
    if (success && map) map->LoadScoreGP();
  });
}

void WorldManager::LoadScoreGP() {
  constexpr int ranked[] = {1, 2, 5, 7, 9, 12, 14, 15};
  if (std::ranges::count(ranked, locationIndex))
    engine::services::showScores(engine::enumName(selected().location));
}

void WorldManager::HideLocationRation() { display::show(leadsGO, false); }

void WorldManager::UpdateTranslation() {}

bool WorldManager::isCovered() const {
  return WindowLayer::innermost() || NetworkConnectManager::IsShowed() ||
         (TowerManager && TowerManager->isOpen());
}

// A second player without a gamepad stays at home, unless it is connected again before the start.
void WorldManager::dropSecondWithoutGamepad() {
  if (!KeyBinding::isSplitScreen()) return;
  KeyBinding::Instance->CheckSecondPlayer();
  if (!KeyBinding::isSplitScreen()) gamepadsLeft_ = engine::input::gamepads().size();
}

void WorldManager::followGamepad() {
  const bool wereTwo = KeyBinding::isSplitScreen();
  dropSecondWithoutGamepad();
  if (gamepadsLeft_ && engine::input::gamepads().size() > *gamepadsLeft_ && !isCovered()) {
    gamepadsLeft_.reset();
    KeyBinding::Instance->TrySetGamepadAsSecondPlayer();
    KeyBinding::Instance->AddPlayer();
  }
  // Only the first player can use the map.
  engine::selection::reserve(KeyBinding::isSplitScreen() ? &object() : nullptr, 0);
  if (wereTwo == KeyBinding::isSplitScreen()) return;
  if (const auto players = SplitScreenCanvas::Instance) players->UpdateControllers();
  DrawDetails();
}

void WorldManager::frame() {
  if (!isLeaving_) followGamepad();
  if (isLeaving_ || isCovered() || WindowLayer::isPressSpent() || !KeyBinding::Instance) return;
  const auto& in = KeyBinding::Instance->InputData();
  const auto& pressed = in.WasPressed;
  const bool back = pressed.Btn_B.triggered() || engine::input::keyPressed("Escape");
  if (back && btn_Back->interactable()) showLocations ? ButBack() : ToggleHideLocations();
  if (pressed.Btn_RS.triggered() && Tutorial) Tutorial->StartTutorial();
  if (pressed.Btn_Start.triggered() && KeyBinding::menusUseGamepad() && btn_Next->interactable())
    ButStartGame();
  if (pressed.Btn_Select.triggered()) ToggleHideLocations();
  if (pressed.Btn_Y.triggered() && CoopButton && CoopButton->isUsable())
    NetworkConnectManager::Instance->Btn_ShowLobby();
  else if (pressed.Btn_X.triggered() && but_rating->get<engine::Button>()->isUsable())
    ShowLocationRating();
  if (worldMap_Tabs->_tab == WorldMap_Tabs::tabs::location && in.rotateDirection.y != 0) {
    const auto& bar = scrollView_locationDescription->bar;
    bar->value(std::clamp(
        bar->value() + in.rotateDirection.y * 3.5f * engine::time::unscaledDelta(), 0.f, 1.f));
  }
  const auto focused = engine::selection::get();
  if (KeyBinding::menusUseGamepad() && (!focused || !focused->isActiveInHierarchy()))
    UpdateGamepadSettings();
}
