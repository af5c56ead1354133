// The program's own OpenGL, which does nothing: what is left of a frame is the game's share of the
// processor. Drivers do not see these functions.
#pragma GCC visibility push(hidden)

#define NOTHING(name) \
  void name() {}

extern "C" {
NOTHING(glActiveTexture)
NOTHING(glAttachShader)
NOTHING(glBindBuffer)
NOTHING(glBindFramebuffer)
NOTHING(glBindTexture)
NOTHING(glBindVertexArray)
NOTHING(glBlendEquation)
NOTHING(glBlendFunc)
NOTHING(glBufferData)
NOTHING(glClear)
NOTHING(glClearColor)
NOTHING(glCompileShader)
NOTHING(glDeleteFramebuffers)
NOTHING(glDeleteTextures)
NOTHING(glDisable)
NOTHING(glDrawArrays)
NOTHING(glDrawElements)
NOTHING(glEnable)
NOTHING(glEnableVertexAttribArray)
NOTHING(glFramebufferTexture2D)
NOTHING(glGetProgramInfoLog)
NOTHING(glGetShaderInfoLog)
NOTHING(glLinkProgram)
NOTHING(glPixelStorei)
NOTHING(glReadPixels)
NOTHING(glScissor)
NOTHING(glShaderSource)
NOTHING(glTexImage2D)
NOTHING(glTexParameteri)
NOTHING(glTexStorage2D)
NOTHING(glTexStorage3D)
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

unsigned glCreateProgram() { return 1; }
unsigned glCreateShader(unsigned) { return 1; }
int glGetUniformLocation(unsigned, const char*) { return 0; }

// Shaders are fine and have no variables to list.
void glGetShaderiv(unsigned, unsigned, int* value) { *value = 1; }
void glGetProgramiv(unsigned, unsigned what, int* value) {
  constexpr unsigned linkStatus = 0x8B82;
  *value = what == linkStatus;
}
void glGetActiveUniform(unsigned, unsigned, int, int*, int*, unsigned*, char* name) { *name = 0; }
void glGetIntegerv(unsigned, int* value) { *value = 0; }

static void name(int count, unsigned* names) {
  static unsigned last = 0;
  for (int i = 0; i < count; ++i) names[i] = ++last;
}
void glGenBuffers(int count, unsigned* names) { name(count, names); }
void glGenFramebuffers(int count, unsigned* names) { name(count, names); }
void glGenTextures(int count, unsigned* names) { name(count, names); }
void glGenVertexArrays(int count, unsigned* names) { name(count, names); }
}
