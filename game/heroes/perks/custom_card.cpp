#include "game/heroes/perks/custom_card.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

ASSET(CustomCardData, customTitle, customDescription, customIcon, customBgColor, customOffset,
      customSize, customCardBG, showFrameEffect, showCardEffects)

ASSET(CustomCardDataSelectClass, characterIndex)

void CustomCardDataSelectClass::OnActivate() { UNBUILT(); }
