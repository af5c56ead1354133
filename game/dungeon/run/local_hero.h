#pragma once

#include "engine/core/maths.h"
#include "engine/core/ref.h"

class Character;

// Two players can share one screen. GameManager::localHero() without a number returns the first
// one's hero. These functions say why that one is meant, or find the right one.
bool hasHero();                           // the floor creates the heroes after the scene has loaded
engine::Ref<Character> soleHero();        // online and on players' maps, there is only one
engine::Ref<Character> heroOfLeader();    // the player whose fortress, story and records are used
engine::Ref<Character> heroWhoPressed();  // the player who pressed something last
// Returns the hero to follow for creatures of this game. Friends' heroes do not control them here.
engine::Ref<Character> ownHeroNear(engine::Vec2 place);
