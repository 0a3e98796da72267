/*
 * Collects the names of all pictures that a scene's materials use and decodes each once, on up to
 * four threads. The constructor does all the work, so Find and Lost only look at finished entries.
 * Each entry ends with a texture, or with none and a problem that says why.
 */
#include "engine/assets/model_pictures.h"

#include <assimp/material.h>
#include <assimp/scene.h>

#include <atomic>
#include <thread>

#include "engine/core/log.h"
#include "engine/platform/picture.h"

ModelPictures::ModelPictures(const aiScene& scene, const ResourceFile& file, const ModelFiles& files) {
    for (unsigned i = 0; i < scene.mNumMaterials; ++i) {
        for (int kind = aiTextureType_DIFFUSE; kind <= AI_TEXTURE_TYPE_MAX; ++kind) {
            aiString name;
            if (scene.mMaterials[i]->GetTexture(aiTextureType(kind), 0, &name) != aiReturn_SUCCESS || !name.length) continue;
            // Several materials may use one picture; the map keeps a single entry for it.
            entries_[name.C_Str()].name = name.C_Str();
        }
    }
    std::vector<Entry*> waiting;
    // Pointers into a map stay valid, and nothing is added to it from here on.
    for (auto& [name, entry] : entries_) waiting.push_back(&entry);
    std::atomic<size_t> next = 0;
    const auto work = [&] {
        // The atomic counter gives each index to one thread, so no two threads write the same
        // entry.
        for (size_t i; (i = next++) < waiting.size();) Decode(*waiting[i], scene, files);
    };
    // This thread works too: one picture starts no others, 5 start two, 8 or more start three.
    std::vector<std::thread> others(std::min<size_t>(3, waiting.size() / 2));
    for (std::thread& other : others) other = std::thread(work);
    work();
    for (std::thread& other : others) other.join();
    // Logged after the joins, from one thread and in the order of names.
    for (const auto& [name, entry] : entries_) {
        if (!entry.problem.empty()) LogError("Model: ", file.path, ": the picture \"", name, "\" ", entry.problem);
    }
}

// Some programs store pixels as they are: blue, green, red, opacity from the top.
static Picture FromPixels(const aiTexture& texture) {
    Picture picture(int(texture.mWidth), int(texture.mHeight));
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // Assimp's rows start at the top and ours at the bottom, so y = 0 takes the last row.
            const aiTexel& from = texture.pcData[size_t(picture.height - 1 - y) * texture.mWidth + size_t(x)];
            uint8_t* to = picture.At(x, y);
            to[0] = from.r, to[1] = from.g, to[2] = from.b, to[3] = from.a;
        }
    }
    return picture;
}

void ModelPictures::Decode(Entry& entry, const aiScene& scene, const ModelFiles& files) const {
    std::optional<Picture> picture;
    const aiTexture* inside = scene.GetEmbeddedTexture(entry.name.c_str());
    // In Assimp a height of 0 marks a compressed file, whose size in bytes stands in mWidth.
    if (inside && inside->mHeight > 0) {
        // Tested before FromPixels asks for memory of that size.
        if (inside->mWidth > unsigned(kMaxPictureSide) || inside->mHeight > unsigned(kMaxPictureSide)) {
            entry.problem = "is too large";
            return;
        }
        picture = FromPixels(*inside);
    } else if (inside) {
        const auto* bytes = reinterpret_cast<const uint8_t*>(inside->pcData);
        picture = DecodePicture(Bytes(bytes, bytes + inside->mWidth), &entry.problem);
    } else if (const auto bytes = files.ReadBeside(entry.name)) {
        picture = DecodePicture(AsBytes(*bytes), &entry.problem);
    } else {
        entry.problem = "is missing";
    }
    if (!picture) return;
    entry.texture = std::make_shared<Texture>(std::move(*picture));
    entry.texture->SetWrap(TextureWrap::Repeat);
}

std::vector<std::string> ModelPictures::Lost() const {
    std::vector<std::string> lost;
    for (const auto& [name, entry] : entries_) {
        if (!entry.texture) lost.push_back(name);
    }
    return lost;
}

std::shared_ptr<Texture> ModelPictures::Find(const std::string& name) const {
    const auto found = entries_.find(name);
    return found == entries_.end() ? nullptr : found->second.texture;
}
