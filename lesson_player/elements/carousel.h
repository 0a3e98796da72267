#pragma once
#include "engine/animation/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/events.h"
#include "lesson_player/core/content_element.h"

// Shows one of its elements at a time, with its neighbours beside it. It is as high as the highest one needs, unless the
// lesson says how high.
// A drag to the side turns it; one upwards or downwards belongs to the list around.
class QelMCPopupCarousel : public QelModularContent, public IQelMCDisplay, public LayoutPart, public IPotentialDrag, public IBeginDrag,
                           public IDrag, public IEndDrag {
public:
    Ref<Button> prevButton, nextButton;
    Ref<RectTransform> prevHolder, currHolder, nextHolder, inactiveHolder;
    std::string initButtonAnim = "ButtonInit", midButtonAnim = "ButtonMiddle", endButtonAnim = "ButtonEnd",
                singleButtonAnim = "ButtonSingle";
    std::string prevAnim = "Previous", nextAnim = "Next", idleAnim = "Idle";
    float transitionTime = 0.5f;

    Ref<Animator> myAnimator;
    bool transitioning = false;
    int currIndex = 0;
    std::vector<Ref<IQelModularContent>> myContent;

    SceneObject* GetGO() override { return object; }
    void Initialize(const TagProperties& properties) override;
    void Show() override;
    void AddContentToDisplay(IQelModularContent* content) override;
    void AddLabel(const MCLabel& label) override;
    void AppendContent(const std::string& line) override;
    void ClosedTag() override;

    void NextBtnPress() { Go(1, nextAnim); }
    void PrevBtnPress() { Go(-1, prevAnim); }
    void UpdateButtonsAnim();

    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

    void OnUpdate() override;
    void OnDisable() override { wasCutOff_ |= std::exchange(transitioning, false); }
    float Wish(SizeKind kind, int axis) override;
    void PlaceChildren(int axis) override;

private:
    static constexpr int kItemLayer = 0, kButtonLayer = 1;

    void Go(int step, const std::string& anim);
    Routine PlayAnimAndUpdateStepParents(std::string anim);
    void Seat();
    void Put(int index, RectTransform* place);

    Ref<SceneObject> draggedAround_;  // the list that the drag was handed to
    float lettersSeen_ = 0;
    bool wasCutOff_ = false;  // hidden within a transition
};
