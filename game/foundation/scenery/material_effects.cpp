/*
 * Small components that feed changing values to materials and cameras. The material ones write a
 * shader number or colour each frame, from real or game time. The camera ones act on their own
 * object: one keeps a brightness effect up to date, the other clears the picture for a single
 * frame.
 */
#include "game/foundation/scenery/material_effects.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"

COMPONENT(ShaderUnscaledTime, myMaterial)
COMPONENT(EngeGlowUnscaledTime, _material)
COMPONENT(UVscroll, materialId, scrollSpeedX, scrollSpeedY, rend)
COMPONENT(ShockwaveEffect, shockwaveMaterial, radius)
COMPONENT(Brightness, brightness)
COMPONENT(AutoClearRT)

static void setUnscaledTime(const engine::Ref<engine::Material>& material) {
  if (material) material->number("_UnscaledTime", float(engine::time::unscaledNow()));
}

void ShaderUnscaledTime::frame() { setUnscaledTime(myMaterial); }

// Needs an Image on the object; its material is read again at each enabling.
void EngeGlowUnscaledTime::CacheMaterioal() { _material = get<engine::Image>()->material; }

void EngeGlowUnscaledTime::frame() { setUnscaledTime(_material); }

void UVscroll::started() { rend = get<engine::Renderer>(); }

void UVscroll::frame() {
  if (!rend || materialId != 0) return;
  const float now = engine::time::nowSeconds();
  // Computed from absolute time, not added up: at speed 0.5 the offset is 1.5 after 3 seconds.
  rend->ownMaterial().colour("_MainTex", {now * scrollSpeedX, now * scrollSpeedY, 0, 0});
}

void ShockwaveEffect::frame() {
  radius += engine::time::delta();
  if (radius > 1) radius = 0;
  if (shockwaveMaterial) shockwaveMaterial->number("_Radius", radius);
}

void Brightness::lateFrame() {
  if (!effect_) {
    effect_ = &object().add<engine::CameraEffects>();
    // Keeps the added effect from bringing a vignette along.
    effect_->vignette = 0;
  }
  effect_->brightness = brightness;
}

void Brightness::disabled() {
  if (effect_) engine::destroy(engine::Ref<engine::Component>(effect_));
}

void AutoClearRT::started() { start(clearOnce(get<engine::CameraView>())); }

engine::Routine AutoClearRT::clearOnce(engine::Ref<engine::CameraView> camera) {
  camera->clear = engine::CameraView::Clear::Colour;
  // Without this wait, Nothing would replace Colour before a frame was drawn with it.
  co_await engine::nextFrame();
  camera->clear = engine::CameraView::Clear::Nothing;
}
