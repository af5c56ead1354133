#pragma once

#include "engine/core/asset.h"

// A card on the perk screen that is not a perk.
class CustomCardData : public engine::Asset {
 public:
  engine::LocalText customTitle;
  engine::LocalText customDescription;
  engine::Ref<engine::Picture> customIcon;
  engine::Colour customBgColor = {1, 1, 1, 1};
  engine::Vec2 customOffset;                  // used if its y is not 0
  engine::Vec2 customSize;                    // used if its x is not 0
  engine::Ref<engine::Picture> customCardBG;  // empty: the normal frame
  bool showFrameEffect = false;
  bool showCardEffects = false;
  // Replaces icon and text on the card. Its "description" shows the text.
  engine::Ref<engine::SceneObject> customPage;

  virtual void OnActivate() = 0;
};

// Chooses a class in the tutorial.
class CustomCardDataSelectClass : public CustomCardData {
 public:
  int characterIndex = 0;  // 0 warrior, 1 archer, 2 wizard

  void OnActivate() override;
};
