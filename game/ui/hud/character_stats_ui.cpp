#include "game/ui/hud/character_stats_ui.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_values.h"
#include "game/input/glyphs.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/ui/kit/action_key.h"
#include "game/ui/kit/display.h"
#include "game/ui/sheet/sheet.h"

COMPONENT(CharacterStatsUI, img_classIcon, img_classIconBgColors, HpBar, MpBar, XpBar, SpecialBar,
          BleedBar, PoisonBar, PertificationBar, txt_hasNewItem, txt_skillPoints, txt_level,
          _buffsRoot, color_resetHP, btn_useObject, txt_useObject, txt_useObjectTip,
          img_fill_useObjPress, chargeIndicator, chargeFill, chargePreview, charge_1, charge_2,
          charge_3, btn_healFull, btn_createPortal, img_healFullBtnFill, img_createPortalBtnFill,
          img_screenOverlay_1, img_screenOverlay_2, img_redScreen, Btn_HealMe, Btn_CreatePortal,
          Btn_UseObject)

using engine::Colour;
using engine::Ref;

namespace {

void showMeter(StatsBar& bar, float value, float full) {
  bar.Active(value != 0);
  if (value != 0) bar.UpdateValue(value, full);
}

// Shows a button for something that a cleared floor offers. It is clicked, or its key is held.
void showGrant(const Ref<engine::Button>& button, const Ref<engine::Image>& fill, bool on,
               float held, int player) {
  if (!button) return;
  display::show(button, on);
  if (fill) fill->fillAmount(held);
  const auto hint = on ? button->object().child("hold") : nullptr;
  if (!hint || !KeyBinding::Instance) return;
  const bool isTouch = KeyBinding::Instance->InputType(player) < InputTypes::GAMEPAD;
  const std::string& action = button->object().child("key")->get<ActionKey>()->action;
  hint->setActive(!isTouch &&
                  glyphs::bindingOf(player, action, KeyBinding::Instance->UsesGamepad(player)));
}

}  // namespace

CharacterStatsUI::CharacterStatsUI() = default;

CharacterStatsUI::~CharacterStatsUI() = default;

// --- The hero ---

void CharacterStatsUI::SetCharacter(Ref<Character> hero, int player,
                                    Ref<engine::Picture> classIcon) {
  character = hero;
  playerID = player;
  for (StatsBar* bar : {&HpBar, &MpBar, &XpBar, &SpecialBar}) bar->UpdateAdditionalFill(0);
  RecalculateBarSizes();
  for (const auto& overlay : {img_screenOverlay_1, img_screenOverlay_2})
    if (overlay) overlay->colour = {0, 0, 0, 0};
  SpecialBar.Active(hero->specialClassPoinsMax >= 1);
  if (hero->specialClassPoinsMax >= 1) {
    SetColorSpecialBar();
    UpdateSpecialBar();
  }
  placeInHalf();

  img_classIcon->picture = classIcon;
  const auto colour = static_cast<std::size_t>(hero->charClass);
  if (colour < img_classIconBgColors.size())
    img_classIcon->object().parent()->get<engine::Image>()->colour = img_classIconBgColors[colour];
  ActivateInvNew(false);
  UpdateChargeIndicator(-1, {}, -1);
}

// Places the experience bar (at the bottom) and the overlays in the player's half of the screen.
void CharacterStatsUI::placeInHalf() {
  const Ref<engine::SceneObject> parent = object().parent();
  const auto around = parent ? parent->get<engine::RectTransform>() : nullptr;
  const float y = !around || around->anchored.y == 0 ? 1 : -around->anchored.y;
  const bool alone = KeyBinding::localPlayerCount() == 1;
  const float left = alone || playerID == 0 ? 0 : 0.5f, right = alone || playerID == 1 ? 1 : 0.5f;
  XpBar.SetSizeValue(left, right, y);
  for (const auto& overlay : {img_screenOverlay_1, img_screenOverlay_2}) {
    if (!overlay) continue;
    engine::RectTransform& rect = *overlay->get<engine::RectTransform>();
    rect.anchorMin.x = left;
    rect.anchorMax.x = right;
  }
}

void CharacterStatsUI::UpdateStats() {
  if (!character) return;
  const Character& hero = *character;
  const float most = hero.HP_max();
  HpBar.UpdateValue(hero.HP, most);
  HpBar.UpdateAdditionalFill(most > 0 ? hero.GetBonusHP() / most : 0);
  if (hero.HP <= 0.25f * most) {
    // A friend's ghost may stay at low health for long, and is in no danger.
    if (!colored() && hero.alive) ActivateRedScreenAnimation(hero.HP <= 0.15f * most);
    HpBar.AnimationStart();
  } else {
    HpBar.AnimationStop(color_resetHP);
  }
  MpBar.UpdateValue(hero.ST, hero.ST_max());
  XpBar.UpdateValue(hero.xp_cur, hero.xp_max);
  display::write(txt_skillPoints, std::to_string(hero.lvl));
  display::show(txt_skillPoints ? txt_skillPoints->object().parent() : nullptr,
                CharacterStatsManager::canSpendPoints(hero));
  display::write(txt_level, std::to_string(shownLevel(hero)));

  showMeter(BleedBar, hero.BleedCur(), hero.BleedMaxFull());
  showMeter(PoisonBar, hero.PoisonCur(), hero.PoisonMaxFull());
  showMeter(PertificationBar, hero.PertificationCur(), hero.PertificationMaxFull());
  SpecialBar.Active(hero.specialClassPoinsMax >= 1);
  if (SpecialBar.IsActive())
    SpecialBar.UpdateValue(static_cast<float>(hero.specialClassPoins),
                           static_cast<float>(hero.specialClassPoinsMax));
}

void CharacterStatsUI::RecalculateBarSizes() {
  if (!character) return;
  HpBar.SetSize(character->HP_max());
  MpBar.SetSize(character->ST_max());
}

void CharacterStatsUI::SetColorSpecialBar() {
  if (character) SpecialBar.SetColor(static_cast<int>(character->charClass));
}

void CharacterStatsUI::SetColorSpecialBar(Colour previous, Colour current, Colour indicator) {
  SpecialBar.SetColor(previous, current, indicator);
}

void CharacterStatsUI::UpdateSpecialBar() {
  if (character) SpecialBar.SetSize(static_cast<float>(character->specialClassPoinsMax));
}

void CharacterStatsUI::DisableXPbar() { XpBar.Active(false); }

void CharacterStatsUI::MoveStatusBars(int offset) {
  offsetCached = static_cast<float>(offset);
  const auto move = [this](const engine::Component* part) {
    if (part) part->get<engine::RectTransform>()->anchored.x = offsetCached;
  };
  move(btn_useObject.get());
  if (chargeIndicator) move(chargeIndicator->get<engine::RectTransform>().get());
  if (btn_healFull) move(btn_healFull->object().parent()->get<engine::RectTransform>().get());
}

void CharacterStatsUI::ActivateInvNew(bool show) {
  if (txt_hasNewItem) txt_hasNewItem->setEnabled(show);
}

// --- Offers ---

void CharacterStatsUI::UpdateActiveButtons() {
  const auto input = PlayerInputManager::Instance;
  if (!input) return;
  const Offers& offers = input->offers.at(std::size_t(playerID));
  showUse(offers);
  showGrant(btn_healFull, img_healFullBtnFill, offers.heals(), offers.healProgress(), playerID);
  if (btn_healFull && offers.heals()) btn_healFull->interactable(offers.needsHealing());
  showGrant(btn_createPortal, img_createPortalBtnFill, offers.opensPortal(),
            offers.portalProgress(), playerID);
}

void CharacterStatsUI::showUse(const Offers& offers) {
  using engine::texts::translate;
  if (!btn_useObject) return;
  const Ref<UsableObject>& thing = offers.thing();
  const Ref<ItemDrop>& find = offers.drop();
  display::show(btn_useObject, thing || find || offers.isVoteOffered());
  if (!btn_useObject->object().isActive()) return;
  btn_useObject->interactable(offers.isReady());
  std::string caption = engine::texts::upper(translate("Network/UI/LetsGo")), tip;
  Colour colour{1, 1, 1, 1};
  Ref<engine::Picture> icon;
  float held = 0;
  if (find) {
    caption = GameManager::GetItemTitleAndColor(find->item, colour);
    icon = find->item->Icon;
    if (!offers.canTake()) colour = {colour.r - 0.1f, colour.g - 0.1f, colour.b - 0.1f, 0.7f};
  } else if (thing) {
    caption = thing->_IUO->titleLocalized.text();
    icon = thing->_IUO->icon(character);
    if (const auto part = as<IUOPress>(thing->_IUO)) {
      tip = "[" + translate("UI/Words/Hold") + "]\n";
      held = part->pressTimer() / part->pressTimeRequired;
    }
  }
  if (PlayerInputManager::inputTypeOf(playerID) == InputTypes::PC)
    tip += "-" + glyphs::keyName("ActionInteract") + "-";
  if (const auto image = btn_useObject->object().child("icon"))
    image->get<engine::Image>()->picture = icon;
  display::write(txt_useObject, caption);
  txt_useObject->colour = colour;
  display::write(txt_useObjectTip, tip);
  if (img_fill_useObjPress) img_fill_useObjPress->fillAmount(held);
}

void CharacterStatsUI::Btn_UseObject(bool active) {
  PlayerInputManager::Instance->offers.at(std::size_t(playerID)).use(active);
}

void CharacterStatsUI::Btn_HealMe() {
  PlayerInputManager::Instance->offers.at(std::size_t(playerID)).heal();
}

void CharacterStatsUI::Btn_CreatePortal() {
  PlayerInputManager::Instance->offers.at(std::size_t(playerID)).openPortal();
}

bool CharacterStatsUI::accepts(engine::Vec2 screen) const {
  return PlayerInputManager::isForButtons(playerID, screen);
}
