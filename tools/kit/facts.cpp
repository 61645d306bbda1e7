#include "facts.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "lists.h"
#include "wish.h"

namespace {

// The lists say left, top, right, bottom. Buttons and bars can be stretched without a word about it: their
// ends are as round as they are high.
Value insetsOf(const Value& wanted, const PictureFact& fact)
{
    if (const Value listed = wanted["insets"]; listed.size() == 4)
        return Value::list({listed.at(1), listed.at(4), listed.at(3), listed.at(2)});
    const std::string draw = wanted["draw"].text();
    if (draw != "button" && draw != "bar" && draw != "track")
        return {};
    const double along = std::floor(fact.height * 0.45),
                 across = std::min(std::ceil(fact.height * 0.55), fact.width * 0.45);
    return Value::list({across, along, across, along});
}

}

PictureFacts readPictureFacts(const std::string& assets)
{
    const std::string folder = assets + "/pictures/";
    const Value families = lists::read(folder + "style/families.json");
    PictureFacts facts;
    const auto add = [&](std::string_view pattern, const Value& wanted, std::string_view sheet) {
        const bool onlySize = wanted.kind() == Value::Kind::list;
        for (const lists::Entry& entry :
            lists::expand(pattern, onlySize ? Value{{"size", wanted}} : wanted)) {
            const Value whole = lists::complete(entry, families), size = whole["size"];
            const Kind& kind = kinds::find(whole["draw"].text());
            // A file of its own is found first, whatever sheets have a picture of that name too.
            PictureFact fact{
                size.at(1).number(kind.width), size.at(2).number(kind.height), std::string(sheet), {}};
            fact.insets = insetsOf(whole, fact);
            if (sheet.empty())
                facts[entry.name] = fact;
            else
                facts.try_emplace(entry.name, fact);
        }
    };
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        if (file.path().extension() != ".json")
            continue;
        for (const auto& [pattern, wanted] : lists::read(file.path()).fields())
            if (pattern.ends_with(".plist"))
                for (const auto& [frame, wantedFrame] : wanted.fields())
                    add(frame, wantedFrame, pattern);
            else if (pattern != "about")
                add(pattern, wanted, "");
    }
    return facts;
}
