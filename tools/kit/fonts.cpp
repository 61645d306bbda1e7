#include "fonts.h"

#include <filesystem>
#include <stdexcept>

#include "core/json.h"
#include "core/value.h"

namespace {

constexpr const char* gameFont = "FZCuYuan.TTF";
constexpr const char* installedFont = "NotoSansCJK-Bold.ttc";
constexpr int simplifiedChinese = 2; // the face's place in that file

std::string findInstalled()
{
    for (const char* folder : {"/usr/share/fonts", "/usr/local/share/fonts"})
        if (std::filesystem::exists(folder))
            for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
                if (file.path().filename() == installedFont)
                    return file.path();
    throw std::runtime_error(std::string("the font ") + installedFont
        + " isn't installed; it comes with the package fonts-noto-cjk");
}

}

namespace fonts {

std::vector<Product> products(const std::string&)
{
    const std::string file = findInstalled();
    const auto make = [file] {
        const Value list{{gameFont, {{"file", file}, {"face", simplifiedChinese}}}};
        return std::vector<PackageFile>{{"fonts.json", json::write(list)}};
    };
    return {{"fonts.json", file, make}};
}

}
