/*
 * Keeps the progress of tower modifiers in the store and shows the active ones during a run. Each
 * modifier has two stored states: the accepted one, which fights read, and a temp one, which the
 * tower's window edits until the player accepts. TowerMod reads and changes these states, and the
 * window copies them from one set of keys to the other. TowerGame_ModsManager narrows its list to
 * the accepted active modifiers when it starts, then draws them.
 */
#include "game/flow/tower/tower_mods.h"

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/store.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/prefs.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/rows/location_row.h"

ASSET(TowerMod, modType, modIcon, modScoreValue, defaultAvailable, incompatibleMods, debugState)
ASSET(TowerModsDB, towerMods)
COMPONENT(TowerGame_ModsManager, modifiersList, pauseText, deathText, pauseModsRoot, deathModsRoot,
          modPrefab, UpdateUI_Pause, ClearDeathScreen)

using engine::Ref;
using engine::SceneObject;
using State = TowerMod::ModState;

Ref<TowerModsDB> TowerModsDB::_instance;

namespace {

// The key contains the name of the enum entry, so renaming an entry loses its stored state.
std::string keyOf(TowerMod::ModTypes type, bool temp = false) {
  return (temp ? keys::towerMods_temp_ : keys::towerMods_) + engine::enumName(type);
}

// A key that was never written reads as 0, which is NotFounded.
State stateOf(const TowerMod& mod, bool temp = false) {
  return State(FileBasedPrefs::GetInt(keyOf(mod.modType, temp), 0));
}

// Writes the temp state. It takes effect once SaveActiveModifiers copies it to the accepted one.
void store(const TowerMod& mod, State state) {
  FileBasedPrefs::SetInt(keyOf(mod.modType, true), static_cast<int>(state));
}

bool isFree(const TowerMod& mod) { return mod.defaultAvailable || mod.modScoreValue == 0; }

}  // namespace

// --- One modifier ---

// Called very often during fights, so it checks first whether the run is in the tower.
bool TowerMod::isActive(ModTypes type) {
  return engine::store::getInt(keys::ObsidianTowerMode) == 1 &&
         FileBasedPrefs::GetInt(keyOf(type), 0) == static_cast<int>(State::Active);
}

bool TowerMod::isActive(bool temp) const { return stateOf(*this, temp) == State::Active; }

// The states are in ascending order, so this covers Active as well as Purchased. IsOpened relies
// on the same order.
bool TowerMod::IsBuyed() const { return isFree(*this) || stateOf(*this) >= State::Purchased; }

bool TowerMod::IsOpened() const { return isFree(*this) || stateOf(*this) >= State::CanBuy; }

bool TowerMod::CanBuy() const { return FileBasedPrefs::GetInt(keys::gems, 0) >= gemsPrice(); }

// Does not take the gems; ModWarning_Accept does that. Both states are written, so the purchase
// survives a copy in either direction.
void TowerMod::Buy() {
  if (!CanBuy()) return;
  FileBasedPrefs::SetInt(keyOf(modType), static_cast<int>(State::Purchased));
  store(*this, State::Purchased);
}

void TowerMod::ChangeStateTemp(bool newState, bool& needListRefresh) {
  // Set before the early returns, so the caller gets a defined answer even if nothing changes.
  needListRefresh = false;
  if (!IsBuyed()) return;
  store(*this, newState ? State::Active : State::Purchased);
  if (!newState) return;
  // Switching on a modifier switches off its active rivals, which stay purchased. The flag then
  // tells the caller that other rows are out of date. Just this modifier's own list is checked, so
  // two rivals have to list each other for the rule to hold in both orders.
  for (const Ref<TowerMod>& other : incompatibleMods)
    if (other && other->isActive(true)) {
      store(*other, State::Purchased);
      needListRefresh = true;
    }
}

// --- All of them ---

Ref<TowerModsDB> TowerModsDB::Instance() {
  Load();
  return _instance;
}

// The asset is looked up on first use and then kept. If it is not found, the reference stays
// empty, which started() allows for, and the next call looks again.
void TowerModsDB::Load() {
  if (!_instance) _instance = engine::resources::find<TowerModsDB>("TowerModsDB");
}

// Skips empty entries and returns an empty reference for a type that is not in the list.
Ref<TowerMod> TowerModsDB::GetTowerMod(TowerMod::ModTypes type) const {
  const auto found = std::ranges::find_if(
      towerMods, [&](const Ref<TowerMod>& mod) { return mod && mod->modType == type; });
  return found == towerMods.end() ? Ref<TowerMod>() : *found;
}

// --- Those of this run ---

void TowerGame_ModsManager::started() {
  if (const auto all = TowerModsDB::Instance(); all && modifiersList.empty())
    modifiersList = all->GetAllMods();
  // Must come before drawing: it also removes empty references, and UpdateUI dereferences each
  // entry.
  RefreshList();
  UpdateUI_Pause();
}

void TowerGame_ModsManager::RefreshList() {
  const bool inTower = FileBasedPrefs::GetInt(keys::ObsidianTowerMode, 0) != 0;
  // Outside the tower this empties the list. Removed modifiers do not come back when their state
  // changes later, because the list is filled in started() alone.
  std::erase_if(modifiersList, [&](const Ref<TowerMod>& mod) {
    return !inTower || !mod || stateOf(*mod) < State::Active;
  });
}

namespace {

// Each entry of ModTypes needs two texts, whose terms end in its enum name.
std::string explain(const TowerMod& mod) {
  using namespace engine::texts;
  const std::string name = engine::enumName(mod.modType);
  return "<color=orange>[" + upper(translate("Tower/Mods/mod_title_" + name)) + "] (+" +
         std::to_string(mod.modScoreValue) + "%)</color>\n\n" +
         translate("Tower/Mods/mod_dsc_" + name);
}

}  // namespace

void TowerGame_ModsManager::UpdateUI(Ref<SceneObject> root, Ref<engine::Label> text) {
  if (!root) return;
  if (modifiersList.empty()) {
    // Hides the parent, so that whatever surrounds the icons disappears with them.
    if (root->parent()) root->parent()->setActive(false);
    return;
  }
  // Makes repeated calls replace the icons instead of adding them again.
  engine::destroyChildren(*root);
  for (const Ref<TowerMod>& mod : modifiersList) {
    const auto icon = engine::spawn(modPrefab, {}, root);
    if (const auto preview = icon->get<LocationPreview>()) preview->InitializeAsMod(mod, true);
    if (const auto image = icon->get<engine::Image>()) image->catchesPointer = true;
    auto& tip = icon->add<TipOnSelect>();
    tip.customText = explain(*mod);
    tip.top = tip.useBG = true;
    tip.customOffset = {0, 30};
  }
  if (text)
    text->text(engine::texts::translate("UI/Words/mods") + ":\n<color=orange><size=24>(+" +
               std::to_string(GetModifiersBonus()) + "%)</size></color>");
}

void TowerGame_ModsManager::UpdateUI_Pause() { UpdateUI(pauseModsRoot, pauseText); }

void TowerGame_ModsManager::ClearDeathScreen() {
  if (deathModsRoot) engine::destroyChildren(*deathModsRoot);
}

// Adds the percentages rather than multiplying them: 10 and 15 give 25.
int TowerGame_ModsManager::GetModifiersBonus() const {
  int sum = 0;
  for (const Ref<TowerMod>& mod : modifiersList)
    if (mod) sum += mod->modScoreValue;
  return sum;
}
