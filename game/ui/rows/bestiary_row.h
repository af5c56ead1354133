#pragma once

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"
#include "game/monsters/saveable.h"

// Whether the player has been there, or could go there.
bool isPlaceKnown(Locations location);

// A place with its range of floors. In the bestiary's filter it can be ticked.
class LocationDataUI : public engine::Component {
 public:
  engine::Ref<engine::Image> locIcon;
  engine::Ref<engine::Label> locTitle, locFloors;
  engine::Ref<engine::Image> Checkmark;
  bool active = true;
  engine::Colour activeColor{1, 1, 1, 1}, deactiveColor{0.5f, 0.5f, 0.5f, 1};
  Locations tempLoc{};
  engine::Ref<engine::ScrollView> gamepadAutoScroller;

  void Initialize(const LocationData& data);
  void OnPressCheckmark();
  void OnSelectHighlight(bool select);
  void ManualActivation(bool value);  // without saving

  static std::string floorsText(int first, int last);
};

// An affix that the player has met on a creature. Clicking it shows the creature with this affix.
class UpgradeDataUI : public engine::Component {
 public:
  engine::Ref<engine::Image> upgrBg, upgrIcon;
  engine::Ref<engine::Label> upgrTitle, upgrKilledText, upgrKilledCount;
  engine::Ref<Mob> tempCreature;
  MobUppers upper{};
  engine::Ref<engine::Picture> bgSprite_active, bgSprite_notActive;  // notActive: selected

  void Initialize(engine::Ref<Mob> creature, MobUppers affix);
  void SetActive(bool active);
  void OnPressUpgrade();
};

// A creature in the list of the bestiary.
class BestiaryObjectViewsHolder : public engine::Component {
 public:
  engine::Ref<engine::Image> mainBackground;
  engine::Ref<engine::Label> lvlText;
  engine::Ref<engine::Button> selectButton;
  engine::Ref<engine::Image> previewIconBG, previewIcon;
  engine::Ref<engine::Label> titleText;
  engine::Ref<engine::Image> rankImage, rankProgressBG, rankProgress;
  engine::Ref<engine::Label> scoreText, xpText;
  engine::Ref<engine::SceneObject> locationsContainer;
  engine::Ref<engine::Label> rankRewardText, rankText;  // empty: the row shows no reward
  int index = 0;

  void Select();  // for its buttons
  void TakeReward();
  engine::Ref<engine::SceneObject> reward() const;
};
