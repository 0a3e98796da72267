/*
 * Plays whole stories of an author: lessons are made, described, published, renamed and deleted,
 * and their banks of pictures and sounds are filled. The tests press buttons or call the handlers
 * behind them, then run frames until the work is over, against a content server of their own and
 * files in the stage's folder. Authoring prepares this for each test and opens the menu last. What
 * was published reaches the device's catalogue only with the next Sync. Loading a menu builds its
 * items anew, so pointers from before OpenMenu must be fetched again.
 */
#include <gtest/gtest.h>

#include "accounts/sign_in/login_manager.h"
#include "authoring/library/audio_bank.h"
#include "authoring/library/catalogue_section.h"
#include "authoring/library/creator_menu.h"
#include "authoring/library/editor_selection.h"
#include "authoring/library/image_bank.h"
#include "authoring/library/item_card.h"
#include "authoring/library/metadata_editor.h"
#include "authoring/library/upload_panel.h"
#include "catalogue/cards/experience_card.h"
#include "catalogue/packages/catalogue_stage.h"
#include "engine/core/world.h"
#include "engine/platform/picture.h"
#include "engine/ui/file_picker.h"
#include "engine/ui/toggle.h"
#include "foundation/screens/dialogs.h"

using Config = RemoteObjectSetupConfig;
using Editor = CreatorMetadataGUIHandler;
using Panel = ExperienceCreatorUploadGUIHandler;

// An author at the menu of lessons, signed in, and a content server.
class Authoring : public testing::Test, protected CatalogueStage {
protected:
    // The order matters: the addresses are set before the managers are loaded, and the sign-in
    // comes before the menu, so that a new item gets its creator from the account.
    Authoring() {
        Open();
        auto& settings = ConfigurationHandler::instance->configs;
        const std::string address = server->Address();
        settings["identityBaseURL"] = settings["identityTokenBaseURL"] = address + "/";
        settings["identityApiKey"] = "key";
        settings["registerPackageURL"] = address + "/register";
        settings["uploadFileURL"] = address + "/upload";
        settings["uploadUrlGetterURL"] = address + "/upload-address";
        settings["removePackageURL"] = address + "/withdraw";
        stage.Load(R"(<object><object><QelSceneManager/><QelLoginManager/></object>
                        <object><QelTranslator preloadTranslationFiles="Terms/core"/></object></object>)");
        SignIn("ana@example.org");
        EXPECT_TRUE(Sync());
        OpenMenu();
    }
    // The login is kept in static members and would otherwise reach into the next test.
    ~Authoring() override { QelLoginManager::Logout(); }

    void SignIn(const std::string& email) {
        QelLoginManager::TryLogin(email, "secret");
        // TryLogin only starts the sign-in. This waits for its end and doesn't tell whether it
        // succeeded.
        EXPECT_TRUE(stage.RunUntil([] { return !QelLoginManager::tryingLogin; }));
    }
    void OpenMenu(const char* scene = "ExperienceCreatorMenu") {
        const auto load = LoadScene(scene);
        EXPECT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Frame(3);
    }
    Config* Item(const std::string& id) { return CreatorManager::instance->descriptionByID.at(id).get(); }
    void Click(const Button* button) {  // where it is seen, so nothing may lie over it
        // The button's place is asked for after some frames, when the layout has had time to put
        // it there.
        stage.Frame(3);
        stage.Click(static_cast<RectTransform*>(button->transform)->WorldRect().Center());
        stage.Frame(3);
    }
    // The item exists as soon as the popup is open, which is why tests that need just an item
    // cancel the editor right afterwards.
    Config* NewItem() {  // described by what the popup says
        Click(CreatorManager::instance->menuHandler->createNewExpBtn);
        return TheEditor()->myConfig;
    }
    Editor* TheEditor() { return FindComponent<Editor>(); }
    // Waits for the end of the upload, whether it went well or not, and leaves the panel open so
    // that a test can read the reason and try again.
    Panel* Publish(Config* item) {
        CreatorManager::OpenUploadMenu(item);
        auto* panel = FindComponent<Panel>();
        panel->UploadToWeb();
        EXPECT_TRUE(stage.RunUntil([&] { return !panel->isUploading; }));
        return panel;
    }
    // The text counts only while the message is seen; a hidden one may still hold the reason of an
    // earlier attempt.
    static std::string Reason(const Panel* panel) {
        return panel->errorMessage->IsActive() ? panel->errorDescriptionTxt->Get<TextGraphic>()->Text() : "";
    }
    static std::string Folder(const std::string& id) { return CreatorManager::GetExperienceRootFolderPath(id); }
    std::string WritePicture(const std::string& name, int width, int height) {
        const std::string path = Concat(stage.Folder(), "/", name);
        WriteBytes(path, EncodePng(Picture(width, height)));
        return path;
    }
};

TEST_F(Authoring, ALessonIsMadeDescribedPublishedAndWithdrawn) {
    Config* item = NewItem();
    EXPECT_EQ(item->packageName, "experience-1");
    EXPECT_EQ(item->creatorEmail, "ana@example.org");
    Editor* editor = TheEditor();
    // Saved as "my-volcano-2": capitals become small, and the blank and the underscore become
    // hyphens.
    editor->idInput->SetText("My Volcano_2");
    // Angle brackets in the title and a line break in the description must come through the terms
    // file and the server unchanged.
    editor->title->SetText("Inside <a> volcano");
    editor->description->SetText("Why it\npushes up");
    editor->changeTagsPanelTagPrefab->Parent()->Child("earth")->Get<Toggle>()->SetOn(true);
    editor->ChangePreview();
    stage.Frame();
    FilePicker::Shown()->Choose(WritePicture("photo.png", 60, 40));
    // The chosen file is read over several frames, and saving earlier would miss the picture.
    EXPECT_TRUE(stage.RunUntil([&] { return editor->changedPreview; }));
    Click(editor->saveEdit);
    EXPECT_FALSE(TheEditor());

    const auto card = CreatorManager::instance->cardGUIHandlersByID.at("my-volcano-2");
    EXPECT_EQ(card->titleText->Text(), "Inside <a> volcano");
    EXPECT_TRUE(card->offlineFeedback->IsActive());
    // A picture of 60 by 40 is brought to the square of 512 by 512 that previews have.
    EXPECT_EQ(CreatorManager::GetPreviewImage("my-volcano-2")->Size(), Vec2(512));
    // A lesson without a main text can't be published; the next test checks that refusal.
    WriteText(CreatorManager::GetMainTextFilePath("my-volcano-2", "en"), "[Lesson]");

    Click(card->onlinePanelBtn);
    auto* panel = FindComponent<Panel>();
    Click(panel->publishBtns[0]);
    EXPECT_TRUE(stage.RunUntil([&] { return !panel->isUploading; }));
    EXPECT_EQ(Reason(panel), "");
    EXPECT_TRUE(panel->doneTxt->IsActive());
    Click(panel->cancelUpload);
    EXPECT_FALSE(FindComponent<Panel>());
    EXPECT_TRUE(Sync());
    EXPECT_TRUE(card->upToDateFeedback->IsActive());
    Config& published = Package("my-volcano-2");  // as any device gets it
    EXPECT_TRUE(published.IsTagged("earth"));
    EXPECT_TRUE(stage.RunUntil([&] { return published.HasTerms() && published.HasPreviewImage(); }));
    EXPECT_EQ(published.GetTerm("description", "en"), "Why it\npushes up");
    published.LoadObject();
    EXPECT_TRUE(stage.RunUntil([&] { return published.loadedInMemory; }));
    EXPECT_EQ(ReadText(published.GetExperienceFilePath("en")), "[Lesson]");
    EXPECT_TRUE(FindComponent<CatalogueManager>()->catalogueCardsByID.contains("my-volcano-2"));

    // Raised in memory alone. The catalogue has version 0, and 0 is less than 1, so the card asks
    // for an update.
    item->version = 1;
    card->RefreshOnlinePanelBtn();
    EXPECT_TRUE(card->needsUpdateFeedback->IsActive());

    CreatorManager::OpenUploadMenu(item);
    FindComponent<Panel>()->RemoveFromWeb();
    // Withdrawing asks first, and this is the button that confirms it.
    FindComponent<QelUIMessageHandler>()->mainButton->Click();
    EXPECT_TRUE(stage.RunUntil([] { return !FindComponent<Panel>(); }));
    EXPECT_TRUE(Sync());
    EXPECT_FALSE(RemoteObjectsManager::HasRemoteObjectConfig("my-volcano-2"));
    EXPECT_TRUE(card->offlineFeedback->IsActive());
    EXPECT_FALSE(FindComponent<CatalogueManager>()->catalogueCardsByID.contains("my-volcano-2"));
    EXPECT_EQ(item->GetTerm("title"), "Inside <a> volcano") << "the author's own stays";
}

TEST_F(Authoring, PublishingThatFailsSaysWhyAndCanBeTriedAgain) {
    Config* item = NewItem();
    // The item stays after cancelling, but it has no main text yet, so the first attempt ends
    // before anything can go wrong at the server.
    TheEditor()->CancelEdit();
    Panel* panel = Publish(item);
    EXPECT_EQ(Reason(panel), QelTranslator::GetTerm("experienceUploadEmpty"));
    WriteText(CreatorManager::GetMainTextFilePath("experience-1"), "[Lesson]");

    // Makes the token count as too old, so publishing has to ask for a new one, and the fault set
    // next refuses it.
    QelLoginManager::lastTokenStartLife = -1;
    server->SetFault("/v1/token", {HttpFault::Kind::Wrong, 400, 1});
    panel->UploadToWeb();
    EXPECT_TRUE(stage.RunUntil([&] { return !panel->isUploading; }));
    EXPECT_EQ(Reason(panel), QelTranslator::GetTerm("experienceUploadSignInAgain"));

    // One fault hits the registration and the other the upload, so a failure at either step must
    // show the server's own words and leave the panel ready for another attempt.
    const std::pair<const char*, HttpFault> faults[] = {{"/register", {HttpFault::Kind::Wrong, 500, 1}}, {"/upload", {HttpFault::Kind::Wrong, 507, 1}}};
    for (const auto& [path, fault] : faults) {
        server->SetFault(path, fault);
        panel->UploadToWeb();
        panel->UploadToWeb();  // a second press changes nothing
        EXPECT_TRUE(stage.RunUntil([&] { return !panel->isUploading; }));
        EXPECT_EQ(Reason(panel), "wrong on purpose") << path;
    }
    // The faults no longer strike, and the same panel that has shown every failure now succeeds.
    panel->UploadToWeb();
    EXPECT_TRUE(stage.RunUntil([&] { return !panel->isUploading; }));
    EXPECT_EQ(Reason(panel), "");
    panel->CancelUpload();
    EXPECT_TRUE(Sync());

    SignIn("ben@example.org");  // another author with a first lesson of the same name
    item->ChangeCreator(QelLoginManager::GetLoggedUserID(), "ben@example.org");
    // The published owner is the first author, while the item's creator and the user are both the
    // second. Neither matches, so IsTakenByOthers holds and the equal versions aren't even
    // compared.
    EXPECT_EQ(OnlineStateOf(*item), OnlineState::Offline) << "what is published isn't this";
    panel = Publish(item);
    EXPECT_EQ(Reason(panel), QelTranslator::GetTerm("experienceUploadIDTaken"));
    // An empty owner makes IsTakenByOthers answer no, so this attempt gets past the device's own
    // check and the refusal has to come from the server.
    Package("experience-1").creatorID = "";  // the device doesn't know it yet, the server does
    panel->UploadToWeb();
    EXPECT_TRUE(stage.RunUntil([&] { return !panel->isUploading; }));
    EXPECT_EQ(Reason(panel), "This ID belongs to another author.");

    // With no server the upload fails after its panel was asked to close. The reason then has to
    // appear in a message, since the panel goes.
    server.reset();
    panel->UploadToWeb();
    panel->CancelUpload();
    EXPECT_TRUE(stage.RunUntil([] { return !FindComponent<Panel>(); })) << "one that was closed goes when it is over";
    const auto* message = FindComponent<QelUIMessageHandler>();
    ASSERT_TRUE(message);
    EXPECT_EQ(message->message->Text(), "The server can't be reached");
    server = std::make_unique<ContentServer>(stage.Folder() + "/server");
}

TEST_F(Authoring, PublishingGoesOnWhenTheMenuIsLeft) {
    // A scene without the menu, having just what a message needs to be shown.
    stage.AddResource("scenes/Elsewhere.xml", R"(<scene><object name="Root" rect="fill"><Canvas/><QelMCManager/></object></scene>)");
    Config* item = NewItem();
    TheEditor()->title->SetText("Comets");
    TheEditor()->SaveEdit();
    WriteText(CreatorManager::GetMainTextFilePath("experience-1"), "[Lesson]");
    for (const bool works : {true, false}) {
        if (!works) server->SetFault("/upload", {HttpFault::Kind::Wrong, 507, 1});
        CreatorManager::OpenUploadMenu(item);
        FindComponent<Panel>()->UploadToWeb();
        // One frame lets the upload begin before its menu is left.
        stage.Frame();
        OpenMenu("Elsewhere");
        EXPECT_TRUE(stage.RunUntil([] { return FindComponent<QelUIMessageHandler>(); }));
        const std::string told = FindComponent<QelUIMessageHandler>()->message->Text();
        // The lesson's title comes first, because whoever reads this may be busy with something
        // else by now.
        EXPECT_EQ(told, works ? "Comets\n" + QelTranslator::GetTerm("uploadDone") : "Comets\n\nwrong on purpose");
        // Once the result has been told, nothing may be left that would keep the lesson from being
        // published again, as the second round does.
        EXPECT_FALSE(Publishing::Of("experience-1"));
        OpenMenu();
        item = Item("experience-1");
    }
    EXPECT_TRUE(Sync());
    EXPECT_TRUE(RemoteObjectsManager::HasRemoteObjectConfig("experience-1"));
}

TEST_F(Authoring, NothingTypedIsLostWhenTheDiskRefuses) {
    Config* item = NewItem();
    Editor* editor = TheEditor();
    editor->title->SetText("Comets");
    editor->IncreaseVersion();
    // A folder with something in it stands where the terms file belongs, so writing that file
    // fails while the rest of the disk works.
    MakeFolder(CreatorManager::GetTermsXMLFilePath("experience-1") + "/in the way");
    editor->SaveEdit();
    EXPECT_EQ(FindComponent<QelUIMessageHandler>()->title->Text(), QelTranslator::GetTerm("experienceCreatorNotSavedTitle"));
    EXPECT_EQ(TheEditor(), editor);
    // The version was raised in the editor, but a save that failed must leave the item as it is
    // stored.
    EXPECT_EQ(item->version, 0);
    EXPECT_NE(item->GetTerm("title").value_or(""), "Comets") << "it isn't stored";
    editor->OnCancel();
    stage.Frame();
    EXPECT_EQ(TheEditor(), editor) << "Escape is pressed by mistake, too";

    DeleteFolder(CreatorManager::GetTermsXMLFilePath("experience-1"));
    editor->SaveEdit();
    stage.Frame(2);
    // The new menu reads the items from disk, so the checks below see what was written and not
    // what memory held.
    OpenMenu();
    EXPECT_EQ(Item("experience-1")->GetTerm("title"), "Comets");
    EXPECT_EQ(Item("experience-1")->version, 1);
}

TEST_F(Authoring, IdsNameNothingOutsideTheLibrary) {
    NewItem();
    TheEditor()->CancelEdit();
    // Lies beside the library, where an id with ".." would lead.
    WriteText(stage.Folder() + "/precious/file.txt", "x");
    std::string error;
    // Most of these fail for their characters. The others are well formed: "experience-1" is in
    // use, "Exports" is the folder of the archives in whatever case, and "fake-news" is refused
    // for its beginning.
    for (const char* id : {"", "..", "../precious", "a/b", "experience-1", "Exports", "a:b", "a\nb", "fake-news", "why?"}) {
        EXPECT_FALSE(CreatorManager::IsIDValid(id, error)) << id;
        EXPECT_NE(error, "") << id;
    }
    EXPECT_TRUE(CreatorManager::IsIDValid("vulcão-2", error));
    // This call takes no error text, so the refusal must be in the log; the two renamings below
    // report theirs through error.
    EXPECT_FALSE(CreatorManager::DeleteExperience("../precious"));
    EXPECT_TRUE(stage.Logged("can't be called"));
    EXPECT_FALSE(CreatorManager::SwitchRemoteSetupID("../precious", "mine", nullptr, &error));
    EXPECT_FALSE(CreatorManager::SwitchRemoteSetupID("experience-1", "../out", nullptr, &error));
    EXPECT_TRUE(FileExists(stage.Folder() + "/precious/file.txt"));
    // Capitals beyond ASCII become small, too, and keep their accents.
    EXPECT_EQ(NormalisedItemID("My ÁGUA_2"), "my-água-2");
}

TEST_F(Authoring, AnItemKeepsAllItsFilesUnderANewName) {
    Config* item = NewItem();
    TheEditor()->title->SetText("Stars");
    TheEditor()->SaveEdit();
    // Written straight to the library, so these two files are known to the item by their places
    // alone and must still move along.
    WriteText(CreatorManager::GetMainTextFilePath("experience-1", "pt-BR"), "texto");
    WriteText(CreatorManager::GetImageFolderPath("experience-1") + "img_1.png", "x");
    EXPECT_TRUE(CreatorManager::SwitchRemoteSetupID("experience-1", "stars", item));
    // The renaming has moved the files, but the description still tells the former id inside until
    // it is saved.
    EXPECT_TRUE(CreatorManager::SaveExperienceToFile("stars", item));
    EXPECT_EQ(ReadText(CreatorManager::GetMainTextFilePath("stars", "pt-BR")), "texto");
    EXPECT_TRUE(FileExists(CreatorManager::GetImageFolderPath("stars") + "img_1.png"));
    EXPECT_EQ(item->GetTerm("title"), "Stars");
    EXPECT_EQ(CreatorManager::instance->cardGUIHandlersByID.at("stars")->idText->Text(), "stars");

    // The app ended in the middle of the next renaming, and once while it saved.
    WriteText(Folder("stars") + "/stars_Main_en.txt.77.new", "[Less");
    // The state in the middle of a renaming: the folder and the texts are called "suns", while the
    // description and the main text still begin with "stars". The next menu must find the former
    // id in the description's name and move the rest.
    MovePath(Folder("stars"), Folder("suns"));
    MovePath(Folder("suns") + "/stars_Terms.xml", Folder("suns") + "/suns_Terms.xml");
    OpenMenu();
    // The description still says "stars" inside, and the folder's name replaces it.
    EXPECT_TRUE(stage.Logged("Found a description file with a diferente packageName"));
    EXPECT_EQ(Item("suns")->GetTerm("title"), "Stars");
    EXPECT_TRUE(ListFiles(Folder("suns"), ".new").empty());
    EXPECT_TRUE(CreatorManager::IsExperienceTranslationAvailable("suns", "pt-BR"));

    EXPECT_TRUE(CreatorManager::CreateZipFileForLocalFiles("suns"));
    EXPECT_TRUE(CreatorManager::DeleteExperience("suns"));
    EXPECT_FALSE(FolderExists(Folder("suns")));
    EXPECT_TRUE(CreatorManager::instance->menuHandler->emptyNote->IsActive());
    // The archive lies outside the item's folder and must outlast it.
    EXPECT_TRUE(FileExists(CreatorManager::GetExportFilePath("suns")));
    OpenMenu();
    EXPECT_TRUE(CreatorManager::instance->descriptionByID.empty());
}

TEST_F(Authoring, TextsOfEachLanguageAreKept) {
    // Somebody else's package with the very id that the new item will get. Its texts are loaded
    // first, so they would show up if the two were mixed.
    CatalogueStage::Publish("experience-1", 1, "type:Experience\n");
    PublishTerms("experience-1", 1, {{"title", "Somebody else's"}, {"note", "Somebody else's"}});
    EXPECT_TRUE(Sync());
    EXPECT_TRUE(stage.RunUntil([&] { return Package("experience-1").GetTerm("note") == "Somebody else's"; }));
    Config* item = NewItem();
    EXPECT_EQ(TheEditor()->title->Text(), "");
    Editor* editor = TheEditor();
    editor->title->SetText("Water");
    editor->ChangeLangForMetadata("es");
    EXPECT_EQ(editor->titleInputsByLanguage["es"]->Text(), "Water") << "to be translated";
    EXPECT_FALSE(editor->title->object->IsActive());
    editor->titleInputsByLanguage["es"]->SetText("Agua");
    editor->extraInputsByLanguageByTermID["time"]["es"]->SetText("5 min");
    editor->ChangeLangForMetadata("en");
    EXPECT_TRUE(editor->title->object->IsActive());
    EXPECT_EQ(editor->titleLangCode->Text(), "[en]");
    editor->SaveEdit();
    stage.Frame(2);

    // The second edit touches the English title alone, and the Spanish texts saved before must
    // survive it.
    CreatorManager::EditExperienceMetadata(item);
    TheEditor()->title->SetText("Waters");
    TheEditor()->SaveEdit();
    EXPECT_EQ(item->GetTerm("title", "en"), "Waters");
    EXPECT_EQ(item->GetTerm("title", "es"), "Agua");
    EXPECT_EQ(item->GetTerm("time", "es"), "5 min");
    // Looks into the stored file, because foreign texts that got there would be published with the
    // lesson.
    EXPECT_EQ(ReadText(CreatorManager::GetTermsXMLFilePath("experience-1"))->find("Somebody"), std::string::npos);
}

TEST_F(Authoring, ItemsOpenInALanguageThatTheyHave) {
    Config* item = NewItem();
    TheEditor()->CancelEdit();
    stage.AddResource("scenes/ExperienceEditor.xml", "<scene/>");
    // The app's language is English and the lesson has only a Spanish text, so it can't be opened
    // straight away and a language has to be chosen.
    WriteText(CreatorManager::GetMainTextFilePath("experience-1", "es"), "hola");
    CreatorManager::EditExperience(item);
    auto* picker = FindObject("Selector_es");
    ASSERT_TRUE(picker);
    EXPECT_FALSE(FindObject("Selector_en"));
    picker->GetBelow<Button>()->Click();
    EXPECT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "ExperienceEditor"; }));
    // Joined, so that one comparison covers both the item and its language.
    EXPECT_EQ(EditorSelection::experience + EditorSelection::experienceLanguage, "experience-1es");
    EXPECT_EQ(CreatorManager::GetPossibleTagsList().size(), 4u) << "also without a menu";
}

TEST_F(Authoring, EditorsWorkInTheLibraryOfTheLastMenu) {
    NewItem();
    TheEditor()->SaveEdit();
    WriteText(CreatorManager::GetMainTextFilePath("experience-1"), "text");
    stage.AddResource("scenes/ExperienceEditor.xml", R"(<scene><object name="Root" rect="fill"><Canvas/><QelMCManager/></object></scene>)");
    OpenMenu("ExperienceEditor");
    // With no menu there are no maps of items, so all that follows works on files and on the
    // config that the test holds.
    EXPECT_FALSE(CreatorManager::instance);

    // Built from the stored description, as there is no menu to ask for the item.
    Config item(*ReadText(CreatorManager::GetDescriptionFilePath("experience-1")), CreatorManager::GetConfigFolder("experience-1"));
    bool isDone = false;
    auto* editor = Editor::Open(&item, CreatorManager::Experience, {stage.Owner(), [&] { isDone = true; }});
    editor->idInput->SetText("sun");
    editor->title->SetText("The Sun");
    editor->ChangePreview();
    stage.Frame();
    FilePicker::Shown()->Choose(WritePicture("sun.png", 8, 8));
    EXPECT_TRUE(stage.RunUntil([&] { return editor->changedPreview; }));
    editor->SaveEdit();
    EXPECT_TRUE(isDone);
    EXPECT_EQ(item.packageName, "sun");
    EXPECT_TRUE(item.GetPreviewImage(true));
    // Read under the new id, so saving has renamed the folder and its files as well.
    EXPECT_EQ(ReadText(CreatorManager::GetMainTextFilePath("sun")), "text");
    OpenMenu();
    EXPECT_EQ(Item("sun")->GetTerm("title"), "The Sun");
    EXPECT_TRUE(CreatorManager::GetPreviewImage("sun"));
}

TEST_F(Authoring, LargeFilesGoToAnAddressOfTheirOwn) {
    using Helper = QelServerRequestHelper;
    const std::string file = stage.Folder() + "/big";
    // The largest small file goes in a single request. With one byte more an address is asked for,
    // the file is put there, and a last request follows to the usual place.
    const struct { long long size; const char* calls; } cases[] = {
        {Helper::largestSmallFile, "POST /upload "}, {Helper::largestSmallFile + 1, "POST /upload-address PUT /upload/heart/2/heart.zip POST /upload "}};
    for (const auto& each : cases) {
        WriteBytes(file, Bytes(size_t(each.size)));
        // Empties the server's record, so that the calls compared below belong to this file alone.
        server->TakeQuestions();
        const auto status = Helper::SendFileToServer(CreatorManager::instance, "T", file, Helper::GetServerPathForZipFile("heart", 2), "heart");
        EXPECT_TRUE(stage.RunUntil([&] { return status->done; }));
        EXPECT_TRUE(status->success) << status->errorMessage;
        std::string calls;
        for (const HttpQuestion& question : server->TakeQuestions()) calls += question.method + " " + question.path + " ";
        EXPECT_EQ(calls, each.calls);
    }
    for (const char* path : {"/upload", "/upload-address"}) {
        server->SetAnswer(path, {.body = "No room left"});
        // The size chooses the way: 1 byte goes straight to "/upload", one byte above the limit
        // asks "/upload-address" first. Either answer is just a sentence, and that must count as a
        // failure with a reason.
        WriteBytes(file, Bytes(path == std::string("/upload") ? 1 : size_t(Helper::largestSmallFile) + 1));
        const auto status = Helper::SendFileToServer(CreatorManager::instance, "T", file, "heart/2/heart.zip", "heart");
        EXPECT_TRUE(stage.RunUntil([&] { return status->done; }));
        EXPECT_FALSE(status->success);
        EXPECT_NE(status->errorMessage, "");
    }
}

// ---- pictures of a lesson ----

TEST_F(Authoring, PicturesAreBroughtInRenamedDeletedAndChosen) {
    const std::string folder = CreatorManager::GetImageFolderPath("experience-1");
    MakeFolder(folder);
    for (const char* name : {"img_1.png", "img_3.png"}) WriteBytes(folder + name, EncodePng(Picture(4, 4)));
    // Not an empty text, because that is what the listener gets when the gallery is closed.
    std::string chosen = "-";
    auto* bank = ImageBankHandler::CreateImageBankSelector(folder, {stage.Owner(), [&](const std::string& path) { chosen = path; }});
    const auto cards = [&] { return bank->object->GetAllBelow<ImageBankImageHandler>(); };
    EXPECT_EQ(cards().size(), 2u);

    bank->UserSelectedPath(WritePicture("photo.png", 30, 20));
    EXPECT_TRUE(stage.RunUntil([&] { return bank->addImageConfirmPanel->IsActive(); }));
    // The suggestion fills the gap: 1 and 3 are taken, so 2 is the first free number.
    EXPECT_EQ(bank->addImageConfirmPanelFileNameInput->Text(), "img_2");
    // The first name is taken, the second is empty, and the others hold characters a name can't
    // have. The panel must stay open each time, so that the picture isn't lost.
    for (const char* name : {"img_1", "", "../photo", "a|b", "a=b"}) {
        bank->addImageConfirmPanelFileNameInput->SetText(name);
        bank->addImageConfirmPanelAddButton->Click();
        stage.Frame(3);
        EXPECT_TRUE(bank->addImageConfirmPanel->IsActive()) << name;
    }
    bank->addImageConfirmPanelFileNameInput->SetText("red cells");
    bank->addImageConfirmPanelAddButton->Click();
    EXPECT_TRUE(stage.RunUntil([&] { return cards().size() == 3; }));
    EXPECT_EQ(PictureSize(*ReadBytes(folder + "red cells.png")), Int2(30, 20));

    bank->UserSelectedPath(WritePicture("photo.png", 4096, 8));  // no learner should have to download all of it
    EXPECT_TRUE(stage.RunUntil([&] { return bank->addImageConfirmPanel->IsActive(); }));
    bank->addImageConfirmPanelAddButton->Click();
    EXPECT_TRUE(stage.RunUntil([&] { return cards().size() == 4; }));
    // Too wide, so both sides are halved: 4096 by 8 becomes 2048 by 4. The name is the suggestion
    // again, since the picture before was called something else and 2 is still free.
    EXPECT_EQ(PictureSize(*ReadBytes(folder + "img_2.png")), Int2(2048, 4));

    ImageBankImageHandler* card = cards()[0];
    // The card's own present name is refused like that of another picture, and a name of blanks
    // like an empty one.
    for (const char* name : {"", " ", "img_1", "img_3", "a/b", "a]"}) EXPECT_FALSE(card->IsNewNameValid(name)) << name;
    card->EditMetadata();
    bank->editImagePanelFileNameInput->SetText(" cross section ");
    // Blanks around the name are cut off, while the one inside stays.
    bank->editImagePanelRenameButton->Click();
    EXPECT_TRUE(FileExists(folder + "cross section.png"));
    EXPECT_EQ(card->fileNameLabel->Text(), "cross section");
    // Goes straight to what follows the question, so no dialogue has to be answered.
    card->UserConfirmedDelete();
    stage.Frame();
    EXPECT_EQ(ListFiles(folder), (std::vector<std::string>{"img_2.png", "img_3.png", "red cells.png"}));

    // With the first picture deleted, "img_3" is the first card. Closing after the choice mustn't
    // call the listener again with an empty path.
    cards()[0]->WasSelected();
    bank->UserRequestedClose();  // too late
    EXPECT_EQ(chosen, folder + "img_3.png");
}

// ---- sounds of a lesson ----

TEST_F(Authoring, SoundsAreBroughtInOnceAndDeletedAfterAQuestion) {
    const std::string folder = CreatorManager::GetAudiosFolderPath("experience-1");
    // The length is given because the text holds zero bytes and would otherwise end at the first
    // of them.
    const std::string sound("RIFF\x28\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x80\x3e\0\0\2\0\x10\0data\4\0\0\0\1\0\2\0", 48);
    // Takes the name that one of the chosen files has, with contents that show whether it was
    // replaced.
    WriteText(folder + "rain.wav", "x");
    for (const char* name : {"Song.WAV", "rain.wav"}) WriteText(Concat(stage.Folder(), "/", name), sound);
    WriteText(stage.Folder() + "/no sound.wav", "x");
    std::string chosen = "-";
    auto* bank = AudioBankHandler::CreateAudioBankSelector(folder, {stage.Owner(), [&](const std::string& path) { chosen = path; }});
    // Three outcomes in turn: one is added, one has no sound in it, and one has a name that is
    // taken.
    for (const char* name : {"Song.WAV", "no sound.wav", "rain.wav"}) {
        bank->AddAudioWithBrowser();
        stage.Frame(2);
        FilePicker::Shown()->Choose(Concat(stage.Folder(), "/", name));
        // The first file shows its success by appearing in the folder. It is still there in the
        // later rounds, so those have to wait for a message instead.
        EXPECT_TRUE(stage.RunUntil([&] { return FileExists(folder + "Song.WAV.wav") && (name == std::string("Song.WAV") || FindComponent<QelUIMessageHandler>()); }));
        // Removed, so that the next round can't take this message for its own.
        if (auto* message = FindComponent<QelUIMessageHandler>()) message->object->Destroy();
        stage.Frame(2);
    }
    EXPECT_TRUE(stage.Logged("not added"));
    EXPECT_EQ(ReadText(folder + "rain.wav"), "x") << "never replaced";
    EXPECT_EQ(ListFiles(folder), (std::vector<std::string>{"Song.WAV.wav", "rain.wav"}));

    // Looks the button up at each press, so once a sound is deleted the same call reaches the one
    // that is left.
    const auto press = [&](const char* name) { bank->audioCardPrefab->Parent()->Find(name)->Get<Button>()->Click(); };
    press("PreviewAudioBtn");
    EXPECT_TRUE(stage.RunUntil([&] { return !bank->playbackPanel->IsActive(); })) << "this one can't be played";
    EXPECT_TRUE(stage.Logged("Failed to load audio clip"));
    // A sound that fails to play closes its own panel and not the whole bank.
    EXPECT_TRUE(bank->object->IsActive());
    press("DeleteAudioBtn");
    // Pressing delete only asks; the file goes when the dialogue is confirmed.
    EXPECT_TRUE(FileExists(folder + "rain.wav"));
    FindObject("ShortYesNoDialogue")->Get<QelUIMessageHandler>()->mainButton->Click();
    stage.Frame(2);
    EXPECT_EQ(ListFiles(folder), std::vector<std::string>{"Song.WAV.wav"});
    press("SelectAudioBtn");
    EXPECT_EQ(chosen, folder + "Song.WAV.wav");
}

TEST_F(Authoring, NamesTakeLettersOfAnyScript) {
    const AlphaNumericAndSpaceInputValidator names;
    std::string text;
    int pos = 0;
    for (const char32_t typed : {U'a', U'Z', U'9', U'.', U' ', U'-', U'é', U'字'}) EXPECT_EQ(names.Validate(text, pos, typed), typed);
    // A refused character gives zero and leaves the position alone, so after eight accepted and
    // four refused ones it is 8.
    for (const char32_t typed : {U'_', U'/', U'@', U'|'}) EXPECT_EQ(names.Validate(text, pos, typed), U'\0');
    EXPECT_EQ(pos, 8);
}
