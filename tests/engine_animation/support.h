#pragma once

#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"

// What clips and state behaviours have done, in order.
inline std::vector<std::string> diary;
inline std::vector<std::string> readDiary() { return std::exchange(diary, {}); }
using Lines = std::vector<std::string>;

// Receives the clips' events.
class Dancer : public engine::Component {
 public:
  float strength = 0;  // can be animated
  std::function<void()> onAct;

  void Say(std::string text) { diary.push_back(text); }
  void Hit(float strength) { diary.push_back("hit " + std::to_string(int(strength * 10))); }
  void Act() {
    diary.push_back("act");
    if (onAct) onAct();
  }
};

// A game without a window. Each frame is one physics step.
class AnimationTest : public testing::Test {
 protected:
  engine::Game game{{.headless = true, .frameSeconds = 0.02}};
  engine::Ref<engine::SceneObject> body = engine::createObject("body");
  Dancer& dancer = body->add<Dancer>();

  AnimationTest() { diary.clear(); }

  engine::Animator& animate(const engine::Ref<engine::AnimatorGraph>& graph) {
    engine::Animator& animator = body->add<engine::Animator>();
    animator.graph = graph;
    animator.rebind();
    return animator;
  }
  void frames(int n) {
    for (int i = 0; i < n; ++i) game.frame();
  }
};
