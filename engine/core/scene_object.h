#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/class_info.h"
#include "engine/core/ref.h"

class Component;
class Transform;

enum class Placement { KeepLocal, KeepWorld };

// A named thing in the scene: a place, children in order, and components in order.
// Destroying takes effect at the frame's destructions; until then the object can still be found and called.
class SceneObject final : public Tracked {
public:
    // A new object in the running scene, at its root or below `parent`.
    static SceneObject* Create(std::string name, SceneObject* parent = nullptr);
    // One outside the world: a template. No hook of it runs until it is copied or brought in by SetParent or EnterWorld.
    static SceneObject* CreateOutside(std::string name, SceneObject* parent = nullptr);
    static SceneObject* CreateOutside(std::string name, SceneObject* parent, const ClassInfo& transform);

    const std::string& Name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    std::string tag;
    int layer = 0;  // 0 to 31
    void SetLayerBelow(int newLayer);  // its own and that of everything below

    Transform* transform = nullptr;

    // ---- activity ----
    bool IsActiveSelf() const { return activeSelf_; }
    bool IsActive() const { return active_; }  // in the hierarchy
    void SetActive(bool active);

    // ---- hierarchy ----
    SceneObject* Parent() const { return parent_; }
    void SetParent(SceneObject* parent, Placement placement = Placement::KeepLocal);
    std::vector<SceneObject*> Children() const { return children_; }  // a snapshot
    int ChildCount() const { return int(children_.size()); }
    SceneObject* Child(int index) const { return children_[index]; }
    SceneObject* Child(std::string_view name) const;  // direct child by its name
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // drawing order of interface objects
    void MoveToFirst() { SetSiblingIndex(0); }
    void MoveToLast();
    bool IsBelow(const SceneObject* other) const;  // or the same

    // ---- components ----
    template <class T>
    T* Add() { return static_cast<T*>(AddComponent(ClassOf<T>())); }
    Component* AddComponent(const ClassInfo& info);
    const std::vector<Component*>& Components() const { return components_; }
    Component* Get(const ClassInfo& info, int number = 0) const;

    template <class T>
    T* Get() const;  // first component that is a T; T may be an interface
    template <class T>
    std::vector<T*> GetAll() const;
    template <class T>
    T* GetOrAdd() {
        T* found = Get<T>();
        return found ? found : Add<T>();
    }

    // ---- searches: depth first in child order, this object first; each returns a snapshot ----
    std::vector<SceneObject*> Below() const;              // active ones
    std::vector<SceneObject*> BelowWithInactive() const;
    SceneObject* Find(std::string_view name) const;       // active ones below
    SceneObject* FindWithInactive(std::string_view name) const;
    template <class T>
    T* GetBelow() const;
    template <class T>
    T* GetBelowWithInactive() const;
    template <class T>
    std::vector<T*> GetAllBelow() const;
    template <class T>
    std::vector<T*> GetAllBelowWithInactive() const;
    template <class T>
    T* GetNearest() const;  // on this object or the nearest one above it

    // ---- messages by name, to every component that has the method; false when nobody answered ----
    bool SendMessage(const MethodName& name, const Argument& argument = {});
    bool CallByName(const MethodName& name, const Argument& argument = {});  // reaches the engine's components, too
    bool SendUpwards(const MethodName& name, const Argument& argument = {});
    bool Broadcast(const MethodName& name, const Argument& argument = {});

    // ---- life ----
    void Destroy();
    void DestroyNow();  // its hooks run at once
    bool IsDoomed() const { return doomed_; }
    bool IsInWorld() const { return inWorld_; }
    void EnterWorld();  // brings an outside object to the scene's root
    void KeepAcrossScenes();

    // A copy in the running scene. It takes fields, names, activity and bound events; inner references point into
    // the copy; listeners added at run time stay behind.
    SceneObject* Copy(SceneObject* parent = nullptr, Placement placement = Placement::KeepLocal) const;
    SceneObject* CopyOutside() const;

    std::string Path() const;  // "/Lesson/Panel/Title": for messages

private:
    friend class World;
    friend class Component;
    friend Tracked* CopyOf(Tracked* original);

    explicit SceneObject(std::string name);
    bool Call(const MethodName& name, const Argument& argument, bool asMessage);
    ~SceneObject() override;
    SceneObject* MakeTwin(std::vector<std::pair<const SceneObject*, SceneObject*>>& twins) const;
    void Attach(SceneObject* parent, int index);
    void Detach();

    std::string name_;
    SceneObject* parent_ = nullptr;
    std::vector<SceneObject*> children_;
    std::vector<Component*> components_;
    mutable SceneObject* twin_ = nullptr;
    bool activeSelf_ = true;
    bool active_ = false;
    bool inWorld_ = false;
    bool doomed_ = false;
    bool kept_ = false;
    bool gone_ = false;
};

// The copy of a template or of a live object, with the component of class T that is on its root.
template <class T>
T* CopyWith(const T* original, SceneObject* parent = nullptr) {
    SceneObject* copy = original ? original->object->Copy(parent) : nullptr;
    return copy ? copy->template Get<T>() : nullptr;
}

// ---- the whole scene ----
SceneObject* FindObject(std::string_view name);  // active ones
SceneObject* FindObjectWithInactive(std::string_view name);
SceneObject* FindWithTag(std::string_view tag);
std::vector<SceneObject*> RootObjects();         // kept ones last
