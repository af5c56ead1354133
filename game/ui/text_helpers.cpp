/*
 * Passes the field names of several small text, image and button types to COMPONENT or RECORD and
 * defines their methods. Each body holds solely UNBUILT(), so no field is read or written here and
 * no type works on another.
 */
#include "game/ui/text_helpers.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(LocReplaceText, replaceText, prefix, postfix)
RECORD(LocalizedListClass, _strings, _addSpace)
COMPONENT(LocalizedList, _data)
COMPONENT(LocalizedParams, _id, _translatedValue)
COMPONENT(AddTextRoutine, addingText, loopLength, timeDelay)
COMPONENT(AdjustSizeToText, updateDelay)
COMPONENT(ImageRaycastCondition, enableIfMobile)
COMPONENT(AlphaRaycastFilter, alphaThreshold)
COMPONENT(ButtonWithCheckmark, textComponent, checkmark)

void LocReplaceText::started() { UNBUILT(); }

void LocReplaceText::Replace() { UNBUILT(); }

// The result of UNBUILT() has to convert to std::string here and to bool in IsActive, so a change
// to it must keep both.
std::string LocalizedListClass::Get() const { return UNBUILT(); }

void LocalizedList::started() { UNBUILT(); }

void LocalizedParams::started() { UNBUILT(); }

void AddTextRoutine::enabled() { UNBUILT(); }

void AdjustSizeToText::enabled() { UNBUILT(); }

void AdjustSizeToText::UpdateSize() { UNBUILT(); }

void ImageRaycastCondition::started() { UNBUILT(); }

void AlphaRaycastFilter::started() { UNBUILT(); }

void ButtonWithCheckmark::Initialize(const std::string& text, bool active) { UNBUILT(); }

void ButtonWithCheckmark::Initialize(bool active) { UNBUILT(); }

void ButtonWithCheckmark::SetColor(engine::Colour color) { UNBUILT(); }

bool ButtonWithCheckmark::IsActive() { return UNBUILT(); }
