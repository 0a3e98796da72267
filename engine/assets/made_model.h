/*
 * Builds a binary glTF file in memory. Each Add appends its values to one buffer, notes a view and
 * an accessor for them and returns the accessor's number, which the caller puts into the public
 * json. File comes last: it writes the collected lists into that json and joins header, text and
 * buffer.
 */
#pragma once
#include <cstring>
#include <string>
#include <vector>

#include "engine/content/json.h"
#include "engine/math/vector.h"

// Makes glTF files for tests and measurements, so that none has to lie about.
class MadeModel {
public:
    Json json = Json::Object({{"asset", Json::Object({{"version", "2.0"}})}, {"scene", 0}});

    // The number of the new accessor; `type` is "VEC3" and such, `kind` 5126 for floats, 5125 and 5121 for whole numbers.
    template <class T>
    int Add(const std::vector<T>& values, const char* type, int kind, int count) {
        Json accessor = Json::Object({{"bufferView", AddBytes(values.data(), values.size() * sizeof(T))},
                                      {"componentType", kind}, {"count", count}, {"type", type}});
        accessors_.Add(std::move(accessor));
        return int(accessors_.Items().size()) - 1;
    }
    int Add(const std::vector<Vec3>& values) { return Add(values, "VEC3", 5126, int(values.size())); }
    int AddBytes(const void* bytes, size_t size) {
        views_.Add(Json::Object({{"buffer", 0}, {"byteOffset", bytes_.size()}, {"byteLength", size}}));
        bytes_.append(static_cast<const char*>(bytes), size);
        // Rounds up to a multiple of four with zeros, so that the next view starts aligned: 13
        // bytes become 16. The view keeps the unpadded length.
        bytes_.resize((bytes_.size() + 3) / 4 * 4);
        return int(views_.Items().size()) - 1;
    }

    std::string File() {  // .glb
        json.Set("bufferViews", views_).Set("accessors", accessors_);
        json.Set("buffers", Json::Array({Json::Object({{"byteLength", bytes_.size()}})}));
        std::string text = json.Write();
        // Chunks end on multiples of four; the text is filled with spaces, which JSON ignores.
        text.resize((text.size() + 3) / 4 * 4, ' ');
        const auto number = [](size_t value) {
            const auto plain = uint32_t(value);
            return std::string(reinterpret_cast<const char*>(&plain), 4);
        };
        // 28 is the 12 bytes of the file's header and 8 for each of the two chunk headers.
        return "glTF" + number(2) + number(28 + text.size() + bytes_.size()) + number(text.size()) + "JSON" + text +
               number(bytes_.size()) + std::string("BIN\0", 4) + bytes_;
    }

private:
    Json views_ = Json::Array(), accessors_ = Json::Array();
    std::string bytes_;
};
