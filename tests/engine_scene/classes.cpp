/*
 * Registers the components Witness and Actor, which the scene tests share.
 */
#include "support.h"

COMPONENT(Witness)
COMPONENT(Actor)
