#pragma once

#include <string>
#include <vector>

#include "engine/animation/tween.h"
#include "engine/core/component.h"

ENUM(MoneyType, gold = 0, gems = 1)

engine::Colour moneyColour(MoneyType type);
std::string moneyText(int amount);  // with separated thousands

// Shows the stored gold and gems outside a run. The labels are white, and flash in colour.
class MoneyGemsPanel : public engine::Component {
 public:
  static engine::Ref<MoneyGemsPanel> Instance;

  engine::Ref<engine::Label> txt_money, txt_gems;  // each may be empty
  engine::Ref<engine::SceneObject> exchange;       // template of the window that the buttons open

  void OnUpdate();
  void OnUpdateAnimated(bool gold, bool gems);
  engine::Ref<engine::SceneObject> GetTextTransform() const;  // the gold label
  void TestTextAnimation_Gold() { OnUpdateAnimated(true, false); }
  void KillTextTweens();
  void OpenExchange();

  void created() override { Instance = this; }
  void enabled() override { OnUpdate(); }
  void destroyed() override;

 private:
  engine::Ref<engine::SceneObject> window_;  // empty until first opened
};

// Money that is still flying to its counter. The store records it, so that nothing is lost if the
// game crashes meanwhile.
namespace flying_money {
void send(MoneyType type, int amount);
void arrive(MoneyType type, int amount);  // pays it into the purse
void creditUnfinished();                  // pays what was still flying when the last game ended
}  // namespace flying_money

// A coin or gem that flies to its counter. The money arrives as soon as the object is destroyed.
class BaseCoinsUpper : public engine::Component {
 public:
  engine::Ref<engine::Sound> goldSFX;  // on arrival
  std::vector<engine::Ref<engine::Sound>> goldSpawn;
  int value = 1;
  engine::Vec2 targetPosition;  // in the parent's coordinates
  MoneyType type = MoneyType::gold;
  bool active = false;    // false: no money arrives
  float maxLifetime = 1;  // real seconds

  // State
  std::optional<engine::tween::Sequence> coinAnimation;
  bool animationStarted = false;
  bool isDestroyed = false;
  bool collectedNaturally = false;  // false if the scene ended during the flight

  void Initialize();
  void StartCoinAnimation();
  void Destr();

  void destroyed() override;

 private:
  void showGain();
  void stopFlight();
};
