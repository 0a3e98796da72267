/*
 * Helpers for development: a text overlay, numbered screenshots and a default viewpoint.
 * HUDDebugger builds two boxes once and refills them every frame from its fields and the shared
 * messages. CaptureScreenshotOnEditor starts a routine for each picture, which waits for the frame
 * to be drawn before it reads the screen. The virtual-reality components are registered so that
 * content can name them.
 */
#include "foundation/scene/development.h"

#include <utility>

#include "engine/platform/input.h"
#include "engine/render/frame_drawing.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

REGISTER_COMPONENT(HUDDebugger, FIELD(defaultOnPressDownMessage), FIELD(defaultOnPressUpMessage), FIELD(defaultMoveMessage),
                   FIELD(defaultGenericMessage1), FIELD(defaultGenericMessage2));
REGISTER_COMPONENT(CaptureScreenshotOnEditor, FIELD(startCount), METHOD(Capture));
REGISTER_COMPONENT(QelVRCamera, OPEN_TO_CONTENT);
REGISTER_COMPONENT(QelVRCanvasFollowUser, OPEN_TO_CONTENT);
REGISTER_COMPONENT(QelVRTeleportationHandler, OPEN_TO_CONTENT);
REGISTER_COMPONENT(QelVRViewpoint, FIELD(vrIdealPos), FIELD(idealYGround), FIELD(ground), METHOD(CreateDefaultVRView),
                   METHOD(TeleportVR), OPEN_TO_CONTENT);

// ---- texts over the screen ----

static Label* AddBox(SceneObject* canvas, bool atTop) {
    SceneObject* box = SceneObject::Create(atTop ? "Upper" : "Lower", canvas);
    auto* ground = box->Add<Image>();
    ground->SetColor({0, 0, 0, 0.6f});
    // The boxes let the pointer through to whatever lies beneath them.
    ground->catchesPointer = false;
    auto* place = box->Get<RectTransform>();
    place->SetAnchors({0.5f, atTop ? 1 : 0}, {0.5f, atTop ? 1 : 0});
    // The pivot is at the left side, so the box begins 80 to the right of the middle and hangs
    // from the top edge or stands on the bottom one.
    place->SetPivot({0, atTop ? 1 : 0});
    place->SetAnchoredPosition({80, 0});
    place->SetSize({300, 60});
    auto* text = SceneObject::Create("Text", box)->Add<Label>();
    text->Get<RectTransform>()->Fill(4);
    text->SetFontSize(14);
    text->SetColor({1, 1, 1, 1});
    // Messages are shown as written, even if they contain something that looks like a tag.
    text->SetTags(false);
    return text;
}

void HUDDebugger::OnStart() {
    // The second of each pair is a reference to the shared static text, so the assignment in the
    // loop reaches all users of it.
    const std::pair<const std::string&, std::string&> texts[] = {{defaultMoveMessage, onMoveMessage},
                                                                 {defaultOnPressDownMessage, onPressDownMessage},
                                                                 {defaultOnPressUpMessage, onPressUpMessage},
                                                                 {defaultGenericMessage1, genericMessage1},
                                                                 {defaultGenericMessage2, genericMessage2}};
    for (const auto& [own, shared] : texts) {
        if (!own.empty()) shared = own;
    }
    // Comes after the texts are copied: a second instance still passes on its own messages before
    // it goes. The name is given only below, so the first instance doesn't find itself.
    if (FindObject("HUDDebuggerobj")) return object->Destroy();
    object->KeepAcrossScenes();
    object->SetName("HUDDebuggerobj");
    SceneObject* canvas = SceneObject::Create("Canvas", object);
    canvas->Add<Canvas>()->SetOrder(10000);
    upper = AddBox(canvas, true);
    lower = AddBox(canvas, false);
}

void HUDDebugger::OnLateUpdate() {
    if (!upper || !lower) return;
    upper->SetText(Concat("Phase: ", firstTouchPhase, "; Touches: ", numberOfTouches, "\nPosition: (x: ", firstTouchPosition.x,
                          "; y: ", firstTouchPosition.y, "); ", currentMessage));
    lower->SetText(genericMessage1 + "\n" + genericMessage2);
    // The label's parent is the box with the dark ground, which would otherwise stay visible
    // without text.
    lower->object->Parent()->SetActive(!genericMessage1.empty() || !genericMessage2.empty());
}

// ---- pictures of the screen ----

void CaptureScreenshotOnEditor::Capture() {
    // The path is fixed before the number goes up, so two calls within one frame write to
    // different files.
    StartRoutine(Save(Concat(PersistentFolder(), "/Screenshot", startCount, ".png")));
    ++startCount;
}

Routine CaptureScreenshotOnEditor::Save(std::string path) {
    // Waits until the frame is drawn, so that the picture shows it whole.
    co_await EndOfFrame();
    const Picture screen = CaptureScreen();
    if (screen.rgba.empty()) {
        LogError("There is no screen to save a picture of.");
        co_return;
    }
    WriteBytes(path, EncodePng(screen, PictureChannels::Rgb));
}

// ---- viewpoints ----

void QelVRViewpoint::CreateDefaultVRView() {
    // A viewpoint that is already set is kept, so repeated calls add nothing.
    if (vrIdealPos) return;
    vrIdealPos = SceneObject::Create("VRView", object);
    // One and a half units in front and one up: an object at the origin that faces along z gets
    // its view at (0, 1, 1.5), looking back at it.
    vrIdealPos->transform->SetPosition(transform->Position() + transform->Forward() * 1.5f + transform->Up());
    vrIdealPos->transform->LookAt(transform->Position());
}
