#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/platform/input.h"

// Stands in older scenes, which listed keys here and what each should send. It sends nothing and says so in the log: a scene
// that needs its keys has to hear them otherwise.
class KeyListener : public Component {
public:
    enum class keyPressCase { onKey, onKeyDown, onKeyUp };
    struct KeyToken {
        Key key = Key::None;
        Ref<SceneObject> target;
        std::string message;
    };

    std::vector<KeyToken> tokens;
    keyPressCase listenTo = keyPressCase::onKeyUp;

    void AddToken(const KeyToken& kt) { keyHash[kt.key].push_back(kt); }
    bool GetInput(Key key) const;

    void OnStart() override;
    void OnUpdate() override;

private:
    std::map<Key, std::vector<KeyToken>> keyHash;
};
ENUM_NAMES(KeyListener::keyPressCase, onKey, onKeyDown, onKeyUp)
