#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// Short texts that float up after hits, finds and the like. A pool of labels is reused in turn.
class PopupTextManager : public engine::Component {
 public:
  static engine::Ref<PopupTextManager> Instance;

  engine::Ref<engine::SceneObject> popupTemplate;
  engine::Ref<engine::SceneObject> canvas;  // not read: the texts are objects in the world
  bool showPopup = true;                    // from the settings
  std::vector<engine::Ref<engine::Label>> popupPool;
  int poolIndex = 0;
  bool firstInH = true;  // not read: texts in the world are always behind the HUD

  void created() override;

  // `place` is the position of a creature. The text appears above its head, or at its feet.
  enum class Way { Up, Down };  // Down: starts at the feet and sinks
  void Show(engine::Vec2 place, const std::string& text, engine::Colour colour,
            float sizeFactor = 1, Way way = Way::Up);
  void ShowAlways(engine::Vec2 place, const std::string& text, engine::Colour colour,
                  float sizeFactor = 1, Way way = Way::Up);  // ignores the setting
  void CreatePopupText(engine::Vec2 screenPosition, const std::string& text, engine::Colour colour,
                       float sizeFactor = 1);
  void CreatePopupText_WorldPosition(engine::Vec2 worldPosition, const std::string& text,
                                     engine::Colour colour, float sizeFactor = 1);
  void CreatePool(int size);

 private:
  void showNext(engine::Vec2 place, const std::string& text, engine::Colour colour,
                float sizeFactor, Way way);
  engine::Routine showLater(engine::Vec2 place, std::string text, engine::Colour colour,
                            float sizeFactor);
  engine::Routine display(std::size_t index);
  void makeRoom(const engine::Rect& place, float direction);
  std::vector<engine::RoutineHandle> shown_;
  std::vector<engine::Rect> places_;  // each text's position before it moves
  std::vector<float> directions_;     // 1: rises; -1: sinks
};
