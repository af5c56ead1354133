// Replaces OpenGL with functions that do nothing, so that only the game's own share of a frame is
// measured. Drivers don't use these functions.
#include "bench/no_gl.h"

#include <map>

namespace {

// The texture of the latest glBindTexture(), whatever its target. New sizes are booked under this
// name.
unsigned bound = 0;
// Never destroyed, so that textures can still be deleted while static objects are being destroyed
// at the end of the program.
std::map<unsigned, double>& bytes = *new std::map<unsigned, double>;  // by texture

void store(int levels, unsigned format, int width, int height, int layers) {
  constexpr unsigned oneByte = 0x8229, twoBytes = 0x822B;
  const double pixel = format == oneByte ? 1 : format == twoBytes ? 2 : 4;
  // Starts from zero, so that new storage for the same texture replaces the old size instead of
  // adding to it.
  bytes[bound] = 0;
  // Each level halves both sides. A texture of 4 x 4 pixels with three levels, four bytes per
  // pixel and one layer takes (16 + 4 + 1) * 4 = 84 bytes.
  for (int level = 0; level < levels; ++level)
    bytes[bound] += pixel * (width >> level) * (height >> level) * layers;
}

}  // namespace

double textureMegabytes() {
  double sum = 0;
  for (auto [name, size] : bytes) sum += size;
  return sum / 1e6;
}

#pragma GCC visibility push(hidden)

// Names with C linkage don't contain parameter types, so a definition without parameters still
// links with callers that pass some.
#define NOTHING(name) \
  void name() {}

extern "C" {
NOTHING(glActiveTexture)
NOTHING(glAttachShader)
NOTHING(glBindBuffer)
NOTHING(glBindFramebuffer)
NOTHING(glBindVertexArray)
NOTHING(glBlendEquation)
NOTHING(glBlendFunc)
NOTHING(glBufferData)
NOTHING(glClear)
NOTHING(glClearColor)
NOTHING(glCompileShader)
NOTHING(glDeleteFramebuffers)
NOTHING(glCopyTexSubImage3D)
NOTHING(glDisable)
NOTHING(glDrawArrays)
NOTHING(glDrawElements)
NOTHING(glEnable)
NOTHING(glEnableVertexAttribArray)
NOTHING(glFramebufferTexture2D)
NOTHING(glFramebufferTextureLayer)
NOTHING(glGetProgramInfoLog)
NOTHING(glGetShaderInfoLog)
NOTHING(glLinkProgram)
NOTHING(glPixelStorei)
NOTHING(glReadPixels)
NOTHING(glScissor)
NOTHING(glShaderSource)
NOTHING(glTexParameteri)
NOTHING(glTexSubImage2D)
NOTHING(glTexSubImage3D)
NOTHING(glUniform1f)
NOTHING(glUniform1i)
NOTHING(glUniform2f)
NOTHING(glUniform3f)
NOTHING(glUniform4f)
NOTHING(glUseProgram)
NOTHING(glVertexAttribPointer)
NOTHING(glViewport)

void glBindTexture(unsigned, unsigned name) { bound = name; }
void glTexImage2D(unsigned, int, unsigned format, int width, int height) {
  store(1, format, width, height, 1);
}
void glTexStorage2D(unsigned, int levels, unsigned format, int width, int height) {
  store(levels, format, width, height, 1);
}
void glTexStorage3D(unsigned, int levels, unsigned format, int width, int height, int layers) {
  store(levels, format, width, height, layers);
}
// Names that have no entry, such as 0 or textures without storage, are skipped by erase().
void glDeleteTextures(int count, const unsigned* names) {
  for (int i = 0; i < count; ++i) bytes.erase(names[i]);
}

// All programs and shaders can share one name because nothing here tells them apart. It must not
// be 0, which means failure in OpenGL.
unsigned glCreateProgram() { return 1; }
unsigned glCreateShader(unsigned) { return 1; }
int glGetUniformLocation(unsigned, const char*) { return 0; }

// Reports that shaders are valid and have no variables.
void glGetShaderiv(unsigned, unsigned, int* value) { *value = 1; }
// Only the question about linking gets a 1. All others get 0, including the number of active
// uniforms, so a loop over these ends at once.
void glGetProgramiv(unsigned, unsigned what, int* value) {
  constexpr unsigned linkStatus = 0x8B82;
  *value = what == linkStatus;
}
// Writes only the end of the string. The other results keep what the caller put there.
void glGetActiveUniform(unsigned, unsigned, int, int*, int*, unsigned*, char* name) { *name = 0; }
void glGetIntegerv(unsigned, int* value) { *value = 0; }

// One counter serves buffers, framebuffers, textures and vertex arrays, so no name is given twice,
// even across kinds. It starts with 1, as 0 stands for no object in OpenGL.
static void name(int count, unsigned* names) {
  static unsigned last = 0;
  for (int i = 0; i < count; ++i) names[i] = ++last;
}
void glGenBuffers(int count, unsigned* names) { name(count, names); }
void glGenFramebuffers(int count, unsigned* names) { name(count, names); }
void glGenTextures(int count, unsigned* names) { name(count, names); }
void glGenVertexArrays(int count, unsigned* names) { name(count, names); }
}
