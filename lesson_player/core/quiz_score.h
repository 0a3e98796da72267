#pragma once
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/label.h"

// On a report card: how well the learner has answered the lesson's quizzes until now.
class QuizScore : public Component {
public:
    Ref<TextGraphic> points;  // right answers and all answers
    Ref<TextGraphic> percent;
    Ref<Image> ring;          // filled by the share of right answers
    Ref<SceneObject> words, wordsBefore;  // beside the figures, and in their place before the first answer

    // Of several signs the one with the highest demand that is met is seen.
    struct Award {
        float leastShare = 0;
        Ref<SceneObject> sign;
    };
    std::vector<Award> awards;

    void OnEnable() override;
    void Show(int right, int wrong);
};
