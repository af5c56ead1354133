/*
 * Lets a hero give up perks for gems, one at a time. Initialize takes over input and screen state
 * and lists the perks; a click on a row opens the card and stores its index in tempIndex, which
 * Btn_RemovePerk uses. Rows know their perks by index, so the list is rebuilt after a removal.
 * hideProcessActive covers the time in which the card moves out, closeProcessActive that of the
 * window. Btn_Close gives back what Initialize took, and the window destroys itself when its last
 * movement ends.
 */
#include "game/ui/sheet/perk_removal.h"

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/aura_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/colours.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_card.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/input/key_binding.h"
#include "game/monsters/mob.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/sheet/perk_widgets.h"

COMPONENT(PerksRemoveScreen, template_perkObject, root_perksList, img_uiMain, img_uiBG, perkCard_BG,
          perkCard, label_gemsPrice, sfx_onShow, sfx_onHide, sfx_onShowPerkPreview,
          sfx_onHidePerkPreview, sfx_onRemove, Btn_RemovePerk, Btn_HidePerkPreview, Btn_Close)

using engine::Colour;
using engine::Ref;
using engine::SceneObject;
namespace tween = engine::tween;

namespace {

constexpr int price = 100;
constexpr Colour clear{0, 0, 0, 0};

// Reads the stored gems at each call, so the answer is current. Exactly 100 is enough.
bool canPay() { return FileBasedPrefs::GetInt(keys::gems) >= price; }

// The maximum goes to 0 together with the points, and before the call, so that listeners find both
// already cleared.
void closeSpecialBar(Character& hero) {
  hero.specialClassPoins = hero.specialClassPoinsMax = 0;
  hero.OnSpecialClassPointsChanged();
}

// Takes the bonuses of Leadership from pets and spawned mobs alike. The order matters: the
// modifiers are cleared, the equipment bonuses applied, and HP is read last for the current
// health.
void weakenCompanions(Character& hero) {
  for (const auto* followers : {&hero.ctrl->Pets, &hero.ctrl->SpawnedMobs})
    for (const auto& object : *followers) {
      // The lists can hold empty references and objects without a Mob, which are skipped.
      const auto mob = object ? object->get<Mob>() : nullptr;
      if (!mob) continue;
      mob->hpMod_companion = 0;
      mob->defenceMod_companion = 0;
      mob->AddPerkVisualEffect(PassiveSkillTypes::Leadership, 0, {});
      hero.ApplyCompanionEquipmentBonuses(mob);
      mob->HP_cur(mob->HP);
    }
}

// Undoes effects that were written outside the perk list and so would outlast the perk. A new perk
// with such effects needs a case here.
void endPerkEffects(PassiveSkillTypes perk, Character& hero) {
  switch (perk) {
    case PassiveSkillTypes::Leadership:
      return weakenCompanions(hero);
    case PassiveSkillTypes::Sprint:
      if (const auto player = engine::as<PlayerController>(hero.ctrl))
        player->sprintTrailsActive = false;
      return;
    case PassiveSkillTypes::Hunter_MarkPrey:
      return FileBasedPrefs::SetInt(keys::hunterPreyMax, 0);
    case PassiveSkillTypes::Wizard_ArcaneOverload:
    case PassiveSkillTypes::Berserk_Adrenaline:
    case PassiveSkillTypes::Necr_DarkEnergy:
      return closeSpecialBar(hero);
    default:
      return;
  }
}

// Removes a perk with its looks, its aura and everything that it gave.
void removePerk(Character& hero, int index) {
  // Read before the removal, as afterwards this index belongs to the next perk or to none.
  const auto type = hero.PassiveSkills().skills().at(std::size_t(index))->type;
  hero.PassiveSkills().RemovePerk(index);
  endPerkEffects(type, hero);
  if (hero.effectManager) hero.effectManager->RemoveAllEffectsForSkill(type);
  if (AuraManager::Instance) AuraManager::Instance->RegisterAuraSource(&hero);
}

}  // namespace

// Without a character it leaves before it locks input or changes the state. GameManager has to
// exist.
void PerksRemoveScreen::Initialize(Ref<Character> targetCharacter) {
  _character = targetCharacter;
  if (!_character) return;
  RedrawPerksList();
  GameManager& run = *GameManager::Instance;
  run.lockGamepadInput(true);
  run.ChangeState(GameManager::ScreenStates::OTHER);
  // Remembers whether the purse was hidden, so that Btn_Close hides it only if this window has
  // shown it.
  showsPurse_ = !run.showGems;
  if (showsPurse_) run.ShowGoldAndGems(true);
  show::menuSound(sfx_onShow);
  object().setActive(true);
  SceneObject& body = img_uiMain->object();
  body.localScale(1);
  body.localPosition({});
  tween::punchScale(&body, {0.1f, 0.1f}, 0.4f, 10, 1);
  display::show(perkCard, false);
  display::show(perkCard_BG, false);
  showOwnedPerks(true);
  selectFirstRow();
  closeProcessActive = false;
}

void PerksRemoveScreen::showOwnedPerks(bool show) {
  const auto screen = PassiveSkillsUI::Instance;
  if (!screen) return;
  screen->SetCharacter(_character);
  screen->DrawSkillsPreview(show);
}

void PerksRemoveScreen::RedrawPerksList() {
  engine::destroyChildren(*root_perksList);
  const auto& held = _character->PassiveSkills().skills();
  for (int i = 0; i < std::ssize(held); ++i) {
    // Rows leave out perks that aren't passive, but i still counts them. If perk 0 is left out,
    // the first row opens perk 1.
    if (!held[std::size_t(i)]->IsPassiveSkill()) continue;
    const auto row = engine::spawn(template_perkObject, root_perksList);
    row->get<UI_PassiveSkill_Inventory>()->Initialize(_character, i);
    engine::Button& button = *row->get<engine::Button>();
    // The row's button drops the handlers it already has, so that a click does nothing but open
    // this card.
    button.onClick.clear();
    button.onClick.add(this, [this, i] { Btn_ShowPerkPreview(i); });
  }
}

void PerksRemoveScreen::selectFirstRow() {
  if (root_perksList->childCount() > 0) engine::selection::set(root_perksList->child(0));
}

// --- The card ---

void PerksRemoveScreen::Btn_ShowPerkPreview(int index) {
  const auto& held = _character->PassiveSkills().skills();
  // A card that is moving out can't be reopened, as the end of that movement would hide it again.
  if (hideProcessActive || index < 0 || index >= std::ssize(held)) return;
  perkCard->Initialize(held[std::size_t(index)], index, PassiveSkillsUI::Instance->data, true);
  perkCard->ChangeSelect(true, true);
  tempIndex = index;
  perkCard->object().localPosition({});
  // The card is gone after 0.5 s, but its background fades until 0.7 s. A card opened in between
  // has to stop that fade, or the background would disappear behind it.
  tween::kill(perkCard_BG);
  perkCard_BG->colour = {0, 0, 0, 0.7f};
  display::show(perkCard_BG, true);
  display::show(perkCard, true);
  // The colour is just a hint. Btn_RemovePerk checks the gems itself.
  label_gemsPrice->colour = canPay() ? Colour{0, 1, 0, 1} : tooDear;
  show::menuSound(sfx_onShowPerkPreview);
}

// While the card disappears, this index already belongs to another perk.
void PerksRemoveScreen::Btn_RemovePerk() {
  if (hideProcessActive || tempIndex < 0 || !canPay()) return;
  removePerk(*_character, tempIndex);
  RedrawPerksList();
  Btn_HidePerkPreview();
  // Paid after the removal, with a negative amount. canPay() was checked above, before anything
  // changed.
  GameManager::Instance->AddCrystall(-price, false, false);
  showOwnedPerks(true);
  if (constexpr const char* wasUsed = "mysticWasUsed"; FileBasedPrefs::GetInt(wasUsed) == 0)
    FileBasedPrefs::SetInt(wasUsed, 1);  // unlocks a comment by the mystic
  show::menuSound(sfx_onRemove);
}

void PerksRemoveScreen::Btn_HidePerkPreview() {
  if (std::exchange(hideProcessActive, true)) return;
  // From here on, frame() ignores the card's buttons, although the card is still visible.
  tempIndex = -1;
  const Ref<SceneObject> card = &perkCard->object();
  perkCard->ChangeSelect(false, false);
  tween::punchScale(card, {0.2f, 0.2f}, 0.3f, 1, 0.3f);
  // Selecting a row waits until the card is gone. By then the list has been rebuilt if a perk was
  // removed.
  tween::moveLocal(card, {0, -800}, 0.4f).delay(0.1f).ease(engine::Ease::InBack).onEnd([=, this] {
    card->setActive(false);
    hideProcessActive = false;
    selectFirstRow();
  });
  tween::colour(perkCard_BG, clear, 0.5f).delay(0.2f).onEnd([this] {
    display::show(perkCard_BG, false);
    show::menuSound(sfx_onHidePerkPreview);
  });
}

// The WindowLayer of the window and that of the card handle B.
void PerksRemoveScreen::frame() {
  const auto keys = KeyBinding::Instance;
  // The buttons below belong to the card, and -1 means that none is open.
  if (!keys || tempIndex < 0) return;
  const InputDataTriggers& pressed = keys->InputData().WasPressed;
  if (pressed.Btn_Y.triggered()) Btn_RemovePerk();
  if (pressed.Btn_L2.triggered()) perkCard->ShowPreviousLevel();
  if (pressed.Btn_R2.triggered()) perkCard->ShowNextLevel();
}

void PerksRemoveScreen::Btn_Close() {
  // A second call during the movement would give everything back twice and start the tweens again.
  if (std::exchange(closeProcessActive, true)) return;
  GameManager& run = *GameManager::Instance;
  run.lockGamepadInput(false);
  if (showsPurse_) run.ShowGoldAndGems(false);
  showOwnedPerks(false);
  show::menuSound(sfx_onHide);
  get<WindowLayer>()->close();
  const Ref<SceneObject> body = &img_uiMain->object();
  tween::punchScale(body, {0.1f, 0.1f}, 0.3f, 10, 1);
  tween::colour(img_uiBG, clear, 0.3f);
  // The game goes on only when the window is out of sight. The selection is cleared before the
  // object is destroyed, so that it doesn't stay on one of its controls.
  tween::moveLocal(body, {0, -900}, 0.4f).onEnd([this, &run] {
    engine::selection::clear();
    run.ChangeState(GameManager::ScreenStates::GAME);
    engine::destroy(&object());
  });
}
