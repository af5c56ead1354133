// Part of UO_ActivatedCrystal: its states and their colours.
#include "engine/animation/tween.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/dungeon/places/crystal_puzzle.h"
#include "game/foundation/show.h"

COMPONENT(UO_ActivatedCrystal, color_normal, color_activated, color_fail, sr_bg, sr_top, sr_crystal,
          sr_light, sflight, template_onAttack, template_onBreak, sfx_onAttack, sfx_onDestroy,
          currentState, _wasFailed)

namespace tween = engine::tween;
using engine::Clock;
using engine::Colour;

namespace {

// Opacity of the glow and the light in each blend, whatever alpha the target colour has.
constexpr float glowAlpha = 0.15f;
constexpr double effectSeconds = 5;

}  // namespace

void UO_ActivatedCrystal::Initialize() {
  if (sflight->colour.a > 0) color_normal = sflight->colour;  // chosen by the map's author
  sr_crystal->colour = color_normal;
  sr_light->colour = color_normal.withAlpha(glowAlpha);
  sflight->colour = color_normal;
}

// Being broken is not read from currentState but from the crystal sprite's object, which
// DeactivateCrystal switches off.
bool UO_ActivatedCrystal::IsActivate() const { return sr_crystal->object().isActive(); }

void UO_ActivatedCrystal::OnUse() {
  if (!IsActivate()) return;
  if (const auto puzzle = engine::findFirst<LM_Puzzle_CrystalMatching>()) puzzle->share();
  ShakeCrystal(0.08f);
  tween::punchScale(&sr_light->object(), {0.3f, 0.3f}, 0.15f).clock(Clock::Game);
  const auto ask = onActivate;  // a copy, because the call may clear `onActivate`
  const ActivateState state = ask ? ask(this) : ActivateState::normal;
  // A normal or unchanged answer leaves colours and sounds alone. Since SetState turns failed back
  // into normal, a second failure in a row still gets through and shows red again.
  if (state == ActivateState::normal || state == currentState) return;
  SetState(state);
  if (state == ActivateState::success) return;
  show::effect(template_onAttack, object().position(), effectSeconds);
  show::soundInView(object().position(), sfx_onAttack);
}

// Both other figures grow with the time: the 0.08 from OnUse gives 0.24 and 32.
void UO_ActivatedCrystal::ShakeCrystal(float time) {
  tween::shakePosition(&sr_crystal->object(), time, 3 * time, engine::toIntTowardZero(time * 400))
      .clock(Clock::Game);
}

void UO_ActivatedCrystal::SetState(ActivateState state) {
  currentState = state;
  // Two blends at once would both write the same colours, so the old one ends first. On success no
  // new one starts.
  stop(tempRoutine);
  switch (state) {
    case ActivateState::normal:
      tempRoutine = start(ChangeColor(color_normal, color_normal, 0));
      break;
    case ActivateState::activatedAndWait:
      tempRoutine = start(ChangeColor(color_activated, {1, 1, 1, 1}, 0.5f));
      break;
    case ActivateState::failed:
      tempRoutine = start(ChangeColor(color_fail, color_normal, 1));
      // The crystal counts as normal at once, while the blend to red and back is still running.
      currentState = ActivateState::normal;
      break;
    case ActivateState::success:
      DeactivateCrystal();
  }
}

// For activatedAndWait this takes about 1.1 seconds: 0.3 to the colour, 0.5 of waiting, 0.3 to
// white. Equal colours need just one blend.
engine::Routine UO_ActivatedCrystal::ChangeColor(Colour start, Colour finish, float delay) {
  co_await blendTo(start);
  if (start == finish) co_return;
  co_await engine::seconds(delay);
  co_await blendTo(finish);
}

engine::Routine UO_ActivatedCrystal::blendTo(Colour colour) {
  const double began = engine::time::now();
  for (float share = 0; share < 1;) {
    co_await engine::frameEnd();
    share = float(engine::time::now() - began) / 0.3f;
    // Blends from the present colour, not from the first one, so the change runs ahead of a linear
    // one. After 0.15 seconds the share is 0.5, and half of what is still left is covered in that
    // frame.
    sr_crystal->colour = lerp(sr_crystal->colour, colour, share);
    sflight->colour = sr_light->colour = lerp(sr_light->colour, colour.withAlpha(glowAlpha), share);
  }
}

// Changes only the look; currentState stays as it is. Each of the three tweens draws its own
// length.
void UO_ActivatedCrystal::TryDoRed() {
  if (!IsActivate()) return;
  const auto seconds = [] { return engine::cosmeticRandom().range(0.5f, 1.f); };
  tween::colour(sr_crystal, color_fail, seconds()).clock(Clock::Game);
  tween::scale(&sr_light->object(), {1.3f, 1.3f}, seconds()).clock(Clock::Game);
  tween::colour(sr_light, color_fail.withAlpha(0.2f), seconds()).clock(Clock::Game);
}

// Doesn't set currentState or stop a blend; SetState has done both before it calls this.
void UO_ActivatedCrystal::DeactivateCrystal() {
  show::effect(template_onBreak, object().position(), effectSeconds);
  sr_bg->colour = sr_top->colour = {1, 1, 1, 0.5f};
  sr_crystal->object().setActive(false);
  if (const auto circle = get<engine::CircleCollider>()) circle->setEnabled(false);
  show::soundInView(object().position(), {sfx_onDestroy});
}
