#include "game/ui/hud/character_stats_ui.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/quests.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_display.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/asset_holder.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_values.h"
#include "game/input/glyphs.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/net/character_net_controller.h"
#include "game/ui/kit/action_key.h"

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

constexpr float holdTime = 0.6f;  // seconds

void showMeter(StatsBar& bar, float value, float full) {
  bar.Active(value != 0);
  if (value != 0) bar.UpdateValue(value, full);
}

Ref<IUOPress> heldObject(const Ref<UsableObject>& object) {
  return object ? as<IUOPress>(object->_IUO) : nullptr;
}

bool isUsable(const Ref<engine::Button>& button) {
  return button && button->object().isActiveInHierarchy() && button->interactable();
}

void rest(engine::Button& button) {
  constexpr double doublePress = 0.4;
  button.interactable(false);
  button.cancel("rest");
  button.later(
      "rest", doublePress, [&button] { button.interactable(true); }, engine::Clock::Real);
}

void picture(const Ref<engine::Button>& button, const Ref<engine::Picture>& icon) {
  if (const auto image = button->object().child("icon"))
    image->get<engine::Image>()->picture = icon;
}

Ref<engine::Sound> pickUpSound(const ItemDrop& drop) {
  return drop.SFX_OnGet.empty() ? nullptr : engine::looksRandom().pick(drop.SFX_OnGet);
}

bool comesFirst(const Ref<UsableObject>& object) {
  return object && object->_IUO && object->_IUO->comesFirst();
}

// What waits for the hero where he stands, besides the one that has just gone.
Ref<UsableObject> objectAt(const Ref<Character>& hero, const Ref<UsableObject>& gone = {}) {
  const float reach = hero->coll ? hero->coll->radius() : 0;
  Ref<UsableObject> found;
  for (const auto& area :
       engine::physics::inCircle(hero->object().position(), reach, engine::LayerMask::all())) {
    const auto object = area->get<UsableObject>();
    const auto use = object && object != gone ? object->_IUO : nullptr;
    if (!use || (found && !use->comesFirst())) continue;
    // A spent altar still knows him.
    if (object->serves(hero) && use->Condition(hero)) found = object;
  }
  return found;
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
  ActivateButton_Heal(false);
  ActivateButton_Portal(false);
  UpdateChargeIndicator(-1, {}, -1);
}

// The experience lies at the foot of the screen; it and blood in the eyes are in each player's
// half.
void CharacterStatsUI::placeInHalf() {
  const Ref<engine::SceneObject> parent = object().parent();
  const auto around = parent ? parent->get<engine::RectTransform>() : nullptr;
  const float y = !around || around->anchored.y == 0 ? 1 : -around->anchored.y;
  const bool alone = KeyBinding::playersHere() == 1;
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
    // A friend's ghost has nothing to fear, and may wait for long.
    if (!colored() && hero.alive) ActivateRedScreenAnimation(hero.HP <= 0.15f * most);
    HpBar.AnimationStart();
  } else {
    HpBar.AnimationStop(color_resetHP);
  }
  MpBar.UpdateValue(hero.ST, hero.ST_max());
  XpBar.UpdateValue(hero.xp_cur, hero.xp_max);
  display::write(txt_skillPoints, std::to_string(hero.lvl));
  display::show(txt_skillPoints ? txt_skillPoints->object().parent() : nullptr, hero.lvl > 0);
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
  for (const StatsBar* bar : {&PoisonBar, &PertificationBar, &BleedBar})
    move(bar->img_bar_Bg.get());
  move(btn_useObject.get());
  if (chargeIndicator) move(chargeIndicator->get<engine::RectTransform>().get());
  if (btn_healFull) move(btn_healFull->object().parent()->get<engine::RectTransform>().get());
}

void CharacterStatsUI::ActivateInvNew(bool show) {
  if (txt_hasNewItem) txt_hasNewItem->setEnabled(show);
}

// --- What a cleared floor offers ---

// A click is enough, a key must be held.
static void offer(const Ref<engine::Button>& button, bool on, int player) {
  display::show(button, on);
  const auto hint = on && button ? button->object().child("hold") : nullptr;
  if (!hint || !KeyBinding::Instance) return;
  const bool isTouch = KeyBinding::Instance->InputType(player) < InputTypes::GAMEPAD;
  const std::string& action = button->object().child("key")->get<ActionKey>()->action;
  hint->setActive(!isTouch &&
                  glyphs::bindingOf(player, action, KeyBinding::Instance->UsesGamepad(player)));
}

void CharacterStatsUI::ActivateButton_Heal(bool show) {
  offer(btn_healFull, show, playerID);
  a_time = 0;
}

void CharacterStatsUI::ActivateButton_Portal(bool show) {
  offer(btn_createPortal, show, playerID);
  rs_time = 0;
}

bool CharacterStatsUI::IsHealActive() {
  return btn_healFull && btn_healFull->object().isActiveInHierarchy();
}

bool CharacterStatsUI::IsPortalActive() {
  return btn_createPortal && btn_createPortal->object().isActiveInHierarchy();
}

// The mouse may have meant a jar behind the button: what helps nobody is not used up.
void CharacterStatsUI::Btn_HealMe() {
  if (!character || !character->alive) return;
  const auto isWhole = [](const auto& one) { return one->HP >= one->HP_max(); };
  if (isWhole(character) && character->ST >= character->ST_max() &&
      std::ranges::all_of(character->ctrl->GetRealPets(), isWhole))
    return;
  GameManager::Instance->HealMe(character);
  ActivateButton_Heal(false);
}

void CharacterStatsUI::Btn_CreatePortal() {
  GameManager::Instance->OpenPortalToStairs(character);
  ActivateButton_Portal(false);
}

// True: the button was held long enough.
bool CharacterStatsUI::isHeld(bool pressed, bool offered, float& time,
                              const Ref<engine::Image>& fill) {
  if (!pressed)
    time = 0;
  else if (offered)
    time += engine::time::step();
  if (fill) fill->fillAmount(time / holdTime);
  return time >= holdTime;
}

// One who fights, be it with his companions.
static bool hasEnemyNear(const Character& hero) {
  constexpr float near = 6;
  const auto assets = AssetsContainerManager::Instance();
  const auto found = engine::physics::inCircle(
      hero.object().position(), near,
      assets ? assets->layer_creaturesAndCharacters : engine::LayerMask::all());
  return std::ranges::any_of(found, [&](const auto& body) {
    const auto other = body->template get<Creature>();
    const auto ai = other ? as<AIController>(other->ctrl) : nullptr;
    return ai && ai->_target && other->alive && other->faction != hero.faction;
  });
}

// These buttons lie where he fights. With an enemy near, a click on what would lead him away, or be
// used up, means whoever stands behind it. Keys go on working.
void CharacterStatsUI::letBlowsThrough() {
  if (!character || !KeyBinding::Instance) return;
  const bool fights =
      KeyBinding::Instance->InputType(playerID) == InputTypes::PC && hasEnemyNear(*character);
  for (const auto& button : {btn_healFull, btn_createPortal})
    if (button) button->get<engine::Image>()->catchesPointer = !fights;
  const auto use = usableObjectTarget ? usableObjectTarget->_IUO : nullptr;
  const bool leadsAway = engine::is<UO_Stairs>(use) || engine::is<UO_Move_to_Location>(use);
  btn_useObject->get<engine::Image>()->catchesPointer = !(fights && leadsAway);
}

void CharacterStatsUI::UpdateActiveButtons() {
  letBlowsThrough();
  if (KeyBinding::Instance && !engine::selection::get()) {
    const InputData& in = KeyBinding::Instance->InputData(playerID);
    // Else it is for a companion, or for a fallen friend.
    const bool asksForHeal =
        in.interactPressed && !in.RT_pressed && !heldObject(usableObjectTarget);
    if (isHeld(asksForHeal, IsHealActive(), a_time, img_healFullBtnFill)) Btn_HealMe();
    // Pushed as well, the stick zooms; with the trigger it opens the chat.
    const bool asksForPortal =
        in.RS_pressed && !in.RT_pressed && in.rotateDirection == engine::Vec2{};
    if (isHeld(asksForPortal, IsPortalActive(), rs_time, img_createPortalBtnFill))
      Btn_CreatePortal();
  }
  if (usableObjectTarget && usableObjectTarget->_IUO)  // a friend may have opened the gate
    picture(btn_useObject, usableObjectTarget->_IUO->icon(character));
  if (tempItem && !usableObjectTarget) dimUnlessHeCanTake(*tempItem);  // he may fall, or make room
  if (character) keepUpWithBag();
  const auto held = heldObject(usableObjectTarget);
  if (held && img_fill_useObjPress && held->pressTimeRequired > 0)
    img_fill_useObjPress->fillAmount(held->pressTimer() / held->pressTimeRequired);
}

// --- Using and picking up ---

// The vote for the next floor lies in the same place, and has the same key: the second half of a
// double press must not vote, too.
void CharacterStatsUI::showUseButton(bool on) {
  const bool wasOn = btn_useObject->object().isActive();
  btn_useObject->object().setActive(on);
  const auto run = GameManager::Instance;
  const auto vote = run ? run->CustomTextButton : nullptr;
  if (!vote) return;
  display::show(vote, run->showCustomTxtButton && !on);
  if (wasOn && !on) rest(*vote);
}

void CharacterStatsUI::ActivateUseObjectButton(Ref<UsableObject> uo, const std::string& tip) {
  if (!btn_useObject) return;
  if (uo && uo != usableObjectTarget && comesFirst(usableObjectTarget)) return;
  showUseButton(bool(uo));
  btn_useObject->interactable(bool(uo));
  txt_useObject->colour = {1, 1, 1, 1};
  display::write(txt_useObject, uo && uo->_IUO ? uo->_IUO->titleLocalized.text() : "");
  if (uo) {
    picture(btn_useObject, uo->_IUO ? uo->_IUO->icon(character) : uo->Icon);
    display::write(txt_useObjectTip, tip);
  }
  if (img_fill_useObjPress) img_fill_useObjPress->fillAmount(0);
  usableObjectTarget = uo;
  if (!comesFirst(uo)) tempItem = {};
}

void CharacterStatsUI::ReleaseUsableObject(Ref<UsableObject> uo) {
  if (!CheckUsableObject(uo)) return;
  const Ref<ItemDrop> find = uo ? tempItem : nullptr;
  ActivateUseObjectButton({}, "");
  if (!character || !character->alive) return;
  if (find) PlayerInputManager::Instance->SetGetItem(find, playerID);
  if (const auto other = objectAt(character, uo)) other->offerAgain(character);
}

void CharacterStatsUI::ActivateGetItem(Ref<ItemDrop> drop, const std::string& tip) {
  if (!btn_useObject) return;
  if (comesFirst(usableObjectTarget)) {
    tempItem = drop;
    return;
  }
  // What a full bag cannot hold hides no stairs, and no vote.
  const bool hasOtherUse =
      usableObjectTarget || (GameManager::Instance && GameManager::Instance->showCustomTxtButton);
  if (drop && hasOtherUse && character && !character->IsInventoryHasPlace()) return;
  showUseButton(bool(drop));
  if (drop) {
    picture(btn_useObject, drop->item->Icon);
    display::write(txt_useObject,
                   GameManager::GetItemTitleAndColor(drop->item, drop->item->itemColor));
    display::write(txt_useObjectTip, tip);
    dimUnlessHeCanTake(*drop);
  } else if (!txt_useObject->text().empty()) {
    txt_useObject->text("");
    btn_useObject->interactable(false);
  }
  if (img_fill_useObjPress) img_fill_useObjPress->fillAmount(0);
  usableObjectTarget = {};
  const Ref<ItemDrop> before = std::exchange(tempItem, drop);
  if (drop || !character || !PlayerInputManager::Instance) return;
  const auto object = objectAt(character);
  if (!object) return;
  PlayerInputManager::Instance->SetUsableObject(object, playerID);
  if (before && !comesFirst(object)) rest(*btn_useObject);  // his press was meant for the find
}

void CharacterStatsUI::dimUnlessHeCanTake(const ItemDrop& drop) {
  const bool canTake = character && character->alive && character->IsInventoryHasPlace();
  const Colour c = drop.item->itemColor;
  txt_useObject->colour =
      canTake ? c.withAlpha(1) : Colour{c.r - 0.1f, c.g - 0.1f, c.b - 0.1f, 0.7f};
  btn_useObject->interactable(canTake);
}

bool CharacterStatsUI::CanUseObject() { return usableObjectTarget && isUsable(btn_useObject); }

bool CharacterStatsUI::CanGetItem() { return tempItem && isUsable(btn_useObject); }

void CharacterStatsUI::Btn_UseObject(bool active) {
  const auto held = heldObject(usableObjectTarget);
  if (!active) {
    if (held) held->_pressed = false;
    return;
  }
  if (usableObjectTarget) {
    // It serves whoever presses, not his friend who stands there, too.
    if (const auto use = usableObjectTarget->_IUO; use && character) use->target(character);
    usableObjectTarget->OnUse();
    if (!held) ResetUsableObject();
  } else if (tempItem) {
    takeItem(tempItem);
  }
}

void CharacterStatsUI::ResetUsableObject() {
  if (!usableObjectTarget) return;  // its use has taken it away
  if (PlayerInputManager::Instance)
    PlayerInputManager::Instance->DisableUsableObjectButton(usableObjectTarget, -1);
  usableObjectTarget = {};
}

// A drop hears only of who steps on it.
void CharacterStatsUI::keepUpWithBag() {
  // Friends play on while he looks at a menu, writes or sleeps, and he can take nothing.
  const auto shared = character->NetEntityCharacter();
  if (!GameManager::isInGame() || (shared && shared->isInMenu())) return LookAround();
  const bool isFull = !character->IsInventoryHasPlace();
  const bool wasFull = std::exchange(bagWasFull_, isFull);
  if (isFull && !wasFull && tempItem && !usableObjectTarget) {
    const Ref<ItemDrop> find = tempItem;  // it may hide something that he can use
    ActivateGetItem({}, "");
    PlayerInputManager::Instance->SetGetItem(find, playerID);
  }
  if (std::exchange(looksAround_, false) || (wasFull && !isFull)) character->noticeFinds();
}

void CharacterStatsUI::takeItem(Ref<ItemDrop> drop) {
  ActivateGetItem({}, "");
  // Somebody else may have been quicker.
  if (!drop->object().isActiveInHierarchy() || ItemDrop::HeroesHaveLeft()) return;
  drop->GiveTo(character, [drop, hero = character] {
    if (!drop->isPlayerDrop && QuestManager::Instance)
      QuestManager::Instance->SendCondition(QuestTypes::FIND_ITEM, drop->item->Name, 0);
    drop->PrepareItemForPickup();
    hero->AddItem(drop->item, pickUpSound(*drop), true, false);
  });
  if (!tempItem) character->noticeFinds();
}
