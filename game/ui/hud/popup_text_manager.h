#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// Short texts that float up from hits, coins and the like. They come from a pool, in turn.
class PopupTextManager : public engine::Component {
 public:
  static engine::Ref<PopupTextManager> Instance;

  engine::Ref<engine::SceneObject> popupTemplate;
  engine::Ref<engine::SceneObject> canvas;  // not read: they hang in the world
  bool showPopup = true;                    // the player's setting
  std::vector<engine::Ref<engine::Label>> popupPool;
  int poolIndex = 0;
  bool firstInH = true;  // not read: what hangs in the world lies behind the HUD

  void created() override;

  // sizeFactor: 1 is the usual size. A place is where somebody stands; the text starts over him.
  enum class Way { Up, Down };  // from over his head, or from his feet
  void Show(engine::Vec2 place, const std::string& text, engine::Colour colour,
            float sizeFactor = 1, Way way = Way::Up);
  void ShowAlways(engine::Vec2 place, const std::string& text, engine::Colour colour,
                  float sizeFactor = 1, Way way = Way::Up);  // whatever the setting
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
  void makeRoom(const engine::Rect& place, float way);
  std::vector<engine::RoutineHandle> shown_;
  std::vector<engine::Rect> places_;  // where each text hangs, before it moves
  std::vector<float> ways_;           // 1: it rises; -1: it falls
};
