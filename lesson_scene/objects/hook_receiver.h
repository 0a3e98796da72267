#pragma once
#include <string>

#include "engine/core/component.h"

// Lets the hook controls of a lesson's texts steer a 3D object without code of its own: a message with a value sets the
// animator's parameter of that name, a plain one shows the view of that name.
class HookMessageReceiver : public Component {
public:
    std::string target;  // the controls' key "target"

    void OnStart() override;

private:
    void ShowView(const std::string& view);
    void SetNumber(const std::string& parameter, float value);
    void SetBool(const std::string& parameter, bool value);
};
