/*
 * Finds a folder beside the running executable, whatever the working directory is.
 */
#include "support.h"

std::string DevicesTest::besideProgram(const char* folder) {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path() / folder;
}
