/*
 * Runs the tests and turns what a stage reports as failure into test failures.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    SetStageFailure([](const std::string& text) { ADD_FAILURE() << text; });
    return RUN_ALL_TESTS();
}
