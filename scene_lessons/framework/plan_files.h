#pragma once
#include <string>
#include <string_view>

// The three lists that teachers can replace from outside the app: lesson plans, their tracks, and their names.
// Nothing else in the app's folders can be reached with what others hand over.

void TakeDroppedPlanFiles(const std::string& sharedFolder);
// `name` as links have it: "SDs_Heart.txt@SDs". False, with an error in the log, for any other file.
bool StorePlanFile(std::string_view name, std::string_view content);
