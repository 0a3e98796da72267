#pragma once
#include <string>
#include <vector>

#include "engine/data/problem.h"

// Packs a folder of templates, models, pictures, sounds and scenes as an asset bundle. `needs` are files of bundles that
// its own may use. A folder with problems isn't packed: what doesn't load here wouldn't on a learner's device either.
std::vector<DataProblem> PackBundle(const std::string& folder, const std::string& file, const std::vector<std::string>& needs = {});
