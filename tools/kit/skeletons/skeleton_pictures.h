// The pictures of a skeleton: drawn, laid on one image, and listed in an atlas.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "outline.h"
#include "package.h"
#include "wish.h"

class SkeletonPictures {
public:
    explicit SkeletonPictures(const outline::Line& skeleton);

    struct Measures {
        double width, height, jointX, jointY; // in the figure's points, y down
        bool exchanged;                       // the game puts others in its place, which keep their own size
    };
    std::map<std::string, Measures, std::less<>> measures() const;

    // NAME.png and NAME.atlas. A line "also NAME club=7 only=body/" gives other looks, or a part of the
    // pictures.
    std::vector<PackageFile> files() const;
    std::vector<PackageFile> files(const outline::Line& also) const;

private:
    std::vector<PackageFile> made(const std::string& name, const outline::Line* more) const;
    Value wanted(const outline::Line& picture, const outline::Line* more) const;
    static Measures measure(const outline::Line& picture, const Kind& kind);

    const outline::Line& skeleton;
    std::vector<const outline::Line*> pictures;
    double density; // points of the pictures to one of the figure
};

// All lines of a kind in a skeleton, in its bones and slots too.
std::vector<const outline::Line*> linesOf(const outline::Line& skeleton, std::string_view kind);
// What a line says about something; the last word counts, as those of a definition come first.
const outline::Word* findWord(const outline::Line& line, std::string_view key);
bool saysOnly(const outline::Line& line, std::string_view word); // a word without a value
std::string nameIn(const outline::Line& line);
std::vector<double> pairIn(const outline::Line& line, std::string_view key, double x, double y);
