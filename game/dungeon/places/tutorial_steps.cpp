// Part of LocationManager_TutorialLight: what happens at the start of each state.
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/places/tutorial_light.h"
#include "game/dungeon/places/tutorial_new.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/talk.h"
#include "game/flow/analytics.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/music.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/settings_manager.h"

using Script = LocationManager_TutorialLight;
using engine::Int2;
using engine::Ref;
using engine::Vec2;
using engine::texts::translate;

namespace {

using Things = std::initializer_list<Script::Thing>;

// Takes one flag for the whole list, so a step that shows some things and hides others needs two
// calls, as beginBattle() does.
void showAll(Things things, bool on) {
  for (const auto& thing : things) display::show(thing, on);
}

// Without a music controller the request is dropped and the step goes on.
void play(MusicController::MUSIC_STATE mood) {
  if (const auto music = MusicController::Instance) music->ChangeState(mood);
}

// Asks for damage equal to the remaining HP. A monster with 40 HP takes 40, and the two options
// keep its shield and defence from reducing that.
void kill(Creature& creature) {
  creature.SetDamage(creature.HP, {.ignoreShield = true, .ignoreDefencePersent = 100});
}

}  // namespace

// Stores the new state and runs its opening action once. Asking for the current state again does
// nothing, so a trigger that fires twice does not repeat a message or an unlock. The order of
// states is not checked here, and a step mostly changes only what differs from the step before it,
// so skipping one can leave its masks or locks in place.
void Script::ChangeState(States s) {
  if (s == state) return;
  // Set before the step runs, so that code called from the step already sees the new state. The
  // delayed check in sendToMentor() relies on this value too.
  state = s;
  switch (s) {
    case States::Initialize:
      return begin();
    case States::MoveToMe:
      return sendToMentor();
    case States::FightLightStrike:
      return teachStriking();
    case States::ReturnAfterLightStrike:
      return praiseStrike();
    case States::GiveAxe:
      return showAxe();
    case States::EquipAxeShowInventory:
      return teachBag();
    case States::EquipAxeSelectAxe:
      return teachChoosing();
    case States::EquipAxeEquip:
      return teachWearing();
    case States::KillMobs:
      return endBagLesson();
    case States::KillThisRats:
      return openRatRoom();
    case States::KillRatsDONE:
      return sendToMentorAgain();
    case States::KillThemAll2:
      return openSecondRatRoom();
    case States::TalkWithMentor2:
      return openWayToBoss();
    case States::KillBossStart:
      return presentBoss();
    case States::KillBossProcess:
      return beginBattle();
    case States::RUN:
      return winBattle();
    // These states have no opening action; only the stored value changes.
    case States::TalkWithMentorRunSuccess:
    case States::END:
    case States::_default:
      return;
  }
}

// --- Walking and striking ---

void Script::begin() {
  tutorial->ShowMessage(
      {translate("Dialogues/Tutorial/message_init1"), translate("Dialogues/Tutorial/message_init2"),
       translate("Dialogues/Tutorial/message_init3")},
      true, true, true);
  Dummy->faction = c::Factions::Human;  // otherwise, the mentor would attack it
  Mentor->atFight = true;
  Mentor->UpdateAtFightState(false);
  // He is held in place until beginBattle() releases him.
  Mentor->get<engine::Body>()->freezePosition(true);
  display::show(Mentor->RangeObj, false);  // otherwise, he would fight the dummy instead of talking
  // The later steps bring these back bit by bit: AtckSpd in teachStriking(), AtckSpec in
  // openSecondRatRoom(), AtckStr in beginBattle(). A new control that should appear later has to
  // be hidden here as well.
  showAll({Mentor->WeaponRightHandSprite,
           Stick,
           AtckSpd,
           AtckStr,
           AtckSpec,
           AtckSpd2,
           AtckStr2,
           AtckSpec2,
           AtckSpd3,
           AtckStr3,
           AtckSpec3,
           StatsAndInv,
           RightPanelHand,
           StickMask,
           SkillsMask,
           knobMask,
           StatsAndInvMask,
           RightUpMask,
           EnableBoss,
           BossStats},
          false);
  // The bag lesson passes 0 to 3, so -1 matches none of its knobs.
  ShowTutorialKnob(-1);
  display::show(DisableBoss, true);
  // Stays locked until openRatRoom().
  door->ChangeNeedKeyState(true);
  pointTo({});
  // Keeps the chest from breaking early. openSecondRatRoom() lowers this to 1.
  chestWithShield->hp = 100;
  QuestText->text("");
  StatsHeader->object().localPosition({});
  play(MusicController::MUSIC_STATE::DUNGEON);
  // sendToMentor() gives movement back.
  letWalk(false);
}

void Script::sendToMentor() {
  letWalk(true);
  NewAim("Quests/Tutorial/GoToMentor", QuestEventTypes::GetQuest);
  later("InvokeIfPlayerDontMove", 2.6, [this] {
    // Has to match the place where the hero starts. If he starts elsewhere, the check below fails
    // and the hint stays away.
    constexpr Vec2 beginning{22.5f, 15};
    const auto hero = heroOfLeader();
    // The player may have gone on during the delay, so state and hero are looked up again. The
    // hint appears only within 0.2 of the beginning: at (22.6, 15) the distance is 0.1 and it is
    // shown, at (23, 15) it is 0.5 and it is not.
    if (state != States::MoveToMe || !hero ||
        distance(Vec2(hero->object().position()), beginning) > 0.2f)
      return;
    hint("Move", "Move");
    wsad = true;
  });
  display::show(Stick, true);  // only visible on touch screens
}

void Script::teachStriking() {
  showAll({AtckSpd, AtckSpd2, AtckSpd3}, true);
  NewAim("Quests/Tutorial/HitDummy", QuestEventTypes::Other);
  // Undoes the Human faction from begin(), so that the hero can fight the dummy. The mentor's
  // RangeObj stays hidden until praiseStrike(), which keeps him out of the lesson.
  Dummy->faction = c::Factions::Monster;
  // Released in praiseStrike(); otherwise the dummy would stay locked as the target.
  Dummy->lockAsTarget = true;
  pointTo(&Dummy->object());
  hint("AttackSpd", "AttackMain", 1.8f);
  // Showing the buttons and permitting the attack are separate, so a lesson needs both. The other
  // two attacks follow the same pattern in openSecondRatRoom() and beginBattle().
  CanUse_AttackSpd = true;
  if (const auto settings = SettingsManager::Instance) {
    // On PC the player's own choice of auto-targeting is kept; with other input it is turned on.
    // The change handler is called directly afterwards, in both cases.
    if (SettingsManager::input_type() != InputTypes::PC)
      settings->_main_autoTarget->setSilent(true);
    settings->Main_OnChangeAutotarget();
  }
  InventoryManager& bag = *GameManager::Instance->Inventory;
  // EquipItem() is given no hero, so the bag has to be told first whose it is.
  bag.SetCharacter(heroOfLeader());
  bag.EquipItem(DefaultSword);
}

void Script::praiseStrike() {
  pointTo({});
  NewAim("Quests/Tutorial/GoToMentor2", QuestEventTypes::DoneQuest);
  Dummy->lockAsTarget = false;
  display::show(Mentor->RangeObj, true);
  Mentor->dialogueIndex = 2;
  hideHint();
}

// --- The axe, and the bag ---

void Script::showAxe() {
  hideHint();
  NewAim("Quests/Tutorial/TakeAxe", QuestEventTypes::Other);
  // One past the last node: with 10 nodes, 0 to 9 are valid and 10 selects none. Using the size
  // keeps this true when nodes are added.
  Mentor->dialogueIndex = int(Mentor->NodesList.size());  // silent until the axe is in hand
}

void Script::teachBag() {
  QuestText->text("");  // the axe has been taken
  UO->CloseDialogue();
  // endBagLesson() allows the interaction again.
  UO->UO->SetScenarioInteractionEnabled(false);  // a press would start a talk during the message
  tutorial->ShowMessage({translate("Dialogues/Tutorial/message_getAxe")}, false, true, true);
  display::show(StatsAndInv, true);
  display::show(StatsAndInvMask, false);
  // This mask and letWalk(false) belong together: the stick is covered while walking is off.
  // teachChoosing() lifts both, teachWearing() sets both again, and endBagLesson() lifts them once
  // more.
  display::show(StickMask, true);
  ShowTutorialKnob(0);
  tutorial->SetHandPosition(0, -65, 0);
  letWalk(false);
}

void Script::teachChoosing() {
  hideHint();
  ShowTutorialKnob(1);
  tutorial->SetHandPosition(0, -65, 0);
  letWalk(true);
  display::show(StickMask, false);
  showAll({RightUpMask, StatsAndInvMask}, true);

  InventoryManager& bag = *GameManager::Instance->Inventory;
  auto& carried = heroOfLeader()->inventory;
  // Compares names, as the carried axe may be another object than AxeItem. Empty slots are
  // skipped, since they have no name to read.
  const auto axe = std::ranges::find_if(
      carried, [&](const auto& item) { return item && item->Name == AxeItem->Name; });
  // Puts the axe in the first slot, where the lesson can count on finding it. Only two slots
  // change: {potion, sword, axe} becomes {axe, sword, potion}. An axe that is already first is
  // swapped with itself, and without an axe the order stays as it is.
  if (axe != carried.end()) std::iter_swap(carried.begin(), axe);
  // Shown after the swap, so that the screen has the new order.
  bag.DisplayInventory(carried, bag.GetItem());
  // Without the axe the next step would have nothing to equip, so it must not be dropped or
  // destroyed now. endBagLesson() turns both buttons on again.
  bag.butDrop->interactable(false);
  bag.butDestroy->interactable(false);
}

void Script::teachWearing() {
  hideHint();
  GameManager::Instance->Inventory->butDrop->interactable(false);
  ShowTutorialKnob(2);
  // The opposite side from the two steps before: the second value goes from -65 to 65, and the
  // third turns the hand round.
  tutorial->SetHandPosition(0, 65, -180);
  display::show(SkillsMask, false);
  letWalk(false);
  display::show(StickMask, true);
}

void Script::endBagLesson() {
  hideHint();
  letWalk(true);
  showAll({StickMask, RightUpMask, knobMask, StatsAndInvMask}, false);
  ShowTutorialKnob(3);
  InventoryManager& bag = *GameManager::Instance->Inventory;
  bag.butDestroy->interactable(true);
  bag.butDrop->interactable(true);
  GameManager::Instance->ChangeState(GameManager::ScreenStates::GAME);
  // Reverses the block from teachBag(), now that neither the message nor the bag is in the way.
  UO->UO->SetScenarioInteractionEnabled(true);
  QuestText->text(translate("Quests/Tutorial/GoToMentor2"));  // for players too far away to hear
  talk(3);
}

// --- Rats ---

void Script::openRatRoom() {
  hideHint();
  NewAim("Quests/Tutorial/KillRats", QuestEventTypes::GetQuest);
  unlock(door);
  // The mentor's place in his dialogue follows the story: 4 here, 5, 6 and 7 in the next steps,
  // and 9 after the boss. Inserting or reordering nodes means adjusting these numbers.
  Mentor->dialogueIndex = 4;
}

void Script::sendToMentorAgain() {
  hideHint();
  NewAim("Quests/Tutorial/GoToMentor3", QuestEventTypes::DoneQuest);
  pointTo(&Mentor->object());
  Mentor->dialogueIndex = 5;
}

void Script::openSecondRatRoom() {
  hideHint();
  NewAim("Quests/Tutorial/KillRats2", QuestEventTypes::Other);
  showAll({AtckSpec, AtckSpec2, AtckSpec3}, true);
  // The hero may have broken the chest already, hence the check. If it still stands, its hp falls
  // from 100 to 1, so a single point of damage is enough.
  if (chestWithShield) chestWithShield->hp = 1;
  unlock(door2);
  Mentor->dialogueIndex = 6;
  CanUse_AttackSpec = true;
}

void Script::openWayToBoss() {
  hideHint();
  NewAim("Quests/Tutorial/GoToMentor4", QuestEventTypes::Other);
  unlock(door3);
  pointTo(&Mentor->object());
  Mentor->dialogueIndex = 7;
  // He has been frozen since begin() and cannot walk to the next meeting point, so he is put
  // there.
  placeMentor({65, 23}, -235);
}

// --- The boss ---

void Script::presentBoss() {
  hideHint();
  pointTo({});
  display::show(DisableBoss, false);
  display::show(EnableBoss, true);
  GameManager::Instance->BossArena = true;
  const auto hero = heroOfLeader();
  // Wider for this fight only; winBattle() sets it to 4.
  hero->ctrl->attackRotateRange = 6;
  hero->ctrl->playerTarget = Boss;
  display::show(BossStats, true);
  // Only an open door is used, as using a closed one would open it. This comes before the key is
  // required, so that the door is shut when it locks behind the hero.
  if (door4->Opened->isActive()) door4->OnUse();
  door4->ChangeNeedKeyState(true);
  BossStatesName->text(Boss->creatureLocalizedName.text());
  BossStatesName->colour = PlayerInputManager::Instance->mobNameColor.at(2);
  letWalk(false);
  showAll({StickMask, StatsAndInvMask}, true);
  UO->useDefRotation = false;
  // Keeps the squad visible but still until beginBattle() reverses these three settings.
  // Initialization comes first, so that it cannot run later and overwrite them. Members without an
  // AIController are left alone.
  for (const Thing& member : BossSquad) {
    if (const auto boss = member->get<BossAI>()) boss->EnsureInitialized();
    const auto ai = member->get<AIController>();
    if (!ai) continue;
    ai->speed_modSlowly = 0;
    ai->_enableAI = false;
    if (ai->_ai) ai->_ai->canMove = false;
  }
  showBossHealth();
  letWallFall();
  show::menuSound(sfx_bossSpawned);
  _genManager->GEN->charPos = hero->object().position();
}

// Removes the wall between the hero and the hall. The remaining parts keep their shadows.
void Script::letWallFall() {
  Generation& generator = *_genManager->GEN;
  const auto [min, max] = std::pair(wallTilesRemove_min, wallTilesRemove_max);
  // Both corners are included: min (10, 5) and max (12, 6) clear 3 x 2 = 6 tiles.
  for (int x = min.x; x <= max.x; ++x)
    for (int y = min.y; y <= max.y; ++y) {
      tilemap_walls->set({x, y}, {});
      generator.DestroyTile_Shadow(x, y);
    }
  const auto shade = [&](int x, int y) {
    if (_wallsAutotile && _wallsAutotile->shadowsTemplate)
      engine::spawn(_wallsAutotile->shadowsTemplate, {Vec2(Int2{x, y})},
                    Thing(&tilemap_walls->object()));
  };
  // Frames the gap on the left, the right and above. With min (10, 5) and max (12, 6), the sides
  // get x = 9 and x = 13 at y = 6 and 7, and the row above gets x = 10 to 12 at y = 7. The corners
  // belong to the first loop, so no tile is shaded twice.
  for (int y = min.y + 1; y <= max.y + 1; ++y) {
    shade(min.x - 1, y);
    shade(max.x + 1, y);
  }
  for (int x = min.x; x <= max.x; ++x) shade(x, max.y + 1);
  generator.StartDelayUpdateShadow();
  const Vec2 reach{1, 1};
  // Without a new scan, paths would still lead around the removed wall. The margin of 1 also
  // covers the tiles next to it: (10, 5) to (12, 6) becomes (9, 4) to (13, 7).
  if (const auto paths = engine::PathGrid::Instance)
    paths->scanLater(engine::Rect::between(Vec2(min) - reach, Vec2(max) + reach));
}

void Script::beginBattle() {
  hideHint();
  NewAim("Quests/Tutorial/QstSurvive", QuestEventTypes::GetQuest);
  letWalk(true);
  showAll({StickMask, StatsAndInvMask}, false);
  showAll({AtckStr, AtckStr2, AtckStr3, Spawners}, true);
  // Takes back the freeze from presentBoss(). Each member is made able to act before AddMob()
  // registers it with the run.
  for (const Thing& member : BossSquad) {
    if (const auto boss = member->get<BossAI>()) boss->EnsureInitialized();
    const auto ai = member->get<AIController>();
    if (!ai) continue;
    ai->_enableAI = true;
    ai->speed_modSlowly = 1;
    ai->OverlapTargets(false);
    ai->Staing(1);
    if (ai->_ai) ai->_ai->canMove = true;
    GameManager::Instance->AddMob(ai, true);
  }

  const auto ai = Mentor->get<AIController>();
  ai->speed_move = 4;
  Mentor->get<engine::CircleCollider>()->setEnabled(false);
  Mentor->UpdateAtFightState(true);
  Mentor->object().setActive(false);
  Mentor->object().setActive(true);
  ai->OverlapTargets(false);
  // Ends the hold from begin(), so that he can join the fight at the speed set above.
  Mentor->get<engine::Body>()->freezePosition(false);
  display::show(Mentor->WeaponRightHandSprite, true);
  play(MusicController::MUSIC_STATE::BOSS);
  hint("AttackStr", "AttackPower", 1.8f);
  CanUse_AttackStr = true;
}

void Script::winBattle() {
  hideHint();
  // Recorded at the victory and not at END, so it does not depend on the player reaching the
  // stairs.
  FileBasedPrefs::SetInt(keys::tutorialCheck, 1);
  heroOfLeader()->ctrl->attackRotateRange = 4;
  Mentor->get<AIController>()->OverlapTargets(false);
  Mentor->UpdateAtFightState(false);
  StatsHeader->object().localPosition({});
  display::show(BossStats, false);
  // Lifts the lock from presentBoss(); the door itself is not opened here.
  door4->ChangeNeedKeyState(false);
  unlock(door5);
  Mentor->dialogueIndex = 9;
  NewAim("Quests/Tutorial/GoToMentor2", QuestEventTypes::DoneQuest);
  display::show(Spawners, false);
  const auto parts = EnableBoss->children();
  // Loops over a copy, because deaths and deactivation may change the list of children meanwhile.
  for (const Thing& part : std::vector<Thing>(parts.begin(), parts.end())) {
    if (const auto spawner = part->get<Spawner>()) {
      // Copied for the same reason: a dying monster may leave mobsList. Entries can also be empty,
      // hence the check.
      for (const Thing& monster : std::vector<Thing>(spawner->mobsList))
        if (monster) kill(*monster->get<Creature>());
      // Switched off after its monsters are dead, so that it does not send new ones.
      part->setActive(false);
    } else if (const auto mob = part->getInChildren<Mob>(); mob && mob->alive) {
      kill(*mob);
    }
  }
  play(MusicController::MUSIC_STATE::DUNGEON);
  // Looks for stairs in the scene only if none were assigned. If there are none, pointTo() gets
  // the empty value that other steps use to remove the pointer.
  if (!stairs)
    if (const auto way = engine::findFirst<UO_Stairs>()) stairs = &way->object();
  pointTo(stairs);
  display::show(Mentor->WeaponRightHandSprite, false);
  AnalyticsManager::OnLevelUnlocked("catacombs");
}
