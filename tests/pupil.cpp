/*
 * Gets through tutorials by repeating one cycle: run the game for half a second, see whether a
 * dialogue or spotlight is active, and make one input for it. An active dialogue is answered
 * before a spotlight. Both are looked up anew at each use.
 */
#include "tests/pupil.h"

#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "game/camp/people/dialogue_view.h"
#include "game/flow/tutorials/tutorial_mask.h"

using With = Visitor::With;

namespace {

engine::Ref<VisualNovel_DialogueSystem> talk() {
  return engine::findFirst<VisualNovel_DialogueSystem>();
}

engine::Ref<TutorialMask_138> spotlight() { return engine::findFirst<TutorialMask_138>(); }

engine::Vec2 middleOf(const engine::Component& part) {
  return part.get<engine::RectTransform>()->onScreen().centre();
}

}  // namespace

bool Pupil::learn() {
  engine::Game& game = *engine::Game::current();
  const std::string place = engine::scenes::active()->name();
  // Counts steps in a row without a request; a single request sets it back to 0. Four steps of 0.5
  // seconds make the two seconds, and 360 make the three minutes.
  int quiet = 0;
  for (int i = 0; i < 360 && quiet < 4; ++i) {
    game.run(0.5);
    if (engine::scenes::active()->name() != place) return true;
    quiet = isAsked() ? 0 : quiet + 1;
    if (quiet == 0) answer();
  }
  return quiet == 4;
}

bool Pupil::isAsked() const {
  return (talk() && talk()->IsActive()) || (spotlight() && spotlight()->IsActive);
}

void Pupil::answer() {
  if (look) look();
  // look is the caller's code and may change what is on screen, so the request is checked again.
  if (!isAsked()) return;
  const auto view = talk();
  if (view && view->IsActive()) {
    const auto answers = view->rect_answersRoot->object().getAllInChildren<engine::Button>();
    if (device_ == With::Gamepad) return hand_.press("a");
    return hand_.point(answers.empty() ? middleOf(*view->img_textBG) : middleOf(*answers.front()));
  }
  // With a gamepad, what the spotlight shows is either selected, or the tutorial names its button.
  const auto selected = engine::selection::get();
  // No dialogue is active here, so isAsked was true because of the spotlight, which therefore
  // exists.
  const engine::Rect hole = spotlight()->GetMask()->get<engine::RectTransform>()->onScreen();
  const auto rect = selected ? selected->get<engine::RectTransform>() : nullptr;
  const bool isLit = rect && hole.contains(rect->onScreen().centre());
  if (device_ == With::Gamepad) return hand_.press(isLit ? "a" : "x");
  hand_.point(isLit ? rect->onScreen().centre() : hole.centre());
}
