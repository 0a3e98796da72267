/*
 * Checks the rig on a test stage: ids, the lock, the steepness limit, selection, movements and
 * saved states. The behaviours defined here and the two selection events write words into one
 * shared string, so a test can compare who was told, and in which order, as text. Movements are
 * checked by the shares of time they receive.
 */
#include "scene_lessons/camera_input/rig/camera_rig.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/testing/stage.h"
#include "scene_lessons/camera_input/rig/camera_lock.h"
#include "scene_lessons/framework/object_reference.h"

namespace {

std::string told;  // what the behaviours below heard

class FirstMover : public MCTMove {
public:
    void MoveTo(Vec3, MCam*) override { told += "move "; }
    void MoveBy(Vec3, MCam*) override { told += "by "; }
    void MoveStep(Vec3, Vec3, MCam*, float) override {}
    void Selected(MCam*) override { told += "first+ "; }
    void Unselected(MCam*) override { told += "first- "; }
};
class LateMover : public FirstMover {
public:
    int Priority() const override { return 9; }
    void MoveTo(Vec3, MCam*) override { told += "late "; }
    void Selected(MCam*) override { told += "late+ "; }
    void Unselected(MCam*) override { told += "late- "; }
};
REGISTER_COMPONENT(FirstMover);
REGISTER_COMPONENT(LateMover);

// Goes on to another object as soon as its own is selected.
class Forwarder : public MCTargetBehaviour {
public:
    Ref<SceneObject> next;
    // Comes before LateMover's 9, so the selection moves on before that one is told.
    int Priority() const override { return 0; }
    void Selected(MCam* cam) override { cam->Select(next); }
};
REGISTER_COMPONENT(Forwarder, FIELD(next));

class CameraRig : public testing::Test {
protected:
    CameraRig() {
        told.clear();
        rig = stage.Load<MCam>("<object><MCam/></object>");
        rig->onSelect.Add(stage.Owner(), [] { told += "selected "; });
        rig->onUnselect.Add(stage.Owner(), [] { told += "left "; });
        // LateMover stands first on purpose: hearing FirstMover first shows that priority decides,
        // not the order of components.
        lamp = stage.Load("<object name=\"Lamp\"><LateMover/><FirstMover/></object>");
    }
    // Empties the string, so each check sees what was added since the one before.
    std::string Told() { return std::exchange(told, {}); }
    MCam::Ticker Note() {
        return {stage.Owner(), [this](float share) { shares.push_back(share); }};
    }

    Stage stage;
    Ref<MCam> rig;
    Ref<SceneObject> lamp;
    std::vector<float> shares;
};

TEST_F(CameraRig, IsFoundByItsId) {
    const auto add = [&](const char* id) { return stage.Load<MCam>(std::string("<object><MCam camId=\"") + id + "\"/></object>"); };
    // The second rig is counted as 1 and gets MCam_01; the third asks for that id and gets an
    // underscore added.
    Ref<MCam> second = add(""), third = add("MCam_01");
    EXPECT_EQ(rig->camId, "MCam_00");
    EXPECT_EQ(third->camId, "MCam_01_");
    EXPECT_EQ(MCam::GetInstance(), rig.Get());
    EXPECT_EQ(MCam::GetInstance("MCam_01"), second.Get());
    EXPECT_EQ(MCam::GetInstance("nobody"), nullptr);

    rig->object->DestroyNow();
    EXPECT_EQ(MCam::GetInstance(), second.Get());  // the others stay
    second->object->DestroyNow();
    third->object->DestroyNow();
    EXPECT_EQ(MCam::GetInstance(), nullptr);
    // Once the last rig is gone the count starts at 0 again.
    EXPECT_EQ(add("")->camId, "MCam_00");  // as in the next scene
}

TEST_F(CameraRig, ALockHoldsForTwoFrames) {
    const auto obeys = [&] {
        const Vec3 before = rig->transform->Position();
        // The probe really moves the rig whenever it is free, so the position is compared before
        // and after.
        rig->MoveBy(kRight);
        return rig->transform->Position() != before;
    };
    rig->LockInteraction();
    // The lock takes hold at the next late pass, not at once.
    EXPECT_TRUE(obeys());
    for (bool expected : {false, false, true}) {
        stage.Frame();
        EXPECT_EQ(obeys(), expected);
    }

    auto* lock = lamp->Add<MCALockCamera>();
    stage.Frame(5);
    EXPECT_FALSE(obeys());
    lock->SetEnabled(false);
    // The last locked frame left the counter at 1, so one more frame is locked and the second one
    // is free.
    stage.Frame(2);
    EXPECT_TRUE(obeys());
    lock->SetEnabled(true);
    stage.Frame(2);
    rig->Select(lamp);  // a selection always gets through
    EXPECT_FALSE(rig->IsLocked());
}

TEST_F(CameraRig, LooksNoSteeperThanEightyDegrees) {
    // The last case turns past the vertical: -70 - 60 = -130, from which 50 degrees are taken
    // back.
    const struct { float start, turn, expected; } cases[] = {{-60, -30, -80}, {60, 30, 80}, {0, 30, 30}, {-70, -60, -80}};
    for (const auto& c : cases) {
        rig->transform->SetEuler({c.start, 40, 0});
        rig->RotateBy({10, c.turn});
        // Folds an angle such as 280 to -80, whichever way it is reported.
        EXPECT_NEAR(std::remainder(rig->transform->Euler().x, 360.f), c.expected, 0.01f);
        EXPECT_NEAR(rig->transform->Euler().y, 50, 0.01f);
    }
    rig->ZoomBy(-5);
    EXPECT_EQ(rig->targetCamera->fieldOfView, 55);
}

TEST_F(CameraRig, TheSelectedObjectCarriesOutCommands) {
    rig->Select(lamp);
    rig->Select(lamp);
    EXPECT_EQ(Told(), "first+ late+ selected ");
    rig->MoveTo(Vec3(1));
    EXPECT_EQ(Told(), "move ");
    // The mover merely notes the command, so the rig has not moved.
    EXPECT_EQ(rig->transform->Position(), Vec3(0));
    rig->MoveTo(Vec3(1), false);
    EXPECT_EQ(rig->transform->Position(), Vec3(1));

    rig->UnSelect();
    EXPECT_EQ(Told(), "first- late- left ");
    // The limit of 6 keeps LateMover, with its 9, from hearing of the selection.
    rig->Select(lamp, 6);
    EXPECT_EQ(Told(), "first+ selected ");
    rig->canSelect = false;
    rig->Select(nullptr);
    EXPECT_EQ(Told(), "");
    rig->canSelect = true;
    rig->Select(nullptr);
    // The limit applies to Selected alone: LateMover hears of the end although it was never told
    // of the start.
    EXPECT_EQ(Told(), "first- late- left ");
}

TEST_F(CameraRig, SelectionSurvivesWhatHappensInTheMiddleOfIt) {
    auto* door = stage.Load("<object><Forwarder/><LateMover/></object>");
    door->Get<Forwarder>()->next = lamp;
    rig->Select(door);
    EXPECT_EQ(rig->GetSelectedTargetObject(), lamp.Get());
    // The door's LateMover hears that it is left without having been selected. The single
    // "selected" is the lamp's; the outer Select stops without its event.
    EXPECT_EQ(Told(), "late- left first+ late+ selected ");

    rig->RegisterIterator(Note(), 5, 0, false);
    lamp->DestroyNow();
    rig->MoveTo(Vec3(3));  // nobody is there to carry it out
    EXPECT_EQ(rig->transform->Position(), Vec3(3));
    stage.Frame();
    // The late pass notices the destroyed lamp and reports it once.
    EXPECT_EQ(Told(), "left ");
    stage.Frame();
    EXPECT_EQ(Told(), "");
    // The lamp's movement was dropped silently, before it ran at all.
    EXPECT_TRUE(shares.empty());
}

TEST_F(CameraRig, MovementsRunTheirTimeAndEndAtTheirEnd) {
    rig->RegisterIterator(Note(), 0.5f, 0, false);
    stage.Run(1);
    EXPECT_EQ(shares.back(), 1);
    EXPECT_EQ(std::ranges::count(shares, 1), 1);

    rig->RegisterIterator(Note(), -2, 0, true);
    stage.Run(3);
    // Three seconds of an endless movement with -2 make 3 / 2 = 1.5.
    EXPECT_NEAR(shares.back(), 1.5f, 0.05f);
    rig->Interrupt();
    // Even a share beyond 1 ends with exactly 1.
    EXPECT_EQ(shares.back(), 1);

    const size_t before = shares.size();
    // UnSelect does nothing without a target, so the movement would go on if the lamp weren't
    // selected.
    rig->Select(lamp);
    rig->RegisterIterator(Note(), 1, 0, false);
    rig->UnSelect(true);  // stops where it is
    stage.Frame(3);
    EXPECT_EQ(shares.size(), before);
}

TEST_F(CameraRig, ComesBackToWhereItWasSaved) {
    rig->transform->SetPosition({1, 2, 3});
    rig->transform->LookAt({1, 2, 9});
    const std::string free = rig->Serialize();
    lamp->Add<PObjectReference>()->IdU = "lamp";
    EXPECT_TRUE(stage.Logged("IdU not initialized"));
    stage.Frame();
    rig->Select(lamp);
    const std::string selected = rig->Serialize();

    rig->UnSelect();
    rig->transform->SetPosition(Vec3(0));
    rig->Restore(selected);
    stage.Run(0.1f);
    // After 0.1 seconds the delay of 0.2 is still running; the next run takes it past that.
    EXPECT_FALSE(rig->targetObject);
    stage.Run(0.2f);
    EXPECT_EQ(rig->GetSelectedTargetObject(), lamp.Get());

    rig->UnSelect();
    rig->transform->LookAt(Vec3(0));
    rig->delayRestore = false;
    rig->Restore(free);
    // Without the delay, the state is back as soon as Restore returns.
    EXPECT_EQ(rig->transform->Position(), Vec3(1, 2, 3));
    EXPECT_TRUE(Near(rig->transform->Forward(), kForward));
    rig->Restore("broken");
    EXPECT_EQ(rig->transform->Position(), Vec3(1, 2, 3));
}

}  // namespace
