#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/monsters/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// Lets the other players see what a creature does beyond its plain attacks: how its animator is
// set, which of its parts are there, and what it is about. The hits themselves are its owner's.
// Each of these is numbered by the template, in every game alike.
class LooksNetController : public EntityEventListener<CreatureState> {
 public:
  static constexpr int createdOrder = 0;  // nothing has been added to the creature yet

  void created() override;
  void Attached() override;
  void SimulateOwner() override { tell(); }
  void frame() override;
  void tell();  // what has changed since the last time
  using AnyEvent::OnEvent;
  void OnEvent(AttackEvent_BossAttack& event) override;

 private:
  struct Look {
    int values;  // it has those from 0 on; 1: a trigger
    std::function<int()> value;
    std::function<void(int)> follow;  // in the other games
    int told = 0;
  };
  void addParameters();
  bool isOfPlainAttack();
  void settle();
  void send(int look, int value);

  struct Part {
    std::string name;
    engine::Ref<engine::SceneObject> object;
    bool wasActive;
  };
  static void collect(const engine::SceneObject& whole, std::vector<Part>& parts);

  // As they came from the template: so does a copy begin.
  std::vector<Part> parts_;
  std::vector<bool> deeds_;
  std::vector<Look> looks_;
  engine::Ref<AIController> ai_;
  engine::Vec2 last_;  // where a copy was in the last frame
  bool isCopy_ = false, isSettled_ = false;
  float lastAttack_ = 0;  // that was sent; game time
};
