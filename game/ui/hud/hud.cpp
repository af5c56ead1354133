// PlayerInputManager: each local player's part of the HUD.
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/skills/upgrades.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/hud/effect_icon.h"
#include "game/ui/hud/quick_slots_ui.h"
#include "game/ui/hud/target_frame.h"
#include "game/ui/kit/display.h"

using engine::Ref;

namespace {

constexpr float belowTheBars = -170;  // y of the target frames for two players, who may be poisoned
constexpr float aboveTheSlots = 97;   // y of a boss's bar for two players, where it hides nobody
constexpr float belowTheBoss = -76;   // y of the target frame for one player, below a boss's bar
constexpr float messagesLower = 94;   // how much lower messages are with two players

// Gives null for a player without such a part, so callers can handle lists of one or two parts
// alike. They have to test the result.
template <class Part>
Ref<Part> at(const std::vector<Ref<Part>>& parts, int player) {
  return player >= 0 && player < int(parts.size()) ? parts[std::size_t(player)] : nullptr;
}

void moveTo(const Ref<engine::Component>& part, int x) {
  if (part) part->get<engine::RectTransform>()->anchored.x = float(x);
}

// Returns the distance of each player's parts from the middle.
int halfOffset(const CharacterStatsUI& panel) {
  // A panel 1920 wide gives 384; the first player's parts go to -384 and the second's to 384.
  return int(panel.get<engine::RectTransform>()->realSize().x * 0.2f);
}

// Lowers the messages for two players, but not in a boss's hall, where they would hide the boss.
void lowerMessages(const GameManager& run) {
  const auto messages = run.get<FloorMessages>();
  if (run.BossArena || !messages) return;
  // Moves the parent of each line by a relative amount, so a second call would lower the messages
  // again. Init calls this at most once, through PlaceForTwo.
  for (const auto& line :
       {messages->rich_messageText, messages->messageText, run.rich_clearProgress})
    if (line) line->object().parent()->get<engine::RectTransform>()->anchored.y -= messagesLower;
}

}  // namespace

// --- One or two players ---

void PlayerInputManager::Init() {
  if (initialized || !hasHero() ||
      GameManager::Instance->screenState == GameManager::ScreenStates::DEATHSCREEN)
    return;
  const int players = KeyBinding::localPlayerCount();
  for (int i = 0; i < int(characterStatsUI.size()); ++i) {
    CharacterStatsUI& panel = *characterStatsUI[std::size_t(i)];
    panel.object().setActive(i < players);
    // A hero may appear later than the HUD, so each active panel gets its own routine that waits
    // for its player.
    if (i < players) start(WaitLocalPlayer(i));
  }
  display::show(hudSingle, players == 1);
  display::show(hudSplit, players > 1);
  // Both placements use characterStatsUI[0] without a test, so the list must not be empty.
  if (!characterStatsUI.empty()) players == 1 ? PlaceForOne() : PlaceForTwo();
  display::write(floorTitle, GameManager::Instance->GetCurrentFloorName());
  // Must be set before the next call, as UpdateSkillsIcons returns at once while it is false.
  initialized = true;
  UpdateSkillsIcons();
  UpdateBarsSize();
}

// Checks once per physics step until the player's hero exists, then connects the panel and target
// frame to it. Skills, effects and slots are read from the hero, so they are refreshed only after
// that.
engine::Routine PlayerInputManager::WaitLocalPlayer(int player) {
  while (!GameManager::localHero(player)) co_await engine::nextPhysicsStep();
  const Ref<Character> hero = GameManager::localHero(player);
  characterStatsUI[std::size_t(player)]->SetCharacter(hero, player,
                                                      GetCharacterIcon(int(hero->charClass)));
  if (const auto frame = at(targetStatsUI, player)) frame->SetCharacter(hero);
  UpdateSkillsIcons();
  UpdateBuffsList(player);
  UpdateSlots(hero);
}

void PlayerInputManager::PlaceForOne() {
  characterStatsUI[0]->MoveStatusBars(0);
  moveTo(at(targetStatsUI, 0), 0);
  // The frame makes room only where there is a boss's bar; otherwise it keeps the height it has.
  if (const auto frame = at(targetStatsUI, 0); frame && bossHp1)
    frame->Rect().anchored.y = belowTheBoss;
  moveTo(at(playerQuickSlots, 0), 0);
  if (const auto second = at(characterStatsUI, 1)) {
    // The second player's parts are emptied or hidden one by one: the missing picture switches the
    // red screen off, and the missing target clears the frame.
    second->DisableXPbar();
    second->SetRedScreenSprite({});
  }
  if (const auto second = at(targetStatsUI, 1)) second->UpdateStats({});
  display::show(at(playerQuickSlots, 1), false);
}

void PlayerInputManager::PlaceForTwo() {
  // The first player gets the picture made for a split screen; coverView stretches it while both
  // players share one view.
  characterStatsUI[0]->SetRedScreenSprite(redScreen_SplitScreen);
  if (bossHp1) {
    engine::RectTransform& bar = *bossHp1->object().parent()->get<engine::RectTransform>();
    // With both anchors at 0 the bar hangs on the lower edge of its parent, so the y below counts
    // upwards from there.
    bar.anchorMin.y = bar.anchorMax.y = 0;
    bar.anchored.y = aboveTheSlots;
    bar.size.y = 22;
  }
  lowerMessages(*GameManager::Instance);
  const int offset = halfOffset(*characterStatsUI[0]);
  for (int i = 0; i < 2; ++i) {
    const int x = i == 0 ? -offset : offset;
    if (const auto panel = at(characterStatsUI, i)) panel->MoveStatusBars(x);
    moveTo(at(targetStatsUI, i), x);
    if (const auto frame = at(targetStatsUI, i)) frame->Rect().anchored.y = belowTheBars;
    moveTo(at(playerQuickSlots, i), x);
    display::show(at(playerQuickSlots, i), true);
  }
}

// --- Each frame and step ---

// Runs during pauses, too. There are no physics steps then, but menus can still change values.
// The buttons stay as they are, because the settings show them to players who arrange them.
void PlayerInputManager::lateFrame() {
  // Also finishes the setup, since Init has to wait for a hero. The panels are filled right after
  // it, so they don't show empty values until the next update.
  if (!hasHero()) return;
  if (!initialized) {
    Init();
    UpdatePlayersState();
  }
  // While time runs, only the item's title is refreshed here. At a scale of 0 the title stays as
  // it is, and the targets and panels are refreshed instead.
  if (engine::time::scale() > 0) return ShowItemTitle();
  ShowTargets();
  for (const Ref<CharacterStatsUI>& panel : characterStatsUI)
    if (panel && panel->object().isActive()) panel->UpdateStats();
}

void PlayerInputManager::UpdateHud() {
  ShowTargets();
  // Icons can be destroyed elsewhere and leave null entries, which must go before the loop below
  // uses each icon.
  std::erase_if(buffsObjects, [](const Ref<EffectIcon>& icon) { return !icon; });
  for (const Ref<EffectIcon>& icon : buffsObjects) icon->FixedUpdateMethod();
  UpdatePlayersState();
}

// Two heroes who fight the same enemy share one target frame.
void PlayerInputManager::ShowTargets() {
  if (!GameManager::Instance || targetStatsUI.empty() || characterStatsUI.empty()) return;
  // Holds the target of the hero handled before, so the first player's hero has to come first in
  // the list for a shared target to be noticed.
  Ref<Creature> previous;
  for (const Ref<Character>& hero : GameManager::Instance->Player_Local()) {
    const auto controller = hero ? as<PlayerController>(hero->ctrl) : nullptr;
    if (!controller) continue;
    const Ref<Creature> target = controller->playerTarget;
    // Runs only for the second player and places both frames anew each time, because the target
    // can become shared or separate at any moment.
    if (const auto second = at(targetStatsUI, 1);
        second && KeyBinding::localPlayerCount() > 1 && controller->playerID() == 1) {
      const bool shared = target && target == previous;
      // With a half offset of 384 the frames stand at -384 and 336. For a shared target the first
      // moves to 0, the middle, and the second is cleared.
      const int offset = shared ? 0 : halfOffset(*characterStatsUI[0]);
      moveTo(targetStatsUI[0], -offset);
      moveTo(second, offset - 48);  // leaves room for the bar at the upper right
      if (shared) {
        second->UpdateStats({});
        // The first player's frame already shows this target, so the second one must not be filled
        // again below.
        continue;
      }
    }
    if (const auto frame = at(targetStatsUI, controller->playerID())) frame->UpdateStats(target);
    previous = target;
  }
}

void PlayerInputManager::UpdatePlayersState() {
  for (const Ref<CharacterStatsUI>& panel : characterStatsUI) {
    // Panels of players who don't take part are inactive and have no hero to show.
    if (!panel || !panel->object().isActive()) continue;
    panel->UpdateStats();
    panel->UpdateActiveButtons();
  }
}

// Shows the name of the dropped item under the mouse, just above the item.
void PlayerInputManager::ShowItemTitle() {
  if (!itemTitleText || !KeyBinding::Instance || !CameraController::Instance ||
      GameManager::Instance->screenState == GameManager::ScreenStates::DEATHSCREEN)
    return;
  const engine::LayerMask pointable{512};
  // Only the first player's mouse can point at something. With another input nothing is found, and
  // the title is cleared below.
  const auto found =
      KeyBinding::Instance->InputType(0) == InputTypes::PC
          ? engine::physics::atPoint(CameraController::Instance->ScreenMouseToWorld(), pointable)
          : nullptr;
  // The collider belongs to a child of the drop, so ItemDrop is looked up on the parent.
  const auto parent = found ? found->object().parent() : nullptr;
  const auto drop = parent ? parent->get<ItemDrop>() : nullptr;
  const auto camera = engine::CameraView::main();
  // Clearing the text here removes the last item's name as soon as the mouse leaves it.
  if (!drop || !drop->item || !camera) return display::write(itemTitleText, "");
  engine::Colour colour;
  // This call also fills colour, so it must come before the line that uses it.
  display::write(itemTitleText, GameManager::GetItemTitleAndColor(drop->item, colour));
  itemTitleText->colour = colour;
  // Goes from the world to the screen and then into the coordinates of the title's parent, as
  // localPosition counts from there. The 16 lifts the text above the drop.
  const auto page = itemTitleText->object().parent()->get<engine::RectTransform>();
  itemTitleText->object().localPosition(
      page->fromScreen(camera->toScreen(drop->object().position())) + engine::Vec2{0, 16});
}

// --- Skills ---

namespace {

// The lists of icons given to ShowSkills must have this same order: speed, strength, special.
constexpr SkillType skillSlots[] = {SkillType::SpeedAttack, SkillType::StrengthSkill,
                                    SkillType::SpecialSkill};

// An effect can replace a learnt skill with its own.
Ref<engine::Picture> skillPicture(PlayerController& controller, SkillType slot) {
  // Indexed by the value of SkillType, so the three slots must have the values 0 to 2 in this
  // order.
  const Ref<SO_Skill>* const customs[] = {&controller.customSkill_Spd, &controller.customSkill_Str,
                                          &controller.customSkill_Spec};
  if (const Ref<SO_Skill>& custom = *customs[int(slot)]) return custom->icon;
  const CharacterSkillHolder* holder = controller.GetSkill(slot);
  // A slot without a skill gives null, which makes showSkill switch the icon off.
  return holder && holder->skill ? holder->skill->skillIcon : nullptr;
}

void showSkill(const Ref<engine::Image>& icon, const Ref<engine::Picture>& picture,
               const engine::Colour* colour) {
  if (!icon) return;
  icon->picture = picture;
  // Without a picture only the background remains visible, and it still gets the colour of the
  // class.
  icon->setEnabled(bool(picture));
  const auto background = icon->object().parent()->get<engine::Image>();
  if (colour && background) background->colour = *colour;
}

}  // namespace

void PlayerInputManager::UpdateSkillsIcons() {
  if (!hasHero() || !initialized || !StrengthAttack) return;
  const auto background = StrengthAttack->object().parent()->get<engine::Image>();
  if (!background) return;
  // The class colours take over the transparency of the background as it is now, so recolouring it
  // doesn't change how see-through it is.
  const float alpha = background->colour.a;
  warCol = {0.6f, 0.06f, 0.06f, alpha};
  arhcCol = {0.08f, 0.4f, 0.08f, alpha};
  wizCol = {0.15f, 0.15f, 0.5f, alpha};
  huntCol = {0.5f, 0.25f, 0.1f, alpha};
  bersCol = {0.75f, 0.15f, 0.15f, alpha};
  necrCol = {0.5f, 0.25f, 0.5f, alpha};
  // The colours above must be set before this, as ShowSkills reads them through classColour. The
  // same hero fills three sets of icons: the main one and the small ones for PC and gamepad.
  ShowSkills(GameManager::localHero(0), {SpeedAttack, StrengthAttack, SpecialAttack});
  ShowSkills(GameManager::localHero(0),
             {SpeedAttackMin_PC, StrengthAttackMin_PC, SpecialAttackMin_PC});
  ShowSkills(GameManager::localHero(0),
             {SpeedAttackMin_Gamepad, StrengthAttackMin_Gamepad, SpecialAttackMin_Gamepad});
  if (KeyBinding::localPlayerCount() > 1)
    ShowSkills(GameManager::localHero(1), secondPlayerAttacks);
  if (const auto badge = GetCharacterIcon(int(GameManager::localHero(0)->charClass));
      badge && pointBg)
    pointBg->picture = badge;
}

// The order must match CharacterClasses. The result points to a field of this object; a class
// outside the list gives null, and the background then keeps its colour. A negative value becomes
// a huge index and fails the same test.
const engine::Colour* PlayerInputManager::classColour(CharacterClasses heroClass) const {
  const engine::Colour* const colours[] = {&warCol,  &arhcCol, &wizCol,
                                           &huntCol, &bersCol, &necrCol};
  const auto index = std::size_t(heroClass);
  return index < std::size(colours) ? colours[index] : nullptr;
}

void PlayerInputManager::ShowSkills(Ref<Character> hero, std::vector<Ref<engine::Image>> icons) {
  const auto controller = hero ? as<PlayerController>(hero->ctrl) : nullptr;
  if (!controller) return;
  const engine::Colour* colour = classColour(hero->charClass);
  // Stops at the shorter of the two lists, so a set with fewer icons shows just the first skills.
  for (std::size_t i = 0; i < icons.size() && i < std::size(skillSlots); ++i)
    showSkill(icons[i], skillPicture(*controller, skillSlots[i]), colour);
}

Ref<engine::Picture> PlayerInputManager::GetCharacterIcon(int classIndex) const {
  // Needs the same order of classes as classColour.
  const Ref<engine::Picture>* const badges[] = {&pointBgWar,  &pointBgArch, &pointBgWiz,
                                                &pointBgHunt, &pointBgBers, &pointBgNecr};
  return classIndex >= 0 && classIndex < int(std::size(badges)) ? *badges[classIndex] : nullptr;
}

// --- Quick slots ---

void PlayerInputManager::UpdateSlots(Ref<Character> hero) {
  if (!hero) return;
  // A hero can get here before its controller was assigned, so it is looked up on the object and
  // kept. Without one, the first player's row is used.
  if (!hero->ctrl) hero->ctrl = hero->get<PlayerController>();
  const auto controller = as<PlayerController>(hero->ctrl);
  if (const auto row = at(playerQuickSlots, controller ? controller->playerID() : 0))
    row->UpdateSlots(hero, hero->curUsableIndex);
}

void PlayerInputManager::UpdateSlots(int playerIndex) {
  // A player without a hero gives null, which the other overload ignores.
  UpdateSlots(GameManager::localHero(playerIndex));
}

// --- Other parts ---

void PlayerInputManager::CharacterStats_ShowHeal(bool show) {
  // Changes the offers of both players alike, whoever caused it.
  for (Offers& one : offers) one.mayHeal = show;
}

void PlayerInputManager::CharacterStats_ShowPortal(bool show) {
  for (Offers& one : offers) one.mayOpenPortal = show;
}

void PlayerInputManager::GetDamageScreen(int playerIndex, float lostShare) {
  // The share is a part of all health, so 0.1 means a tenth. A player without a panel is skipped.
  if (const auto panel = at(characterStatsUI, playerIndex)) panel->ActivateRedScreen(lostShare);
}
