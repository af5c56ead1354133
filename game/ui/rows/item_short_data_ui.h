#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/items/forward.h"

struct DungItem;

// An item in one line: icon, title, count, and the icons of its effects.
class ItemShortDataUI : public engine::Component {
 public:
  engine::Ref<engine::Image> iconPreview;
  engine::Ref<engine::Label> itemTitle;
  bool useTitleColor = false;
  std::vector<engine::Ref<engine::Image>> effectsPreview;  // frames; child 0 of each is an icon
  int maxEffectPreviews = 4;

  void Initialize(engine::Ref<SO_Item> item, int count);
  void Initialize(engine::Ref<engine::Picture> icon, const std::string& titleText, int count);
  void InitializeFromDungItem(const DungItem& dungItem, int count);
  void FillEffectPreviews(engine::Ref<SO_Item> item);
  void ClearEffectPreviews();
  void UpdateColor(engine::Colour colorIcon, engine::Colour colorTitle);
};
