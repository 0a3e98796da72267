#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/component.h"

// The day by the content server's clock, counted from 1970. It only grows, and is kept across runs.
class UpdateDayWithServer : public Component {
public:
    static int dayIndex;
    std::string forceServerAnswer;  // for trials: taken in place of the server's answer

    static void ClearDayIndex();
    void ClearDayIndexRecord();
    static std::string GetWeekName(int dayIndex);  // "Nov 13 to Nov 20", from Monday to Monday

    void OnStart() override;
    Routine CheckDayOnServer();

private:
    void TakeAnswer(std::string_view milliseconds);
};
