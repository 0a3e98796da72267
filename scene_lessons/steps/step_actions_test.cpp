#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "scene_lessons/camera_input/object_views/selectable_object.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "scene_lessons/steps/activation.h"
#include "scene_lessons/steps/animation.h"
#include "scene_lessons/steps/camera_target.h"
#include "scene_lessons/steps/legacy_conversion.h"
#include "scene_lessons/steps/legacy_rules.h"
#include "scene_lessons/steps/looks.h"
#include "scene_lessons/steps/messages.h"
#include "scene_lessons/steps/model_views.h"
#include "scene_lessons/steps/placing.h"
#include "scene_lessons/steps/step_table_commands.h"

// Writes down the messages that reach it.
class HeardMessages : public Component {
public:
    // One string for all instances and all tests of the program, so leftovers have to be taken out
    // before anything is compared. Each entry ends in a space, which the expected texts repeat.
    inline static std::string heard;
    void Hear(std::string text) { heard += "text:" + text + " "; }
    void Hear() { heard += "none "; }
    void HearNumber(float number) { heard += Concat("number:", number, " "); }
    void OnEnable() override { heard += "on "; }
    void OnDisable() override { heard += "off "; }
    static std::string Take() { return std::exchange(heard, {}); }
};
// Hear is registered in both forms under one name: a message sent with a text is written down as
// "text:hello", one sent without as "none".
REGISTER_COMPONENT(HeardMessages, OVERLOAD(Hear), OVERLOAD(Hear, std::string), METHOD(HearNumber));

// A scene whose step "one" has the actions under test; "other" has none.
class StepActions : public testing::Test {
protected:
    // The table gets a single record, "one" with Holder. No record exists for "other", so
    // selecting it just leaves "one".
    void Load(const std::string& actions, const std::string& things) {
        stage.Load(Concat("<scene>", things, R"(<object name="Holder">)", actions, R"(</object>
            <object name="StepSetupManager"><StepSetupManager><sceneSetup><StepSetupObjs stepID="one" setupObjs="/Holder"/>
            </sceneSetup></StepSetupManager></object></scene>)"));
        StepSetupManager::Instance();
        // Loading enables the listeners, which write "on "; dropping that lets a test start from
        // an empty string.
        HeardMessages::Take();
    }
    static void Go(const char* step) { StepSetupManager::SelectStep(step); }
    // Gives one digit for each name, in the order of the names. The lookup has to include inactive
    // objects, since those are the ones that give a 0.
    static std::string Active(std::initializer_list<const char*> names) {
        std::string text;
        for (const char* name : names) text += FindObjectWithInactive(name)->IsActiveSelf() ? '1' : '0';
        return text;
    }
    Stage stage;
};

TEST_F(StepActions, SwitchObjects) {
    // The digits stand for On and Off, in that order. In the first row 10 becomes 11 in the step
    // and 00 after it: leaving switches both off, even On, which was on before. With deactivate
    // the same action runs the other way round, and the shut-off row stays at 00 after the step.
    // The last row lists an empty item, which changes nothing but must be logged with the holder's
    // name.
    const struct {
        const char *action, *before, *entered, *left, *warning;
    } cases[] = {
        {R"(<SSActivateGOs objectsToActivate="/On; /Off"/>)", "10", "11", "00", nullptr},
        {R"(<SSActivateGOs objectsToActivate="/On; /Off" deactivate="true"/>)", "10", "00", "11", nullptr},
        {R"(<SSDeactivateGOs objectsToDeactivate="/On; /Off"/>)", "10", "00", "11", nullptr},
        {R"(<SSShutoffAfterInitialization objectsToDeactivate="/On; /Off"/>)", "10", "00", "00", nullptr},
        {R"(<SSActivateGOs><objectsToActivate><item/></objectsToActivate></SSActivateGOs>)", "10", "10", "10", "NULL GO Holder"},
    };
    for (const auto& [action, before, entered, left, warning] : cases) {
        // Each row loads objects of the same names, so the former ones have to go first, or a
        // lookup by name could find them instead.
        for (SceneObject* root : RootObjects()) root->DestroyNow();
        Load(action, R"(<object name="On"/><object name="Off" active="false"/>)");
        EXPECT_EQ(Active({"On", "Off"}), before);
        // The second round selects the step that is already current, and must find the same state
        // as the first.
        for (const char* step : {"one", "one"}) {
            Go(step);
            EXPECT_EQ(Active({"On", "Off"}), entered) << action;
        }
        Go("other");
        EXPECT_EQ(Active({"On", "Off"}), left) << action;
        EXPECT_TRUE(!warning || stage.Logged(warning));
    }
}

TEST_F(StepActions, RestartObjectsAndSwitchComponents) {
    // Thing is listed for the camera switch but has no Camera, and the second entry asks for a
    // type called Nothing. Neither may keep the camera of Eye from being switched.
    Load(R"(<SSResetGOs objectsToReset="/Thing"/><SSActivateComponents><typesToSearch>
            <ComponentTypes desiredType="Camera" objects="/Eye; /Thing" disable="true"/><ComponentTypes desiredType="Nothing" objects="/Eye"/>
            </typesToSearch></SSActivateComponents>)",
         R"(<object name="Thing"><HeardMessages/></object><object name="Eye"><Camera/></object>)");
    Go("one");
    // The restart is an off and an on within the selection itself, with no frame run in between.
    // Leaving restarts nothing, hence the empty text further down.
    EXPECT_EQ(HeardMessages::Take(), "off on ");
    EXPECT_FALSE(FindObject("Eye")->Get<Camera>()->IsEnabled());
    Go("other");
    EXPECT_EQ(HeardMessages::Take(), "");
    EXPECT_TRUE(FindObject("Eye")->Get<Camera>()->IsEnabled());
}

TEST_F(StepActions, SendMessages) {
    Load(R"(<SSSendMessage messageTarget="/Thing" sendOnEnter="Hear" onEnterParamenter="hello" sendOnExit="Hear"/>
            <SSSendFloatMessage messageTarget="/Thing" sendOnEnter="HearNumber" sendOnRefresh="HearNumber" onRefreshParameter="0.5"/>)",
         R"(<object name="Thing"><HeardMessages/></object>)");
    Go("one");
    // Both actions send on entering, in the order in which they stand on Holder. The number action
    // has no parameter for entering, so 0 arrives.
    EXPECT_EQ(HeardMessages::Take(), "text:hello number:0 ");
    Go("one");
    // Selecting the current step again is a refresh. The text action names no message for that and
    // stays silent, while the number action sends its 0.5.
    EXPECT_EQ(HeardMessages::Take(), "number:0.5 ");
    Go("other");
    EXPECT_EQ(HeardMessages::Take(), "none ");
}

TEST_F(StepActions, ComeLaterAfterCertainSteps) {
    Load(R"(<SSDelayedSetup stepsToTriggerSlowTransition="slow" dependents="/Later"/>)",
         R"(<object name="Later"><SSSendMessage messageTarget="/Thing" sendOnEnter="Hear" onEnterParamenter="in" sendOnExit="Hear" onExitParamenter="out"/></object>
            <object name="Thing"><HeardMessages/></object>)");
    // Nothing was selected before, so this is no slow transition and the message comes at once.
    // Only the way from "slow" to "one" brings the delay.
    Go("one");
    EXPECT_EQ(HeardMessages::Take(), "text:in ");
    Go("slow");
    HeardMessages::Take();
    Go("one");
    // The delay ends between the two runs: nothing has come after 0.9 seconds, and the message is
    // there after 1.1.
    stage.Run(0.9f);
    EXPECT_EQ(HeardMessages::Take(), "");
    stage.Run(0.2f);
    EXPECT_EQ(HeardMessages::Take(), "text:in ");
    Go("slow");
    Go("one");
    HeardMessages::Take();
    Go("other");  // too early: it still comes before it goes
    EXPECT_EQ(HeardMessages::Take(), "text:in text:out ");
    // Leaving has used up the waiting entry, so no second "in" may arrive when the delay would
    // have ended.
    stage.Run(2);
    EXPECT_EQ(HeardMessages::Take(), "");
}

TEST_F(StepActions, BringBackTheLooksFromBeforeTheStep) {
    // Two entries colour the same box, and the later one, green, wins. The third has material
    // index 7, and the expected looks show no trace of it.
    Load(R"(<SSChangeMatColor><colors><StepMatColorSetup highlightable="/Box" color="#FF0000"/><StepMatColorSetup highlightable="/Box" color="#00FF00"/>
              <StepMatColorSetup highlightable="/Box" materialIndex="7"/></colors></SSChangeMatColor>
            <SSSetAmbientLight ambientLightToSet="#0000FF"/><SSSetACameraBackgroundColor newBackGround="#00FFFF"/>)",
         R"(<object name="Box"><MeshRenderer mesh="shapes/box"/></object>
            <object name="Eye" tag="MainCamera"><Camera background="#102030"/></object>)");
    auto* box = FindObject("Box")->Get<Renderer>();
    box->SetMaterial(std::make_shared<Material>("Custom/UnlitDiffuse"));
    box->OwnMaterial()->SetColor(Color::FromBytes(1, 2, 3));
    // Joins the box colour, the ambient colour, the ambient mode as a number and the camera
    // background, so one comparison covers everything that the three actions touch.
    const auto looks = [&] {
        return Concat(FormatColor(box->OwnMaterial()->GetColor()), FormatColor(TheEnvironment().ambientColor), int(TheEnvironment().ambient),
                      FormatColor(Camera::Main()->background));
    };
    const std::string before = looks();
    Go("one");
    const std::string entered = looks();
    EXPECT_EQ(entered, "#00FF00FF#0000FFFF1#00FFFFFF");
    Go("one");
    // Enters once more with no leaving in between. An action that stored the current looks at each
    // entry would now take green for the former colour, and the last comparison would fail.
    StepSetupManager::ExecuteSSEnterOutsideCycle("one");
    EXPECT_EQ(looks(), entered);
    Go("other");
    EXPECT_EQ(looks(), before);
}

TEST_F(StepActions, BringBackMaterialsAndTextures) {
    Load(R"(<SSChangeMaterial/><SSChangeTexture targetMesh="/Other"/>)",
         R"(<object name="Box"><MeshRenderer mesh="shapes/box"/></object><object name="Other"><MeshRenderer mesh="shapes/box"/></object>)");
    auto* box = FindObject("Box")->Get<Renderer>();
    auto* other = FindObject("Other")->Get<Renderer>();
    // Made here and not in the scene text, so that identity can be checked: the same material
    // object must be put in and later brought back.
    const auto former = std::make_shared<Material>("Custom/UnlitDiffuse"), shown = std::make_shared<Material>("Custom/UnlitDiffuse");
    box->SetMaterial(former);
    other->SetMaterial(std::make_shared<Material>("Custom/UnlitDiffuse"));
    FindObject("Holder")->Get<SSChangeMaterial>()->setup = {box, shown};
    const auto texture = FindObject("Holder")->Get<SSChangeTexture>()->newTexture = Texture::Plain("white");
    Go("one");
    // Now shown is already on the box, and must not be remembered as the former material.
    Go("one");
    EXPECT_EQ(box->SharedMaterial(), shown);
    EXPECT_EQ(other->OwnMaterial()->GetTexture(), texture);
    Go("other");
    EXPECT_EQ(box->SharedMaterial(), former);
    EXPECT_NE(other->OwnMaterial()->GetTexture(), texture);
}

TEST_F(StepActions, PlaceThingsAndCopies) {
    Load(R"(<SSSetTransformPosition target="/Thing" position="1 2 3" fixate="true"/><SSInstantiate PrefabToInstantiate="/Original" targetParent="/Thing"/>)",
         R"(<object name="Thing"/><object name="Original" position="0 1 0"/>)");
    Transform* thing = FindObject("Thing")->transform;
    // A hundred visits, each with a repeated selection, must not pile up copies. After the frame
    // Thing has just the one of the current visit.
    for (int i = 0; i < 100; ++i) {
        Go("one");
        Go("one");
        stage.Frame();
        EXPECT_EQ(thing->object->ChildCount(), 1);
        Go("other");
    }
    // Runs a frame before the count, so that the copy of the last visit has had time to go.
    stage.Frame();
    EXPECT_EQ(thing->object->ChildCount(), 0);
    Go("one");
    // With fixate the step holds the position: pushed away, Thing is back at 1 2 3 within 0.1
    // seconds. The same push after leaving lasts.
    thing->SetPosition(Vec3(9));
    stage.Run(0.1f);
    EXPECT_EQ(thing->Position(), Vec3(1, 2, 3));
    Go("other");
    thing->SetPosition(Vec3(9));
    stage.Run(0.1f);
    EXPECT_EQ(thing->Position(), Vec3(9));
}

TEST_F(StepActions, PlayStatesOfModels) {
    stage.AddResource("Rise.xml", R"(<AnimationClip><curves><AnimationCurve field="Transform.position" keys="0: 0 0 0; 1: 0 10 0" shape="Linear"/></curves></AnimationClip>)");
    stage.AddResource("Moves.xml", R"(<AnimatorController><layers><AnimatorLayer name="Base"><states><AnimatorState name="Rest" clip="Rise" speed="0"/>
        <AnimatorState name="Up" clip="Rise"/></states></AnimatorLayer></layers></AnimatorController>)");
    Load(R"(<SSAnimator><animators><AnimatorSetup target="/Lift" enter="Up" speed="0" timeToRewind="0.5"/></animators></SSAnimator>)",
         R"(<object name="Lift"><Animator controller="Moves"/></object>)");
    const Transform* lift = FindObject("Lift")->transform;
    Go("one");
    stage.Run(0.5f);
    // Up rises 10 in one second along a straight line, so half a second gives 5. The speed of 0 in
    // the set-up therefore does not halt the state.
    EXPECT_NEAR(lift->Position().y, 5, 0.01f);
    Go("other");
    stage.Run(0.5f);
    // The rewind takes 0.5 seconds, so the lift is down again at the end of this run.
    EXPECT_NEAR(lift->Position().y, 0, 0.01f);
}

TEST_F(StepActions, ShowModelsInOtherWays) {
    Load(R"(<SSShowCut CuttedObjects="/Heart"/><SSFadeAndHighlight Transparencies="/Body; /Glass"><highlights>
            <StepHighlightSetup highlightable="/Heart" color="#FF0000"/></highlights></SSFadeAndHighlight><SSMOToggleAct mots="/Heart"/>)",
         R"(<object name="Heart"><MOShowCutted/><MOToggleActive startsOn="false" getMeshes="false" getCuts="false"/><MOHighlight/>
              <object name="WholeMesh"/><object name="Cutted" active="false"/><object name="Highlight" active="false"/></object>
            <object name="Body"><MOAlphaControl alphaForTransparent="0.7"/></object>
            <object name="Glass"><MOAlphaControl alphaForTransparent="0.9"/></object>)");
    auto *body = FindObject("Body")->Get<MOAlphaControl>(), *glass = FindObject("Glass")->Get<MOAlphaControl>();
    EXPECT_EQ(Active({"WholeMesh", "Cutted"}), "10");
    // Repeated visits would show a value that is saved wrongly: body has to go from 0.7 to 0.2 and
    // back each time, not stay at 0.2 after the second.
    for (int i = 0; i < 3; ++i) {
        // Being see-through already, glass keeps its own 0.9 in the step, where body gets 0.2.
        // Leaving makes both opaque, so this has to be set anew for each visit.
        glass->ShowTransparent();
        Go("one");
        Go("one");
        EXPECT_EQ(glass->alphaForTransparent, 0.9f);  // it was see-through before
        EXPECT_EQ(Active({"WholeMesh", "Cutted", "Highlight"}), "011");
        EXPECT_TRUE(body->alpha && glass->alpha);
        EXPECT_EQ(body->alphaForTransparent, 0.2f);
        Go("other");
        EXPECT_EQ(Active({"WholeMesh", "Cutted", "Highlight"}), "100");
        EXPECT_FALSE(body->alpha || glass->alpha);
        EXPECT_EQ(body->alphaForTransparent, 0.7f);
    }
}

// ---- menus of view modes ----

// Stands in for the real interface as long as it lives.
class OtherInterface : public LessonInterface {
public:
    OtherInterface() { Set(this); }
    ~OtherInterface() override { Set(former); }

private:
    LessonInterface* former = &Get();
};

class HeardMenus : public OtherInterface {
public:
    std::string heard;
    // Kept when the menu is created, so that a test can press a button by calling it with the
    // button's id.
    Callback<const std::string&> click;

    void CreateToggleMenu(const std::string& menu, const std::vector<ToggleMenuButtonSpec>& buttons, Callback<const std::string&> clicked) override {
        heard += Concat("make:", menu, buttons.size(), " ");
        click = std::move(clicked);
    }
    void ShowToggleMenu(const std::string&, const std::string& active) override { heard += "show:" + active + " "; }
    void MarkToggleMenu(const std::string&, const std::string& active) override { heard += "mark:" + active + " "; }
    void HideToggleMenu(const std::string&) override { heard += "hide "; }
    std::string Take() { return std::exchange(heard, {}); }
};

TEST_F(StepActions, OfferViewModes) {
    // Has to exist before Load, because the menu is created during it. The first Take already
    // finds it, with two buttons and the name of the holder.
    HeardMenus menus;
    stage.AddResource("Translation/Views.xml", R"(<messages v="1"><message id="whole"><language type="EN">Whole</language></message>
        <message id="cut"><language type="EN">Cut</language></message></messages>)");
    Load(R"(<SSViewMode commonDictionary="Views"><views><ViewMode menuName="whole" otherActives="/ShowA"/>
            <ViewMode menuName="cut" otherActives="/ShowB" ToSelect="/B"/></views></SSViewMode>)",
         R"(<object name="A" active="false"/><object name="B" active="false"/><object name="ShowA"><SSActivateGOs objectsToActivate="/A"/></object>
            <object name="ShowB"><SSActivateGOs objectsToActivate="/B"/></object>)");
    EXPECT_EQ(menus.Take(), "make:Holder2 ");
    Go("one");
    // View 0 is the starting mode: the menu is shown, its button is marked, and the action on
    // ShowA switches A on.
    EXPECT_EQ(menus.Take() + Active({"A", "B"}), "show:vm0 mark:vm0 10");
    menus.click("vm1");
    // The old view is left first, which switches A off, and then the new one is entered, which
    // switches B on.
    EXPECT_EQ(menus.Take() + Active({"A", "B"}), "mark:vm1 01");
    Go("other");
    EXPECT_EQ(menus.Take() + Active({"A", "B"}), "hide hide 00");
    // An id with no view behind it is logged, with the menu's name in brackets.
    menus.click("vm7");
    EXPECT_TRUE(stage.Logged("Key not found on ViewMode vm7 [Holder]"));
}

// ---- rules of older lessons ----

TEST(LegacyRules, FollowTheStateOfTheirObject) {
    Stage stage;
    // Clears what earlier tests have left. It comes before the load because the "on " that loading
    // writes is itself checked below.
    HeardMessages::Take();
    // Conditions are accepted in any mix of case, option words with spaces around them, and
    // numbers with a decimal comma.
    stage.Load(R"(<scene><object name="Thing"><HeardMessages/><Light intensity="2"/></object><object name="Step - 12"><StepObjectBehavior><Behaviours>
        <ObjectBehaviourAtribute condition="START" target="/Thing" inputOne="Hear" inputTwo="open"/>
        <ObjectBehaviourAtribute condition="idle" target="/Thing" command="SendMessageFLT" inputOne="HearNumber" inputTwo="x"/>
        <ObjectBehaviourAtribute condition="idle" target="/Thing" command="SendMessageFLT" inputOne="HearNumber" inputTwo="0,5"/>
        <ObjectBehaviourAtribute condition="end" target="/Thing" inputOne="Nobody"/>
        <ObjectBehaviourAtribute condition="end" target="/Thing" command="SetPosition" inputOne="3" inputTwo=" SetY "/>
        <ObjectBehaviourAtribute condition="end" target="/Thing" command="ChangeLightValue" inputOne="3" inputTwo="GroupMultiply"/>
        <ObjectBehaviourAtribute condition="sleep" target="/Thing" command="ToggleActive" inputTwo=" OFF "/>
        </Behaviours></StepObjectBehavior></object></scene>)");
    SceneObject *object = FindObject("Step - 12"), *thing = FindObject("Thing");
    EXPECT_EQ(HeardMessages::Take(), "on ");
    object->SendMessage("OpenState");
    EXPECT_EQ(HeardMessages::Take(), "text:open ");
    stage.Run(3.1f);
    // Both idle rules are due by now, but "x" is no number and sends nothing, while "0,5" arrives
    // as 0.5.
    EXPECT_EQ(HeardMessages::Take(), "number:0.5 ");
    object->SendMessage("OpenState");
    stage.Run(1);
    // Closing runs the end rules at once: the height becomes 3 and the light 2 * 3 = 6, where 18
    // would mean that the rule had run twice. The sleep rule waits, so Thing is still active here
    // and goes within the next 2.1 seconds.
    object->SendMessage("CloseState");
    EXPECT_TRUE(stage.Logged("nobody on Thing answers the message Nobody"));
    EXPECT_EQ(thing->transform->Position(), Vec3(0, 3, 0));
    EXPECT_EQ(thing->Get<Light>()->intensity, 6);
    EXPECT_TRUE(thing->IsActive());
    stage.Run(2.1f);
    EXPECT_FALSE(thing->IsActive());
}

TEST(LegacyRules, FadeTheCamerasBackground) {
    Stage stage;
    stage.Load(R"(<scene><object name="Eye" tag="MainCamera"><Camera background="#000000"/></object>
        <object name="Step"><StepObjectBehavior/><SOCameraColor stepColor="#FFFFFF"/></object></scene>)");
    stage.Frame();
    FindObject("Step")->SendMessage("Open");
    stage.Frame(10);
    // Turns the fade round twice in its middle, with no frame in between. It must still reach
    // white and afterwards return to black, so the half-faded colour may not be taken for the
    // original one.
    FindObject("Step")->SendMessage("Close");
    FindObject("Step")->SendMessage("Open");
    stage.Frame(26);
    EXPECT_EQ(FormatColor(Camera::Main()->background), "#FFFFFFFF");
    FindObject("Step")->SendMessage("Close");
    stage.Frame(26);
    EXPECT_EQ(FormatColor(Camera::Main()->background), "#000000FF");
}

// ---- the camera, and animations that the learner plays ----

TEST_F(StepActions, LetTheCameraSelect) {
    Load(R"(<SSSetCameraTarget target="/Heart" instantMove="true"/><SSSetCameraProperties targetCam="/Eye" orthographic="true" backgroundColor="#FF0000"/>)",
         R"(<object name="Eye" tag="MainCamera"><Camera/><MCam/></object>
            <object name="Viewpoint" position="0 0 -4"/><object name="Heart"><BoxCollider/><MCTGDefault cameraPosition="/Viewpoint"/></object>)");
    stage.Frame();
    Go("one");
    EXPECT_EQ(MCam::GetInstance()->GetSelectedTargetObject(), FindObject("Heart"));
    EXPECT_TRUE(Camera::Main()->orthographic);
    stage.Run(2);
    // Heart's cameraPosition is Viewpoint at z = -4, so that is where the camera has to end up.
    EXPECT_NEAR(Camera::Main()->transform->Position().z, -4, 0.1f);
    Go("other");
    EXPECT_FALSE(Camera::Main()->orthographic);
    // The action now points at an object that is gone. Getting through the selection and one frame
    // is all that is asked of it here.
    FindObject("Heart")->DestroyNow();
    Go("one");
    stage.Frame();
}

TEST_F(StepActions, GiveTheLearnerASliderForAnAnimation) {
    stage.AddResource("Rise.xml", R"(<AnimationClip><curves><AnimationCurve field="Transform.position" keys="0: 0 0 0; 10: 0 10 0" shape="Linear"/></curves></AnimationClip>)");
    stage.AddResource("Moves.xml", R"(<AnimatorController><layers><AnimatorLayer name="Base"><states><AnimatorState name="Up" clip="Rise"/></states></AnimatorLayer></layers></AnimatorController>)");
    Load(R"(<SSShowAnimationSlider animator="/Lift" animationToControl="Up" normalizedInitTime="0.5"/>)",
         R"(<object name="Lift"><Animator controller="Moves"/></object>)");
    const Transform* lift = FindObject("Lift")->transform;
    for (int i = 0; i < 3; ++i) {
        Go("one");
        stage.Run(1);
        // The clip rises 10 in 10 seconds and starts in its middle, at 5, so one second later it
        // is at 6. Each visit has to start from 5 again.
        EXPECT_NEAR(lift->Position().y, 6, 0.1f);
        Go("other");
        EXPECT_FALSE(FindObject("MOAnimationSlider"));
    }
    Go("one");
    // Pressed before a frame has run, so the lift still stands at its starting height of 5 a
    // second later.
    FindObject("PlayPauseBtn")->Get<Button>()->Click();
    stage.Run(1);
    EXPECT_NEAR(lift->Position().y, 5, 0.1f);
    EXPECT_FALSE(FindObject("IconPause"));
}

// ---- what stands around the scene ----

TEST_F(StepActions, HideTheSidePanelForAWhile) {
    Load("<SSHideText/>", "");
    ContentMenu::UnlockPanel();
    // The panel may come back only if it was showing before the step. The repeated selection finds
    // it hidden already, which must not count as its former state.
    for (const bool wasShowing : {true, false}) {
        ContentMenu::Show(wasShowing ? 0.4f : 0, false);
        for (const char* step : {"one", "one"}) {
            Go(step);
            EXPECT_FALSE(ContentMenu::IsShowing());
        }
        Go("other");
        EXPECT_EQ(ContentMenu::IsShowing(), wasShowing);
    }
}

TEST_F(StepActions, PressThePedagogicalPopUpOnceItHasWaited) {
    struct Pressed : OtherInterface {
        int count = 0;
        void PressPedagogicalPopUp() override { ++count; }
    } pressed;
    Load(R"(<SSClickPedagogicalPopup delayInSeconds="0.5"/>)", "");
    // The first visit ends after 0.2 of the 0.5 seconds, and no press may follow it. The second is
    // long enough. The third is too, yet the count stays at 1, as the action presses once and not
    // at every visit.
    const std::pair<float, int> visits[] = {{0.2f, 0}, {1, 1}, {1, 1}};  // seconds, and presses until then
    for (const auto& [seconds, count] : visits) {
        Go("one");
        stage.Run(seconds);
        Go("other");
        stage.Run(1);
        EXPECT_EQ(pressed.count, count);
    }
}

TEST_F(StepActions, OfferThePopUpsOfAnotherStep) {
    struct Offered : OtherInterface {
        std::string step;
        void SetUpPopUps(const std::string& stepID) override { step = stepID; }
    } offered;
    Load(R"(<SSPopUpTriggerButton virtualStepID="elsewhere"/>)", "");
    Go("one");
    offered.SetUpPopUps("one");  // by whoever selected the step
    // The step's own pop-ups were set after the action was entered. For "elsewhere" to win, the
    // action has to make its call within these two frames.
    stage.Frame(2);
    EXPECT_EQ(offered.step, "elsewhere");
    Go("one");
    // Leaving before a frame has run must drop the waiting call, or "elsewhere" would replace the
    // pop-ups of the next step.
    Go("other");
    offered.SetUpPopUps("other");
    stage.Frame(2);
    EXPECT_EQ(offered.step, "other");
}

// ---- aids for authors ----

TEST_F(StepActions, TheStepTableIsTidiedWithoutLosingItsOtherObjects) {
    Load("", R"(<object name="A"><SSSetCameraTarget target="/B"/></object><object name="B"/><object name="Empty"><SSSetCameraTarget/></object>)");
    StepSetupManager* manager = StepSetupManager::Instance();
    SceneObject *a = FindObject("A"), *b = FindObject("B");
    manager->sceneSetup = {{"full", a}, {"empty", FindObject("Empty")}};
    // Holds a missing object, a camera with a target, one without, and a plain object. Empty
    // stands in both records, so once it is destroyed the second record has nothing left and goes
    // too.
    manager->sceneSetup[0].setupObjs = {nullptr, a, FindObject("Empty"), b};
    StepTableCommands::PurgeEmptyCameraTarget();
    ASSERT_EQ(manager->sceneSetup.size(), 1u);
    EXPECT_EQ(manager->sceneSetup[0].setupObjs, (std::vector<Ref<SceneObject>>{a, b}));
    StepTableCommands::CheckCameraOrder();
    // The camera target sits on a, and b is only what it looks at, so a moves to the end.
    EXPECT_EQ(manager->sceneSetup[0].setupObjs, (std::vector<Ref<SceneObject>>{b, a}));
}

TEST_F(StepActions, TheStepTableTakesOverWhatALessonManagerSelects) {
    Load("", R"(<object name="Heart"><SelectableObject/></object><object name="UniqueLessonManager"><DefaultUniqueImplementation defaultSelect="/Heart">
        <stepsSetup><StepSetup stepID="one" toSelect="/Heart"/></stepsSetup></DefaultUniqueImplementation></object>)");
    EXPECT_TRUE(UniqueLessonManager::Instance()->defaultSelect);
    StepTableCommands::MakeObjects();
    // Holder was in the record before, so the new object is the last one.
    const SceneObject* made = StepSetupManager::Instance()->sceneSetup[0].setupObjs.back();
    EXPECT_EQ(made->Get<SSSetCameraTarget>()->target.Get(), FindObject("Heart"));
    EXPECT_EQ(made->Get<SSActivateGOs>()->objectsToActivate.size(), 1u);
}

TEST(LegacyRules, BecomeActionsOfTheStepTable) {
    Stage stage;
    stage.Load(R"(<scene><object name="Thing"><HeardMessages/><MOToggleActive/></object><object name="Other"/>
        <object name="Steps"><object name="Step - 12"><StepObjectBehavior showPH="true"><Behaviours>
          <ObjectBehaviourAtribute condition="Start" target="/Thing" command="SendMessageFLT" inputOne="HearNumber" inputTwo="1.5"/>
          <ObjectBehaviourAtribute condition="End" target="/Thing" command="SendMessageFLT" inputOne="HearNumber" inputTwo="2"/>
          <ObjectBehaviourAtribute condition="Start" target="/Thing" inputOne="Show"/>
          <ObjectBehaviourAtribute condition="Start" target="/Other" command="ToggleActive" inputOne="startsOff" inputTwo="off"/>
          <ObjectBehaviourAtribute condition="Start" target="/Thing" inputOne="Hear" inputTwo="hello"/>
        </Behaviours></StepObjectBehavior></object><object name="SecondView"><StepObjectBehavior/></object></object>
        <object name="StepSetupManager"><StepSetupManager/></object>
        <object name="Converter"><SOBtoSS SSMan="/StepSetupManager" sceneSteps="/Steps"/></object></scene>)");
    StepSetupManager* manager = StepSetupManager::Instance();
    FindObject("Converter")->SendMessage("LetItBe");
    ASSERT_EQ(manager->sceneSetup.size(), 1u);
    // The step ID is what follows "Step - " in the object's name. SecondView gets no record of its
    // own.
    EXPECT_EQ(manager->sceneSetup[0].stepID, "12");
    std::string actions;
    for (const StepSetupObj* action : manager->sceneSetup[0].setupObjs[0]->GetAll<StepSetupObj>()) actions += action->Info().name + " ";
    // The two number rules, one for Start and one for End, share a single SSSendFloatMessage,
    // since target and method are the same.
    EXPECT_EQ(actions, "SSDeactivateGOs SSMOToggleAct SSSendFloatMessage SSSendMessage SSSetTipActive ");
    HeardMessages::Take();
    manager->DoSelectStep("12");
    // Moving away from "12" brings the 2 of the End rule, after the two messages of Start.
    manager->DoSelectStep("");
    EXPECT_EQ(HeardMessages::Take(), "number:1.5 text:hello number:2 ");
}
