#pragma once

// Reports code that asks for "the hero" where there may be two players on one screen.
void checkHeroes();
