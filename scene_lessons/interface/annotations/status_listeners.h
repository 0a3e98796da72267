#pragma once
#include <string>
#include <vector>

#include "engine/core/ref.h"

// What a listener wants to find again when an annotation is opened anew.
struct MetaAnnotation {
    std::string id, data;
};

// Hears what the learner does with annotations.
class UIAnnStatusListener {
public:
    virtual ~UIAnnStatusListener() = default;
    virtual void Show() = 0;   // they can be looked at and opened
    virtual void Hide() = 0;   // they can't be opened
    virtual void Edit() = 0;   // one is open, without a tool
    virtual void Draw() = 0;
    virtual void Erase() = 0;
    virtual void Write() = 0;
    virtual MetaAnnotation GetMeta() = 0;
    virtual void SetMeta(const MetaAnnotation& meta) = 0;
};

class UIAnnStatusListenerList {
public:
    std::vector<Ref<UIAnnStatusListener>> list;

    void Add(UIAnnStatusListener* listener);  // once
    void Remove(UIAnnStatusListener* listener);
    void Clean();

    void Show() { Tell(&UIAnnStatusListener::Show); }
    void Hide() { Tell(&UIAnnStatusListener::Hide); }
    void Edit() { Tell(&UIAnnStatusListener::Edit); }
    void Draw() { Tell(&UIAnnStatusListener::Draw); }
    void Erase() { Tell(&UIAnnStatusListener::Erase); }
    void Write() { Tell(&UIAnnStatusListener::Write); }
    std::vector<MetaAnnotation> GetMeta();  // of those who have something to keep
    void SetMeta(const MetaAnnotation& meta);

private:
    void Tell(void (UIAnnStatusListener::*what)());
};
