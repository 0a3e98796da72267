/*
 * Turns text into the bound methods of an event, writes them back as text, and runs them.
 * BindFromText splits the text and BindOne resolves each entry to a target, a class and a method
 * name; the argument is matched only when Call runs. Copies of an event share one list, so a
 * change puts a new list in its place.
 */
#include "engine/core/bound_method.h"

#include "engine/core/component.h"

void BoundMethod::Call(const Argument& passed) const {
    // The pointer is cast to its Component or SceneObject type first, since no cast can adjust the
    // address once it is a void*.
    void* object = nullptr;
    if (auto* component = dynamic_cast<Component*>(target.Get())) {
        object = component;
    } else {
        object = dynamic_cast<SceneObject*>(target.Get());
    }
    const Argument argument = value == Value::PassedOn ? passed
                              : value == Value::None   ? Argument()
                                                       : Argument::Literal(constant, from);
    // A target that was never set goes on with a null object, for which ClassInfo::Call considers
    // static methods only.
    if (!object && target != Ref<Tracked>()) return;  // it has gone
    if (!info->Call(object, method, argument)) {
        LogError(info->name, ": no ", method, " that takes ", value == Value::Constant ? constant : "what the event passes");
    }
}

const std::vector<BoundMethod>& EventBase::Bound() const {
    static const std::vector<BoundMethod> none;
    return bound_ ? *bound_ : none;
}

void EventBase::Bind(BoundMethod method) {
    // Copying the list leaves other events that share it, and a call that is walking it,
    // undisturbed.
    auto methods = std::make_shared<std::vector<BoundMethod>>(Bound());
    methods->push_back(std::move(method));
    bound_ = std::move(methods);
}

void EventBase::Unbind() { bound_ = nullptr; }

void EventBase::CallBound(const Argument& passed) const {
    // Holds the list, so that a method may rebind the event meanwhile. bound_ must not be null:
    // Event asks IsBound first.
    const auto methods = bound_;
    for (const BoundMethod& method : *methods) method.Call(passed);
}

static bool BindOne(EventBase& event, std::string_view text, SceneObject* from) {
    BoundMethod bound;
    bound.from = from;
    const size_t open = text.find('(');
    if (open != text.npos) {
        if (!text.ends_with(')')) return false;
        // In "Panel.SetActive(true)" open is 15 and the size 21, so 4 characters from 16 on are
        // taken: "true".
        bound.constant = Trim(text.substr(open + 1, text.size() - open - 2));
        bound.value = bound.constant.empty() ? BoundMethod::Value::None : BoundMethod::Value::Constant;
        text = Trim(text.substr(0, open));
    }
    // The constant is cut off by now, so a dot in "(0.5)" can't be mistaken for the one before the
    // method.
    const size_t dot = text.rfind('.');
    if (dot == text.npos) return false;
    const std::string_view target = text.substr(0, dot);
    bound.method = text.substr(dot + 1);

    Tracked* found = target.empty() ? from : ResolveReference(from, target);
    if (auto* component = dynamic_cast<Component*>(found)) {
        bound.info = &component->Info();
    } else if (found) {
        bound.info = &ClassOf<SceneObject>();
    } else if (target.starts_with(':')) {
        bound.info = FindClass(target.substr(1));  // a class-level method needs no object
    }
    bound.target = found;
    if (!bound.info || !bound.info->HasMethod(bound.method)) return false;
    event.Bind(std::move(bound));
    return true;
}

// Replaces what was bound. An entry that fails is left out while the others are still bound, and
// the result is then false; empty text just unbinds and gives true.
bool value_types::BindFromText(EventBase& event, std::string_view text, SceneObject* from) {
    event.Unbind();
    bool all = true;
    int depth = 0;
    size_t start = 0;
    // One step past the end closes the last entry, which needs no semicolon. Semicolons inside
    // parentheses don't split: "A.Say(x; y); B.Stop()" gives two entries.
    for (size_t i = 0; i <= text.size(); ++i) {
        if (i < text.size()) depth += text[i] == '(' ? 1 : text[i] == ')' ? -1 : 0;
        if (i < text.size() && (text[i] != ';' || depth > 0)) continue;
        const std::string_view one = Trim(text.substr(start, i - start));
        if (!one.empty()) all &= BindOne(event, one, from);
        start = i + 1;
    }
    return all;
}

std::string value_types::BoundToText(const EventBase& event) {
    std::string text;
    for (const BoundMethod& bound : event.Bound()) {
        if (!text.empty()) text += "; ";
        text += bound.target ? ReferencePath(bound.target) : ":" + bound.info->name;
        text += "." + bound.method;
        if (bound.value != BoundMethod::Value::PassedOn) text += "(" + bound.constant + ")";
    }
    return text;
}

void value_types::CopyBound(EventBase& to, const EventBase& from) {
    to.Unbind();
    for (BoundMethod bound : from.Bound()) {
        if (bound.target) bound.target = CopyOf(bound.target);
        if (bound.from) bound.from = dynamic_cast<SceneObject*>(CopyOf(bound.from));
        to.Bind(std::move(bound));
    }
}
