#include "facts.h"

#include <algorithm>
#include <cmath>

#include "lists.h"
#include "wish.h"

namespace {

// Buttons, tabs and bars can be stretched without a word about it: their ends are as round as they are high.
Value insetsOf(const Value& wanted, const PictureFact& fact)
{
    if (const Value listed = wanted["insets"]; listed.size() == 4)
        return listed;
    const std::string draw = wanted["draw"].text();
    if (draw != "button" && draw != "tab" && draw != "bar" && draw != "track")
        return {};
    const double along = std::floor(fact.height * 0.45),
                 across = std::min(std::ceil(fact.height * 0.55), fact.width * 0.45);
    return Value::list({across, along, across, along});
}

}

PictureFacts readPictureFacts(const std::string& assets)
{
    const std::string folder = assets + "/pictures/";
    const Value families = lists::readFamilies(assets);
    PictureFacts facts;
    for (const std::string& file : lists::filesIn(folder))
        for (const lists::Entry& entry : lists::entries(file, families)) {
            const Value size = entry.wanted["size"];
            const Kind& kind = kinds::find(entry.wanted["draw"].text());
            PictureFact fact{size.at(1).number(kind.width), size.at(2).number(kind.height), entry.sheet, {}};
            fact.insets = insetsOf(entry.wanted, fact);
            // A file of its own is found first, whatever sheets have a picture of that name too.
            if (entry.sheet.empty())
                facts[entry.name] = fact;
            else
                facts.try_emplace(entry.name, fact);
        }
    return facts;
}
