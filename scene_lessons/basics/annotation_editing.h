#pragma once

// Whether the learner is drawing or writing into the scene: camera, pointer messages and scrubbers pause meanwhile.
class AnnotationEditing {
public:
    inline static bool editing = false;
};
