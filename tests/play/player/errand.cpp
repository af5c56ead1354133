// Player: what the scenario of a map asks for.
#include "engine/physics/path.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/input/player_input_manager.h"
#include "game/scenario/runtime/menus.h"
#include "tests/play/player/player.h"
#include "tests/visitor.h"

using engine::Vec2;

bool Player::runErrand() {
  const auto next = errand ? errand() : std::nullopt;
  if (!next) return false;
  // A used object is approached from below: for one at (4, 3) he heads for (4, 2.35).
  const Vec2 place = next->at - Vec2{0, next->uses ? 0.65f : 0};
  // When no path leads there, a door comes first. If openDoor() has nothing to do, the errand goes
  // on anyway.
  if (!engine::PathGrid::Instance->connected(here_, place) && openDoor()) return true;
  const float apart = distance(here_, next->at);
  const auto offered = PlayerInputManager::Instance->offers.at(std::size_t(seat_)).thing();
  // The use key acts on whatever is on offer, so a thing more than 0.5 from the goal must not
  // count.
  const bool isOffered = offered && distance(next->at, Vec2(offered->object().position())) < 0.5f;
  if (next->uses && !isOffered && apart < 1.3f) {  // paths end in front of solid objects
    doing_ = "stepping up to a thing";
    walkAlong(next->at - here_);
    return true;
  }
  if (apart > (next->uses ? 1.3f : 0.3f)) {
    walkTo(place, "on an errand");
    return true;
  }
  doing_ = next->uses ? "using a thing" : "waiting there";
  stand();
  // play() gets here only on multiples of six frames, and its next look releases the key, so these
  // are separate presses.
  if (next->uses && frames_ % 60 == 0) hands_.tap(Hands::Deed::Use);
  return true;
}

bool Player::answerMenu() {
  const auto menu = QD_ScenarioCustomMenuController::Instance;
  if (!choice || !menu || !menu->IsOpen()) return false;
  doing_ = "choosing from a menu";
  hands_.letGo();
  if (frames_ % 60 != 0) return true;
  // If no control is found, nothing is clicked, and the next try comes 60 frames later.
  if (const auto button = Visitor::find(choice()))
    hands_.click(button->get<engine::RectTransform>()->onScreen().centre());
  return true;
}
