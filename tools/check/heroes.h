#pragma once

// Of two players on one screen, whoever asks for "the hero" gets the first one's.
void checkHeroes();
