/*
 * Each fixed step, works out which colliders with a listener on their object meet another
 * collider, and tells the difference from the step before as begin, stay and end. FindPairs gets
 * candidates from the tree by bounds and lets Tester decide with Bullet's exact shapes;
 * TellContacts compares the new list with the old one, and Tell delivers. The search runs only
 * when the tree reports a change, else the known pairs are told as staying. Listeners may destroy
 * things while being told, so pairs hold Refs that are tested before each use.
 */
#include "engine/physics/contacts.h"

#include <btBulletCollisionCommon.h>

#include <algorithm>
#include <unordered_map>

#include "engine/core/world.h"
#include "engine/physics/collider_tree.h"

static constexpr std::string_view kNames[2][3] = {{"ContactBegin", "ContactStay", "ContactEnd"},
                                                  {"TriggerBegin", "TriggerStay", "TriggerEnd"}};

// The answer depends on the class alone, so it is worked out once per ClassInfo. Implementing
// IContactListener or having a method of one of the six names is enough.
static bool Listens(Component& component) {
    static std::unordered_map<const ClassInfo*, bool> known;
    const auto [entry, isNew] = known.try_emplace(&component.Info());
    if (isNew) {
        entry->second = component.As<IContactListener>();
        for (const auto& names : kNames) {
            for (std::string_view name : names) entry->second = entry->second || component.Info().HasMethod(name);
        }
    }
    return entry->second;
}

static bool HasListener(const Collider& collider) {
    return std::ranges::any_of(collider.object->Components(), [](Component* each) { return Listens(*each); });
}

namespace {

// The order matters: when both sides have listeners there are two pairs, one told to each object.
// isTrigger is left out of the comparison, so switching it during a contact causes no end and new
// begin.
struct Pair {
    Ref<Collider> a, b;  // a has listeners
    bool isTrigger;
    bool operator==(const Pair& other) const { return a == other.a && b == other.b; }
};

struct AnyContact : btCollisionWorld::ContactResultCallback {
    bool found = false;
    btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int,
                             const btCollisionObjectWrapper*, int, int) override {
        // Bullet also reports points where the shapes are merely close, with a positive distance.
        // Only touching or overlapping counts.
        found = found || point.getDistance() <= 0;
        return 0;
    }
};

// Finds out by Bullet whether two shapes meet.
class Tester {
public:
    bool Meet(Collider& a, Collider& b) {
        btCollisionObject* first = BodyOf(a);
        btCollisionObject* second = BodyOf(b);
        if (!first || !second) return false;
        AnyContact result;
        world_.contactPairTest(first, second, result);
        return result.found;
    }
    void ForgetGone() {
        std::erase_if(bodies_, [](const auto& entry) { return !entry.first || !entry.first->leaf; });
    }

private:
    struct Body {
        unsigned version = 0;
        std::shared_ptr<btCollisionShape> shape;
        btCollisionObject object;
    };

    btCollisionObject* BodyOf(Collider& collider) {
        auto& body = bodies_[&collider];
        if (!body) body = std::make_unique<Body>();
        // Shape and place are renewed only when the collider's version has changed. Bullet keeps a
        // bare pointer to the shape, so the Body must own it.
        if (body->version != collider.Version()) {
            body->version = collider.Version();
            body->shape = collider.MakeShape();
            body->object.setCollisionShape(body->shape.get());
            const Vec3 at = collider.transform->Position();
            const Quat turn = collider.transform->Rotation();
            body->object.setWorldTransform(btTransform({turn.x, turn.y, turn.z, turn.w}, {at.x, at.y, at.z}));
        }
        return body->shape ? &body->object : nullptr;
    }

    // The world keeps pointers to the three members before it, so it has to be declared after them
    // and is destroyed first.
    btDefaultCollisionConfiguration configuration_;
    btCollisionDispatcher dispatcher_{&configuration_};
    btDbvtBroadphase broadphase_;
    btCollisionWorld world_{&dispatcher_, &broadphase_, &configuration_};
    std::unordered_map<Ref<Collider>, std::unique_ptr<Body>> bodies_;
};

}  // namespace

static std::vector<Pair> FindPairs() {
    static Tester tester;
    std::vector<Pair> pairs;
    std::vector<Collider*> near;
    const std::vector<Collider*> all = TheColliders().All();
    tester.ForgetGone();
    for (Collider* collider : all) {
        if (!HasListener(*collider)) continue;
        if (!collider->HasStarted()) {
            TheColliders().MarkChanged();  // look again in the next step
            continue;
        }
        near.clear();
        TheColliders().In(collider->WorldBounds(), near);
        for (Collider* other : near) {
            if (other->object == collider->object || !tester.Meet(*collider, *other)) continue;
            pairs.push_back({collider, other, collider->isTrigger || other->isTrigger});
        }
    }
    return pairs;
}

// The moment is 0 for begin, 1 for stay and 2 for end, and indexes both kCalls and kNames;
// isTrigger picks the row of names.
static void Tell(const Pair& pair, int moment) {
    static constexpr void (IContactListener::*kCalls[])(const Contact&) = {
        &IContactListener::OnContactBegin, &IContactListener::OnContactStay, &IContactListener::OnContactEnd};
    if (!pair.a || !pair.b || !pair.a->HasStarted() || pair.a->IsDoomed()) return;
    const Contact contact{pair.a, pair.b, pair.isTrigger};
    const Ref<SceneObject> object = pair.a->object, other = pair.b->object;
    // Gathered before the first call, because a listener may change the object's components. Each
    // one is tested again when its turn comes.
    std::vector<Ref<Component>> listeners;
    for (Component* component : object->Components()) {
        if (Listens(*component)) listeners.push_back(component);
    }
    for (const auto& component : listeners) {
        if (!component || component->IsDoomed() || !component->HasStarted() || !pair.a || !pair.b) continue;
        if (auto* listener = component->As<IContactListener>()) (listener->*kCalls[moment])(contact);
        if (component && other) component->Call(kNames[pair.isTrigger][moment], other.Get());
    }
}

static void TellContacts() {
    static auto* known = new std::vector<Pair>;
    const bool changed = TheColliders().Refresh();
    if (TheColliders().All().empty() && known->empty()) return;

    const std::vector<Pair> before = *known;
    if (changed) *known = FindPairs();
    const std::vector<Pair> now = *known;
    const auto has = [](const std::vector<Pair>& list, const Pair& pair) {
        return std::ranges::find(list, pair) != list.end();
    };
    // Ends are told before begins. With A and B before and B and C now, A gets 2, then B gets 1
    // and C gets 0.
    if (changed) {
        for (const Pair& pair : before) {
            if (!has(now, pair)) Tell(pair, 2);
        }
    }
    for (const Pair& pair : now) Tell(pair, changed && !has(before, pair) ? 0 : 1);
}
static const FrameTask contactTask(FrameStep::FixedSteps, &TellContacts);
