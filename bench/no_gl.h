#pragma once

// Of all textures that there are now, as the calls of OpenGL tell.
double textureMegabytes();
