#include "catalogue/cards/card_words.h"

#include <cmath>

REGISTER_COMPONENT(CardWords, FIELD(state), FIELD(progress), FIELD(open), FIELD(dots));

using Card = ExperienceCatalogueCardGUIHandler;

static std::string Term(const char* id) { return QelTranslator::GetTerm("home", id); }
static std::string Percent(float share) { return Concat(std::lround(share * 100), " %"); }
static float DownloadShare(const Card& card) { return card.downloadProgress ? card.downloadProgress->Value() : 0; }

void CardWords::OnCreate() {
    if (auto* card = Get<Card>()) card->onShown.Add(this, &CardWords::Show);
    Show();
}

// Whether the nearest text that is seen on that side says something.
static bool HasTextBeside(const SceneObject& dot, int step) {
    const SceneObject& row = *dot.Parent();
    for (int i = dot.SiblingIndex() + step; i >= 0 && i < row.ChildCount(); i += step) {
        const auto* text = row.Child(i)->Get<TextGraphic>();
        if (text && row.Child(i)->IsActiveSelf()) return !text->Text().empty();
    }
    return false;
}

void CardWords::Show() {
    const auto* card = Get<Card>();
    if (!card || !card->GetConfig()) return;
    const float completion = card->GetConfig()->GetCompletionPercentageIfApplicable();
    if (state) state->SetText(StateText(*card, completion));
    if (progress) progress->SetText(Percent(DownloadShare(*card)));
    for (const auto& dot : dots) {
        if (dot) dot->SetActive(HasTextBeside(*dot, -1) && HasTextBeside(*dot, 1));
    }
    if (open) open->SetText(Term(completion <= 0 ? "open" : completion < 1 ? "continue" : "again"));
}

std::string CardWords::StateText(const Card& card, float completion) const {
    const auto* package = card.GetConfig();
    if (card.downloading) return Term("stateDownloading") + " " + Percent(DownloadShare(card));
    if (!card.IsUpToDate()) return Term(package->HasLocalBundle() ? "stateUpdate" : "stateNotDownloaded");
    if (completion >= 1) return Term("stateCompleted");
    return completion > 0 ? Percent(completion) + " " + Term("stateDone") : Term("stateReady");
}
