#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/flow/forward.h"
#include "game/foundation/constants.h"

// A place on the world map: its data, and its button.
class LocationsClass : public engine::Component {
 public:
  Locations location{};
  engine::LocalText customTitleLocalization;  // if empty, the location's own is used
  engine::LocalText customDescriptionLocalization;
  engine::Ref<engine::Picture> icon;
  int pricePercents = 0;  // not read
  bool Endless = false;
  bool BossArena = false;
  std::string bossCustomString;  // key under which the arena's level is stored

  // Button
  engine::Ref<engine::Image> iconImage;
  engine::Ref<engine::Image> clearProgress;  // a ring; the frame is its parent
  engine::Ref<engine::SceneObject> textRoot;
  engine::Ref<engine::SceneObject> textObj;  // template for the counter
  engine::Ref<engine::Label> myText;

  std::string Name() const;
  std::string Description() const;
  bool Opened() const;
  std::string Price() const;
  void Init(int indexInWorldManager);
};

// A small picture of a place with a range of floors, or of a tower modifier with its percentage.
class LocationPreview : public engine::Component {
 public:
  static constexpr int noLastFloor = 99;

  engine::Ref<engine::SceneObject> floorTextBG;
  engine::Ref<engine::Label> floorText;
  engine::Ref<engine::Image> locationIcon;

  void Initialize(int startFloor, int endFloor, engine::Ref<engine::Picture> icon);  // -1, -1: none
  void InitializeAsMod(engine::Ref<TowerMod> mod, bool showScore);
  void InitializeAsMod(const std::string& modScoreValue, engine::Ref<engine::Picture> modIcon,
                       bool showScore);
};
