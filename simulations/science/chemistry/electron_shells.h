#pragma once
#include <string>
#include <vector>

// How many electrons an atom has in each shell, as they are found in nature, from the innermost one.
std::vector<int> ShellsInNature(int atomicNumber);

std::string ShellsToText(const std::vector<int>& shells);  // "2 · 8 · 1"
