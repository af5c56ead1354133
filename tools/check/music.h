#pragma once

// Reports scenes and places that would be silent.
void checkMusic();
