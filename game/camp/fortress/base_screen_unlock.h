#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// Shows something new, with a picture and an explanation.
class BaseScreenUnlock : public engine::Component {
 public:
  engine::Ref<engine::Image> img_preview, img_preview_2;  // img_preview_2 may be empty
  engine::Ref<engine::SceneObject> UI;                    // moves in and out
  engine::Ref<engine::Label> txt_title, txt_description;
  engine::Ref<engine::SceneObject> particles;
  engine::Ref<engine::Sound> sfx_onShow, sfx_onHide;

  void created() override;
  void Show(engine::Ref<engine::Picture> graphics, const std::string& title,
            const std::string& description, engine::Ref<engine::Picture> graphics_2 = {});
  void ShowDefaultImages(const std::string& title, const std::string& description);
  void ShowTest();
  void Hide();

 private:
  struct Part {
    engine::Ref<engine::Graphic> graphic;
    engine::Colour colour;
  };
  void stopTweens();

  std::vector<Part> parts_;  // everything that fades
};
