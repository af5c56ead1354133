#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/monsters/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// Shares how a creature looks beyond its plain attacks: parameters of its animator, its visible
// parts, and some states. Each has a number that follows from the template. Its owner calculates
// hits.
class LooksNetController : public EntityEventListener<CreatureState> {
 public:
  static constexpr int createdOrder = 0;  // before anything is added to the creature

  void created() override;
  void Attached() override;
  void SimulateOwner() override { tell(); }
  void frame() override;
  void tell();  // sends all changes
  using AnyEvent::OnEvent;
  void OnEvent(AttackEvent_BossAttack& event) override;

 private:
  struct Look {
    int values;  // number of possible values, from 0; 1: a trigger
    std::function<int()> value;
    std::function<void(int)> follow;  // called in the other games
    int told = 0;
  };
  void addParameters();
  bool takeSentAttack();
  void settle();
  void send(int look, int value);

  struct Part {
    std::string name;
    engine::Ref<engine::SceneObject> object;
    bool wasActive;
  };
  static void collect(const engine::SceneObject& whole, std::vector<Part>& parts);

  // As in the template, so copies begin the same way.
  std::vector<Part> parts_;
  std::vector<bool> deeds_;
  std::vector<Look> looks_;
  engine::Ref<AIController> ai_;
  engine::Vec2 last_;  // position of a copy in the last frame
  bool isCopy_ = false, isSettled_ = false;
  float lastAttack_ = 0;  // game time of the last one sent
};
