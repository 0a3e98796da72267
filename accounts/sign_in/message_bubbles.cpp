/*
 * Puts a copied bubble prefab under a holder object and lets it remove itself when its time is up.
 * Manager and holder are made when first needed, so callers have nothing to set up.
 */
#include "accounts/sign_in/message_bubbles.h"

#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"

REGISTER_COMPONENT(QelMessageManager);
REGISTER_COMPONENT(MessageBubbleGUIHandler, FIELD(textBlock));

Ref<QelMessageManager> QelMessageManager::instance;

SceneObject* QelMessageManager::GetMessageHolder() {
    if (!instance) instance = SceneObject::Create("QelMessageManager")->Add<QelMessageManager>();
    Ref<SceneObject>& holder = instance->messageHolderGO;
    if (!holder) {
        SceneObject* prefab = QelResourceManager::GetResource("MessageUI/MessageHolder");
        SceneObject* root = QelMCManager::ContentObject();
        if (!prefab || !root) return nullptr;
        holder = prefab->Copy(root);
        holder->SetName("MessageHolder");
    }
    // Done for each message, so that it lies above siblings added since the last one.
    holder->MoveToLast();
    return holder;
}

void QelMessageManager::Show(const std::string& bubble, const std::string& text, float lifetime) {
    SceneObject* holder = GetMessageHolder();
    // A missing holder also ends in a null prefab, so one check covers both; the text then goes to
    // the log only.
    SceneObject* prefab = holder ? QelResourceManager::GetResource(bubble) : nullptr;
    if (!prefab) return LogWarning("QelMessageManager: no place to say: ", text);
    if (auto* message = prefab->Copy(holder)->Get<MessageBubbleGUIHandler>()) message->Initialize(text, lifetime);
}

void MessageBubbleGUIHandler::Initialize(const std::string& text, float lifetime) {
    if (textBlock) textBlock->SetText(text);
    // Without a positive lifetime the bubble goes at once rather than staying for good.
    if (lifetime > 0) {
        StartRoutine(SelfDestruct(lifetime));
    } else {
        object->Destroy();
    }
}

Routine MessageBubbleGUIHandler::SelfDestruct(float lifetime) {
    co_await Seconds(lifetime);
    object->Destroy();
}
