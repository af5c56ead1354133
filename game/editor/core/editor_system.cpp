#include "game/editor/core/editor_system.h"

#include "game/editor/forms/form_window.h"

engine::Ref<InEditor_UI_DynamicEditorFormWindow> InEditor_System::CreaturePreferences;
engine::Ref<InEditor_UI_DynamicEditorFormWindow> InEditor_System::Window_ObjectPreferences;
