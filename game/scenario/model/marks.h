#pragma once

#include "engine/ui/text/rich_text.h"

// How summaries of events show names and missing ids.
inline std::string yellow(const std::string& text) { return engine::coloured("yellow", text); }
inline std::string orEmpty(std::string_view id) { return id.empty() ? "<empty>" : std::string(id); }
