/*
 * Puts an institution's colour, picture or text in the place of what a component shows, and puts
 * the old one back when there is no institution. The base class does the timing: it finds the
 * target, listens for changes and repeats Replace in a routine until that returns true. The
 * subclasses know where to look and what to set. FindTarget has to succeed first, because Replace
 * and Restore rely on the target and the original it stores.
 */
#include "editions/branding/replacers.h"

#include "catalogue/packages/remote_object_config.h"
#include "editions/branding/institution.h"
#include "engine/platform/files.h"
#include "foundation/core/deferred_calls.h"
#include "foundation/text/localized.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(WhitelabelColorReplacer, FIELD(colorTag));
REGISTER_COMPONENT(WhitelabelImageReplacer, FIELD(imageName));
REGISTER_COMPONENT(WhitelabelTextReplacer, FIELD(textTag));

// The files may still be on their way: first a look every frame, then twice a second.
static constexpr int kMostLooks = 60, kQuickLooks = 20;
// Twenty looks a frame apart and forty with this pause make the search last a little over 20
// seconds. After that, the next change of institution starts a new one.
static constexpr float kPause = 0.5f;

void InstitutionReplacer::OnCreate() {
    // Without a target the component doesn't listen, so Replace and Restore aren't reached.
    if (!FindTarget()) return;
    WhitelabelSupportManager::AddListenerToInstitutionChange({this, &InstitutionReplacer::InstitutionChanged});
    // An institution may have been chosen before this object was created, and no change would be
    // announced for it.
    Apply();
}

void InstitutionReplacer::OnDestroy() {
    WhitelabelSupportManager::RemoveListener({this, &InstitutionReplacer::InstitutionChanged});
}

void InstitutionReplacer::Apply() {
    const std::string& institution = WhitelabelSupportManager::GetInstitution();
    if (institution.empty()) return Restore();
    // The routine runs on the helper and not on this component, so it gets a Ref and tests it at
    // each look in case the component is gone.
    CoroutineHelper::Instance()->StartRoutine(ReplaceWhenThere(this, institution));
}

// The id is taken by value. GetInstitution returns a reference to the shared string, and comparing
// that with itself would hide a change.
Routine InstitutionReplacer::ReplaceWhenThere(Ref<InstitutionReplacer> self, std::string institution) {
    for (int look = 0; look < kMostLooks; ++look) {
        // Another institution, or none, has its own look-up.
        if (!self || institution != WhitelabelSupportManager::GetInstitution() || self->Replace(institution)) co_return;
        if (look < kQuickLooks) {
            co_await NextFrame();
        } else {
            co_await Seconds(kPause);
        }
    }
}

static std::string TermOf(const std::string& institution, const std::string& term) {
    return QelTranslator::GetTerm(WhitelabelSupportManager::TermsFileOf(institution), term);
}

// ---- colour ----

bool WhitelabelColorReplacer::FindTarget() {
    target_ = Get<RichLabel>();
    // A label is preferred where the object has both; an image serves otherwise.
    if (!target_) target_ = Get<Image>();
    if (!target_) LogError("Improper setup of WhitelabelColorReplacer, must be in a text or image component object.");
    if (target_) origColor = target_->GetColor();
    return target_;
}

bool WhitelabelColorReplacer::Replace(const std::string& institution) {
    const std::string text = TermOf(institution, colorTag);
    // An empty term is taken as not there yet, so the routine looks again.
    if (text.empty()) return false;
    if (const auto color = ParseColor(text)) {
        target_->SetColor(*color);
    } else {
        LogError("Could not interpret whitelabel color, string was: ", text);
    }
    // An unreadable colour also ends the search, since looking again would find the same text and
    // repeat the message.
    return true;
}

// ---- picture ----

bool WhitelabelImageReplacer::FindTarget() {
    target_ = Get<Image>();
    if (!target_) LogError("Improper setup of WhitelabelImageReplacer, must be in a image component object.");
    if (target_) origSprite = target_->GetSprite();
    return target_;
}

bool WhitelabelImageReplacer::Replace(const std::string& institution) {
    const auto path = PathInside(WhitelabelSupportManager::AssetsFolder(institution), imageName + ".png");
    const auto bytes = path ? ReadBytes(*path) : std::nullopt;
    // A name for which there is no path is treated like a file that hasn't arrived: the looks go
    // on until they run out.
    if (!bytes) return false;
    target_->SetSprite(RemoteObjectSetupConfig::LoadSpriteFromFile(*bytes));
    return true;
}

// ---- text ----

bool WhitelabelTextReplacer::FindTarget() {
    target_ = Get<RichLabel>();
    if (!target_) LogError("Improper setup of WhitelabelTextReplacer, must be in a text component object.");
    if (target_) origText = target_->Text();
    return target_;
}

// The text remembered from creation goes in first. Where a LocalizeText names a term, that term is
// looked up anew and takes its place.
void WhitelabelTextReplacer::Restore() {
    target_->SetText(origText);
    if (const auto* localized = Get<LocalizeText>()) {
        target_->SetText(QelTranslator::GetTerm(localized->fileID, localized->termID, target_));
    }
}

bool WhitelabelTextReplacer::Replace(const std::string& institution) {
    const std::string text = TermOf(institution, textTag);
    if (text.empty()) return false;
    target_->SetText(text);
    if (auto* localized = Get<LocalizeText>()) localized->SetEnabled(false);  // else it writes over the text
    return true;
}
