#pragma once
#include <assimp/IOStream.hpp>
#include <assimp/IOSystem.hpp>

#include "engine/data/resources.h"

// Gives the model reader the model's own bytes and the files beside it, never any outside its root.
class ModelFiles final : public Assimp::IOSystem {
public:
    explicit ModelFiles(const ResourceFile& file);

    const std::string& MainFile() const { return main_; }
    // A picture or buffer as the model names it: also by its mere file name, since many hold paths of the machine they
    // were made on.
    std::optional<std::string> ReadBeside(std::string name) const;

    bool Exists(const char* name) const override;
    char getOsSeparator() const override { return '/'; }
    Assimp::IOStream* Open(const char* name, const char* mode) override;
    void Close(Assimp::IOStream* stream) override { delete stream; }

private:
    const ResourceFile& file_;
    std::string main_, folder_;
};
