#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/animation.h"
#include "lesson_scene/camera/camera_views.h"

// How one model file is offered to lessons: where the model stands, how it is turned and how large it is, its clips, and the
// views from which it is seen. On the model's object. Its text is the file "setup.txt" beside the model.
//
// Each change that an author makes tells the model editor that there is something to save.
class ModelFBXSetup : public Component {
public:
    struct ModelFBXAnimationSetup {
        std::string animFBXName;  // in the model's file
        bool isExportable = true;
        std::string exportName;
        bool wrapAnim = true;
        bool isDefault = false;
    };

    // What the fields say is also what the view's camera does.
    class ModelFBXViewSetup : public Tracked {
    public:
        std::string viewName;
        Ref<IQel3DViewHandler> viewHandler;
        float scale = 1;     // of what the sliders offer
        Vec3 focusPoint{0};  // in the model's own coordinates, so that it stays on the part that it was put on
        float idealDist = 3, minZoom = 0.5f, maxZoom = 2, verticalSpread = 1;
        float initAngleX = 0, initAngleY = 0.5f;
        float angleLimitX = 360, angleMinY = 0.4f, angleMaxY = 0.9f;

        void SetName(const std::string& name);
        void SetScale(float newScale);
        void SetFocusPoint(float x, float y, float z);
        SceneObject* GetFocusPointGO() const { return viewHandler ? viewHandler->GetFocusPointGO() : nullptr; }

        using Handler = IQel3DViewHandler;
        void SetIdealDist(float value) { Set(idealDist, value, &Handler::SetViewIdealDistance); }
        void SetMinZoom(float value) { Set(minZoom, value, &Handler::SetViewMinZoomMultiplier); }
        void SetMaxZoom(float value) { Set(maxZoom, value, &Handler::SetViewMaxZoomMultiplier); }
        void SetVerticalSpread(float value) { Set(verticalSpread, value, &Handler::SetVerticalSpread); }
        void SetInitialAngleX(float value) { Set(initAngleX, value, &Handler::SetInitialAngleX); }
        void SetInitialAngleY(float value) { Set(initAngleY, value, &Handler::SetInitialAngleY); }
        void SetAngleLimitX(float value) { Set(angleLimitX, value, &Handler::SetAngleLimitX); }
        void SetAngleMinY(float value) { Set(angleMinY, value, &Handler::SetAngleMinY); }
        void SetAngleMaxY(float value) { Set(angleMaxY, value, &Handler::SetAngleMaxY); }

    private:
        void Set(float& field, float value, void (Handler::*pass)(float));
    };

    std::string id;  // of the model's folder
    Vec3 position{0}, scale{1}, eulerRotation{0};
    Ref<Animation> myAnimController;  // none: the model doesn't move
    std::vector<ModelFBXAnimationSetup> animations;
    Ref<QelCameraViewSetup> myCamViewSetup;
    Ref<SceneObject> myViewsParent;
    std::vector<std::unique_ptr<ModelFBXViewSetup>> viewSetupList;

    void InitWithDefaults(const std::string& newID);
    bool InitWithFileValues(const std::string& newID, const std::string& filePath);
    void InitializeWithFileContent(const std::string& newID, const std::string& content);
    std::string GetTextRepresentation() const;

    void ApplyTransform();
    void TransformWasEdited();
    void TransformMightHaveBeenEdited();  // by a tool that moves the object itself; the next one likewise
    void FocusPointMightHaveBeenEdited();
    Bounds GetBounds() const;  // of what is seen of the model

    void InitializeViews();
    ModelFBXViewSetup* CreateNewView();
    // Lessons name views, so each has a name of its own.
    std::string UnusedViewName(const std::string& wanted, const ModelFBXViewSetup* except = nullptr) const;
    void ShowWhole(ModelFBXViewSetup& view) const;  // sizes of models differ by thousands

    void InitializeAnimationsList();
    ModelFBXAnimationSetup* GetAnimSetup(const std::string& animName);
    void SetWrapModeOnAnimation(const std::string& animName, bool wrapping);
    void SetDefaultAnimation(const std::string& animName, bool isDefault);
    void PlayAnimation(const std::string& stateName);
    void AnimSetupChanged();

private:
    void ReadTransform(std::string_view key, std::string_view value);
    void ReadAnimation(int index, std::string_view key, std::string_view value);
    void ReadView(std::string_view key, std::string_view value);
};
