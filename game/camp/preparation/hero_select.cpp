#include "game/camp/preparation/hero_select.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/preparation/hero_stats.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/rest.h"
#include "game/flow/tutorials/tutorial_mask.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/class_key.h"
#include "game/foundation/keys/migrations.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/skills/upgrades.h"
#include "game/ui/companions/pet_ui_controller.h"
#include "game/ui/hud/counters.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/split_screen_canvas.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/warning_consumable.h"
#include "game/ui/rows/item_preview_full.h"
#include "game/ui/sheet/attributes.h"
#include "game/ui/sheet/sheet.h"
#include "game/ui/sheet/skill_panel.h"

COMPONENT(ChoseCharsManager, CameraTemplate, PetsUI, SkillsDB, CharacterStats, skillDetails,
          UI_DeatilsSkills, moneyPanel, popupUnlockScreen, WarningWindow, BuyButton, SelectButton,
          BackButton, NextButton, characterButtons, character_restIcons, pointsLabels, classEnabled,
          classDisabled, ui_classBg_def, ui_classBg_Sel, ui_classBg_def_hasChar,
          ui_classBg_Sel_hasChar, mat_uiGrayscale, skillsUI, skillsColors, skillBG_def,
          skillBG_selected, lockIcon, atr_grid, atr_Titles, atr_Values, atr_SliderValues,
          atr_warningTexts, atr_Sliders, atr_buttons, splitScreenActiveGo, splitScreenActiveText,
          splitScreenActiveFillImage, UI_effect, sfx_selectClass, sfx_upgradeAttribute,
          sfx_upgradeSkill, sfx_changeCurrentSkill, sfx_nextBase, sfx_nextWorld, SelectClass,
          ButBack, ButNext, SetGamepadAsSecondPlayer, WarningCancel, UpgradeAttribute,
          ChoseSkillButton, SelectSkill, BuySkillButton, Btn_ChargeToggle)

using engine::Ref;
using engine::texts::translate;
using Prefs = FileBasedPrefs;
using Screen = ChoseCharsManager;

namespace {

// Returns 0 if the stored choice no longer exists.
int validChoice(int chosen, int count) { return chosen >= 0 && chosen < count ? chosen : 0; }

bool isUnlocked(int hero) {
  return Prefs::GetInt(CharacterStatsManager::CharactersBuidings[hero]) > 0;
}

// A player map may have been played with a class that the player has not unlocked. Returns an
// unlocked one instead, unless the other player has taken the only one.
int unlockedHero(int chosen, int takenByOther) {
  if (isUnlocked(chosen)) return chosen;
  for (int hero = 0; hero < Screen::CHARACTERS_COUNT; ++hero)
    if (isUnlocked(hero) && hero != takenByOther) return hero;
  return chosen;
}

struct SkillGroup {
  const char* keyEnd;
  int Screen::Selection::*chosen;
};
constexpr SkillGroup groups[] = {{"_spd", &Screen::Selection::speed},
                                 {"_str", &Screen::Selection::strength},
                                 {"_spc", &Screen::Selection::special}};

std::string selectionKey(int hero, const SkillGroup& group) {
  return classKey("curSkill", hero) + group.keyEnd;
}

void setCaption(const Ref<engine::Button>& button, const std::string& text) {
  button->object().getInChildren<engine::Label>()->text(text);
}

// Open questions refer to the other player's hero.
void closeWindows() {
  const auto shop = ItemsShopManager::Instance;
  if (!shop) return;
  if (shop->WarningConsumable->IsActive()) shop->WarningConsumable->BtnClose();
  display::close(shop->BuyWarning);
  if (display::isShown(shop->Shop)) shop->ShowShop(false);
}

void updateBadges() {
  if (const auto badges = SplitScreenCanvas::Instance) badges->UpdateControllers();
}

bool isTaught() {
  const auto shop = ItemsShopManager::Instance;
  return shop && shop->TutorialMask && shop->TutorialMask->IsActive;
}

}  // namespace

Screen::ChoseCharsManager() = default;

Screen::~ChoseCharsManager() = default;

const char* Screen::activeClassKey() {
  return KeyBinding::Instance && KeyBinding::Instance->lastActivePlayer() != 0 ? keys::curCharAlt
                                                                               : keys::curChar;
}

void Screen::play(const Ref<engine::Sound>& clip) const {
  if (initialized) show::menuSound(clip);
}

// --- Entering ---

// The first player gets the controls before anything is loaded. Otherwise, the hero of the player
// who was last active would be loaded as the first one's.
void Screen::created() {
  if (KeyBinding::Instance) {
    KeyBinding::Instance->CheckSecondPlayer();
    KeyBinding::Instance->ActivatePlayer(0, true);
  }
  AwakeLoad();
  if (!CameraController::Instance && CameraTemplate) engine::spawn(CameraTemplate);
}

void Screen::AwakeLoad() {
  LoadDefault();
  const bool knowsWorld =
      Prefs::GetInt(keys::catacombsBoss) != 0 || Prefs::GetInt(keys::cryptEndless) != 0;
  setCaption(NextButton, engine::texts::upper(
                             translate(knowsWorld ? "UI/Words/NextScreen" : "UI/Words/Start")));
  for (const auto& icon : character_restIcons) display::show(icon, false);
  SelectClass(classIndex);
  LoadCurrentSkills();
  display::show(WarningWindow, false);
}

void Screen::LoadDefault() {
  const int taken = activeClassKey() == keys::curChar ? -1 : Prefs::GetInt(keys::curChar);
  classIndex = unlockedHero(validChoice(Prefs::GetInt(activeClassKey()), CHARACTERS_COUNT), taken);
  for (int hero = 0; hero < CHARACTERS_COUNT; ++hero)
    for (const SkillGroup& group : groups)
      selections[std::size_t(hero)].*group.chosen =
          validChoice(Prefs::GetInt(selectionKey(hero, group)), 3);
  if (moneyPanel) moneyPanel->OnUpdate();
  for (int i = 0; i < int(characterButtons.size()); ++i)
    display::show(characterButtons[std::size_t(i)], isUnlocked(i));
}

// Also called when the other player's turn begins.
void Screen::started() {
  SelectClass(classIndex);
  stop(restIcons_);
  restIcons_ = start(ShowRestIcons());
  initialized = true;
  engine::selection::set(&GetCharacterButton()->object());
  if (const auto lobby = LobbyManager::Instance) engine::destroy(Ref(&lobby->object()));
  display::show(splitScreenActiveGo, false);
  offersSplitScreen_ = false;
  showPlayers();
  if (Prefs::GetInt(keys::resetSkillPoints_137) != 0) return;
  CheckSkillPoints_137();
  Prefs::SetInt(keys::resetSkillPoints_137, 1);
}

void Screen::frame() {
  goOnAlone();
  // A second player can join if there is a gamepad.
  const bool canJoin = KeyBinding::Instance && KeyBinding::Instance->canConnectPlayer();
  if (std::exchange(offersSplitScreen_, canJoin) != canJoin)
    display::show(splitScreenActiveGo, canJoin);
  if (WindowLayer::isPressSpent() || isTaught() || !engine::selection::reaches(object())) return;
  // "Select" joins or leaves, whoever's turn it is.
  if (KeyBinding::GetPlayer(0)->pressed("Select") || KeyBinding::GetPlayer(1)->pressed("Select"))
    return splitScreenActiveGo->get<engine::Button>()->click();
  if (!KeyBinding::menusUseGamepad()) return;
  const InputDataTriggers& pressed = KeyBinding::Instance->InputData().WasPressed;
  if (pressed.Btn_Start.triggered()) return LoadNext();
  if (_skillIndex < 0) return;
  if (pressed.Btn_X.triggered()) return BuySkillButton();
  if (pressed.Btn_Y.triggered()) SelectSkill();
}

void Screen::quitting() { Prefs::ManualySave(); }

// --- Choosing a class ---

void Screen::SelectClass(int index) {
  play(sfx_selectClass);
  KeyBinding::Vibrate(0.4f, 0.1f, true, KeyBinding::actingPlayer);
  classIndex = index;
  Prefs::SetInt(activeClassKey(), index);
  _skillIndex = noSkill;
  drawClassButtons();
  if (const auto shop = ItemsShopManager::Instance) {
    shop->ReloadSlotsAll();
    shop->UpdateSlotsScreen();
    shop->ReloadItems();
  }
  if (PetsUI) PetsUI->CheckMyPet();
  UpdateAttributes();
  LoadCurrentSkills();
  DrawDetails();
  updateBadges();
  OnCharacterSelected();
}

void Screen::drawClassButtons() {
  for (int i = 0; i < int(characterButtons.size()); ++i) {
    const bool isChosen = i == classIndex;
    characterButtons[std::size_t(i)]->get<engine::Image>()->picture =
        KeptRaid::of(i).isWaiting() ? (isChosen ? ui_classBg_Sel_hasChar : ui_classBg_def_hasChar)
                                    : (isChosen ? ui_classBg_Sel : ui_classBg_def);
  }
}

Ref<engine::Button> Screen::GetCharacterButton() const {
  const bool isKnown = classIndex >= 0 && classIndex < int(characterButtons.size());
  return characterButtons.at(isKnown ? std::size_t(classIndex) : 0);
}

// --- Details ---

void Screen::DrawDetails() {
  const auto shop = ItemsShopManager::Instance;
  const bool showsItem = shop && shop->itemPreview;
  const bool showsSkill = !showsItem && _skillIndex >= 0;
  const bool showsHero = !showsItem && _skillIndex == noSkill;
  if (!showsItem && !showsSkill && !showsHero) return;
  CharacterStats->Show(showsHero);
  display::show(UI_DeatilsSkills, showsSkill);
  if (shop) display::show(shop->itemPreviewScreen, showsItem);
  if (showsSkill) drawSkill();
  if (showsHero) CharacterStats->UpdateStats(classIndex, true, false);
}

Skill& Screen::shownSkill() const { return *skillsUI.at(std::size_t(_skillIndex)); }

// The skill's description depends on attributes, which may have just changed.
void Screen::drawSkill() {
  Character& hero = *CharacterStats->character;
  const auto points = [&](const AttributeKind& kind) {
    return Prefs::GetInt(kind.key(hero.charClass));
  };
  hero.Att_Endurance(points(attributeKinds[0]));
  hero.Att_Strength(points(attributeKinds[1]));
  hero.Att_Agility(points(attributeKinds[2]));
  hero.Att_Intelegence(points(attributeKinds[3]));
  skillDetails->Initialize(&hero, &shownSkill()._skillHolder, curPoints.at(std::size_t(classIndex)),
                           maxLvl);
  skillDetails->UpdateReplaceSkillBtn(false);
  OnSelectSkill();
}

// --- Rest ---

engine::Routine Screen::ShowRestIcons() {
  for (const auto& icon : character_restIcons) display::show(icon, false);
  if (Prefs::GetInt(keys::bld_tavern) == 0) co_return;
  while (!TimeService::Instance || !TimeService::Instance->IsInitialized)
    co_await engine::nextFrame();
  for (int i = 0; i < int(character_restIcons.size()); ++i) {
    UpdateRestTimers(i);
    double minutes = 0;
    const Ref<engine::Image>& icon = character_restIcons[std::size_t(i)];
    display::show(icon, RestService::CharacterHasRest(i, minutes));
    const bool isUntouched = minutes >= TimePrefs::RestBuffMinutes();
    icon->material = isUntouched ? mat_uiGrayscale : nullptr;
    icon->colour = isUntouched ? engine::Colour{0.5f, 0.5f, 0.5f, 1} : engine::Colour{1, 1, 1, 1};
  }
}

// Only uses the trusted time, as a wrong clock could otherwise prevent resting for years.
void Screen::UpdateRestTimers(int idx) {
  if (!TimeService::Instance->IsTimeTrusted()) return;
  const DateTime now = TimeService::Instance->UtcNow();
  if (!TimePrefs::hasStayedAway(idx, now)) return;
  TimePrefs::SaveRestBuffRemaining(idx, TimePrefs::RestBuffMinutes());
  TimePrefs::SaveLastPlayedTime(idx, now);
}

// --- Two players ---

void Screen::SetGamepadAsSecondPlayer() {
  KeyBinding& input = *KeyBinding::Instance;
  if (input.lastActivePlayer() > 0) beginTurn(0);  // the second player leaves during their turn
  input.TrySetGamepadAsSecondPlayer();
  if (input.splitScreenMod() == KeyBinding::SplitScreenMod::SinglePlayer) input.RemovePlayer();
  if (input.splitScreenMod() == KeyBinding::SplitScreenMod::KeyboardAndGamepad) {
    input.AddPlayer();
    engine::selection::set(&GetCharacterButton()->object());
  }
  showPlayers();
  updateBadges();
}

// Continues without the second player if the gamepad was disconnected.
void Screen::goOnAlone() {
  const bool wereTwo = KeyBinding::isSplitScreen();
  if (wereTwo) KeyBinding::Instance->CheckSecondPlayer();
  if (wereTwo == KeyBinding::isSplitScreen()) return;
  showsSecondPlayer_ ? beginTurn(0) : showPlayers();
  updateBadges();
}

void Screen::showPlayers() {
  const bool isAlone = !KeyBinding::isSplitScreen();
  // Otherwise, the second player's gamepad could choose the first one's hero.
  engine::selection::reserve(isAlone || showsSecondPlayer_ ? nullptr : &object(), 0);
  splitScreenActiveFillImage->fillAmount(isAlone ? 0 : 1);
  splitScreenActiveText->text(translate(isAlone ? "Network/SplitScreen/HoldToConnect"
                                        : KeyBinding::Instance->lastActivePlayer() > 0
                                            ? "Network/SplitScreen/SecondPlayerChoose"
                                            : "Network/SplitScreen/FirstPlayerChoose"));
  if (const auto tip =
          splitScreenActiveGo->getInChildren<TipOnSelect>(engine::SceneObject::Inactive::Include))
    tip->setEnabled(isAlone);
  if (KeyBinding::Instance) KeyBinding::Instance->ForcedUpdateAllIcons();
}

// Starts this player's turn.
void Screen::beginTurn(int player) {
  KeyBinding& input = *KeyBinding::Instance;
  showsSecondPlayer_ = player > 0;
  closeWindows();
  input.ActivatePlayer(1 - player, false);
  input.ActivatePlayer(player, true);
  // The second player cannot choose the first one's hero.
  characterButtons.at(std::size_t(Prefs::GetInt(keys::curChar)))->interactable(player == 0);
  AwakeLoad();
  started();
}

// --- Leaving ---

// Does not store points: they are stored whenever they change, also by companions, so the values
// here may be outdated.
void Screen::SaveAll() {
  Prefs::SetInt(activeClassKey(), classIndex);
  for (int hero = 0; hero < CHARACTERS_COUNT; ++hero)
    for (const SkillGroup& group : groups)
      Prefs::SetInt(selectionKey(hero, group), selections[std::size_t(hero)].*group.chosen);
  SaveRealLvl();
}

void Screen::leave(const char* scene, bool useLoadingScreen) {
  BackButton->interactable(false);
  NextButton->interactable(false);
  // Gamepads could otherwise still press buttons behind the loading screen.
  get<engine::CanvasGroup>()->interactable = false;
  Fading::LoadScene(scene, false, useLoadingScreen, true);
}

void Screen::ButBack() {
  if (!BackButton->interactable()) return;
  play(sfx_nextBase);
  if (KeyBinding::Instance && KeyBinding::Instance->lastActivePlayer() > 0) return beginTurn(0);
  SaveAll();
  leave("Base", Prefs::GetInt(keys::set_CloudSync) == 1 && Prefs::GetInt(keys::needSync) != -1);
}

// Ignored during the tutorial, whose mask does not block clicks.
void Screen::LoadNext() {
  if (!NextButton->interactable() || isTaught()) return;
  play(sfx_nextWorld);
  KeyBinding* const input = KeyBinding::Instance.get();
  if (input && input->lastActivePlayer() < input->activePlayers() - 1) {
    const int first = Prefs::GetInt(keys::curChar);
    if (Prefs::GetInt(keys::curCharAlt) == first) Prefs::SetInt(keys::curCharAlt, first == 0);
    return beginTurn(1);
  }
  try {
    SaveAll();
  } catch (const std::exception& e) {
    engine::log::error(std::string("<color=red>SAVE CHARACTER ERROR:</color> ") + e.what());
  }
  if (KeyBinding::isSplitScreen()) {
    input->ActivatePlayer(0, true);
    input->ActivatePlayer(1, false);
  }
  leave("world", false);
}

void Screen::WarningCancel() {
  display::show(WarningWindow, false);
  play(UI_effect);
}
