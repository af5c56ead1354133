/*
 * Runs a guided first dungeon as a state machine. `frame` and `physicsStep` poll the hero, the
 * bag, the rats and the boss, and call `ChangeState` once the goal of the current `state` is met;
 * answers and triggers move it on through operations such as `MentorDropAxe` or `StartBattle`.
 * Closing a message can also advance it, because `EndOfTutorial` adds one to `state`, so the
 * numeric order of `States` matters. One hint is shown at a time, and `lesson_` names it, empty
 * meaning none. The hero may appear later than this script, so both loops do nothing until then.
 */
#include "game/dungeon/places/tutorial_light.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/places/tutorial_new.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/talk.h"
#include "game/flow/analytics.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/sfx.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/glyphs.h"
#include "game/input/key_binding.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/ui/hud/arrow_to_target.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/settings/settings_manager.h"

using Script = LocationManager_TutorialLight;
using engine::Ref;
using engine::Vec2;
using engine::texts::translate;

COMPONENT(LocationManager_TutorialLight, _genManager, _wallsAutotile, tilemap_walls,
          wallTilesRemove_min, wallTilesRemove_max, door, door2, door3, door4, door5, arrow,
          tutorial, sfx_bossSpawned, ShowQuestNameSound_Get, ShowQuestNameSound_Done, Stick,
          AtckSpd, AtckStr, AtckSpec, AtckSpd2, AtckStr2, AtckSpec2, AtckSpd3, AtckStr3, AtckSpec3,
          StatsAndInv, StickMask, SkillsMask, StatsAndInvMask, RightUpMask, knobMask,
          RightPanelHand, knobObjects, BossStats, BossStatesHPs, BossStatesName, QuestText,
          StatsHeader, DISABLE_ME, Mentor, MentorHelpTable, Dummy, chestWithShield, DefaultSword,
          AxeDrop, AxeItem, Rats, Rats2, Boss, BossSquad, EnableBoss, DisableBoss, Spawners,
          defSpeed, MentorMoveToMe, ChangeStateToAttackSpeed, MentorDropAxe, KillRats,
          TeleportMentor_1, YouCanRoll, MentorOpenDoorRats_2, YouCanRUN, TalkWithMentorBeforeBattle,
          ShowBoss, StartBattle, EndBattle, OnTryHitMentorsChest)

namespace {

// Null until the hero exists. The helpers below use the result unchecked and rely on the early
// returns in `frame` and `physicsStep`.
Ref<Character> hero() { return heroOfLeader(); }

Vec2 placeOf(const engine::Component& thing) { return thing.object().position(); }

const InputData& input() { return KeyBinding::Instance->InputData(0); }

const InputDataTriggers& pressed() { return KeyBinding::Instance->InputData().WasPressed; }

// The limit is on the squared length, so a direction longer than 0.00001 already counts as
// walking.
bool isWalking() { return input().movementDirection.squaredLength() >= 1e-10f; }

constexpr float healthThatFrightens = 0.7f;  // below this share, the potion hint appears

}  // namespace

// --- Beginning ---

void Script::created() {
  ScriptManager::created();
  // Inactive children are searched too, so the dialogue is found even if it is switched off at
  // this moment. `talk` later uses it without a check.
  UO = Mentor->object().getInChildren<UO_Dialogue>(engine::SceneObject::Inactive::Include);
  display::show(MentorHelpTable, false);
  FileBasedPrefs::SetInt(keys::curChar, 0);  // the tutorial is for a single player
  // These flags are static and start as true, so attacks are locked only after a tutorial has been
  // created.
  CanUse_AttackSpd = CanUse_AttackSpec = CanUse_AttackStr = false;
}

// `prepare` is a routine that may wait over many steps, so `frame` and `physicsStep` can run
// before it ends.
void Script::started() { start(prepare()); }

engine::Routine Script::prepare() {
  (_genManager->GEN ? _genManager->GEN : _genManager->get<Generation>())->UpdateShadow();
  if (_wallsAutotile) _wallsAutotile->GenerateShadowsLayer();
  // This runs before the hero is awaited, so whatever it does to the hero's speed through
  // `letWalk` has no effect yet.
  ChangeState(States::Initialize);
  for (const Thing& thing : DISABLE_ME) display::show(thing, false);
  while (!hero()) co_await engine::nextPhysicsStep();
  // Repeats what `letWalk` could not do without a hero: he stands still in `Initialize`, and gets
  // `defSpeed` if the state has moved on during the wait.
  letWalk(state != States::Initialize);
  // Items brought along would take slot 0, which the bag lesson selects for the axe.
  hero()->inventory.clear();
  AnalyticsManager::OnTutorialStarted();
}

// --- What ends a state ---

void Script::frame() {
  if (!hero() || !KeyBinding::Instance) return;
  // The text names a key of one device, so it is written again when the player changes to another
  // while the hint is on.
  if (!lesson_.empty() && lessonDevice_ != SettingsManager::input_type()) writeHint();
  watchRun();
  watchBag();
  // Not in `physicsStep`, which would miss presses: not every frame has a physics step.
  if (lesson_ == "AttackSpec" && pressed().Btn_AttackSpecial.triggered()) hasBlocked_ = true;
  if (state == States::KillBossProcess) watchBoss();
  showGoal();
  display::show(tutorial->tutMessage_Rich, !PassiveSkillsUI::isActive());  // the cards cover it
  // Only this talk lets the hero move again, so it is repeated if it was missed.
  if (state == States::KillBossStart && talkAgainAt_ > 0 && !DialogueSystem::isOpen() &&
      engine::time::nowSeconds() > talkAgainAt_)
    talk();
}

// Hidden while the title shows the same, while the mentor speaks, and behind the cards.
void Script::showGoal() {
  // After the boss, players may leave the mentor without an answer and take the stairs.
  if (state == States::RUN && DialogueSystem::isOpen())
    QuestText->text(translate("Quests/Tutorial/QstGoCatacombs"));
  display::show(QuestText, engine::time::nowSeconds() > goalAt_ && !DialogueSystem::isOpen() &&
                               !tutorial->showed && !PassiveSkillsUI::isActive());
}

// Two variants of one lesson end here, and both need the hero to be walking. `canMeRun` belongs to
// the hint with a button, `RunTutorial` to the message with the hand. Each flag is cleared at
// once, so its lesson ends a single time.
void Script::watchRun() {
  if (!isWalking()) return;
  if (canMeRun && input().runButtonPressed) {
    canMeRun = false;
    hideHint();
  } else if (RunTutorial && hero()->ctrl->run) {
    RunTutorial = false;
    display::show(RightPanelHand, false);
    // The message was opened as not closable, so it has to be forced. Its end reaches
    // `EndOfTutorial`, which takes `TalkWithMentor2` (12) to `TalkWithMentorRunSuccess` (13).
    tutorial->RequestMessage(true);
  }
}

void Script::watchBag() {
  GameManager& run = *GameManager::Instance;
  InventoryManager& bag = *run.Inventory;
  const bool isOpen = run.screenState == GameManager::ScreenStates::INVENTORY;
  // A range check on the enum: states 5, 6 and 7 form the bag lesson. A state inserted between
  // them would belong to it too.
  const bool isLesson = state >= States::EquipAxeShowInventory && state <= States::EquipAxeEquip;
  if (isLesson && !wieldsAxe() && !hero()->InventoryContainsItem(AxeItem)) {
    hero()->inventory.push_back(Character::ItemCopy(AxeItem));  // the player has thrown it away
    bag.redraw();
  }
  // Repeated each frame while the state lasts. If the message is still being typed, the first
  // request only completes its text, and a later one closes it and so leads to the next state.
  if (state == States::EquipAxeShowInventory && isOpen) {
    engine::time::scale(1);
    tutorial->RequestMessage(true);
    // Slot 0 is also what `EquipAxeSelectAxe` waits for, so that state can end on the next frame.
    bag.selectedIndex = 0;
    if (!hero()->inventory.empty()) bag.DisplayItemDetails(hero()->inventory[0], 1);
  } else if (state == States::EquipAxeSelectAxe && bag.selectedIndex == 0) {
    ChangeState(States::EquipAxeEquip);
  } else if (state == States::EquipAxeEquip && wieldsAxe()) {
    bag.butDrop->interactable(true);
    ChangeState(States::KillMobs);
  } else if (state == States::EquipAxeEquip && GameManager::isInGame()) {
    // Reached only without the axe in hand, because the branch above is tested first: closing the
    // bag after equipping counts as success. The angle is added to the current one, so the hand
    // makes half a turn here.
    tutorial->SetHandPosition(0, 0, 180);
    ChangeState(States::EquipAxeShowInventory);  // closed too early
  } else if (state == States::EquipAxeEquip && isOpen && bag.selectedIndex != 0) {
    // Another slot was chosen, so the selection is put back on the axe while the lesson lasts.
    bag.OnSlotDown(0);
  }
}

void Script::watchBoss() {
  if (pressed().Btn_AttackPower.triggered()) hideHint();
  // Three cases: a living boss updates the bars, a boss that is gone or has less than 1 HP ends
  // the fight, and one that is not initialized yet changes nothing, since its HP can't be judged.
  if (Boss && Boss->initialed && Boss->HP >= 1) return showBossHealth();
  if (!Boss || Boss->initialed) ChangeState(States::RUN);
}

void Script::physicsStep() {
  if (!hero()) return;
  if (hero()->HP <= 10) GameManager::Instance->HealMe(hero());  // nobody dies in the tutorial
  teachGear();
  // The roll is not recognized by its key: the hint goes as soon as the hero can't move, whatever
  // the reason.
  if (lesson_ == "Roll" && !hero()->ctrl->canMove) hideHint();
  switch (state) {
    case States::MoveToMe:
      // `wsad` makes this happen once; later steps in the same state leave newer hints alone.
      if (wsad && isWalking()) {
        wsad = false;
        hideHint();
      }
      return;
    case States::FightLightStrike:
      // Measured as damage in total, not per strike: a dummy with 100 HP ends the state at 91 or
      // less, whether by one blow or several.
      if (Dummy->HP <= Dummy->HP_max() - 9) ChangeState(States::ReturnAfterLightStrike);
      return;
    case States::GiveAxe:
      return watchAxe();
    case States::KillThisRats:
      return watchRats(Rats, States::KillRatsDONE);
    case States::KillThemAll2:
      return watchRats(Rats2, States::TalkWithMentor2);
    case States::RUN:
      return followHero();
    case States::END:
      return leaveByStairs();
    default:
      return;
  }
}

// Compares names, not references, because the hero may hold a copy of the item, like the one that
// `watchBag` makes.
bool Script::wieldsAxe() const { return hero()->Weapon && hero()->Weapon->Name == AxeItem->Name; }

// If the player has already equipped the axe, takes it off, because equipping is the next lesson.
void Script::watchAxe() {
  if (wieldsAxe()) {
    InventoryManager& bag = *GameManager::Instance->Inventory;
    bag.SetCharacter(hero());
    bag.UnequipItem(EquipmentSlots::Weapon);
    bag.selectedIndex = 0;
  }
  // Tested after the unequipping, so if the axe is back in the bag by now, the lesson starts in
  // the same step.
  if (hero()->InventoryContainsItem(AxeItem)) ChangeState(States::EquipAxeShowInventory);
}

// The list itself shrinks from step to step, so the arrow moves to the next rat when the first one
// falls. An empty list ends the state at once. `ChangeState` comes last, so that a target set by
// the next state is not overwritten with the empty one.
void Script::watchRats(std::vector<Thing>& rats, States next) {
  ListNormalize(rats);
  pointTo(rats.empty() ? Thing() : rats[0]);
  if (rats.empty()) ChangeState(next);
}

// Drops things that are destroyed, inactive, dead or on the human side, as none of them is left to
// fight. An active object without a `Mob` stays in the list.
void Script::ListNormalize(std::vector<Thing>& list) {
  std::erase_if(list, [](const Thing& thing) {
    if (!thing || !thing->isActiveInHierarchy()) return true;
    const auto mob = thing->get<Mob>();
    return mob && (mob->HP <= 0 || mob->faction == c::Factions::Human);
  });
}

void Script::followHero() {
  const auto ai = Mentor->get<AIController>();
  const Vec2 there = placeOf(*hero()), way = there - placeOf(*Mentor);
  // Squared distance, so the mentor keeps about 1.7 units away: with the hero 2 units to the side
  // (4) he follows, with 1 and 1 (2) he stays.
  if (way.squaredLength() <= 3) return;
  ai->MoveMain(there, way.squaredLength(), true);
  ai->Rotate(way);
}

// The mentor first finishes any fight, then walks to the stairs and disappears. Once inactive, he
// fails the first check, so the sound is played once.
void Script::leaveByStairs() {
  const auto ai = Mentor->get<AIController>();
  if (!Mentor->object().isActiveInHierarchy() || ai->HasTarget()) return;
  // Searched once and then kept. The scene must contain stairs by the time this state is reached.
  if (!stairs) stairs = &engine::findFirst<UO_Stairs>()->object();
  const Vec2 way = Vec2(stairs->position()) - placeOf(*Mentor);
  if (way.squaredLength() > 1) {
    // He walks to this fixed point, but the test above measures the distance to the stairs. If the
    // stairs are moved, the point must move too, so that it still brings him within 1 unit of
    // them.
    constexpr Vec2 besideThem{72.5f, 24.5f};
    ai->MoveMain(besideThem, (besideThem - placeOf(*Mentor)).squaredLength(), true);
    return ai->Rotate(way);
  }
  Mentor->object().setActive(false);
  SFXController::Instance->PlaySFX(GameManager::Instance->UseStairsSFX, true);
}

static bool isShield(const Ref<SO_Item>& item) { return engine::is<SO_ItemShield>(item); }

// Counts potions, not slots: stacks of 2 and 3 give 5.
static int potionsOf(const Character& hero) {
  int count = 0;
  for (const auto& item : hero.inventory)
    if (const auto usable = engine::as<SO_ItemUsable>(item);
        usable && usable->usableType == SO_ItemUsable::UsableTypes::Potion)
      count += usable->count;
  return count;
}

// Returns the lesson for something that the hero has and needs, but does not use yet.
const char* Script::dueLesson() const {
  // The local variable hides the function of the same name, hence the `::`.
  const Character& hero = *::hero();
  // Drinking comes before the other lessons, in any state. With a maximum of 100 HP it is due
  // below 70, provided there is a potion and none has been used up so far.
  if (!hasDrunk_ && hero.HP < hero.HP_max() * healthThatFrightens && potionsOf(hero) > 0)
    return "Drink";
  if (state != States::KillThemAll2 || hasBlocked_) return "";
  // A shield in hand leads to blocking, one in the bag to wearing it, and without a shield there
  // is nothing to teach.
  if (hero.Shield) return "AttackSpec";
  return std::ranges::any_of(hero.inventory, isShield) ? "Wear" : "";
}

void Script::teachGear() {
  const int potions = potionsOf(*hero());
  // `exchange` stores the new count and returns the old one. Going from 3 to 2 counts as having
  // drunk, picking up a potion does not, and once set the flag stays.
  hasDrunk_ |= potions < std::exchange(potions_, potions);
  const std::string due = dueLesson();
  const bool isOfGear = lesson_ == "Drink" || lesson_ == "Wear" || lesson_ == "AttackSpec";
  // Only hints of this group are withdrawn; a hint such as "Roll" is left alone, and the new one
  // waits for it. As hiding empties `lesson_`, the successor can appear in the same step, for
  // example "AttackSpec" right after the shield is put on.
  if (isOfGear && lesson_ != due) hideHint();
  if (!lesson_.empty() || due.empty()) return;
  hint(due, due == "AttackSpec" ? "AttackSpecial" : "Inventory");
  // The bag opens with its first item selected.
  if (due == "Wear") std::ranges::partition(hero()->inventory, isShield);
}

// --- Actions of the mentor and the scene ---

void Script::talk(int line) {
  if (line >= 0) Mentor->dialogueIndex = line;
  UO->target(hero());
  UO->SetTarget();
  UO->OnUse();
}

void Script::MentorMoveToMe() {
  // The call can come again when the mentor is already further on, and must not start the talk
  // then.
  if (state == States::MoveToMe) talk();
}

void Script::ChangeStateToAttackSpeed() {
  Mentor->dialogueIndex = 1;
  ChangeState(States::FightLightStrike);
}

void Script::MentorDropAxe() {
  // Keeps a repeated answer from dropping the axe twice. The state changes in either case.
  if (AxeDrop && !AxeDrop->isActive()) {
    AxeDrop->setActive(true);
    AxeDrop->get<ItemDrop>()->Init(0.15f);
  }
  ChangeState(States::GiveAxe);
}

void Script::KillRats() { ChangeState(States::KillThisRats); }

void Script::TeleportMentor_1() {
  placeMentor({36.5f, 38.65f}, -80);
  display::show(MentorHelpTable, true);
  door->OnUse();
}

// Rolling is taught here. In the fortress, the veterans teach it.
void Script::YouCanRoll() {
  // Raises 0 to 1 but never lowers a higher count.
  GameManager::Instance->veterans = std::max(GameManager::Instance->veterans, 1);
  hint("Roll", "ActionDush");
}

void Script::MentorOpenDoorRats_2() { ChangeState(States::KillThemAll2); }

void Script::YouCanRUN() {
  // With a gamepad, or a type above it in the enum, a hint names the button. Other devices get a
  // message, followed by the hand.
  if (SettingsManager::input_type() >= InputTypes::GAMEPAD) {
    hint("Sprint", "ActionRun");
    canMeRun = true;
    return;
  }
  later("ShowRightPanelHand", 0.3, [this] {
    // The state may have changed during the delay, and then the hand would point at a lesson that
    // is over.
    if (state != States::TalkWithMentor2) return;
    display::show(RightPanelHand, true);
    RunTutorial = true;
  });
  tutorial->ShowMessage({translate("Dialogues/Tutorial/message_runToMentor")}, false, false, false);
  display::show(StickMask, false);
}

void Script::TalkWithMentorBeforeBattle() {
  // Both states are valid, because running moves the state on only in the variant with the
  // message. The one with the hint stays in `TalkWithMentor2`.
  if (state != States::TalkWithMentor2 && state != States::TalkWithMentorRunSuccess) return;
  endRunLesson();
  talk();
}

// Called when the hero arrives. Otherwise, running during the fight would still end this lesson.
void Script::endRunLesson() {
  RunTutorial = canMeRun = false;
  if (lesson_ == "Sprint") hideHint();
  display::show(RightPanelHand, false);
  // Dropped, not requested: a normal close would call `EndOfTutorial` and push the state one
  // further than the caller expects.
  tutorial->DropMessage();
}

void Script::ShowBoss() {
  UO->CloseDialogue();
  endRunLesson();
  ChangeState(States::KillBossStart);
  start(revealBoss());
}

// The pauses use real time, so a changed time scale does not stretch them. The talk starts about a
// second after the shake.
engine::Routine Script::revealBoss() {
  const auto camera = CameraController::Instance;
  camera->Shake(0, 0.35f, 0.35f, true);
  co_await engine::realSeconds(0.2);
  camera->ShowPoint(placeOf(*Boss) + Vec2{2, -1}, 0.7f, 1);
  co_await engine::realSeconds(0.8);
  camera->useBossArenaOffset = true;
  talk(8);
  // Set only after the first talk, so `frame` can't repeat it while the camera is still moving.
  talkAgainAt_ = engine::time::nowSeconds() + 1;
}

void Script::StartBattle() { ChangeState(States::KillBossProcess); }

void Script::EndBattle() {
  Mentor->dialogueIndex = 10;
  UO->setEnabled(false);
  // Otherwise, the use button would offer a talk with the mentor instead of the stairs.
  UO->UO->SetScenarioInteractionEnabled(false);
  NewAim("Quests/Tutorial/QstGoCatacombs", QuestEventTypes::DoneQuest);
  // Assigned directly, without `ChangeState`. From the next physics step on, `leaveByStairs` runs
  // instead of `followHero`.
  state = States::END;
}

void Script::OnTryHitMentorsChest() {
  // The flag is set only by a hit up to `KillRatsDONE`, since `||` skips the exchange otherwise.
  // The first such hit shows the message, later ones return here.
  if (state > States::KillRatsDONE || std::exchange(wasTryHitMentorsChest, true)) return;
  NotificationsManager::Instance->ShowMessage(
      NotificationsManager::PenMessages::other,
      engine::texts::upper(translate("Bestiary/NPCs/Mentor")) + ": " +
          translate("Dialogues/Tutorial/TryBreakChest"),
      3);
}

// --- Helpers ---

void Script::placeMentor(Vec2 place, float angle) {
  Mentor->object().position(place);
  Mentor->object().angle(angle);
  // The stored facing and start position move along with the mentor, so that they don't keep
  // referring to his former place.
  UO->defaulRotation = Mentor->object().forward();
  Mentor->get<AIController>()->startPosition = place;
  Mentor->get<AIController>()->ResetTarget(0.1f);
}

void Script::pointTo(const Thing& target) { arrow->ChangeTarget(target, false, 1.5f); }

void Script::letWalk(bool on) {
  // Zero speed holds the hero in place. Without a hero the call is lost, which is why `prepare`
  // makes it again.
  if (hero()) hero()->ctrl->speed_move = on ? defSpeed : 0;
}

void Script::unlock(const Ref<UO_Door>& way) {
  // The need for a key is lifted first, because `OnUse` is the same operation that a player
  // without the key would trigger.
  way->ChangeNeedKeyState(false);
  way->OnUse();
}

void Script::NewAim(const char* term, QuestEventTypes type) {
  GameManager& run = *GameManager::Instance;
  const std::string text = translate(term);
  FloorMessages::ShowMessage(text,
                             type == QuestEventTypes::GetQuest    ? ShowQuestNameSound_Get
                             : type == QuestEventTypes::DoneQuest ? ShowQuestNameSound_Done
                                                                  : run.ShowQuestNameSound,
                             2.2f);
  QuestText->text(text);
  // A goal set at second 10 may appear in the small line after second 13.5.
  goalAt_ = engine::time::nowSeconds() + 3.5f;  // after the title, which stands in the same place
}

// Indices 0 to 2 show one mark, hide the others and hang the hand on it. Index 3 destroys all
// marks and leaves null references, which later calls skip.
void Script::ShowTutorialKnob(int index) {
  for (int i = 0; Thing & knob : knobObjects) {
    if (index == 3) engine::destroy(std::exchange(knob, {}));
    if (knob) knob->setActive(i == index);
    if (knob && i == index && tutorial->Hand) tutorial->Hand->setParent(knob);
    ++i;
  }
}

// Shows how to perform an action on the current device.
void Script::hint(std::string lesson, std::string action, float delay) {
  // Must come first, as it empties `lesson_` and cancels a delayed start of the former hint.
  hideHint();
  lesson_ = std::move(lesson);
  lessonAction_ = std::move(action);
  writeHint();
  tutorial->ShowTutorialMessage(tutorial->tutMessage_Rich->text(), delay);
}

void Script::writeHint() {
  lessonDevice_ = SettingsManager::input_type();
  const char* device = lessonDevice_ == InputTypes::PC        ? "_PC"
                       : lessonDevice_ == InputTypes::GAMEPAD ? "_GamePad"
                                                              : "_Touch";
  // Lesson "Roll" on a PC gives the key "Quests/Tutorial/PressRoll_PC", so a new lesson needs a
  // text for each of the three endings.
  const std::string text = translate("Quests/Tutorial/Press" + lesson_ + device);
  const std::string key =
      lessonAction_ == "Move" ? glyphs::walkingText() : glyphs::buttonText(lessonAction_);
  tutorial->tutMessage_Rich->text(replaceAll(text, "{[KEY]}", key));
}

void Script::hideHint() {
  // An empty name also stops `frame` from rewriting the text and lets `teachGear` show its next
  // hint.
  lesson_.clear();
  tutorial->HideTutorialMessage();
}

void Script::showBossHealth() {
  // Guards the division below; the bars then keep their last length.
  if (Boss->HP_max() <= 0) return;
  for (const auto& bar : BossStatesHPs) bar->fillAmount(Boss->HP / Boss->HP_max());
}
