/*
 * Tries both components on a stage: objects of packages that reach the catalogue after the scene
 * has started, and pictures that are served from the cache once they have been read.
 */
#include "catalogue/packages/scene_packages.h"

#include <gtest/gtest.h>

#include "catalogue/packages/catalogue_stage.h"
#include "engine/platform/picture.h"

struct PackagesInScenes : testing::Test, CatalogueStage {};

TEST_F(PackagesInScenes, ArePlacedOnceTheCatalogueHasThem) {
    Open();
    stage.Load(R"(<object><LoadRemoteObjects remoteObjectsToLoad="ball; nothing"/></object>)");
    // Published after the scene was loaded, so "ball" has to be picked up by a routine that began
    // without it.
    Publish("ball", 1, "type:Asset\nprefabName:Ball\n");
    WriteText(PackageFolder("ball") + "content/Ball.xml", "<object name='Ball'/>");
    EXPECT_TRUE(Sync());
    EXPECT_TRUE(stage.RunUntil([] { return FindObject("Ball"); }));
    stage.Run(2.5f);
    EXPECT_TRUE(stage.Logged("Could not find remote object nothing"));
    EXPECT_FALSE(stage.Logged("Could not find remote object ball"));
}

TEST_F(PackagesInScenes, PicturesAreReadOnce) {
    const std::string photo = stage.Folder() + "/photo.png", broken = stage.Folder() + "/broken.png";
    const auto read = &QelSceneSharableAssetManager::GetTexture2DFromFile;
    // No scene with the component has been loaded yet, so there is no cache to ask.
    EXPECT_FALSE(read(photo));
    EXPECT_TRUE(stage.Logged("TRYING TO USE CACHE ASSET MANAGER IN WRONG SCENE"));

    stage.Load("<object><QelSceneSharableAssetManager/></object>");
    WriteBytes(photo, EncodePng(Picture(4, 4)));
    WriteText(broken, "no picture");
    const auto first = read(photo);
    EXPECT_TRUE(first);
    EXPECT_FALSE(read(broken));
    EXPECT_TRUE(stage.Logged("neither PNG nor JPEG"));
    WriteBytes(broken, EncodePng(Picture(4, 4)));
    DeleteFile(photo);
    // The file is gone by now, so an equal pointer can come from the cache alone.
    EXPECT_EQ(read(photo), first);
    EXPECT_FALSE(read(broken)) << "not even when it has become one";
}
