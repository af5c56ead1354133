#include "game/net/blood_net_controller.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/furnishing/sprite_variants.h"
#include "game/dungeon/traps/zones.h"
#include "game/foundation/lists.h"

COMPONENT(BloodNetController)

using engine::Ref;

Ref<engine::Sprite> BloodNetController::SR() {
  if (!_sr) _sr = object().getInChildren<engine::Sprite>();
  return _sr;
}

Ref<PoisonTrigger> BloodNetController::PT() {
  if (!_pt) _pt = get<PoisonTrigger>();
  return _pt;
}

Ref<RandomSprite> BloodNetController::RS() {
  if (!_rs) _rs = get<RandomSprite>();
  return _rs;
}

void BloodNetController::Attached() {
  const Ref<engine::SceneObject> puddle(&object());
  if (const auto pool = BloodManager::Instance; pool && !contains(pool->bloodsPool, puddle))
    pool->bloodsPool.push_back(puddle);
  state().changed("UsePoison").add(this, [this](int) { ApplyBloodState_Poison(); });
  state().changed("RandomIndex").add(this, [this](int) { ApplyBloodState_RandomSprite(); });
  if (!isOwner()) return;
  if (PT()) state().UsePoison(PT()->UsePoisoning);
  if (RS()) state().RandomIndex(RS()->randomIndexCache);
}

void BloodNetController::ApplyBloodState_RandomSprite() {
  if (!isAttached() || !RS() || !SR()) return;
  const int index = state().RandomIndex();
  if (index >= 0 && index < int(RS()->spriteList.size()))
    SR()->picture = RS()->spriteList[std::size_t(index)];
}

void BloodNetController::ApplyBloodState_Poison() {
  if (!isAttached()) return;
  engine::Random& random = engine::cosmeticRandom();
  const float pale = random.range(0.f, 0.5f), tint = random.range(0.f, 0.2f);
  const bool poison = state().UsePoison();
  if (SR())
    SR()->colour =
        poison ? engine::Colour{tint, 1 - pale, tint, random.range(0.75f, 1.f)}
               : engine::Colour{1 - tint, 0.3f - tint, 0.3f - tint, random.range(0.6f, 1.f)};
  if (PT()) PT()->UsePoisoning = poison;
}

namespace {

engine::Routine switchOffAfter(Ref<engine::SceneObject> puddle, float time) {
  co_await engine::seconds(time);
  puddle->setActive(false);
}

}  // namespace

void BloodNetController::DisableAfter(float time) {
  stop(switchOff);
  driesAt_ = engine::time::nowSeconds() + time;
  if (time <= 0) return object().setActive(false);
  switchOff = start(switchOffAfter(&object(), time));
}

float BloodNetController::timeLeft() const {
  return object().isActive() ? std::max(float(driesAt_ - engine::time::nowSeconds()), 0.f) : 0;
}

void BloodNetController::SendRandomIndex(int index) {
  if (isOwner()) state().RandomIndex(index);
}
