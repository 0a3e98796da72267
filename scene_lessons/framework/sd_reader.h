#pragma once
#include <string>
#include <vector>

// A lesson plan as a list of the app names it.
struct SD {
    std::string ID, SDCode, appID, serie, materiaID;  // serie: the school year; materiaID: the subject
};

// The lists of lesson plans that ship with the app.
class SDReader {
public:
    static void ReadSDFile();
    static const std::vector<SD>& GetAllSDs();
    static const SD* GetSDByCode(const std::string& code);  // in any case; none for an unknown one
    static const SD* GetSDByID(const std::string& code);
    static void PrintAllSds();
};
