#pragma once
#include <vector>

#include "engine/data/problem.h"

// Reads every file of the app's data folder and tells each unknown class, field, path, resource and method name,
// and whatever its loaders complain about. Nothing comes to life.
std::vector<DataProblem> CheckData();
std::vector<DataProblem> CheckFile(const std::string& path);  // one, by its path below the resource roots
