#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/model_files.h"
#include "engine/render/texture.h"

struct aiScene;

// The pictures of a model, inside its file or beside it. They are decoded several at once when all are known.
class ModelPictures {
public:
    ModelPictures(const aiScene& scene, const ResourceFile& file, const ModelFiles& files);

    std::shared_ptr<Texture> Find(const std::string& name) const;  // none for a missing or broken one
    std::vector<std::string> Lost() const;                         // the names of those

private:
    struct Entry {
        std::string name, problem;
        std::shared_ptr<Texture> texture;
    };
    void Decode(Entry& entry, const aiScene& scene, const ModelFiles& files) const;

    std::map<std::string, Entry> entries_;
};
