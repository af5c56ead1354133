#pragma once

#include "engine/render/camera.h"
#include "engine/render/renderer.h"

// Tells a shader the real time, so that it moves on in a pause.
class ShaderUnscaledTime : public engine::Component {
 public:
  engine::Ref<engine::Material> myMaterial;

  void frame() override;
};

// The same for the image on its object.
class EngeGlowUnscaledTime : public engine::Component {
 public:
  engine::Ref<engine::Material> _material;

  void CacheMaterioal();

  void enabled() override { CacheMaterioal(); }
  void frame() override;
};

// Lets the pattern of the renderer on its object drift, in game time.
class UVscroll : public engine::Component {
 public:
  int materialId = 0;                              // a renderer has no other than the first
  float scrollSpeedX = 0.5f, scrollSpeedY = 0.5f;  // patterns a second
  engine::Ref<engine::Renderer> rend;

  void started() override;
  void frame() override;
};

// Lets a material's ring grow from 0 to 1, once a second.
class ShockwaveEffect : public engine::Component {
 public:
  engine::Ref<engine::Material> shockwaveMaterial;
  float radius = 0;

  void frame() override;
};

// Multiplies the finished picture of the camera on its object.
class Brightness : public engine::Component {
 public:
  float brightness = 1;

  void lateFrame() override;
  void disabled() override;

 private:
  engine::Ref<engine::CameraEffects> effect_;  // its own, from the first picture on
};

// The camera on its object clears once; every later picture is drawn over the ones before.
class AutoClearRT : public engine::Component {
 public:
  void started() override;

 private:
  engine::Routine clearOnce(engine::Ref<engine::CameraView> camera);
};
