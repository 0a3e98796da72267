#pragma once
#include "engine/core/component.h"

// Reads what a link has brought that opened the app on iOS: lists of lesson plans, and the plan to open.
class iOS_URLSchemeLoader : public Component {
public:
    // The link stays stored until its plan is opened, too.
    static void ParseURLSchemeArgs(bool executeSDHook);

    void OnCreate() override { ParseURLSchemeArgs(true); }
    void OnFocus(bool focused) override {
        if (focused) ParseURLSchemeArgs(true);
    }
};
