/*
 * Plays mouse, touch and keyboard input on a stage and checks who receives it: the order of click
 * and drag, the way from the hit object upwards, hover, links, and the path of the keyboard focus.
 * Each test puts objects onto a common page, lets a frame pass so that they have started, and then
 * moves or presses. Handlers either count or write words into a shared text, which the
 * expectations read and empty. Positions are screen pixels, with centred objects around 960, 540.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_trigger.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"

class EventsTest : public testing::Test {
protected:
    EventsTest() { page = stage.Load(R"(<object name="Page" rect="fill"><Canvas/></object>)"); }

    // Objects below the page, as files describe them; the pointer finds them from the next frame on.
    SceneObject* Put(std::string_view xml) {
        SceneObject* object = stage.Load(xml);
        object->SetParent(page);
        stage.Frame();
        return object;
    }
    // Puts a space between entries, so that a whole sequence can be compared as one string.
    void Write(const char* text) { written += std::string(written.empty() ? "" : " ") + text; }
    // Empties the text as it returns it: each expectation sees only what came since the one
    // before.
    std::string Written() { return std::exchange(written, {}); }

    // Makes an object write its presses, clicks and drags under the given name. Enter, exit,
    // potential drag and scroll get no listener, so this trigger refuses them unless something
    // else has added one.
    void Note(SceneObject* object, const std::string& name) {
        auto* trigger = object->GetOrAdd<EventTrigger>();
        const auto note = [&](EventTrigger::Listeners& event, const char* what) {
            // The text is captured by value, since the name is gone by the time an event arrives.
            event.Add(stage.Owner(), [this, text = name + what](PointerEvent&) { Write(text.c_str()); });
        };
        note(trigger->onDown, ".down");
        note(trigger->onUp, ".up");
        note(trigger->onClick, ".click");
        note(trigger->onBeginDrag, ".begin");
        note(trigger->onDrag, ".drag");
        note(trigger->onEndDrag, ".end");
        // A component that hasn't started takes no events, so a new trigger needs this frame.
        stage.Frame();
    }

    std::string written;  // outlives the stage
    Stage stage;
    SceneObject* page;
};

TEST_F(EventsTest, AClickFollowsTheReleaseAlsoAfterADragOfItsOwn) {
    // Reaches from 860 to 1060 across, which decides below whether a release still lies on it.
    SceneObject* handle = Put(R"(<object name="Handle" rect="center" size="200 200"><Image/></object>)");
    Note(handle, "handle");
    stage.Click({960, 540});
    EXPECT_EQ(Written(), "handle.down handle.up handle.click");

    // The release at 1000 is within the handle, so its own drag doesn't cost it the click. The
    // click comes before the end of the drag.
    stage.Drag({960, 540}, {1000, 540}, 1);
    EXPECT_EQ(Written(), "handle.down handle.begin handle.drag handle.up handle.click handle.end");

    stage.Drag({960, 540}, {1300, 540}, 1);  // released beside it
    EXPECT_EQ(Written(), "handle.down handle.begin handle.drag handle.up handle.end");
}

// The button lies on the card and the drag belongs to the list around it, so a real drag must
// scroll without a click, by mouse and by finger alike.
TEST_F(EventsTest, WhoeverScrollsDoesNotClickTheCardUnderTheFinger) {
    SceneObject* list = Put(R"(<object name="List" rect="center" size="400 400"><Image/><ScrollView content="Content"/>
        <object name="Content" rect="top-fill" size="0 2000"><object name="Card" rect="top" size="400 900"><Image/><Button/></object></object>
        </object>)");
    auto* content = static_cast<RectTransform*>(list->Child("Content")->transform);
    int clicks = 0;
    list->GetBelow<Button>()->onClick.Add(stage.Owner(), [&] { ++clicks; });

    for (const bool byTouch : {false, true}) {
        const auto press = [&](Vec2 from, Vec2 to) {
            if (!byTouch) return stage.Drag(from, to);
            const int finger = stage.StartTouch(from);
            stage.MoveTouch(finger, to);
            stage.EndTouch(finger);
        };
        // The turn before has scrolled the content; both start from the same place.
        content->SetAnchoredPosition({0, 0});
        press({960, 500}, {960, 600});
        EXPECT_EQ(clicks, 0);
        EXPECT_GT(content->AnchoredPosition().y, 50);
        // Without this the content could glide on under the next press.
        list->Get<ScrollView>()->StopMovement();
        // Two pixels across and one down count as no drag, so the button gets its click.
        press({960, 500}, {962, 501});  // a trembling hand
        // Sets the count back to 0 for the turn with the finger.
        EXPECT_EQ(std::exchange(clicks, 0), 1) << (byTouch ? "touch" : "mouse");
    }
}

TEST_F(EventsTest, EventsReachTheNearestTakerAndAllItsComponents) {
    SceneObject* card = Put(R"(<object name="Card" rect="center" size="400 400"><Image/>
        <object name="Picture" rect="center" size="100 100"><Image/></object>
        <object name="Handle" rect="left" size="100 100"><Image/></object></object>)");
    Note(card, "card");
    // A second trigger on the same object, as Add doesn't look for an existing one. It listens to
    // clicks only, so it is missing from the down and up.
    card->Add<EventTrigger>()->onClick.Add(stage.Owner(), [&](PointerEvent&) { Write("twin.click"); });
    auto* handle = card->Child("Handle")->Add<EventTrigger>();
    handle->onDown.Add(stage.Owner(), [&](PointerEvent&) { Write("handle.down"); });
    stage.Frame();

    // Hits the picture, which has nothing to take the event; it goes up to the card.
    stage.Click({960, 540});
    EXPECT_EQ(Written(), "card.down card.up card.click twin.click");
    // The card begins at 760 and the handle covers its first 100 pixels, so 800 is on the handle.
    stage.Click({800, 540});  // the press was taken deeper: it is no click on the card
    EXPECT_EQ(Written(), "handle.down");

    // With no listener left the handle refuses the press, and the card gets the whole click again.
    handle->RemoveAll();
    stage.Click({800, 540});
    EXPECT_EQ(Written(), "card.down card.up card.click twin.click");
}

// The object destroys itself inside its own handler, once for each moment, and the rest of the
// same gesture must cope with its absence. SendEvent holds its takers by Ref and checks each again
// before the call for this reason.
TEST_F(EventsTest, HandlersMayDestroyWhatIsPressed) {
    for (const char* moment : {"down", "begin", "up", "click"}) {
        SceneObject* object = Put(R"(<object rect="center" size="200 200"><Image/><Button/></object>)");
        auto* trigger = object->Add<EventTrigger>();
        auto& event = moment == std::string("down") ? trigger->onDown : moment == std::string("begin") ? trigger->onBeginDrag
                      : moment == std::string("up") ? trigger->onUp : trigger->onClick;
        event.Add(stage.Owner(), [object](PointerEvent&) { object->DestroyNow(); });
        stage.Frame();
        // Ends at 980, still on the object, so that the up and click turns get their event too.
        stage.Drag({960, 540}, {980, 540}, 2);
        // Also proves that the handler ran: without it the object would still be there.
        EXPECT_EQ(page->ChildCount(), 0) << moment;
    }
}

TEST_F(EventsTest, OnlyWhatCanBeHitCountsAsInterface) {
    // Fills the page, yet neither the image, which catches nothing, nor the plain text may count.
    Put(R"(<object rect="fill"><Image catchesPointer="false"/><object name="Text" rect="fill" margin="0"><Label text="Hello"/></object></object>)");
    SceneObject* panel = Put(R"(<object rect="left" size="300 300"><Image/></object>)");
    stage.MovePointer({960, 540});
    EXPECT_FALSE(IsPointerOverInterface());
    stage.MovePointer({100, 540});
    EXPECT_TRUE(IsPointerOverInterface());
    // The answers from here on are expected without a frame in between, so they must follow the
    // present state of the panel.
    panel->Add<CanvasGroup>()->SetBlocksPointer(false);
    EXPECT_FALSE(IsPointerOverInterface());
    panel->Get<CanvasGroup>()->SetBlocksPointer(true);
    panel->SetActive(false);
    EXPECT_FALSE(IsPointerOverInterface());
    // The finger goes down where the panel is hidden and counts as soon as the panel is back.
    stage.StartTouch({100, 540});
    EXPECT_FALSE(IsPointerOverInterface());
    panel->SetActive(true);
    EXPECT_TRUE(IsPointerOverInterface());
}

TEST_F(EventsTest, HoverComesAndGoesWithThePointerAndWithWhatLiesUnderIt) {
    SceneObject* panel = Put(R"(<object rect="center" size="400 400"><Image/>
        <object name="Inner" rect="center" size="100 100"><Image/></object></object>)");
    // Up with each enter and down with each exit: 1 means inside, and 2 would betray an enter
    // without its exit.
    int over = 0;
    auto* trigger = panel->Add<EventTrigger>();
    trigger->onEnter.Add(stage.Owner(), [&](PointerEvent&) { ++over; });
    trigger->onExit.Add(stage.Owner(), [&](PointerEvent&) { --over; });
    stage.Frame();
    // On the panel, which begins at 760, but left of the inner object, which begins at 910.
    stage.MovePointer({800, 540});
    EXPECT_EQ(over, 1);
    stage.MovePointer({960, 540});  // onto its child: still inside
    EXPECT_EQ(over, 1);
    Put(R"(<object rect="fill"><Image/></object>)");  // something covers it
    // The pointer rests here; the exit has to come from the new object alone.
    stage.Frame(2);
    EXPECT_EQ(over, 0);
}

TEST_F(EventsTest, LinksOfATextCanBeClicked) {
    // The tags are escaped for the file, so the label receives them as real angle brackets.
    SceneObject* object = Put(R"(<object rect="center" size="600 60">
        <RichLabel size="40" text="The &lt;link=axis&gt;axis&lt;/link&gt; leans"/></object>)");
    std::string followed;
    auto* label = object->Get<RichLabel>();
    stage.Click({760, 540});
    EXPECT_FALSE(IsPointerOverInterface());  // nobody listens
    label->onLink.Add(stage.Owner(), [&](const std::string& target) { followed = target; });
    // Falls on the text before the link, so nothing is followed; 760 falls on the link itself.
    stage.Click({680, 540});
    EXPECT_EQ(followed, "");
    stage.Click({760, 540});
    EXPECT_EQ(followed, "axis");
}

// ---- keyboard ----

TEST_F(EventsTest, TabGoesOnWhereAControlHasVanished) {
    Put(R"(<object rect="fill"><VerticalGroup spacing="10"/>
        <object name="A" size="100 50"><Image/><Button/></object>
        <object name="Load" size="100 50"><Image/><Button/></object>
        <object name="Open" size="100 50" active="false"><Image/><Button/></object>
        <object name="B" size="100 50"><Image/><Button/></object></object>)");
    // Find is enough for what is active; the hidden one needs the other search.
    SceneObject *load = page->Find("Load"), *open = page->FindWithInactive("Open");
    load->Get<Button>()->onClick.Add(stage.Owner(), [=] {
        load->SetActive(false);
        open->SetActive(true);
    });
    // The focus goes to A, then to Load. Enter hides Load and shows Open, and the last Tab must go
    // on from Load's place, not from the top.
    for (const Key key : {Key::Tab, Key::Tab, Key::Enter, Key::Tab}) stage.PressKey(key);
    EXPECT_EQ(FocusedObject(), open);
    // Again the focused control vanishes, this time for good, and Tab goes on to B.
    open->DestroyNow();
    stage.Frame();
    stage.PressKey(Key::Tab);
    EXPECT_EQ(FocusedObject(), page->Find("B"));
}

TEST_F(EventsTest, TabGoesFromControlToControlAndEnterPressesThem) {
    Put(R"(<object rect="fill"><VerticalGroup spacing="10"/>
        <object name="A" size="100 50"><Image/><Button/></object>
        <object name="B" size="100 50"><Image/><Button interactable="false"/></object>
        <object name="C" size="100 50"><Image/><Toggle/></object></object>)");
    SceneObject* last = page->Find("C");
    int clicks = 0;
    page->GetBelow<Button>()->onClick.Add(stage.Owner(), [&] { ++clicks; });
    stage.PressKey(Key::Tab);
    EXPECT_EQ(FocusedObject(), page->Find("A"));
    stage.PressKey(Key::Enter);
    stage.PressKey(Key::Space);
    // One from Enter and one from the space bar.
    EXPECT_EQ(clicks, 2);
    stage.PressKey(Key::Down);  // over the one that can't be used
    EXPECT_EQ(FocusedObject(), last);
    stage.PressKey(Key::Space);
    EXPECT_TRUE(last->Get<Toggle>()->IsOn());
    // With true Tab goes backwards, from C over the disabled B to A.
    stage.PressKey(Key::Tab, true);
    EXPECT_EQ(FocusedObject(), page->Find("A"));

    // Put last and filling the page, so it covers the three controls.
    Put(R"(<object name="Dialog" rect="fill"><Image/><object name="Ok" rect="center"><Image/><Button/></object></object>)");
    stage.PressKey(Key::Tab);
    EXPECT_EQ(FocusedObject()->Name(), "Ok");
    stage.PressKey(Key::Tab);
    EXPECT_EQ(FocusedObject()->Name(), "Ok");  // what a dialog covers can't be reached
    stage.PressKey(Key::Escape);
    EXPECT_EQ(FocusedObject(), nullptr);
}

TEST_F(EventsTest, TheFirstTabShowsWhichButtonHasTheFocus) {
    Put(R"(<object rect="fill"><VerticalGroup spacing="10"/>
        <object name="Back" size="100 50"><Image/><Button/></object>
        <object name="Start" size="100 50"><Image/><Button/></object></object>)");
    SceneObject *back = page->Find("Back"), *start = page->Find("Start");
    // Not by keyboard, so the first Tab only shows where the focus is and the second one moves it.
    SetFocus(start);
    stage.PressKey(Key::Tab);
    EXPECT_EQ(FocusedObject(), start);
    // Start is the last of the two, so Tab goes round to Back.
    stage.PressKey(Key::Tab);
    EXPECT_EQ(FocusedObject(), back);
    stage.Click(start->Get<RectTransform>()->WorldRect().Center());
    stage.PressKey(Key::Tab);
    EXPECT_EQ(FocusedObject(), back) << "whoever pressed it knows";
}

TEST_F(EventsTest, EscapeClosesAPopupWhoseButtonHasJustHiddenItself) {
    Put(R"(<object name="Dialog" rect="fill"><Image/><PopupKeys escape="Close"/>
        <object name="Close" rect="left"><Image/><Button/></object><object name="Again" rect="center"><Image/><Button/></object></object>)");
    int closings = 0;
    page->Find("Close")->Get<Button>()->onClick.Add(stage.Owner(), [&] { ++closings; });
    SceneObject* again = page->Find("Again");
    again->Get<Button>()->onClick.Add(stage.Owner(), [=] { again->SetActive(false); });
    // The click hides the very button that was pressed; Escape must still find its way to the
    // popup afterwards.
    stage.Click(static_cast<RectTransform*>(again->transform)->WorldRect().Center());
    stage.Frame(2);
    EXPECT_FALSE(again->IsActive());
    stage.PressKey(Key::Escape);
    EXPECT_EQ(closings, 1);
}

TEST_F(EventsTest, TheSecondOfTwoQuickClicksDoesNotReachWhatAPopupLeavesBehind) {
    Put(R"(<object name="Below" rect="center" size="80 40"><Image/><Button/></object>)");
    // Put after Below, so it lies on top, with its button at the same place.
    Put(R"(<object name="Dialog" rect="fill"><Image/><PopupKeys/><object name="Save" rect="center" size="80 40"><Image/><Button/></object></object>)");
    int clicks = 0;
    SceneObject *below = page->Find("Below"), *dialog = page->Find("Dialog");
    below->Get<Button>()->onClick.Add(stage.Owner(), [&] { ++clicks; });
    dialog->GetBelow<Button>()->onClick.Add(stage.Owner(), [=] { dialog->Destroy(); });
    const Vec2 place = static_cast<RectTransform*>(below->transform)->WorldRect().Center();
    // The first click presses Save, which removes the dialog. The second falls on Below and must
    // not count.
    for (int i = 0; i < 2; ++i) {
        stage.Click(place);
        stage.Frame(2);
    }
    EXPECT_EQ(clicks, 0);
    // After this pause a click stands for itself again.
    stage.Run(0.4f);
    stage.Click(place);
    EXPECT_EQ(clicks, 1);
}
