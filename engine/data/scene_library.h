#pragma once

// LoadScene("Start") reads data/scenes/Start.xml beside the running frames.
//
// data/scenes.xml lists the scenes that have a number, in its order: <scenes><scene name="Start"/></scenes>
void ReadBuildScenes();  // once, when the program starts
