/*
 * Fills a compact row for an item from an SO_Item, a bare icon and title, or a DungItem. The three
 * ways meet in the overload with icon and title, which also hides the effect frames left from
 * earlier use; the overload for items then fills them again.
 */
#include "game/ui/rows/item_short_data_ui.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text/label.h"
#include "game/items/item.h"
#include "game/persistence/records.h"
#include "game/ui/popups/item_builder.h"

COMPONENT(ItemShortDataUI, iconPreview, itemTitle, useTitleColor, effectsPreview, maxEffectPreviews)

using engine::Ref;

// The item must not be null, as it is dereferenced at once.
void ItemShortDataUI::Initialize(Ref<SO_Item> item, int count) {
  Initialize(item->Icon, item->InGameTitle(), count);
  if (useTitleColor) itemTitle->colour = item->itemColor;
  FillEffectPreviews(item);
}

void ItemShortDataUI::Initialize(Ref<engine::Picture> icon, const std::string& titleText,
                                 int count) {
  iconPreview->picture = icon;
  // The count is shown from 2 upwards: 3 gives " (x3)" after the title.
  itemTitle->text(count > 1 ? titleText + " (x" + std::to_string(count) + ")" : titleText);
  ClearEffectPreviews();
}

// If no display item can be made, the path serves as the title, without an icon and with the count
// fixed at 1.
void ItemShortDataUI::InitializeFromDungItem(const DungItem& dungItem, int count) {
  if (const auto item = ItemsMessagePopupItemBuilder::CreateDisplayItem(dungItem))
    Initialize(item, count);
  else
    Initialize(nullptr, dungItem.path, 1);
}

void ItemShortDataUI::FillEffectPreviews(Ref<SO_Item> item) {
  ClearEffectPreviews();
  if (effectsPreview.empty() || !item) return;
  // The limit must not exceed the number of frames, since the loop below indexes them by icon: a
  // maximum of 4 with 3 frames asks for 3.
  const auto icons = ItemsMessagePopupItemBuilder::GetEffectIcons(
      item, std::min(maxEffectPreviews, int(effectsPreview.size())));
  // The frames are expected to share one parent, which is hidden as a whole when there are no
  // icons.
  effectsPreview.front()->object().parent()->setActive(!icons.empty());
  for (std::size_t i = 0; i < icons.size(); ++i) {
    engine::SceneObject& frame = effectsPreview[i]->object();
    frame.setActive(true);
    frame.child(0)->get<engine::Image>()->picture = icons[i];
  }
}

void ItemShortDataUI::ClearEffectPreviews() {
  for (const auto& frame : effectsPreview)
    if (frame) frame->object().setActive(false);
}

// Call this after Initialize, which may set the title colour again.
void ItemShortDataUI::UpdateColor(engine::Colour colorIcon, engine::Colour colorTitle) {
  iconPreview->colour = colorIcon;
  itemTitle->colour = colorTitle;
}
