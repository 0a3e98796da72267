/*
 * Turns clicks, holds and taps into messages for scene objects. MessageButton sends a typed value
 * and then blocks itself through clicked until the pointer is released; Message3DButton adds its
 * own click listening and double taps. The plain senders have no such lock. ButtonPress hands its
 * message to a DelayedMessage that it sets up at each enabling and restarts at each accepted
 * click.
 */
#include "scene_lessons/kit/messages/clicked_messages.h"

#include "engine/animation/animation.h"
#include "scene_lessons/camera_input/pointer/drag_by_collider.h"
#include "scene_lessons/camera_input/pointer/interactivity_handler.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"

REGISTER_COMPONENT(MessageButton, FIELD(messageType), METHOD_NAME(messageMethod), FIELD(message), FIELD(messageTarget), FIELD(isInterface),
                   METHOD(OnClick), METHOD(Feedback), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Message3DButton, BASE(MessageButton), FIELD(doubleTap), METHOD(ManualSendMessage), METHOD(ResetCounter), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ButtonCallSendMessage, FIELD(target), METHOD_NAME(message), FIELD(useParameter), FIELD(parameter), METHOD(Send),
                   METHOD(OnClick), METHOD(SingleClick), OPEN_TO_CONTENT);
REGISTER_COMPONENT(HeldButtonSendMessage, FIELD(target), METHOD_NAME(message), FIELD(firstPause), FIELD(pause), METHOD(WasClicked),
                   METHOD(Holding), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ButtonPress, FIELD(disabledMaterial), FIELD(enabledMaterial), FIELD(clickMover), METHOD_NAME(clickMessage),
                   FIELD(clickTarget), FIELD(targetRenderer), FIELD(startEnabled), FIELD(messageDelay), METHOD(SetClick),
                   METHOD(EnableClick), METHOD(DisableClick), METHOD(SingleClick), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ClickSendUniqueAction, METHOD_NAME(method), FIELD(message), FIELD(target), FIELD(hitbox), METHOD(CallClick),
                   METHOD(GetColliderInChildren), OPEN_TO_CONTENT);

// ---- typed buttons ----

static constexpr const char* kTint = "_TintColor";

void MessageButton::OnStart() {
    // The tint is saved before any feedback, so that Feedback can bring it back after the red.
    auto* renderer = isInterface ? Get<Renderer>() : nullptr;
    if (renderer && renderer->OwnMaterial()) original = renderer->OwnMaterial()->GetColor(kTint);
}

void MessageButton::OnClick() {
    if (!clicked) Send();
}

// Without a collider nobody tells of the release: each click is a new one then.
void MessageButton::Send() {
    // Without a value the lock and the animation are skipped, so every click sends again.
    if (message.empty()) {
        SendExpected(messageTarget, messageMethod);
        return;
    }
    // A value that can't be read as messageType leaves the button unlocked, and the next click
    // tries again.
    if (SendTyped(messageTarget, messageMethod, message, messageType) == TypedSend::Unreadable) return;
    clicked = Get<Collider>() != nullptr;
    PlayButtonDown();
}

void MessageButton::PointerReleased(const ScenePointer&) {
    // The exchange opens the lock and lets the animation play only for a release that follows a
    // locked click.
    if (std::exchange(clicked, false)) PlayButtonDown();
}

void MessageButton::PlayButtonDown() {
    if (auto* animation = Get<Animation>()) animation->Play("ButtonDown");
}

void MessageButton::Feedback() {
    auto* renderer = isInterface ? Get<Renderer>() : nullptr;
    if (renderer && renderer->OwnMaterial()) renderer->OwnMaterial()->SetColor(kTint, clicked ? Color{0.9f, 0.2f, 0.2f, 1} : original);
}

void Message3DButton::OnStart() {
    MessageButton::OnStart();
    if (auto* collider = Get<Collider>()) QelInteractivityHandler::ShortClick({this, &Message3DButton::Press}, collider);
}

// The second of two quick ones counts where a double tap is asked for.
void Message3DButton::Press() {
    if (clicked) return;
    if (!doubleTap) return Send();
    // The first tap only counts. Each tap restarts the 0.4 seconds, so of taps at 0, 0.3 and 0.6
    // seconds the second and third both send, if the button was released in between.
    if (clickCounter >= 1) Send();
    ++clickCounter;
    CancelCalls("ResetCounter");
    CallLater("ResetCounter", 0.4f);
}

// Sends at once, whatever clicked and the tap counter say, and changes neither.
void Message3DButton::ManualSendMessage() {
    LogInfo("Received");
    LogInfo(message.empty() ? "SentByElse" : "SentByIf");
    if (message.empty()) {
        SendExpected(messageTarget, messageMethod);
    } else {
        SendTyped(messageTarget, messageMethod, message, messageType);
    }
}

// ---- plain ones ----

void ButtonCallSendMessage::OnStart() {
    if (!target) target = object;
}

void ButtonCallSendMessage::Send() {
    if (target) target->SendMessage(message, useParameter ? Argument(parameter) : Argument());
}

void HeldButtonSendMessage::WasClicked() {
    // With the default pauses, a press at 10 seconds sends at once, again from 10.45 and then from
    // 10.53.
    nextTime = GameTime() + firstPause;
    (target ? target.Get() : object)->SendMessage(message);
}

void HeldButtonSendMessage::Holding() {
    if (GameTime() < nextTime) return;
    // Counted from now, not from the time that was due, so a slow frame drops repeats instead of
    // sending several together.
    nextTime = GameTime() + pause;
    (target ? target.Get() : object)->SendMessage(message);
}

void ClickSendUniqueAction::OnCreate() { ScreenInput::ShortClick({this, &ClickSendUniqueAction::CallClick}, hitbox); }

// ---- a push button ----

void ButtonPress::OnEnable() {
    if (!std::exchange(initialized, true)) {
        object->GetOrAdd<DragByCollider>();
        if (!targetRenderer) targetRenderer = Get<Renderer>();
    }
    // From here on the setup is repeated at each enabling, so a changed message, target or delay
    // takes effect with the next one.
    if (!clickTarget) clickTarget = object;
    SetClick(startEnabled);
    if (!dm) dm = Add<DelayedMessage>();
    // The same DelayedMessage serves all clicks, so it must outlive its first sending.
    dm->autoDestroy = false;
    dm->message = clickMessage;
    dm->target = clickTarget;
    dm->time = messageDelay;
    // Enabling must not send anything by itself; SingleClick starts the wait.
    dm->Stop();
}

void ButtonPress::SetClick(bool enable) {
    clickEnabled = enable;
    SetMaterial(enable);
}

void ButtonPress::SetMaterial(bool enabledMat) {
    // This changes the look alone; whether clicks count is decided by clickEnabled, which SetClick
    // keeps in step.
    if (enabledMaterial && targetRenderer) targetRenderer->SetSharedMaterial(enabledMat ? enabledMaterial : disabledMaterial);
}

void ButtonPress::SingleClick() {
    // A disabled button neither moves nor sends.
    if (!clickEnabled) return;
    if (clickMover) clickMover->Play();
    if (dm) dm->Reset();
}
