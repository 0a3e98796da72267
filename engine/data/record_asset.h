#pragma once
#include <functional>
#include <string>

#include "engine/data/field_reader.h"
#include "engine/data/resources.h"

// Assets that are records written as XML, such as clips and materials. The file's outermost element has the class's
// name, fields are attributes and child elements:
//   REGISTER_RECORD(AnimationClip, FIELD(length), FIELD(curves));
//   REGISTER_RECORD_ASSET(AnimationClip);
// An asset that has Prepare(complain) can work out more from its fields, and say what is wrong with them.
bool ReadRecordFile(ResourceFile file, const ClassInfo& info, void* record,
                    const std::function<void(const std::function<void(const std::string&)>&)>& prepare);

template <class T>
std::shared_ptr<T> LoadRecordAsset(ResourceFile file) {
    auto asset = std::make_shared<T>();
    asset->name = file.name;
    const auto prepare = [&](const std::function<void(const std::string&)>& complain) {
        if constexpr (requires { asset->Prepare(complain); }) asset->Prepare(complain);
    };
    return ReadRecordFile(std::move(file), ClassOf<T>(), asset.get(), prepare) ? asset : nullptr;
}

#define REGISTER_RECORD_ASSET(Class) REGISTER_ASSET(Class, ".xml", &LoadRecordAsset<Class>)
