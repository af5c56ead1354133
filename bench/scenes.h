#pragma once

#include <string>
#include <vector>

std::vector<std::string> sceneNames();  // empty if the content is missing
