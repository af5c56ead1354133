#pragma once

#include "engine/core/asset.h"

// A card that the perk screen offers although it is no perk.
class CustomCardData : public engine::Asset {
 public:
  engine::LocalText customTitle;
  engine::LocalText customDescription;
  engine::Ref<engine::Picture> customIcon;
  engine::Colour customBgColor = {1, 1, 1, 1};
  engine::Vec2 customOffset;                  // used when its y is not 0
  engine::Vec2 customSize;                    // used when its x is not 0
  engine::Ref<engine::Picture> customCardBG;  // none: the common frame
  bool showFrameEffect = false;
  bool showCardEffects = false;
  // Lies on the card in place of icon and text, and says the text in its "description".
  engine::Ref<engine::SceneObject> customPage;

  virtual void OnActivate() = 0;
};

// The choice of a class in the tutorial.
class CustomCardDataSelectClass : public CustomCardData {
 public:
  int characterIndex = 0;  // 0 warrior, 1 archer, 2 wizard

  void OnActivate() override;
};
