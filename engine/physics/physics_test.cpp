/*
 * Tests colliders one by one, through the scene's ray casts and through the contact messages of
 * whole frames. The fixture resets the world before and after each test, so none sees another's
 * objects. The contact test works through the string told: its listeners append to it, and each
 * step clears it, runs one frame and returns what was added.
 */
#include <gtest/gtest.h>

#include "engine/core/triangles.h"
#include "engine/core/world.h"
#include "engine/physics/contacts.h"
#include "engine/physics/mesh_collider.h"
#include "engine/physics/simple_colliders.h"

class Physics : public testing::Test {
protected:
    Physics() { ResetWorld(); }
    ~Physics() override { ResetWorld(); }

    template <class T>
    static T* Make(const char* name, Vec3 position) {
        T* collider = SceneObject::Create(name)->Add<T>();
        collider->transform->SetPosition(position);
        return collider;
    }
    static MeshCollider* MakeWedge(Vec3 position, bool convex) {  // a pyramid of side 2, open below
        auto* wedge = Make<MeshCollider>("wedge", position);
        // The last triple names vertex 99, which doesn't exist, so each wedge also checks that
        // SetTriangles drops such triangles. The four sloping sides remain.
        wedge->SetTriangles({{-1, -1, -1}, {1, -1, -1}, {1, -1, 1}, {-1, -1, 1}, {0, 1, 0}},
                            {0, 4, 1, 1, 4, 2, 2, 4, 3, 3, 4, 0, 99, 0, 1});
        wedge->SetConvex(convex);
        return wedge;
    }
};

TEST_F(Physics, RaysMeetEveryShapeFromOutsideOnly) {
    const std::vector<Collider*> shapes = {
        Make<BoxCollider>("box", {0, 0, 10}), Make<SphereCollider>("ball", {0, 0, 10}),
        Make<CapsuleCollider>("capsule", {0, 0, 10}), MakeWedge({0, 0, 10}, false), MakeWedge({0, 0, 10}, true)};
    for (Collider* shape : shapes) {
        const auto hit = shape->Cast({{0, 0, 0}, kForward});
        ASSERT_TRUE(hit) << shape->object->Name();
        // At mid height the wedge is half as wide as at its base, so its side is met 0.5 before
        // the middle, just like the other shapes.
        EXPECT_NEAR(hit->distance, 9.5f, 1e-4f);
        EXPECT_TRUE(Near(hit->point, {0, 0, 9.5f}));
        // Not -1, because the wedge's side leans back: its normal is (0, 1, -2) / sqrt(5), with z
        // about -0.89.
        EXPECT_LT(hit->normal.z, -0.8f);
        EXPECT_FALSE(shape->Cast({{0, 0, 0}, kForward}, 9)) << "out of reach";
        EXPECT_FALSE(shape->Cast({{0, 0, 0}, -kForward}));
        EXPECT_FALSE(shape->Cast({{0, 0, 9.9f}, kForward})) << "starts inside " << shape->object->Name();
        EXPECT_FALSE(shape->Cast({{0, 5, 0}, kForward}));

        shape->transform->SetLocalScale({2, 2, 2});  // at once, without a step between
        shape->transform->SetEuler({0, 180, 0});
        shape->transform->Move({3, 0, 0});
        EXPECT_FALSE(shape->Cast({{0, 0, 0}, kForward}));
        // Twice the size moves the front from 0.5 to 1 before the middle, so the distance drops
        // from 9.5 to 9.
        EXPECT_NEAR(shape->Cast({{3, 0, 0}, kForward})->distance, 9, 1e-4f);
        EXPECT_NEAR(shape->WorldBounds().Center().x, 3, 1e-4f);
        shape->SetEnabled(false);
        EXPECT_FALSE(shape->Cast({{3, 0, 0}, kForward}));
    }
}

// The state never changes and isn't 0, so a collider takes these triangles just once.
struct Sheet : Component, ITriangles {
    unsigned TrianglesState() const override { return 7; }
    void GetTriangles(std::vector<Vec3>& vertices, std::vector<uint32_t>& corners) const override {
        vertices = {{-1, -1, 0}, {0, 1, 0}, {1, -1, 0}};
        corners = {0, 1, 2};
    }
};
REGISTER_COMPONENT(Sheet);

TEST_F(Physics, AMeshColliderTakesTheMeshBesideIt) {
    SceneObject* object = SceneObject::Create("Sheet");
    // Added before the Sheet on purpose: the collider has to find a mesh that arrives after it.
    auto* collider = object->Add<MeshCollider>();
    object->Add<Sheet>();
    object->transform->SetPosition({0, 0, 5});
    RunFrame(0.02f);
    EXPECT_TRUE(CastRay({}));
    EXPECT_TRUE(object->Copy()->Get<MeshCollider>()->Cast({}));
    collider->SetTriangles({}, {});  // given nothing, it keeps nothing
    object->transform->Move({0, 0, 1});
    EXPECT_FALSE(collider->Cast({}));
}

TEST_F(Physics, TheSceneAnswersNearestFirstAndByLayer) {
    auto* near = Make<SphereCollider>("near", {0, 0, 5});
    auto* far = Make<BoxCollider>("far", {0, 0, 20});
    auto* middle = Make<CapsuleCollider>("middle", {0, 0, 10});
    near->isTrigger = true;
    EXPECT_EQ(CastRay({})->collider, near);
    const auto hits = CastRayThrough({});
    ASSERT_EQ(hits.size(), 3u);
    EXPECT_EQ(hits[1].collider, middle);
    EXPECT_EQ(hits[2].collider, far);

    near->object->layer = kUnseenLayer;
    EXPECT_EQ(CastRay({})->collider, middle);
    // Layers matter only to the scene's queries. The collider's own Cast ignores them, and a mask
    // with that bit finds it again.
    EXPECT_TRUE(near->Cast({}));
    EXPECT_EQ(CastRay({}, kEndless, 1 << kUnseenLayer)->collider, near);
    middle->object->SetActive(false);
    EXPECT_EQ(CastRay({})->collider, far);
    // Centred at 20 and 30 deep, the box now reaches from 5 to 35.
    far->SetSize({1, 1, 30});
    EXPECT_NEAR(CastRay({})->distance, 5, 1e-4f);
    far->object->DestroyNow();
    EXPECT_FALSE(CastRay({}));
    EXPECT_FALSE(CastRay({{NAN, 0, 0}}));
}

TEST_F(Physics, TheClosestPointIsThePointItselfWithin) {
    auto* box = Make<BoxCollider>("box", {10, 0, 0});
    box->SetSize({4, 2, 2});
    box->transform->SetEuler({0, 90, 0});
    auto* wedge = MakeWedge({0, 0, 0}, true);
    // Equal from and to mark a point inside, which the Contains check below relies on. The box is
    // turned by 90 degrees, so its length of 4 lies along z and it spans 9 to 11 in x and -2 to 2
    // in z. The wedge is open below, but its hull is closed, hence the answer at y = -1.
    const struct {
        Collider* shape;
        Vec3 from, to;
    } cases[] = {
        {box, {10, 0, 9}, {10, 0, 2}},
        {box, {10.5f, 0.5f, -1.5f}, {10.5f, 0.5f, -1.5f}},
        {box, {20, 9, 0}, {11, 1, 0}},
        {Make<SphereCollider>("ball", {5, 5, 5}), {5, 9, 5}, {5, 5.5f, 5}},
        {Make<CapsuleCollider>("capsule", {0, 5, 0}), {3, 5.2f, 0}, {0.5f, 5.2f, 0}},
        {wedge, {0, -5, 0}, {0, -1, 0}},
        {wedge, {0.1f, 0, 0.1f}, {0.1f, 0, 0.1f}},
    };
    for (const auto& c : cases) {
        const Vec3 found = c.shape->ClosestPoint(c.from);
        EXPECT_LT(Distance(found, c.to), 1e-4f)
            << c.shape->object->Name() << " " << found.x << " " << found.y << " " << found.z;
        EXPECT_EQ(c.shape->Contains(c.from), c.from == c.to);
    }
}

static std::string told;

struct Doorman : Component, IContactListener {
    void OnContactBegin(const Contact& contact) override {
        told += "+" + contact.other->object->Name() + (contact.isTrigger ? "~ " : " ");
    }
    void OnContactStay(const Contact&) override { told += ". "; }
    void OnContactEnd(const Contact& contact) override { told += "-" + contact.other->object->Name() + " "; }
};
REGISTER_COMPONENT(Doorman);

// Known by method names only, one taking the other object and one without parameter. It destroys
// its own object while being told, which the delivery has to survive. Lacking the Contact methods,
// it stays silent when the door is solid.
struct Guest : Component {
    void TriggerBegin(SceneObject* other) { told += "in:" + other->Name() + " "; }
    void TriggerEnd() {
        told += "out ";
        object->DestroyNow();
    }
};
REGISTER_COMPONENT(Guest, METHOD(TriggerBegin), METHOD(TriggerEnd));

TEST_F(Physics, ContactsBeginStayAndEnd) {
    auto* door = Make<BoxCollider>("door", {0, 0, 0});
    door->Add<Doorman>();
    Make<BoxCollider>("far", {9, 0, 0});
    for (bool trigger : {true, false}) {
        door->isTrigger = trigger;
        auto* guest = Make<SphereCollider>("guest", {3, 0, 0});
        guest->Add<Guest>();
        const auto step = [&](float x) {
            if (guest) guest->transform->SetPosition({x, 0, 0});
            told.clear();
            RunFrame(0.02f);
            return told;
        };
        EXPECT_EQ(step(3), "");
        // Box and ball both reach 0.5 from their middles, so they meet at 0.7 and not at 3.
        EXPECT_EQ(step(0.7f), trigger ? "+guest~ in:door " : "+guest ");
        // Nothing moved, so this stay comes from the remembered pairs. The next step changes
        // centre and position, searches again and must still find the same contact.
        EXPECT_EQ(step(0.7f), ". ");
        guest->SetCenter({0, 0.2f, 0});
        EXPECT_EQ(step(0.8f), ". ");
        EXPECT_EQ(step(3), trigger ? "-guest out " : "-guest ");
        if (!trigger) {
            guest->object->SetActive(false);
        }
    }
}
