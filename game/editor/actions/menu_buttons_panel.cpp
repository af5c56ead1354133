#include "game/editor/actions/menu_buttons_panel.h"

#include "engine/core/type.h"

COMPONENT(InEditor_UI_CustomMenuButtonsPanel, _listRoot, _rowPrefab, _btnAdd, _btnCopy, _btnPaste,
          _txtHint)
