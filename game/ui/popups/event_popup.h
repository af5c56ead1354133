#pragma once

#include <string>

#include "engine/core/component.h"

// Announces something new during a run. Several announcements follow one another.
class Popup_NewUnlocked : public engine::Component {
 public:
  NESTED_ENUM(Types, Crafting = 0, Recipes = 1, Modifiers = 2, Locations = 3, CraftSecretItem = 4,
              PetSkill = 5)

  engine::Ref<engine::Label> text_title;
  engine::Ref<engine::Label> text_description;
  engine::Ref<engine::Image> img_icon;
  engine::Ref<engine::Image> img_header;
  engine::Ref<engine::Image> img_body;  // in the colour of the type, like the header
  engine::Colour32 Color_Craft;
  engine::Colour32 Color_CraftSecretItem;
  engine::Colour32 Color_Recipe;
  engine::Colour32 Color_Mod;
  engine::Colour32 Color_Location;
  engine::Colour32 Color_PetSkill;
  engine::Ref<engine::Sound> SFX_Craft;
  engine::Ref<engine::Sound> SFX_Mod;
  engine::Ref<engine::Sound> SFX_Location;
  engine::Ref<engine::Sound> SFX_PetSkill;

  void Show(engine::Ref<engine::Picture> icon, const std::string& title,
            const std::string& description, Types type);
  void disabled() override;

 private:
  struct News {
    engine::Ref<engine::Picture> icon;
    std::string title, description;
    Types type;
  };
  engine::Routine showAll();
  void showNews(const News& news);

  std::vector<News> news_;  // the first one is being shown
};
