#pragma once

// The size of all current textures, calculated from the calls to OpenGL.
double textureMegabytes();
