/*
 * Builds devices for the tests from pairs of a part name and its seconds, all on one stage. The
 * control is added after the clips, so they are in place when it arrives. A part of 2 seconds has
 * 20 frames.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/framework/timeline/animator_control.h"

// For tests: a stage, and devices whose parts last so many seconds of 10 frames each.
class Timeline : public testing::Test {
protected:
    AnimatorControl* Make(const std::vector<std::pair<std::string, float>>& parts, WrapMode wrap = WrapMode::Once) {
        SceneObject* object = SceneObject::Create("Device");
        auto* animation = object->Add<Animation>();
        for (const auto& [name, seconds] : parts) {
            auto clip = std::make_shared<AnimationClip>();
            clip->name = name;
            clip->length = seconds;
            clip->frameRate = 10;
            clip->wrap = wrap;
            animation->AddClip(clip);
        }
        return object->Add<AnimatorControl>();
    }

    Stage stage;
};
