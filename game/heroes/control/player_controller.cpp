/*
 * Turns a player's input into running, facing, aiming, camera zoom and movement of a hero. Startup
 * launches a routine that waits for the GameManager and then fetches the creature on which the
 * rest depends. After that, each frame decides whether the hero runs and where it looks, while
 * each physics step moves it, checks the target's distance and ticks the companions. The two loops
 * share the direction, the run flag and the current target. A hero that is not controlled here
 * skips nearly all of this and only has its charged skills updated.
 */
#include "game/heroes/control/player_controller.h"
#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/input/touch_stick.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_end.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/skill_slots.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/input/touch.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/character_net_controller.h"
#include "game/net/chat.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(PlayerController, characterSkillHolder_Spd, characterSkillHolder_Str,
          characterSkillHolder_Spec, SE_StopOtherSkills, chargeParticles_Template, canRunInStealth,
          canDushInStealth, score, DushSounds, _playerID, sprintTrailsActive, sprintTrails,
          clearedFloors, LastSkillCustomLongPress, ThrowShield, Evnt_BerserkerAura)

using engine::Ref;
using engine::Vec2;
using States = GameManager::ScreenStates;

namespace {

bool isScreen(States state) {
  return GameManager::Instance && GameManager::Instance->screenState == state;
}

const InputData& inputOf(int player) {
  // Static because the function returns a reference, which must stay valid after the call.
  static const InputData resting;
  return KeyBinding::Instance ? KeyBinding::Instance->InputData(player) : resting;
}

// Returns an empty result if the pointer is outside the picture.
std::optional<Vec2> mouseInWorld() {
  if (CameraController::Instance) {
    const auto at = CameraController::Instance->TryScreenMouseToWorld();
    // If the controller exists but finds no position, the result stays empty; the main camera is
    // asked only when there is no controller.
    return at ? std::optional<Vec2>(*at) : std::nullopt;
  }
  const Ref<engine::CameraView> camera = engine::CameraView::main();
  return camera ? std::optional(camera->toWorld(engine::input::mouse())) : std::nullopt;
}

void mark(const Ref<Creature>& target, bool selected, int torch) {
  if (const Ref<Mob> mob = as<Mob>(target)) mob->UpdateTargetProperties(selected, torch);
}

// Needs a GameManager, which the caller checks. A slot without a default skill is reported with an
// empty ID.
void reportStart(const PlayerController& controller, CharacterClasses heroClass) {
  const std::string name = engine::enumName(heroClass);
  const auto idIn = [&](SkillType slot) {
    const Ref<CharacterSkill> skill = controller.GetSkillDefault(slot);
    return skill ? skill->GetID_Short() : std::string();
  };
  const std::string ids[] = {idIn(SkillType::SpeedAttack), idIn(SkillType::StrengthSkill),
                             idIn(SkillType::SpecialSkill)};
  EventAnalyticsManager::SendEvent("CharacterSelected:" + name);
  for (const std::string& id : ids)
    EventAnalyticsManager::SendEvent("SkillUsed:" + name + ":" + id);
  run_end::report(*GameManager::Instance, ProgressionStatus::Start);
  AnalyticsManager::OnStartGame(
      name, ids[0], ids[1], ids[2],
      FileBasedPrefs::GetInt(keys::realLvl_ + std::to_string(int(heroClass)), 1));
}

// Informs the other players that this one has stopped typing.
void endChatting(const PlayerController& controller) {
  constexpr int playing = 0, chatting = 7;
  if (!GameManager::isOnline() || ChatSystem::IsFocused()) return;
  const auto net = controller.get<CharacterNetController>();
  // Only the chatting state is replaced, so that any other state the hero has meanwhile entered
  // survives.
  if (net && net->GameState() == chatting) net->ChangeGameState(playing);
}

}  // namespace

PlayerController::PlayerController() = default;

// Defaulted here because the header only forward-declares types such as engine::TouchStick.
PlayerController::~PlayerController() = default;

Ref<Character> PlayerController::Hero() const { return as<Character>(_creature); }

// --- Life ---

void PlayerController::created() { Controller::created(); }

void PlayerController::started() {
  // Outside a run, heroes are only decoration and stay in their scene.
  if (GameManager::Instance && !object().parent()) engine::scenes::keep(&object());
  if (controlled) {
    Init();
    // Passes true only while no default speed skill has been cached.
    LoadDefault(!def_skillsCached_spd);  // a save may have set random skills
    if (_creature && _creature->checkPet) LoadPets();
  }
  if (ClustersManager::Instance) ClustersManager::Instance->AddTarget(&object());
  if (GameManager::Instance && def_skillsCached_spd) reportStart(*this, Hero()->charClass);
}

void PlayerController::Init() {
  // Init can run again from frame(), and two waiting routines must not both place the mobs.
  stop(waitForRun_);
  waitForRun_ = start(WaitForRun());
}

// Fetches the creature only once a GameManager exists, and places the spawned mobs one physics
// step after that.
engine::Routine PlayerController::WaitForRun() {
  while (!GameManager::Instance) co_await engine::frameEnd();
  _creature = get<Character>();
  if (CameraController::Instance && Hero())
    CameraController::Instance->SetOrthographicSize(playerID(), Hero()->FOV_normal());
  co_await engine::nextPhysicsStep();
  SetSpawnedMobsPositions(true, true);
}

void PlayerController::SetController(bool value) { controlled = value; }

// Negative values count as 0, so the score never falls here. It is kept in tenths: 25 points make
// GetScore return 2.
void PlayerController::AddScore(int value) { score += std::max(0, value); }

void PlayerController::ClearedFloorsSet(int value) {
  if (value >= 0) clearedFloors = value;
}

void PlayerController::ShakeCameraInstance(float time, float strength, bool ignoreControlled) {
  if (CameraController::Instance)
    CameraController::Instance->Shake(playerID(), time, strength, ignoreControlled);
}

// --- Every frame ---

void PlayerController::frame() {
  if (!GameManager::Instance) return;
  // Lets the next animation event strike again. It comes before the check of controlled, because
  // heroes of other players receive such events too.
  skillOncePerUpdate = false;
  if (!controlled) return ChargedSkill();
  if (_creature && !_creature->initialed) {
    Init();
    _creature->Init();
  }
  if (isScreen(States::INVENTORY) || isScreen(States::DEATHSCREEN)) return;
  ReadDirection();
  // While time stands still, stamina, zoom and charging are left alone; Aim makes its own check.
  if (engine::time::scale() > 0) {
    UpdateRun();
    UpdateZoom();
    ChargedSkill();
  }
  // A deactivated target would otherwise keep the hero facing it.
  if (playerTarget && !playerTarget->object().isActiveInHierarchy()) playerTarget = nullptr;
  // A running hero is turned along its path in physicsStep instead.
  if (!run) Aim();
  if (!stealth) ArchSpecial(false);
}

void PlayerController::ReadDirection() {
  const bool isBusy = ChatSystem::IsFocused() || PassiveSkillsUI::isActive();
  // Typing in the chat or choosing perks must not move the hero.
  _direction = isBusy ? Vec2{} : inputOf(playerID()).movementDirection;
}

bool PlayerController::WantsToRun() const {
  const InputTypes type = PlayerInputManager::inputTypeOf(playerID());
  const InputData& in = inputOf(playerID());
  const bool onPanel = RightPanel::Instance && RightPanel::Instance->isRunPressed();
  if (type == InputTypes::ARROWS) return onPanel;
  if (type == InputTypes::STICK && playerID() == 0 && moveStick)
    return moveStick->runsByTilt ? moveStick->isRunning() : onPanel;
  if (type == InputTypes::GAMEPAD && !SettingsManager::inp_gamepadManualSprint()) {
    // Letting go of the stick ends the run: (0.1, 0.15) stops it, while (0.3, 0) lets it go on.
    if (std::abs(_direction.x) < 0.2f && std::abs(_direction.y) < 0.2f) return false;
    const bool toggles =
        in.WasPressed.Btn_LS.triggered() && !in.RT_pressed && isScreen(States::GAME);
    // A click flips the run; otherwise the value left by the previous frame is kept. This works
    // because UpdateRun overwrites run only after this call returns.
    return toggles ? !run : run;
  }
  return in.runButtonPressed && isScreen(States::GAME);
}

// After running out of stamina, the player must release the button before running again.
void PlayerController::UpdateRun() {
  if (!moveStick && PlayerInputManager::inputTypeOf(playerID()) == InputTypes::STICK)
    if (const auto stick = engine::findByName("Movement"))
      moveStick = stick->get<engine::TouchStick>();
  constexpr float leastStamina = 0.5f;
  run = WantsToRun();
  // Example: at 0.5 stamina with the button held, run becomes false and runNeedReset true. When
  // stamina is back at 2 and the button is still held, the flag keeps blocking. On release
  // WantsToRun returns false, which clears the flag, and the next press runs.
  if (_creature->ST > leastStamina && !runNeedReset) return;
  runNeedReset = run;
  run = false;
}

void PlayerController::UpdateZoom() {
  const Ref<Character> hero = Hero();
  if (!CameraController::Instance || !hero) return;
  const bool guards = anim && (anim->getBool("Block") || anim->getBool("WizSpecial"));
  float size = hero->FOV_normal(), rate = 0.12f;
  // Guarding and stealth win over running. Otherwise a run widens the view by 12 percent, so 10
  // becomes 11.2, but only while the hero has a direction to run in.
  if (guards || stealth) {
    size = hero->FOV_mod();
    rate = 0.06f;
  } else if (run && _direction != Vec2{}) {
    size *= 1.12f;
    rate = 0.042f;
  }
  CameraController::Instance->LerpOrthographicSize(playerID(), size, rate);
}

// --- Facing ---

void PlayerController::Aim() {
  const InputTypes type = PlayerInputManager::inputTypeOf(playerID());
  const InputData& in = inputOf(playerID());
  if (AimsByMouse()) return AimByMouse();
  const bool autoLock = PlayerInputManager::autoLockOn(playerID());
  // For a gamepad the inverse setting flips the auto lock: both on means no lock. For other
  // devices it can only add the lock, so both on still locks.
  const bool locksOn = (type != InputTypes::GAMEPAD && autoLock) ||
                       autoLock != PlayerInputManager::inversesLockOn(playerID());
  if (playerTarget && locksOn && !in.RStickActive) return RotateToTarget(true);
  if (engine::time::scale() == 0) return;
  const bool aimsByStick = type == InputTypes::GAMEPAD && in.rotateDirection != Vec2{};
  Rotate(aimsByStick ? in.rotateDirection : _direction);
}

// Only the first player has the mouse. Once there is a target, the mouse keeps control only if the
// auto lock and its inverse setting are equal; otherwise the hero follows the target.
bool PlayerController::AimsByMouse() const {
  return PlayerInputManager::inputTypeOf(playerID()) == InputTypes::PC && playerID() == 0 &&
         engine::time::scale() > 0 && canMove &&
         (!playerTarget || PlayerInputManager::autoLockOn(playerID()) ==
                               PlayerInputManager::inversesLockOn(playerID()));
}

// A creature in the line of attack becomes the target for a while.
void PlayerController::AimByMouse() {
  constexpr float patience = 32, framesPerSecond = 60;
  const std::optional<Vec2> mouse = mouseInWorld();
  // With the pointer outside the picture, both facing and target stay as they are.
  if (!mouse) return;
  GameManager::Instance->mouseWorldPosition = *mouse;
  const Vec2 here = object().position(), aim = *mouse - here;

  // Compared with squared distances, so it is also a limit: a creature 9 units away (81) can be
  // chosen, one 10 units away (100) cannot.
  float best = 99;
  Ref<Creature> found;
  // The ray follows the current facing, not the line to the mouse, since the hero turns only at
  // the end. It reaches as far as the pointer is away.
  const Vec2 ahead = Vec2{1, 0}.turned(object().angle());
  for (const engine::physics::Hit& hit :
       engine::physics::rayAll(here, ahead, aim.length(), targets)) {
    const Ref<Creature> other = hit.collider->get<Creature>();
    if (!other || other->faction == _creature->faction) continue;
    const Vec2 place = other->object().position();
    const float distance = (place - here).squaredLength();
    if (distance >= best || ObstacleToTarget(place, true, false)) continue;
    best = distance;
    found = other;
  }
  if (found) {
    // The old target must lose its mark before it is overwritten, or it would stay marked.
    if (found != playerTarget) mark(playerTarget, false, 0);
    playerTarget = found;
    counterForResetTarget = 0;
    mark(found, true, Creature::CanReceiveTorchSuppress(found) ? _creature->torch : 0);
  } else if (counterForResetTarget >= patience) {
    mark(playerTarget, false, 0);
    playerTarget = nullptr;
  } else {
    // Counts in sixtieths of a second whatever the frame rate, so a target is given up after about
    // 32 / 60 = 0.53 seconds outside the line of attack.
    counterForResetTarget += framesPerSecond * engine::time::delta();
  }
  Rotate(aim.unit());
}

// --- Every physics step ---

void PlayerController::physicsStep() {
  if (!controlled || engine::time::scale() == 0 || !GameManager::Instance) return;
  // On other screens an empty move replaces the last direction, and companions are not ticked
  // either.
  if (!isScreen(States::GAME)) return Move({});
  ReadDirection();
  Move(_direction);
  if (run) {
    Rotate(_direction);
  } else if (engine::time::nowSeconds() > nextRotate &&
             PlayerInputManager::autoLockOn(playerID())) {
    RotateToTarget(false);
    // The automatic turn to the target happens at most twice a second.
    nextRotate = engine::time::nowSeconds() + 0.5f;
  }
  KeepTarget();
  TickCompanions(Pets);
  TickCompanions(SpawnedMobs);
  // Everything below this line runs about once a second.
  if (engine::time::nowSeconds() <= nextStablePos) return;
  CheckStablePosition();
  nextStablePos = engine::time::nowSeconds() + 1;
  endChatting(*this);
}

void PlayerController::KeepTarget() {
  const GameManager& game = *GameManager::Instance;
  const float reach = slots::lockRange(*this);
  // Squared, like the distance below. A reach of 5 gives 32.5, or about 5.7 units; the boss arena
  // factor raises it to 45.5, or about 6.7 units.
  float range = reach * reach * 1.3f;
  if (game.BossArena && game.BossArenaViewDistanceMod) range *= 1.4f;
  const bool isNear =
      playerTarget && playerTarget->object().isActiveInHierarchy() &&
      Vec2(playerTarget->object().position() - object().position()).squaredLength() <= range;
  if (!isNear) UpdTarget({});
}

void PlayerController::TickCompanions(const std::vector<Ref<engine::SceneObject>>& companions) {
  const std::vector<Ref<engine::SceneObject>> all = companions;  // a copy: the list may change
  for (const Ref<engine::SceneObject>& one : all) {
    // An empty entry means the list is out of date: it is refreshed, and the remaining companions
    // wait for the next step.
    if (!one) return UpdateSpawnedMobsList();
    if (const auto ai = one->get<AIController>()) ai->FixedUpdateTick();
    // The tick of the AI may have removed the object, so it is checked again.
    if (!one) continue;
    if (const auto creature = one->get<Creature>()) creature->FixedUpdateTick();
  }
}
