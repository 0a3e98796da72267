#pragma once
#include <vector>

#include "engine/data/problem.h"
#include "engine/data/resources.h"

// Reads every file of the app's data folder and tells each unknown class, field, path, resource and method name,
// and whatever its loaders complain about. Nothing comes to life.
std::vector<DataProblem> CheckData();
std::vector<DataProblem> CheckFile(const std::string& path);  // one, by its path below the resource roots
std::vector<DataProblem> CheckPackage(const std::shared_ptr<ResourceRoot>& package);
