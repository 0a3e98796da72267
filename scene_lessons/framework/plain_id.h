#pragma once
#include <string_view>

// Ids of tracks, steps, scenes and states name files and resources, too. One that would lead elsewhere ("../x") is
// refused with an error in the log; `source` says who read it.
bool IsPlainId(std::string_view id, std::string_view source);
