#include "game/camp/first_screen.h"

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/enums.h"
#include "engine/core/type.h"
#include "engine/input/devices.h"
#include "engine/render/light.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/selection.h"
#include "game/camp/fortress/base_manager.h"
#include "game/flow/fading.h"
#include "game/flow/raid.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/places.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/music.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/items/items_data_base.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/persistence/snapshot.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(FirstScreen, invitation, second, loadSave, endless, ShowSettings, LocalLoad)

namespace {

std::vector<engine::Ref<engine::Button>> cardsOf(const FirstScreen& page) {
  auto cards = page.object().getAllInChildren<engine::Button>();
  std::erase_if(cards, [](const auto& button) {
    return !engine::enumValue<CharacterClasses>(button->object().name);
  });
  return cards;
}

// Until the fortress sells better ones, each hero takes the first weapon and shield of his class,
// and something against the first wounds.
void arm(CharacterClasses hero) {
  constexpr int worn = 101, two = 3;  // how the fortress counts what goes along
  const auto isHis = [&](const engine::Ref<SO_Item>& item) {
    const auto weapon = engine::as<SO_ItemWeapon>(item);
    const auto shield = engine::as<SO_ItemShield>(item);
    return (weapon && weapon->characterClass == hero) || (shield && shield->characterClass == hero);
  };
  for (const auto& item : engine::resources::find<ItemsDataBase>("ItemsDB")->defaultItems) {
    if (isHis(item)) FileBasedPrefs::SetInt(item->Name, worn);
    if (engine::is<SO_ItemUsable>(item) && !item->unique) FileBasedPrefs::SetInt(item->Name, two);
  }
}

// The floor at which a hero who has come home goes on; 0: he begins anew.
int depthKeptBy(int hero) {
  const std::string own = std::to_string(hero);
  if (FileBasedPrefs::GetString(keys::NeedLoading_ReturnToTheFortress_ + own, "").empty()) return 0;
  const int place = FileBasedPrefs::GetInt(keys::CurLocation_ + own, 0);
  return std::max(1, FileBasedPrefs::GetInt(placeKey(keys::CurDeepChar_, hero, place), 1));
}

// As he was when he came home.
std::optional<Dung> recordKeptBy(int hero) {
  Dung kept;
  std::string error;
  const std::string key = keys::NeedLoading_ReturnToTheFortress_ + std::to_string(hero);
  if (engine::json::load(kept, FileBasedPrefs::GetString(key, ""), &error)) return kept;
  return {};
}

std::string floorsOf(int hero) {
  const auto kept = recordKeptBy(hero);
  const bool isKnown = kept && kept->locationName.starts_with("floor_") &&
                       engine::scenes::exists(kept->locationName);
  return isKnown ? kept->locationName : "floor_catacombs";
}

void playClick() {
  if (const auto sounds = SFXController::Instance) sounds->PlaySFX(sounds->DefMenuSound, true);
}

bool isPastTheSlime() { return FileBasedPrefs::GetInt(keys::catacombsEndless, 0) > 0; }

void tellWhereHeGoesOn(const engine::SceneObject& card) {
  const auto hero = engine::enumValue<CharacterClasses>(card.name);
  if (const int depth = hero ? depthKeptBy(int(*hero)) : 0; depth > 0)
    card.child("details")->get<engine::Label>()->text(
        engine::texts::format(engine::texts::translate("UI/First/GoesOn"), {depth}));
}

std::vector<int> chosenHeroes() {
  std::vector<int> heroes{FileBasedPrefs::GetInt(keys::curChar, 0)};
  if (KeyBinding::isSplitScreen()) heroes.push_back(FileBasedPrefs::GetInt(keys::curCharAlt, 0));
  return heroes;
}

// A hero who has come home goes on in the kind of run that he left.
void choosePlace(bool wantsEndless) {
  constexpr int storyPlace = 0, endlessPlace = 1;  // the catacombs' numbers on the world map
  const auto kept = recordKeptBy(chosenHeroes()[0]);
  const bool isEndless = kept ? kept->endlessDung : wantsEndless;
  FileBasedPrefs::SetInt(keys::Endless, isEndless);
  for (const int hero : chosenHeroes())
    if (depthKeptBy(hero) == 0)
      FileBasedPrefs::SetInt(keys::CurLocation_ + std::to_string(hero),
                             isEndless ? endlessPlace : storyPlace);
}

void beginRaid() {
  const int depth = depthKeptBy(chosenHeroes()[0]);
  FileBasedPrefs::SetInt(keys::curDeep, std::max(1, depth));
  FileBasedPrefs::SetInt(keys::towerScoreOnStart, 0);
  if (depth == 0) CharacterStatisticDatabase::RemoveCurrentRaidData();
  for (const int hero : chosenHeroes()) RaidSessionTracker::MarkNewRaidPending(hero);
  CharacterStatisticDatabase::AddValue_All_Simple(
      CharacterStatisticDatabase::StatisticTypes::allRaids, false);
}

// At home all progress is saved, and the last run's floor is forgotten.
void comeHome() {
  BaseManager::Autosave_Local();
  DungeonSaving::offerNothing();
  DungeonSaving::RemoveSaves();
  DungeonSaving::RemoveStaticSaves();
  MinimapFowController::ClearSavedMinimap();
}

}  // namespace

void FirstScreen::started() {
  comeHome();
  loadSave->setActive(BaseManager::canLoadFile());
  if (const auto music = MusicController::Instance)
    music->ChangeState(MusicController::MUSIC_STATE::MAIN_MENU);
  for (const auto& card : cardsOf(*this)) card->onClick.add(this, &FirstScreen::choose);
  const auto last = CharacterClasses(FileBasedPrefs::GetInt(keys::curChar, 0));
  const auto cards = cardsOf(*this);
  const auto his = std::ranges::find_if(
      cards, [&](const auto& card) { return card->object().name == engine::enumName(last); });
  engine::selection::set(&(his != cards.end() ? *his : cards.at(0))->object());
  for (const auto& card : cards) tellWhereHeGoesOn(card->object());
  endless->onChanged.add(this, [](bool) { playClick(); });
  endless->object().setActive(isPastTheSlime());
  endless->setSilent(isPastTheSlime() && FileBasedPrefs::GetInt(keys::Endless, 0) == 1);
  showPlayers();
  if (FileBasedPrefs::GetInt(keys::reloadDung, 0) != 1) return;
  for (const int hero : chosenHeroes()) arm(CharacterClasses(hero));  // once more, as they were
  startRun();
}

void FirstScreen::ShowSettings() { SettingsManager::Instance->ShowSettings(true); }

// The window compares guild levels, but lent buildings must not make the monsters stronger.
void FirstScreen::LocalLoad() {
  FileBasedPrefs::SetInt(keys::guildLvl, SavingData::fresh()->storedGuildLevel());
  BaseManager::LocalLoad();
  FileBasedPrefs::DeleteKey(keys::guildLvl);
}

void FirstScreen::frame() {
  if (const auto settings = SettingsManager::Instance;
      settings && settings->SettingsGO->isActive()) {
    if (settings->ReadButtons(KeyBinding::Instance->InputData().WasPressed))
      settings->ShowSettings(false);
    return showPlayers();  // perhaps in another language
  }
  for (int i = 0; i < engine::input::playerCount; ++i)
    if (chosen_ == 0 && engine::input::player(i).pressed("Start")) {
      shareScreen();
      break;
    }
  const auto card = engine::selection::get();
  if (card && card->name != awake_) wake(card->name);
}

// The press has selected its card.
void FirstScreen::choose() {
  const auto card = engine::selection::get();
  const auto hero = engine::enumValue<CharacterClasses>(card->name);
  if (!hero) return;
  playClick();
  FileBasedPrefs::SetInt(chosen_ == 0 ? keys::curChar : keys::curCharAlt, int(*hero));
  arm(*hero);
  if (++chosen_ >= KeyBinding::Instance->activePlayersCount()) return startRun();
  card->get<engine::Button>()->interactable(false);  // nobody goes down twice
  const auto cards = cardsOf(*this);
  if (const auto free = std::ranges::find_if(cards, [](const auto& c) { return c->isUsable(); });
      free != cards.end())
    engine::selection::set(&(*free)->object());
  showPlayers();
}

void FirstScreen::startRun() {
  choosePlace(endless->value());
  if (isPastTheSlime())  // the trader's better wares
    FileBasedPrefs::SetInt(keys::bld_trader, std::max(5, FileBasedPrefs::GetInt(keys::bld_trader)));
  // What a run counts, and whom it made angry, ends with it, also when the program was killed.
  for (const char* key :
       {keys::newDungeon, keys::realDeep, keys::clearsList, keys::lastShopFloor, keys::trapperAngry,
        keys::tragerAngry, keys::counter_coins, keys::counter_gems, keys::counter_skillPoints})
    FileBasedPrefs::SetInt(key, 0);
  // Whoever has no camp yet is lent the buildings that a run needs.
  constexpr std::pair<const char*, int> lent[] = {
      {keys::bld_veterans, 1},        // rolls
      {keys::bld_pockets, 5},         // quick slots
      {keys::bld_map, 3},             // the minimap, with monsters and chests
      {keys::bld_jeweler, 2},         // rings
      {keys::bld_arts, 2},            // more artifacts
      {keys::bld_shopUnlocks, 2},     // locking items, and the quick sale
      {keys::bld_trader, 4},          // he stands in the camp, and has wares
      {"bld_campForge", 4},           // the smith, and every quality
      {"bld_campForgeAlchemist", 4},  // potions
      {"bld_campForgeEnchanter", 3},  // gems
      {keys::bld_landfill, 1},        // the loot filter
      {keys::bld_perkSlots, 5},       // eight perks, and skipping
      {"bld_attributes", 5},          // fifty points in each
      {"bld_war", 25},                // all levels of his skills
      {"bld_arch", 25},               // and of hers
      {keys::bld_perkLvls, 4},        // all their levels, bonuses and new cards
  };
  for (const auto& [key, level] : lent)
    FileBasedPrefs::SetInt(key, std::max(level, FileBasedPrefs::GetInt(key, 0)));
  if (!FileBasedPrefs::HasKey(keys::RTB_state))
    FileBasedPrefs::SetInt(keys::RTB_state, int(UI_RightTopBar::States::minimap));
  beginRaid();
  Fading::LoadScene(floorsOf(chosenHeroes()[0]));
}

// With one gamepad its player leaves the keyboard to the other one.
void FirstScreen::shareScreen() {
  KeyBinding& keys = *KeyBinding::Instance;
  if (keys.activePlayersCount() > 1) {
    keys.TrySetGamepadAsSecondPlayer();
    keys.RemovePlayer();
  } else {
    keys.AutoAddSecondPlayer();
    if (keys.activePlayersCount() > 1) keys.ActivatePlayer(1, true);
  }
  showPlayers();
}

void FirstScreen::showPlayers() {
  const bool together = KeyBinding::Instance->activePlayersCount() > 1;
  using engine::texts::translate;
  invitation->text(translate(!together      ? "UI/First/Choose"
                             : chosen_ == 0 ? "Network/SplitScreen/FirstPlayerChoose"
                                            : "Network/SplitScreen/SecondPlayerChoose"));
  second->text(translate(together ? "UI/First/Alone" : "UI/First/Together"));
  second->object().setActive(chosen_ == 0 && !engine::input::gamepads().empty());
}

void FirstScreen::wake(const std::string& hero) {
  for (const std::string& name : {awake_, hero})
    if (const auto figure = engine::findByName("hero_" + name)) {
      figure->get<engine::Light>()->intensity = name == hero ? 0.75f : 0.25f;
      if (name == hero) figure->get<engine::Animator>()->trigger("Attack");
    }
  awake_ = hero;
}
