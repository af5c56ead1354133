#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

struct AudioWithDelay {
  std::vector<engine::Ref<engine::Sound>> randomClip;
  float delay = 0;  // real seconds after the click
};

// Plays a clip and sounds when clicked.
class UI_AnimationOnClick : public engine::Component, public engine::PointerListener {
 public:
  std::string _newAnimationID;
  std::vector<AudioWithDelay> playSFX;
  float volumeModifier = 1;
  engine::Ref<engine::ClipPlayer> _anim;  // empty: on its own object

  bool pointerClicked(const engine::PointerEvent&) override;

 private:
  engine::Routine playLater(AudioWithDelay sound);
};

// Tells mouse buttons apart. A touch counts as the left one.
class RightClick : public engine::Component, public engine::PointerListener {
 public:
  engine::Event<> leftClick, middleClick, rightClick;

  bool pointerClicked(const engine::PointerEvent& event) override;
};
