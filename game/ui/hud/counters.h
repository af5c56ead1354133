#pragma once

#include <string>
#include <vector>

#include "engine/animation/tween.h"
#include "engine/core/component.h"

ENUM(MoneyType, gold = 0, gems = 1)

engine::Colour moneyColour(MoneyType type);
std::string moneyText(int amount);  // in groups of thousands

// Shows the stored gold and gems outside a run. Its labels are white: they flash in colours.
class MoneyGemsPanel : public engine::Component {
 public:
  static engine::Ref<MoneyGemsPanel> Instance;

  engine::Ref<engine::Label> txt_money, txt_gems;  // either may be none
  engine::Ref<engine::SceneObject> exchange;       // template of the window that its buttons open

  void OnUpdate();
  void OnUpdateAnimated(bool gold, bool gems);
  engine::Ref<engine::SceneObject> GetTextTransform() const;  // of the gold
  void TestTextAnimation_Gold() { OnUpdateAnimated(true, false); }
  void KillTextTweens();
  void OpenExchange();

  void created() override { Instance = this; }
  void enabled() override { OnUpdate(); }
  void destroyed() override;

 private:
  engine::Ref<engine::SceneObject> window_;  // once it was opened
};

// Money that has left its source and is not in the purse yet. The store knows of it, so that none
// is lost when the game dies meanwhile.
namespace flying_money {
void send(MoneyType type, int amount);
void arrive(MoneyType type, int amount);  // now it is in the purse
void bringLost();                         // what was still flying when an earlier game ended
}  // namespace flying_money

// A coin or gem that flies to its counter. It pays when it is destroyed, however that happens.
class BaseCoinsUpper : public engine::Component {
 public:
  engine::Ref<engine::Sound> goldSFX;  // as it arrives
  std::vector<engine::Ref<engine::Sound>> goldSpawn;
  int value = 1;
  engine::Vec2 targetPosition;  // in its parent's axes
  MoneyType type = MoneyType::gold;
  bool active = false;    // else it pays nothing
  float maxLifetime = 1;  // real seconds

  // State
  std::optional<engine::tween::Sequence> coinAnimation;
  bool animationStarted = false;
  bool isDestroyed = false;
  bool collectedNaturally = false;  // not cut short by the end of its scene

  void Initialize();
  void StartCoinAnimation();
  void Destr();

  void destroyed() override;

 private:
  void showGain();
  void stopFlight();
};
