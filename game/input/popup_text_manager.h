#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// Short texts that float up from hits, coins and the like.
class PopupTextManager : public engine::Component {
 public:
  static engine::Ref<PopupTextManager> Instance;

  engine::Ref<engine::SceneObject> popupTemplate;
  engine::Ref<engine::SceneObject> canvas;
  bool showPopup = true;  // the player's setting
  std::vector<engine::Ref<engine::Label>> popupPool;
  int poolIndex = 0;
  bool firstInH = true;  // behind the rest of the HUD

  void created() override;

  // sizeFactor: 1 is the usual size
  void CreatePopupText(engine::Vec2 screenPosition, const std::string& text, engine::Colour colour,
                       float sizeFactor = 1);
  void CreatePopupText_WorldPosition(engine::Vec2 worldPosition, const std::string& text,
                                     engine::Colour colour, float sizeFactor = 1);
  void CreatePool(int size);
};
