/*
 * Puts a card's state, its download percentage and the caption of its button into words. OnCreate
 * subscribes Show to the card's onShown, so each refresh and each download step of the card
 * rewrites the labels from its current values.
 */
#include "catalogue/cards/card_words.h"

#include <cmath>
#include <utility>

REGISTER_COMPONENT(CardWords, FIELD(state), FIELD(progress), FIELD(open), FIELD(line), FIELD(texts));

using Card = ExperienceCatalogueCardGUIHandler;

static std::string Percent(float share) { return Concat(std::lround(share * 100), "%"); }
static float DownloadShare(const Card& card) { return card.downloadProgress ? card.downloadProgress->Value() : 0; }

std::string CardWords::Term(const char* id) const { return QelTranslator::GetTerm(texts, id); }

void CardWords::OnCreate() {
    if (auto* card = Get<Card>()) card->onShown.Add(this, &CardWords::Show);
    Show();
}

static void Join(const std::vector<Ref<TextGraphic>>& line) {
    constexpr std::string_view kDot = " · ";
    bool isFirst = true;
    for (const auto& text : line) {
        if (!text || text->Text().empty()) continue;
        // Show runs again and again over the same labels, so a text that already has its dot is
        // left alone. Empty ones are skipped: "A", "", "B" become "A", "", " · B".
        if (!std::exchange(isFirst, false) && !text->Text().starts_with(kDot)) text->SetText(Concat(kDot, text->Text()));
    }
}

void CardWords::Show() {
    const auto* card = Get<Card>();
    // OnCreate may come before the card has its package; the card's first onShown then fills the
    // labels.
    if (!card || !card->GetConfig()) return;
    const float completion = card->GetConfig()->GetCompletionPercentageIfApplicable();
    if (state) state->SetText(StateText(*card, completion));
    if (progress) progress->SetText(Percent(DownloadShare(*card)));
    const bool isAnnounced = card->GetConfig()->IsAnnouncement();
    if (open) open->SetText(Term(isAnnounced ? "stateSoon" : completion <= 0 ? "open" : completion < 1 ? "continue" : "again"));
    Join(line);
}

std::string CardWords::StateText(const Card& card, float completion) const {
    const auto* package = card.GetConfig();
    if (card.downloading) return Term("stateDownloading") + " " + Percent(DownloadShare(card));
    // IsUpToDate is true for an announcement as well, so without this earlier test it would go on
    // to read as ready.
    if (package->IsAnnouncement()) return Term("stateSoon");
    if (!card.IsUpToDate()) return Term(package->HasLocalBundle() ? "stateUpdate" : "stateNotDownloaded");
    if (completion >= 1) return Term("stateCompleted");
    return completion > 0 ? Percent(completion) + " " + Term("stateDone") : Term("stateReady");
}
