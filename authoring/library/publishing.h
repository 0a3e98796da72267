#pragma once
#include <functional>
#include <memory>
#include <string>

#include "catalogue/packages/remote_object_config.h"

// Sends one of the author's items to the content server. It goes on when the author leaves the menu; once nobody looks on
// any more, it tells by itself how it ended.
class Publishing : public Component {
public:
    enum class Stage { Token, Archive, Description, Files, Done, Failed };

    Event<> onStage;

    static Publishing* Start(RemoteObjectSetupConfig& item);
    static Publishing* Of(const std::string& id);  // what still goes on for this item
    static Routine RefreshToken();

    Stage GetStage() const { return stage_; }
    const std::string& Error() const { return error_; }  // for the author

private:
    Routine Send();
    void Reach(Stage stage);
    void Fail(const std::string& log, const std::string& error);
    Routine TellWhenPossible();
    bool HasChanged();

    std::unique_ptr<RemoteObjectSetupConfig> item_;  // as it was when it was sent: its menu may close
    std::function<std::string()> pack_;
    Stage stage_ = Stage::Token;
    std::string error_;
};
