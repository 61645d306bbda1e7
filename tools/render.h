// What the render tools share: they draw from the asset package that the build has made beside them.
#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "core/files.h"
#include "engine/stage/stage.h"

namespace render {

// Whatever the game would save goes to a temporary folder of the tool's name.
inline void openPackage(const std::string& tool)
{
    const auto build = std::filesystem::canonical("/proc/self/exe").parent_path().parent_path();
    files::start((build / "kit").string(), (std::filesystem::temp_directory_path() / tool).string());
}

inline void savePicture(const std::shared_ptr<Scene>& scene, const std::string& file)
{
    stage::replace(scene);
    stage::frame(0); // the scene enters
    stage::frame(0);
    stage::savePicture(std::filesystem::absolute(file).string());
}

}
