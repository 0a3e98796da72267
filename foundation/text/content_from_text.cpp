/*
 * Reads a text resource into lines and answers questions about their separated fields. A reader
 * holds one file at a time: SetFilePath replaces path, text and lines together, and the lookups
 * work on those lines. What is not there gives empty text or 0 instead of an error. The message
 * lookup at the end shares one reader, so each call may switch it to another file.
 */
#include "foundation/text/content_from_text.h"

#include <algorithm>

#include "foundation/core/package_resources.h"
#include "foundation/text/translator.h"

void ContentFromText::SetFile(const std::string& fileToUse) { SetFilePath("TextFiles/" + fileToUse); }

void ContentFromText::SetFilePath(const std::string& fileToUse) {
    const auto file = ZorResources::Load<TextAsset>(fileToUse);
    // The path is kept even if the file was not found, so GetFieldInFile does not try to load the
    // same missing file on each call.
    currentPath = fileToUse;
    text = file ? file->text : "";
    const auto parts = Split(text, '\n');
    lines.assign(parts.begin(), parts.end());
}

// Lines count from 0, and an index outside the file gives empty text, which Field relies on.
std::string ContentFromText::ReadWholeLine(int desiredLine) const {
    return desiredLine >= 0 && desiredLine < GetLineCount() ? lines[size_t(desiredLine)] : "";
}

std::string ContentFromText::Field(int line, int field, char separator) const {
    const std::string whole = ReadWholeLine(line);
    const auto fields = Split(whole, separator);
    return field >= 0 && field < int(fields.size()) ? std::string(fields[size_t(field)]) : "";
}

// Takes the full resource path, without the TextFiles/ that SetFile puts in front, and loads only
// when the path differs from the current one.
std::string ContentFromText::GetFieldInFile(const std::string& file, int linha, int campo) {
    if (file != currentPath) SetFilePath(file);
    return GetField(linha, campo);
}

float ContentFromText::GetFieldCountInCSV(int desiredLine) const {
    const std::string line = ReadWholeLine(desiredLine);
    return desiredLine >= 0 && desiredLine < GetLineCount() ? float(Split(line, ';').size()) : 0;
}

// The whole field has to be equal, not just a part of it. Without a match the answer is 0, which
// is also the index of the first line.
int ContentFromText::FindLine(std::string_view content, char separator) const {
    for (int i = 0; i < GetLineCount(); ++i) {
        const auto fields = Split(lines[size_t(i)], separator);
        if (std::ranges::find(fields, content) != fields.end()) return i;
    }
    return 0;
}

int ContentFromText::GetLineWithField(std::string_view content, int desiredField) const {
    for (int i = 0; i < GetLineCount(); ++i) {
        const auto fields = Split(lines[size_t(i)], ';');
        // Only the desired column is compared, so lines too short to have it are passed over.
        if (desiredField >= 0 && desiredField < int(fields.size()) && fields[size_t(desiredField)] == content) return i;
    }
    return 0;
}

float ContentFromText::Extreme(int field, char separator, bool largest) const {
    // Empty until the first number is found, so that 0 does not take part in the comparison: of -5
    // and -3 the largest is -3. Fields that are not numbers are skipped, and without any number
    // the result is 0.
    std::optional<float> extreme;
    for (int i = 0; i < GetLineCount(); ++i) {
        const auto value = ParseNumber(Field(i, field, separator));
        if (value && (!extreme || (largest ? *value > *extreme : *value < *extreme))) extreme = value;
    }
    return extreme.value_or(0);
}

std::string ContentFromText::GetTemplate(const std::string& filename) {
    const auto file = ZorResources::Load<TextAsset>("TextFiles/Templates/" + filename);
    return file ? file->text : "";
}

void ContentFromText::DebugFieldContent(int desiredLine) const {
    const std::string line = ReadWholeLine(desiredLine);
    int number = 0;
    // The log counts fields from 1, while Field counts them from 0.
    for (std::string_view field : Split(line, ';')) LogInfo("field:", ++number, " / Content:", field);
}

void ContentFromText::DebugFieldCount() const {
    for (int i = 0; i < GetLineCount(); ++i) {
        LogInfo("line: ", i, " / Fields:", GetFieldCountInCSV(i));
        LogInfo("Line: ", i, " / Content: ", lines[size_t(i)]);
    }
}

// ---- messages ----

ContentFromText MessageStrings::reader;

// The part before the first underscore names the file and the next one the line, so "Lab_Full"
// looks for Full in UniqueStrings/Lab. Further parts are ignored, and a message without an
// underscore gives empty text.
std::string MessageStrings::ReadMessage(const std::string& message) {
    const auto parts = Split(message, '_');
    if (parts.size() < 2) return "";
    SetReader("UniqueStrings/" + std::string(parts[0]));
    const std::string& language = QelTranslator::language;
    // Column 2 holds pt-BR and 3 holds es; any other language reads column 1.
    return reader.ReadAsCSV(reader.GetLineInCSV(parts[1]), language == "pt-BR" ? 2 : language == "es" ? 3 : 1);
}

// Knows two codes and answers in English for each language but pt-BR, so es gets English too. An
// unknown code gives empty text.
std::string MessageStrings::GetMessage(const std::string& code) {
    const bool isPortuguese = QelTranslator::language == "pt-BR";
    if (code == "CANNOT_CUT") {
        return isPortuguese ? "Não se pode cortar plantas de geração P nesse experimento."
                            : "Cannot cut first generation plants in this experiment.";
    }
    if (code == "MENDEL_SEED_BANK_ERROR") {
        return isPortuguese ? "Por favor esvazie o pires antes de pegar uma semente do banco."
                            : "Please free the receptacle before retrieving seeds from the bank.";
    }
    return "";
}
