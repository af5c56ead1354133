#pragma once

#include "engine/core/maths.h"
#include "engine/core/ref.h"

class Character;

// Two can play on one screen. GameManager::localHero() without a player's number is the first one's
// hero; these say why it is he, or find the other.
bool hasHero();                           // the floor makes him after the scene
engine::Ref<Character> soleHero();        // online and on players' maps nobody plays beside him
engine::Ref<Character> heroOfLeader();    // of two, whose fortress, story and records it is
engine::Ref<Character> heroWhoPressed();  // of two, whose player acted last
// Whom creatures join that this program leads: a friend's hero takes no step for them here.
engine::Ref<Character> ownHeroNear(engine::Vec2 place);
