/*
 * Plays the tutorial with mouse, gamepad or touch, guided by the state of its script. playUntil()
 * runs the frames and calls act() in every sixth, which does the first thing that applies: read a
 * window, handle the bag, take the stairs once the class is chosen, fight, or go on to the next
 * goal. A step that returns true has used up the turn, even if it only waits. walk(), strike() and
 * run() hide whether fingers on the screen or other hands do the work.
 */
#include "tests/play/runs/recruit.h"

#include "engine/input/devices.h"
#include "engine/physics/path.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/rect_transform.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/places/tutorial_new.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/ui/hud/arrow_to_target.h"

using engine::PathGrid;
using engine::Ref;
using engine::Vec2;
using With = Visitor::With;
namespace fake = engine::input::fake;

namespace {

Ref<LocationManager_TutorialLight> script() {
  return engine::as<LocationManager_TutorialLight>(ScriptManager::Instance);
}

Vec2 placeOf(const engine::SceneObject& object) { return object.position(); }

Vec2 centreOf(const char* button) {
  const auto place = Visitor::find(button);
  return place ? place->get<engine::RectTransform>()->onScreen().centre() : Vec2{};
}

}  // namespace

Recruit::Recruit(With device)
    : device_(device),
      visitor_(device),
      hands_(device == With::Gamepad ? engine::input::gamepads().back().id : -1) {}

Recruit::States Recruit::state() { return script() ? script()->state : States::_default; }

// Being past the goal also counts; without the tutorial's script the state is _default, which
// never does.
bool Recruit::reach(States goal) {
  return playUntil([goal] { return state() != States::_default && state() >= goal; });
}

bool Recruit::playUntil(const std::function<bool()>& done, double minutes) {
  // The count goes on through all calls, so each call gets its own share: 2 minutes are 7200 more
  // frames.
  for (const long last = frames_ + long(minutes * 3600); frames_ < last; ++frames_) {
    if (done()) {
      letGo();
      return true;
    }
    // The 30 and 60 used in the steps are multiples of 6, so they fall on a turn: every fifth or
    // tenth one.
    if (frames_ % 6 == 0) act();
    engine::Game::current()->frame();
  }
  return false;
}

void Recruit::act() {
  hands_.endTaps();
  const auto run = GameManager::Instance;
  if (!run || !Fading::GameStarted() || !run->Player_Mine() || !script()) return;
  here_ = placeOf(run->Player_Mine()->object());
  if (read() || handleBag()) return;
  if (hasChosen_) {  // impatient, so he steps on the stairs again
    if (const auto stairs = engine::findFirst<UO_Stairs>()) stairs->OnUse();
    return;
  }
  if (!fight()) goOn();
}

bool Recruit::read() {
  if (PassiveSkillsUI::isActive()) {
    doing = "choosing a class";
    letGo();
    if (!PassiveSkillsUI::Instance->_isShowed || frames_ % 30 != 0) return true;
    hasChosen_ = true;
    if (device_ == With::Gamepad)
      visitor_.press("a");
    else
      visitor_.use(device_ == With::Mouse ? "card3/btn_activateSkill" : "card1/btn_activateSkill");
    return true;
  }
  const auto& box = script()->tutorial;
  if (box->showed && box->canClose) {
    doing = "reading";
    letGo();
    if (frames_ % 60 != 0) return true;
    if (device_ == With::Touch)
      visitor_.use("messageRight/words");
    else
      hands_.tap(Hands::Deed::Use);
    return true;
  }
  if (!DialogueSystem::isOpen()) return false;
  doing = "talking";
  letGo();
  const auto& answers = DialogueSystem::Instance->currentButtons;
  if (answers.empty() || frames_ % 60 != 0) return true;
  device_ == With::Gamepad ? hands_.tap(Hands::Deed::Use) : visitor_.use("speech_answer");
  return true;
}

bool Recruit::handleBag() {
  const bool isOpen = GameManager::Instance->screenState == GameManager::ScreenStates::INVENTORY;
  if (state() == States::EquipAxeShowInventory && !isOpen) {
    doing = "opening the bag";
    letGo();
    if (device_ == With::Touch)
      visitor_.use("openBag");
    else
      visitor_.press(device_ == With::Mouse ? "Tab" : "back");
    return true;
  }
  // An open bag blocks all later steps, also in states where there is nothing to take.
  if (!isOpen) return false;
  doing = "taking the axe";
  if (state() != States::EquipAxeEquip) return true;
  device_ == With::Gamepad ? visitor_.press("a") : visitor_.use("butEquip");
  return true;
}

bool Recruit::fight() {
  Ref<Mob> foe;
  for (const Ref<Mob>& mob : engine::findAll<Mob>())
    if (mob->alive && mob->faction == c::Factions::Monster &&
        (mob != script()->Dummy || state() == States::FightLightStrike) &&
        PathGrid::Instance->connected(here_, placeOf(mob->object())) &&
        (!foe || distance(here_, placeOf(mob->object())) < distance(here_, placeOf(foe->object()))))
      foe = mob;
  engine::SceneObject* target = foe ? &foe->object() : nullptr;
  const auto& chest = script()->chestWithShield;
  // The chest is struck only while no foe is within 3, so a monster close by goes first.
  if (state() == States::KillThemAll2 && chest && (!foe || distance(here_, placeOf(*target)) > 3))
    target = &chest->object();
  if (!target || distance(here_, placeOf(*target)) > 9) return false;
  doing = "fighting " + target->name;
  const Vec2 at = placeOf(*target);
  const bool isNear = distance(here_, at) < 1.1f;
  // On touch, the attack has no aim, so a short step towards the target every 60 frames has to
  // turn him to it.
  isNear ? walk(device_ == With::Touch && frames_ % 60 == 0 ? at - here_ : Vec2{}) : walkTo(at);
  // Held in the turns at 0, 6 and 12 of 30 frames and let go at 18 and 24, so each half second
  // brings a new press.
  strike(at, isNear && frames_ % 30 < 18);
  return true;
}

void Recruit::goOn() {
  strike(here_, false);
  const auto& lesson = *script();
  // The arrow's target comes first, then the dropped axe while it is to be taken, and the mentor
  // if there is neither.
  engine::SceneObject* goal = lesson.arrow->target.get();
  if (!goal && state() == States::GiveAxe) goal = lesson.AxeDrop.get();
  if (!goal) goal = &lesson.Mentor->object();
  doing = "going to " + goal->name;
  run(lesson.canMeRun || lesson.RunTutorial);
  walkTo(placeOf(*goal));
  if (distance(here_, placeOf(*goal)) > 1.3f || frames_ % 30 != 0) return;
  if (device_ != With::Touch)
    hands_.tap(Hands::Deed::Use);
  else if (Visitor::find("btn_useObject"))
    visitor_.use("btn_useObject");
}

void Recruit::walkTo(Vec2 goal) {
  // Points nearer than 0.3 count as passed, but the last one is kept. An empty path leads straight
  // to the goal.
  auto path = PathGrid::Instance->find(here_, goal);
  while (path.size() > 1 && distance(here_, path[0]) < 0.3f) path.erase(path.begin());
  walk((path.empty() ? goal : path[0]) - here_);
}

void Recruit::walk(Vec2 direction) {
  if (device_ != With::Touch) return hands_.walk(direction);
  const bool rests = direction == Vec2{};
  // The thumb first lands on the ring's centre and only in the next turn moves 70 away from it;
  // the centre is kept until the thumb lifts.
  if (!thumbIsDown_ && !rests) stick_ = centreOf("Movement/ring");
  fake::touch(5, thumbIsDown_ && !rests ? stick_ + direction.unit() * 70 : stick_, !rests);
  thumbIsDown_ = !rests;
}

void Recruit::strike(Vec2 at, bool down) {
  if (device_ == With::Touch) return fake::touch(6, centreOf("touchButtons/attack"), down);
  hands_.aim(here_, at);
  hands_.hold(Hands::Deed::Attack, down);
}

void Recruit::run(bool down) {
  if (device_ == With::Touch) return fake::touch(7, centreOf("runPanel"), down);
  hands_.hold(Hands::Deed::Run, down);
}

void Recruit::letGo() {
  hands_.letGo();
  if (device_ == With::Gamepad) hands_.aim({}, {});
  if (device_ != With::Touch) return;
  for (const int finger : {5, 6, 7}) fake::touch(finger, {}, false);
  // Otherwise the next walk would start away from the centre, without first landing on the ring.
  thumbIsDown_ = false;
}
