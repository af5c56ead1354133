#pragma once

// Reports scenes and places without music.
void checkMusic();
