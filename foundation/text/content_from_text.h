#pragma once
#include <string>
#include <string_view>
#include <vector>

// A text resource as a table: lines, and fields separated by "," or, where a name says CSV, by ";". Both count from 0.
// What doesn't exist is "" or 0.
class ContentFromText {
public:
    std::string currentPath, text;
    std::vector<std::string> lines;

    void SetFile(const std::string& fileToUse);  // below "TextFiles/"
    void SetFilePath(const std::string& fileToUse);

    int GetLineCount() const { return int(lines.size()); }
    std::string ReadWholeLine(int desiredLine) const;
    std::string GetField(int linha, int campo) const { return Field(linha, campo, ','); }
    std::string GetFieldInFile(const std::string& file, int linha, int campo);
    std::string ReadAsCSV(int linha, int campo) const { return Field(linha, campo, ';'); }
    float GetFieldCountInCSV(int desiredLine) const;

    // The first line that has it; 0 also where none does.
    int GetLine(std::string_view content) const { return FindLine(content, ','); }
    int GetLineInCSV(std::string_view content) const { return FindLine(content, ';'); }
    int GetLineWithField(std::string_view content, int desiredField) const;

    // Over all lines that have a number there.
    float GetMin(int campo) const { return Extreme(campo, ',', false); }
    float GetMax(int campo) const { return Extreme(campo, ',', true); }
    float GetMinInCSV(int campo) const { return Extreme(campo, ';', false); }
    float GetMaxInCSV(int campo) const { return Extreme(campo, ';', true); }

    static std::string GetTemplate(const std::string& filename);
    void DebugFieldContent(int desiredLine) const;
    void DebugFieldCount() const;

private:
    std::string Field(int line, int field, char separator) const;
    int FindLine(std::string_view content, char separator) const;
    float Extreme(int field, char separator, bool largest) const;
};

// Short messages of some older lessons, from tables below "UniqueStrings/": key; English; Portuguese; Spanish.
class MessageStrings {
public:
    static ContentFromText reader;

    static void SetReader(const std::string& filepath) { reader.SetFilePath(filepath); }
    static std::string ReadMessage(const std::string& message);  // "FILE_KEY"
    static std::string GetMessage(const std::string& code);      // one of the genetics lesson
};
