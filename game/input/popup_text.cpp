/*
 * Registers the popup component's template, canvas, flags and firstInH with the engine and defines
 * the shared Instance; the four method bodies consist only of the UNBUILT marker, so none of them
 * sets Instance, fills popupPool or moves poolIndex.
 */
#include "game/input/popup_text_manager.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(PopupTextManager, popupTemplate, canvas, showPopup, firstInH)

engine::Ref<PopupTextManager> PopupTextManager::Instance;

void PopupTextManager::created() { UNBUILT(); }

void PopupTextManager::CreatePopupText(engine::Vec2 screenPosition, const std::string& text,
                                       engine::Colour colour, float sizeFactor) {
  UNBUILT();
}

void PopupTextManager::CreatePopupText_WorldPosition(engine::Vec2 worldPosition,
                                                     const std::string& text, engine::Colour colour,
                                                     float sizeFactor) {
  UNBUILT();
}

void PopupTextManager::CreatePool(int size) { UNBUILT(); }
