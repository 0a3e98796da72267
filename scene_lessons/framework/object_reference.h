#pragma once
#include <map>
#include <string>

#include "engine/core/component.h"

// Gives its object an id that stays the same at every visit, so that saved states can point at it.
class PObjectReference : public Component {
public:
    static constexpr int IdUSize = 12;
    static constexpr std::string_view charSet = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";

    std::string IdU;  // written in the scene's file; one that is drawn at run time is another one at the next visit

    static PObjectReference* GetIdU(SceneObject* target);  // added where it has none
    static std::string NewIdU() { return RandomString(IdUSize); }
    static std::string RandomString(int size);

    bool RegIdU(const std::string& IdU);  // false when another object has it
    void UpdateIdU();

    void OnEnable() override;
    void OnStart() override;

private:
    static std::map<std::string, Ref<SceneObject>> referenceObjects;
};
