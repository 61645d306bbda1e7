#include "fonts.h"

#include <filesystem>
#include <stdexcept>

#include "core/json.h"
#include "core/value.h"

namespace {

constexpr const char* gameFont = "FZCuYuan.TTF";

}

namespace fonts {

std::string installed(std::string_view file)
{
    for (const char* folder : {"/usr/share/fonts", "/usr/local/share/fonts"})
        if (std::filesystem::exists(folder))
            for (const auto& found : std::filesystem::recursive_directory_iterator(folder))
                if (found.path().filename() == file)
                    return found.path();
    throw std::runtime_error(
        "the font " + std::string(file) + " isn't installed; it comes with the package fonts-noto-cjk");
}

std::vector<Product> products(const std::string&)
{
    const std::string file = installed("NotoSansCJK-Bold.ttc");
    const auto make = [file] {
        const Value list{{gameFont, {{"file", file}, {"face", simplifiedChinese}}}};
        return std::vector<PackageFile>{{"fonts.json", json::write(list)}};
    };
    return {{"fonts.json", file, make}};
}

}
