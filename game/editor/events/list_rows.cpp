#include "game/editor/events/list_rows.h"

#include "engine/core/type.h"
#include "engine/scene/scene_object.h"

COMPONENT(InEditor_UI_ScenarioLogicRowItem, txt_summary, btn_open, btn_properties, btn_delete,
          img_icon)
COMPONENT(InEditor_UI_ScenarioSpawnCreatureRowItem, _countFieldRoot, _countInput, _weightFieldRoot,
          _weightInput)
