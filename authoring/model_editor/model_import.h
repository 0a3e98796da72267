#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/model.h"

// A model from an author's device. Each lies in a folder of its own as "model.fbx", or with all that it needs as
// "model.zip", which may hold a .glb, .gltf, .obj or .fbx.
struct ImportedModel {
    std::shared_ptr<Model> model;    // none for one that can't be used
    std::string problem, detail;     // then: the term that tells the author why, and what the log tells of it
    std::vector<std::string> files;  // beside it that it needs, named from its own folder
};

// On any thread. With a folder, the model is stored there.
ImportedModel ImportModel(const std::string& path, const std::string& storeIn = "");

std::string FindStoredModel(const std::string& folder);  // "" where there is none
