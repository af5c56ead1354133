/*
 * Shifts scenery according to the camera position. ParallaxEffect stores a rest position, in the
 * world or relative to an anchor, and late in the frame moves its object towards that position
 * plus a share of the camera's distance. It also remembers where it last put the object: a
 * difference found in the next frame counts as a move by other code and changes the rest position.
 * Enabling must therefore set up this memory before lateFrame runs. LimitedParallax is simpler and
 * offsets a list of children from the positions they had at the start.
 */
#include "game/foundation/scenery/parallax_effect.h"

#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/ui/kit/display.h"

COMPONENT(ParallaxEffect, _parentTransform, _parallaxX, _parallaxY, _clampOffset, _maxOffsetX,
          _maxOffsetY, _smoothSpeed, _debugDraw, _debugLog, _debugLogInterval, _debugLabels,
          ReinitializeAnchors)
COMPONENT(LimitedParallax, parallaxRadius, baseParallaxStrength, heightInfluence, heightEffectCurve,
          childSprites)

using engine::Vec2;
using engine::Vec3;

namespace {

bool IsFinite(Vec3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }
Vec3 WithZ(Vec2 v, float z) { return {v.x, v.y, z}; }
// The bound is a squared length, so moves up to 0.001 count as rounding noise and do not disturb
// the rest position.
bool isNoticeable(Vec3 move) { return IsFinite(move) && move.squaredLength() > 0.000001f; }

// Depth is carried as a plain difference, apart from the anchor's transform: an anchor at z 2 and
// a local z of 1 give 3. toLocal is the inverse.
Vec3 toWorld(const engine::SceneObject& anchor, Vec3 local) {
  return WithZ(anchor.pointToWorld(local), anchor.position().z + local.z);
}

Vec3 toLocal(const engine::SceneObject& anchor, Vec3 world) {
  return WithZ(anchor.pointToLocal(world), world.z - anchor.position().z);
}

std::string text(Vec2 v) { return fmt::format("({:.2f}, {:.2f})", v.x, v.y); }
std::string text(Vec3 v) { return fmt::format("({:.2f}, {:.2f}, {:.2f})", v.x, v.y, v.z); }

}  // namespace

void ParallaxEffect::enabled() { InitializeFromCurrentTransform(); }

// Takes the present position as the position of rest, including any parallax offset it contains at
// that moment.
void ParallaxEffect::InitializeFromCurrentTransform() {
  _lastAppliedPosition = object().position();
  // True for a direct child of the anchor. It is determined just here, so a change of parent needs
  // ReinitializeAnchors.
  _isChildOfAnchor = UsesParentAnchor() && object().parent() == _parentTransform;
  if (UsesParentAnchor()) {
    _startLocalPosition = toLocal(*_parentTransform, _lastAppliedPosition);
    _lastAppliedLocalPosition = _isChildOfAnchor ? object().localPosition() : _startLocalPosition;
  } else {
    _startWorldPosition = _lastAppliedPosition;
    _zPosition = _lastAppliedPosition.z;
  }
  _debug = {};
}

void ParallaxEffect::ReinitializeAnchors() {
  InitializeFromCurrentTransform();
  engine::log::info(
      "[ParallaxEffect] " + object().name + ": anchors re-initialized from current transform.",
      this);
}

Vec3 ParallaxEffect::GetRestWorldPosition() const {
  return UsesParentAnchor() ? toWorld(*_parentTransform, _startLocalPosition)
                            : WithZ(_startWorldPosition, _zPosition);
}

// The limits must not be negative, since std::clamp needs its lower bound to be at most the upper
// one.
Vec2 ParallaxEffect::ApplyClamp(Vec2 offset) const {
  if (!_clampOffset) return offset;
  return {std::clamp(offset.x, -_maxOffsetX, _maxOffsetX),
          std::clamp(offset.y, -_maxOffsetY, _maxOffsetY)};
}

Vec3 ParallaxEffect::SmoothTowards(Vec3 current, Vec3 target) const {
  // A target that is not finite would spoil the object's position and, through the remembered one,
  // later frames too.
  if (!IsFinite(target)) return current;
  if (_smoothSpeed <= 0) return target;
  // Covers a share of the remaining distance that depends on the elapsed time, so the pace does
  // not vary with the frame rate: at speed 8 and 1/60 s it is about 12.5%.
  const Vec3 next =
      engine::lerp(current, target, 1 - std::exp(-_smoothSpeed * engine::time::delta()));
  return IsFinite(next) ? next : current;
}

std::optional<Vec2> ParallaxEffect::TryGetCameraPosition() {
  engine::Ref<engine::CameraView> camera;
  if (CameraController::Instance) camera = CameraController::Instance->cam();
  // Serves when the controller is missing or has no camera of its own.
  if (!camera) camera = engine::CameraView::main();
  if (!camera) return {};
  return Vec2(camera->object().position());
}

void ParallaxEffect::lateFrame() {
  const auto run = GameManager::Instance;
  // The remembered positions stay as they are during a pause, so a move made meanwhile is taken up
  // as an external one afterwards.
  if (!CameraController::Instance || !run || engine::time::scale() == 0 ||
      run->screenState == GameManager::ScreenStates::DEATHSCREEN)
    return;
  const auto camera = TryGetCameraPosition();
  if (!camera) return;

  ParallaxDebugSnapshot frame;
  frame.cameraCurrent = *camera;
  // This is the rest position before an external move of this frame is absorbed; the functions
  // called below update it.
  frame.anchorWorldPosition = GetRestWorldPosition();
  frame.cameraRelativeToAnchor = *camera - Vec2(frame.anchorWorldPosition);
  // With a factor of 0.05, a camera 4 units away gives 0.2, which a limit of 0.15 then cuts to
  // 0.15.
  frame.offsetRaw = frame.cameraRelativeToAnchor * Vec2{_parallaxX, _parallaxY};
  frame.offsetApplied = ApplyClamp(frame.offsetRaw);
  if (UsesParentAnchor()) {
    // The offset is in world axes. Turning it back by the anchor's angle keeps the shift along
    // those axes when the anchor is rotated.
    frame.offsetLocal = frame.offsetApplied.turned(-_parentTransform->angle());
    _isChildOfAnchor ? moveAsChild(frame) : moveBesideAnchor(frame);
  } else {
    moveInWorld(frame);
  }
  if (_debugDraw || _debugLog) UpdateDebugSnapshot(frame);
}

void ParallaxEffect::moveTowards(Vec3 target) {
  // Starts from the actual position, not the remembered one, so that a move by other code is not
  // undone.
  _lastAppliedPosition = SmoothTowards(object().position(), target);
  object().position(_lastAppliedPosition);
}

void ParallaxEffect::moveInWorld(ParallaxDebugSnapshot& frame) {
  // Adding the difference keeps the parallax offset out of the rest position: with rest 10 and
  // last applied 10.1, a jump to 12.1 is a move of 2 and makes the rest 12.
  frame.externalDelta = object().position() - _lastAppliedPosition;
  if (isNoticeable(frame.externalDelta)) {
    _startWorldPosition += frame.externalDelta;
    _zPosition = object().position().z;
  }
  frame.targetWorldPosition = GetRestWorldPosition() + Vec3(frame.offsetApplied);
  moveTowards(frame.targetWorldPosition);
}

void ParallaxEffect::moveAsChild(ParallaxDebugSnapshot& frame) {
  // Compared in local space, so that movement of the anchor, which carries its child along, is not
  // mistaken for an external move.
  frame.externalDelta = object().localPosition() - _lastAppliedLocalPosition;
  if (isNoticeable(frame.externalDelta)) _startLocalPosition += frame.externalDelta;
  const Vec3 target = _startLocalPosition + frame.offsetLocal;
  frame.targetWorldPosition = toWorld(*_parentTransform, target);
  _lastAppliedLocalPosition = SmoothTowards(object().localPosition(), target);
  object().localPosition(_lastAppliedLocalPosition);
}

void ParallaxEffect::moveBesideAnchor(ParallaxDebugSnapshot& frame) {
  frame.externalDelta = object().position() - _lastAppliedPosition;
  // The object is no child here, so a moving anchor just changes the target, which the object
  // follows smoothly. After an external move the rest is derived from the actual position less the
  // current offset; its depth relative to the anchor is kept.
  if (isNoticeable(frame.externalDelta))
    _startLocalPosition = WithZ(toLocal(*_parentTransform, object().position()) - frame.offsetLocal,
                                _startLocalPosition.z);
  frame.targetWorldPosition = toWorld(*_parentTransform, _startLocalPosition + frame.offsetLocal);
  moveTowards(frame.targetWorldPosition);
}

// Must run after the move, because it reads the object's resulting position.
void ParallaxEffect::UpdateDebugSnapshot(const ParallaxDebugSnapshot& frame) {
  const Vec3 here = object().position();
  const auto isAt = [&](float offset, float limit) {
    return _clampOffset && engine::almostEqual(offset, limit);
  };
  _debug = frame;
  _debug.valid = true;
  _debug.usesParentAnchor = UsesParentAnchor();
  _debug.isChildOfAnchor = _isChildOfAnchor;
  _debug.clampAtXMin = isAt(frame.offsetApplied.x, -_maxOffsetX);
  _debug.clampAtXMax = isAt(frame.offsetApplied.x, _maxOffsetX);
  _debug.clampAtYMin = isAt(frame.offsetApplied.y, -_maxOffsetY);
  _debug.clampAtYMax = isAt(frame.offsetApplied.y, _maxOffsetY);
  // Read again, so it includes an external move of this frame, unlike anchorWorldPosition. The
  // positions get the object's depth to lie in one plane.
  _debug.restWorldPosition = WithZ(GetRestWorldPosition(), here.z);
  _debug.anchorWorldPosition.z = _debug.targetWorldPosition.z = here.z;
  _debug.currentWorldPosition = here;
  if (UsesParentAnchor()) _debug.parentWorldPosition = WithZ(_parentTransform->position(), here.z);
  _debug.startLocalPosition = _startLocalPosition;
  // Uses the target from frame, whose depth was not overwritten, so a lag in z still shows.
  _debug.lagFromTarget = here - frame.targetWorldPosition;

  if (!_debugLog || engine::time::unscaledNow() < _nextDebugLogTime) return;
  _nextDebugLogTime = engine::time::unscaledNow() + _debugLogInterval;
  LogDebugSnapshot();
}

void ParallaxEffect::LogDebugSnapshot() const {
  const ParallaxDebugSnapshot& d = _debug;
  const char* anchored = d.isChildOfAnchor ? "parent/local (child)" : "parent/local (ref)";
  const bool isClamped = d.clampAtXMin || d.clampAtXMax || d.clampAtYMin || d.clampAtYMax;
  std::string lines = "[ParallaxEffect] " + object().name;
  lines += fmt::format("\n  mode: {}\n", d.usesParentAnchor ? anchored : "world");
  lines += fmt::format("  camera: current={0} relToAnchor={1}\n", text(d.cameraCurrent),
                       text(d.cameraRelativeToAnchor));
  lines += fmt::format("  offset: raw={0} applied={1}{2}\n", text(d.offsetRaw),
                       text(d.offsetApplied), isClamped ? " CLAMPED" : "");
  lines += fmt::format("  externalDelta: {0} (local start={1})\n", text(d.externalDelta),
                       text(d.startLocalPosition));
  lines += fmt::format("  positions: anchor/rest={0} target={1} current={2}\n",
                       text(d.restWorldPosition), text(d.targetWorldPosition),
                       text(d.currentWorldPosition));
  lines += fmt::format("  parent={0} lagFromTarget={1}", text(d.parentWorldPosition),
                       text(d.lagFromTarget));
  engine::log::info(lines, this);
}

void LimitedParallax::started() {
  // Empty children get an entry too, so that both lists share their indices. childSprites must not
  // grow afterwards, as frame reads the stored positions by index.
  for (const auto& child : childSprites)
    childInitialPositions.push_back(child ? child->localPosition() : engine::Vec3());
  if (heightEffectCurve.keys.empty()) heightEffectCurve.keys = {{0, 0}, {0.5f, 0.5f}, {1, 1}};
}

void LimitedParallax::frame() {
  if (!CameraController::Instance) return;
  const Vec2 middle = CameraController::Instance->GetMidPosition();
  if (std::isnan(middle.x) || std::isnan(middle.y)) return;
  Vec2 offset = object().pointToLocal(middle);
  // Shortens the offset to the radius but keeps its direction.
  if (offset.length() > parallaxRadius) offset = offset.unit() * parallaxRadius;
  for (std::size_t i = 0; i < childSprites.size(); ++i) {
    if (!display::isShown(childSprites[i])) continue;
    // The input stays below 1: four children use 0, 0.25, 0.5 and 0.75. If the curve returns its
    // input, the default factors run from 0.1 to 0.25.
    const float height = heightEffectCurve.at(float(i) / float(childSprites.size()));
    const Vec2 shift = offset * (baseParallaxStrength + height * heightInfluence);
    // Measured from the initial position, so shifts do not add up over frames. The minus moves the
    // children against the camera's offset.
    childSprites[i]->localPosition(childInitialPositions[i] - engine::Vec3(shift));
  }
}
