#pragma once

#include <string>
#include <vector>

std::vector<std::string> sceneNames();  // none where the program stands without its content
