#pragma once

#include "engine/render/camera.h"
#include "engine/render/renderer.h"

// Passes real time to a shader, so that it stays animated during a pause.
class ShaderUnscaledTime : public engine::Component {
 public:
  engine::Ref<engine::Material> myMaterial;

  void frame() override;
};

// Like ShaderUnscaledTime, but for the image on its object.
class EngeGlowUnscaledTime : public engine::Component {
 public:
  engine::Ref<engine::Material> _material;

  void CacheMaterioal();

  void enabled() override { CacheMaterioal(); }
  void frame() override;
};

// Scrolls the pattern of the renderer on its object, in game time.
class UVscroll : public engine::Component {
 public:
  int materialId = 0;                              // renderers only have one material
  float scrollSpeedX = 0.5f, scrollSpeedY = 0.5f;  // pattern lengths per second
  engine::Ref<engine::Renderer> rend;

  void started() override;
  void frame() override;
};

// Makes the ring of a material grow from 0 to 1, once a second.
class ShockwaveEffect : public engine::Component {
 public:
  engine::Ref<engine::Material> shockwaveMaterial;
  float radius = 0;

  void frame() override;
};

// Changes the brightness of the camera on its object.
class Brightness : public engine::Component {
 public:
  float brightness = 1;

  void lateFrame() override;
  void disabled() override;

 private:
  engine::Ref<engine::CameraEffects> effect_;  // created when first needed
};

// Makes the camera on its object clear its picture only once, so that later frames add to it.
class AutoClearRT : public engine::Component {
 public:
  void started() override;

 private:
  engine::Routine clearOnce(engine::Ref<engine::CameraView> camera);
};
