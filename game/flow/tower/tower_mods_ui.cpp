// TowerMapManagerUI: buying and activating modifiers.
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/tower/tower_run.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/rows/location_row.h"
#include "game/ui/rows/tower_row.h"

using engine::Ref;
using engine::texts::translate;
using Prefs = FileBasedPrefs;
using std::to_string;

namespace {

const std::vector<Ref<TowerMod>>& everyModifier() { return TowerModsDB::Instance()->GetAllMods(); }

// The arguments are key prefixes. Opening the list and cancelling copy the accepted states to the
// temp ones; accepting copies them back. A state that was never stored is written as 0.
void copyStates(const char* from, const char* to) {
  for (const auto& mod : everyModifier()) {
    const std::string name = engine::enumName(mod->modType);
    Prefs::SetInt(to + name, Prefs::GetInt(from + name));
  }
}

}  // namespace

// --- The list ---

void TowerMapManagerUI::But_ModScreenShow() {
  // Updating the list resets the temp states, so doing it while the window is open would lose the
  // player's switches.
  if (modifiersListScreen->get<QDUI_Controller>()->show) return;
  display::open(modifiersListScreen);
  ModScreen_UpdateModifiersList();
  // The list is empty as long as no modifier has been found.
  if (!mods_.empty()) engine::selection::set(&mods_.front()->object());
}

void TowerMapManagerUI::ModScreen_UpdateModifiersList() {
  // Starts from the accepted states. Whoever calls this and wants to keep the current switches has
  // to save them first, as ModWarning_Accept does.
  copyStates(keys::towerMods_, keys::towerMods_temp_);
  std::vector<Ref<TowerMod>> listed;
  for (const auto& mod : everyModifier())
    if (_debugLoadAllMods || mod->IsOpened()) listed.push_back(mod);
  // Rows are reused, and just the missing ones are made: with 5 rows and 7 listed modifiers, 2 are
  // spawned.
  while (mods_.size() < listed.size())
    mods_.push_back(
        engine::spawn(modScreenItemPrefab, {}, modScreenItemRoot)->get<TowerMap_ModItem>());
  for (std::size_t i = 0; i < listed.size(); ++i) mods_[i]->Initialize(this, listed[i]);
  ModScreen_UpdateModifiersProgress();
}

// Redraws the rows without copying any states, so switches that are not accepted yet remain.
void TowerMapManagerUI::ModScreen_SimpleUpdate() {
  for (const auto& row : mods_) row->Initialize(this, row->GetMod());
}

void TowerMapManagerUI::ModScreen_UpdateModifiersProgress() {
  // The total includes modifiers that the player has not found, so the bar is full when all of
  // them are active. With 50 active out of 200, it is filled to 0.25 and the text is "+50%".
  int all = 0, on = 0, found = 0;
  for (const auto& mod : everyModifier()) {
    all += mod->modScoreValue;
    if (mod->isActive(true)) on += mod->modScoreValue;
    if (mod->IsOpened()) ++found;
  }
  // The check avoids a division by zero when no modifier has a score.
  for (const auto& bar : {modScreenProgress1, modScreenProgress2})
    bar->fillAmount(all > 0 ? float(on) / float(all) : 0);
  for (const auto& text : {modScreenProgressResult1, modScreenProgressResult2})
    text->text((on > 0 ? "+" : "") + to_string(on) + "%");
  text_modsCount->text(translate("UI/Other/Modifiers") + " (" +
                       engine::texts::lower(translate("UI/Words/Found")) + " " + to_string(found) +
                       " " + translate("UI/Words/ofCount") + " " +
                       to_string(everyModifier().size()) + "):");
  UpdateModifiersPreviews();
}

// Both previews show the temp states, so they follow the switches before the player accepts. The
// main window's icons include the score, those above the list do not.
void TowerMapManagerUI::UpdateModifiersPreviews() {
  for (const auto& [root, withScore] :
       {std::pair(modScreenPreviewMain, true), std::pair(modScreenPreviewAlt, false)}) {
    engine::destroyChildren(*root);
    for (const auto& mod : everyModifier())
      if (mod->isActive(true))
        engine::spawn(modScreenPreviewPrefab, {}, root)
            ->get<LocationPreview>()
            ->InitializeAsMod(mod, withScore);
  }
}

void TowerMapManagerUI::ModChangeState_SFX(bool state) {
  show::menuSound(state ? sfx_onEnableItem : sfx_onDisableItem);
}

// --- What was switched counts once it is accepted ---

void TowerMapManagerUI::SaveActiveModifiers() {
  copyStates(keys::towerMods_temp_, keys::towerMods_);
}

void TowerMapManagerUI::But_ModScreenAccept() {
  SaveActiveModifiers();
  ModScreenClose();
}

void TowerMapManagerUI::But_ModScreenCancel() {
  // The temp states must be put back, because But_StartGame adds up the bonus from them.
  copyStates(keys::towerMods_, keys::towerMods_temp_);
  ModScreenClose();
}

void TowerMapManagerUI::ModScreenClose() { comeBackFrom(modifiersListScreen); }

// --- Buying ---

void TowerMapManagerUI::ModWarning_Show(const Ref<TowerMod>& mod) {
  // Kept for the popup's callbacks, which run later: one clears it, the other buys it.
  _tempMod = mod;
  // Inactive objects are included, since the popup may be hidden until it is needed.
  engine::findFirst<WarningPopup>(engine::SceneObject::Inactive::Include)
      ->ShowWarning(
          translate("UI/Warning/TowerBuyMod") + " " + to_string(mod->gemsPrice()) + " " +
              pluralForm(mod->gemsPrice(), "UI/Words/forGems") + "?",
          engine::texts::upper(translate("UI/Warning/Cancel")),
          engine::texts::upper(translate("UI/Words/buy")), [this] { _tempMod = {}; },
          [this] { ModWarning_Accept(); }, true, false);
}

void TowerMapManagerUI::ModWarning_Accept() {
  // Taking the modifier out first means that a second call finds nothing and cannot pay again.
  const auto mod = std::exchange(_tempMod, {});
  if (!mod) return;
  // A rest of at least 0 is the same condition as CanBuy, so payment and purchase happen together
  // or not at all. With 600 gems and a price of 500, 100 remain; with 400, Buy returns early and
  // the gems are left alone.
  const int rest = Prefs::GetInt(keys::gems) - mod->gemsPrice();
  mod->Buy();
  if (rest >= 0) Prefs::SetInt(keys::gems, rest);
  WorldManager::Instance->UpdateMoney();
  // Updating the list copies the accepted states over the temp ones, so the switches made so far
  // are accepted here first. Cancelling afterwards no longer undoes them.
  SaveActiveModifiers();
  ModScreen_UpdateModifiersList();
  show::menuSound(sfx_onWarningBuyItem);
}
