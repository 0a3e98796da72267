#pragma once
#include <string>

// Opens an experience file from anywhere on the disk. Its pictures and sounds lie beside it, as in a package; the package's
// terms, picture and description are found there or one folder above. While the app runs, each change of the file shows
// at once.
bool OpenExperience(const std::string& file, int step, const std::string& language, bool hasOwnData);
