/*
 * Shows terms and pictures in the translator's language when a scene starts. The component for
 * terms files hands them to the translator on creation, and they have to be there before
 * LocalizeText asks for its term. Labels and pictures are set in OnStart alone, so a later change
 * of language doesn't reach them from here.
 */
#include "foundation/text/localized.h"

#include <algorithm>

#include "engine/data/xml.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(QelTranslationForceLoadFile, FIELD(filesToForceLoad), METHOD(ReadLegacyFile), ORDER(-790));
REGISTER_COMPONENT(LocalizeText, FIELD(fileID), FIELD(termID));
REGISTER_RECORD(LocalizeImage::LocalizableImageSetup, FIELD(language), FIELD(replacementImage));
REGISTER_COMPONENT(LocalizeImage, FIELD(targetImage), FIELD(replacements));

void QelTranslationForceLoadFile::OnCreate() {
    for (const auto& file : filesToForceLoad) {
        // Hands over the bare name: "a/b" becomes "b", and without a slash rfind's npos plus 1 is
        // 0, which keeps the whole name.
        if (file) QelTranslator::AddTranslationFile(file->name.substr(file->name.rfind('/') + 1), file->text);
    }
}

void QelTranslationForceLoadFile::ReadLegacyFile() {
    if (filesToForceLoad.empty() || !filesToForceLoad[0]) return;
    const XmlDocument document = XmlDocument::Parse(filesToForceLoad[0]->text);
    if (!document.Root()) return LogError("QelTranslationForceLoadFile: ", document.Error());
    // One pass for each language, so each gets a complete terms document in a log entry of its
    // own.
    for (const char* type : {"PT", "EN", "ES"}) {
        std::string text = "<terms v=\"1\">\n";
        for (XmlElement message : document.Root().All("message")) {
            for (XmlElement child : message.Children()) {
                if (child.Attribute("type") != type) continue;
                text += Concat("\t<term id=\"", message.Attribute("id"), "\">", QelTranslator::ParseXMLTerm(document.InnerMarkup(child)),
                               "</term>\n");
            }
        }
        LogInfo(text, "</terms>");
    }
}

void LocalizeText::OnStart() {
    if (termID.empty()) return;
    TextGraphic* label = Get<RichLabel>();
    if (!label) label = Get<Label>();
    if (!label) return LogWarning("LocalizeText placed on non-text element.");
    label->SetText(QelTranslator::GetTerm(fileID, termID));
}

void ShowInsteadOfTerm(TextGraphic* label, const std::string& text) {
    if (!label) return;
    label->SetText(text);
    // LocalizeText does nothing without a termID, so an OnStart that is yet to come can't
    // overwrite the text.
    if (auto* term = label->Get<LocalizeText>()) term->termID.clear();
}

void LocalizeImage::OnStart() {
    // The first entry with exactly this language counts; without one the picture stays as it is.
    const auto choice = std::ranges::find(replacements, QelTranslator::language, &LocalizableImageSetup::language);
    if (targetImage && choice != replacements.end()) targetImage->SetSprite(choice->replacementImage);
}
