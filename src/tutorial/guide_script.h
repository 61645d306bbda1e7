// The scripts in the tables `guide` and `story`: what happens when a row has been read.
//
//     guideMainScene MainScene.scoutButton
//     cScenePickName.showForm; guideScript
//
// Operations are parted by ';' and their arguments by blanks. There are those of the tutorial
// (guide_script.cpp lists them), and what screens offer by name. Tables can be downloaded, so nothing else is
// ever done.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

using GuideScript = std::vector<std::function<void()>>;

// Throws std::runtime_error with a text for the log when anything in it isn't an operation.
GuideScript readGuideScript(std::string_view text);

// By value: a table that is loaded meanwhile brings new scripts.
void runGuideScript(GuideScript script);
