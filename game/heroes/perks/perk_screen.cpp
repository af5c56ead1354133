/*
 * Runs the screen on which a hero takes a perk or a custom card, from dealing the cards to
 * resuming the game. SetData fills either _skillsArray or _customCards, then ShowUI drops the
 * cards in. OnSelectSkill marks a card, ActivateSkill takes the marked one, and HideScreenUI with
 * HideScreenUI_Cards ends the screen. Three flags steer this: _isActive means open, _isShowed
 * means cards can be marked, and cardsAreLeaving_ means they are flying out. A reroll lets the
 * cards leave and deals again without closing the screen. The preview of held perks has its own
 * card and window.
 */
#include "game/heroes/perks/perk_screen.h"

#include "engine/animation/tween.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/double_press.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/colours.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/custom_card.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_card.h"
#include "game/heroes/perks/perk_db.h"
#include "game/input/key_binding.h"
#include "game/net/character_net_controller.h"
#include "game/net/lobby/lobby_player.h"
#include "game/ui/hud/counters.h"
#include "game/ui/kit/cursor.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/sheet/perk_widgets.h"

ASSET(PassiveSkillsUI_Data, spriteCard_common, spriteCard_rare, spriteCard_bonus,
      spriteCard_synergy, spriteCard_class_Warrior, spriteCard_class_Archer,
      spriteCard_class_Wizard, spriteCard_class_Hunter, spriteCard_class_Berserker,
      spriteCard_class_Necromancer, coopCharsColors, particleColor_lvl4_main,
      particleColor_lvl4_secondary, particleColor_lvl5_main, particleColor_lvl5_secondary,
      particleColor_synergy_main, particleColor_synergy_secondary, particleColor_bonus,
      sfx_OnShowed, sfx_OnHide, sfx_OnSelect, sfx_OnSelect_synergy, sfx_OnSelect_lvl4,
      sfx_OnSelect_lvl5, sfx_OnSelect_bonus, sfx_OnActivate_normal, sfx_OnActivate_lvl4,
      sfx_OnActivate_lvl5, sfx_OnActivate_synergy, sfx_OnActivate_bonus, sfx_ChangeLvl)

COMPONENT(PassiveSkillsUI, Content, img_bg, backdropAlpha, hudBehind, txt_gems, txt_header,
          txt_header2, skillsUI, DefaultSelection, useIconAnimations, actualSkillsPreview,
          actualCard_BG, actualSkillCard, data, customCards_characters, _warningPopup,
          _btn_skipSelection, _btn_refreshSkillsList, OnSelectSkill, DeselectAll, ActivateSkill,
          Button_RefreshSkillsList, Button_SkipSelection, HideSkillPreview)

engine::Ref<PassiveSkillsUI> PassiveSkillsUI::Instance;

using engine::Ease;
using engine::Ref;
using engine::SceneObject;
using engine::texts::format;
using engine::texts::translate;
using engine::texts::upper;
namespace selection = engine::selection;
namespace tween = engine::tween;

namespace {

using Data = PassiveSkillsUI_Data;

constexpr float away = 800;  // above or below the screen
// Passed to HideScreenUI to close the screen without a chosen card. It must differ from -1, which
// does not close the window there, and from every card index.
constexpr int skipped = -100;
constexpr engine::Colour clear{0, 0, 0, 0};

bool isShown(const engine::Component& part) { return part.object().isActive(); }

void lockGamepad(bool lock) {
  if (GameManager::Instance) GameManager::Instance->lockGamepadInput(lock);
}

int gems() {
  const auto run = GameManager::Instance;
  return run ? run->curGems + run->GemsMod : 0;
}

bool canPay(int price) { return gems() >= price; }

void putAt(SceneObject& object, float y) { object.localPosition({object.localPosition().x, y}); }

engine::Tween moveTo(SceneObject& object, float y, float seconds) {
  return tween::moveLocal(&object, {object.localPosition().x, y}, seconds);
}

// Stops a running animation and resets scale and angle first, so a button that was interrupted
// halfway starts from the same pose each time.
void swingIn(SceneObject& button, float seconds) {
  button.setActive(true);
  tween::kill(&button);
  button.localScale(1);
  button.localAngle(-25);
  tween::turn(&button, 25, seconds).ease(Ease::OutBack).onEnd([&button] {
    tween::punchScale(&button, {0.15f, 0.15f}, 0.3f, 8, 0.5f);
  });
}

// `select` refers to a list inside the data asset, so the asset must outlive this object.
struct Sounds {
  const std::vector<Ref<engine::Sound>>& select;
  Ref<engine::Sound> activate;
};

Sounds soundsOf(const Ref<Perk>& card, const Data& data) {
  if (engine::as<OneTimeBonus>(card)) return {data.sfx_OnSelect_bonus, data.sfx_OnActivate_bonus};
  if (const auto skill = engine::as<PassiveSkill>(card)) {
    // Synergy is tested before the level, so a synergy perk of level 4 gets the synergy sounds and
    // not those of level 4.
    if (skill->perkType == PassiveSkill::PerkTypes::Synergy)
      return {data.sfx_OnSelect_synergy, data.sfx_OnActivate_synergy};
    if (skill->lvl() == 4) return {data.sfx_OnSelect_lvl4, data.sfx_OnActivate_lvl4};
    if (skill->lvl() == 5) return {data.sfx_OnSelect_lvl5, data.sfx_OnActivate_lvl5};
  }
  return {data.sfx_OnSelect, data.sfx_OnActivate_normal};
}

// Gives null for an index outside the list. Callers rely on this for -1 (nothing selected), for
// `skipped` and for the list that the current offer leaves empty.
template <class T>
Ref<T> entry(const std::vector<Ref<T>>& list, int index) {
  return index >= 0 && index < std::ssize(list) ? list[std::size_t(index)] : nullptr;
}

// Returns false if neither trigger was pressed.
bool turnPages(PassiveSkillCard& card, const InputDataTriggers& pressed) {
  if (!pressed.Btn_L2.triggered() && !pressed.Btn_R2.triggered()) return false;
  // L2 passes false and R2 passes true; if both are pressed at once, L2 wins.
  card.ChangeDescription(!pressed.Btn_L2.triggered());
  return true;
}

}  // namespace

// Stays silent outside a connected run, without a hero, or while the hero's controller has no
// PlayerInfo.
void tellPerkChoice(const GameManager& run, const Ref<Character>& hero, bool done) {
  const auto entity = run.IsConnected() && hero ? hero->get<CharacterNetController>() : nullptr;
  if (entity && entity->PlayerInfo) entity->PlayerInfo->PerkSelectDone(done);
}

void PassiveSkillsUI::created() {
  if (!Instance) Initialize();
}

void PassiveSkillsUI::Initialize() {
  Instance = this;
  // The resting heights must be read before the first slide. fadeIn moves the titles 100 higher
  // and ResetUI may stop them on the way, so their current position cannot serve as the target
  // later.
  headerY_ = txt_header->get<engine::RectTransform>()->anchored.y;
  header2Y_ = txt_header2->get<engine::RectTransform>()->anchored.y;
  showContent(false);
  actualSkillCard->object().parent()->setActive(false);
  DrawSkillsPreview(false);
  display::show(_warningPopup, false);
  showButtons(false);
}

bool PassiveSkillsUI::isActive() { return Instance && Instance->_isActive; }

void PassiveSkillsUI::ignoreDoublePress() {
  // This is a point in time, not a duration. It uses unscaled time because the game may be frozen
  // while the screen is open.
  selectionDelay = float(engine::time::unscaledNow() + engine::DoublePress::slowest);
}

void PassiveSkillsUI::showContent(bool on) {
  for (const auto& part : Content) part->setActive(on);
}

void PassiveSkillsUI::showButtons(bool on) {
  display::show(_btn_skipSelection, on);
  display::show(_btn_refreshSkillsList, on);
  txt_gems->object().parent()->setActive(on);
}

// --- Offers ---

void PassiveSkillsUI::SetData(Ref<Character> character, std::vector<Ref<Perk>> perks) {
  _character = character;
  _skillsArray = std::move(perks);
  const int count = int(_skillsArray.size());
  for (int i = 0; const auto& card : skillsUI) {
    display::show(card, i < count);
    if (i < count) card->Initialize(entry(_skillsArray, i), i, data, true);
    // Centres up to three cards around x = 0. Three cards give the factors -2, 0 and 2, so they
    // stand at -380, 0 and 380; two give -1 and 1, so -200 and 200; a single one stands at 0. With
    // more cards the positions stay as they are.
    if (i < count && count <= 3)
      card->get<engine::RectTransform>()->anchored.x =
          float((2 * i + 1 - count) * (count == 2 ? 200 : 190));
    ++i;
  }
  // Only one of the two lists may be filled: ActivateSkill prefers a custom card, and an empty
  // _customCards is what allows the reroll and skip buttons.
  _customCards.clear();

  std::string title = translate("PassiveSkills/UI/SelectSkill");
  if (KeyBinding::localPlayerCount() > 1) {
    title += " [" +
             format(translate("Network/SplitScreen/PlayerIdShort"), {character->playerID() + 1}) +
             "]";
    const auto index = std::size_t(character->charClass);
    if (index < data->coopCharsColors.size()) txt_header->colour = data->coopCharsColors[index];
  }
  txt_header->text(title);
  txt_header2->text(translate("PassiveSkills/UI/SelectSkill_descr"));
}

void PassiveSkillsUI::SetData(Ref<Character> character, std::vector<Ref<CustomCardData>> skills,
                              const std::string& headerMain, const std::string& headerSecond) {
  _character = character;
  _customCards = std::move(skills);
  // Cards beyond the number of card widgets are dropped, so the loop below finds a widget for each
  // one.
  _customCards.resize(std::min(_customCards.size(), skillsUI.size()));
  for (int i = 0; i < std::ssize(_customCards); ++i)
    entry(skillsUI, i)->Initialize(entry(_customCards, i), i, data, 0);  // no level
  _skillsArray.clear();
  txt_header->text(headerMain);
  txt_header2->text("\n" + headerSecond);
  DrawSkillsPreview(false);
}

// Contains only the ids of PassiveSkill cards, so it can be shorter than the offer, and its
// positions need not match the card indexes.
std::vector<int> PassiveSkillsUI::GetShowedPerks() const {
  std::vector<int> ids;
  for (const auto& card : _skillsArray)
    if (const auto skill = engine::as<PassiveSkill>(card))
      ids.push_back(PassiveSkillsDatabase::GetSkillID(*skill));
  return ids;
}

int PassiveSkillsUI::GetAvailableSlotsCount() const {
  return _character ? _character->GetAvailablePassiveSlotsCount() : 0;
}

// --- Opening ---

void PassiveSkillsUI::ResetUI() {
  // This also cancels closeAfterTimeout from the previous closing, which would otherwise hide a
  // newly opened offer and restart time.
  stopAllRoutines();
  tween::kill(img_bg);  // its end would hide the next offer
  for (const auto& label : {txt_header, txt_header2}) {
    tween::kill(label);
    tween::kill(label->get<engine::RectTransform>());
  }
  for (const auto& card : skillsUI) {
    tween::kill(&card->object());
    card->ChangeSelect(false, true);
  }
  if (!Content.empty()) Content[0]->setActive(false);
}

void PassiveSkillsUI::ShowUI() {
  if (!Instance) Initialize();
  _isShowed = false;
  lockGamepad(true);
  // An open screen is not dealt again. A reroll therefore has to hide the content before it calls
  // ShowUI.
  if (Content.empty() || Content[0]->isActive()) return;
  // Presses meant for the fight may still arrive as the screen opens, so the first moment is
  // ignored.
  ignoreDoublePress();
  _selected = -1;
  cardsAreLeaving_ = false;
  showContent(true);
  Content[0]->get<engine::CanvasGroup>()->blocksPointer = true;
  if (_character && KeyBinding::isSplitScreen())
    selection::reserve(Content[0], _character->playerID());
  showButtons(false);
  display::show(_warningPopup, false);
  fadeIn();
  dropCards();
  // A connected run goes on for the other players, so time stops only in a local one.
  if (!GameManager::Instance || !GameManager::Instance->IsConnected()) engine::time::scale(0);
  selectDefault();
  _isActive = true;
  for (float i = 0; const auto& card : skillsUI) card->ShineEffect(i++ * 0.35f + 0.92f);
  if (_customCards.empty()) DrawSkillsPreview(true);
  show::menuSound(data->sfx_OnShowed);
}

// The dark backdrop comes first, the main title slides in within a second, and the second title
// follows from 1 to 1.6 seconds. All start from transparent, whatever an interrupted animation
// left behind.
void PassiveSkillsUI::fadeIn() {
  const auto slideIn = [](const Ref<engine::Label>& label, float y, float seconds) {
    const auto rect = label->get<engine::RectTransform>();
    tween::kill(label);
    label->colour.a = 0;
    rect->anchored.y = y + 100;
    return tween::anchored(rect, {rect->anchored.x, y}, seconds);
  };
  img_bg->colour = clear;
  tween::colour(img_bg, {0, 0, 0, backdropAlpha}, 0.6f);
  slideIn(txt_header, headerY_, 1);
  tween::fade(txt_header, 1, 0.4f).delay(0.4f);
  slideIn(txt_header2, header2Y_, 0.6f).delay(1).onEnd([this] {
    // Selects a button again only while the cards are not enabled yet, so a selection made by a
    // fast player is kept.
    if (takesChoice() && !_isShowed) selectDefault();
  });
  tween::fade(txt_header2, 1, 0.6f).delay(1);
}

void PassiveSkillsUI::dropCards() {
  for (std::size_t i = 0; i < skillsUI.size(); ++i) {
    SceneObject& card = skillsUI[i]->object();
    // Hidden cards are parked above the screen too, but get no animation and so never report a
    // landing.
    putAt(card, away);
    if (!card.isActive()) continue;
    skillsUI[i]->ChangeSelect(false, true);
    // A fast player may choose before they arrive.
    moveTo(card, 0, 1.3f).delay(float(i + 1) * 0.35f).ease(Ease::OutElastic).onEnd([this, i] {
      if (i == 0 && takesChoice()) firstCardLanded();
      if (i == 1 && takesChoice()) secondCardLanded();
    });
  }
}

void PassiveSkillsUI::selectDefault() {
  const bool isThere = DefaultSelection && DefaultSelection->object().isActiveInHierarchy();
  selection::set(&(isThere ? DefaultSelection : skillsUI[0]->GetActivateButton())->object());
}

void PassiveSkillsUI::firstCardLanded() {
  if (!isShown(*skillsUI[1])) {
    OnSelectSkill(0);
    selectDefault();
  }
  // Custom cards can be neither rerolled nor skipped. For perks, each button depends on its own
  // stored building value: the reroll needs at least 4 in one, the skip at least 5 in the other.
  if (!_customCards.empty()) return;
  if (FileBasedPrefs::GetInt(keys::bld_perkLvls) >= 4) offerReroll();
  if (FileBasedPrefs::GetInt(keys::bld_perkSlots) >= 5) swingIn(_btn_skipSelection->object(), 0.4f);
}

void PassiveSkillsUI::secondCardLanded() {
  // From here on cards can be marked. The second card is marked by default, which is the middle
  // one of three, unless the player has already marked one or has the dialog open.
  _isShowed = true;
  if (_selected >= 0 || _warningPopup->IsActive()) return;  // the player was faster
  OnSelectSkill(1);
  selectDefault();
}

// --- The choice ---

void PassiveSkillsUI::frame() {
  const auto keys = KeyBinding::Instance;
  if (!keys || float(engine::time::unscaledNow()) < selectionDelay || _warningPopup->IsActive())
    return;
  // An open preview takes all input, so the cards behind it do not react to the same buttons.
  if (actualSkillCard->object().isActiveInHierarchy()) return readPreviewButtons();
  if (!_isActive || !_isShowed) return;
  for (int player = 0; player < keys->activePlayersCount(); ++player)
    if (readButtons(keys->InputData(player))) return;
  if (keys->isGamepad() && !selection::get()) selectDefault();
}

void PassiveSkillsUI::lateFrame() {
  // Ties the HUD to the backdrop's current alpha instead of a separate animation. With a
  // backdropAlpha of 0.5, a backdrop at 0.25 is half covered and leaves the HUD at 0.5. Hidden
  // content counts as not covered.
  const float covered = Content[0]->isActive() ? img_bg->colour.a / backdropAlpha : 0;
  for (const auto& part : hudBehind) part->alpha = 1 - covered;
}

bool PassiveSkillsUI::readButtons(const InputData& input) {
  const auto card = entry(skillsUI, _selected);
  // Page turning comes first: in a frame where a trigger was pressed, the stick does not scroll.
  if (card && !turnPages(*card, input.WasPressed) && input.rotateDirection.y != 0)
    card->Scroll(input.rotateDirection.y);
  if (isShown(*_btn_refreshSkillsList) && input.WasPressed.Btn_X.triggered())
    Button_RefreshSkillsList();
  else if (isShown(*_btn_skipSelection) && input.WasPressed.Btn_Y.triggered())
    Button_SkipSelection();
  return _warningPopup->IsActive();
}

void PassiveSkillsUI::OnSelectSkill(int index) {
  // Because of the first test, calls before the cards are enabled have no effect. An index of -1
  // matches no card and so unmarks them all, which DeselectAll uses.
  if (!_isShowed || index == _selected) return;
  for (int i = 0; const auto& card : skillsUI) card->ChangeSelect(i++ == index, false);
  _selected = index;
  if (const auto card = entry(skillsUI, index); card && !selection::get())
    selection::set(&card->GetActivateButton()->object());
  if (!_skillsArray.empty())
    show::soundEverywhere(soundsOf(entry(_skillsArray, index), *data).select, 0.5f);
}

void PassiveSkillsUI::DeselectAll() { OnSelectSkill(-1); }

void PassiveSkillsUI::ActivateSkill(int index) {
  // Players who are still attacking must pause before a press counts, and double presses count
  // once.
  const bool isMeant = float(engine::time::unscaledNow()) >= selectionDelay;
  // Restarted by every press, even an ignored one, so hammering the button keeps pushing the
  // moment back until the player pauses. The test above must therefore read the old value first.
  ignoreDoublePress();
  if (!isMeant || !takesChoice()) return;
  // A press before the second card has landed only enables the cards. With several cards, the next
  // press marks one and another press on the same card takes it.
  if (!std::exchange(_isShowed, true)) {
    if (!isShown(*skillsUI[1])) OnSelectSkill(0);  // a single card needs no extra press
    return;
  }
  if (index != _selected) return OnSelectSkill(index);
  const auto custom = entry(_customCards, index);
  const auto perk = entry(_skillsArray, index);
  if (!custom && !perk) return;
  // Cleared before anything else happens, so the same offer cannot be marked or taken again while
  // the screen closes.
  _isShowed = false;
  if (custom) {
    custom->OnActivate();
  } else if (_character) {
    _character->AddPassiveSkill(perk);
    DrawSkillsPreview(true);
  }
  HideScreenUI(index);
  show::menuSound(soundsOf(perk, *data).activate);
  if (GameManager::Instance) tellPerkChoice(*GameManager::Instance, _character, true);
}

void PassiveSkillsUI::SelectRandomSkill() {
  // Each call of ActivateSkill sets a new delay, so it has to be cleared every time or the random
  // choice would be ignored as a double press.
  selectionDelay = 0;
  const int index = _skillsArray.empty() ? 0 : engine::random().range(0, int(_skillsArray.size()));
  OnSelectSkill(index);
  ActivateSkill(index);
}

// The first attempt may only enable the cards.
void PassiveSkillsUI::DecideAtRandom() {
  // If the cards are not enabled, the first pass cannot mark one and ActivateSkill merely enables
  // them; the second pass then marks and takes a card. If they are enabled, the first pass
  // succeeds and clears _isActive, which ends the loop.
  for (int tries = 0; tries < 2 && _isActive; ++tries) SelectRandomSkill();
}

// --- Closing ---

void PassiveSkillsUI::HideScreenUI(int index) {
  if (const auto card = entry(skillsUI, index)) {
    tween::kill(&card->object());
    // The chosen card bounces for 0.4 seconds before all cards leave. `skipped` has no card, so
    // skip() starts the leaving itself.
    tween::punchScale(&card->object(), {0.14f, 0.14f}, 0.4f, 4, 0.5f).onEnd([this, index] {
      HideScreenUI_Cards(index, {}, true);
    });
  }
  const auto run = GameManager::Instance;
  // The purse is hidden again only if offerReroll showed it for this screen.
  if (std::exchange(showsPurse_, false) && run) run->ShowGoldAndGems(false);
  if (index >= 0 || index == skipped) {
    Content[0]->get<WindowLayer>()->close();
    Content[0]->get<engine::CanvasGroup>()->blocksPointer = false;  // the fight goes on behind
    if (run) run->ChangeState(GameManager::ScreenStates::GAME);
    selection::clear();
    if (const auto cursor = CustomCursorManager::Instance)
      cursor->UpdateType(CustomCursorManager::CursorTypes::Aim);
    // Clears older routines before the new timeout starts; in the opposite order the timeout would
    // cancel itself.
    stopAllRoutines();
    DisableTemp = start(closeAfterTimeout());
    lockGamepad(false);
  }
  _isActive = false;
}

// In case the animation of the cards is interrupted.
engine::Routine PassiveSkillsUI::closeAfterTimeout() {
  // Counts real time, since the game may be frozen. The usual way takes about 1.4 seconds, 0.4 for
  // the bounce and 1 for the backdrop, and then cancels this routine, so it finishes only if that
  // animation never ends.
  co_await engine::realSeconds(3);
  showContent(false);
  if (GameManager::isInGame()) engine::time::scale(1);
  selection::clear();
  lockGamepad(false);
}

void PassiveSkillsUI::HideScreenUI_Cards(int index, std::function<void()> onComplete,
                                         bool resetTimeScale) {
  _isShowed = false;
  // During a reroll _isActive stays true, so this flag is what makes takesChoice refuse input
  // until ShowUI deals again.
  cardsAreLeaving_ = true;
  for (int i = 0; const auto& card : skillsUI) {
    tween::kill(&card->object());
    // The chosen card leaves downwards and the others upwards; with an index of -1 all of them go
    // up.
    moveTo(card->object(), i++ == index ? -away : away, 0.5f).ease(Ease::InBack);
  }
  // The order matters for a reroll: onComplete calls ShowUI, which needs hidden content and draws
  // the preview slots anew, so hiding and stopping must be finished before it runs.
  tween::fade(img_bg, 0, 0.7f).delay(0.3f).onEnd([this, onComplete] {
    showContent(false);
    stopAllRoutines();
    DrawSkillsPreview(false);
    show::menuSound(data->sfx_OnHide);
    if (onComplete) onComplete();
  });
  tween::fade(txt_header, 0, 0.5f).delay(0.5f).onEnd([resetTimeScale] {
    // A reroll passes false, so time stays frozen between the old cards and the new ones.
    if (resetTimeScale && GameManager::isInGame()) engine::time::scale(1);
  });
  tween::fade(txt_header2, 0, 0.4f).delay(0.8f);
  showButtons(false);
}

// --- Reroll and skip ---

// Offers a reroll, unless there are no other perks.
void PassiveSkillsUI::offerReroll() {
  // The next offer is drawn before the button appears, so a reroll is sold only when there is
  // something else to deal. reroll() deals exactly these cards.
  nextCards_ = otherCards();
  if (nextCards_.empty()) return;
  if (const auto run = GameManager::Instance; run && !run->showGems) {
    run->ShowGoldAndGems(true);
    showsPurse_ = true;
  }
  txt_gems->object().parent()->setActive(true);
  txt_gems->text(moneyText(gems()));
  const int price = _character->GetPerksRerollPrice();
  SceneObject& button = _btn_refreshSkillsList->object();
  swingIn(button, 0.2f);
  _btn_refreshSkillsList->interactable(canPay(price));
  engine::Label& label = *button.child("face/price")->get<engine::Label>();
  label.text(std::to_string(price));
  label.colour = canPay(price) ? engine::Colour{0, 1, 0, 1} : tooDear;
}

// The dialog restores the selection by itself.
void PassiveSkillsUI::ask(const std::string& question, std::function<void()> onConfirm) {
  if (!takesChoice()) return;
  // Unmarking also lets secondCardLanded and the buttons tell that nothing is chosen while the
  // question is open.
  DeselectAll();
  ignoreDoublePress();
  const auto confirm = [this, onConfirm] {
    if (takesChoice()) onConfirm();  // the timer of a shared run may have decided already
  };
  _warningPopup->ShowWarning(question, upper(translate("UI/Warning/Cancel")),
                             upper(translate("UI/Warning/Confirm")), {}, confirm, true, true);
}

void PassiveSkillsUI::Button_RefreshSkillsList() {
  const int price = _character->GetPerksRerollPrice();
  if (!canPay(price)) return;
  // The price is captured here, so the amount paid is the one named in the question.
  ask(format(translate("PassiveSkills/UI/Warning_RefreshSkills"),
             {price, pluralForm(price, "UI/Words/forGems")}),
      [this, price] { reroll(price); });
}

std::vector<Ref<Perk>> PassiveSkillsUI::otherCards() const {
  const auto title = [](const Ref<Perk>& card) { return card->GetTitle(); };
  // Tries up to ten random draws and compares titles regardless of order. Against A, B, C a draw
  // of C, A, B is rejected, while A, B, D is accepted, because one different title is enough. An
  // empty result means no reroll.
  for (int tries = 10; tries > 0; --tries)
    if (auto offer = _character->GetRandomPerks(3);
        !offer.empty() && !std::ranges::is_permutation(offer, _skillsArray, {}, title, title))
      return offer;
  return {};
}

void PassiveSkillsUI::reroll(int price) {
  GameManager::Instance->AddCrystall(-price, false, false);
  ++_character->perksRerollCounter;
  _skillsArray = nextCards_;  // paying saves the run, and the save must hold the new cards
  const auto dealAgain = [this] {
    SetData(_character, nextCards_);
    ShowUI();
  };
  HideScreenUI_Cards(-1, dealAgain, false);
}

void PassiveSkillsUI::Button_SkipSelection() {
  ask(translate("PassiveSkills/UI/Warning_SkipSelect"), [this] { skip(); });
}

void PassiveSkillsUI::skip() {
  ignoreDoublePress();
  // Closes the window and hands control back to the fight at once; the cards then leave on their
  // own with the next call.
  HideScreenUI(skipped);
  HideScreenUI_Cards(-1, {}, true);
  _character->ResetPerkProgress(true);
  if (GameManager::Instance) tellPerkChoice(*GameManager::Instance, _character, true);
}

// --- Perks that the hero already has ---

void PassiveSkillsUI::ShowSkillPreview(int j, bool ignoreShowed, bool permanentBonus) {
  // The slots of held perks open a preview only once the cards are enabled; `ignoreShowed` lifts
  // that condition for other callers.
  if (!_character || (!_isShowed && !ignoreShowed)) return;
  const CharacterPassiveSkills& held = _character->PassiveSkills();
  const Ref<Perk> perk =
      permanentBonus ? Ref<Perk>(entry(held.PerksToSave(), j)) : Ref<Perk>(entry(held.skills(), j));
  if (!perk) return;
  SceneObject& card = actualSkillCard->object();
  card.parent()->setActive(true);
  tween::kill(actualCard_BG);
  tween::colour(actualCard_BG, {0, 0, 0, 0.7f}, 0.4f);
  tween::kill(&card);
  putAt(card, -away);
  moveTo(card, 20, 0.4f).ease(Ease::OutBack);
  actualSkillCard->Initialize(perk, -1, data, false);
  actualSkillCard->ChangeSelect(true, true);
  // The kills above may have cut off a hide whose end would reset this flag. Left at true, it
  // would make HideSkillPreview return at once and the preview could not be closed.
  hideProcessActive = false;
  show::menuSound(data->sfx_OnShowed);
}

// The window itself handles B and restores the selection.
void PassiveSkillsUI::readPreviewButtons() {
  turnPages(*actualSkillCard, actualSkillCard->object().parent()->get<WindowLayer>()->pressed());
}

void PassiveSkillsUI::HideSkillPreview() {
  if (std::exchange(hideProcessActive, true)) return;
  show::soundEverywhere(data->sfx_OnSelect, 1);
  SceneObject& card = actualSkillCard->object();
  // The steps are chained: a short bounce, then the card drops while the backdrop fades. The
  // parent is switched off after the fade, which ends 0.7 seconds after the bounce, when the
  // card's 0.4 second drop is over.
  tween::punchScale(&card, {0.05f, 0.05f}, 0.2f, 2, 0.3f).onEnd([this, &card] {
    moveTo(card, -away, 0.4f).ease(Ease::InBack);
    tween::fade(actualCard_BG, 0, 0.5f).delay(0.2f).onEnd([this, &card] {
      hideProcessActive = false;
      card.parent()->setActive(false);
    });
  });
}

void PassiveSkillsUI::DrawSkillsPreview(bool show) {
  if (actualSkillsPreview.empty()) return;
  actualSkillsPreview[0]->object().parent()->setActive(show);
  if (!show || !_character) return;
  int used = 0;
  const auto& held = _character->PassiveSkills().skills();
  for (int i = 0; i < std::ssize(held); ++i) {
    if (!entry(held, i)->IsPassiveSkill()) continue;
    // Slots are filled without gaps, so `used` can lag behind `i`. If the second of three held
    // entries is no passive skill, the third lands in slot 1, and its press must still open entry
    // 2; hence the handler captures `i`.
    const auto slot = entry(actualSkillsPreview, used++);
    if (!slot) return engine::log::warning("Not enough UI elements to draw all skills!");
    slot->Initialize(entry(held, i));
    slot->ShowLockIcon(false);
    slot->onPress([this, i] { ShowSkillPreview(i, false, false); });
  }
  // Between 4 and 8 slots are usable. A stored value of 2 gives 6: a hero with three passive
  // skills then sees slots 3 to 5 empty and those from 6 on locked.
  const int usable = 4 + std::clamp(FileBasedPrefs::GetInt(keys::bld_perkSlots), 0, 4);
  for (; const auto slot = entry(actualSkillsPreview, used); ++used) {
    slot->Initialize({});
    slot->ShowLockIcon(used >= usable);
    // Removes the handler of an earlier drawing, which would still open a preview from an empty
    // slot.
    slot->onPress({});
  }
}
