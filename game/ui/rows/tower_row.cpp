/*
 * Shows the rows of a tower run's places and modifiers and passes the player's presses on to
 * TowerMapManagerUI. A place row remembers just its position and leaves switching and moving to
 * the manager. A modifier row changes its modifier directly, then has the manager update what
 * depends on it and recolours itself. Initialize must run before the press handlers, which use the
 * references it stores without checking them.
 */
#include "game/ui/rows/tower_row.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/tower/tower_run.h"
#include "game/foundation/colours.h"
#include "game/ui/kit/display.h"

COMPONENT(TowerMap_LocationItem, image_locIcon, text_locTitle, toggle_locActive, btn_moveUp,
          btn_moveDown, color_enabled, color_disabled, But_Activate, But_MoveUp, But_MoveDown)
COMPONENT(TowerMap_ModItem, image_modIcon, image_background, text_modTitle, text_modDescription,
          text_modScore, text_modPrice, toggle_modActive, modSwitch, btn_buyMod, color_enabled,
          color_disabled, colorBack_enabled, colorBack_disabled, ChangeActiveState, BuyMod)

using engine::Ref;
using engine::texts::translate;

// --- Places ---

void TowerMap_LocationItem::Initialize(const Ref<TowerMapManagerUI>& manager, int position,
                                       const Ref<engine::Picture>& icon,
                                       const std::string& locTitle, bool first, bool last) {
  object().name = locTitle;
  TowerManager = manager;
  index = position;
  // A negative position marks a place outside the sequence, which has no arrows. A random queue
  // hides the arrows as well, since an order set by hand would mean nothing there.
  const bool isActive = position >= 0, canMove = isActive && !manager->toggle_randomQueue->value();
  image_locIcon->picture = icon;
  text_locTitle->text(translate("Locations/Titles/" + locTitle));
  text_locTitle->colour = isActive ? color_enabled : color_disabled;
  // Set silently, so that filling the row isn't taken for a press by the player.
  toggle_locActive->setSilent(isActive);
  display::show(btn_moveDown, canMove && !last);
  display::show(btn_moveUp, canMove && !first);
}

void TowerMap_LocationItem::But_Activate() {
  // Passes the toggle's value as it stands, so the toggle must have flipped before this runs.
  TowerManager->LocScreen_ChangeActive(index, toggle_locActive->value());
}

void TowerMap_LocationItem::But_MoveUp() {
  // A hidden arrow does nothing, so the limits set in Initialize also hold if this is called
  // without a click on the button. The flag is true for up and false for down.
  if (btn_moveUp->object().isActive()) TowerManager->LocScreen_ChangeIndex(index, true);
}

void TowerMap_LocationItem::But_MoveDown() {
  if (btn_moveDown->object().isActive()) TowerManager->LocScreen_ChangeIndex(index, false);
}

// --- Modifiers ---

namespace {

constexpr engine::Colour affordable{1, 0.92156863f, 0.015686275f, 1}, white{1, 1, 1, 1};

}  // namespace

void TowerMap_ModItem::Initialize(const Ref<TowerMapManagerUI>& TowerMap,
                                  const Ref<TowerMod>& mod) {
  _tempTowerMap = TowerMap;
  _tempMod = mod;
  // Without a modifier the row keeps its old look and must not be pressed, as the handlers use
  // _tempMod unchecked.
  if (!mod) return;
  const std::string name = engine::enumName(mod->modType);
  object().name = name;
  image_modIcon->picture = mod->modIcon;
  text_modTitle->text(engine::texts::upper(translate("Tower/Mods/mod_title_" + name)));
  text_modDescription->text(translate("Tower/Mods/mod_dsc_" + name));
  text_modScore->text("+" + std::to_string(mod->modScoreValue) + "%");
  text_modPrice->text(std::to_string(mod->gemsPrice()));
  text_modPrice->colour = mod->CanBuy() ? affordable : tooDear;
  btn_buyMod->interactable(mod->CanBuy());
  // Has to be set before showState, which takes the on state from this toggle and not from the
  // modifier.
  toggle_modActive->setSilent(mod->IsBuyed() && mod->isActive(true));
  showState();
}

// Three looks are possible: not bought is grey with the buy button, while bought shows the switch
// and the colours for on or off. The icon follows the toggle alone.
void TowerMap_ModItem::showState() {
  const bool isBought = _tempMod->IsBuyed(), isOn = toggle_modActive->value();
  display::show(btn_buyMod, !isBought);
  display::show(modSwitch, isBought);
  text_modTitle->colour = !isBought ? grey(0.5f) : isOn ? color_enabled : color_disabled;
  image_modIcon->colour = isOn ? white : grey(0.5f);
  image_background->colour = !isBought ? grey(0.5f) : isOn ? colorBack_enabled : colorBack_disabled;
}

// Called for presses on the whole row, so that gamepads can also buy.
void TowerMap_ModItem::ChangeActiveState() {
  if (!_tempMod->IsBuyed()) {
    // The press may have flipped the toggle, but a modifier that isn't bought can't be on. If it
    // is too dear, the press ends here.
    toggle_modActive->setSilent(false);
    if (btn_buyMod->interactable()) BuyMod();
    return;
  }
  bool othersChanged = false;
  // The call reports through othersChanged whether more modifiers were affected; their rows then
  // need an update as well.
  _tempMod->ChangeStateTemp(!_tempMod->isActive(true), othersChanged);
  if (othersChanged) _tempTowerMap->ModScreen_SimpleUpdate();
  _tempTowerMap->ModScreen_UpdateModifiersProgress();
  _tempTowerMap->ModChangeState_SFX(_tempMod->isActive(true));
  showState();
}

// Just has the manager show its warning; this method itself neither buys nor redraws anything.
void TowerMap_ModItem::BuyMod() { _tempTowerMap->ModWarning_Show(_tempMod); }
