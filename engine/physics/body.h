#pragma once

#include "engine/core/component.h"

namespace engine {

// Makes an object move and be pushed, with all colliders on it and below. There is no gravity.
class Body : public Component {
 public:
  NESTED_ENUM(Kind,
              Dynamic,    // moves and is pushed
              Kinematic,  // moves, but is not pushed or stopped
              Static)     // stays where code puts it

  Vec2 velocity() const { return velocity_; }  // cells a second
  void velocity(Vec2 v);
  float spin() const { return spin_; }  // degrees a second
  void spin(float s);

  Kind kind() const { return kind_; }
  void kind(Kind k);
  // If off, the body does not move, touch anything or appear in queries, but it is still drawn.
  bool simulated() const { return simulated_; }
  void simulated(bool on);
  bool freezePosition() const { return freezePosition_; }
  void freezePosition(bool on);
  bool freezeRotation() const { return freezeRotation_; }
  void freezeRotation(bool on);
  float mass() const { return mass_; }
  void mass(float m);

  void enabled() override;
  void disabled() override;
  void destroyed() override;

 private:
  friend struct Physics;
  Vec2 velocity_;
  float spin_ = 0, mass_ = 1, drag_ = 0;
  Kind kind_ = Kind::Dynamic;
  bool simulated_ = true, freezePosition_ = false, freezeRotation_ = true;
};

}  // namespace engine
